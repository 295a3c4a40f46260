/*
 * Checks what the server gives and remembers for a player who is still learning: his place in the
 * script, his trainer, quests that weak cards can win, and what certain levels bring. The
 * TutorialServer tests post requests through a scripted player and read the raw answers. The
 * Lessons tests run the game client instead, fight quests with it and read mainPlayer. They
 * prepare a situation by changing the account on the server, so a load has to follow before the
 * client knows of it.
 */
#include "core/Constants.h"
#include "core/ErrorCode.h"
#include "data/GameData.h"
#include "features/shop/ShopEndpoints.h"
#include "features/tutorial/TutorialEndpoints.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Settings.h"
#include "rules/Levels.h"
#include "server/Catalogue.h"
#include "server/Chat.h"
#include "tests/Fighting.h"
#include "tests/ScriptedPlayer.h"

namespace {

using standin::Account;
using standin::Call;

std::vector<int> weakestFirst()
{
    std::vector<int> ids;
    for (const auto& [id, card] : mainPlayer.cards)
        if (!card.base().isHero)
            ids.push_back(id);
    // Cards of equal power keep the order in which mainPlayer.cards lists them, so ties do not
    // change the choice from one call to the next.
    std::ranges::stable_sort(ids, {}, [](int id) { return mainPlayer.cards.at(id).power; });
    return ids;
}

// Straight from the server, for the game keeps some of it.
struct TutorialServer : testing::Test {
    TutorialServer()
    {
        // Has to come before the first load, which makes the account: where a new player stands in
        // the tutorial depends on this choice.
        world.server.welcome(standin::Newcomers::Beginners);
        key = player.load()["restore_key"].text();
    }

    Json loadAgain() { return player.load(key); }

    TestWorld world;
    // Declared after world, since it refers to the server in there and must be gone before it.
    standin::ScriptedPlayer player{world.server};
    std::string key;
};

struct Lessons : testing::Test {
    // The first pack holds the hero whom he chooses at the very beginning.
    int chooseHero()
    {
        standin::ScriptedPlayer self(game.server());
        self.load(mainPlayer.restoreKey);
        // Asked without a card, the server only names the heroes on offer. The same request with
        // one of them is the purchase.
        const Json offer = self.post(API_BuyCardPack, {{"type", 32}})["data"]["base_card_id_set"];
        EXPECT_TRUE(self.post(API_BuyCardPack, {{"type", 32}, {"base_card_id", offer[0]}})["status"].boolean());
        // The purchase went past the client, so mainPlayer has no hero until it loads again.
        game.load();
        return mainPlayer.heroSet.at(mainPlayer.activeHeroID).cardId;
    }

    // Two of his weakest cards fight, and have rested before.
    Operation fightQuest(std::vector<int> deck = {}, Failure* failure = nullptr)
    {
        game.skip(60);
        const auto fruits = weakestFirst();
        // A hero passed in makes a deck of three. He cannot be in it twice, for weakestFirst
        // leaves heroes out, but the player must own at least two other cards.
        deck.insert(deck.end(), fruits.begin(), fruits.begin() + 2);
        return fight(game, questWith(deck), failure).value_or(Operation());
    }

    // The next fight that he wins takes him there.
    void bringBefore(int level)
    {
        game.changeAccount([level](Call& call, Account& account) {
            // Leaves him one point short of the level: if it begins at 500 and he has 120, he is
            // given 379 and stands at 499.
            account.addExperience(call.tuning, Levels::xpForNextLevel(call.tuning, level - 1) - 1 - account.xp);
        });
        game.load();
    }

