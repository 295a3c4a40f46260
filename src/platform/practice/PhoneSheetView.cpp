/*
 * Lays one sheet out into `items` to draw and `parts` that name the texts and buttons. The
 * constructor picks a layout by the sheet's kind, and most pieces are placed from the top down: a
 * helper returns the height it took, and `below` takes that off the room for the next. An item
 * keeps the `clip_` that holds when it is added, so the order of clip changes and additions
 * matters. Rows are measured from the side where reading begins, and `pieceOf` mirrors them for
 * Persian.
 */
#include "platform/practice/PhoneSheetView.h"

namespace {

// Cool and flat, so that nobody takes it for the game.
constexpr Color paper = Color::hex(0xf8f9fb);
constexpr Color barColor = Color::hex(0xe3e7ee);
constexpr Color ink = Color::hex(0x1c2330);
constexpr Color paleInk = Color::hex(0x5c6678);
constexpr Color accent = Color::hex(0x2f63c8);

constexpr double margin = 16;
constexpr double gap = 8;
constexpr double rowHeight = 28;
constexpr double barHeight = rowHeight + 2 * gap;
constexpr double titleSize = 16;
constexpr double textSize = 11.5;
constexpr double noteSize = 9;

// The bottom edge stays where it is: a room at y 0 with height 100, cut by 30, begins at 30 and is
// 70 high.
Rect below(const Rect& room, double height)
{
    return {room.x, room.y + height, room.width, room.height - height};
}

Rect topRow(const Rect& room)
{
    return {room.x, room.y, room.width, rowHeight};
}

} // namespace

// The sheet is kept by reference and must outlive the view. `clip_` grows out of `screen_`, so
// `screen_` has to stay declared before it.
PhoneSheetView::PhoneSheetView(const PhoneSheet& sheet, Size screen, bool isPersian, std::optional<Point> finger)
    : sheet_(sheet), screen_(0, 0, screen.width, screen.height), isPersian_(isPersian), finger_(finger)
{
    switch (sheet.kind) {
    case PhoneSheet::Kind::popup: addPopup(); break;
    case PhoneSheet::Kind::browser: addBrowser(); break;
    case PhoneSheet::Kind::advert: addAdvert(); break;
    case PhoneSheet::Kind::dialog: addDialog(); break;
    }
}

void PhoneSheetView::addDialog()
{
    constexpr double width = 290;
    // Once only to learn its height.
    const double height = addBody({0, 0, width, screen_.height - 3 * margin});
    // The trial run has added real items and parts at the origin. Without this they would all be
    // there twice.
    items.clear();
    parts.clear();

    const Rect room = Rect::around(screen_.centre(), {width, height});
    add(clip_, ShapeDraw{.fill = Color::hex(0x10141c).withAlpha(0.65)});
    add(room.grown(margin), ShapeDraw{.radius = 16, .fill = paper});
    addBody(room);
}

void PhoneSheetView::addBrowser()
{
    constexpr double columnWidth = 360;
    add(clip_, ShapeDraw{.fill = paper});
    const Rect address = addBar();
    add(address, ShapeDraw{.radius = rowHeight / 2, .fill = Color::white()});
    addLine(sheet_.address, address, textSize, paleInk);
    parts.push_back({"phoneAddress", sheet_.address, address});

    const Rect page = below(screen_, barHeight);
    addBody(Rect::around(page.centre(), {columnWidth, page.height - 4 * margin}));
}

void PhoneSheetView::addAdvert()
{
    // The picture covers the screen, and comes slowly nearer.
    const double progress = sheet_.progress();
    const Size size = sheet_.picture->size;
    // The larger ratio covers the clip both ways, and the rest is cut off. A picture of 1000 x 500
    // in a clip of 500 x 500 starts at scale 1 and ends at 1.08.
    const double scale = std::max(clip_.width / size.width, clip_.height / size.height) * (1 + 0.08 * progress);
    add(Rect::around(screen_.centre(), size * scale), PictureDraw{.picture = sheet_.picture});

    const Rect room = addBar();
    addText("phoneText", spoken(sheet_.text), below(room, addNote(room)), noteSize + 1, ink);
    // Grows from the side where reading begins: at a progress of 0.25 it covers a quarter of the
    // width, in Persian the right one.
    add(pieceOf({0, barHeight, screen_.width, 4}, 0, screen_.width * progress), ShapeDraw{.fill = accent});

    const Rect slogan = Rect::around({screen_.centre().x, screen_.bottom() - margin - gap / 2}, {340, rowHeight});
    add(slogan, ShapeDraw{.radius = slogan.height / 2, .fill = paper});
    addLine(spoken(sheet_.title), slogan, titleSize, ink);
    parts.push_back({"phoneTitle", spoken(sheet_.title), slogan});
}

