#include "scene/Text.h"

#include "scene/Painter.h"
#include "scene/Stage.h"

namespace {

constexpr double smallestFontSize = 6;

} // namespace

Text::Text(Options options)
    : color(options.color), outline(options.outline), anchor(options.anchor), options_(std::move(options))
{
    id = options_.id;
    layOut();
}

void Text::setText(std::string text)
{
    if (text == options_.text)
        return;
    options_.text = std::move(text);
    layOut();
}

void Text::setFontSize(double size)
{
    options_.size = size;
    layOut();
}

Rect Text::localBounds() const
{
    const Size size = layout_->size();
    return {-anchor.x * size.width, -anchor.y * size.height, size.width, size.height};
}

void Text::paint(Painter& painter) const
{
    const double outlineWidth = outline.a > 0 ? 0.5 + fontSize_ / 16 : 0;
    if (!text().empty())
        painter.add(localBounds(), TextDraw{layout_, {color, outline, outlineWidth}});
}

void Text::layOut()
{
    TextStyle style{.font = options_.font,
                    .size = options_.size,
                    .width = options_.width,
                    .align = options_.align,
                    .isRightToLeft = stage.isRightToLeft && !options_.isLeftToRight};
    const auto isTooWide = [&] { return options_.maxWidth > 0 && layout_->size().width > options_.maxWidth; };
    const auto isTooHigh = [&] { return options_.maxHeight > 0 && layout_->size().height > options_.maxHeight; };

    layout_ = TextLayout::make(text(), style);
    while ((isTooWide() || isTooHigh()) && style.size > smallestFontSize) {
        // A line's width grows evenly with its letters, so most of the way can be taken in one step.
        const double guess =
            isTooWide() ? std::floor(2 * style.size * options_.maxWidth / layout_->size().width) / 2 : style.size;
        style.size = std::max(smallestFontSize, std::min(guess, style.size - 0.5));
        layout_ = TextLayout::make(text(), style);
    }
    if (isTooWide() || isTooHigh()) {
        style.width = isTooWide() ? options_.maxWidth : style.width;
        style.maxLines = std::max(1, int(options_.maxHeight / (style.size * TextLayout::lineSpacing)));
        layout_ = TextLayout::make(text(), style);
    }
    fontSize_ = style.size;
}
