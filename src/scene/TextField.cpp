/*
 * Edits text kept as code points, with the caret and the other end of the selection as places
 * between them. Edits go through replaceSelection and caret moves through moveCaret; both end in
 * refresh, which lays out the label, draws selection and caret and slides the page. The layout
 * counts in UTF-8 bytes of what is shown, which may be dots or Persian digits, so byteIndex and
 * placeAt translate. Whoever changes the characters must call moveCaret afterwards, or the places
 * may point past the end.
 */
#include "scene/TextField.h"

#include "base/Strings.h"
#include "platform/Platform.h"
#include "scene/Shape.h"
#include "scene/Stage.h"

namespace {

constexpr double padding = 7;
constexpr Color restingEdge = Color::hex(0xb08a5a);
constexpr Color focusedEdge = Color::hex(0xf59b23);
constexpr Color selectionColor = Color::hex(0xffd98a);
// Milliseconds for which the caret stays shown, and then hidden.
constexpr int blinkTime = 530;
constexpr double longestDoubleTap = 400;
// Beyond both ends of every line.
constexpr double farAside = 100000;

// Both sets of digits lie ten in a row, so the distance from their zero is the value: U+06F7 is 7
// above U+06F0 and becomes '7'. Other characters pass unchanged.
char32_t westernDigit(char32_t character)
{
    for (const char32_t zero : {U'۰', U'٠'})
        if (character >= zero && character <= zero + 9)
            return U'0' + (character - zero);
    return character;
}

// An emoji can be a row of characters: a heart and its colour, a hand and its skin, or several signs and their joiners.
bool isWithinEmoji(char32_t before, char32_t after)
{
    // A joiner binds only beside a higher code point. Next to an Arabic letter, which lies below
    // it, the caret may still stop.
    constexpr char32_t joiner = 0x200d;
    constexpr char32_t colouring = 0xfe0f;
    const bool isJoined = (before == joiner || after == joiner) && std::max(before, after) > joiner;
    return isJoined || after == colouring || (after >= U'🏻' && after <= U'🏿');
}

bool isSpace(char32_t character)
{
    return character == U' ' || character == U'\n';
}

// The next place on that side, or the next beginning of a word.
int placeBeside(int place, bool isOnwards, bool skipsWord, std::u32string_view text)
{
    const auto isNoStop = [skipsWord](char32_t before, char32_t after) {
        return isWithinEmoji(before, after) || (skipsWord && (isSpace(after) || !isSpace(before)));
    };
    // Moves at least once, so the result can be -1 or one past the length, which moveCaret clamps.
    // In "ab cd" a word step from 0 passes 1 and 2 and stops at 3; one back from 5 stops there
    // too.
    do
        place += isOnwards ? 1 : -1;
    while (place > 0 && place < std::ssize(text) && isNoStop(text[place - 1], text[place]));
    return place;
}

} // namespace

TextField::TextField(Options options) : isEditable(options.isEditable), options_(std::move(options))
{
    id = options_.id;
    options_.maxLength = std::min(options_.maxLength, TextLayout::mostCharacters);
    touchArea = Rect::around({}, options_.size);
    onTouch = [this](const Touch& touch) { return handle(touch); };

    background_ =
        add<Shape>({}, {.size = options_.size, .radius = 6, .fill = Color::hex(0xfffdf6), .strokeWidth = 1.5});

    const double width = options_.size.width - 2 * padding;
    Group& window = add<Group>();
    // Slightly wider than the room for text, so that a caret at either edge isn't cut in half.
    window.clip = Rect::around({}, {width + 2, options_.size.height - 4});
    // A single line starts half its height above the middle and so is centred; a multiline text
    // starts 4 below the upper edge.
    const double top = options_.isMultiline ? touchArea->top() + 4 : -options_.fontSize * TextLayout::lineSpacing / 2;
    placeholder_ = window.add<Text>({0, top}, {.text = options_.placeholder,
                                               .size = options_.fontSize,
                                               .color = options_.color.faded(0.45),
                                               .width = width,
                                               .align = Align::Start,
                                               .anchor = Anchor::top});
    page_ = window.add<Group>({-width / 2, top});
    selection_ = page_->add<Group>();
    // A single line has no width and is never broken; it grows beyond the window instead. With no
    // maxWidth or maxHeight the text is neither shrunk nor cut, which keeps its byte indexes in
    // step with the characters.
    label_ = page_->add<Text>({}, {.size = options_.fontSize,
                                   .color = options_.color,
                                   .width = options_.isMultiline ? width : 0,
                                   .align = Align::Start,
                                   .anchor = Anchor::topLeft});
    caret_ = page_->add<Shape>({}, {.fill = options_.color, .anchor = Anchor::top});
    // Last, because the refresh it leads to uses all the parts added above.
    setText(options_.text);
}

