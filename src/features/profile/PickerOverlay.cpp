/*
 * Builds a box in which the player picks one entry and then accepts it. `addPicker` makes the box,
 * lets its caller add the rows and puts the button below them. A tap on a row of `addEntries` only
 * sets `choice` and redraws the list. The button hands `choice` to `accept` of the derived class,
 * which can pass it to `send`.
 */
#include "features/profile/PickerOverlay.h"

#include "core/Language.h"
#include "scene/SceneManager.h"

namespace {

constexpr double rowGap = 3;

void addEntry(Group& row, const Rect& room, const std::string& text, const std::string& icon, bool isPicked)
{
    // With rows of 33 the room is 30 high, so the tick and the icon are 24 wide each and the text
    // gives up 48.
    const double side = room.height - 6;
    const Rect inside = room.grown(-8);
    row.add<Image>({},
                   {.name = isPicked ? "cell_background_selected.png" : "cell_background.png", .size = room.size()});
    row.add<Text>({}, {.text = text, .size = 14, .color = Palette::darkBlueColor, .maxWidth = inside.width - 2 * side});
    if (!icon.empty())
        row.add<Image>(Language.trailingEdge(inside),
                       {.name = icon, .size = {side, side}, .anchor = Language.trailingAnchor()});
    if (isPicked)
        row.add<Image>(
            Language.leadingEdge(inside),
            {.name = "General/GV-tick.png", .size = {side, side}, .anchor = Language.leadingAnchor(), .id = "tick"});
}

} // namespace

void PickerOverlay::addPicker(const Options& options, const std::function<void(Form&)>& addChoices)
{
    onClosed_ = options.onClosed;
    Form& form = addBox({.title = Language[options.title], .width = options.width});
    if (options.hidesBeside)
        mask->onTap = [this] { close(); };
    addChoices(form);
    // The options are copied, since the button is released long after the caller's object may be
    // gone. Only the optional is tested, so an id of 0 is a choice too.
    form.addButton(
        {.label = options.buttonText.empty() ? Language["Accept"] : options.buttonText,
         .onRelease = [this, options] { choice ? accept(*choice) : complain(options.title, options.missingChoice); },
         .id = "accept"});
}

void PickerOverlay::addEntries(Form& form, std::vector<Entry> entries, double rowHeight, double height)
{
    // With rows of 33 in a height of 181.5, five rows need 165 and stand still, while six need 198
    // and scroll.
    const bool scrolls = rowHeight * double(entries.size()) > height;
    const Rect room = Rect::around({}, {form.rowWidth(), rowHeight - rowGap});
    // Both callbacks hold their own copy of the entries, because the table calls them after this
    // method has returned. An index is a place in that copy; `choice` holds an id.
    const auto render = [this, entries, room](Group& row, int index) {
        const Entry& entry = entries[index];
        row.id = concat("choice", entry.id);
        addEntry(row, room, entry.text, entry.icon, choice == entry.id);
    };
    const auto pick = [this, entries](int index) {
        choice = entries[index].id;
        list_->reloadData();
    };
    // The scroll bar runs beside the rows.
    list_ = form.addRow(height).add<TableView>({}, {.size = {room.width + 14, height},
                                                    .rowLength = rowHeight,
                                                    .rowCount = int(entries.size()),
                                                    .bounces = scrolls,
                                                    .hasScrollBar = scrolls,
                                                    .onRowRender = render,
                                                    .onRowTap = pick,
                                                    .id = "choices"});
    list_->fadeAtEnds();
}

// Static, with its own copy of the callbacks, so it needs nothing of the picker after hiding it.
void PickerOverlay::send(void (*call)(int, Action, FailureCallback), int id, SentChoice params)
{
    scenes.hideOverlay();
    if (params.onSelect)
        call(id, params.onSelect, [onFailed = params.onFailed](const Failure&) { callIfSet(onFailed); });
}

void PickerOverlay::close()
{
    hideWithAnimation();
    callIfSet(onClosed_);
}
