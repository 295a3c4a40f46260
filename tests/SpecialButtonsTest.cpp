/*
 * Tries out buttons and timers that depend on the player's level, on a price or on the server's
 * clock, placed on the stage without the game's real screens. LevelButton registers two small
 * scenes of its own and supplies the level through the wallet. Countdown moves the clock and sends
 * the tick by hand, and remembers how many listeners there were, so that a test can tell whether a
 * timer has let go of the event.
 */
#include "core/ClockEvents.h"
#include "core/CommonScenes.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "tests/TestGame.h"
#include "ui/Wallet.h"
#include "ui/ZNButtonWithBadge.h"
#include "ui/ZNDialogView.h"
#include "ui/ZNMultilineButtonView.h"
#include "ui/ZNTimerIndicator.h"

#include <gtest/gtest.h>

namespace {

// Shows where the player came from.
class Target final : public Scene {
    // Puts the name of the previous scene into a text, where a test can read that the button
    // passed it on.
    void create(const SceneParams& params) override
    {
        add<Text>({}, {.text = params.as<HelpParams>().previousScene, .id = "cameFrom"});
    }
};

class LevelButton : public testing::Test {
protected:
    LevelButton()
    {
        // Both rows must be there before gotoScene. The game is a member, so it is already set up
        // when this body runs.
        scenes.addRow({"Scenes.Start", SceneRow::Kind::Screen, [] { return std::make_unique<Scene>(); }});
        scenes.addRow({"Scenes.Target", SceneRow::Kind::Screen,
                       []() -> std::unique_ptr<Scene> { return std::make_unique<Target>(); }});
        scenes.gotoScene("Scenes.Start");
        // Reads the member at each call, so a test can change the level after the button has been
        // made.
        wallet.level = [this] { return level; };
    }

    static ZNButtonWithBadge& make(bool needsHero = false)
    {
        return scenes.current()->add<ZNButtonWithBadge>({100, 40}, {.button = {.id = "combos"},
                                                                    .unlockLevel = 15,
                                                                    .sceneNameOnPressButton = "Scenes.Target",
                                                                    .needsHero = needsHero});
    }

    // One below the unlock level of 15.
    int level = 14;
    TestGame game;
};

class Countdown : public testing::Test {
protected:
    // The player's clock is an hour behind the server's.
    Countdown() { serverClock.timeDelta = 3600; }

    // However many seconds pass, there is one tick. A timer must therefore work from the clock,
    // since counting ticks would make 3,725 seconds into one.
    void pass(Seconds seconds)
    {
        game.skip(seconds);
        clickEvent.emit();
    }

    TestGame game;
    // Declared after the game, so it is counted once the game has added its own listeners and
    // before a test adds more.
    const int listeners = clickEvent.listenerCount();
};

} // namespace

TEST_F(LevelButton, BelowItsLevelTheMentorExplainsOverADimmedScreen)
{
    make();
    EXPECT_EQ(game.text("combos.level"), "Level 15");
    game.tap("combos");
    game.advance(1500);
    EXPECT_EQ(scenes.currentPath(), "Scenes.Start");
    EXPECT_NE(game.text("dialogText").find("15"), std::string::npos);
    EXPECT_TRUE(game.shows("dimBackground"));

    // The dimming must go both when the player taps the dialog away and, further down, when code
    // removes it.
    game.tapAt(stage.centre());
    game.advance(2000);
    EXPECT_FALSE(game.shows("dimBackground"));

    game.tap("combos");
    game.advance(1500);
    ZNDialogView::removeCurrentDialog();
    EXPECT_FALSE(game.shows("dimBackground"));
}

TEST_F(LevelButton, ALevelGainedMeanwhileOpensTheScreen)
{
    auto& button = make();
    // The button was made at level 14. The press must go by the level of the moment.
    level = 15;
    game.tap("combos");
    EXPECT_EQ(game.text("cameFrom"), "Scenes.Start");

    scenes.gotoScene("Scenes.Start");
    // Drops the level label from the button made before the change of scene.
    button.changeVisualProperty();
    EXPECT_FALSE(game.shows("combos.level"));
}

