/*
 * Runs the lessons of the home screen and checks what they light, lock, hide and give back. Single
 * steps go straight to tutorialHosts through teach, while runStep and the script tests go through
 * TutorialManager2, which remembers the active step. Older lessons are started by the name of
 * their state, and the ticket lesson belongs to TutorialManager. Time passes only when a test
 * advances the game, so each wait must be long enough for the animation before it.
 */
#include "core/Language.h"
#include "data/TutorialData.h"
#include "features/battle/FightScenes.h"
#include "features/livebattle/LiveBattleNotificationBarView.h"
#include "features/tutorial/TutorialEndpoints.h"
#include "features/tutorial/TutorialHosts.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Settings.h"
#include "server/Account.h"
#include "tests/Home.h"
#include "tests/Lessons.h"
#include "tests/TutorialPlace.h"
#include "ui/NotificationView.h"
#include "ui/Screen.h"
#include "ui/Spotlight.h"
#include "ui/Wallet.h"

namespace {

// Gives the tests two ways to start a step. teach reports the end of the step in isDone but
// bypasses the manager, so use runStep where the manager must know that a lesson is running.
class HomeTutorial : public Home {
protected:
    void teach(const TutorialStep& step)
    {
        // Cleared before the call because a step that has nothing to do may finish inside perform.
        isDone = false;
        EXPECT_TRUE(tutorialHosts.perform(*scenes.getScene(HomeParams::scenePath), step, [this] { isDone = true; }))
            << step.key;
        game.advance(300);
    }

    // The script's way, as the running step.
    void runStep(const std::string& key)
    {
        TutorialManager2.processTutorial({.id = 1, .type = "action", .key = key}, HomeParams::scenePath,
                                         scenes.getScene(HomeParams::scenePath));
    }

    // Free means more than an absent spotlight: one building and one button of the HUD must take
    // touches too, since steps can lock them without lighting anything.
    bool isFree() { return !spotlight.isShowing() && game.canReach("cards") && game.canReach("levelButton"); }

    // Touches the mentor until he has left.
    bool hearMentorOut()
    {
        // This is true at once when no mentor is there, so a test that needs him to speak has to
        // check that first. Taps are sent only while his text is up.
        return game.advanceUntil([&] {
            if (game.shows("dialogText"))
                game.tapAt(stage.centre());
            return !game.shows("mentor");
        });
    }

    // Shared by the steps of a test: the callback holds this, not the step, so a late end of an
    // earlier step would also set it.
    bool isDone = false;
};

// The ticket lesson, as the practice battles leave it to the home screen.
class TicketLessonAtHome : public HomeTutorial {
protected:
    // The settings and the state must be in place before comeHome, because that visit is what
    // begins the lesson. Live battles start switched off so that a test can see the lesson switch
    // them on.
    TicketLessonAtHome()
    {
        settings.setSettingForKey(Setting::liveBattleIsOn, false);
        settings.setSettingForKey("liveBattleTutorialFinished", false);
        TutorialManager::startTutorialWithInitialState("liveBattle", "liveBattleState4");
        comeHome();
    }

    static bool isOver() { return TutorialManager::isFinished("liveBattle"); }
};

} // namespace

