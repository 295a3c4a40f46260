/*
 * Drives a screen's navigation bar or tab bar through a simulated game and checks where the player
 * ends up, what is shown and what is left running. The fixture registers two scenes, opens
 * Scenes.Framed and keeps a reference to it; each test then adds the bar it needs. The wallet
 * reads gold and nectar from the fixture's fields, so assigning to a field changes what the bars
 * read, and advancing the clock lets them react. Pages and callbacks append to one shared string,
 * which makes the order of events visible.
 */
#include "core/CommonScenes.h"
#include "core/Dialogs.h"
#include "scene/TableView.h"
#include "tests/TestGame.h"
#include "ui/Screen.h"
#include "ui/Wallet.h"

#include <gtest/gtest.h>

namespace {

// A screen whose frame each test makes as it needs it, and one that only notes what it was opened with.
struct Framed final : Screen {
    using Screen::addNavigationBar, Screen::addTabBar, Screen::content;
};

// Keeps a copy of the parameters it was shown with, so a test can look at them after the move.
struct Target final : Scene {
    void show(Phase, const SceneParams& params) override { opened = params.as<HelpParams>(); }
    HelpParams opened;
};

// The scene rows take a plain function, and each instantiation of this template is one.
template <class T>
std::unique_ptr<Scene> make()
{
    return std::make_unique<T>();
}

struct Page final : TabContentView {
    Page(std::string name, std::string& heard) : heard(heard) { id = std::move(name); }

    void show() override
    {
        heard += "+" + id;
        // Nothing here cancels the timer, not even hide(). It hangs on shown, and the tests rely
        // on that to end it when the page is shown again or loses its turn.
        stage.every(shown, 100, [this] { ++ticks; });
    }
    void hide() override { heard += "-" + id; }

    std::string& heard;
    int ticks = 0;
};

class Frames : public testing::Test {
protected:
    // The wallet is filled before the first screen opens, so no bar can ask it too early. The
    // tribe's 555 differs from each gold amount used below, so the text shows which source was
    // read.
    Frames()
    {
        wallet.gold = [this] { return gold; };
        wallet.nectar = [this] { return nectar; };
        wallet.tribeGold = [] { return 555; };
        scenes.addRow({"Scenes.Framed", SceneRow::Kind::Screen, make<Framed>});
        scenes.addRow({"Scenes.Target", SceneRow::Kind::Screen, make<Target>});
        scenes.gotoScene("Scenes.Framed");
        screen = *scenes.find<Framed>();
    }

    // The constructor has already shown the screen without a bar, so it is visited once more here.
    // That visit makes the first page hear "+a"; tests that count what is heard must take it out
    // first.
    TabBar& addTabs(const TabBar::Options& options = {.previousScene = "Scenes.Target"})
    {
        screen->addTabBar(options);
        first = screen->bar->addTab<Page>({"Mine", 20}, "a", heard);
        screen->bar->addTab<Page>({"Bank"}, "b", heard);
        revisit();
        return *screen->bar;
    }

    void revisit() { game.open("Scenes.Framed"); }
    // Reading also empties the string, so each expectation covers only what happened since the
    // last one.
    std::string takeHeard() { return std::exchange(heard, {}); }

    std::int64_t gold = 1200;
    std::int64_t nectar = 7;
    std::string heard;
    TestGame game;
    Ref<Framed> screen;
    Ref<Page> first;
};

} // namespace

TEST_F(Frames, TheBackKeyDoesWhatTheBackButtonDoesAtEveryVisit)
{
    screen->addNavigationBar({.previousScene = "Scenes.Target"});
    game.tap("back");
    EXPECT_EQ(scenes.currentPath(), "Scenes.Target");

    revisit();
    // Changed after the bar has been used once: the key must read the target when it is pressed,
    // not remember the one from the first visit.
    screen->navBar->previousScene = "Scenes.Sample";
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), "Scenes.Sample");
}

TEST_F(Frames, TheBackKeyIsNoWayOutWhileTheButtonIsHiddenOrDisabled)
{
    const std::function<void(NavigationBar&)> locks[] = {
        [](auto& bar) { bar.setEnableButtons(false); },
        [](auto& bar) { bar.hideItems(); },
        [](auto& bar) { bar.isVisible = false; },
    };
    // Each round adds a new bar, so a lock is tested alone and not on top of the one before.
    for (const auto& lock : locks) {
        screen->addNavigationBar({});
        lock(*screen->navBar);
        game.pressBack();
        EXPECT_EQ(scenes.currentPath(), "Scenes.Framed");
    }
}

TEST_F(Frames, ABackActionKeepsTheScreenAndTheCallbackRunsOnce)
{
    // The action replaces leaving, so purgeOnFinish must not remove the screen. The first tap
    // gives "action callback " and the second only "action ", since the callback is used up.
    screen->addNavigationBar({.backButtonAction = [this] { heard += "action "; },
                              .purgeOnFinish = true,
                              .callbackFunction = [this] { heard += "callback "; }});
    game.tap("back");
    game.tap("back");
    EXPECT_EQ(heard, "action callback action ");
    EXPECT_EQ(scenes.current(), screen.get());
}