TEST_F(LevelButton, TheHeroesStayClosedWithoutAnActiveHero)
{
    // High enough, so that only the missing hero can keep the screen closed.
    level = 15;
    wallet.hasActiveHero = [] { return false; };
    make(true);
    game.tap("combos");
    game.advance(500);
    EXPECT_EQ(scenes.currentPath(), "Scenes.Start");
    EXPECT_TRUE(game.shows(Language["There Is No Hero"]));

    // The message lies over the screen and has to go before the button can be tapped again.
    scenes.hideOverlay();
    wallet.hasActiveHero = [] { return true; };
    game.tap("combos");
    EXPECT_EQ(scenes.currentPath(), "Scenes.Target");
}

TEST(PriceButton, ThePriceStaysOnTheButtonAndIsPartOfIt)
{
    TestGame game;
    int presses = 0;
    auto& button = stage.sceneLayer.add<ZNMultilineButtonView>(
        {100, 100}, {.button = {.size = {56, 40}, .label = "Buy", .onRelease = [&] { ++presses; }}, .subText = 5});
    // Replaces the 5 given at the start, and 8,888,000 is shortened to thousands.
    button.setSubText(8'888'000);
    EXPECT_EQ(game.text("Buy.price"), "8,888K");
    // The price must not widen the button beyond its picture, and a tap on the price counts as a
    // press of the button.
    EXPECT_EQ(button.size(), button.image->size());
    game.tap("Buy.price");
    EXPECT_EQ(presses, 1);
}

TEST_F(Countdown, ThePillCountsByTheServersClockAndCanBeginAgain)
{
    // 3,725 seconds are one hour, two minutes and five seconds.
    auto& pill = stage.sceneLayer.add<ZNTimerIndicator>({}, {.endTime = serverNow() + 3725, .id = "pill"});
    EXPECT_EQ(game.text("pill"), "01 : 02 : 05");
    pass(3725);
    // At the very end it still shows zeros. A second later the title takes their place and the
    // timer stops listening.
    EXPECT_EQ(game.text("pill"), "00 : 00 : 00");
    pass(1);
    EXPECT_EQ(game.text("pill"), "Chance Box");
    EXPECT_EQ(clickEvent.listenerCount(), listeners);

    Language.setLanguagePrefrence("fa");
    pill.addTimer(serverNow() + 10);
    // The second timer replaces the first: 61 seconds are shown, and there is one listener more,
    // not two.
    pill.addTimer(serverNow() + 61);
    EXPECT_EQ(game.text("pill"), "۰۰ : ۰۱ : ۰۱");
    EXPECT_EQ(clickEvent.listenerCount(), listeners + 1);
    // Removing a pill that is still counting must take its listener along.
    pill.removeSelf();
    EXPECT_EQ(clickEvent.listenerCount(), listeners);
}

TEST_F(Countdown, AnOfferThatRunsOutLosesItsTagAndBadge)
{
    auto& button = stage.sceneLayer.add<ZNTimeIndicatorButton>({}, {.button = {.id = "shop"}});
    int endings = 0;
    button.onEnded = [&] { ++endings; };
    button.setBadge({.text = "30%"});
    // No end time was given, so a tick must not bring up a countdown.
    pass(1);
    EXPECT_FALSE(game.shows("shop.countdown"));

    button.timerGroup->addTimer(serverNow() + 2);
    // The time is now exactly up, and the tag and badge still show. They go with the next tick.
    pass(2);
    EXPECT_TRUE(game.shows("shop.countdown") && game.shows("shop.badge"));
    pass(1);
    // One tick more than needed, to show that the ending is reported once and not again at each
    // tick.
    pass(1);
    EXPECT_FALSE(game.shows("shop.countdown") || game.shows("shop.badge"));
    EXPECT_TRUE(game.shows("shop"));
    EXPECT_EQ(endings, 1);
}

TEST_F(Countdown, ARemovableButtonWhoseTimeIsPastGoesAtTheFirstTick)
{
    // A Ref turns false when its button is destroyed, so it can be asked afterwards, where a plain
    // reference could not.
    const Ref button = stage.sceneLayer.add<ZNTimeIndicatorButton>({}, {.endTime = serverNow() - 5, .removable = true});
    // With its time past, the countdown is hidden from the start, but the button itself waits for
    // a tick before it goes.
    EXPECT_FALSE(button->timerGroup->isVisible);
    pass(1);
    EXPECT_FALSE(button);
}
