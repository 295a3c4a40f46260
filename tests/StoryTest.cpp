/*
 * Tests the opening from the film to the choice of a deck. One group of tests reads a bone's shift
 * to tell which animation is playing, another performs single steps of the start scene, and the
 * film is both played to its end and skipped. The last test walks the whole way as a new player
 * would, touching what the screen offers. Time is advanced by set amounts or until a condition
 * holds.
 */
#include "core/Endpoints.h"
#include "features/navigation/HomeScenes.h"
#include "features/navigation/TutorialScenes.h"
#include "features/shop/ShopEndpoints.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Player.h"
#include "scene/Image.h"
#include "tests/Launch.h"
#include "ui/Animation.h"
#include "ui/AudioManager.h"

namespace {

// A margin around each change, which may come a frame or so late.
constexpr double frames = 3 * Stage::frameTime;

std::string lastSound(const TestGame& game)
{
    return game.sounds().empty() ? "" : game.sounds().back();
}

// A skeleton of one bone, which each animation shifts by a distance of its own.
class Sequencer : public testing::Test {
protected:
    Sequencer()
    {
        // Each animation has a single key, so its shift of 1, 10, 20 or 30 holds for its whole
        // length and tells which one is on.
        writeFile(folder.path() + "/skeleton.json", R"({
            "bones": [{"name": "bone"}],
            "slots": [{"attachment": "dust", "bone": "bone", "width": 9, "height": 9}],
            "animations": {"base": {"duration": 1, "bones": {"bone": {"translate": [[0, 1, 0]]}}},
                           "a": {"duration": 1, "bones": {"bone": {"translate": [[0, 10, 0]]}}},
                           "b": {"duration": 1, "bones": {"bone": {"translate": [[0, 20, 0]]}}},
                           "c": {"duration": 1, "bones": {"bone": {"translate": [[0, 30, 0]]}}}}})");
        options.jsonPath = folder.path() + "/skeleton.json";
    }

    // By how much the bone is shifted, in the skeleton's own lengths.
    static int shiftOf(const Animation& animation)
    {
        // Undoes the figure's scaling to the stage, which is height / 480, and rounds away what
        // the floating point leaves.
        return int(std::lround(animation.bonePosition("bone").x * 480 / stage.height()));
    }

    TestGame game;
    TemporaryFolder folder;
    Animation::Options options{.picturesPath = "IntroStory/Noises/", .baseAnimate = "base"};
};

class StartScene : public testing::Test {
protected:
    // The opening from its first step on the stage.
    void begin()
    {
        // The player's state is set before the scene opens, so that it starts from this step.
        mainPlayer.level = 1;
        TutorialManager2.resetTutorialState();
        TutorialManager2.updateTutorialIndexAndId(75, 2);
        game.open(TutorialStartParams::scenePath);
    }

    // Tells whether the step is done by the time perform() returns. The count isn't reset here, so
    // a test sets it to 0 before it expects a step to be left open.
    bool performs(const std::string& key)
    {
        tutorialHosts.perform(*scenes.current(), {.key = key}, [this] { ++doneCount; });
        return doneCount > 0;
    }

    TestGame game{{.player = TestGame::Who::Fresh}};
    int doneCount = 0;
};

} // namespace

TEST_F(Sequencer, PlaysTheAddedAnimationsInOrderEachForItsTime)
{
    options.addAnimates = {"a", "b", "c"};
    // Two delays for three animations: a stays for 500, b for 800, then c and the a after it for
    // 500 each.
    options.delayBeforeChangeAnimation = {500, 800};
    const auto& animation = stage.sceneLayer.add<Animation>({}, options);
    for (const auto& [time, shift] : std::vector<std::pair<int, int>>{{500, 10}, {800, 20}, {500, 30}, {500, 10}}) {
        game.advance(frames);
        EXPECT_EQ(shiftOf(animation), shift);
        // The three advances add up to time: the shift is read three frames after a change and
        // three before the next.
        game.advance(time - 2 * frames);
        EXPECT_EQ(shiftOf(animation), shift);
        game.advance(frames);
    }
}

