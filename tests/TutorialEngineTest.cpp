/*
 * Runs short scripts through TutorialManager2 and reads off what happened. The fixture offers the
 * same actions on two groups, and a test announces one of them as a screen to let the tutorial go
 * on there. Each action adds its letter to heard, so the order of the steps shows as a string such
 * as "ab". A waiting action leaves its done in finish, and its step lasts until the test calls
 * that. To begin a case afresh, tests call resetTutorialState first and then set the place with
 * updateTutorialIndexAndId.
 */
#include "core/CommonScenes.h"
#include "features/tutorial/TutorialEndpoints.h"
#include "features/tutorial/ZNTaskOverlay.h"
#include "model/Player.h"
#include "server/Account.h"
#include "tests/Lessons.h"

#include <gtest/gtest.h>

namespace {

// Plays scripts of its own on two hosts. Each action of the script notes its key; those that end in "..." wait.
class Tutorial : public testing::Test {
protected:
    Tutorial()
    {
        mainPlayer.level = 3;
        for (Group* host : {&village, &shop})
            for (char name = 'a'; name <= 'g'; ++name) {
                const std::string key(1, name);
                // This form takes no done: the step is over once the action returns, and the next
                // may follow in the same visit.
                tutorialHosts.offer(*host, key, [this, key] { heard += key; });
                tutorialHosts.offer(*host, key + "...", [this, key](const TutorialStep&, Action done) {
                    heard += key;
                    // Only the latest is kept. A test that wants an earlier one has to copy it
                    // before the next waiting action runs.
                    finish = std::move(done);
                });
            }
    }

    void play(const Json& steps, int from = 1) { replaceScript(game, steps, from); }
    void visitVillage() { tutorialHosts.announce("Village", village); }
    void visitShop() { tutorialHosts.announce("Shop", shop); }

    // Gives the ids in the order of sending, repeats included, so a report sent twice shows as
    // two.
    std::vector<int> reportedIds()
    {
        std::vector<int> ids;
        for (const Json& body : game.requests(API_TutorialStateSet))
            ids.push_back(body["id"].integer());
        return ids;
    }

    static Json action(int id, const std::string& key, Json more = Json::object())
    {
        return more.set("id", id).set("type", "action").set("key", key);
    }

    // Stays ahead of village and shop: members are built in this order, and the game has to be set
    // up before the groups go onto the stage.
    TestGame game{{.player = TestGame::Who::Rich}};
    Group& village = stage.sceneLayer.add<Group>();
    Group& shop = stage.sceneLayer.add<Group>();
    std::string heard;
    Action finish;
};

} // namespace

TEST_F(Tutorial, RunsOneStepAfterTheOtherWhereEachBelongs)
{
    play(Json::array(
        {action(1, "a"), action(2, "b..."), action(3, "c", {{"scene", "Shop"}}), action(4, "d", {{"level", 4}})}));
    visitVillage();
    // The second visit finds b still waiting and mustn't start it again.
    visitVillage();
    EXPECT_EQ(heard, "ab");
    // The press that ends a step may have opened the next screen already, which then asked in vain.
    visitShop();
    finish();
    EXPECT_EQ(heard, "abc");
    // finish still belongs to b. Ending a step twice must not end another, here the one that waits
    // for level 4.
    finish();
    visitVillage();
    EXPECT_EQ(heard, "abc");
    mainPlayer.level = 4;
    visitVillage();
    EXPECT_EQ(heard, "abcd");
}

TEST_F(Tutorial, ATaskThatTakesSeveralFightsComesBackAtHomeUntilItIsDone)
{
    const auto task = [](int id, const std::string& key) {
        return Json{{"id", id}, {"type", "task"}, {"key", key}, {"hideAfterDelay", 2000}};
    };
    const Json steps = Json::array({task(1, "show").set("text", "Reach level 4").set("returnsAt", "Village"),
                                    action(2, "a", {{"scene", "Shop"}, {"level", 4}}), task(3, "completeTask")});
    play(steps);
    // Looks after 1.5 seconds, within the 2 seconds that the task stays, then waits until it has
    // gone, so that each call sees only what its own announcement brought up. The group is the
    // same each time; only the name of the place differs.
    const auto showsTaskIn = [this](const std::string& place) {
        tutorialHosts.announce(place, village);
        game.advance(1500);
        const bool isShowing = taskOverlay.isShowing();
        game.advance(4000);
        return isShowing;
    };
    EXPECT_TRUE(showsTaskIn("Shop"));
    // Step 1 is done after its first showing. While step 2 waits for level 4, the task comes back
    // at the place that returnsAt names, and not in the shop.
    EXPECT_FALSE(showsTaskIn("Shop"));
    EXPECT_TRUE(showsTaskIn("Village"));
    EXPECT_TRUE(showsTaskIn("Village"));
    EXPECT_EQ(game.text("taskText"), "Reach level 4");
    mainPlayer.level = 4;
    EXPECT_FALSE(showsTaskIn("Village")) << "he has the level already";
    play(steps);
    EXPECT_FALSE(showsTaskIn("Village"));
}

