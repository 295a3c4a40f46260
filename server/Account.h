#pragma once

#include "rules/Boosts.h"
#include "rules/CardPowers.h"
#include "rules/Heroes.h"
#include "server/ErrorCodes.h"
#include "server/Routes.h"
#include "server/TribeRecord.h"

// All that the server keeps of a player, in one record. A handler gets it loaded, changes it, and has it saved:
//
//     Answer buyHat(Call& call, Account& account)
//     {
//         if (!account.payGold(hatPrice))
//             return Refusal{ErrorCode::NotEnoughGold};
//         return {{"gold", account.gold}};
//     }
//
//     routes.post(API_BuyHat, withAccount(buyHat));
//
// Another player's is `call.database.find<Account>(id)`, and has to be saved by hand.
namespace standin {

struct OwnedCard {
    // No other card on the server has it.
    int id = 0;
    int baseId = 0;
    // Without any boost.
    std::int64_t power = 0;
    Seconds lastUsedAt = 0;
    std::optional<BuildingType> workplace{};
    // At the auction; Auction.h tells more.
    bool isOnSale = false;

    const BaseCard& base() const;
    // It may fight, work, or be given up.
    bool isFree() const { return !workplace && !isOnSale; }

    void fields(auto& f)
    {
        f("id", id);
        f("base_card_id", baseId);
        f("power", power);
        f("last_used_at", lastUsedAt);
        f("workplace", workplace);
        f("is_on_sale", isOnSale);
    }
};

// How many cool-offs were bought on the day of the last one. Days begin at midnight, Greenwich time.
struct CoolOffs {
    Seconds lastAt = 0;
    int count = 0;

    int today(Seconds now) const { return now / day == lastAt / day ? count : 0; }

    void fields(auto& f)
    {
        f("last_at", lastAt);
        f("count", count);
    }
};

struct Mine {
    // 0 for none.
    int level = 0;
    // It held `stock` at that time, and its present workers have been digging since.
    Seconds since = 0;
    std::int64_t stock = 0;

    void fields(auto& f)
    {
        f("level", level);
        f("since", since);
        f("stock", stock);
    }
};

struct Bank {
    // 0 for none.
    int level = 0;
    std::int64_t balance = 0;

    void fields(auto& f)
    {
        f("level", level);
        f("balance", balance);
    }
};

// What the player tells about himself, under the names that replies give it.
struct Profile {
    int avatarId = 1;
    int moodId = 1;
    std::vector<int> ownedAvatars{};
    // Counts by medal.
    std::map<int, int> medals{};
    std::optional<int> gender{};
    std::optional<int> birthYear{};
    std::optional<std::string> realName{};
    std::optional<std::string> address{};
    std::optional<std::string> phone{};

    void fields(auto& f)
    {
        f("avatar_id", avatarId);
        f("mood_id", moodId);
        f("owned_avatars", ownedAvatars);
        f("medals", medals);
        f("gender", gender);
        f("birth_year", birthYear);
        f("realname", realName);
        f("address", address);
        f("phone", phone);
    }
};

struct Account {
    static constexpr Sql table = "accounts";
    static constexpr Sql indexes[] = {
        "name COLLATE NOCASE",     "invite_key",  "linked_email", "xp", "tribe_id", "is_computer", "fruit_power",
        "league_id, weekly_score", "weekly_score"};
    // A player always keeps so many free cards.
    static constexpr int deckSize = CardPowers::deckSize;

    int id = 0;
    std::string name{};
    bool isNameTemp = false;
    // His first load made him, and he has done nothing since: perhaps that device never got his key.
    bool isUntouched = false;
    // The server plays him. Clients can't tell.
    bool isComputer = false;
    std::string inviteKey{};
    // Those who have entered that key.
    int invitedFriends = 0;
    // As typed, and never checked.
    std::string contactEmail{};
    // The Google account's, in lower case. It restores the player.
    std::string linkedEmail{};
    std::string verifiedPhone{};
    Profile profile{};
    Seconds updatedAt = 0;
    Seconds lastLoadAt = 0;
    // The newest in the inbox that he has been told of, and that the last load has counted.
    int lastMessageId = 0;
    int countedMessageId = 0;

    int level = 1;
    std::int64_t xp = 0;
    // The number of the next quest.
    int totalQuests = 1;
    int wonBattles = 0;
    int lostBattles = 0;
    int liveBattles = 0;
    int wonLeagues = 0;
    // Requests that must not be replayed carry its digest as their "check".
    std::int64_t q = 1;
    // 0 for none. Leagues.h tells more.
    int leagueId = 0;
    // His seeds since Monday.
    std::int64_t weeklyScore = 0;
    // Where he stood at the end of the last week. 0 if he had no league.
    int previousLeagueId = 0;
    int previousLeagueRank = 0;
    // The next step of the tutorial and its place in the script. 0 for whoever has no tutorial before him.
    int tutorialId = 0;
    int tutorialIndex = 0;
    // The variants of the game that he plays, by the names that the load gives them. They win over all else there.
    Json switches = Json::object();
    // The computer player who helps him through his first levels. 0 for none.
    int trainerId = 0;
    std::vector<int> achievements{};
    std::string achievementsBlob{};

