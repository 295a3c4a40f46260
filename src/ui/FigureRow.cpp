/*
 * Builds a row from a background, an optional icon, a caption and a value, and piles such rows up
 * from a lower edge. Places are worked out from left to right and passed through
 * `Language.mirrorX`, so one calculation serves both directions of reading.
 */
#include "ui/FigureRow.h"

#include "core/Language.h"
#include "scene/Image.h"
#include "scene/Shape.h"

#include <ranges>

namespace {

constexpr double margin = 7;
// Of the room that the icon leaves.
constexpr double captionShare = 0.55;

} // namespace

FigureRow::FigureRow(const Options& options) : rowHeight_(options.size.height)
{
    const Size size = options.size;
    add<Shape>({}, {.size = size, .radius = 6, .fill = options.fill});

    // From here to `end` is the free room. A row of 200 by 24 runs from -93 to 93; an icon of side
    // 18 moves the start to -72, which leaves 165: up to 86.75 for the caption and 74.25 for the
    // value.
    double start = margin - size.width / 2;
    const double end = size.width / 2 - margin;
    if (!options.icon.empty()) {
        const double side = size.height - 6;
        add<Image>({Language.mirrorX(start + side / 2 - 2), 0}, {.name = options.icon}).shrinkToFit({side, side});
        start += side + 3;
    }

    // Mirroring moves only the position, so the anchors must change sides as well, or the texts
    // would run out of the row.
    const bool isRightToLeft = Language.isLanguageRightToLeft();
    const double fontSize = std::min(12.0, size.height / 2);
    caption = add<Text>({Language.mirrorX(start), 0}, {.text = options.caption,
                                                       .size = fontSize,
                                                       .color = Palette::darkBlueColor,
                                                       .maxWidth = (end - start) * captionShare - 4,
                                                       .anchor = isRightToLeft ? Anchor::right : Anchor::left});
    value = add<Text>({Language.mirrorX(end), 0}, {.size = fontSize + 3,
                                                   .font = Font::Title,
                                                   .color = Palette::darkBlueColor,
                                                   .maxWidth = (end - start) * (1 - captionShare),
                                                   .isLeftToRight = true,
                                                   .anchor = isRightToLeft ? Anchor::left : Anchor::right,
                                                   .id = options.id});
}

double FigureRow::stack(const std::vector<Ref<FigureRow>>& rows, double bottom, double gap)
{
    // Goes upwards from the last row; hidden rows take neither height nor gap. With `bottom` 100,
    // gap 4 and two rows of 20, the centres are 90 and 66 and the result is 52. With no visible
    // row it is `bottom` unchanged.
    for (const auto& row : rows | std::views::reverse) {
        if (!row->isVisible)
            continue;
        row->y = bottom - row->rowHeight_ / 2;
        bottom -= row->rowHeight_ + gap;
    }
    return bottom;
}

void FigureRow::setAmount(std::int64_t amount)
{
    value->setText(Language.amount(amount));
}

void FigureRow::setShortAmount(std::int64_t amount)
{
    value->setText(Language.shortAmount(amount));
}