TEST_F(Tutorial, ASequenceThatWasBrokenOffBeginsAgain)
{
    const Json steps = Json::array({action(1, "a"), action(2, "b"), action(3, "c...", {{"sequenceStart", 2}}),
                                    action(4, "d", {{"sequenceStart", 2}, {"delay", 1000}})});
    // Step 3 belongs to the sequence that starts at 2, so b is heard before c.
    play(steps, 3);
    visitVillage();
    EXPECT_EQ(heard, "bc");

    // Copied because the next c overwrites finish. After the reset this old done has nothing left
    // to end and must do nothing.
    const Action late = finish;
    TutorialManager2.resetTutorialState();
    late();
    EXPECT_EQ(heard, "bc");
    visitVillage();
    EXPECT_EQ(heard, "bcbc");

    finish();
    // d is due 1000 ms after c ends. The reset falls halfway, and the time that follows would be
    // enough for d to turn up if its delay were still running.
    game.advance(500);
    TutorialManager2.resetTutorialState();
    game.advance(1000);
    EXPECT_EQ(heard, "bcbc");
}

// Whoever has closed the game at the result goes on with the next.
TEST_F(Tutorial, ALessonOnAQuestDoesNotBeginAgainOnceThatIsWon)
{
    play(Json::array({action(1, "a", {{"quest", 1}}), action(2, "b...", {{"sequenceStart", 1}}),
                      action(3, "c", {{"quest", 2}}), action(4, "d...", {{"sequenceStart", 3}}), action(5, "e...")}));
    // The place is set back to step 1 each time, as if no later one were known. With quest 2 the
    // whole first sequence falls away, step 2 included, though only step 1 names the quest.
    for (const auto& [quest, expected] : {std::pair(1, "ab"), {2, "cd"}, {3, "e"}}) {
        mainPlayer.totalQuests = quest;
        heard.clear();
        TutorialManager2.resetTutorialState();
        TutorialManager2.updateTutorialIndexAndId(1, 1);
        visitVillage();
        EXPECT_EQ(heard, expected);
    }
}

TEST_F(Tutorial, PassesOverWhatThePlayerHasOutgrownAndNeverGoesBack)
{
    play(Json::array({action(1, "a", {{"essential", true}, {"level", 1}}), action(2, "b...", {{"level", 3}}),
                      action(3, "b", {{"level", 3}}), action(4, "c", {{"level", 2}}),
                      action(5, "d", {{"level", 3}, {"essential", true}})}));
    visitVillage();
    // He rises from 3 to 4 while b waits. Steps 3 and 4, for levels 3 and 2, are then passed over;
    // step 5 is for level 3 as well but essential, so d is still heard.
    mainPlayer.level = 4;
    finish();
    EXPECT_EQ(heard, "abd");
}

// The server may have missed how far he has come, or have an older player who was never taught.
TEST_F(Tutorial, FromAnOutgrownPlaceItGoesOnWithTheFirstSequenceForThePlayersLevel)
{
    const auto essential = [](int id, const std::string& key, int level, Json more = Json::object()) {
        return action(id, key, more.set("level", level).set("essential", true));
    };
    play(Json::array({action(1, "a", {{"level", 1}}), action(2, "a", {{"level", 1}, {"sequenceStart", 1}}),
                      essential(3, "b...", 1, {{"sequenceStart", 1}}), essential(4, "c", 1),
                      essential(5, "d...", 1, {{"sequenceStart", 4}}), essential(6, "e...", 3),
                      essential(7, "another group's", 6, {{"heroTutorialAfterSecondQuest", true}}),
                      essential(8, "f...", 7)}));
    // Level 2 skips the first sequence, although step 3 is essential, and goes on at step 4. Level
    // 4 takes step 6, which is for level 3. Level 6 is placed at step 8, for level 7, and hears
    // nothing yet. At level 9 nothing is left. Level 1 from place 3 goes back to step 1, where
    // that sequence starts.
    const std::pair<int, std::string> cases[] = {{1, "aab"}, {2, "cd"}, {3, "e"}, {4, "e"}, {6, ""}, {7, "f"}, {9, ""}};
    for (const int place : {1, 3})
        for (const auto& [level, expected] : cases) {
            mainPlayer.level = level;
            heard.clear();
            TutorialManager2.resetTutorialState();
            TutorialManager2.updateTutorialIndexAndId(place, place);
            visitVillage();
            EXPECT_EQ(heard, expected) << level;
            game.advance(100);
        }
    // One round for each place. Levels 2, 3, 4, 6 and 7 report the step they jump to. Level 1 is
    // still within its sequence and level 9 has no step to go to, so neither reports.
    EXPECT_EQ(reportedIds(), (std::vector{4, 6, 6, 8, 8, 4, 6, 6, 8, 8}));
}