TEST_F(Sequencer, StandsStillOnceDestroyedWhileOthersGoOn)
{
    auto& plain = stage.sceneLayer.add<Animation>({}, options);
    options.addAnimates = {"a", "b"};
    options.delayBeforeChangeAnimation = {1000};
    auto& first = stage.sceneLayer.add<Animation>({}, options);
    // Beneath the base it can't be seen.
    options.trackIndex = {-1};
    auto& second = stage.sceneLayer.add<Animation>({}, options);
    first.destroyAnimation();
    // Only a is given the track -1, where the base's 1 covers it; b gets no such track and later
    // shows its 20.
    EXPECT_EQ(shiftOf(second), 1);
    game.advance(1000 + frames);
    // The destroyed one stays at a's 10, though b was due.
    EXPECT_EQ(std::tuple(shiftOf(plain), shiftOf(first), shiftOf(second)), std::tuple(1, 10, 20));
}

TEST(Story, ShowsItsPicturesInTimeAndEndsByItself)
{
    TestGame game({.player = TestGame::Who::Fresh});
    AudioManager.musicEnabled = false;
    game.open(StoryParams::scenePath);
    EXPECT_EQ(lastSound(game), "GV-intro.mp3") << "the film has its music in any case";
    int number = 0;
    // How long each slide stands; 1100 into it the picture has to be the new one.
    for (const int time : {26000, 19000, 10000, 6000, 12000, 23000}) {
        game.advance(1100);
        EXPECT_EQ(game.get<Image>("picture").pictureName(), concat("IntroStory/slide_", ++number, ".jpg"));
        game.advance(time - 1100);
    }
    game.advance(frames);
    EXPECT_FALSE(scenes.overlay());
    EXPECT_EQ(lastSound(game), "GV-intro.mp3") << "the village's music is switched off";
}

TEST(Story, TheFirstTouchOffersToSkipItAndNothingOfItGoesOn)
{
    TestGame game({.scene = HomeParams::scenePath, .player = TestGame::Who::Fresh});
    game.advance(1000);
    // Counted before the film is opened, so that a timer the film leaves behind shows as a higher
    // number.
    const int timers = stage.timerCount();
    // A second showing finds what the first skip left undone.
    for (int showing = 0; showing < 2; ++showing) {
        game.open(StoryParams::scenePath);
        game.pressBack();
        EXPECT_FALSE(game.shows("skip"));
        game.tapAt(stage.centre());
        // Another touch mustn't take the offer away again.
        game.tapAt(stage.centre());
        game.tap("skip");
        EXPECT_FALSE(scenes.overlay());
        EXPECT_EQ(lastSound(game), "GV-bg-music.mp3");
        game.advance(frames);
        EXPECT_EQ(stage.timerCount(), timers);
    }
}

TEST_F(StartScene, WhoeverHasAVillageCanRestoreItWhileAMentorSpeaks)
{
    begin();
    ASSERT_TRUE(game.advanceUntil([&] { return game.shows("mentor"); }));
    EXPECT_FALSE(game.canReach("restoreVillage"));
    game.advance(1300);
    game.tap("restoreVillage");
    ASSERT_EQ(scenes.overlayPath(), "Scenes.ExistingPlayerOverlay");
    EXPECT_FALSE(game.shows("mentor"));
    game.advance(600);

    // Without a restore the opening begins again.
    const auto hits = [&] { return std::ranges::count(game.sounds(), "Audio/GV-hit1.wav"); };
    // The sound is played once as the opening begins, so counting it counts the beginnings.
    EXPECT_EQ(hits(), 1);
    game.tap("close");
    ASSERT_TRUE(game.advanceUntil([&] { return game.shows("mentor"); }));
    EXPECT_EQ(hits(), 2);

    // The next mentor brings the button back sooner.
    game.advance(1300);
    game.tapAt(stage.centre());
    game.advance(frames);
    EXPECT_FALSE(game.canReach("restoreVillage"));
    ASSERT_TRUE(game.advanceUntil([&] { return game.canReach("restoreVillage"); }, 3000));
}