Rect PhoneSheetView::addBar()
{
    constexpr double closeWidth = 70;
    const Rect bar{0, 0, screen_.width, barHeight};
    const Rect row = bar.grown(-gap);
    add(bar, ShapeDraw{.fill = barColor});
    // The button takes the far end of the row. In a row 400 wide it starts at 330, and the piece
    // given back is 322 wide, which leaves the gap between them.
    addButton(sheet_.leave, pieceOf(row, row.width - closeWidth, closeWidth), Weight::main);
    return pieceOf(row, 0, row.width - closeWidth - gap);
}

void PhoneSheetView::addPopup()
{
    add(sheet_.frame, ShapeDraw{.fill = paper});
    // Set after the background and before the body, so that long contents are cut at the frame.
    // Nothing is added later, so it isn't set back.
    clip_ = sheet_.frame;
    addBody(sheet_.frame.grown(-margin));
}

double PhoneSheetView::addNote(const Rect& room)
{
    const Bilingual note{"Practice phone · it stands in for a real one",
                         "گوشی تمرینی · به‌جای گوشی واقعی"};
    constexpr double height = noteSize * TextLayout::lineSpacing;
    constexpr double signWidth = 7;
    const Rect row{room.x, room.y, room.width, height};
    add(pieceOf(row, 0, signWidth), ShapeDraw{.radius = 2, .fill = Color::clear(), .stroke = accent, .strokeWidth = 1});
    return addText("phoneNote", spoken(note), pieceOf(row, 2 * signWidth, row.width - 2 * signWidth), noteSize, accent);
}

double PhoneSheetView::addBody(const Rect& room)
{
    Rect rest = below(room, addNote(room) + gap);
    rest = below(rest, addText("phoneTitle", spoken(sheet_.title), topRow(rest), titleSize, ink) + gap / 2);

    // Holds back 44 for the buttons, and 44 more for a field. In a dialog's second run the room is
    // as high as the first run came out, so the text gets exactly the height it had then.
    const double rowsBelow = (sheet_.field ? 2 : 1) * (margin + rowHeight);
    const Rect textRoom{rest.x, rest.y, rest.width, rest.height - rowsBelow};
    rest = below(rest, addText("phoneText", spoken(sheet_.text), textRoom, textSize, paleInk) + margin);
    if (sheet_.field) {
        addField(topRow(rest));
        rest = below(rest, rowHeight + margin);
    }
    addButtons(topRow(rest));
    // `rest` begins at the row of buttons by now. That row counts even if it is empty.
    return rest.y + rowHeight - room.y;
}

double PhoneSheetView::addText(std::string id, const std::string& text, const Rect& room, double size, Color color)
{
    // A room that was measured for its text must not lose a line by rounding.
    const int lines = std::max(1, int(room.height / (size * TextLayout::lineSpacing) + 0.01));
    const auto layout = TextLayout::make(text, {.size = size,
                                                .width = room.width,
                                                .maxLines = lines,
                                                .align = isPersian_ ? Align::Right : Align::Left,
                                                .isRightToLeft = isPersian_});
    // As high as the text came out, not as its room, so what follows moves up under a short text.
    const Rect box{room.x, room.y, room.width, layout->size().height};
    add(box, TextDraw{layout, {color}});
    parts.push_back({std::move(id), text, box});
    return box.height;
}

