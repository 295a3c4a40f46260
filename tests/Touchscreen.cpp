/*
 * Turns names and places into input events and looks through the scene tree for what the player
 * would see. Input goes through send or handle, where send also lets one frame pass, so a test can
 * act on the result right away. Lookups by name go through find, which require turns into an
 * exception with the current scene in it. The practice phone, where there is one, is asked before
 * the game in tap, shows, canReach, text and takerAt.
 */
#include "tests/Touchscreen.h"

#include "base/Strings.h"
#include "platform/Phone.h"
#include "platform/practice/PracticePhone.h"
#include "scene/Image.h"
#include "scene/SceneManager.h"
#include "scene/Text.h"

#include <cxxabi.h>
#include <stdexcept>

namespace {

std::string className(const DisplayObject& object)
{
    // The demangler allocates its result with malloc, so it has to be released with free.
    const std::unique_ptr<char, decltype(&std::free)> name(
        abi::__cxa_demangle(typeid(object).name(), nullptr, nullptr, nullptr), std::free);
    return replaceAll(name.get(), "(anonymous namespace)::", "");
}

std::string describe(const Rect& box)
{
    // Gives the middle instead of a corner, since that is where a tap by name lands.
    return concat(" at ", std::lround(box.centre().x), ",", std::lround(box.centre().y), " ", std::lround(box.width),
                  "x", std::lround(box.height));
}

void describe(const DisplayObject& object, int depth, std::string& lines)
{
    // Leaving here skips the whole branch below a hidden object too.
    if (!object.isVisible)
        return;
    lines += concat(std::string(2 * depth, ' '), className(object), object.id.empty() ? "" : " #", object.id);
    if (const auto* text = dynamic_cast<const Text*>(&object))
        lines += concat(" \"", text->text(), "\" size ", text->fontSize());
    if (const auto* image = dynamic_cast<const Image*>(&object))
        lines += " " + image->pictureName();
    lines += concat(describe(object.contentBounds()),
                    object.alpha < 1 ? concat(" alpha ", float(object.alpha)).substr(0, 11) : "", "\n");
    if (const auto* group = dynamic_cast<const Group*>(&object))
        for (int index = 0; index < group->childCount(); ++index)
            describe(group->child(index), depth + 1, lines);
}

std::vector<PhoneSheetView::Part> phoneParts()
{
    return phone.practice ? phone.practice->screen.parts() : std::vector<PhoneSheetView::Part>{};
}

// Returns a copy, as the list it searches is gone afterwards. The first part with that id or text
// wins.
std::optional<PhoneSheetView::Part> phonePart(std::string_view name)
{
    for (const PhoneSheetView::Part& part : phoneParts())
        if (part.id == name || part.text == name)
            return part;
    return {};
}

} // namespace

bool Touchscreen::advanceUntil(const std::function<bool()>& condition, double limit)
{
    // The condition is asked before the first frame and once more for the result, so it has to
    // bear being called again after it came true. With a limit of zero no time passes at all.
    for (; !condition() && limit > 0; limit -= Stage::frameTime)
        advance(Stage::frameTime);
    return condition();
}

void Touchscreen::tap(std::string_view name)
{
    const auto part = phonePart(name);
    tapAt((part ? part->box : require(name).contentBounds()).centre());
}

void Touchscreen::tapAt(Point point)
{
    // No frame passes between press and release, so both fall into the same one.
    handle(Touch{TouchPhase::Began, point});
    send(Touch{TouchPhase::Ended, point});
}

void Touchscreen::drag(Point from, Point to, double milliseconds)
{
    send(Touch{TouchPhase::Began, from});
    // Even the shortest drag has one move. With 4 steps the finger is at 0.25, 0.5, 0.75 and 1 of
    // the way, so it has reached the end before it lifts. Press and release add a frame each.
    const int steps = std::max(1, int(milliseconds / Stage::frameTime));
    for (int step = 1; step <= steps; ++step)
        send(Touch{TouchPhase::Moved, from + (to - from) * (double(step) / steps)});
    send(Touch{TouchPhase::Ended, to});
}

void Touchscreen::press(Key key)
{
    handle(key);
    key.isDown = false;
    send(key);
}

void Touchscreen::send(const InputEvent& event)
{
    handle(event);
    advance(Stage::frameTime);
}

DisplayObject* Touchscreen::find(std::string_view name) const
{
    // Later matches replace earlier ones, because what is visited later lies further in front. A
    // match by id wins over one by text, wherever the two lie.
    DisplayObject* byId = nullptr;
    DisplayObject* byText = nullptr;
    stage.root.forEachDescendant([&](DisplayObject& object) {
        const auto* text = dynamic_cast<const Text*>(&object);
        if (object.id == name && object.isShowing())
            byId = &object;
        else if (text && text->text() == name && object.isShowing())
            byText = &object;
    });
    return byId ? byId : byText;
}

bool Touchscreen::shows(std::string_view name) const
{
    return phonePart(name) || find(name);
}

DisplayObject* Touchscreen::takerAt(Point place)
{
    if (phone.practice && phone.practice->screen.covers(place))
        return nullptr;
    for (const auto& object : stage.input.objectsAt(place))
        if (object->onTouch || object->onTap)
            return object.get();
    return nullptr;
}

bool Touchscreen::canReach(std::string_view name) const
{
    // For a part of the phone it is enough that it can be pressed; whether something covers it
    // isn't looked at.
    if (const auto part = phonePart(name))
        return part->onPress != nullptr;
    const DisplayObject* object = find(name);
    const DisplayObject* taker = object ? takerAt(object->contentBounds().centre()) : nullptr;
    // The listener must belong to the named object. One that merely holds it, such as the button
    // around a text, doesn't count.
    return taker && taker->isWithin(*object);
}

std::string Touchscreen::text(std::string_view name) const
{
    if (const auto part = phonePart(name))
        return part->text;
    const DisplayObject& object = require(name);
    const auto* text = dynamic_cast<const Text*>(&object);
    if (const auto* group = dynamic_cast<const Group*>(&object)) {
        group->forEachDescendant([&](const DisplayObject& inner) {
            // Once a text is found the rest are passed over, so the first one showing is kept.
            // Without one the result is empty; only an unknown name throws.
            if (!text && inner.isShowing())
                text = dynamic_cast<const Text*>(&inner);
        });
    }
    return text ? text->text() : "";
}

std::string Touchscreen::tree() const
{
    std::string lines;
    describe(stage.root, 0, lines);
    for (const PhoneSheetView::Part& part : phoneParts())
        lines += concat("Phone #", part.id, " \"", part.text, '"', describe(part.box), "\n");
    return lines;
}

DisplayObject& Touchscreen::require(std::string_view name) const
{
    if (DisplayObject* object = find(name))
        return *object;
    throw std::runtime_error(
        concat("nothing named \"", name, "\" is showing on ", scenes.currentPath(), " ", scenes.overlayPath()));
}
