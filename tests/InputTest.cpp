/*
 * Plays touches, wheel turns and keys through a TestGame and checks how views share them out: who
 * takes a touch, when a press counts, how scrolling and rows follow, and what a text field makes
 * of keys. The tests hang their views on the fixture's page, or straight on the scene layer, send
 * input, and let time pass with game.advance. What happened is read from heard and presses, which
 * the handlers write, or from the view itself. Places follow from a view's centre, so a view 200
 * wide at spot reaches from 0 to 200.
 */
#include "scene/Shape.h"
#include "scene/Switch.h"
#include "scene/TableView.h"
#include "scene/TextField.h"
#include "tests/TestGame.h"
#include "ui/ZNButtonView.h"

#include <gtest/gtest.h>

namespace {

constexpr Point spot{100, 100};

class Touching : public testing::Test {
protected:
    // Notes its name with the first letter of each phase.
    Shape& listener(const std::string& name, bool takesTouch)
    {
        auto& shape = page.add<Shape>(spot, {.size = {40, 40}});
        // The phase's number picks its letter from "bmec", so the letters must stand in the order
        // of TouchPhase. Name and takesTouch are captured by copy, because the handler runs long
        // after this call has returned.
        shape.onTouch = [=, this](const Touch& touch) {
            heard += concat(name, "bmec"[int(touch.phase)], " ");
            return takesTouch;
        };
        return shape;
    }

    // Buttons made here add to the same presses, so a test with several cases has to set it back
    // between them.
    ZNButtonView& button(Group& parent, Point position)
    {
        return parent.add<ZNButtonView>(position, {.label = "go", .onRelease = [this] { ++presses; }});
    }

    // Must stay the first member: members are built in the order of declaration, and page's
    // initializer already uses the stage.
    TestGame game;
    Group& page = stage.sceneLayer.add<Group>();
    std::string heard;
    int presses = 0;
};

} // namespace

TEST_F(Touching, ATouchFallsThroughUntilSomethingTakesIt)
{
    // The shape added last lies on top and is asked first. "2" declines, so "1" is asked and takes
    // the touch, and "0" hears nothing. The end of the touch goes down the same way, so "2" hears
    // it although it declined the beginning.
    listener("0", true);
    listener("1", true);
    listener("2", false);
    game.tapAt(spot);
    EXPECT_EQ(heard, "2b 1b 2e 1e ");
}

TEST_F(Touching, TheFocusKeepsATouchThatWandersOff)
{
    auto& holder = listener("h", true);
    game.send(Touch{TouchPhase::Began, spot});
    // The holder reaches from 80 to 120, so without the focus a touch at 300 would miss it. The
    // end of the touch also gives the focus back.
    stage.input.setFocus(holder);
    game.send(Touch{TouchPhase::Moved, {300, 300}});
    game.send(Touch{TouchPhase::Ended, {300, 300}});
    EXPECT_EQ(heard, "hb hm he ");
    EXPECT_EQ(stage.input.focus(), nullptr);
}

TEST_F(Touching, WhatCannotBeSeenTakesNoTouchesUnlessItIsMeantTo)
{
    // Pairs a change to the cover or its group with whether the cover then still keeps the tap
    // from the button below. isHitTestable makes up for an alpha of 0, but not for isVisible being
    // false.
    const std::pair<std::function<void(Group&, Shape&)>, bool> cases[] = {
        {[](Group&, Shape& cover) { cover.alpha = 0; }, false},
        {[](Group&, Shape& cover) { cover.fill = Color::clear(); }, false},
        {[](Group&, Shape& cover) { cover.alpha = 0, cover.isHitTestable = true; }, true},
        {[](Group&, Shape& cover) { cover.isVisible = false, cover.isHitTestable = true; }, false},
        {[](Group& group, Shape&) { group.ignoresTouches = true; }, false},
        {[](Group& group, Shape&) {
             // The clip ends at 90 and the tap is at 100, so it falls outside and goes through to
             // the button.
             group.clip = Rect{0, 0, 90, 90};
         },
         false},
        {[](Group& group, Shape&) {
             // Moved 50 to the right, the mask leaves the tapped spot uncovered. The last case
             // centres the same mask on the spot, and there the cover does block.
             group.setMask("Auction/GV-auction-mask.png", spot + Point{50, 0});
         },
         false},
        {[](Group& group, Shape&) { group.setMask("Auction/GV-auction-mask.png", spot); }, true},
    };
    button(page, spot);
    for (int number = 0; const auto& [change, blocks] : cases) {
        auto& group = page.add<Group>();
        auto& cover = group.add<Shape>(spot, {.size = {50, 50}});
        // The handler does nothing, as the cover is there just to take the tap. Whether it did
        // shows in presses.
        cover.onTap = [] {};
        change(group, cover);
        presses = 0;
        game.tapAt(spot);
        EXPECT_EQ(presses, blocks ? 0 : 1) << "case " << number;
        ++number;
        // A cover left behind would spoil the next case: the one of case 2 blocks, and would also
        // take the tap of case 3, which must go through.
        group.removeSelf();
    }
}