TEST_F(HomeTutorial, TheLitBuildingOpensForABeginnerAndEndsTheStep)
{
    // Without this the step "pointAtLeague" would be passed over and the last case would have
    // nothing to press.
    mainPlayer.betterLeagueTutorial = true;
    const struct {
        const char* key;
        const char* building;
        const char* path;
        // What the screen hides from a beginner.
        const char* hidden;
    } cases[] = {{"pointAtCards", "cards", "Scenes.Cards", "back"},
                 {"pointAtBattle", "battle", "Scenes.Battle", nullptr},
                 {"pointAtQuest", "quest", "Scenes.WorldMap", "back"},
                 {"pointAtShop", "shop", "Scenes.Shop", nullptr},
                 {"pointAtChatBuilding", "mail", "Scenes.MessagesScene", nullptr},
                 {"pointAtLeague", "league", "Scenes.LeagueScene", nullptr}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.key);
        comeHome();
        // Home is locked first, so the lit building has to open in spite of the lock, while the
        // tap on the tribe must lead nowhere.
        teach({.key = "setHomeButtonsEnable", .enable = false});
        teach({.key = each.key});
        game.tap("tribe");
        // A pushed message redraws the ranks and buildings.
        home().updateUI();
        game.advance(100);
        EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
        EXPECT_FALSE(isDone);
        game.tap(each.building);
        game.advance(500);
        EXPECT_EQ(scenes.currentPath(), each.path);
        EXPECT_TRUE(isDone);
        // A null name means that the case has nothing hidden to look for.
        if (each.hidden) {
            EXPECT_FALSE(game.shows(each.hidden));
        }

        // The second visit has no lesson, so the same building must now open its screen with the
        // hidden part back in place.
        comeHome();
        EXPECT_TRUE(isFree());
        game.tap(each.building);
        game.advance(500);
        if (each.hidden) {
            EXPECT_TRUE(game.shows(each.hidden));
        }
    }
}

TEST_F(HomeTutorial, TheFirstPackIsSoldInALessonOfItsOwn)
{
    // The sequence "first show" changes what the shop step does later: the shop opens with its
    // first item but without tabs or a way back.
    teach({.key = "hideHUDForTutorial", .sequenceName = "first show"});
    EXPECT_FALSE(game.shows("levelButton"));
    teach({.key = "pointAtShop"});
    game.tap("shop");
    game.advance(500);
    EXPECT_TRUE(isDone);
    EXPECT_FALSE(game.shows("tab1") || game.shows("back"));
    EXPECT_TRUE(game.shows("item1"));
    comeHome();
    EXPECT_TRUE(isFree());
}

// A call to a live battle, say, leads the player away from what he should press.
TEST_F(HomeTutorial, AStepThatWaitsOutlivesAVisit)
{
    // The step is given only once. Leaving for another screen must neither end it nor lose it, so
    // the tap after the return still finishes it and opens the cards in their beginner's form.
    teach({.key = "pointAtCards"});
    game.open("Scenes.HelpScene");
    comeHome();
    game.tap("cards");
    game.advance(500);
    EXPECT_TRUE(isDone);
    EXPECT_FALSE(game.shows("heroButton"));
}

TEST_F(HomeTutorial, LocksHomeUntilTheLessonAllowsItOrTheNextVisit)
{
    const auto lock = [&] {
        teach({.key = "setHomeButtonsEnable", .enable = false});
        // A redraw must not unlock what the step has locked, so the lock is tested only after one.
        home().updateUI();
        return !game.canReach("cards") && !game.canReach("mine") && !game.canReach("levelButton");
    };
    EXPECT_TRUE(lock());
    teach({.key = "setHomeButtonsEnable", .enable = true});
    EXPECT_TRUE(isFree());
    // Locked a second time because there are two ways out: the step with enable set to true, and
    // simply coming home again.
    EXPECT_TRUE(lock());
    comeHome();
    EXPECT_TRUE(isFree());
}

TEST_F(HomeTutorial, ADroppedLessonLeavesNothingBehind)
{
    mainPlayer.forceToClickOnBattleButton = true;
    const std::vector<TutorialStep> steps{
        {.key = "setHomeButtonsEnable", .enable = false},
        {.key = "hideHUDForTutorial", .sequenceName = "first show"},
        {.key = "highlightMine", .balloon = {.text = {"a"}, .image = "Olive"}},
        {.key = "pointAtShop"},
        {.key = "showEvolveImage"},
        {.key = "destroyBattleBuilding"},
    };
    // Counted before the first step. A picture, ring or sign that a dropped step left on the scene
    // would raise the number, even if it could not be seen.
    const int layers = game.get<Group>(HomeParams::scenePath).childCount();
    for (const TutorialStep& step : steps) {
        teach(step);
        // The step is dropped 300 ms after it began, often in the middle of its animation, and the
        // 2000 ms after it leave time for anything still moving to go.
        TutorialManager2.resetTutorialState();
        game.advance(2000);
        EXPECT_TRUE(isFree() && game.shows("battle")) << step.key;
        EXPECT_FALSE(game.shows("ring") || game.shows("mentor")) << step.key;
        EXPECT_EQ(game.get<Group>(HomeParams::scenePath).childCount(), layers) << step.key;
    }
    // The "first show" step was dropped as well, so the shop must open in its usual form, with the
    // way back.
    game.tap("shop");
    game.advance(500);
    EXPECT_TRUE(game.shows("back"));
}

