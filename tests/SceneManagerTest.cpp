/*
 * Checks the order in which scenes are created, shown, hidden and destroyed, and how dialogs, the
 * activity indicator, the back key and unhandled errors work with it. Test scenes write each step
 * into one shared text, and a test compares that text with the exact sequence it expects. Reading
 * the text empties it, so a comparison covers only what happened since the last one. Fades and
 * closing dialogs move on only when the game's clock is advanced.
 */
#include "core/BackKey.h"
#include "core/CommonScenes.h"
#include "core/Dialogs.h"
#include "tests/TestGame.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/ZNButtonView.h"

#include <gtest/gtest.h>

namespace {

// Carries the path "B", so handing it to another scene is an error, which one test relies on.
struct DiaryParams {
    static constexpr char scenePath[] = "B";

    Action onShow{};
};

// Writes down what happens to it: "A+" created, "A(" and "A[" shown, "A)" and "A]" hidden, "A-" destroyed.
class Diary final : public Scene {
public:
    // One text for all scenes, so that the order between two of them can be seen as well.
    static std::string& lines()
    {
        static std::string text;
        return text;
    }

private:
    void create(const SceneParams&) override { write('+'); }
    void show(Phase phase, const SceneParams& params) override
    {
        write(phase == Phase::Will ? '(' : '[');
        // Runs after "(" is written and before "[", so an action that changes the scene does so in
        // the middle of a transition.
        if (phase == Phase::Will)
            callIfSet(params.as<DiaryParams>().onShow);
    }
    void hide(Phase phase) override { write(phase == Phase::Will ? ')' : ']'); }
    void destroy() override { write('-'); }
    void write(char sign) const { lines() += concat(path(), sign, " "); }
};

class Navigating : public testing::Test {
protected:
    Navigating()
    {
        // All four are registered as screens, though the tests show O and P as overlays.
        for (const char* path : {"A", "B", "O", "P"})
            scenes.addRow(
                {path, SceneRow::Kind::Screen, []() -> std::unique_ptr<Scene> { return std::make_unique<Diary>(); }});
        // Every test begins on A, with the lines of its creation already thrown away.
        scenes.gotoScene("A");
        diary();
    }

    static std::string diary() { return std::exchange(Diary::lines(), {}); }

    TestGame game;
};

} // namespace

TEST_F(Navigating, AScreenIsCreatedOnceAndKeptUntilRemoved)
{
    int ticks = 0;
    // Bound to this one showing of A: the timer ends when A is hidden and does not start again
    // when A comes back.
    stage.every(scenes.current()->shown, 100, [&] { ++ticks; });
    scenes.gotoScene("B");
    scenes.gotoScene("A");
    EXPECT_EQ(diary(), "A) A] B+ B( B[ B) B] A( A[ ");
    // Going to the scene already shown hides and shows it again, without creating it anew.
    scenes.gotoScene("A");
    scenes.removeHidden();
    EXPECT_EQ(diary(), "A) A] A( A[ B- ");
    // The path is still remembered although the scene itself has been destroyed.
    EXPECT_EQ(scenes.previousPath(), "B");
    game.advance(500);
    EXPECT_EQ(ticks, 0);
}

TEST_F(Navigating, AnOverlayIsDestroyedWhenHiddenReplacedOrLeft)
{
    scenes.showOverlay("O");
    scenes.showOverlay("P");
    scenes.hideOverlay();
    // With no overlay left this must do nothing, and the diary has no line for it.
    scenes.hideOverlay();
    EXPECT_EQ(diary(), "O+ O( O[ O) O] O- P+ P( P[ P) P] P- ");
    scenes.showOverlay("O");
    scenes.gotoScene("B");
    // The overlay is destroyed before the screen beneath it begins to hide.
    EXPECT_EQ(diary(), "O+ O( O[ O) O] O- A) A] B+ B( B[ ");
}

TEST_F(Navigating, AWrongStructIsAnError)
{
    scenes.gotoScene("A", DiaryParams{});
    // Through the scene manager the mistake is reported as an error of the game, while reading the
    // parameters directly throws.
    game.advance(20);
    EXPECT_EQ(game.takeErrors(), std::vector<std::string>{"another screen's parameters for A"});

    const SceneParams params = DiaryParams{};
    EXPECT_THROW(params.as<HelpParams>(), std::logic_error);
}

