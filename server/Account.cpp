/*
 * Works on a player's record in memory: it pays, adds experience, moves cards in and out, settles
 * the mine and answers questions about power, rest and standing. withAccount is the usual way in;
 * it loads the caller's record, hands it to a handler and saves it afterwards, so most methods
 * here write nothing themselves. What depends on time or tuning takes both from the call. Free
 * cards, workers and heroes all hang on the one table of cards, and fields derives the stored
 * fruit power from it.
 */
#include "server/Account.h"

#include "base/Strings.h"
#include "core/Tuning.h"
#include "platform/Digest.h"
#include "rules/Buildings.h"
#include "rules/Cooldowns.h"
#include "rules/Levels.h"
#include "server/Catalogue.h"
#include "server/Leagues.h"

#include <set>

namespace standin {

namespace {

// Its table never gives an id twice.
struct CardSerial {
    static constexpr Sql table = "card_serials";
    int id = 0;

    void fields(Fields& f) { f("id", id); }
};

// Refuses a negative price as well, since subtracting it would add to the balance. A price equal
// to the balance passes: 50 out of 50 leaves 0.
bool pay(std::int64_t& balance, std::int64_t price)
{
    if (price < 0 || price > balance)
        return false;
    balance -= price;
    return true;
}

} // namespace

const BaseCard& OwnedCard::base() const
{
    // Expects the catalogue to know the kind. heroMaxRarity, in contrast, looks kinds up one by
    // one and skips unknown ones.
    return catalogue().baseCards.at(baseId);
}

bool Account::payGold(std::int64_t price)
{
    return pay(gold, price);
}

bool Account::payNectar(std::int64_t price)
{
    return pay(nectar, price);
}

bool Account::addExperience(const Tuning& tuning, std::int64_t amount)
{
    const int before = level;
    xp += amount;
    // The maximum keeps a level once reached, even if the tuning now asks more experience for it.
    level = std::max(level, Levels::levelForXP(tuning, xp));
    // The client builds these two by itself at that level.
    if (level >= tuning.UnlockLevel_Mine) {
        // Turns 0, for none, into 1 and leaves a higher level as it is, so repeating this on later
        // gains does no harm.
        mine.level = std::max(mine.level, 1);
        bank.level = std::max(bank.level, 1);
    }
    // The loan of the newcomers' fort depends on the level, so a rise may end it while cards still
    // work there.
    freeStrandedWorkers(tuning);
    return level > before;
}

bool Account::claimOnce(const std::string& reward)
{
    if (std::ranges::count(claimed, reward) > 0)
        return false;
    // The claim lives in this copy of the account until it is saved. If the copy is dropped, the
    // reward can be claimed again.
    claimed.push_back(reward);
    return true;
}

bool Account::passesCheck(const Call& call) const
{
    // The digest is that of q in decimal, so for q = 1 it is that of the text "1". Nothing here
    // changes q: the same check fits until somebody else does.
    return call.body["check"].text() == md5Hex(toText(q));
}

OwnedCard& Account::giveCard(Call& call, const BaseCard& kind)
{
    CardSerial serial;
    // Saving gives the serial its id, which becomes the card's. It has to come before the id is
    // used below.
    call.database.save(serial);
    if (kind.isHero) {
        // A second card of the same hero leaves the existing entry alone, with its progress and
        // the id of the first card.
        heroes.try_emplace(kind.id, Hero{.id = kind.id, .cardId = serial.id});
        if (activeHeroId == 0)
            activeHeroId = kind.id;
    }
    return takeOver({.id = serial.id, .baseId = kind.id, .power = kind.power});
}

// Stores the card just as it comes, with its workplace and sale mark, so the caller must have
// cleared what no longer holds. It makes no hero entry; giveCard does that before it calls this.
OwnedCard& Account::takeOver(const OwnedCard& card)
{
    if (std::ranges::count(collection, card.baseId) == 0)
        collection.push_back(card.baseId);
    return cards[card.id] = card;
}

void Account::removeCard(int cardId)
{
    // Copied first, because the card is gone after the erase and the hero is found by its kind.
    // The player must own the card.
    const int baseId = cards.at(cardId).baseId;
    cards.erase(cardId);
    heroes.erase(baseId);
    // No other hero moves up. 0 stands for none, and the next new hero from giveCard takes the
    // place.
    if (activeHeroId == baseId)
        activeHeroId = 0;
}

std::optional<Refusal> Account::checkFree(const std::vector<int>& cardIds) const
{
    // The first card that fails decides the refusal. A sale is tested before isFree, so what fails
    // there can only be at work. An empty list passes.
    for (const int cardId : cardIds) {
        const OwnedCard* card = findRow(cards, cardId);
        if (!card)
            return Refusal{ErrorCode::CardNotFound};
        if (card->isOnSale)
            return Refusal{ErrorCode::CardOnSale};
        if (!card->isFree())
            return Refusal{ErrorCode::CardInBuilding};
    }
    return {};
}

Json Account::describe(const OwnedCard& card) const
{
    return {{"id", card.id},
            {"base_card_id", card.baseId},
            {"power", card.power},
            {"last_used_at", card.lastUsedAt},
            {"player_id", id}};
}

std::int64_t Account::powerOf(const Call& call, const OwnedCard& card) const
{
    // Without a running boost the factor is 1 and the plain power comes out.
    const auto multiplier = Boosts::multiplier(call.tuning, Boost::Kind::Power, powerBoost, call.now);
    return timesRoundedUp(double(card.power), multiplier.value_or(1));
}

double Account::cooldownFactor(const Call& call) const
{
    // Without a tribe a default record stands in, so its cooldownLevel goes through the same
    // formula as any other.
    const int restLevel = tribe(call).value_or(TribeRecord{}).cooldownLevel;
    return Buildings::benefitFromLevel(call.tuning, BuildingType::cooldown, restLevel);
}

Seconds Account::cooldownOf(const Call& call, const OwnedCard& card) const
{
    return Cooldowns::remaining(card.base(), cooldownFactor(call), card.lastUsedAt, call.now);
}

int Account::freeCardCount() const
{
    return int(std::ranges::count_if(cards, [](const auto& entry) { return entry.second.isFree(); }));
}

// The pointers lead into `cards`, so use them before cards are removed.
std::vector<const OwnedCard*> Account::bestFruits() const
{
    std::vector<const OwnedCard*> fruits;
    for (const auto& [cardId, card] : cards)
        if (card.isFree() && !heroes.contains(card.baseId))
            fruits.push_back(&card);
    // Strongest first. The sort is stable, so equal cards keep their order in the table and the
    // same deck comes out each time.
    std::ranges::stable_sort(fruits, std::greater(), &OwnedCard::power);
    // The minimum matters: resizing a list of 3 up to deckSize would append null pointers, which
    // fruitPower would follow.
    fruits.resize(std::min<std::size_t>(fruits.size(), deckSize));
    return fruits;
}

std::int64_t Account::fruitPower() const
{
    std::int64_t power = 0;
    for (const OwnedCard* fruit : bestFruits())
        power += fruit->power;
    return power;
}

int Account::heroMaxRarity() const
{
    // Goes by the collection, so a hero whose card has been given up still counts. 0 if there has
    // been none.
    int highest = 0;
    for (const int baseId : collection)
        if (const BaseCard* kind = catalogue().baseCardWithId(baseId); kind && kind->isHero)
            highest = std::max(highest, kind->rarity);
    return highest;
}

std::vector<const OwnedCard*> Account::workersIn(BuildingType type) const
{
    std::vector<const OwnedCard*> workers;
    for (const auto& [cardId, card] : cards)
        if (card.workplace == type)
            workers.push_back(&card);
    return workers;
}

std::int64_t Account::benefitOfWorkers(const Call& call, BuildingType type) const
{
    // Workers count with their boosted power, so a power boost that starts or ends changes the
    // result without any card moving.
    std::vector<CardWithPower> workers;
    for (const OwnedCard* worker : workersIn(type))
        workers.push_back({worker->base(), powerOf(call, *worker)});
    return Buildings::benefitOfWorkers(call.tuning, type, workers, heroes, heroItemTable());
}

void Account::settleMine(const Call& call)
{
    // The whole time since the last settlement is valued by the present workers, which is why a
    // change of workers must wait until this has run.
    const std::int64_t dug = Buildings::minedGold(benefitOfWorkers(call, BuildingType::gold), call.now - mine.since);
    // What exceeds the capacity is lost: a stock of 900 plus 300 dug, with room for 1000, gives
    // 1000. The time moves on all the same.
    mine.stock = std::min(mine.stock + dug, Buildings::capacity(call.tuning, BuildingType::gold, mine.level));
    mine.since = call.now;
}

std::optional<TribeRecord> Account::fortOwner(const Call& call) const
{
    // The loan is for those without a tribe; a member gets his own tribe's record at any level.
    return tribeId == 0 && Buildings::lendsFort(call.tuning, level) ? newcomersRoom() : tribe(call);
}

void Account::freeStrandedWorkers(const Tuning& tuning)
{
    // Must stay in step with fortOwner, or cards would keep working in a fort that it no longer
    // finds.
    const bool hasFort = tribeId != 0 || Buildings::lendsFort(tuning, level);
    // Cards in the mine depend on the mine's level, those elsewhere on the fort. For a card
    // without a workplace the reset changes nothing.
    for (auto& [cardId, owned] : cards)
        if (owned.workplace == BuildingType::gold ? mine.level == 0 : !hasFort)
            owned.workplace.reset();
}

void Account::forgetFuture(Seconds now)
{
    // Pulls later times back to now and leaves earlier ones: with now at 1000, 1600 becomes 1000
    // and 700 stays. Otherwise settleMine would reckon with a negative span.
    mine.since = std::min(mine.since, now);
    for (auto& [cardId, owned] : cards)
        owned.lastUsedAt = std::min(owned.lastUsedAt, now);
}

int Account::rank(const Call& call) const
{
    return call.database.placeIn<Account>({"xp"}, id, xp);
}

int Account::leagueRank(const Call& call) const
{
    return leagueId == 0 ? 0 : call.database.placeIn<Account>(inLeague(leagueId), id, weeklyScore);
}

// Searches and the indexes in the header use these names too, such as "tribe_id" and "xp", so a
// renamed one has to change there as well.
void Account::fields(Fields& f)
{
    f("id", id);
    f("name", name);
    f("is_name_temp", isNameTemp);
    f("is_untouched", isUntouched);
    f("is_computer", isComputer);
    f("invite_key", inviteKey);
    f("invited_friends", invitedFriends);
    f("contact_email", contactEmail);
    f("linked_email", linkedEmail);
    f("verified_phone", verifiedPhone);
    f("profile", profile);
    f("updated_at", updatedAt);
    f("last_load_at", lastLoadAt);
    f("last_message_id", lastMessageId);
    f("counted_message_id", countedMessageId);

    f("level", level);
    f("xp", xp);
    f("total_quests", totalQuests);
    f("won_battles", wonBattles);
    f("lost_battles", lostBattles);
    f("live_battles", liveBattles);
    f("won_leagues", wonLeagues);
    f("q", q);
    f("league_id", leagueId);
    f("weekly_score", weeklyScore);
    f("previous_league_id", previousLeagueId);
    f("previous_league_rank", previousLeagueRank);
    f("tutorial_id", tutorialId);
    f("tutorial_index", tutorialIndex);
    f("switches", switches);
    f("trainer_id", trainerId);
    f("achievements", achievements);
    f("achievements_blob", achievementsBlob);

    f("gold", gold);
    f("nectar", nectar);
    f("potion", potion);
    f("xp_boost", xpBoost);
    f("power_boost", powerBoost);
    f("claimed", claimed);
    f("chance_box_opens_at", chanceBoxOpensAt);

    f("cards", cards);
    // A local, because the figure is derived: a save stores what the cards give at that moment,
    // and no member can fall out of step with them.
    std::int64_t power = fruitPower();
    f("fruit_power", power);
    f("cool_offs", coolOffs);
    f("collection", collection);
    f("combos", combos);
    f("heroes", heroes);
    f("active_hero_id", activeHeroId);
    f("hero_items", heroItems);

    f("mine", mine);
    f("bank", bank);

    f("tribe_id", tribeId);
    f("position", position);
    f("tribe_gifts", tribeGifts);
    f("is_invisible", isInvisible);
    f("is_coach", isCoach);
    f("trained_players", trainedPlayers);
}

std::optional<Account> chiefOf(const Call& call, const TribeRecord& tribe)
{
    // Gives a copy of the first chief found, or nothing if no member holds that position.
    for (const Account& member : call.database.where<Account>("tribe_id", tribe.id))
        if (member.position == TribePosition::Chief)
            return member;
    return {};
}

Routes::Handler withAccount(std::function<Answer(Call&, Account&)> handler)
{
    return [handler = std::move(handler)](Call& call) -> Answer {
        auto account = call.database.find<Account>(call.playerId);
        if (!account)
            return Refusal{ErrorCode::AccessDenied};
        // The handler must change this very object. If it loads and saves the caller's record a
        // second time, the save below overwrites that.
        Answer answer = handler(call, *account);
        // Set after the handler, which therefore still sees the time of the previous change and
        // whether the player was untouched.
        account->updatedAt = call.now;
        account->isUntouched = false;
        // A refusal undoes this with all else.
        call.database.save(*account);
        return answer;
    };
}

std::optional<std::vector<int>> readIdList(const Json& text)
{
    // Text that can't be parsed becomes a null value, which then fails to turn into a list. A
    // repeated id shows by the count: "[3,5,3]" has three entries but a set of two.
    const Json list = Json::parse(text.text()).value_or(Json());
    std::vector<int> ids;
    if (!list.into(ids) || std::ssize(std::set(ids.begin(), ids.end())) != list.size())
        return {};
    return ids;
}

std::optional<std::int64_t> readAmount(const Json& amount)
{
    // Comparing the whole number with the original finds fractions: 2.5 differs from any whole
    // number and gives nothing.
    return amount.int64() > 0 && double(amount.int64()) == amount.number() ? amount.asInteger() : std::nullopt;
}

} // namespace standin
