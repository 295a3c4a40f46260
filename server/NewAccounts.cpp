/*
 * Builds accounts in layers: a bare one at a given level, then the cards, wealth and history of a
 * beginner, a graduate or a sample player, taken from fixed tables. openAccount saves at once, so
 * the later steps work on an account that the database already has, and the makers save again when
 * they have filled it. The order within a maker matters, for the items need the heroes that the
 * cards bring, and the statistics read counts that are set just before. setLevel instead reshapes
 * an account that exists, and has no save of its own for it.
 */
#include "server/NewAccounts.h"

#include "base/Codecs.h"
#include "base/Strings.h"
#include "core/Tuning.h"
#include "data/ProfileTables.h"
#include "platform/Digest.h"
#include "rules/Levels.h"
#include "server/Admissions.h"
#include "server/Catalogue.h"
#include "server/SampleInbox.h"
#include "server/Tutorial.h"

#include <span>

namespace standin {

namespace {

// One row is one card. What a row leaves out keeps its default: not enhanced, ready for use and in
// no building.
struct StartCard {
    // The fruit's key, and the card's level.
    const char* fruit;
    int level;
    // How far it has been enhanced towards its limit.
    double enhanced = 0;
    // How much of its cooldown is left.
    double resting = 0;
    std::optional<BuildingType> workplace{};
};

// Any two of them win the first quests.
constexpr StartCard firstCards[] = {
    {"Apple", 1}, {"Orange", 1}, {"Grape", 1}, {"Strawberry", 1}, {"Watermelon", 1}, {"Kiwi", 1},
};

constexpr StartCard graduateCards[] = {
    {"Apple", 2},      {"Strawberry", 2},
    {"Banana", 1},     {"Cherry", 1},
    {"Watermelon", 1}, {"Kiwi", 1},
    {"Kiwi", 1},       {.fruit = "Carrot", .level = 3, .workplace = BuildingType::gold},
};

// The second row must stay a hero, since giveSampleItems looks him up by it to equip him. Rows
// that are alike still give separate cards.
constexpr StartCard sampleCards[] = {
    // Heroes; the first goes into battle.
    {"Xakhmi", 8},
    {"Xebelus", 5},
    {"Zadovavo", 3},
    // Regular fruits of every level, with twins to evolve.
    {"Almond", 1},
    {"Grape", 1, 0.3},
    {"Lemon", 2},
    {"Lemon", 2, 0.5},
    {"Peach", 2, 1},
    {"Strawberry", 3},
    {"Strawberry", 3},
    {"Mango", 3, 0.6},
    {"Apple", 4, 0.4},
    {"Banana", 4},
    {"Coconut", 5, 0.2},
    {"Pineapple", 6},
    {"Watermelon", 7, 0.1},
    // Special, monster and crystal.
    {"KiwiC", 4},
    {"PomegranateC", 5, 0.5},
    {"CherryE", 1},
    {"Dragon", 1},
    // Resting.
    {"Orange", 5, 0, 0.5},
    {"Fig", 6, 0.3, 0.9},
    {"MushroomE", 2, 0, 0.7},
    {"Star", 2, 0, 0.4},
    // At work, with a free slot in each building.
    {.fruit = "Carrot", .level = 5, .workplace = BuildingType::gold},
    {.fruit = "Corn", .level = 4, .workplace = BuildingType::gold},
    {.fruit = "Garlic", .level = 4, .workplace = BuildingType::offensive},
    {.fruit = "Hazelnut", .level = 4, .workplace = BuildingType::defensive},
    {.fruit = "Olive", .level = 3, .workplace = BuildingType::defensive},
};

// Changes each card through the reference that giveCard returns, and only before the next card is
// given. The account isn't saved here.
void giveCards(Call& call, Account& account, std::span<const StartCard> cards)
{
    for (const StartCard& start : cards) {
        const BaseCard& kind = kindOf(start.fruit, start.level);
        OwnedCard& card = account.giveCard(call, kind);
        // Adds a share of the way from the kind's own power to its limit, without the fraction.
        // For a kind with power 100 and limit 180, 0.5 adds 40 and 1 adds the whole 80.
        card.power += std::int64_t(start.enhanced * double(kind.powerLimit - kind.power));
        // The last use is dated back by the part of the cooldown that is over: with half of 600
        // seconds left, it was 300 seconds ago. A ready card keeps what giveCard has set.
        if (start.resting > 0)
            card.lastUsedAt = call.now - Seconds((1 - start.resting) * kind.cooldown);
        card.workplace = start.workplace;
    }
}

// Must run after giveCards, for it equips heroes who came with the cards. Whatever a hero carries
// is also in the list of owned items; 7 is owned, but nobody carries it.
void giveSampleItems(Account& account)
{
    // One minion is left for him to buy.
    account.heroItems = {1, 2, 4, 7, 8};
    Hero& first = account.heroes.at(account.activeHeroId);
    first.items = {{.itemId = 2, .position = 1}, {.itemId = 4, .position = 1}, {.itemId = 8, .position = -1}};
    first.potion = catalogue().baseCards.at(first.id).potion_limit / 2;
    // Heroes are found by the id of their kind, not by that of the owned card.
    account.heroes.at(kindOf(sampleCards[1].fruit, sampleCards[1].level).id).items = {{.itemId = 1, .position = 1}};
}

void giveSampleHistory(const Call& call, Account& account)
{
    // His quests still have replays, a boss is near, and it takes some of his better cards to win.
    account.totalQuests = 26;
    account.q = 20'000;
    account.wonBattles = 42;
    account.lostBattles = 11;
    account.leagueId = 23;
    account.weeklyScore = 55;
    account.previousLeagueId = 24;
    account.previousLeagueRank = 2;
    account.combos = {1, 2};
    account.profile.moodId = 3;
    account.profile.ownedAvatars = {305};
    account.profile.medals = {{MedalId::Commander, 1}};

    // What these statistics have earned, the tutorials, and the beginners' tasks.
    account.achievements = {1, 5, 6, 9, 13, 18, 22, 26, 30, 34, 150, 151, 152};
    for (int task = 2001; task <= 2012; ++task)
        account.achievements.push_back(task);
    // Reads the fields set above, so it has to come after them: 42 won battles, and 26 - 1 = 25
    // won quests. The playing time is three hours in milliseconds.
    const Json statistics{{"version", 1},
                          {"updateTime", call.now},
                          {"playerLevel", account.level},
                          {"numberOfsquashedRizazo", 23},
                          {"numberOfWonBattle", account.wonBattles},
                          {"numberOfWonQuest", account.totalQuests - 1},
                          {"numberOfEvolvedCards", 6},
                          {"numberOfEnhancedCards", 18},
                          {"numberOfCollectedGold", 3200},
                          {"timeOfPlaying", 3 * hour * 1000}};
    account.achievementsBlob = base64::encode(statistics.dump());
}

Account makeBeginner(Call& call)
{
    Account account = openAccount(call, 1, 0);
    account.gold = 1'000;
    account.mine.since = call.now;
    giveCards(call, account, firstCards);
    beginTutorial(call, account);
    return account;
}

// He has gold for the mine's first upgrade, and the next level is only a few quests away.
Account makeGraduate(Call& call)
{
    Account account = openAccount(call, call.tuning.UnlockLevel_Mine, 0.5);
    account.gold = 25'000;
    account.nectar = 20;
    // Dated six hours back, while a beginner's mine counts from now.
    account.mine.since = call.now - 6 * hour;
    giveCards(call, account, graduateCards);
    return account;
}

} // namespace

// The level isn't set directly. The account gets all the experience that leads there, and
// addExperience turns it into a level.
Account openAccount(Call& call, int level, double progress)
{
    constexpr int inviteKeyLength = 8;
    Account account{.inviteKey = secureRandomText(inviteKeyLength), .updatedAt = call.now};
    // The total for the level before is where this level begins, and its own total is where it
    // ends. If those are 300 and 500, a progress of 0.5 gives 400 points. The fraction is cut off.
    const auto start = double(Levels::xpForNextLevel(call.tuning, level - 1));
    const auto end = double(Levels::xpForNextLevel(call.tuning, level));
    account.addExperience(call.tuning, std::int64_t(std::lerp(start, end, progress)));
    call.database.save(account);
    return account;
}

Account makeNewPlayer(Call& call)
{
    Account account = call.newcomers == Newcomers::Beginners ? makeBeginner(call) : makeGraduate(call);
    // The id keeps temporary names apart: account 57 becomes "NEWBIE57". It can be used here
    // because openAccount has saved the account already.
    account.name = concat(temporaryNameMark, account.id);
    account.isNameTemp = true;
    call.database.save(account);
    return account;
}

// Looks the tribe up by its name. One that is found is returned as it is now, with whatever has
// changed in it; the values below are only for a new one.
TribeRecord provideTribe(Call& call, const SamplePlayer& sample)
{
    if (const auto tribe = call.database.findBy<TribeRecord>("name", sample.tribe))
        return *tribe;
    TribeRecord tribe{.name = sample.tribe,
                      .description = sample.motto,
                      .status = Tribe_Status_Invite_Only,
                      .gold = 180'000,
                      .score = 1'450,
                      .donatesNumber = 14,
                      .defenseLevel = 3,
                      .offenseLevel = 2,
                      .cooldownLevel = 2,
                      .mainhallLevel = 2};
    call.database.save(tribe);
    return tribe;
}

Account makeSamplePlayer(Call& call, const SamplePlayer& sample)
{
    const TribeRecord tribe = provideTribe(call, sample);
    // The tribe may have had a chief since it was provided. He is made an elder and saved before
    // the sample player takes his place, or the tribe would have two chiefs.
    if (auto deputy = chiefOf(call, tribe)) {
        deputy->position = TribePosition::Elder;
        call.database.save(*deputy);
    }

    Account account = openAccount(call, 12, 0.6);
    account.name = sample.name;
    account.profile.avatarId = sample.avatarId;
    // He may write in the chats at once.
    account.verifiedPhone = "09120000000";
    account.gold = 750'000;
    account.nectar = 1'200;
    account.potion = 18;
    account.mine = {.level = 3, .since = call.now - 14 * hour};
    account.bank = {.level = 3, .balance = 32'000};
    account.tribeId = tribe.id;
    account.position = TribePosition::Chief;
    giveCards(call, account, sampleCards);
    giveSampleItems(account);
    giveSampleHistory(call, account);
    call.database.save(account);
    fillSampleInbox(call, account);
    return account;
}

void setLevel(Call& call, Account& account, int level)
{
    // The level is set outright so that it can also go down. The points are cleared because
    // addExperience adds to what is there, and the old ones would carry the player past the
    // level's start.
    account.level = level;
    account.xp = 0;
    // The same starting point that openAccount reaches with a progress of 0.
    account.addExperience(call.tuning, Levels::xpForNextLevel(call.tuning, level - 1));
    if (level < call.tuning.UnlockLevel_Tribe)
        leaveTribe(call, account);
    // The bank has no unlock level of its own here, so it goes with the mine. Both are set back
    // whole, and the bank's balance is lost.
    if (level < call.tuning.UnlockLevel_Mine) {
        account.mine = {};
        account.bank = {};
    }
    if (level < call.tuning.UnlockLevel_League)
        account.leagueId = account.weeklyScore = 0;
    // Comes last, when the level is final and the locked buildings have been reset.
    account.freeStrandedWorkers(call.tuning);
}

} // namespace standin
