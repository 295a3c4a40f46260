/*
 * Plays the built-in tutorial from beginning to end as a beginner would, against a server that the
 * test controls. Beginner::playTo lets the learner act until a wanted step is reached and grants
 * the levels that would take long; if the learner gets stuck, the test fails and prints his last
 * entries and the tree of the game. The tests vary what surrounds the run: language and device,
 * groups of switches, closing and reloading, a place the server has lost, and cut connections.
 * HiddenExhibits and TickedTasks look on at each frame of the first test.
 */
#include "app/Launcher.h"
#include "core/CommonScenes.h"
#include "core/Endpoints.h"
#include "features/battle/BattleEndpoints.h"
#include "features/rankings/RankingEndpoints.h"
#include "features/shop/ShopEndpoints.h"
#include "features/tutorial/TutorialEndpoints.h"
#include "features/tutorial/TutorialManager.h"
#include "model/Settings.h"
#include "scene/Image.h"
#include "server/Account.h"
#include "tests/Closing.h"
#include "tests/Launch.h"
#include "tests/Learner.h"
#include "ui/Exhibits.h"

#include <gtest/gtest.h>

#include <set>

namespace {

constexpr int lastStep = 9999;
// From here on a level takes long.
constexpr int lessonOfLevelFive = 1800;

// A player on an empty device who only follows the finger, the mentors and the tasks.
class Beginner {
public:
    // Beginners with the same world share its server and accounts, which is how a test closes the
    // game and goes on with it. Without a world each gets a new one.
    explicit Beginner(const std::string& language, std::shared_ptr<TestWorld> world = std::make_shared<TestWorld>(),
                      const Device& device = {})
        : game({.language = language, .device = device, .world = std::move(world)})
    {
        game.server().welcome(standin::Newcomers::Beginners);
    }

    // Levels that he would have to fight for are granted. Says whether he has got there.
    bool playTo(
        int step, const std::function<bool()>& isEnough = [] { return false; })
    {
        // Keeps the reason for the pause. isEnough may note the place it is asked about, as
        // isNewPlace does, so asking it again afterwards would give another answer.
        bool hasArrived = false;
        const auto isAtPause = [&] {
            hasArrived = TutorialManager2.tutorialId >= step || isEnough();
            return hasArrived || needsLevel();
        };
        while (learner_.playUntil(isAtPause)) {
            if (hasArrived)
                return true;
            // A granted level comes with a load, so the game is reloaded and has to get home
            // before the learner goes on.
            game.setLevel(levelOfNextStep());
            launcher.reload();
            if (!comesHome(game))
                break;
        }
        // This alone doesn't stop the test, so the callers put playTo into an ASSERT.
        ADD_FAILURE() << "stuck on the way to " << step << '\n' << learner_.lastEntries() << game.tree();
        return false;
    }

    void expectAllLearnt()
    {
        game.advance(2000);
        EXPECT_EQ(game.account().tutorialId, lastStep);
        const standin::Account account = game.account();
        // Stops here if there is no hero, as the next line reads the first one. It leaves only
        // this method, not the whole test.
        ASSERT_EQ(account.heroes.size(), 1U);
        EXPECT_EQ(account.heroes.begin()->second.items.size(), 1U) << "his minion";
        EXPECT_TRUE(mainPlayer.trainer);
        EXPECT_FALSE(game.shows("spotlight"));
    }

    TestGame game;

private:
    // Needs tutorialId to be an id of the script, since the found step is read at once. A step
    // without a level gives 0, so nothing is granted for it.
    static int levelOfNextStep()
    {
        const auto& steps = gameData.tutorialData().steps;
        return std::ranges::find(steps, TutorialManager2.tutorialId, &TutorialStep::id)->level.value_or(0);
    }

    // A level is granted only at home, with no lesson showing, when the next step asks for more
    // than he has. Before step 1800 he has to fight for his levels himself.
    static bool needsLevel()
    {
        return TutorialManager2.tutorialId >= lessonOfLevelFive && scenes.currentPath() == HomeParams::scenePath &&
               levelOfNextStep() > mainPlayer.level && !settings[Setting::isShowingTutorial].boolean();
    }

    // Has to be declared after game, which it is built on.
    Learner learner_{game};
};

// The steps whose mentor or task lies on what the player is to see.
class HiddenExhibits {
public:
    explicit HiddenExhibits(TestGame& game)
    {
        // The handler holds this, so the object must stay where it is while frames run.
        stage.enterFrame.connect(stage.life, [this, &game] {
            for (const char* name : {"balloon", "taskBanner"}) {
                const Rect area = areaOf(game, name);
                const bool isTask = name == std::string_view("taskBanner");
                // Two things count: a balloon or a task lying on an exhibit, and a task that
                // touches the balloon. The key joins step, scene and name, so each of them has a
                // count of its own.
                if (exhibits.areaWithin(area) > 0 || (isTask && area.overlap(areaOf(game, "balloon")).area() > 0))
                    ++frames_[concat(TutorialManager2.tutorialId, ' ', scenes.currentPath(), ' ', name)];
            }
        });
    }

