/*
 * Uses the form of the gallery to test how forms keep their contents, take the keyboard and lay
 * out their rows. A search that fails puts a complaint in the form's place, and the form returns
 * when that is gone, unless the player has moved on or opened it anew. Since the complaint and the
 * form take turns as the overlay, most tests ask the scenes which of them is up.
 */
#include "ui/Form.h"
#include "core/Dialogs.h"
#include "features/collection/CollectionEndpoints.h"
#include "features/gallery/GalleryScenes.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

namespace {

class Forms : public testing::Test {
protected:
    Forms() { settle(); }

    void settle() { game.advance(500); }
    void press(const char* name)
    {
        game.tap(name);
        settle();
    }
    TextField& field(const char* name) { return game.get<TextField>(name); }

    TestGame game{GalleryFormParams::scenePath};
};

} // namespace

TEST_F(Forms, ComesBackAsItWasHoweverTheComplaintEnds)
{
    // A choice, a filled list and a typed name: three things that have to survive each complaint.
    press("radio1");
    press("Search");
    const int rows = game.get<ListBox>("list").table->rowCount();
    ASSERT_GT(rows, 0);
    press("name");
    game.type("Lem");

    // A second dialog takes the complaint's place, so the form has to come back after a dialog
    // that isn't its own.
    const auto interrupted = [&] {
        showSimpleDialog("Notice", "Error occurred");
        settle();
        press("OK");
    };
    for (const Action& dismiss : std::vector<Action>{[&] { press("OK"); }, [&] { game.pressBack(); }, interrupted}) {
        // Set up anew in each round, for the one search that follows.
        game.answer(API_CardCollection, standin::Refusal{102});
        press("Search");
        ASSERT_EQ(scenes.overlayPath(), AlertParams::scenePath);
        EXPECT_FALSE(game.shows("form"));
        dismiss();
        settle();
        ASSERT_EQ(scenes.overlayPath(), GalleryFormParams::scenePath);
        EXPECT_EQ(field("name").text(), "Lem");
        EXPECT_EQ(game.get<RadioButtons>("radio").selected(), 1);
        EXPECT_EQ(game.get<ListBox>("list").table->rowCount(), rows);
    }

    // Back closes the form alone and does not leave the game.
    game.pressBack();
    settle();
    EXPECT_FALSE(scenes.overlay());
    EXPECT_FALSE(platform.wantsExit);
}

TEST_F(Forms, DoesNotComeBackOnAnotherScreen)
{
    // The reference becomes empty when the form is destroyed, which shows that nothing keeps it
    // for a return.
    const Ref<DisplayObject> form = game.get("form");
    field("count").setText("");
    press("Search");
    scenes.gotoScene(GalleryParams{});
    EXPECT_FALSE(form);
    showSimpleDialog("Notice", "Error occurred");
    scenes.hideOverlay();
    EXPECT_FALSE(scenes.overlay());
}

TEST_F(Forms, OneThatIsOpenedAnewDuringItsComplaintLeavesNoTwinBehind)
{
    field("count").setText("");
    press("Search");
    // The new form replaces the complaint. Hiding it must not bring back the old one.
    scenes.showOverlay(GalleryFormParams{});
    scenes.hideOverlay();
    EXPECT_FALSE(scenes.overlay());
}

TEST_F(Forms, TabGoesRoundTheFieldsAndReturnSendsOnce)
{
    press("name");
    game.press({"tab"});
    EXPECT_TRUE(field("count").hasFocus());
    game.press({"tab"});
    EXPECT_TRUE(field("name").hasFocus());
    game.type("nothing");
    game.press({.name = "tab", .shift = true});
    EXPECT_TRUE(field("count").hasFocus());

    // While the reply is held back, a second return, typing and the back button must all do
    // nothing. Hence one request, the count still at 9 and the form still open to show the empty
    // list.
    game.hold();
    game.press({"return"});
    field("count").focus();
    game.press({"return"});
    game.type("1");
    game.pressBack();
    EXPECT_FALSE(game.shows("list.empty"));
    game.release();
    settle();
    EXPECT_EQ(game.requests(API_CardCollection).size(), 1U);
    EXPECT_EQ(field("count").text(), "9");
    EXPECT_TRUE(game.shows("list.empty"));
}

TEST(Form, RowsAreMirroredInPersianAndStayOnTheScreen)
{
    // The side turns the signs round, so the same two checks serve both directions: fields to the
    // right of the centre in English, to the left in Persian.
    for (const auto& [language, side] : {std::pair{"en", 1}, {"fa", -1}}) {
        TestGame game({.scene = GalleryFormParams::scenePath, .language = language});
        game.advance(500);
        const auto offset = [&](const char* name) {
            return game.get(name).contentBounds().centre().x - stage.centre().x;
        };
        EXPECT_GT(side * offset("name"), 0);
        EXPECT_LT(side * offset("radio0"), 0);

        auto& form = game.get<Form>("form");
        const double height = form.height();
        // A hidden row must give up its room at the next layout.
        game.get("list").isVisible = false;
        form.layOut();
        EXPECT_LT(form.height(), height - 90);
        // A list 400 high is more than the form had room for, and it must still end within the
        // screen.
        form.addList({.size = {0, 400}});
        form.layOut();
        EXPECT_GE(form.contentBounds().top(), 0);
        EXPECT_LE(form.contentBounds().bottom(), stage.height());
    }
}
