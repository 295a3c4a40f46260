/*
 * Lays out equally wide choices in a row and shows the dot of the chosen one. The constructor
 * builds a circle, a dot and a label for each; taps and outside callers both go through `select`,
 * which moves the dot. Only a tap on another choice makes a sound and reports it.
 */
#include "ui/RadioButtons.h"

#include "core/Language.h"
#include "scene/Shape.h"
#include "scene/Text.h"
#include "ui/AudioManager.h"
#include "ui/Theme.h"

namespace {

constexpr double radius = 8;
constexpr double labelIndent = 2 * radius + 7;

} // namespace

RadioButtons::RadioButtons(const Options& options) : BaseView(options.id)
{
    const int count = int(options.labels.size());
    for (int index = 0; index < count; ++index) {
        const Rect room = Rect::around({}, {options.size.width / count, options.size.height});
        // Three buttons of 80 are centred on -80, 0 and 80, two of 120 on -60 and 60. The 2.0
        // keeps the half that whole-number division would drop.
        auto& button =
            add<BaseView>({Language.mirrorX((index - (count - 1) / 2.0) * room.width), 0}, concat(id, index));
        button.touchArea = room;
        button.onTap = [this, index, onChange = options.onChange] {
            if (index == selected_)
                return;
            AudioManager.playEffect(Theme::buttonTouchSoundName);
            select(index);
            // Called last, so `selected()` already gives the new choice.
            callIfSet(onChange, index);
        };

        const Point start = Language.leadingEdge(room);
        const Point middle = start + Point{Language.mirrorX(radius + 1), 0};
        button.add<Circle>(middle,
                           {.radius = radius, .fill = Color::white(), .stroke = Theme::ink, .strokeWidth = 1.5});
        // Kept in the order of the labels, which `select` counts on.
        dots_.emplace_back(button.add<Circle>(middle, {.radius = radius - 3, .fill = Theme::progressBarColor}));
        button.add<Text>(start + Point{Language.mirrorX(labelIndent), 0}, {.text = options.labels[index],
                                                                           .color = Palette::darkBlueColor,
                                                                           .maxWidth = room.width - labelIndent - 2,
                                                                           .anchor = Language.leadingAnchor()});
    }
    select(options.selected);
}

void RadioButtons::select(int index)
{
    selected_ = index;
    // An index that fits no label hides every dot.
    for (int each = 0; const auto& dot : dots_)
        dot->isVisible = each++ == index;
}
