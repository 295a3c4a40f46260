/*
 * Plays tutorial sequences on the game's screens, once in English and once in Persian. The fixture
 * turns a list of steps into a tutorial script, opens a screen and presses whatever the tutorial
 * shows until its index has passed the last step. A signal from the tutorial's hosts tells whether
 * the lesson was dropped on the way, so a test can tell a lesson learnt from one that was passed
 * over or cut off. Requests, accounts and the open scene then show what the presses have done.
 */
#include "core/Endpoints.h"
#include "features/battle/FightScenes.h"
#include "features/cards/CardLessons.h"
#include "features/cards/CardOverlay.h"
#include "features/navigation/CardScenes.h"
#include "features/navigation/RankingScenes.h"
#include "features/rankings/RankingEndpoints.h"
#include "features/shop/ShopEndpoints.h"
#include "features/tribe/TribeEndpoints.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Settings.h"
#include "tests/Improving.h"
#include "tests/Lessons.h"
#include "tests/Shopping.h"

namespace {

// A player who presses only what the tutorial's finger points at, and lets mentors, alerts and films have their say.
class ScreenLessons : public testing::TestWithParam<const char*> {
protected:
    struct Step {
        std::string scene;
        // Left empty, the step is written as informative, otherwise as an action.
        std::string key;
        int packId = 0;
    };

    ScreenLessons()
    {
        tutorialHosts.lessonDropped.connect(stage.life, [this] { isDropped = true; });
    }

    // One sequence, which begins on the screen that opens. Says whether all of its steps were done.
    template <class Params>
    bool learn(Params params, const std::vector<Step>& steps)
    {
        Json::Array script;
        for (const Step& step : steps) {
            Json json{{"type", step.key.empty() ? "informative" : "action"},
                      {"scene", step.scene},
                      {"key", step.key},
                      {"packId", step.packId},
                      {"text", Json::array({"Olive raises the alarm"})},
                      {"image", "Olive"}};
            // Every step but the first names step 1 as the start of its sequence, so that the
            // steps belong together as one.
            if (!script.empty())
                json.set("sequenceStart", 1);
            script.push_back(json);
        }
        // Steps count from 1, so after three steps this entry is number 4, and hasEnded holds once
        // the index has reached it.
        script.push_back({{"type", "end"}, {"scene", "Nowhere"}});
        game.open(HomeParams::scenePath);
        teach(game, script);
        // Cleared only now, so that a drop caused by going home or by changing the script isn't
        // counted against this lesson.
        isDropped = false;
        game.open(Params::scenePath, std::move(params));

        const auto hasEnded = [&] { return TutorialManager2.tutorialIndex > std::ssize(steps); };
        // At most 30 presses, each after 1500 ms in which the lesson hasn't ended by itself, so a
        // stuck lesson is given up after 45 seconds of waiting.
        for (int press = 0; press < 30 && !game.advanceUntil(hasEnded, 1500); ++press) {
            if (game.shows("pointer"))
                game.tapAt(game.get("pointer").localToContent());
            else if (game.shows("Done Button"))
                game.tap("Done Button");
            else
                tapStage(game);
        }
        game.advance(300);
        return hasEnded() && !isDropped;
    }

    // It can't be taught, and leaves the player free.
    template <class Params>
    bool passesOver(Params params, const std::string& key, int packId = 0)
    {
        // The script has two steps here. An index of 3 lies past both, so hasEnded holds, and
        // learn can have failed only because the lesson was dropped. It also shows that the rest
        // of the sequence, the step on Nowhere, was skipped along with the first.
        return !learn(std::move(params), {{Params::scenePath, key, packId}, {"Nowhere"}}) && isDropped &&
               !spotlight.isShowing() && game.canReach("back") && TutorialManager2.tutorialIndex == 3;
    }

    // Asks anew at each call, and throws if there is no card to enhance.
    static const UserCard& fruit() { return *mainPlayer.card(CardLessons::cardToEnhance().value()); }

    void takeItems()
    {
        // Items lie in two places, the player's own list and each hero's set. The change touches
        // only the server's record until the game loads it again.
        game.changeAccount([](standin::Call&, standin::Account& account) {
            account.heroItems.clear();
            for (auto& [id, hero] : account.heroes)
                hero.items.clear();
        });
        game.load();
    }

