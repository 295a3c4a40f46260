/*
 * Checks how tutorial steps govern the outcome of a fight: which buttons it shows, when the mentor
 * or the spotlight comes, and where the player can go. The first fixture installs a script with
 * teach, opens the outcome over a neutral scene with fight, and then compares the screen, the
 * current scene and tutorialId. A second fixture calls the step for the first hero directly on a
 * reopened outcome and counts its completions, while the server's replies are held, refused or
 * lost. The globals mainPlayer, scenes and TutorialManager2 carry state from one fight to the next
 * within a test, so a test that needs another step moves there before it opens the next outcome.
 */
#include "core/CommonScenes.h"
#include "data/TutorialData.h"
#include "features/battle/BattleOutComeView2.h"
#include "features/battle/FightScenes.h"
#include "features/cards/CardView.h"
#include "features/shop/PackScenes.h"
#include "features/shop/ShopEndpoints.h"
#include "features/tutorial/TutorialHosts.h"
#include "server/Account.h"
#include "tests/Launch.h"
#include "tests/Lessons.h"

// What the tutorial does on the outcome of a fight.

namespace {

// The scene beneath the outcome. Finding it as the current path afterwards shows that the player
// hasn't been led away.
const std::string anywhere = "Scenes.Sample";
// The name by which scripts address the outcome. The plain "outcome" that the tests look for is
// the id of its view on the screen.
const std::string outcome = "Views.BattleOutComeView2";

class OutcomeLessons : public testing::Test {
protected:
    static Json step(const char* key, Json more = Json::object())
    {
        return more.set("type", "action").set("key", key).set("scene", outcome);
    }
    static Json speech(const char* key)
    {
        return step(key, {{"text", "Olive raises the alarm"}, {"image", "Olive"}, {"size", "semi"}});
    }
    // Waits for a level that the player hasn't reached.
    static Json later(const std::string& scene = outcome, int level = 99)
    {
        return {{"type", "wait"}, {"scene", scene}, {"level", level}};
    }

    // The level is set before the outcome opens, because it decides where the player may go: below
    // level 3 the way home is restricted. Opening the scene first gives repeated fights in one
    // test the same start.
    void fight(bool isWon, int level = 3)
    {
        mainPlayer.level = level;
        game.open(anywhere);
        BattleOutComeView2::open({.outcome = isWon});
        game.advance(100);
    }

    // True only if both are there. A false result therefore allows for one that is still shown, as
    // when the player is led away and keeps the home button.
    bool showsButtons() const { return game.shows("homeButton") && game.shows("gotoButton"); }

    // Until the mentor has said all and left.
    void listen()
    {
        ASSERT_TRUE(game.advanceUntil([this] { return game.shows("dialogText"); }));
        // The condition taps at each poll, which turns the pages. It waits for the dialog object
        // as well as the text, as the text may be missing while a dialog still exists.
        ASSERT_TRUE(game.advanceUntil([this] {
            game.tapAt({20, 20});
            return !game.shows("dialogText") && !mentorDialogs.current;
        }));
        game.advance(2000);
    }