TEST_F(HomeTutorial, TheVillainLeavesABuildingSiteThatTheMentorExplains)
{
    // To a player whom this story does not concern, the three steps must end at once and leave the
    // building standing. Otherwise the script would wait for a tap that never comes.
    for (const char* key : {"showCompletedBattleBuilding", "destroyBattleBuilding", "pointAtBattleUnderConstruction"}) {
        teach({.key = key});
        EXPECT_TRUE(isDone && game.shows("battle")) << key;
    }

    mainPlayer.forceToClickOnBattleButton = true;
    mainPlayer.level = 2;
    home().updateUI();
    teach({.key = "showCompletedBattleBuilding"});
    EXPECT_TRUE(game.shows("battle"));
    teach({.key = "destroyBattleBuilding"});
    // Redrawn while the building is falling: the player's data must not bring it back before the
    // step is done.
    home().updateUI();
    EXPECT_TRUE(game.shows("battleSign") && !game.shows("battle"));
    EXPECT_FALSE(isDone);
    game.advance(1500);
    EXPECT_TRUE(isDone);

    // The villain outlives his own step and goes only when the next one begins, which needs the
    // sign in full view.
    EXPECT_TRUE(game.shows("rizazo"));
    teach({.key = "pointAtBattleUnderConstruction"});
    EXPECT_FALSE(game.shows("rizazo")) << "one might stand before the sign";
    game.tap("battleSign");
    game.advance(2000);
    EXPECT_TRUE(game.shows("mentor"));
    // The tap on the sign only calls the mentor. The step ends when he has left, not when he
    // arrives.
    EXPECT_FALSE(isDone);
    EXPECT_TRUE(hearMentorOut());
    EXPECT_TRUE(isDone);

    // Once the player has reached the level for battles there is nothing left to explain, so the
    // step ends without a tap, though the sign has not been redrawn yet.
    mainPlayer.level = Constants.UnlockLevel_Battle;
    teach({.key = "pointAtBattleUnderConstruction"});
    EXPECT_TRUE(isDone && game.shows("battleSign"));
}

TEST_F(HomeTutorial, ABuildingIsRingedWhileTheMentorSpeaksOfIt)
{
    // At exactly this level the steps for the military and the tribe finder have a building to
    // ring. One level higher, "highlightMilitary" has none and ends by itself, as the check after
    // the loop shows.
    mainPlayer.level = Constants.UnlockLevel_Tribe;
    for (const char* key : {"highlightMine", "highlightShop", "highlightMilitary", "highlightTribeFinder"}) {
        teach({.key = key, .balloon = {.text = {"a"}, .image = "Olive", .size = "semi"}});
        game.advance(1000);
        // The step stays open for as long as the mentor speaks, and the ring must go together with
        // him.
        EXPECT_TRUE(game.shows("ring") && game.shows("mentor") && !isDone) << key;
        EXPECT_TRUE(hearMentorOut());
        EXPECT_TRUE(isDone && !game.shows("ring")) << key;
    }
    ++mainPlayer.level;
    teach({.key = "highlightMilitary", .balloon = {.text = {"a"}, .image = "Olive", .size = "semi"}});
    EXPECT_TRUE(isDone) << "the fort is lent no more";
}

TEST_F(HomeTutorial, TheLightLeavesABuildingsNameWhole)
{
    mainPlayer.level = Constants.UnlockLevel_Battle;
    home().updateUI();
    for (const auto& [key, name] : {std::pair{"pointAtShop", "Shop"}, {"pointAtCards", "Cards"}}) {
        teach({.key = key});
        const Rect title = game.get(Language[name]).contentBounds();
        const Rect hole = game.get<Group>("spotlight").child(1).contentBounds();
        // If the overlap is as large as the title itself, the title lies wholly inside the hole.
        // The small tolerance allows for rounding.
        EXPECT_NEAR(hole.overlap(title).area(), title.area(), 0.01) << name;
    }
}