TEST_F(Tutorial, OneGroupHasALessonAtAnotherLevel)
{
    const Json steps = Json::array({action(1, "a", {{"level", 4}, {"testLevel", 2}}),
                                    action(2, "b", {{"level", 3}, {"testLevel", 6}}), action(3, "c")});
    // The group goes by testLevel in place of level. At level 3, step 1 asks for 4 outside the
    // group and for 2 inside, so only the second case hears a. That case has to come last, because
    // the loop below goes on from where it ends.
    for (const auto& [isInGroup, expected] : {std::pair(false, ""), {true, "a"}}) {
        mainPlayer.heroTutorialAfterSecondQuest = isInGroup;
        mainPlayer.level = 3;
        play(steps);
        visitVillage();
        EXPECT_EQ(heard, expected);
    }
    // He had come to the second in time, so it waits for him.
    for (const auto& [level, expected] : {std::pair(5, "a"), {6, "abc"}}) {
        mainPlayer.level = level;
        visitVillage();
        EXPECT_EQ(heard, expected);
    }
}

TEST_F(Tutorial, ALostViewTakesNoLessonAlong)
{
    Group& stall = stage.sceneLayer.add<Group>();
    // The done is handed to the stall itself, so once the stall is gone nobody can end the step.
    tutorialHosts.offer(stall, "stall", [&stall](const TutorialStep&, Action done) { stall.onTap = std::move(done); });
    play(Json::array({action(1, "a"), action(2, "stall", {{"sequenceStart", 1}}), action(3, "b")}));
    // The stall offers no "a", so step 1 passes there unheard; the village offers no "stall", so
    // step 2 will pass there in the same way. That is why the end expects "ab" and not "aab".
    tutorialHosts.announce("Village", stall);
    EXPECT_EQ(TutorialManager2.activeTutorialId, 2);
    stall.removeSelf();
    game.advance(100);
    EXPECT_FALSE(TutorialManager2.activeTutorialId);
    // Its sequence begins again.
    visitVillage();
    EXPECT_EQ(heard, "ab");
}

TEST_F(Tutorial, AnotherGroupsStepsAreOverAtOnceWhateverTheirLevelAndPlace)
{
    Json steps = Json::array();
    const char* flags[] = {"heroTutorialAfterLevelFour",
                           "mustBeIgnoredOnHeroTutorialOnSecondQuest",
                           "heroTutorialAfterSecondQuest",
                           "levelUpTest",
                           "skip",
                           "skipLeagueTutorialTest",
                           "skipLeagueTutorial"};
    for (int id = 1; const char* flag : flags) {
        steps.push(action(id, std::string(1, char('a' + id - 1)), {{flag, true}}));
        ++id;
    }
    play(steps);

    // Steps bear the letters a to g in the order of the flags. rollingGold touches none of them
    // and shows the usual run, "beg". heroTutorialAtLevelFour takes a for b, fasterLevelUp drops
    // e, and betterLeagueTutorial takes f for g.
    const std::pair<bool ServerSwitches::*, const char*> groups[] = {
        {&ServerSwitches::rollingGold, "beg"},
        {&ServerSwitches::heroTutorialAtLevelFour, "aeg"},
        {&ServerSwitches::heroTutorialAfterSecondQuest, "ceg"},
        {&ServerSwitches::showTaskUntilLevelUp, "bdeg"},
        {&ServerSwitches::fasterLevelUp, "bg"},
        {&ServerSwitches::betterLeagueTutorial, "bef"}};
    for (const auto& [group, expected] : groups) {
        // Clears the switches alone, as the cast reaches only that base class; level and the rest
        // of the player stay.
        static_cast<ServerSwitches&>(mainPlayer) = {};
        mainPlayer.*group = true;
        heard.clear();
        TutorialManager2.resetTutorialState();
        TutorialManager2.updateTutorialIndexAndId(1, 1);
        visitVillage();
        EXPECT_EQ(heard, expected);
    }
}