// What is typed here runs from left to right in both languages, and keeps its end in sight.
void PhoneSheetView::addField(const Rect& box)
{
    const std::string& typed = sheet_.field->text;
    add(box, ShapeDraw{.radius = 6, .fill = Color::white(), .stroke = accent, .strokeWidth = 1.5});
    parts.push_back({"phoneField", typed, box});

    const auto layout = TextLayout::make(typed.empty() ? sheet_.field->hint : typed, {.size = textSize + 1});
    const Size size = layout->size();
    // In a box from 0 to 290, a text 100 wide starts at 8. One 300 wide starts at -18, so that its
    // end stops at 282 and its beginning is cut off.
    const double left = std::min(box.left() + gap, box.right() - gap - size.width);
    const double top = box.centre().y - size.height / 2;
    // Keeps a long text inside the outline. The buttons come after the field, so the outer clip
    // must be put back.
    const Rect outerClip = std::exchange(clip_, box.grown(-2));
    add({left, top, size.width, size.height}, TextDraw{layout, {typed.empty() ? paleInk.faded(0.5) : ink}});
    add({typed.empty() ? left - 1 : left + size.width, top, 1, size.height}, ShapeDraw{.fill = accent});
    clip_ = outerClip;
}

void PhoneSheetView::addButtons(const Rect& row)
{
    constexpr double widest = 160;
    std::vector<PhoneSheet::Button> buttons = sheet_.buttons;
    if (sheet_.field)
        buttons.insert(buttons.begin(), sheet_.submit());
    const bool isDialog = sheet_.kind == PhoneSheet::Kind::dialog;
    if (isDialog)
        buttons.push_back(sheet_.leave);

    const int count = int(buttons.size());
    for (int index = 0; index < count; ++index) {
        // Three buttons in a row of 290 get 91.3 each, which fills it with the two gaps of 8. A
        // single one stops at 160. With no buttons the loop never gets to this division.
        const double width = std::min(widest, (row.width + gap) / count - gap);
        const bool isMain = isDialog && index == 0;
        // Only the field's button can wait. Any other button without an action still works, as
        // pressing it closes the sheet.
        const bool waits = index == 0 && sheet_.field && !buttons[index].onPress;
        addButton(buttons[index], pieceOf(row, index * (width + gap), width),
                  waits    ? Weight::waiting
                  : isMain ? Weight::main
                           : Weight::plain);
    }
}

void PhoneSheetView::addButton(const PhoneSheet::Button& button, const Rect& box, Weight weight)
{
    const bool works = weight != Weight::waiting;
    const Color fill = weight == Weight::main ? accent : paper.mixed(accent, works ? 0.14 : 0.3);
    const bool isPressed = works && finger_ && box.contains(*finger_);
    add(box, ShapeDraw{.radius = box.height / 2, .fill = fill.mixed(ink, isPressed ? 0.2 : 0)});
    addLine(spoken(button.label), box, textSize, weight == Weight::plain ? accent : Color::white());

    // Wrapped, so that a working button has something to call even if the sheet gave it no action.
    // An empty `onPress` in a part then means that it can't be pressed.
    const Action press = [onPress = button.onPress] { callIfSet(onPress); };
    parts.push_back({button.label.en, spoken(button.label), box, works ? press : nullptr});
}

// In the middle of the box.
void PhoneSheetView::addLine(const std::string& text, const Rect& box, double size, Color color)
{
    const auto layout = TextLayout::make(text, {.size = size, .width = box.width - gap, .maxLines = 1});
    add(Rect::around(box.centre(), layout->size()), TextDraw{layout, {color}});
}

void PhoneSheetView::add(const Rect& box, DrawItem::Content content)
{
    // An empty text leaves nothing to draw, but `addText` lists its part all the same.
    const auto* text = std::get_if<TextDraw>(&content);
    if (!text || !text->layout->size().isEmpty())
        items.push_back({Matrix{}, box, clip_, 1, std::move(content)});
}

Rect PhoneSheetView::pieceOf(const Rect& row, double start, double width) const
{
    // In a row from 0 to 290, a piece 90 wide at start 0 has its left edge at 0 in English and at
    // 200 in Persian.
    return {isPersian_ ? row.right() - start - width : row.left() + start, row.y, width, row.height};
}
