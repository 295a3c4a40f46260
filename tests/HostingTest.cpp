/*
 * Runs a TestGame to check the tutorial's hosts and the chat button. One test records the names
 * that hostShown reports while scenes are opened; another offers handlers to views and performs
 * steps on their common host; the last changes the unread count in MessagePipe and follows the
 * button to the messages.
 */
#include "core/CommonScenes.h"
#include "data/TutorialData.h"
#include "features/chat/MessagePipe.h"
#include "features/gallery/GalleryScenes.h"
#include "features/tutorial/TutorialHosts.h"
#include "model/Player.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

TEST(TutorialHosts, AHostIsAnnouncedAtEveryVisit)
{
    TestGame game({.player = TestGame::Who::Rich});
    std::vector<std::string> heard;
    tutorialHosts.hostShown.connect(stage.life, [&](const std::string& name, DisplayObject& host) {
        heard.push_back(name);
        EXPECT_TRUE(host.isShowing());
    });
    for (const char* path : {"Scenes.Home", "Scenes.Military", "Scenes.Cards", "Scenes.Home"})
        game.open(path);
    // Four visits give three names: Scenes.Military reports no host, and the second visit to
    // Scenes.Home is reported like the first.
    EXPECT_EQ(heard, (std::vector<std::string>{"Scenes.Home", "Scenes.Cards", "Scenes.Home"}));
}

TEST(TutorialHosts, AStepReachesOnlyTheViewsOfItsHostAndIsDoneOnce)
{
    TestGame game;
    auto& host = stage.sceneLayer.add<Group>();
    auto& view = host.add<Group>();
    auto& stranger = stage.sceneLayer.add<Group>();
    Action finish;
    int completions = 0;
    const auto perform = [&](const char* key) {
        return tutorialHosts.perform(host, {.key = key}, [&] { ++completions; });
    };
    // The stranger is a sibling of the host and not inside it, so its handler for the same key
    // must stay silent.
    tutorialHosts.offer(stranger, "point", [] { ADD_FAILURE(); });
    // Keeping done instead of calling it leaves the step open, so the count stays at 0 until
    // finish() runs. The second finish() must not count again.
    tutorialHosts.offer(view, "point", [&](const TutorialStep&, Action done) { finish = done; });
    tutorialHosts.offer(host, "hide", [&] { view.removeSelf(); });

    ASSERT_TRUE(perform("point"));
    EXPECT_EQ(completions, 0);
    finish();
    finish();
    EXPECT_EQ(completions, 1);

    ASSERT_TRUE(perform("hide"));
    // The view removed itself during "hide", so nobody is left to take "point". The count of 2
    // comes from "hide", whose handler takes no done and is complete when it returns.
    EXPECT_FALSE(perform("point"));
    EXPECT_EQ(completions, 2);
}

TEST(ChatButton, CountsAndLeadsToTheChatForAsLongAsThereIsARoom)
{
    TestGame game(GalleryListParams::scenePath);
    MessagePipe.unreadMessage = 3;
    MessagePipe.unreadChanged.emit();
    EXPECT_EQ(game.text("chatButton"), "3");
    game.tap("chatButton");
    game.advance(300);
    EXPECT_EQ(scenes.currentPath(), MessagesParams::scenePath);

    mainPlayer.tribe.reset();
    game.open(GalleryListParams::scenePath);
    EXPECT_FALSE(game.shows("chatButton"));
}