TEST_F(Tutorial, AMentorMayStayWhileOtherStepsRun)
{
    const auto sendAway = [](int id) { return Json{{"id", id}, {"type", "dialog"}, {"key", "hideWithAnimation"}}; };
    play(Json::array({{{"id", 1},
                       {"type", "informative"},
                       {"text", "Rizizuv gives quest tips"},
                       {"image", "Olive"},
                       {"isComplete", true},
                       {"isDialogBackInteractive", true}},
                      action(2, "a"),
                      sendAway(3),
                      action(4, "b"),
                      // Nobody is there any more.
                      sendAway(5),
                      action(6, "c")}));
    visitVillage();
    EXPECT_EQ(heard, "");
    game.advance(500);
    EXPECT_EQ(heard, "a");
    EXPECT_TRUE(game.shows("Tutorial Dialog 1"));
    // Sending the mentor away takes a while, so b isn't heard at 500 ms. Step 5 must not wait for
    // a mentor to leave who isn't there, or c would never come.
    game.advance(1500);
    EXPECT_EQ(heard, "abc");
    EXPECT_FALSE(game.shows("Tutorial Dialog 1"));
}

TEST_F(Tutorial, TheServerHearsOfEachSequenceInTheRightOrder)
{
    play(Json::array({action(1, "a"),
                      action(2, "a"),
                      action(3, "a", {{"sequenceStart", 2}}),
                      action(8, "another group's", {{"heroTutorialAfterSecondQuest", true}}),
                      action(4, "b..."),
                      action(5, "a", {{"sequenceStart", 4}}),
                      action(6, "a", {{"sequenceStart", 4}}),
                      {{"id", 7}, {"type", "end"}}}));
    game.answer(API_TutorialStateSet, standin::Fault::Lost);
    visitVillage();
    game.advance(30000);
    // A report names the step at which the next sequence begins: 2 after step 1, and 4 after step
    // 3. Step 8 is another group's and so no place to report. Though the answer to the first
    // report was lost, 2 is sent only once.
    EXPECT_EQ(reportedIds(), (std::vector{2, 4}));

    // There is nothing to be done for the rest.
    TutorialManager2.passOverSequence();
    game.advance(1000);
    EXPECT_EQ(reportedIds(), (std::vector{2, 4, 7}));
    EXPECT_EQ(heard, "aaab");
    EXPECT_EQ(game.account().tutorialId, 7);
}

TEST_F(Tutorial, TheNextScreenRepeatsALostReport)
{
    play(Json::array({action(1, "a"), action(2, "b...")}));
    game.answer(API_TutorialStateSet, standin::Fault::NoConnection);
    visitVillage();
    game.advance(10000);
    // Ten seconds bring no second try. It takes the next announced screen to send the report
    // again.
    EXPECT_NE(game.account().tutorialId, 2);
    visitShop();
    game.advance(1000);
    EXPECT_EQ(game.account().tutorialId, 2);
}

TEST_F(Tutorial, WhatHasBeenPaidIsNeverTaughtAgain)
{
    // The server hears of each step, too.
    mainPlayer.sendAllTutorialSteps = true;
    play(Json::array({action(1, "a..."), action(2, "b...", {{"sequenceStart", 1}}),
                      action(3, "c...", {{"sequenceStart", 1}}), action(4, "d...")}));
    visitVillage();
    // From here on the server is to have step 4 as the place, although b of the same sequence
    // still follows on the screen. A report of step 2 must not set the account back.
    TutorialManager2.keepWhatIsDone();
    finish();
    game.advance(1000);
    EXPECT_EQ(heard, "ab");
    EXPECT_EQ(game.account().tutorialId, 4);
}

TEST_F(Tutorial, WhoeverIsHomeNeedNotBeLedThereFromHisFight)
{
    const auto comeHome = [this] { tutorialHosts.announce(HomeParams::scenePath, village); };
    mainPlayer.level = 2;
    play(Json::array({{{"id", 1}, {"type", "task"}, {"key", "completeTask"}, {"scene", "a result"}, {"level", 3}},
                      action(2, "hideBattleOutcomeAndGoHome", {{"sequenceStart", 1}, {"scene", "a result"}}),
                      action(3, "a..."),
                      action(4, "b...")}));
    comeHome();
    EXPECT_EQ(heard, "");
    // Level 3 is what step 1 waits for. Steps 1 and 2 belong to "a result", which is never
    // announced; as he is at home already, both are passed over and a comes.
    mainPlayer.level = 3;
    comeHome();
    EXPECT_EQ(heard, "a");
}
