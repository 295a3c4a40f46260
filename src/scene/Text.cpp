#include "scene/Text.h"

#include "base/Strings.h"
#include "scene/Painter.h"
#include "scene/Stage.h"

namespace {

constexpr double smallestFontSize = 6;

// How many lines of that font size a room of this height holds. There is always one.
int linesIn(double height, double fontSize)
{
    return std::max(1, int(height / (fontSize * TextLayout::lineSpacing)));
}

// Shaping is slow, so what has no chance to fit is left out beforehand. Even the smallest letters are a point wide.
std::string candidateOf(const Text::Options& options)
{
    const double width = options.width > 0 ? options.width : options.maxWidth;
    if (width <= 0 || (options.width > 0 && options.maxHeight <= 0))
        return options.text;
    const auto most = size_t(std::ceil(width)) * linesIn(options.maxHeight, smallestFontSize);
    const std::u32string characters = utf8::decode(options.text);
    return characters.size() <= most ? options.text : utf8::encode(characters.substr(0, most)) + "…";
}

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
    if (options_.maxWidth > 0 && options_.width == 0 && options_.maxHeight == 0)
        style.maxLines = 1;
    const auto isTooWide = [&] { return options_.maxWidth > 0 && layout_->size().width > options_.maxWidth; };
    const auto isTooHigh = [&] { return options_.maxHeight > 0 && layout_->size().height > options_.maxHeight; };

    const std::string shown = candidateOf(options_);
    layout_ = TextLayout::make(shown, style);
    if (isTooHigh()) {
        // What is too high even in the smallest letters is spared all the sizes between.
        TextStyle smallest = style;
        smallest.size = std::min(style.size, smallestFontSize);
        if (const auto layout = TextLayout::make(shown, smallest); layout->size().height > options_.maxHeight) {
            style = smallest;
            style.maxLines = linesIn(options_.maxHeight, style.size);
            layout_ = TextLayout::make(shown, style);
        }
    }
    while ((isTooWide() || isTooHigh()) && style.size > smallestFontSize) {
        // A line's width grows evenly with its letters, so most of the way can be taken in one step.
        const double guess =
            isTooWide() ? std::floor(2 * style.size * options_.maxWidth / layout_->size().width) / 2 : style.size;
        style.size = std::max(smallestFontSize, std::min(guess, style.size - 0.5));
        layout_ = TextLayout::make(shown, style);
    }
    if (isTooWide()) {
        style.width = options_.maxWidth;
        style.maxLines = linesIn(options_.maxHeight, style.size);
        layout_ = TextLayout::make(shown, style);
    }
    fontSize_ = style.size;
}