TEST_F(Frames, APurgedScreenIsGoneBeforeItsCallbackRuns)
{
    // The callback captures the fixture and not the screen, so it can run after the screen is
    // destroyed. The reference then tests false, which gives " gone", and the path already names
    // the new scene.
    screen->addNavigationBar({.previousScene = "Scenes.Target", .purgeOnFinish = true, .callbackFunction = [this] {
                                  heard = scenes.currentPath() + (screen ? " kept" : " gone");
                              }});
    game.pressBack();
    EXPECT_EQ(heard, "Scenes.Target gone");
}

TEST_F(Frames, HelpNeedsATopicAndWorksWhileTheBackButtonIsDisabled)
{
    screen->addNavigationBar({});
    // Hiding and showing again must not bring out a help button that has no topic.
    screen->navBar->hideItems();
    screen->navBar->makeItemsVisible();
    EXPECT_FALSE(game.shows("help"));

    screen->navBar->setHelpId(19);
    screen->navBar->setEnableButtons(false);
    game.tap("help");
    EXPECT_EQ(scenes.currentPath(), "Scenes.HelpScene");
}

TEST_F(Frames, ThePlainPillGrowsWithItsAmountAndSparklesOnlyForANewOne)
{
    screen->addNavigationBar({.title = "A title that is much too long for any bar", .helpId = 1});
    // The amount a bar starts with is no gain, so it must appear without a spark.
    EXPECT_EQ(game.text("goldLabel"), "1,200");
    game.advance(100);
    EXPECT_FALSE(game.shows("spark"));

    gold = 888'888'888;
    game.advance(100);
    // The thousands are cut and not rounded: 888,888,888 would otherwise read "888,889 K".
    EXPECT_EQ(game.text("goldLabel"), "888,888 K");
    EXPECT_TRUE(game.shows("spark"));
    // From left to right come title, help and pill. With the widest amount and an overlong title,
    // none may reach into the next.
    EXPECT_LT(game.get("help").contentBounds().right(), game.get("goldPill").contentBounds().left());
    EXPECT_LT(game.get("screenTitle").contentBounds().right(), game.get("help").contentBounds().left());
}

TEST_F(Frames, EachVisitBeginsWithThePlayersGoldInEitherDisplay)
{
    for (const bool rolls : {false, true}) {
        wallet.rollingGold = [rolls] { return rolls; };
        // The round before left 50 here, so the amount is set again before the new bar reads it.
        gold = 1200;
        screen->addNavigationBar({});
        // Nectar becomes 17 in the first round and 27 in the second. After 2000 the rolling
        // display has moved on from gold to nectar and must show 27, while the plain pill still
        // shows 1,200.
        nectar += 10;
        game.advance(2000);
        EXPECT_EQ(game.text(rolls ? "currency" : "goldPill"), rolls ? toText(nectar) : "1,200");
        scenes.gotoScene("Scenes.Target");
        // Gold changes while the screen is away, and the clock is not advanced after the return.
        // So "50" has to be there at once, even if the rolling display was last showing nectar.
        gold = 50;
        game.advance(2000);
        revisit();
        EXPECT_EQ(game.text(rolls ? "currency" : "goldPill"), "50");
    }
}

TEST_F(Frames, BeneathAnOverlayTheMoneyWaitsToBeSeen)
{
    screen->addNavigationBar({});
    showSimpleDialog("Gold", "You have won 800 gold");
    // The change happens under the dialog. The label must keep 1,200 until the dialog is closed,
    // so that the player sees both the new amount and its spark.
    gold = 2000;
    game.advance(500);
    EXPECT_EQ(game.text("goldLabel"), "1,200");
    game.tap("OK");
    game.advance(500);
    EXPECT_EQ(game.text("goldLabel"), "2,000");
    EXPECT_TRUE(game.shows("spark"));
}

TEST_F(Frames, ATribesGoldIsNotOverwrittenByThePlayers)
{
    addTabs({.showsTribeGold = true});
    // A change of the player's gold is what would make a careless update write 99 over the 555.
    gold = 99;
    game.advance(100);
    EXPECT_EQ(game.text("goldLabel"), "555");
}

TEST_F(Frames, ContentIsClippedToThePanelAndLeavesTheBarItsTouches)
{
    const Rect body = screen->addNavigationBar({.previousScene = "Scenes.Target"});
    // The table is twice the size of the body, so without clipping it would lie under the bar and
    // take the tap meant for it. One unit below the body's top, a tap must reach a row.
    screen->content->add<TableView>(
        {}, {.size = body.size() * 2, .rowCount = 50, .onRowTap = [this](int) { heard += "row"; }});
    game.tapAt({stage.centre().x, TopBar::centreY});
    EXPECT_EQ(heard, "");
    game.tapAt(screen->content->localToContent({0, body.top() + 1}));
    EXPECT_EQ(heard, "row");
}

