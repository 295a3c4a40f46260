/*
 * Keeps the phone's sheets in a stack sorted by kind and decides which input is theirs. `takes`
 * first drops sheets whose owners have ended, then hands the event to the `take` for its type.
 * Buttons, the back key and the return key all end in `closeFrontThen`, which removes the front
 * sheet and runs the action.
 */
#include "platform/practice/PhoneScreen.h"

#include "base/Strings.h"
#include "platform/Platform.h"

#include <ranges>

namespace {

constexpr std::size_t longestTyping = 100;

} // namespace

void PhoneScreen::show(const Life& owner, PhoneSheet sheet)
{
    // Goes before the first sheet of a higher kind, and so in front of older ones of its own kind.
    const auto place = std::ranges::find_if(shown_, [&](const Shown& shown) { return shown.sheet.kind > sheet.kind; });
    shown_.insert(place, {owner.watch(), std::move(sheet)});
    // The touch had begun on what may no longer be the front sheet.
    finger_.reset();
}

bool PhoneScreen::shows(PhoneSheet::Kind kind) const
{
    return std::ranges::any_of(shown_,
                               [&](const Shown& shown) { return shown.owner.isAlive() && shown.sheet.kind == kind; });
}

std::vector<PhoneSheetView::Part> PhoneScreen::parts() const
{
    return front() ? viewOf(*front()).parts : std::vector<PhoneSheetView::Part>{};
}

bool PhoneScreen::takes(const InputEvent& event)
{
    // Needed before `take`: afterwards `shown_.back()` is the same sheet as `front()`, which the
    // methods below rely on.
    std::erase_if(shown_, [](const Shown& shown) { return !shown.owner.isAlive(); });
    return std::visit([this](const auto& happening) { return take(happening); }, event);
}

void PhoneScreen::paint(DrawList& list) const
{
    for (const Shown& shown : shown_)
        if (shown.owner.isAlive())
            std::ranges::move(viewOf(shown).items, std::back_inserter(list));
}

bool PhoneScreen::take(const Touch& touch)
{
    if (touch.phase == TouchPhase::Began) {
        finger_ = covers(touch.position) ? std::optional(touch.position) : std::nullopt;
        return finger_.has_value();
    }
    // This touch began outside the phone. With a mere popup in front it stays the game's.
    if (!finger_)
        return holdsInput();
    if (touch.phase == TouchPhase::Moved)
        return true;

    // A button counts only if the touch both began and ended in its box, so sliding off it
    // cancels.
    const Point start = *std::exchange(finger_, {});
    if (touch.phase == TouchPhase::Ended)
        for (const PhoneSheetView::Part& part : parts())
            if (part.box.contains(start) && part.box.contains(touch.position) && part.onPress)
                closeFrontThen(part.onPress);
    return true;
}

bool PhoneScreen::take(const Key& key)
{
    // True only if the press came to a sheet too. A back key already down when the sheet appeared
    // doesn't close it on release.
    const bool isReleaseOfOurs = !key.isDown && spentKeys_.erase(key.name) > 0;
    // Once return has closed a sheet, its repeats are still swallowed until it is released.
    if (!holdsInput())
        return isReleaseOfOurs || spentKeys_.contains(key.name);

    if (key.isDown)
        spentKeys_.insert(key.name);
    if (key.name == "back" && isReleaseOfOurs)
        closeFrontThen(shown_.back().sheet.leave.onPress);
    else if (key.isDown && wantsTyping())
        edit(key);
    return true;
}

bool PhoneScreen::take(const TypedText& typed)
{
    if (wantsTyping()) {
        std::string& text = shown_.back().sheet.field->text;
        // Cut by characters, not bytes, so the limit can't split a Persian letter.
        std::u32string characters = utf8::decode(text + typed.text);
        std::erase_if(characters, [](char32_t character) { return character <= U' '; });
        text = utf8::encode(characters.substr(0, longestTyping));
    }
    return holdsInput();
}

bool PhoneScreen::take(const Focus&)
{
    finger_.reset();
    return holdsInput();
}

void PhoneScreen::edit(const Key& key)
{
    PhoneSheet& sheet = shown_.back().sheet;
    if (key.name == "backspace") {
        const std::u32string characters = utf8::decode(sheet.field->text);
        // With nothing typed, the count wraps round to the largest value and `substr` gives the
        // empty text.
        sheet.field->text = utf8::encode(characters.substr(0, characters.size() - 1));
    } else if (key.name == "v" && key.control) {
        // Pasted text takes the way of typed text, so it loses its spaces and line breaks and
        // keeps to the limit.
        take(TypedText{platform.desktop->clipboard()});
    } else if (const Action submit = sheet.submit().onPress; submit && key.name == "return") {
        closeFrontThen(submit);
    }
}

void PhoneScreen::closeFrontThen(Action action)
{
    // Removed before the action runs, since that may show a new sheet, which would otherwise be
    // the one to go. `action` is a copy, as the original may go with the sheet.
    shown_.pop_back();
    finger_.reset();
    shield([&] { callIfSet(action); });
}

const PhoneScreen::Shown* PhoneScreen::front() const
{
    // Sheets of ended owners can linger until the next event, so they are skipped here.
    for (const Shown& shown : shown_ | std::views::reverse)
        if (shown.owner.isAlive())
            return &shown;
    return nullptr;
}

PhoneSheetView PhoneScreen::viewOf(const Shown& shown) const
{
    // Only the front sheet is told of the finger.
    return {shown.sheet, platform.device.contentSize(), speaksPersian(), &shown == front() ? finger_ : std::nullopt};
}