    TestGame game{{.player = TestGame::Who::New}};
};

TEST_F(TutorialServer, KeepsThePlaceOfANewPlayerAndNobodyElses)
{
    Json loaded = loadAgain();
    EXPECT_FALSE(loaded["is_existing_player"].boolean());
    EXPECT_EQ(loaded["tutorial_id"], TutorialEngine::firstStepId);
    EXPECT_TRUE(loaded["retouched_tutorial"].boolean());

    // Saving a place is also what turns him into an existing player for the next load.
    player.post(API_TutorialStateSet, {{"id", 300}, {"index", 5}});
    loaded = loadAgain();
    EXPECT_TRUE(loaded["is_existing_player"].boolean());
    EXPECT_EQ(loaded["tutorial_id"], 300);
    EXPECT_EQ(loaded["tutorial_index"], 5);

    const int lastStep = TutorialScript::read(builtInFile("TutorialData"))->steps.back().id;
    world.server.welcome(standin::Newcomers::Graduates);
    for (const std::string& other : {std::string(), world.settings.key("samplePlayer")}) {
        standin::ScriptedPlayer veteran(world.server);
        loaded = veteran.load(other);
        EXPECT_TRUE(loaded["is_existing_player"].boolean());
        EXPECT_EQ(loaded["tutorial_id"], lastStep);
        // The names must be absent altogether; a value of false would not do.
        for (const char* name : {"retouched_tutorial", "hero_tutorial_at_first", "coach_info"})
            EXPECT_FALSE(loaded.has(name)) << name;
    }
}

TEST_F(TutorialServer, GivesANewPlayerATrainerWhoStays)
{
    world.server.populate(standin::Others::Still);
    standin::ScriptedPlayer pupil(world.server);
    const Json loaded = pupil.load();
    EXPECT_TRUE(loaded["coach_test"].boolean());
    const std::string name = loaded["coach_info"]["name"].text();
    EXPECT_FALSE(name.empty() || standin::isPersian(name)) << name << " teaches in an English game";
    EXPECT_FALSE(loaded["coach_info"]["tribe_name"].text().empty());
    EXPECT_EQ(pupil.load(loaded["restore_key"].text())["coach_info"], loaded["coach_info"]);
}

TEST_F(Lessons, AnyTwoCardsWinUntilTheFirstPackWhichLeavesEnoughToEnhance)
{
    const int hero = chooseHero();
    Failure failure;
    fightQuest({hero}, &failure);
    EXPECT_EQ(failure.code, ErrorCode::LevelTooLow);
    // The assertion also ends the loop: a player who keeps losing might never reach the level.
    while (mainPlayer.level < Constants.UnlockLevel_Hero)
        ASSERT_TRUE(fightQuest().outcome) << mainPlayer.totalQuests;
    EXPECT_EQ(mainPlayer.totalQuests, 3);
    EXPECT_TRUE(fightQuest({hero}).outcome);

    standin::ScriptedPlayer self(game.server());
    self.load(mainPlayer.restoreKey);
    // Paid from what he has earned so far, with no gold added by the test. If prices outgrow
    // rewards, either this or the enhancement below is refused.
    ASSERT_TRUE(self.post(API_BuyCardPack, {{"type", 1}})["status"].boolean());
    game.load();
    const auto fruits = weakestFirst();
    const UserCard& strongest = mainPlayer.cards.at(fruits.back());
    EXPECT_TRUE(succeeds(game, [&](Action onSuccess, FailureCallback onFailure) {
        strongest.enhanceWithCards({fruits[0], fruits[1]}, onSuccess, onFailure);
    }));
}

TEST_F(Lessons, OneGroupLosesItsSecondQuestUntilItHasAHero)
{
    game.setSwitches({{"hero_tutorial_at_first", false}, {"hero_tutorial_at_second_quest", true}});
    EXPECT_TRUE(mainPlayer.heroTutorialAfterSecondQuest && !mainPlayer.heroTutorialAtFirst);
    EXPECT_TRUE(fightQuest().outcome);
    EXPECT_FALSE(fightQuest().outcome);
    // The lost quest counts as well: one won and one lost make two.
    EXPECT_EQ(mainPlayer.totalQuests, 2);
    EXPECT_TRUE(fightQuest({chooseHero()}).outcome);
    EXPECT_EQ(mainPlayer.level, Constants.UnlockLevel_Hero);
}

// The task banner counts them.
TEST_F(Lessons, LevelSixIsSevenQuestsAwayAndFiveForTheGroupThatLearnsFaster)
{
    for (const bool isFaster : {false, true}) {
        standin::ScriptedPlayer self(game.server());
        // Each group starts with an account of its own, so the levels gained in the first round do
        // not shorten the second.
        game.load({.restoreKey = self.load()["restore_key"].text()});
        game.setSwitches({{"more_xp", isFaster}});
        int quests = 0;
        while (mainPlayer.level < 6) {
            game.changeAccount([](Call&, Account& account) { account.cards.begin()->second.power = 1'000; });
            game.load();
            game.skip(60);
            ASSERT_TRUE(fight(game, questWith({mainPlayer.cards.begin()->first})).value().outcome);
            quests += mainPlayer.level >= 5;
        }
        // The fight that lifts him to level 5 is counted too and is taken off here: 8 counted
        // fights are that one and the 7 that lead on to level 6.
        EXPECT_EQ(quests - 1, isFaster ? 5 : 7);
    }
}

TEST_F(Lessons, TheLevelOfHeroItemsPaysForTheFirstMinion)
{
    chooseHero();
    bringBefore(Constants.UnlockLevel_HeroItems);
    const auto nectar = mainPlayer.nectar;
    const Operation result = fightQuest();
    EXPECT_EQ(mainPlayer.level, Constants.UnlockLevel_HeroItems);
    // The gift is the only nectar that the fight may bring, and the client must have added it
    // once.
    EXPECT_EQ(mainPlayer.nectar, nectar + result.giftNectar);
    const auto isPaid = [](const auto& entry) {
        const BaseHeroItem& item = entry.second;
        return item.category == HeroItemCategory::Minions && item.unlock_level <= mainPlayer.heroMaxRarity &&
               item.cost <= mainPlayer.nectar;
    };
    EXPECT_TRUE(std::ranges::any_of(standin::heroItemTable(), isPaid));
}

TEST_F(Lessons, TwinsComeOnceAndAreRepeatedUntilTheirLessonIsOver)
{
    constexpr int level = 6;
    // Looks the card up afresh each time, because both the setting and the cards can change with a
    // load or a fight. It is null when he does not own the card.
    const auto required = [] { return mainPlayer.card(settings[Setting::tutorialRequiredCardID].integer()); };
    const auto apples = [] {
        return std::ranges::count_if(mainPlayer.cards,
                                     [](const auto& entry) { return entry.second.base().fruitKey() == "Apple"; });
    };
    bringBefore(level);
    // He may have used up the one that he began with.
    game.changeAccount([](Call&, Account& account) { account.removeCard(owned("Apple").id); });
    game.load();
    fightQuest();
    ASSERT_EQ(mainPlayer.level, level);
    ASSERT_TRUE(required());
    const auto count = apples();
    EXPECT_GE(count, 2);

    fightQuest();
    ASSERT_TRUE(required());
    EXPECT_EQ(apples(), count);
    // The server repeats the twins in its answer, and the client must not add them a second time
    // beside those it has.
    EXPECT_EQ(std::ssize(mainPlayer.cards), std::ssize(game.account().cards));

    const auto hasTwinsAfter = [&](const std::function<void(Account&)>& change) {
        game.changeAccount([&](Call&, Account& account) { change(account); });
        game.load();
        fightQuest();
        return required() != nullptr;
    };
    // Step 2100 is the first at which the lesson counts as over; at 2099 the twins are still
    // named.
    EXPECT_FALSE(hasTwinsAfter([](Account& account) { account.tutorialId = 2100; }));
    EXPECT_TRUE(hasTwinsAfter([](Account& account) { account.tutorialId = 2099; }));
    // Has to be the last case, and to follow one that ends with the twins named, since it needs
    // the required card in order to remove it.
    EXPECT_FALSE(hasTwinsAfter([&](Account& account) { account.removeCard(required()->id); }));
}

TEST_F(Lessons, AFightTellsOfTheNewLeague)
{
    bringBefore(Constants.UnlockLevel_League);
    EXPECT_EQ(mainPlayer.leagueId, 0);
    // The test does not load again after this, so the league has to come with the fight.
    fightQuest();
    EXPECT_GT(mainPlayer.leagueId, 0);
}

} // namespace
