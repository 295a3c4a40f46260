/*
 * Opens the messages scene for players with different belongings and checks its tabs, the one
 * selected, and where the back key leads. Each test sets fields of the global mainPlayer, opens
 * the scene or emits the signal it follows, lets the game run on, and then reads the tab bar of
 * the current screen.
 */
#include "core/Language.h"
#include "features/battle/FightScenes.h"
#include "features/navigation/CardScenes.h"
#include "features/tutorial/TutorialHosts.h"
#include "model/Player.h"
#include "server/Account.h"
#include "tests/TestGame.h"
#include "ui/Screen.h"

#include <gtest/gtest.h>

namespace {

const std::string messagesScene = MessagesParams::scenePath;

struct Messages : testing::Test {
    TestGame game{{.player = TestGame::Who::Rich}};

    // Buttons are numbered from 1 and the first missing one ends the search: with two labels
    // found, button 3 is asked for next.
    std::vector<std::string> tabs() const
    {
        std::vector<std::string> labels;
        while (const TabBarButton* tab = Screen::current()->bar->button(int(labels.size()) + 1))
            labels.push_back(game.text(tab->id));
        return labels;
    }
};

} // namespace

TEST_F(Messages, TheTabsFollowWhatThePlayerBelongsTo)
{
    struct Case {
        bool hasRoom;
        bool isInSchoolTest;
        int level;
        std::vector<std::string> tabs;
        // That 3 opens.
        int selected;
    };
    // Level 5 is where the school takes the place of the chief's news for somebody in the school
    // test. The cases share one game and the tribe is not given back, so the one without a room
    // has to stay last.
    const Case cases[] = {
        {true, false, 30, {"Tribe Chat", "Inbox", "Chief's News"}, 3},
        {true, true, 4, {"Tribe Chat", "Inbox", "Chief's News"}, 3},
        {true, true, 5, {"Tribe Chat", "Inbox", "School"}, 3},
        {false, true, 5, {"Inbox"}, 1},
    };
    for (const Case& each : cases) {
        if (!each.hasRoom)
            mainPlayer.tribe.reset();
        mainPlayer.coachTest = each.isInSchoolTest;
        mainPlayer.level = each.level;
        // Tab 3 is asked for each time; where just the inbox exists, the selection has to fall
        // back to 1.
        game.open(messagesScene, MessagesParams{.selectedTab = 3});
        game.advance(300);
        EXPECT_EQ(tabs(), each.tabs);
        EXPECT_EQ(Screen::current()->bar->selectedTab(), each.selected);
    }
}

TEST_F(Messages, WhoeverIsThrownOutReadsOnInTheNewcomersRoom)
{
    // Gives him a room to fall back on, so losing the tribe keeps all three tabs and leaves the
    // inbox selected.
    mainPlayer.firstChatId = -3;
    game.open(messagesScene, MessagesParams{.selectedTab = MessagesParams::inboxTab});
    game.advance(300);
    mainPlayer.changeTribe({}, TribePosition::None);
    game.advance(300);
    EXPECT_EQ(tabs().size(), 3);
    EXPECT_EQ(Screen::current()->bar->selectedTab(), 2);
    mainPlayer.firstChatId.reset();
    // The field has been emptied directly, so the open scene is told by hand.
    mainPlayer.tribeChanged.emit();
    game.advance(300);
    EXPECT_EQ(tabs(), std::vector<std::string>{"Inbox"});
}

TEST_F(Messages, LeadsBackToWhereThePlayerCameFrom)
{
    const auto openFrom = [&](const std::string& path, SceneParams params) {
        game.open(path, std::move(params));
        game.open(messagesScene, MessagesParams{});
        game.advance(300);
    };
    openFrom(ChooseDeckParams::scenePath, ChooseDeckParams{.mode = OperationType::quest});
    // Reading the help changes nothing.
    game.tap("tab2");
    game.advance(300);
    game.tap("help");
    EXPECT_EQ(game.text("helpTitle"), "Inbox");
    // The first press closes the help and keeps the tab; the second one leaves the scene.
    game.pressBack();
    game.advance(300);
    EXPECT_EQ(Screen::current()->bar->selectedTab(), 2);
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), ChooseDeckParams::scenePath);
    EXPECT_FALSE(game.shows("Plum")) << "still the deck for a quest";

    // Loading and battles can't be entered again by going back, so home takes their place.
    for (const std::string path :
         {LoadingParams::scenePath, BattleAnimationParams::scenePath, LiveBattleParams::scenePath}) {
        openFrom(path, scenes.row(path)->sampleParams());
        game.pressBack();
        EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath) << path;
    }
}