    std::int64_t gold = 0;
    std::int64_t nectar = 0;
    int potion = 0;
    std::optional<Boost> xpBoost{};
    std::optional<Boost> powerBoost{};
    // The names of the rewards that come only once.
    std::vector<std::string> claimed{};
    Seconds chanceBoxOpensAt = 0;

    Table<OwnedCard> cards{};
    CoolOffs coolOffs{};
    // Every kind of card that the player has ever had.
    std::vector<int> collection{};
    std::vector<int> combos{};
    // By base card.
    Table<Hero> heroes{};
    int activeHeroId = 0;
    std::vector<int> heroItems{};

    Mine mine{};
    Bank bank{};

    int tribeId = 0;
    TribePosition position = TribePosition::None;
    // Gold that he has given to this tribe.
    std::int64_t tribeGifts = 0;
    // His mates aren't to know when he is online.
    bool isInvisible = false;
    bool isCoach = false;
    int trainedPlayers = 0;

    // These take nothing, and say no, if the player has less.
    [[nodiscard]] bool payGold(std::int64_t price);
    [[nodiscard]] bool payNectar(std::int64_t price);
    // Says whether the level has risen.
    bool addExperience(const Tuning& tuning, std::int64_t amount);
    // True the first time for each name.
    [[nodiscard]] bool claimOnce(const std::string& reward);
    // Whether the request's "check" fits `q`.
    bool passesCheck(const Call& call) const;

    // A new card of that kind, which also enters the collection and, if it is one, the heroes.
    OwnedCard& giveCard(Call& call, const BaseCard& kind);
    // One that has been somebody else's.
    OwnedCard& takeOver(const OwnedCard& card);
    // With a hero's card goes the hero. Its items stay the player's.
    void removeCard(int cardId);
    // Null if the player doesn't own it.
    OwnedCard* card(int cardId) { return findRow(cards, cardId); }
    // Refuses unless the player owns all these cards and they are free.
    std::optional<Refusal> checkFree(const std::vector<int>& cardIds) const;
    // The record that clients make a card from.
    Json describe(const OwnedCard& card) const;
    // With the power boost, while one runs.
    std::int64_t powerOf(const Call& call, const OwnedCard& card) const;
    // What the tribe's cooldown building leaves of every rest.
    double cooldownFactor(const Call& call) const;
    // Seconds until it is ready.
    Seconds cooldownOf(const Call& call, const OwnedCard& card) const;
    int freeCardCount() const;
    // The strongest free cards that are no heroes, a deck of them at most.
    std::vector<const OwnedCard*> bestFruits() const;
    // Their plain power. It is stored too, for opponents are found by it.
    std::int64_t fruitPower() const;
    int heroMaxRarity() const;

    std::vector<const OwnedCard*> workersIn(BuildingType type) const;
    // Gold per hour from the mine's workers, power from those of the military buildings.
    std::int64_t benefitOfWorkers(const Call& call, BuildingType type) const;
    // Books what has been dug so far. Call it before anything changes what the mine's workers yield.
    void settleMine(const Call& call);

    std::optional<TribeRecord> tribe(const Call& call) const { return call.database.find<TribeRecord>(tribeId); }
    // Whose military buildings his cards may work in. The newcomers' room lends its own for a while.
    std::optional<TribeRecord> fortOwner(const Call& call) const;
    // Those in buildings that he doesn't have any more.
    void freeStrandedWorkers(const Tuning& tuning);
    // What he did while the clock was ahead has only just happened once it is right.
    void forgetFuture(Seconds now);
    // By experience, from 1.
    int rank(const Call& call) const;
    // By seeds, from 1. 0 without a league.
    int leagueRank(const Call& call) const;

    void fields(Fields& f);
};

std::optional<Account> chiefOf(const Call& call, const TribeRecord& tribe);

// A handler for the player who asks. The account is saved unless the handler refuses.
Routes::Handler withAccount(std::function<Answer(Call&, Account&)> handler);

// The ids in a list that was sent as a text, "[3,5]". Nothing if it is none, or an id comes twice.
std::optional<std::vector<int>> readIdList(const Json& text);
// Nothing unless it is a whole number above 0.
std::optional<std::int64_t> readAmount(const Json& amount);

} // namespace standin