    TestGame game{{.player = TestGame::Who::Fresh}};
};

TEST_F(OutcomeLessons, HiddenButtonsOutlastATapAndTheBackKeyUntilTheMentorHasSpoken)
{
    teach(game, {step("hideButtons"), speech("hideBattleOutcomeOnDialogComplete"), later()});
    fight(true);
    // Asks for the outcome too, since buttons would also be missing if the whole view had gone.
    const auto staysHidden = [this] {
        game.advance(2000);
        return game.shows("outcome") && !game.shows("homeButton") && !game.shows("gotoButton");
    };
    EXPECT_TRUE(staysHidden());
    if (auto* view = dynamic_cast<BattleOutComeView2*>(game.find("outcome")))
        view->tap();
    game.pressBack();
    EXPECT_TRUE(staysHidden());
    listen();
    // The end of the speech takes away the outcome alone; the scene beneath it stays.
    EXPECT_FALSE(game.shows("outcome"));
    EXPECT_EQ(scenes.currentPath(), anywhere);
}

TEST_F(OutcomeLessons, ButtonsComeBackWhenTheLessonIsDroppedOrHasNothingMoreToSay)
{
    teach(game, {step("hideButtons"), speech("hideBattleOutcomeOnDialogComplete"), step("hideButtons"), later()});
    fight(true);
    EXPECT_FALSE(showsButtons());
    // The buttons are hidden at this point and wait for a speech that will now never come, so
    // dropping the lesson has to bring them back.
    TutorialManager2.resetTutorialState();
    game.advance(100);
    EXPECT_TRUE(showsButtons());
    game.advance(5000);
    EXPECT_FALSE(game.shows("dialogText"));

    // The third step hides the buttons too, but after it comes a wait for level 99 and no speech.
    // Nothing would ever show them again, so they must not be hidden at all.
    TutorialManager2.updateTutorialIndexAndId(3, 3);
    fight(true);
    EXPECT_TRUE(showsButtons());
    game.advance(4000);
    game.tap("homeButton");
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
}

TEST_F(OutcomeLessons, OnlyTheOutcomeThatIsMeantGoesOnHoweverOftenItIsTried)
{
    teach(game, {step("performTutorialStepBasedOnOutcome",
                      {{"outcome", true}, {"innerType", "action"}, {"innerKey", "pointAtMoreButton"}}),
                 later()});
    // Lost twice, because a step that the first loss had wrongly used up would show itself in the
    // second.
    for (int loss = 0; loss < 2; ++loss) {
        fight(false);
        EXPECT_FALSE(game.shows("spotlight"));
        EXPECT_TRUE(showsButtons());
        EXPECT_EQ(TutorialManager2.tutorialId, 1);
    }
    fight(true);
    // With the 100 that fight has already waited, there is no light at 3600 on the game's clock,
    // but there is one at 4600.
    game.advance(3500);
    EXPECT_FALSE(game.shows("spotlight")) << "first he has to read what he has won";
    game.advance(1000);
    EXPECT_TRUE(game.shows("spotlight"));
    game.pressBack();
    // Taps the place and not the button, so the touch goes to whatever lies on top there. The
    // outcome must outlast it.
    game.tapAt(game.get("homeButton").localToContent());
    EXPECT_TRUE(game.shows("outcome"));
    // It is made anew, and the light stays on it.
    if (auto* view = dynamic_cast<BattleOutComeView2*>(game.find("outcome")))
        view->tap();
    game.advance(50);
    game.tap("gotoButton");
    game.advance(50);
    EXPECT_NE(scenes.currentPath(), anywhere);
    EXPECT_EQ(TutorialManager2.tutorialId, 2);
}

// A lesson for winners begins anew with the next fight, which the loser must be able to reach.
TEST_F(OutcomeLessons, ALostFightKeepsNoButtonsHidden)
{
    teach(game, {later(), step("hideButtons", {{"sequenceStart", 1}}),
                 step("performTutorialStepBasedOnOutcome",
                      {{"sequenceStart", 1}, {"outcome", true}, {"innerType", "action"}, {"innerKey", "hideButtons"}}),
                 later()});
    // Begins at the step that hides the buttons. The next one applies to winners alone, so after a
    // loss it can't be relied on to let the player go.
    TutorialManager2.updateTutorialIndexAndId(2, 2);
    fight(false);
    game.advance(500);
    EXPECT_TRUE(showsButtons());
}

TEST_F(OutcomeLessons, ALostFightLeavesTheCountOfThoseThatWereWon)
{
    const auto count = [](const char* text) {
        return step("performTutorialStepBasedOnOutcome", {{"outcome", true},
                                                          {"innerType", "task"},
                                                          {"innerKey", "show"},
                                                          {"text", text},
                                                          {"returnsAt", HomeParams::scenePath}});
    };
    teach(game, {count("1 fight won"), {{"type", "wait"}, {"scene", "elsewhere"}}, count("2 fights won"), later()});
    fight(true);
    game.advance(2000);
    // Jumps over the second entry, which waits for another scene, to the task for the second win.
    // The loss that follows must leave the banner as it was, fully visible and with the old text.
    TutorialManager2.updateTutorialIndexAndId(3, 3);
    fight(false);
    game.advance(2000);
    EXPECT_EQ(game.text("taskText"), "1 fight won");
    EXPECT_EQ(game.get("taskBanner").alpha, 1);
    fight(true);
    game.advance(2000);
    EXPECT_EQ(game.text("taskText"), "2 fights won");
}

TEST_F(OutcomeLessons, ALessonThatPointsAtAButtonEndsWithTheOutcome)
{
    teach(game, {step("pointAtMoreButton"), later()});
    fight(true);
    // He leaves without pressing the button that the lesson points at. The step counts as done all
    // the same, and the id goes from 1 to 2.
    scenes.gotoScene(HomeParams{});
    game.advance(100);
    EXPECT_EQ(TutorialManager2.tutorialId, 2);
}

TEST_F(OutcomeLessons, TheWayHomeCoachesOnlyMembersOfATribe)
{
    const Json::Array script{step("hideBattleOutcomeAndGoHomeForCoachTutorial"),
                             later(HomeParams::scenePath).set("sequenceStart", 1), later()};
    // Set for both halves of the test, so that the tribe is the one thing that differs between
    // them.
    mainPlayer.coachTest = true;
    mainPlayer.tribe.reset();
    teach(game, script);
    fight(true);
    game.advance(20000);
    EXPECT_TRUE(showsButtons());
    EXPECT_EQ(TutorialManager2.tutorialId, 1);

    // The script isn't installed again, as the first half has left it at step 1. The long wait
    // shows that the step doesn't take the player home by itself: he has to press the button.
    mainPlayer.tribe.emplace();
    fight(true);
    game.advance(20000);
    EXPECT_TRUE(game.shows("outcome"));
    game.tap("homeButton");
    game.advance(100);
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
    EXPECT_EQ(TutorialManager2.tutorialId, 2);
}

TEST_F(OutcomeLessons, WhoeverIsLedAwayLeavesWhenHeLikes)
{
    const Json::Array script{step("performTutorialStepBasedOnOutcome",
                                  {{"outcome", true}, {"innerType", "scene"}, {"name", HomeParams::scenePath}}),
                             later()};
    teach(game, script);
    fight(true, 2);
    EXPECT_FALSE(showsButtons());
    // However long he waits, he isn't moved. The home button is the one way that is left to him,
    // and pressing it ends the step.
    game.advance(20000);
    EXPECT_EQ(scenes.currentPath(), anywhere);
    EXPECT_FALSE(game.shows("gotoButton"));
    game.tap("homeButton");
    game.advance(100);
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
    EXPECT_FALSE(game.shows("outcome"));
    EXPECT_EQ(TutorialManager2.tutorialId, 2);

    // Installing the script again puts the tutorial back at its first step, which the first half
    // has used up.
    teach(game, script);
    fight(true, 2);
    game.advance(5000);
    TutorialManager2.resetTutorialState();
    game.advance(100);
    EXPECT_TRUE(showsButtons()) << "the lesson has been given up";
}

TEST_F(OutcomeLessons, HomeIsOpenInTheFirstLevelsOnlyForALessonThere)
{
    const auto lesson = [](int level, const char* scene) {
        return Json{{"type", "wait"}, {"scene", scene}, {"level", level}, {"essential", true}};
    };
    const char* home = HomeParams::scenePath;
    teach(game, {lesson(1, "elsewhere"), lesson(2, home), lesson(3, "elsewhere")});
    // In level 1 the back key leads nowhere. In level 2 it leads home if the next lesson is there,
    // as the second is, and to the world map otherwise. From level 3 on it leads home even if the
    // next lesson is elsewhere.
    const struct {
        int level, nextLesson;
        std::string place;
    } cases[] = {{1, 1, anywhere},
                 {2, 1, WorldMapParams::scenePath},
                 {2, 2, home},
                 {2, 3, WorldMapParams::scenePath},
                 {3, 1, home}};
    for (const auto& each : cases) {
        TutorialManager2.updateTutorialIndexAndId(each.nextLesson, each.nextLesson);
        fight(true, each.level);
        game.pressBack();
        // In level 1 the back key leaves the outcome open, and it has to go before the next row.
        BattleOutComeView2::removeOverlay();
        EXPECT_EQ(scenes.currentPath(), each.place) << each.level << " " << each.nextLesson;
    }
}

// The tutorial sends the player from an outcome to his first hero.
class FirstHero : public testing::Test {
protected:
    // He first reads what he has won.
    static constexpr int heroesTime = 6200;