TEST_F(Touching, AButtonActsOnlyOnAReleaseNearIt)
{
    auto& view = button(page, spot);
    view.setScale(0.5);
    // At half scale a release 35 from the centre still counts and one 40 away doesn't, so the
    // limit lies between the two.
    game.drag(spot, spot + Point{35, 0});
    EXPECT_EQ(presses, 1);
    game.drag(spot, spot + Point{40, 0});
    // A touch that begins elsewhere and ends on the button is no press, and neither is a cancelled
    // one. The single sound shows that these failed tries are silent too.
    game.drag({300, 100}, spot);
    game.send(Touch{TouchPhase::Began, spot});
    game.send(Touch{TouchPhase::Cancelled, spot});
    game.advance(500);
    EXPECT_EQ(presses, 1);
    EXPECT_EQ(game.sounds().size(), 1u);
    EXPECT_EQ(view.bounds().width, 50);
}

TEST_F(Touching, AButtonDisabledWhileHeldLetsGoAndLetsThrough)
{
    listener("under", true);
    auto& view = button(page, spot);
    game.send(Touch{TouchPhase::Began, spot});
    // The button took the beginning, so the shape below hears just the end, "undere ". The button
    // must also undo its pressed look, though it gets no release of its own.
    view.setEnabled(false);
    game.send(Touch{TouchPhase::Ended, spot});
    game.advance(200);
    EXPECT_EQ(presses, 0);
    EXPECT_EQ(heard, "undere ");
    EXPECT_EQ(view.feedbackScale, 1);
    EXPECT_EQ(view.image->brightness, 0);
}

TEST_F(Touching, AButtonMayRemoveItselfWithAllItsAnimations)
{
    // Taken before the button exists. The later sum also includes transitions, so a looping badge
    // or a pulse that outlived the button would make it too large.
    const int timersBefore = stage.timerCount();
    auto& view = button(page, spot);
    view.setBadge({.text = "3", .animate = true, .loop = true});
    view.startPulsating();
    // Removes the page, and with it the button whose handler is still running.
    view.onRelease = [&] { page.removeSelf(); };
    game.advance(1200);
    game.tap("go");
    EXPECT_EQ(stage.timerCount() + stage.transitionCount(), timersBefore);
    // Lets time run on after the removal, so that anything still aimed at the button would get its
    // turn.
    game.advance(2000);
}

TEST_F(Touching, AScrollViewTakesADragFromItsButtonButNotATap)
{
    auto& view = page.add<ScrollView>(spot, {.size = {200, 100}, .axis = Axis::Horizontal});
    // The view's top left corner is at (0, 50), so (100, 50) in its content is right under spot.
    auto& inside = button(view.content, {100, 50});
    view.setScrollLength(1000);
    game.tapAt(spot);
    // The button feels this touch first, but the scroll view takes it over: presses stays at 1 and
    // the button's scale returns to 1. The content glides on by more than 20 after the release.
    game.drag(spot, spot - Point{60, 0});
    const double atRelease = view.offset();
    game.advance(3000);
    EXPECT_EQ(presses, 1);
    EXPECT_EQ(inside.feedbackScale, 1);
    EXPECT_GT(view.offset(), atRelease + 20);

    // Pulls the content past its beginning. The offset may be negative for a while, but has to
    // settle at exactly 0.
    game.drag({10, 100}, {560, 100});
    EXPECT_LT(view.offset(), 0);
    game.advance(3000);
    EXPECT_EQ(view.offset(), 0);
}

TEST_F(Touching, AFingerThatStopsAFlingTapsNothing)
{
    int taps = 0;
    auto& table = stage.sceneLayer.add<TableView>(
        stage.centre(), {.size = {200, 200}, .rowCount = 100, .onRowTap = [&](int) { ++taps; }});
    game.drag(stage.centre() + Point{0, 80}, stage.centre() - Point{0, 80});
    const double caughtAt = table.offset();
    // Comes while the table still glides. It stops the table where it is and isn't passed on as a
    // tap on a row. The same tap on the resting table then counts.
    game.tapAt(stage.centre());
    game.advance(500);
    EXPECT_EQ(table.offset(), caughtAt);
    EXPECT_EQ(taps, 0);

    game.tapAt(stage.centre());
    EXPECT_EQ(taps, 1);
}