TEST_F(HomeTutorial, ThePictureOfAnEvolutionStaysUntilATouch)
{
    teach({.key = "showEvolveImage"});
    game.advance(3000);
    // Three seconds without a touch change nothing: the HUD stays hidden and the buildings stay
    // locked, so a slow reader misses nothing.
    EXPECT_FALSE(isDone || game.shows("levelButton") || game.canReach("cards"));
    game.tapAt(stage.centre());
    game.advance(500);
    EXPECT_TRUE(isDone && isFree());
}

TEST_F(HomeTutorial, PassesOverALeagueThatThePlayerHasNot)
{
    mainPlayer.betterLeagueTutorial = false;
    // Goes through the manager, because the question is whether a step stays active there. One
    // that did would wait for a badge that the player cannot press.
    runStep("pointAtLeague");
    EXPECT_FALSE(TutorialManager2.activeTutorialId);
    mainPlayer.betterLeagueTutorial = true;
    // The second reason to pass over the step: the flag is set, but the player is in no league.
    mainPlayer.leagueId = 0;
    home().updateUI();
    runStep("pointAtLeague");
    EXPECT_FALSE(TutorialManager2.activeTutorialId);
    EXPECT_TRUE(isFree());
}

TEST_F(HomeTutorial, ClosesTheOutcomeOfAFightWithoutAnotherVisit)
{
    comeHome(OutcomeParams{});
    ASSERT_TRUE(game.shows("outcome"));
    int visits = 0;
    // Connected only after the outcome is on the screen, so the visit that brought it is not
    // counted. A count of 0 then proves that the step closes the outcome in place and does not
    // show the scene anew.
    scenes.current()->didShow.connect(stage.life, [&] { ++visits; });
    teach({.key = "hideBattleOutCome"});
    EXPECT_TRUE(isDone && isFree());
    EXPECT_EQ(visits, 0);
}