std::string TextField::text() const
{
    return utf8::encode(characters_);
}

void TextField::setText(std::string_view text)
{
    // A field that can't be edited shows its text unfiltered, cut only at what the layout takes,
    // and from its beginning.
    characters_ = isEditable ? acceptable(text).substr(0, options_.maxLength)
                             : utf8::decode(text).substr(0, TextLayout::mostCharacters);
    moveCaret(isEditable ? int(characters_.size()) : 0, false);
}

void TextField::focus()
{
    stage.input.setKeyboardFocus(this);
}

bool TextField::hasFocus() const
{
    return stage.input.keyboardFocus() == this;
}

void TextField::beginEditing()
{
    refresh();
    callIfSet(options_.onBegan);
}

void TextField::endEditing()
{
    // The caret stays, but the selection is dropped, and the refresh redraws edge and caret for
    // the present focus.
    moveCaret(caretPlace_, false);
    callIfSet(options_.onEnded);
}

void TextField::press(const Key& key)
{
    const std::string& name = key.name;
    // Given braces, minmax returns copies instead of references to the two members, so both values
    // hold while the caret moves.
    const auto [first, last] = std::minmax({selectionStart_, caretPlace_});
    const auto caret = [this] { return label_->layout().caretAt(byteIndex(caretPlace_)); };
    // The left and the right end of the caret's line.
    const auto lineEnds = [&] {
        const double height = caret().centre().y;
        return std::pair(placeAt({-farAside, height}), placeAt({farAside, height}));
    };

    if (name == "back") {
        stage.input.setKeyboardFocus(nullptr);
    } else if (name == "return") {
        // With onSubmit set, the key submits even in a multiline field.
        options_.isMultiline && !options_.onSubmit ? type("\n") : callIfSet(options_.onSubmit);
    } else if (name == "backspace" || name == "delete") {
        // With nothing selected, the caret first selects up to the next stop. That way a whole
        // emoji goes at once, or with control a whole word.
        if (first == last)
            moveCaret(placeBeside(caretPlace_, name == "delete", key.control, shownCharacters()), true);
        replaceSelection({});
    } else if (name == "left" || name == "right") {
        const auto [leftEnd, rightEnd] = lineEnds();
        // The higher place at the left end means that the line reads from the right. An empty line
        // has equal ends, so there the layout's own direction decides.
        const bool readsFromRight = leftEnd == rightEnd ? label_->layout().isRightToLeft() : leftEnd > rightEnd;
        const bool isOnwards = (name == "left") == readsFromRight;
        const bool leavesSelection = first != last && !key.shift && !key.control;
        const int beside = placeBeside(caretPlace_, isOnwards, key.control, shownCharacters());
        // A plain arrow only leaves the selection, at the end that lies its way: with 2 to 5
        // selected, onwards leads to 5, not 6.
        moveCaret(leavesSelection ? (isOnwards ? last : first) : beside, key.shift);
    } else if (name == "up" || name == "down") {
        const Rect box = caret();
        moveCaret(placeAt(box.centre() + Point{0, name == "up" ? -box.height : box.height}), key.shift);
    } else if (name == "home") {
        const auto [leftEnd, rightEnd] = lineEnds();
        // The smaller place is the line's beginning in either direction of reading.
        moveCaret(key.control ? 0 : std::min(leftEnd, rightEnd), key.shift);
    } else if (name == "end") {
        const auto [leftEnd, rightEnd] = lineEnds();
        moveCaret(key.control ? int(characters_.size()) : std::max(leftEnd, rightEnd), key.shift);
    } else if (key.control) {
        pressWithControl(name);
    }
}