TEST_F(Touching, ATableHoldsOnlyTheRowsInSight)
{
    auto& table = page.add<TableView>(
        spot,
        {.size = {200, 100}, .rowLength = 40, .rowCount = 500, .onRowTap = [&](int index) { heard += toText(index); }});
    const auto rows = [&table] {
        std::set<int> found;
        for (int index = 0; index < table.rowCount(); ++index)
            if (table.row(index))
                found.insert(index);
        return found;
    };
    // Row 300 begins at 300 * 40 = 12000, and 100 are in sight, so 12000 to 12100 touches rows
    // 300, 301 and 302. The tap in the middle, at 12050, hits 301. The wheel then brings 302
    // there.
    table.scrollToRow(300, 200);
    game.advance(300);
    EXPECT_EQ(rows(), (std::set{300, 301, 302}));
    game.tapAt(spot);
    game.send(Wheel{spot, 1});
    game.advance(300);
    game.tapAt(spot);
    EXPECT_EQ(heard, "301302");

    // Two rows take 80 of the 100 in sight, so there is nothing left to scroll and the old offset
    // must go back to 0.
    table.setRowCount(2);
    EXPECT_EQ(rows(), (std::set{0, 1}));
    EXPECT_EQ(table.offset(), 0);
}

TEST_F(Touching, AReversedTableBeginsAtTheRightAndIsDraggedRightwards)
{
    auto& table =
        page.add<TableView>(spot, {.size = {200, 50}, .axis = Axis::Horizontal, .isReversed = true, .rowCount = 50});
    // The table ends at 200 on the right, and the centre of row 0 is 20 left of that.
    EXPECT_EQ(table.row(0)->localToContent(), Point(180, 100));
    game.drag(spot, spot + Point{80, 0});
    EXPECT_GT(table.offset(), 50);
}

TEST_F(Touching, ATableFadesOnlyWhereItGoesOn)
{
    auto& table = page.add<TableView>(
        spot, {.size = {200, 100}, .axis = Axis::Horizontal, .isReversed = true, .rowLength = 100, .rowCount = 5});
    table.fadeAtEnds();
    // What has faded takes no touches.
    const auto fadedSides = [&table] { return std::pair(!table.lets({-98, 0}), !table.lets({98, 0})); };
    // The table reaches 100 to each side of its centre, so 98 is just inside an edge. Five rows of
    // 100 need 500, and 200 are in sight. Being reversed, it goes on to the left at first, to both
    // sides at 150, and to the right alone at its end.
    EXPECT_EQ(fadedSides(), std::pair(true, false));
    table.scrollTo(150);
    EXPECT_EQ(fadedSides(), std::pair(true, true));
    table.scrollTo(table.maxOffset());
    EXPECT_EQ(fadedSides(), std::pair(false, true));
}

TEST_F(Touching, ATableThatIsFilledAnewWhileItFadesInEndsAsBright)
{
    auto& table = page.add<TableView>(spot, {.size = {200, 100}});
    // The second filling starts before the first has become fully bright. A fade that took the
    // alpha it found as its goal would leave the content dim for good.
    for (int filling = 0; filling < 2; ++filling) {
        table.deleteAllRows();
        game.advance(50);
        table.insertRow();
        game.advance(50);
    }
    EXPECT_LT(table.content.alpha, 1);
    game.advance(200);
    EXPECT_EQ(table.content.alpha, 1);
}

TEST_F(Touching, ASwitchReportsItsNewState)
{
    page.add<Switch>(spot, {.onChange = [&](bool isOn) { heard += toText(isOn); }});
    game.tapAt(spot);
    game.tapAt(spot);
    EXPECT_EQ(heard, "truefalse");
}

TEST_F(Touching, AFieldEditsByCharactersWithSelectionAndClipboard)
{
    auto& field = page.add<TextField>(spot, {.maxLength = 6, .onSubmit = [&] { heard = "sent"; }});
    game.tapAt(spot);
    // Five characters, the last of which takes several bytes. Backspace must remove it whole.
    game.type("سلام😀");
    game.press({"backspace"});
    // In Persian, right is backwards.
    game.press({.name = "right", .shift = true});
    game.press({.name = "right", .shift = true});
    game.press({.name = "x", .control = true});
    EXPECT_EQ(field.text(), "سل");
    game.press({"home"});
    // The cut took the last two letters. Three pastes before the remaining two would make 8
    // characters, but maxLength is 6, so the third paste adds nothing.
    for (int count = 0; count < 3; ++count)
        game.press({.name = "v", .control = true});
    EXPECT_EQ(field.text(), "امامسل");
    game.press({"return"});
    EXPECT_EQ(heard, "sent");
}