    std::string list() const
    {
        std::string text;
        // Frames add up even when they don't follow one another. With movingTime at 40, a count of
        // 40 passes and one of 41 is listed.
        for (const auto& [step, count] : frames_)
            if (count > movingTime)
                text += step + '\n';
        return text;
    }

private:
    // They may take so many frames to give way, or a verdict to fly in over them.
    static constexpr int movingTime = 40;

    // Empty unless it is there to be read. A balloon pops up and shrinks with its parent.
    static Rect areaOf(const TestGame& game, const char* name)
    {
        const DisplayObject* object = game.find(name);
        const bool isWhole = object && object->alpha * object->parent()->alpha == 1 && object->parent()->xScale == 1;
        return isWhole ? object->contentBounds() : Rect();
    }

    std::map<std::string, int> frames_;
};

// The tasks that the strip has ticked, in their order. Those of the later levels aren't among them: a level that is
// granted comes with a load, which knows no task.
class TickedTasks {
public:
    explicit TickedTasks(TestGame& game)
    {
        stage.enterFrame.connect(stage.life, [this, &game] {
            const auto* box = dynamic_cast<const Image*>(game.find("taskBox"));
            if (!box)
                return;
            const bool isTicked = box->pictureName() == "Task/check_sign.png";
            const auto shows = [&game](const char* task) {
                return game.text("taskText") == gameData.tutorialTexts().tasks[task];
            };
            // The tick stays for many frames, and only the first counts: exchange stores the new
            // state and hands back the old. It has to come first in the condition, or a frame that
            // stops early would leave wasTicked_ out of date.
            if (!std::exchange(wasTicked_, isTicked) && isTicked && !shows("Reach level 8") && !shows("Reach level 9"))
                list_ += game.text("taskText") + '\n';
        });
    }

    const std::string& list() const { return list_; }

private:
    bool wasTicked_ = false;
    std::string list_;
};

// Notes it among those that he has seen.
bool isNewPlace(std::set<std::string>& seen)
{
    // During a load the place isn't settled, and the && keeps it from being noted then. insert
    // reports true only for a place that wasn't in the set.
    return mainPlayer.isLoaded() && !launcher.isAtWork() &&
           seen.insert(concat(TutorialManager2.tutorialId, ' ', TutorialManager::state(), ' ', scenes.currentPath(),
                              ' ', scenes.overlayPath()))
               .second;
}

} // namespace

TEST(TutorialPlay, LeadsFromTheStoryToTheTrainersSchool)
{
    const std::pair<const char*, Device> players[] = {
        {"en", {.screen{1136, 640}}}, {"fa", {.screen{960, 640}}}, {"en", {.model = "iPad", .screen{1024, 768}}}};
    for (const auto& [language, device] : players) {
        SCOPED_TRACE(concat(language, ' ', device.screen.width));
        Beginner player(language, std::make_shared<TestWorld>(), device);
        const HiddenExhibits hidden(player.game);
        const TickedTasks ticked(player.game);
        std::set<std::string> visited;
        // Connected before the start, so that the first scenes count too.
        scenes.willChange.connect(stage.life, [&](const std::string& scene) { visited.insert(scene); });
        player.game.start();
        ASSERT_TRUE(player.playTo(lastStep));
        player.expectAllLearnt();
        // Reaching the last step isn't proof enough, as steps can be passed over, so the scenes he
        // was led to are checked as well.
        for (const char* scene :
             {"Enhance", "Battle", "HeroScene", "Evolve", "LeagueScene", "LiveBattle", "SocialScene"})
            EXPECT_TRUE(visited.contains(concat("Scenes.", scene))) << scene;
        EXPECT_EQ(hidden.list(), "");
        // Built from the game's own texts and in the order of the lessons, so a task that is
        // ticked twice, left out or out of turn shows up.
        std::string tasks;
        for (const char* task :
             {"Beat the thieves", "Open a card pack", "Enhance a card", "Reach level 3", "Find a rival",
              "Reach level 4", "Find your hero a helper", "Reach level 5", "Visit your mine", "Reach level 6",
              "Visit the chat", "Evolve a card", "See your league", "Look at the combos", "Become a trainer"})
            tasks += gameData.tutorialTexts().tasks[task] + '\n';
        EXPECT_EQ(ticked.list(), tasks);
    }
}

TEST(TutorialPlay, LeadsEachGroupOfPlayersToItsHeroAndOn)
{
    // The first four switch off the hero's lesson at the beginning and switch on one other time or
    // form of it. The last two leave it alone and change other lessons.
    const Json groups[] = {
        {{"hero_tutorial_at_first", false}, {"hero_tutorial_at_second_quest", true}},
        {{"hero_tutorial_at_first", false}, {"hero_tutorial_at_level_four", true}},
        {{"hero_tutorial_at_first", false}, {"hero_tutorial_at_first_and_selected", true}},
        {{"hero_tutorial_at_first", false}, {"hero_tutorial_at_first_and_selected_and_animated", true}},
        {{"retouched_tutorial", false}, {"better_quest_tutorial", false}, {"better_tutorial_steps", false}},
        {{"more_xp", true}, {"show_task_until_levelup", false}, {"better_enhance_tutorial", false}}};
    for (const Json& group : groups) {
        SCOPED_TRACE(group.dump());
        Beginner player("en");
        player.game.start();
        ASSERT_TRUE(player.playTo(75));
        // He changes groups on his way, after step 75, and not at the start. Both this and the
        // lost answer have to be in place before the reload.
        player.game.setSwitches(group);
        // The server has decided his first fight, but he has to fight again.
        player.game.answer(API_Quest, standin::Fault::Lost);
        launcher.reload();
        ASSERT_TRUE(player.playTo(lessonOfLevelFive));
        EXPECT_EQ(player.game.account().heroes.size(), 1U);
    }
}

