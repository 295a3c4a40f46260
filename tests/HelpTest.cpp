/*
 * Checks the help scene: whether each topic's text fits whole in both languages, which requests
 * change the topic on show, and whether going back restores the asking screen as it was. The tests
 * drive a TestGame with taps and touches, then compare its texts with gameData and the current
 * path in scenes. Those about the way back share expectHelpAndReturn, which notes the asker's path
 * and state, opens help or the chat, presses back and compares.
 */
#include "app/Scenes.h"
#include "core/Constants.h"
#include "data/GameData.h"
#include "features/cards/CardPicker.h"
#include "features/navigation/AccountScenes.h"
#include "features/navigation/HomeScenes.h"
#include "scene/TableView.h"
#include "tests/AccountSteps.h"
#include "ui/Screen.h"

namespace {

constexpr auto help = HelpParams::scenePath;

std::string nameOf(int topicId)
{
    return gameData.fullHelpChunks().at(topicId).name;
}

// Reads the help of the screen as it stands, or the chat, and goes back.
void expectHelpAndReturn(TestGame& game, const char* button = "help")
{
    const std::string asker = scenes.currentPath();
    // Called before and after the visit, so it looks up the current screen anew each time. A
    // screen without a bar has only its previous scene to compare; the others add the selected
    // tab.
    const auto state = [] {
        const Screen& screen = *Screen::current();
        if (!screen.bar)
            return screen.navBar->previousScene;
        // The social screen begins every visit on its first tab.
        return concat(screen.bar->previousScene,
                      screen.path() == SocialParams::scenePath ? 0 : screen.bar->selectedTab());
    };
    const std::string before = state();
    // Drops a help scene left by an earlier call. Help can keep its old page, so the title checked
    // below might otherwise belong to a previous asker.
    scenes.removeScene(help);
    game.tap(button);
    ASSERT_NE(scenes.currentPath(), asker) << button;
    // The general title would mean that the asker has no topic of its own. After the chat button
    // the first half is true and no title is read.
    EXPECT_TRUE(scenes.currentPath() != help || game.text("helpTitle") != Language["Game Help"]) << asker;
    game.pressBack();
    // A failed ASSERT ends only this helper; the calling test goes on.
    ASSERT_EQ(scenes.currentPath(), asker);
    EXPECT_EQ(state(), before) << asker;
}

} // namespace

TEST(Help, ShowsEveryTopicWholeInBothLanguages)
{
    for (const char* language : {"en", "fa"}) {
        TestGame game({.scene = help, .language = language, .device = {.screen = {960, 640}}});
        mainPlayer.coachTest = true;
        for (const auto& [id, topic] : gameData.fullHelpChunks()) {
            game.open(help, HelpParams{id});
            const auto& text = game.get<Text>("helpText");
            EXPECT_EQ(text.text(), topic.description);
            EXPECT_EQ(text.text().find("$$"), std::string::npos) << id;
            EXPECT_TRUE(text.fontSize() >= 10 && !text.layout().isCut()) << id;
        }
    }
}

TEST(Help, KeepsItsPageUntilATopicOfItsListIsAskedForOrPressed)
{
    TestGame game("Scenes.Home");
    push(game, "openButton");
    push(game, "help");
    EXPECT_TRUE(game.text("helpText").ends_with("support@grovanta.test"));
    EXPECT_EQ(game.text("help_tableview.row0"), "Achievements");

    // The topic changes as soon as the finger comes down, so the title is checked before the touch
    // ends.
    game.send(Touch{TouchPhase::Began, game.get("help_tableview.row2").contentBounds().centre()});
    EXPECT_EQ(game.text("helpTitle"), nameOf(HelpTopicId::Bank));
    game.send(Touch{TouchPhase::Ended, {}});
    // A request for a topic outside the list leaves the page alone: Bank stays for all three.
    for (const int unlisted : {0, 11, HelpTopicId::School}) {
        game.open(help, HelpParams{unlisted});
        EXPECT_EQ(game.text("helpTitle"), nameOf(HelpTopicId::Bank));
    }
}

TEST(Help, TheGoldenHoursAreThoseOfThisMomentAndLeaveTheWayBackAlone)
{
    TestGame game("Scenes.Cards");
    game.tap("help");
    Constants.bonus_Time_Begining = "3:00";
    const std::string before = gameData.fullHelpChunks().at(HelpTopicId::GoldenHour).description;
    // Help is already open here. Were it to record itself as the previous scene, the back button
    // would lead to help again and not to the cards.
    openHelp({HelpTopicId::GoldenHour});
    EXPECT_NE(game.text("helpText"), before);
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), "Scenes.Cards");
}

TEST(Help, EveryScreenAndTabHasItsTopicAndIsFoundAsItWas)
{
    TestGame game("Scenes.Home");
    for (const SceneRow& row : sceneTable()) {
        if (row.kind != SceneRow::Kind::Screen || row.path == LoadingParams::scenePath)
            continue;
        game.open("Scenes.Home");
        game.open(row.path, row.sampleParams());
        game.advance(overlayPause);
        const Screen* screen = Screen::current();
        // The first round also runs for a screen without a bar; later rounds need a button for
        // their tab. A row that yields no screen is passed over.
        for (int tab = 1; screen && (tab == 1 || (screen->bar && screen->bar->button(tab))); ++tab) {
            if (screen->bar)
                screen->bar->selectButtonWithId(tab);
            game.advance(overlayPause);
            for (const char* button : {"help", "chatButton"})
                if (game.canReach(button))
                    expectHelpAndReturn(game, button);
        }
    }
}

TEST(Help, TheChoiceOfWorkersAndItsWayBackOutlastIt)
{
    TestGame game(LaborParams::scenePath, LaborParams{.previousScene = "Scenes.Cards"});
    expectHelpAndReturn(game);

    game.open("Scenes.AssignCardScene", scenes.row("Scenes.AssignCardScene")->sampleParams());
    const auto& picker = game.get<CardPicker>("cardPicker");
    const std::vector<int> workers = picker.chosen();
    game.tapAt(picker.slots->contentBounds().centre() - Point{20, 20});
    const std::vector<int> fewer = picker.chosen();
    // Makes sure that the tap removed a worker. With the choice unchanged, the last comparison
    // would hold even if the visit to help had reset it.
    ASSERT_LT(fewer.size(), workers.size());
    expectHelpAndReturn(game);
    EXPECT_EQ(picker.chosen(), fewer);
}