TEST_F(Touching, TheCaretGoesByLettersWordsAndLines)
{
    const struct {
        const char* text;
        std::vector<Key> keys;
        const char* result;
    } cases[] = {
        {"سلام", {{"left"}, {"right"}}, "سلا|م"},
        {"۱۲۳", {{"right"}, {"left"}}, "۱۲|۳"},
        {"one two\nthree", {{"home"}}, "one two\n|three"},
        {"خط یک\nدو", {{"up"}, {"home"}, {"end"}}, "خط یک|\nدو"},
        {"one two\nthree", {{.name = "home", .control = true}}, "|one two\nthree"},
        {"one two  three", {{.name = "left", .control = true}, {.name = "left", .control = true}}, "one |two  three"},
        {"one two", {{.name = "backspace", .control = true}}, "one |"},
        {"نیم\u200c", {{"backspace"}}, "نیم|"},
        {"ok👍🏽❤️", {{"backspace"}, {"left"}}, "ok|👍🏽"},
    };
    stage.isRightToLeft = true;
    auto& field = page.add<TextField>(spot, {.size = {300, 100}, .isMultiline = true});
    field.focus();
    for (const auto& [text, keys, result] : cases) {
        field.setText(text);
        for (const Key& key : keys)
            game.press(key);
        // Typing the bar makes the caret's place visible in the text.
        game.type("|");
        EXPECT_EQ(field.text(), result);
    }
}

TEST_F(Touching, ADoubleTapSelectsAWordEvenIfTheKeyboardHasMovedTheField)
{
    // Moves the page up by 50 when editing begins, as a keyboard would. The second tap is at the
    // same place on the screen, though no longer at the same place in the field, and must still
    // make a double tap.
    auto& field = page.add<TextField>(spot, {.text = "one two three", .onBegan = [this] { page.y = -50; }});
    const Point word = spot - Point{28, 0};
    game.tapAt(word);
    game.advance(200);
    game.tapAt(word);
    game.type("2");
    EXPECT_EQ(field.text(), "one 2 three");

    page.y = 0;
    // Long enough for the next tap to count as a single one. It must not select the word, so "x"
    // is added and the text grows from 11 to 12 characters. Just the length is compared, as the
    // caret's exact place depends on the widths of the letters.
    game.advance(1000);
    game.tapAt(word);
    game.type("x");
    EXPECT_EQ(field.text().size(), std::string_view("one 2x three").size());
}

TEST_F(Touching, WhatIsPastedIntoALineBecomesOneLine)
{
    // The tab and the inner line break become one space each, though the break is two characters,
    // and the break at the end is dropped.
    platform.desktop->setClipboard("one\ttwo\r\nthree\r\n");
    auto& field = page.add<TextField>(spot, {});
    field.focus();
    game.press({.name = "v", .control = true});
    EXPECT_EQ(field.text(), "one two three");
}

TEST_F(Touching, ANumericFieldTakesDigitsOfBothScriptsAndASecureOneGivesNothingAway)
{
    auto& amount = page.add<TextField>(spot, {.isNumeric = true});
    amount.focus();
    // Persian, Latin and Arabic digits all end up as Latin ones. The sign, the letter and the
    // comma are left out.
    game.type("-۱2a,٣");
    EXPECT_EQ(amount.text(), "123");

    page.add<TextField>(spot, {.text = "secret", .isSecure = true}).focus();
    game.press({.name = "a", .control = true});
    game.press({.name = "c", .control = true});
    EXPECT_EQ(platform.desktop->clipboard(), "");
    EXPECT_FALSE(game.shows("secret"));
}

TEST_F(Touching, KeysBelongToAFocusedFieldFirst)
{
    // Notes a key when it is released, and so shows which keys got past the field. The connection
    // is tied to the life of the page.
    stage.input.key.connect(page.life, [&](const Key& key) { heard += key.isDown ? "" : key.name; });
    auto& field = page.add<TextField>(spot, {});
    field.focus();
    game.press({"n"});
    game.pressBack();
    EXPECT_EQ(heard, "");
    EXPECT_FALSE(field.hasFocus());

    field.focus();
    // A field that can't be seen must not keep the keys. After a moment the back key reaches the
    // listener again.
    page.isVisible = false;
    game.advance(20);
    game.pressBack();
    EXPECT_EQ(heard, "back");
}
