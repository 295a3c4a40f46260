/*
 * Draws a board from stacked rounded shapes, a shadow, a border and a filling, and keeps account
 * of the room left for content. A title takes its share of `body_` in the constructor, so content
 * should be laid out by `body()` and not by the size asked for.
 */
#include "ui/Panel.h"

#include "scene/Text.h"

namespace {

constexpr double radius = 10;
constexpr double innerRadius = radius - 4;
constexpr double margin = 10;
constexpr double headingHeight = 27;
constexpr double cornerInset = 8;

} // namespace

Panel::Panel(const Options& options)
    : BaseView(options.id), size_(options.size), body_(Rect::around({}, options.size).grown(-margin))
{
    const Size size = size_;
    add<Shape>({0, 3}, {.size = size, .radius = radius, .fill = Color::black(0.25)});
    // The border is a whole board, of which the filling leaves a ring in sight.
    add<Shape>({}, {.size = size, .radius = radius, .fill = options.border, .stroke = Theme::ink, .strokeWidth = 2})
        .blockTouches();
    add<Shape>({}, {.size = {size.width - 2 * borderWidth, size.height - 2 * borderWidth},
                    .radius = innerRadius,
                    .fill = options.fill});
    if (options.title.empty())
        return;

    add<Text>({0, body_.top() + 10}, {.text = options.title,
                                      .size = 15,
                                      .font = Font::Title,
                                      .color = Palette::darkBlueColor,
                                      .maxWidth = body_.width,
                                      .id = "title"});
    add<Line>({body_.left(), body_.top() + headingHeight - 4}, {.by = {body_.width, 0}, .color = options.border});
    // A titled panel of 300 by 190 has a body of 280 by 170 that shrinks to 280 by 143, its top
    // moving from -85 to -58.
    body_.y += headingHeight;
    body_.height -= headingHeight;
}

Shape::Options Panel::rim(Size size)
{
    // The dark outline stays free.
    constexpr double width = borderWidth - 1;
    // A stroke lies half on either side of its path: 4 wide and inset by 3, it covers 1 to 5 from
    // the edge.
    const double inset = borderWidth - width / 2;
    return {.size = {size.width - 2 * inset, size.height - 2 * inset},
            .radius = innerRadius + width / 2,
            .fill = Color::clear(),
            .stroke = Theme::overlayStrokeColor,
            .strokeWidth = width};
}

Point Panel::corner(int side) const
{
    // For 300 by 190 the right corner is (142, -87), so a button of 30 stands out by 7.
    return {side * (size_.width / 2 - cornerInset), cornerInset - size_.height / 2};
}