    TestGame game{{.player = TestGame::Who::Rich, .language = GetParam()}};
    bool isDropped = false;
};

INSTANTIATE_TEST_SUITE_P(Languages, ScreenLessons, testing::Values("en", "fa"));

TEST_P(ScreenLessons, LeadFromTheCardsThroughAnEnhancementAndHome)
{
    for (const bool hasBetterLesson : {true, false}) {
        mainPlayer.improveEnhanceTutorial = hasBetterLesson;
        EXPECT_TRUE(learn(CardsParams{.isTutorial = true}, {{"Scenes.Cards", "pointAtCard"},
                                                            {"Scenes.CardOverlay", "pointAtEnhance"},
                                                            {"Scenes.Enhance", "pointAtCard"},
                                                            {"Scenes.EnhanceAnimationScene"},
                                                            {"Scenes.Cards", "goToHomeOnComplete"}}));
        EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
    }
    EXPECT_EQ(game.requests(API_EnhanceCard).size(), 2u);
}

TEST_P(ScreenLessons, LeadFromTheCardsToTheTwinsOfTheGivenCard)
{
    const BaseCard& apple = kindOf("Apple", 1);
    giveCard(game, apple.id);
    // The lesson is given the second apple, so the first can serve as its twin.
    settings.saveSetting(Setting::tutorialRequiredCardID, giveCard(game, apple.id));
    // The lesson ends once Evolve is open. The taps below go on by hand and need that scene, hence
    // the ASSERT.
    ASSERT_TRUE(learn(CardsParams{.isTutorial = true}, {{"Scenes.Cards", "pointAtEvolveCard"},
                                                        {"Scenes.Cards", "showCardOverlayOfApple"},
                                                        {"Scenes.CardOverlay", "pointAtEvolve"},
                                                        {"Scenes.Evolve"}}));
    EXPECT_FALSE(game.shows("back"));
    tapTwin(game, 0);
    tapTwin(game, 1);
    game.tap("evolveButton");
    EXPECT_TRUE(comesTo(game, "Scenes.EvolveAnimationScene"));
    EXPECT_FALSE(isDropped);
    EXPECT_EQ(game.requests(API_EvolveCard).size(), 1u);
}

TEST_P(ScreenLessons, LeadFromTheCardsToTheFirstItem)
{
    takeItems();
    // The second time without the page's own lesson, and with success.
    for (const bool isOwnLessonOver : {false, true}) {
        settings.saveSetting(Setting::sawTutorialOfHeroScene, isOwnLessonOver);
        if (!isOwnLessonOver)
            game.answer(API_BuyHeroItem, standin::Refusal{102});
        const bool hasLearnt = learn(CardsParams{.isTutorial = true}, {{"Scenes.Cards", "pointAtHeroButton"},
                                                                       {"Scenes.HeroScene", "pointAtItem"},
                                                                       {"Scenes.ItemInfoOverlay", "pointAtBuyItem"},
                                                                       {"Scenes.ItemInfoOverlay", "pointAtUseItem"}});
        // In the first round the purchase is refused, so the sequence can't be completed and learn
        // gives false. In the second all four steps are done.
        EXPECT_EQ(hasLearnt, isOwnLessonOver);
        // Whoever has bought it wears it.
        EXPECT_EQ(game.canReach("close"), !isOwnLessonOver);
        // An item that is worn stays in the account's list as well, so both counts are 1 after the
        // purchase.
        EXPECT_EQ(game.account().heroItems.size(), isOwnLessonOver ? 1u : 0u);
        EXPECT_EQ(mainPlayer.heroSet[mainPlayer.activeHeroID].items.size(), isOwnLessonOver ? 1u : 0u);
    }
}

TEST_P(ScreenLessons, SellAPackWhoseCardsFlyHome)
{
    EXPECT_TRUE(learn(ShopParams{.selectedTab = 2, .isTutorial = true},
                      {{"Scenes.Shop", "pointAtPack", 3}, {"Scenes.ShopAnimationScene"}, {"Scenes.Home"}}));
    // Presses on the stage while the cards fly mustn't buy a second pack.
    EXPECT_EQ(game.requests(API_BuyCardPack).size(), 1u);
}

TEST_P(ScreenLessons, LeadThroughTheOtherScreens)
{
    // The last test turns the first two off, and there pointAtTrainerStatus is passed over. Here
    // it has to be taught.
    mainPlayer.betterLeagueTutorial = mainPlayer.coachTest = mainPlayer.mobileNumberVerified = true;
    mainPlayer.level = 50;
    mainPlayer.totalQuests = 5;
    EXPECT_TRUE(
        learn(WorldMapParams{.isTutorial = true}, {{"Scenes.WorldMap", "pointAtFirstNode"}, {"Scenes.ChooseDeck"}}));
    EXPECT_TRUE(learn(
        LeagueParams{},
        {{"Scenes.LeagueScene", "callHighlight"}, {"Scenes.LeagueScene", "pointAtLeagues"}, {"Scenes.LeagueScene"}}));
    game.answer(API_TribeCoach, Json{{"coach_status", true}});
    EXPECT_TRUE(learn(MessagesParams{},
                      {{"Scenes.MessagesScene", "goToThirdTab"}, {"Scenes.MessagesScene", "pointAtTrainerStatus"}}));
    EXPECT_TRUE(
        learn(CardsParams{}, {{"Scenes.Cards", "pointAtComboButton"}, {"Scenes.ComboListScene", "highlightPotion"}}));
}

TEST_P(ScreenLessons, ArePassedOverWhereTheyCantBeTaught)
{
    const int card = fruit().id;
    takeItems();
    // Any of the player's calls brings his money back.
    const auto impoverish = [] { mainPlayer.gold = mainPlayer.nectar = mainPlayer.activeHeroID = 0; };
    for (const char* key : {"pointAtCard", "pointAtEvolveCard", "showCardOverlayOfApple", "pointAtHeroButton"}) {
        impoverish();
        EXPECT_TRUE(passesOver(CardsParams{.isTutorial = true}, key)) << key;
    }
    EXPECT_TRUE(passesOver(EnhanceParams{.enhanceCard = card, .isTutorial = true}, "pointAtCard"));
    EXPECT_TRUE(passesOver(ShopParams{.selectedTab = 2, .isTutorial = true}, "pointAtPack", 1));
    EXPECT_TRUE(passesOver(HeroParams{}, "pointAtItem"));
}

TEST_P(ScreenLessons, LeaveAWayOnAfterARefusal)
{
    game.answer(API_BuyCardPack, standin::Refusal{102});
    EXPECT_FALSE(learn(ShopParams{.selectedTab = 2, .isTutorial = true}, {{"Scenes.Shop", "pointAtPack", 1}}));
    EXPECT_TRUE(isDropped);
    // An alert lies above the screen and would keep the buttons below it out of reach.
    if (scenes.overlay())
        closeAlert(game);
    EXPECT_TRUE(game.canReach("back") && game.canReach("item2.buy"));

    // Whoever leaves instead of trying again has had the lesson.
    const int card = fruit().id;
    game.answer(API_EnhanceCard, standin::Refusal{102});
    mainPlayer.improveEnhanceTutorial = true;
    EXPECT_FALSE(learn(EnhanceParams{.enhanceCard = card, .isTutorial = true}, {{"Scenes.Enhance", "pointAtCard"}}));
    game.tap("back");
    EXPECT_TRUE(isDropped);
    // With a single step, 2 is the end entry, so the lesson counts as over. After a lost
    // connection, in the next test, the index is back at 1.
    EXPECT_EQ(TutorialManager2.tutorialIndex, 2);
}

TEST_P(ScreenLessons, BeginAgainIfThereWasNoConnection)
{
    mainPlayer.betterLeagueTutorial = mainPlayer.coachTest = mainPlayer.mobileNumberVerified = true;
    mainPlayer.level = 50;
    const auto beginsAgain = [this](const char* path, auto params, const std::vector<Step>& steps) {
        game.answer(path, standin::Fault::NoConnection);
        EXPECT_FALSE(learn(std::move(params), steps));
        game.open(HomeParams::scenePath);
        // The messages sequence, too, has to be back at step 1, not at its second step.
        return isDropped && TutorialManager2.tutorialIndex == 1;
    };
    EXPECT_TRUE(beginsAgain(API_EnhanceCard, EnhanceParams{.enhanceCard = fruit().id, .isTutorial = true},
                            {{"Scenes.Enhance", "pointAtCard"}}));
    EXPECT_TRUE(beginsAgain(API_FetchLeagueRanking, LeagueParams{}, {{"Scenes.LeagueScene", "callHighlight"}}));
    EXPECT_TRUE(
        beginsAgain(API_TribeCoach, MessagesParams{},
                    {{"Scenes.MessagesScene", "goToThirdTab"}, {"Scenes.MessagesScene", "pointAtTrainerStatus"}}));
}

TEST_P(ScreenLessons, LetGoOfWhoeverClosesTheirOverlayWhileItOpens)
{
    teach(game, {{{"type", "action"}, {"scene", CardOverlayParams::scenePath}, {"key", "pointAtEnhance"}}});
    game.open(CardsParams::scenePath);
    showCardOverlay({.card = fruit()});
    // After 50 ms the overlay is still on its way in, which is when back is pressed.
    game.advance(50);
    game.pressBack();
    game.advance(500);
    ASSERT_FALSE(scenes.overlay());
    // learn isn't called here, so the flag stays false until this lesson is dropped.
    EXPECT_TRUE(isDropped);
    // Before he has touched anything else.
    game.pressBack();
    EXPECT_TRUE(comesTo(game, HomeParams::scenePath));
}

TEST_P(ScreenLessons, EndAtOnceForWhomTheyArentMeant)
{
    mainPlayer.betterLeagueTutorial = mainPlayer.coachTest = false;
    // These steps end without being dropped, so learn gives true, whereas pointAtTrainerStatus
    // below is dropped and the index moves past it.
    EXPECT_TRUE(
        learn(LeagueParams{}, {{"Scenes.LeagueScene", "callHighlight"}, {"Scenes.LeagueScene", "pointAtLeagues"}}));
    EXPECT_TRUE(learn(MessagesParams{}, {{"Scenes.MessagesScene", "goToThirdTab"}}));
    EXPECT_TRUE(passesOver(MessagesParams{}, "pointAtTrainerStatus"));
    // Nor is there anything to explain without a ranking.
    mainPlayer.betterLeagueTutorial = true;
    // A refusal lets the lesson end in the ordinary way, unlike the lost connection above, which
    // drops it and has it begin again.
    game.answer(API_FetchLeagueRanking, standin::Refusal{100});
    EXPECT_TRUE(learn(LeagueParams{}, {{"Scenes.LeagueScene", "callHighlight"}}));
}

} // namespace