    // Performs the step without a script. The callback checks that a hero is there by the time the
    // step reports its end, and the count runs on over several calls in one test.
    void begin()
    {
        tutorialHosts.perform(*BattleOutComeView2::reopen({}), {.key = "performHeroPurchaseStep"}, [this] {
            EXPECT_FALSE(mainPlayer.heroSet.empty());
            ++completions;
        });
        game.advance(heroesTime);
    }

    // Collects the cards in the order in which the scene holds them, so it is of use only once the
    // heroes are shown. If there are fewer than asked for, at() throws and the test fails.
    std::string buttonOf(int index) const
    {
        std::vector<std::string> heroes;
        scenes.current()->forEachDescendant([&heroes](DisplayObject& object) {
            if (dynamic_cast<CardView*>(&object))
                heroes.push_back(object.id);
        });
        return heroes.at(index) + ".choose";
    }

    TestGame game{{.scene = HomeParams::scenePath, .player = TestGame::Who::Fresh}};
    int completions = 0;
};

TEST_F(FirstHero, IsBoughtOnceHoweverOftenThePlayerTapsAndLeavesHimNowhereWithoutAWayOut)
{
    begin();
    // The first purchase stays unanswered while he taps again and on another hero. One hero in the
    // account shows that the later taps have bought nothing.
    game.hold();
    game.tap(buttonOf(0));
    game.tap(buttonOf(0));
    game.tap(buttonOf(1));
    EXPECT_EQ(completions, 0);
    game.release();
    game.advance(300);
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(game.account().heroes.size(), 1u);
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);