void TextField::type(std::string_view typed)
{
    // If nothing typed is acceptable, such as letters in a numeric field, the selection must stay.
    // Replacing it with nothing would delete it.
    if (const std::u32string characters = acceptable(typed); !characters.empty())
        replaceSelection(characters);
}

bool TextField::isSecondTap(const Touch& touch) const
{
    // The time runs from the end of the last tap and is compared anew in each phase, so the second
    // tap must also end within it.
    return lastTap_ && (touch.start - *lastTap_).length() <= Input::dragDistance &&
           stage.now() - lastTapTime_ <= longestDoubleTap;
}

bool TextField::handle(const Touch& touch)
{
    if (touch.phase == TouchPhase::Began)
        stage.input.setFocus(*this);
    // Something else may have taken the touch focus since the touch began. From then on the touch
    // no longer moves the caret.
    if (stage.input.focus() != this || touch.phase == TouchPhase::Cancelled)
        return true;
    const bool isSecond = isSecondTap(touch);
    // The first contact drops the selection and sets its start; later phases extend it from there.
    // A second tap leaves the caret where the first one put it, which is where selectWord begins.
    if (!isSecond)
        moveCaret(placeAt(page_->contentToLocal(touch.position)), touch.phase != TouchPhase::Began);
    if (touch.phase != TouchPhase::Ended)
        return true;

    if (isSecond)
        selectWord();
    lastTap_ = touch.start;
    lastTapTime_ = stage.now();
    // Only now, because the keyboard may move the field away from under the finger.
    focus();
    return true;
}

void TextField::pressWithControl(const std::string& key)
{
    const auto [first, last] = std::minmax({selectionStart_, caretPlace_});
    if (key == "a") {
        selectionStart_ = 0;
        moveCaret(int(characters_.size()), true);
    } else if (key == "v") {
        // If there are only line ends, the search below returns npos, and npos + 1 is 0, so
        // nothing is left to type.
        std::string copied = platform.desktop->clipboard();
        // A code that was copied as a whole line comes with the line's end.
        if (!options_.isMultiline)
            copied.resize(copied.find_last_not_of("\r\n") + 1);
        type(copied);
    } else if ((key == "c" || key == "x") && first != last && !options_.isSecure) {
        // Copies the kept characters, not the shown ones, so digits leave as Western ones. In a
        // field that can't be edited, cutting only copies, because replaceSelection then does
        // nothing.
        platform.desktop->setClipboard(utf8::encode(characters_.substr(first, last - first)));
        if (key == "x")
            replaceSelection({});
    }
}

std::u32string TextField::acceptable(std::string_view typed) const
{
    std::u32string characters;
    for (char32_t character : utf8::decode(typed)) {
        // A space in place of the break keeps words apart: "ab\ncd" becomes "ab cd" in a single
        // line. This comes before the filter, which drops the other control characters.
        if (character == U'\t' || (character == U'\n' && !options_.isMultiline))
            character = U' ';
        if (options_.isNumeric)
            character = westernDigit(character);
        if (options_.isNumeric ? character >= U'0' && character <= U'9' : character >= U' ' || character == U'\n')
            characters += character;
    }
    return characters;
}

void TextField::replaceSelection(const std::u32string& characters)
{
    const auto [first, last] = std::minmax({selectionStart_, caretPlace_});
    // What is selected makes room: of at most 10 characters with 9 present and 3 selected, 4 may
    // come in. The room is negative if a longer text was set before the field became editable.
    const int room = options_.maxLength - int(characters_.size()) + last - first;
    const std::u32string fitting = characters.substr(0, std::max(room, 0));
    if (!isEditable || (first == last && fitting.empty()))
        return;
    characters_.replace(first, last - first, fitting);
    moveCaret(first + int(fitting.size()), false);
    // After the caret has moved, so the handler finds text and places in agreement. setText
    // doesn't come through here, so a handler may call it without being called again.
    callIfSet(options_.onEdit);
}