TEST_F(StartScene, MayBeLeftAsAMentorBeginsToSpeak)
{
    begin();
    ASSERT_TRUE(game.advanceUntil([&] { return game.shows("mentor"); }));
    // At this point the restore button is still to come, and whatever is planned for the scene
    // mustn't fail once the scene has gone.
    game.advance(600);
    scenes.gotoScene(HomeParams{});
    game.advance(2000);
    EXPECT_EQ(game.takeErrors(), std::vector<std::string>{});
}

TEST_F(StartScene, OnlyThoseWhoAreToHaveAHeroAtFirstChooseOne)
{
    mainPlayer.heroTutorialAtFirst = mainPlayer.heroTutorialAtFirstAndSelected = false;
    mainPlayer.heroTutorialAtFirstAndSelectedWithAnimation = false;
    game.open(TutorialStartParams::scenePath);
    // With no hero due the step is done at once and buys nothing.
    EXPECT_TRUE(performs("performHeroShopAnimation"));
    EXPECT_TRUE(game.requests(API_BuyCardPack).empty());

    doneCount = 0;
    mainPlayer.heroTutorialAtFirst = true;
    game.answer(API_BuyCardPack, standin::Fault::NoConnection);
    // The purchase fails, so the step stays open and the player is offered to reload.
    EXPECT_FALSE(performs("performHeroShopAnimation"));
    ASSERT_TRUE(showsAlert(game, "Select Hero"));
    EXPECT_TRUE(game.shows("Reload"));
}

TEST_F(StartScene, TheTrainerIsIntroducedToThoseWhoHaveOne)
{
    game.open(TutorialStartParams::scenePath);
    mainPlayer.coachTest = false;
    EXPECT_TRUE(performs("performLookUpAction") && performs("performInformativeActionForCoaching"));

    doneCount = 0;
    mainPlayer.coachTest = true;
    mainPlayer.trainerName = "Kiwi77";
    mainPlayer.trainerTribe = "Orchard";
    EXPECT_FALSE(performs("performLookUpAction"));
    game.advance(1000);
    EXPECT_EQ(game.text("trainerName") + game.text("trainerTribe"), "Kiwi77Orchard");
    game.tap("metTrainer");
    // A second touch mustn't finish the step twice.
    game.tap("metTrainer");
    EXPECT_EQ(doneCount, 1);
    performs("removeLookUpView");
    EXPECT_FALSE(game.shows("lookUpView"));
}

TEST(Story, LeadsANewPlayerToHisHeroHisTrainerAndHisFirstFight)
{
    for (const bool hasTrainer : {true, false}) {
        TestGame game;
        game.server().welcome(standin::Newcomers::Beginners);
        // One of the two passes adds a trainer to the load's reply on its way to the game.
        if (hasTrainer)
            game.transport().tamper = [](const std::string& path, Json& data) {
                if (path.ends_with(API_LoadPath))
                    data.set("coach_info", {{"name", "Kiwi77"}, {"tribe_name", "Orchard"}});
            };
        game.start();
        ASSERT_TRUE(game.advanceUntil([] { return scenes.overlayPath() == StoryParams::scenePath; }));
        game.tapAt(stage.centre());
        game.tap("skip");

        // One touch a second is all that the mentors ask for.
        const auto listenUntil = [&](const std::function<bool()>& condition) {
            // At most 60 touches and 60 seconds. The condition is checked before each touch, so
            // that none falls on what was waited for.
            for (int seconds = 0; seconds < 60 && !condition(); ++seconds) {
                if (game.shows("mentor"))
                    game.tapAt(stage.centre());
                game.advance(1000);
            }
            return condition();
        };
        ASSERT_TRUE(listenUntil([&] { return scenes.currentPath() == "Scenes.ShopAnimationScene"; }));
        game.advance(2500);
        game.tap(Language["choose"]);
        // Without a trainer the way leads straight on to the deck, with nothing to confirm.
        if (hasTrainer) {
            ASSERT_TRUE(listenUntil([&] { return game.canReach("metTrainer"); }));
            game.tap("metTrainer");
        }
        EXPECT_TRUE(listenUntil([] { return scenes.currentPath() == "Scenes.ChooseDeck"; }));
        EXPECT_NE(mainPlayer.activeHeroID, 0);
    }
}