    // He has a hero by now, so the step ends without a choice. The two requests are the offer and
    // the one purchase; this second round adds none.
    begin();
    EXPECT_EQ(completions, 2);
    EXPECT_EQ(game.requests(API_BuyCardPack).size(), 2u);
}

TEST_F(FirstHero, ARefusalLetsHimChooseAgain)
{
    begin();
    // Queued after begin, because the offer comes from the same endpoint and would take the
    // refusal for itself.
    game.answer(API_BuyCardPack, standin::Refusal{ErrorCode::HeroNotFound});
    game.tap(buttonOf(0));
    ASSERT_TRUE(showsAlert(game, "Error"));
    EXPECT_TRUE(game.shows("Reload"));
    closeAlert(game);
    EXPECT_EQ(completions, 0);
    game.tap(buttonOf(1));
    game.advance(300);
    EXPECT_EQ(completions, 1);
}

TEST_F(FirstHero, ALostReplyIsClearedUpByTheReload)
{
    begin();
    // The server carries out the purchase but its reply doesn't arrive, so the hero is first seen
    // after the reload. The single completion comes from the second begin.
    game.answer(API_BuyCardPack, standin::Fault::Lost);
    game.tap(buttonOf(0));
    ASSERT_TRUE(reloadsFrom(game, "Error"));
    EXPECT_EQ(mainPlayer.heroSet.size(), 1u);
    begin();
    EXPECT_EQ(completions, 1);
}

TEST_F(FirstHero, WhoeverGetsNoOfferReloadsAndNothingElseCanBePressedMeanwhile)
{
    game.hold();
    // Queued before begin, so that it is the offer that fails. While it is held back, the home
    // button must be out of reach.
    game.answer(API_BuyCardPack, standin::Fault::Garbage);
    begin();
    EXPECT_FALSE(game.canReach("homeButton"));
    game.release();
    ASSERT_TRUE(reloadsFrom(game, "Select Hero"));
    EXPECT_EQ(completions, 0);
}

} // namespace