// Wherever he comes for the first time.
TEST(TutorialPlay, GoesOnForWhoeverClosesTheGameAnywhere)
{
    const auto world = std::make_shared<TestWorld>();
    std::set<std::string> seen;
    // seen outlives the players, so each round gets to a place not yet noted, until one comes to
    // the last step.
    for (bool isOver = false; !isOver;) {
        // An optional, so that closeQuietly can be given the means to destroy this player before
        // the next one is made on the same world.
        std::optional<Beginner> player(std::in_place, "en", world);
        player->game.start();
        ASSERT_TRUE(player->playTo(lastStep, [&seen] { return isNewPlace(seen); }));
        isOver = TutorialManager2.tutorialId >= lastStep;
        if (isOver)
            player->expectAllLearnt();
        closeQuietly(player->game, [&player] { player.reset(); });
    }
}

TEST(TutorialPlay, GoesOnAfterAFreshLoadAnywhere)
{
    std::set<std::string> seen;
    Beginner player("en");
    player.game.start();
    while (TutorialManager2.tutorialId < lastStep) {
        ASSERT_TRUE(player.playTo(lastStep, [&seen] { return isNewPlace(seen); }));
        // Here the same game goes on and only the load is repeated. The next round begins once it
        // is over.
        launcher.reload();
        ASSERT_TRUE(player.game.advanceUntil([] { return !launcher.isAtWork(); }));
    }
    player.expectAllLearnt();
}

// It has missed two sequences, and the player leaves before it hears of the third.
TEST(TutorialPlay, GoesOnWhenTheServerHasLostThePlace)
{
    const auto world = std::make_shared<TestWorld>();
    std::vector<standin::Account> stages;
    {
        Beginner player("en", world);
        player.game.start();
        // isEnough only looks on here: it copies the account whenever its step has changed, and
        // never ends the run early.
        ASSERT_TRUE(player.playTo(lessonOfLevelFive, [&] {
            if (mainPlayer.isLoaded())
                if (const standin::Account account = player.game.account();
                    stages.empty() || stages.back().tutorialId != account.tutorialId)
                    stages.push_back(account);
            return false;
        }));
    }
    constexpr std::size_t lost = 3;
    // Begins at 3 because now - lost would wrap round below zero in a size_t. Stage 5, for
    // example, keeps what the player owned by then but gets the place of stage 2.
    for (std::size_t now = lost; now < stages.size(); ++now) {
        standin::Account account = stages[now];
        account.tutorialId = stages[now - lost].tutorialId;
        account.tutorialIndex = stages[now - lost].tutorialIndex;
        SCOPED_TRACE(account.tutorialId);
        world->server.database().save(account);
        Beginner player("en", world);
        player.game.start();
        // One past the step he had really reached, so catching up with it isn't enough; he has to
        // go on from there.
        ASSERT_TRUE(player.playTo(stages[now].tutorialId + 1));
    }
}

// He has no hero either, and the shop would first point at its free one.
TEST(TutorialPlay, TeachesWhoeverHasPlayedWithoutIt)
{
    for (const int level : {2, 4}) {
        SCOPED_TRACE(level);
        Beginner player("en");
        player.game.load();
        player.game.setLevel(level);
        // Places count from 1, so an index of 0 lies before the first step, while the level set
        // above stays.
        player.game.changeAccount([](standin::Call&, standin::Account& account) { account.tutorialIndex = 0; });
        player.game.start();
        ASSERT_TRUE(player.playTo(lessonOfLevelFive));
    }
}

// The first request of each kind never arrives, or its answer is lost.
TEST(TutorialPlay, GoesOnWhereverTheLineIsCut)
{
    // NoConnection means that the server never saw the request; Lost, that it has acted and the
    // game doesn't know. A repeat that brought a second hero or minion would show in
    // expectAllLearnt, which wants exactly one of each.
    for (const standin::Fault fault : {standin::Fault::NoConnection, standin::Fault::Lost}) {
        Beginner player("en");
        for (const char* path : {API_Quest, API_Battle, API_CooloffCard, API_BuyCardPack, API_EnhanceCard,
                                 API_EvolveCard, API_FetchBattleOpponenet, API_Scout, API_BuyHeroItem,
                                 API_FetchLeagueRanking, API_TutorialStateSet, API_PROFILE_SET_PLAYER_INFO})
            player.game.answer(path, fault);
        player.game.start();
        ASSERT_TRUE(player.playTo(lastStep));
        player.expectAllLearnt();
    }
}
