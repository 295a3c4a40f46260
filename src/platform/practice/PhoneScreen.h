#pragma once

#include "platform/InputEvent.h"
#include "platform/practice/PhoneSheetView.h"

#include <set>

// The practice phone's sheets, drawn above the game and asked before it about all input.
class PhoneScreen {
public:
    // The phone follows the game's language, of which it knows nothing else.
    std::function<bool()> speaksPersian = [] { return false; };

    // It stays until one of its buttons is pressed, or its owner ends.
    void show(const Life& owner, PhoneSheet sheet);

    bool shows(PhoneSheet::Kind kind) const;
    bool holdsInput() const { return front() && front()->sheet.kind != PhoneSheet::Kind::popup; }
    bool wantsTyping() const { return front() && front()->sheet.field; }
    // Whether a touch there is the phone's.
    bool covers(Point place) const { return holdsInput() || (front() && front()->sheet.frame.contains(place)); }
    // Of the sheet in front.
    std::vector<PhoneSheetView::Part> parts() const;

    // Says whether the event was the phone's, and so is not for the game.
    bool takes(const InputEvent& event);
    // Adds to the list.
    void paint(DrawList& list) const;

private:
    struct Shown {
        Life::Watch owner;
        PhoneSheet sheet;
    };

    bool take(const Touch& touch);
    bool take(const Wheel& wheel) { return covers(wheel.position); }
    bool take(const Key& key);
    bool take(const TypedText& typed);
    bool take(const Focus&);
    bool take(const SystemEvent&) { return false; }

    void edit(const Key& key);
    void closeFrontThen(Action action);
    const Shown* front() const;
    PhoneSheetView viewOf(const Shown& shown) const;

    // From back to front. Those whose owners have ended are dropped before the next event.
    std::vector<Shown> shown_;
    // Where a touch on the sheet in front has begun.
    std::optional<Point> finger_;
    // Keys that went down on a sheet. The game would take their release for a command.
    std::set<std::string> spentKeys_;
};