TEST_F(HomeTutorial, LessonsWaitUntilThePlayerHasLeftTheResultOfAFight)
{
    replaceScript(game, Json::array({Json{{"id", 1},
                                          {"type", "informative"},
                                          {"scene", HomeParams::scenePath},
                                          {"image", "Olive"},
                                          {"text", "Olive comes home"}}}));
    comeHome(OutcomeParams{});
    // Ten seconds are far more than the lesson needs to begin, as the 2000 ms after leaving the
    // result show.
    game.advance(10'000);
    EXPECT_FALSE(game.shows("mentor"));
    game.tap("homeButton");
    game.advance(2000);
    EXPECT_TRUE(game.shows("mentor") && !game.shows("outcome"));
}

TEST_F(HomeTutorial, OlderLessonsPointByTheirState)
{
    // Without a league the plain rank is on the screen, and "pointAtRanks" has to lead to the
    // rankings.
    mainPlayer.leagueId = 0;
    home().updateUI();
    // The state's name does not always tell the target: "showcaseTribe" leads to the cards, while
    // "pointAtTribe" leads to the tribe.
    const std::pair<const char*, const char*> cases[] = {{"showcaseCards", "Scenes.Cards"},
                                                         {"showcaseQuest", "Scenes.WorldMap"},
                                                         {"showcaseBattle", "Scenes.Battle"},
                                                         {"showBoosts", "Scenes.Shop"},
                                                         {"pointAtTribe", "Scenes.TribeManager"},
                                                         {"showcaseTribe", "Scenes.Cards"},
                                                         {"showcaseMine", "Scenes.DepartmentofLabor"},
                                                         {"pointAtRanks", "Scenes.RankingsScene"},
                                                         {"pointAtMilitary", "Scenes.Military"},
                                                         {"liveBattleState1", "Scenes.Battle"},
                                                         {"showProfile", "Scenes.SocialScene"}};
    for (const auto& [state, path] : cases) {
        comeHome();
        Screen::current()->startTutorialSequence(state);
        game.advance(2000);
        ASSERT_TRUE(game.shows("spotlight")) << state;
        // Taps where the pointer stands and not on a named building, so a pointer in the wrong
        // place opens the wrong screen and fails the test.
        game.tapAt(game.get("pointer").localToContent());
        game.advance(500);
        EXPECT_EQ(scenes.currentPath(), path) << state;
        // Unlike the steps for beginners, these lessons leave the way back in place.
        EXPECT_TRUE(game.shows("back")) << state;
    }
    comeHome();
    // This state has nothing to point at on the home screen and must not lock it.
    Screen::current()->startTutorialSequence("questOutcome");
    EXPECT_TRUE(isFree());
}

TEST_F(HomeTutorial, NothingTemptsThePlayerAwayFromALesson)
{
    startEverything();
    // A banner that is already up would get in the way of the one posted below.
    notifications.removeCurrentNotification(Pace::AtOnce);
    comeHome();
    EXPECT_TRUE(game.shows("bundle"));
    runStep("pointAtCards");
    // Posted while the step is active, this banner has to be kept and not thrown away: it appears
    // after the lesson is done and the player is home again.
    notifications.post({.text = "Look here!"});
    comeHome();
    game.advance(1000);
    EXPECT_FALSE(game.shows("bundle") || game.shows("Look here!"));

    game.tap("cards");
    comeHome();
    game.advance(1000);
    EXPECT_TRUE(game.shows("bundle") && game.shows("Look here!"));

    // Those who are still in the first lessons.
    TutorialManager2.updateTutorialIndexAndId(TutorialEngine::firstStepId, 1);
    // At the script's first step the level decides: 3 still counts as being in the lessons, 4 does
    // not.
    mainPlayer.level = 3;
    EXPECT_TRUE(wallet.isShowingTutorial());
    mainPlayer.level = 4;
    EXPECT_FALSE(wallet.isShowingTutorial());
}

TEST_F(HomeTutorial, WhatALessonHidComesBackWhenItEndsAtHome)
{
    startEverything();
    notifications.removeCurrentNotification(Pace::AtOnce);
    replaceScript(game, Json::array({Json{{"id", 1},
                                          {"type", "informative"},
                                          {"scene", HomeParams::scenePath},
                                          {"image", "Olive"},
                                          {"text", "Olive comes home"}}}));
    comeHome();
    game.advance(2000);
    EXPECT_TRUE(game.shows("mentor") && !game.shows("bundle"));
    EXPECT_TRUE(hearMentorOut());
    // There is no new visit here. The offers must return by themselves within 100 ms of the end of
    // the lesson.
    game.advance(100);
    EXPECT_TRUE(game.shows("bundle") && game.shows("ladder"));
}

TEST_F(HomeTutorial, TheScriptLeadsOnToTheNextScreen)
{
    mainPlayer.forceToClickOnBattleButton = mainPlayer.betterLeagueTutorial = mainPlayer.coachTest = true;
    // Each row holds the player's level, the step at which the script is placed and the screen to
    // which its hints must lead.
    const std::tuple<int, int, const char*> lessons[] = {
        {1, 1300, "Scenes.Shop"},   {2, 1400, "Scenes.Cards"},       {2, 1500, "Scenes.WorldMap"},
        {3, 1615, "Scenes.Battle"}, {4, 1710, "Scenes.Cards"},       {6, 1900, "Scenes.MessagesScene"},
        {6, 2000, "Scenes.Cards"},  {8, 2100, "Scenes.LeagueScene"}, {50, 2505, "Scenes.MessagesScene"}};
    // Plays a player who does only what he is told. Words and pictures are answered before the
    // spotlight, because both may be up together, and leaving home ends the search.
    const auto followHints = [&] {
        if (scenes.currentPath() != HomeParams::scenePath)
            return true;
        if (game.shows("dialogText") || game.shows("evolveLesson"))
            game.tapAt({5, stage.height() / 2});
        else if (game.shows("spotlight"))
            game.tapAt(game.get("pointer").localToContent());
        return false;
    };
    for (const auto& [level, step, path] : lessons) {
        SCOPED_TRACE(step);
        // The step left over from the lesson before is dropped before the script is moved, and the
        // visit comes last because it starts the new step.
        TutorialManager2.resetTutorialState();
        TutorialManager2.updateTutorialIndexAndId(step, {});
        mainPlayer.level = level;
        comeHome();
        EXPECT_TRUE(game.advanceUntil(followHints, 60'000)) << game.tree();
        EXPECT_EQ(scenes.currentPath(), path);
    }
}

// Another device knows only what the server has heard.
TEST_F(HomeTutorial, TheScriptStaysAtTheLessonOnLiveBattlesUntilItIsOver)
{
    settings.saveSetting("liveBattleTutorialFinished", false);
    mainPlayer.level = Constants.UnlockLevel_LiveBattle;
    // Puts the script back at the lesson's step, visits home and tells whether the live battle
    // lesson has started.
    const auto begin = [this] {
        placeAtStep(2200);
        comeHome();
        game.advance(500);
        return TutorialManager::isRunning("liveBattle");
    };
    EXPECT_TRUE(begin());
    // A second visit finds the lesson unfinished and begins it again. The script must not move on,
    // so no new state may be sent to the server.
    EXPECT_TRUE(begin());
    EXPECT_TRUE(game.requests(API_TutorialStateSet).empty());

    TutorialManager::finishedTutorial("liveBattle");
    // With the lesson over, the visit passes the step by and the account on the server moves from
    // 2200 to 2300.
    EXPECT_FALSE(begin());
    EXPECT_EQ(game.account().tutorialId, 2300);
}

TEST_F(TicketLessonAtHome, ShowsBothTicketsAndSwitchesLiveBattlesOn)
{
    game.advance(1500);
    EXPECT_TRUE(game.shows(Language["LiveBattleTutState4Step2"]) && game.shows("ticketBar"));
    for (const char* words : {"LiveBattleTutState4Step3", "LiveBattleTutState4Step5"}) {
        game.tapAt(stage.centre());
        ASSERT_TRUE(game.advanceUntil([&] { return game.shows(Language[words]); })) << words;
        // Too early for the mentor.
        game.tapAt(stage.centre());
        // However long he reads.
        game.advance(2000.0 * Constants.LIVE_BATTLE_CHOOSE_TIMEOUT);
        // Neither a hasty touch nor a long wait may close the bar during the lesson, or the mentor
        // would go on to speak of a ticket that is gone.
        EXPECT_TRUE(game.shows("ticket")) << words;
        EXPECT_EQ(liveBattleNotificationBarView.state(), LiveBattleNotificationBarView::State::open);
    }
    // The mentor may leave and come back with more to say. hearMentorOut is also true between two
    // speeches, so isOver is what really ends the loop.
    EXPECT_TRUE(game.advanceUntil([&] { return hearMentorOut() && isOver(); }));
    game.advance(1000);
    EXPECT_TRUE(settings[Setting::liveBattleIsOn].boolean());
    EXPECT_FALSE(game.shows("ticketBar"));
}

TEST_F(TicketLessonAtHome, EndsWhateverThePlayerDoesWithTheBar)
{
    // Presses whatever part of the bar can be reached and listens to the mentor in between. The
    // tickets change as the lesson goes on, so both parts are looked for again each time.
    const auto useTheBar = [&] {
        for (const char* part : {"ticket", "ticketTab"})
            if (game.canReach(part))
                game.tap(part);
        if (game.shows("dialogText"))
            game.tapAt({5, stage.height() / 2});
        return isOver();
    };
    EXPECT_TRUE(game.advanceUntil(useTheBar, 60'000)) << game.tree();
    // The ticket in the lesson is for practice: pressing it must not take the player off to a
    // fight.
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
}

TEST_F(TicketLessonAtHome, BeginsAgainAtTheNextVisit)
{
    game.advance(1500);
    game.open("Scenes.HelpScene");
    game.advance(1000);
    EXPECT_FALSE(game.shows("mentor") || game.shows("ticketBar"));
    comeHome();
    game.advance(1500);
    // The first words again: a lesson that was cut short starts over and does not go on from where
    // it stopped.
    EXPECT_TRUE(game.shows(Language["LiveBattleTutState4Step2"]) && game.shows("ticketBar"));
}