TEST_F(Frames, PagesHearOfEveryPressAndOfTheirScreensComingAndGoing)
{
    TabBar& bar = addTabs();
    EXPECT_EQ(takeHeard(), "+a");
    EXPECT_TRUE(game.shows("help"));
    // Pressing the selected tab shows its page again without hiding it first, hence "+a" and no
    // "-a".
    game.tap("tab1");
    EXPECT_EQ(takeHeard(), "+a");

    game.tap("tab2");
    // The new page is shown before the old one is hidden.
    EXPECT_EQ(takeHeard(), "+b-a");
    EXPECT_TRUE(game.shows("b"));
    EXPECT_FALSE(game.shows("a") || game.shows("help"));
    // Tabs count from 1 and there are two, so 0 and 3 are ignored and tab 2 stays selected.
    bar.selectButtonWithId(0);
    bar.selectButtonWithId(3);
    EXPECT_EQ(bar.selectedTab(), 2);

    bar.backParams = Json{{"helpId", 5}};
    game.tap("back");
    EXPECT_EQ(takeHeard(), "-b");
    EXPECT_EQ(scenes.find<Target>()->opened.helpId, 5);
    // The bar remembers its tab between visits, so the second page hears of the return and not the
    // first.
    revisit();
    EXPECT_EQ(takeHeard(), "+b");
}

TEST_F(Frames, WhatAPageStartsInShowRunsOnceAndEndsWithItsTurn)
{
    addTabs();
    // The page has now been shown twice and has started two timers. One timer of 100 gives 2 ticks
    // in 250; if the earlier one had survived, there would be more.
    game.tap("tab1");
    game.advance(250);
    EXPECT_EQ(first->ticks, 2);
    game.tap("tab2");
    game.advance(250);
    EXPECT_EQ(first->ticks, 2);
    game.tap("back");
    game.advance(500);
    EXPECT_EQ(stage.timerCount(), 0);
}

TEST_F(Frames, TheFingerPointsAtATabUnlessThatIsSelected)
{
    TabBar& bar = addTabs();
    // Tab 1 is selected and tab 3 does not exist, so neither call may bring up the finger.
    bar.pointAtTab(1);
    bar.pointAtTab(3);
    game.advance(50);
    EXPECT_FALSE(game.shows("pointer"));

    bar.pointAtTab(2);
    bar.setEnableButtons(false);
    game.advance(50);
    // The place is noted once and tapped twice. A disabled bar ignores the tap, and an enabled one
    // selects tab 2, so the finger itself must let touches through to the tab.
    const Point finger = game.get("pointer").localToContent();
    game.tapAt(finger);
    EXPECT_EQ(bar.selectedTab(), 1);
    bar.setEnableButtons(true);
    game.tapAt(finger);
    EXPECT_EQ(bar.selectedTab(), 2);
}

TEST_F(Frames, TabsMakeRoomForEachOtherAndForAGrowingSum)
{
    TabBar& bar = addTabs({.showsPlayerGold = true});
    bar.addTab({"Auction House"});
    bar.addTab({"Boosts Packs"});
    gold = 888'888'888;
    game.advance(100);
    // Walks from the back button to the right: each tab must begin where the one before ended or
    // later, and the last must end before the pill with its nine digits.
    double left = game.get("back").contentBounds().right();
    for (int number = 1; number <= 4; ++number) {
        const Rect tab = bar.button(number)->contentBounds();
        EXPECT_GE(tab.left(), left) << number;
        left = tab.right();
    }
    EXPECT_LT(left, game.get("goldPill").contentBounds().left());
}

TEST_F(Frames, AFrameRemovedInTheMiddleOfThingsLeavesNothingBehind)
{
    for (const bool rolls : {false, true}) {
        wallet.rollingGold = [rolls] { return rolls; };
        TabBar& bar = addTabs({.showsPlayerGold = true});
        // Added to and not assigned, so the second round is a change as well. With the finger and
        // a touch still held on the back button, as much as possible is under way when the bar is
        // replaced.
        gold += 99;
        game.advance(50);
        bar.pointAtTab(2);
        game.send(Touch{TouchPhase::Began, game.get("back").contentBounds().centre()});
        game.advance(50);

        screen->addNavigationBar({});
        game.advance(1);
        EXPECT_FALSE(screen->bar);
        EXPECT_EQ(stage.timerCount() + stage.transitionCount(), 0);
        EXPECT_EQ(stage.input.focus(), nullptr);
        // Ends the touch that was begun on the removed button, so the next round starts without
        // one.
        game.send(Touch{TouchPhase::Cancelled, {}});
    }
}