TEST_F(Navigating, AChangeAskedForInsideAnotherWaitsItsTurnAndCutsAFadeShort)
{
    // Both requests come while B is being shown. B first gets its "[" without waiting for the
    // fade, then A is shown, and only then is B destroyed.
    scenes.gotoScene("B", DiaryParams{[] { scenes.gotoScene("A"), scenes.removeScene("B"); }}, {.fadeTime = 300});
    EXPECT_EQ(diary(), "A) A] B+ B( B[ B) B] A( A[ B- ");
    EXPECT_TRUE(scenes.current()->isShowing());
}

TEST_F(Navigating, TheOldScreenStaysInSightButOutOfReachDuringAFade)
{
    int presses = 0;
    scenes.current()->add<ZNButtonView>({100, 100}, {.label = "old", .onRelease = [&] { ++presses; }});
    scenes.gotoScene("B", {}, {.fadeTime = 300});
    // The old screen is still drawn, but a press on it must be lost.
    game.tap("old");
    EXPECT_EQ(diary(), "A) A] B+ B( ");
    game.advance(300);
    EXPECT_EQ(diary(), "B[ ");
    EXPECT_EQ(presses, 0);
    EXPECT_FALSE(game.shows("old"));
}

TEST_F(Navigating, AnAlertActsOnceAndTheOneItOpensStays)
{
    int answers = 0;
    showSimpleDialog({.title = "Error", .text = "first", .action = [&] { ++answers; }});
    game.advance(300);
    game.tap("Done Button");
    // The alert is still closing at this point, and the second press must not run the action
    // again.
    game.tap("Done Button");
    EXPECT_EQ(answers, 1);
    showSimpleDialog("Error", "second");
    // Long enough for the first alert to finish closing, which must not take the second one with
    // it.
    game.advance(1000);
    EXPECT_EQ(game.text("alertText"), "second");

    game.tap("Done Button");
    game.advance(280);
    // Closing takes a moment: the overlay is still there after 280 ms and gone after 340.
    EXPECT_TRUE(scenes.overlay());
    game.advance(60);
    EXPECT_FALSE(scenes.overlay());
}

TEST_F(Navigating, AnAlertWithoutATextSaysThatSomethingFailed)
{
    // A title without a translation is shown as it stands, and an empty text is replaced.
    showSimpleDialog("Frost tonight", "");
    game.advance(300);
    EXPECT_TRUE(game.shows("Frost tonight"));
    EXPECT_TRUE(game.shows("Failed"));
}

TEST_F(Navigating, TheActivityIndicatorCoversEveryLaterSceneUntilTheLastHoldGoes)
{
    auto first = activityIndicator.hold();
    auto second = activityIndicator.hold("Saving");
    showSimpleDialog("Error", "text");
    first.reset();
    game.advance(500);
    // One hold is left, so the press must not get through to the alert beneath.
    game.tap("Done Button");
    game.advance(500);
    EXPECT_TRUE(scenes.overlay());
    EXPECT_TRUE(game.shows("Saving"));

    activityIndicator.hideAll();
    auto third = activityIndicator.hold();
    // hideAll has already ended this hold, so releasing it late must not take away the newer third
    // one.
    second.reset();
    EXPECT_TRUE(game.shows("activityIndicator"));
    third.reset();
    EXPECT_FALSE(game.shows("activityIndicator"));
}

TEST_F(Navigating, TheBackKeyDoesWhatTheScreenHasSet)
{
    BackKey::_backAction = "B";
    game.pressBack();
    // The action was used up by the first press. Going to B once more would have added the lines
    // of hiding and showing it again.
    game.pressBack();
    EXPECT_EQ(diary(), "A) A] B+ B( B[ ");

    BackKey::_backAction = "exit";
    scenes.showOverlay("O");
    // An open overlay takes the key first, and only the next press exits.
    game.pressBack();
    EXPECT_FALSE(scenes.overlay() || platform.wantsExit);
    game.pressBack();
    EXPECT_TRUE(platform.wantsExit);
}

TEST(UnhandledErrors, LeadHomeAndAreToldThere)
{
    TestGame game("Scenes.Sample");
    // The first error leads from the sample scene to home, with no overlay yet; the second happens
    // at home and brings up the alert.
    for (const char* overlay : {"", "Scenes.AlertOverlay"}) {
        const auto busy = activityIndicator.hold();
        stage.after(stage.life, 1, [] { throw std::runtime_error("broken"); });
        game.advance(50);
        EXPECT_EQ(scenes.currentPath(), "Scenes.Home");
        EXPECT_EQ(scenes.overlayPath(), overlay);
        // The hold is still alive here, so handling the error has to end the indicator by itself,
        // or it would block the home screen.
        EXPECT_FALSE(activityIndicator.isShowing());
    }
    EXPECT_EQ(game.takeErrors().size(), 2u);
}
