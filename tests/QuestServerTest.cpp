/*
 * Fights quests through the client against the test server and compares the result, the server's
 * account and the client's mainPlayer. A test changes the account on the server, loads it into the
 * client with startAt, then sends a deck with fight. The deck choosers read mainPlayer, so they
 * depend on that load. At the end they play a new player's first half hour, to measure how long he
 * has to wait for cards.
 */
#include "core/Constants.h"
#include "core/ErrorCode.h"
#include "core/ServerTime.h"
#include "features/battle/QuestManager.h"
#include "server/Account.h"
#include "server/Catalogue.h"
#include "tests/Fighting.h"

namespace {

using standin::Account;
using standin::Call;

// The counter q is set along with the count because the power of a quest follows from q. The load
// comes last and also brings over whatever a test changed in the account just before.
void startAt(TestGame& game, int quest)
{
    game.changeAccount([quest](Call&, Account& account) {
        account.totalQuests = quest;
        account.q = Quests::counterAt(quest);
    });
    game.load();
}

// The strongest first, without heroes.
std::vector<const UserCard*> readyCards()
{
    // The cooldowns are brought up to date first, since isUnavailable is asked right after and
    // time may have been skipped.
    UserCard::updateCooldownForAllCards();
    std::vector<const UserCard*> ready;
    for (const auto& [id, card] : mainPlayer.cards)
        if (!card.isUnavailable() && !card.cardUsedForBuilding && !card.base().isHero)
            ready.push_back(&card);
    // Cards of equal power keep their order in mainPlayer.cards, so the same cards always give the
    // same deck. The pointers lead into that map; the callers keep just the ids.
    std::ranges::stable_sort(ready, std::greater(), &UserCard::power);
    return ready;
}

// Two ways to choose a deck of at least that power. Each gives an empty one if there is none.

std::vector<int> strongestDeck(std::int64_t needed)
{
    // Fills the deck from the top even when fewer cards would do. For 100 with cards of 60, 50 and
    // 40, all three go in if there is room. Whatever is left of needed above zero means that even
    // the strongest deck is too weak.
    std::vector<int> deck;
    for (const UserCard* card : readyCards()) {
        if (std::ssize(deck) < Account::deckSize) {
            deck.push_back(card->id);
            needed -= card->power;
        }
    }
    return needed > 0 ? std::vector<int>() : deck;
}

// Tries the combinations depth first and keeps the one that exceeds needed by the least. For 100
// with cards of 90, 60, 50 and 15 it meets 150, 140 and 105 under the 90, then 110 under the 60,
// and returns 90 + 15.
std::vector<int> thriftyDeck(std::int64_t needed)
{
    const auto ready = readyCards();
    std::vector<int> best;
    std::int64_t bestPower = std::numeric_limits<std::int64_t>::max();
    std::vector<int> deck;
    const std::function<void(std::size_t, std::int64_t)> extend = [&](std::size_t from, std::int64_t power) {
        // The deck is copied into best, because the search goes on to change it. The strict
        // comparison keeps the first of several equally good decks.
        if (power >= needed && power < bestPower)
            std::tie(best, bestPower) = std::tie(deck, power);
        // Once needed is reached, further cards could only waste power, so the branch ends.
        // Starting at i + 1 uses each card once and tries each set in one order only.
        for (std::size_t i = from; i < ready.size() && power < needed && std::ssize(deck) < Account::deckSize; ++i) {
            deck.push_back(ready[i]->id);
            extend(i + 1, power + ready[i]->power);
            deck.pop_back();
        }
    };
    extend(0, 0);
    return best;
}

TEST(QuestServer, RefusesADeckThatMayNotFight)
{
    TestGame game({.player = TestGame::Who::Rich});
    startAt(game, 301);
    const int apple = owned("Apple").id;
    const int hero = owned("Xakhmi").id;
    // Takes the operation by value, so a case can be bent into a request that questWith does not
    // build.
    const auto changed = [](Operation quest, const std::function<void(Operation&)>& change) {
        change(quest);
        return quest;
    };
    const std::pair<Operation, int> cases[] = {
        {questWith({}), ErrorCode::NoCardChosen},
        {questWith({hero}), ErrorCode::NoCardChosen},
        {questWith({apple, owned("Fig").id}), ErrorCode::CardResting},
        {questWith({apple, owned("Corn").id}), ErrorCode::CardInBuilding},
        {questWith({apple, owned("Almond").id, owned("Grape").id, owned("Lemon").id, owned("Peach").id}),
         ErrorCode::NoRoomForCards},
        {questWith({apple, hero, owned("Xebelus").id}), ErrorCode::HeroNotFound},
        {changed(questWith({apple}), [&](Operation& quest) { quest.heroId = hero; }), ErrorCode::HeroNotFound},
        {changed(questWith({apple}), [](Operation& quest) { quest.attackingCards[9999]; }), ErrorCode::CardNotFound},
    };
    const Json before = Json::from(game.account());
    Failure failure;
    for (const auto& [quest, code] : cases) {
        EXPECT_FALSE(fight(game, quest, &failure));
        EXPECT_EQ(failure.code, code);
    }
    // A refusal must leave no trace: the whole account is compared, so a card put to rest or a
    // counter moved by any case would show.
    EXPECT_EQ(Json::from(game.account()), before);

    // Not even a lost quest can be sent twice.
    const auto q = mainPlayer.q;
    EXPECT_FALSE(fight(game, questWith({owned("Almond").id})).value().outcome);
    // Putting the client's counter back makes the next request look like a repeat of the one just
    // fought. The apple has been in refused decks only, so it is not resting and the refusal comes
    // from the counter.
    mainPlayer.q = q;
    EXPECT_FALSE(fight(game, questWith({apple}), &failure));
    EXPECT_EQ(failure.code, ErrorCode::Inconsistency);
}

TEST(QuestServer, TheGoldenHourIsAnnouncedAndDoublesGoldAndExperience)
{
    TestGame game({.player = TestGame::Who::Rich});
    const int apple = owned("Apple").id;
    // It is just after nine in the morning.
    const std::pair<GoldenTime, Seconds> cases[] = {
        {{"08:00", "09:00"}, 0}, {{"09:30", "10:00"}, 0}, {{"09:00", "10:00"}, 3600}, {{"23:00", "09:10"}, 600}};
    for (const auto& [time, left] : cases) {
        // The entry in front is long over at nine, so the running window must be found behind it.
        game.server().tuning().Golden_Times = {{0, {"06:00", "07:00"}}, {1, time}};
        // The apple fights in each round and would still be resting from the one before.
        game.changeAccount([apple](Call&, Account& account) { account.card(apple)->lastUsedAt = 0; });
        startAt(game, 1);
        EXPECT_NEAR(mainPlayer.bonusRemainingTime(), left, 30) << time.startTime;

        const Account before = game.account();
        // Taken with the level from before the fight, as the experience won may raise it.
        const auto usual = Quests::reward(Constants, 1, before.level);
        fight(game, questWith({apple}));
        EXPECT_EQ(game.account().gold - before.gold, usual.gold * (left > 0 ? 2 : 1));
        EXPECT_EQ(game.account().xp - before.xp, usual.xp * (left > 0 ? 2 : 1));
    }
}

TEST(QuestServer, ATieWinsAndALostBossSendsThePlayerBack)
{
    TestGame game({.player = TestGame::Who::Fresh});
    const int apple = owned("Apple").id;
    // The loss comes first, one point short of the needed power; the win then has exactly that
    // power. Both start from quest 20, which leads back to 11, the start of its station, or on to
    // 21.
    for (const bool isWon : {false, true}) {
        game.changeAccount([&](Call& call, Account& account) {
            // Uses the same counter that startAt writes below, so this is the very power the
            // server will ask for.
            const auto needed = Quests::power(call.tuning, 20, account.level, Quests::counterAt(20));
            account.card(apple)->power = isWon ? needed : needed - 1;
            account.card(apple)->lastUsedAt = 0;
        });
        startAt(game, 20);
        // Read before the fight, which moves the count and with it the power shown.
        const auto shown = Operation::getQuestPower();
        const auto gold = mainPlayer.gold;
        const Operation result = fight(game, questWith({apple})).value();

        EXPECT_EQ(result.outcome, isWon);
        EXPECT_TRUE(result.isBoss);
        EXPECT_EQ(result.questPower, shown.realPower);
        // The real power lies at least 20 inside both ends of the shown range, so neither end
        // gives it away.
        EXPECT_TRUE(shown.minPower <= shown.realPower - 20 && shown.realPower + 20 <= shown.maxPower);
        EXPECT_EQ(mainPlayer.totalQuests, isWon ? 21 : 11);
        EXPECT_EQ(mainPlayer.gold, gold + result.goldGain);
        EXPECT_EQ(result.goldGain > 0 && result.xpGain > 0 && result.giftNectar > 0, isWon);
        // The card rests for its full cooldown after a loss just as after a win.
        EXPECT_EQ(owned("Apple").cooldownRemaining(), owned("Apple").base().cooldown);
    }
}

TEST(QuestServer, HeroComboTribeAndBoostsAllCountAndAddUpOnTheClient)
{
    TestGame game({.player = TestGame::Who::Rich});
    game.changeAccount([](Call& call, Account& account) {
        account.addExperience(call.tuning, 1000);
        // With no combo known yet, the one made below counts as new.
        account.combos.clear();
        account.powerBoost = Boost{.id = 24, .creationTime = call.now};
        account.xpBoost = Boost{.id = 19, .creationTime = call.now};
        // One point ahead is enough to hold the first rank until the win adds to the tribe's
        // score.
        standin::TribeRecord rivals{.name = "Rivals", .score = account.tribe(call)->score + 1};
        call.database.save(rivals);
    });
    startAt(game, 26);
    const int twin = owned("Strawberry").id;
    const auto before = game.account();
    const auto tribeGold = mainPlayer.tribe->gold;
    const auto plain = Quests::reward(Constants, before.totalQuests, before.level);

    const Operation result = fight(game, questWith({twin, twin + 1, owned("Xakhmi").id})).value();
    const Fights::HeroBenefits& hero = result.attackerHeroData.value();
    // The power of the two equal cards before the combo; the combo doubles it, hence 2 * cards in
    // the sum below. The hero's own power and the boost's bonus are added without being doubled.
    const std::int64_t cards = 2 * mainPlayer.card(twin)->power;
    EXPECT_EQ(result.newComboCount, 1);
    EXPECT_EQ(mainPlayer.potionAmount, before.potion - 1);
    EXPECT_EQ(result.attackPower(), 2 * cards + hero.powerBenefit + owned("Xakhmi").power + result.attackBonusPower);
    EXPECT_TRUE(hero.powerBenefit > 0 && hero.goldBenefit > 0 && hero.cooldownBenefit > 0 &&
                result.attackBonusPower > 0);
    EXPECT_EQ(result.goldGain, plain.gold + hero.goldBenefit);
    // The boost doubles the experience, while the gold above grows by the hero's share alone.
    EXPECT_EQ(result.xpGain, 2 * plain.xp);
    EXPECT_EQ(mainPlayer.tribe->gold, tribeGold + result.goldGain / 5);
    EXPECT_EQ(mainPlayer.tribe->rank, 1) << "the win has taken it past the rivals";
    // The hero's cooldown benefit covers both cards, so each gets half. Dating the use that much
    // earlier makes the card ready sooner.
    EXPECT_EQ(mainPlayer.card(twin)->lastUsageDate, serverNow() - hero.cooldownBenefit / 2);
    EXPECT_EQ(game.account().combos, std::vector{2});
}

TEST(QuestServer, TheLastBossPaysThePromisedGoldAndEndsTheMap)
{
    TestGame game({.player = TestGame::Who::Rich});
    const int dragon = owned("Dragon").id;
    game.changeAccount([dragon](Call&, Account& account) { account.card(dragon)->power = 10'000'000; });
    startAt(game, Quests::totalWorldsLevelNumbers);
    EXPECT_FALSE(QuestManager::isFinishedQuestMap());
    EXPECT_GT(fight(game, questWith({dragon})).value().goldGain, Constants.QUEST_MAP_FINISHED_REWARD);
    game.load();
    // Only the client's count goes back to 1. The map must still be finished, so this cannot be
    // judged by the count.
    mainPlayer.totalQuests = 1;
    EXPECT_TRUE(QuestManager::isFinishedQuestMap());
}

TEST(QuestServer, ANewPlayersWeakestDeckLosesToTheFirstBoss)
{
    TestGame game({.player = TestGame::Who::Fresh});
    startAt(game, 10);
    const int kiwi = owned("Kiwi").id;
    // All four cards may fight, so value() holds a result and the false outcome is a real loss,
    // not a refusal.
    EXPECT_FALSE(fight(game, questWith({kiwi, kiwi + 1, owned("Cherry").id, owned("Watermelon").id})).value().outcome);
}

using ChooseDeck = std::vector<int> (*)(std::int64_t needed);

// The hero helps where the fruits alone are too weak.
std::vector<int> deckWithHero(ChooseDeck chooseFruits, std::int64_t needed)
{
    std::vector<int> deck = chooseFruits(needed);
    // Needs an active hero whose card the player owns, as at() throws otherwise.
    const UserCard& hero = mainPlayer.cards.at(mainPlayer.heroSet.at(mainPlayer.activeHeroID).cardId);
    if (!deck.empty() || hero.isUnavailable() || mainPlayer.level < Constants.UnlockLevel_Hero)
        return deck;
    // The fruits now have to bring only what the hero leaves: for 100 with a hero of 30, they need
    // 70. He joins a deck that has fruits in it, since the server refuses a hero alone.
    deck = chooseFruits(needed - hero.power);
    if (!deck.empty())
        deck.push_back(hero.id);
    return deck;
}

// But for his first hero he buys nothing, and he improves nothing. He waits until his deck reaches the top of the shown
// range.
void playFirstHalfHour(ChooseDeck chooseFruits)
{
    // All in seconds. A round takes at least choosing + outcome = 10, so no more than 180 quests
    // fit into the half hour.
    constexpr Seconds halfHour = 1800, firstMinutes = 300, choosing = 6, replay = 12, outcome = 4;
    const auto chooseDeck = [chooseFruits](std::int64_t needed) { return deckWithHero(chooseFruits, needed); };
    TestGame game({.player = TestGame::Who::New});
    game.changeAccount([](Call& call, Account& account) {
        const auto& kinds = standin::catalogue().baseCards;
        // Takes the first hero of the catalogue, which must hold one, as the result of the search
        // is used unchecked.
        account.giveCard(call,
                         std::ranges::find_if(kinds, [](const auto& kind) { return kind.second.isHero; })->second);
    });
    game.load();
    const Seconds start = serverNow();
    std::map<int, Seconds> reachedAt;
    Seconds waited = 0;
    Seconds longestWait = 0;
    Seconds longestEarlyWait = 0;

    while (serverNow() - start < halfHour) {
        game.skip(choosing);
        const auto needed = Operation::getQuestPower().maxPower;
        Seconds wait = 0;
        // Waits second by second until the cards that have rested make a deck. The assertion ends
        // the run instead of looping forever when they never do.
        for (; chooseDeck(needed).empty(); ++wait) {
            ASSERT_LT(wait, halfHour) << "stuck at quest " << mainPlayer.totalQuests;
            game.skip(1);
        }
        waited += wait;
        longestWait = std::max(longestWait, wait);
        // Follows the longest wait during the first minutes and then stands still, so later waits
        // do not count.
        if (serverNow() - start < firstMinutes)
            longestEarlyWait = longestWait;

        // No time has passed since the loop above found a deck, so the same one is chosen again.
        // It reaches the top of the range, which is why the quest must be won.
        const Operation result = fight(game, questWith(chooseDeck(needed))).value();
        ASSERT_TRUE(result.outcome);
        EXPECT_EQ(result.giftCard.has_value(), result.levelChange > 0);
        // Keeps the time when a level was first seen, as try_emplace leaves an existing entry
        // alone.
        reachedAt.try_emplace(mainPlayer.level, serverNow() - start);
        game.skip((questManager.sequelOf(result).hasReplay ? replay : 0) + outcome);
    }

    // at() throws for a level that was never seen after a fight, so this also fails if the player
    // has not stopped at level 2.
    EXPECT_LT(reachedAt.at(2), 60);
    EXPECT_LT(reachedAt.at(Constants.UnlockLevel_Mine), firstMinutes);
    EXPECT_GE(mainPlayer.level, Constants.UnlockLevel_Boosts);
    EXPECT_EQ(longestEarlyWait, 0);
    EXPECT_LT(longestWait, 120);
    EXPECT_LT(waited, halfHour / 3);
}

TEST(QuestServer, AThriftyPlayersFirstHalfHourKeepsMoving)
{
    playFirstHalfHour(thriftyDeck);
}

TEST(QuestServer, ACarelessPlayersFirstHalfHourKeepsMoving)
{
    playFirstHalfHour(strongestDeck);
}

} // namespace