void TextField::moveCaret(int place, bool selects)
{
    // Callers may pass a place just outside the text; it is brought back here.
    caretPlace_ = std::clamp(place, 0, int(characters_.size()));
    if (!selects)
        selectionStart_ = caretPlace_;
    refresh();
}

void TextField::selectWord()
{
    // In a secure field all of these are dots, so the whole text counts as one word and its spaces
    // aren't given away. In "ab cd" a caret at 4 selects 3 to 5.
    const std::u32string shown = shownCharacters();
    int end = selectionStart_ = caretPlace_;
    while (selectionStart_ > 0 && !isSpace(shown[selectionStart_ - 1]))
        --selectionStart_;
    while (end < std::ssize(shown) && !isSpace(shown[end]))
        ++end;
    moveCaret(end, true);
}

std::u32string TextField::shownCharacters() const
{
    // One shown character stands for one kept character, so a place means the same in both. Code
    // that breaks this breaks byteIndex and placeAt.
    std::u32string shown = characters_;
    for (char32_t& character : shown) {
        if (options_.isSecure)
            character = U'•';
        else if (options_.isNumeric && stage.isRightToLeft)
            character += U'۰' - U'0';
    }
    return shown;
}

int TextField::byteIndex(int place) const
{
    // A dot takes three bytes, so place 2 in a secure field is byte 6; placeAt turns 6 back into
    // 2.
    return int(utf8::encode(shownCharacters().substr(0, place)).size());
}

int TextField::placeAt(Point pointInText) const
{
    return int(utf8::decode(label_->text().substr(0, label_->layout().indexAt(pointInText))).size());
}

void TextField::refresh()
{
    // First, because the selection, the caret and the sliding below are all measured on the new
    // layout.
    label_->setText(utf8::encode(shownCharacters()));
    placeholder_->isVisible = characters_.empty();
    background_->stroke = hasFocus() ? focusedEdge : restingEdge;

    const auto [first, last] = std::minmax(selectionStart_, caretPlace_);
    selection_->removeChildren();
    for (const Rect& box : label_->layout().selection(byteIndex(first), byteIndex(last)))
        selection_->add<Shape>(box.centre(), {.size = box.size(), .fill = selectionColor});

    const Rect caret = label_->layout().caretAt(byteIndex(caretPlace_));
    caret_->setPosition({caret.x, caret.y});
    caret_->setSize({1, caret.height});
    caret_->isVisible = hasFocus() && isEditable;
    // Ends the blinking of the last refresh. Otherwise timers would pile up, and a moved caret
    // might vanish at once instead of staying for a full blinkTime.
    blinking_.renew();
    if (caret_->isVisible)
        stage.every(blinking_, blinkTime, [this] { caret_->isVisible = !caret_->isVisible; });
    keepInSight(caret);
}

void TextField::keepInSight(const Rect& caret)
{
    // Where a text of this length must begin so that it fills the window, and the caret lies within it.
    const auto slid = [](double start, double window, double length, double caretFrom, double caretTo) {
        // Slides no further than the caret needs, then leaves no gap at either end. With a window
        // of 126, a text of 200 and the caret at its end, a start of -63 becomes 63 - 200 = -137;
        // with the caret back at 0 it returns to -63.
        start = std::min(std::max(start, -window / 2 - caretFrom), window / 2 - caretTo);
        return std::clamp(start, std::min(window / 2 - length, -window / 2), -window / 2);
    };
    const Size text = label_->size();
    const double width = options_.size.width - 2 * padding;
    // The 8 are the 4 left free above and below the text. A short line that reads from the right
    // is set against the right edge: 50 wide in a room of 126, it starts at 63 - 50 = 13.
    if (options_.isMultiline)
        page_->y = slid(page_->y, options_.size.height - 8, text.height, caret.top(), caret.bottom());
    else if (text.width < width && label_->layout().isRightToLeft())
        page_->x = width / 2 - text.width;
    else
        page_->x = slid(page_->x, width, text.width, caret.x, caret.x);
}
