/*
 * Draws a hero's attributes as three cells, each an icon with up to two numbers, and rebuilds them
 * when the values change. The constructor copies the options into look_ and goes through show(),
 * which stores the new values there, drops the old cells and calls addCell for each attribute.
 * There cellOf supplies the box and addNumbers the texts, whose measured width then decides where
 * icon and numbers stand. Array positions follow the numbers of HeroType, so its order matters
 * here.
 */
#include "features/cards/AttributeRow.h"

#include "core/Language.h"
#include "scene/Image.h"
#include "scene/Text.h"

namespace {

constexpr double gap = 4;

double valueOf(const HeroAttributes& all, HeroType attribute)
{
    return attribute == HeroType::Power    ? all.powerValue
           : attribute == HeroType::Wisdom ? all.wisdomValue
                                           : all.blessingValue;
}

} // namespace

AttributeRow::AttributeRow(const Options& options) : BaseView(options.id), look_(options)
{
    show(options.values, options.gains);
}

HeroAttributes AttributeRow::of(const BaseCard& hero)
{
    return {double(hero.powerAttribute), double(hero.wisdomAttribute), double(hero.blessingAttribute)};
}

HeroAttributes AttributeRow::between(const BaseCard& hero, const BaseCard& next)
{
    const HeroAttributes from = of(hero);
    const HeroAttributes to = of(next);
    // Target minus present: going from 120 to 150 gives 30, and an attribute that drops gives a
    // negative number.
    return {to.powerValue - from.powerValue, to.wisdomValue - from.wisdomValue, to.blessingValue - from.blessingValue};
}

std::string AttributeRow::nameOf(HeroType attribute)
{
    return attribute == HeroType::Power ? "power" : attribute == HeroType::Wisdom ? "wisdom" : "blessing";
}

void AttributeRow::show(const std::optional<HeroAttributes>& values, const std::optional<HeroAttributes>& gains)
{
    // Stored before the cells are made, because addNumbers reads look_ and not the arguments. An
    // empty optional leaves its number out, but a zero is still drawn.
    look_.values = values;
    look_.gains = gains;
    removeChildren();
    for (const HeroType attribute : attributes)
        addCell(attribute);
}

Rect AttributeRow::cellOf(HeroType attribute) const
{
    const auto [width, height] = look_.size;
    // The attributes count from 0, so the steps are -1, 0 and 1. With the default width of 210 a
    // third is 70, and the centres of a row lie at -70, 0 and 70.
    const int step = int(attribute) - 1;
    if (look_.layout == Layout::column)
        return Rect::around({0, step * height / 3}, {width, height / 3});
    constexpr double stepsAroundPower[] = {0, -1, 1};
    const double steps = look_.layout == Layout::row ? Language.mirrorX(step) : stepsAroundPower[int(attribute)];
    return Rect::around({steps * width / 3, 0}, {width / 3, height});
}

// The icons of a column stand beneath each other. In a row each attribute is centred in its third.
void AttributeRow::addCell(HeroType attribute)
{
    const Rect box = cellOf(attribute);
    auto& cell = add<Group>(box.centre());
    const double side = look_.iconSize;
    Group& numbers = addNumbers(cell, attribute);
    // Only the width is limited, as the group's own height is passed in. A third of 70 with an
    // icon of 20 leaves 70 - 20 - 8 = 42.
    numbers.shrinkToFit({box.width - side - 2 * gap, numbers.height()});

    // Numbers 30 wide make a content of 20 + 4 + 30 = 54, so the icon is centred at -17 and the
    // numbers start at -3. A column uses the full box instead, or its icons would shift with the
    // length of the numbers.
    const double width = look_.layout == Layout::column ? box.width : side + gap + numbers.bounds().width;
    // The group's origin is its left edge, so the box is mirrored together with its width; the
    // icon is placed by its centre and needs only its x mirrored.
    numbers.x = Language.mirrored({side + gap - width / 2, 0, numbers.bounds().width, 0}).x;
    icons_[int(attribute)] = cell.add<Image>({Language.mirrorX((side - width) / 2), 0},
                                             {.name = concat("Heroes/", nameOf(attribute), "Icon-Small.png"),
                                              .size = {side, side},
                                              .id = nameOf(attribute) + "Icon"});
    if (look_.onTap) {
        cell.touchArea = Rect::around({}, box.size());
        cell.onTap = [this, attribute] { look_.onTap(attribute); };
    }
}

// They run from the group's origin to the right in every language, so that the plus stands between the two.
Group& AttributeRow::addNumbers(Group& cell, HeroType attribute) const
{
    auto& numbers = cell.add<Group>();
    double start = 0;
    const auto addNumber = [&](const std::string& sign, const HeroAttributes& all, Color color, const char* role) {
        const auto& text =
            numbers.add<Text>({start, 0}, {.text = sign + Language.adjustNumber(std::llround(valueOf(all, attribute))),
                                           .size = look_.fontSize,
                                           .font = Font::Title,
                                           .color = color,
                                           .outline = Theme::outlineFor(color),
                                           .isLeftToRight = true,
                                           .anchor = Anchor::left,
                                           .id = nameOf(attribute) + role});
        start += text.width() + 2;
    };
    if (look_.values)
        addNumber("", *look_.values, look_.color, "Value");
    if (look_.gains)
        addNumber(look_.plus, *look_.gains, look_.gainColor, "Gain");
    return numbers;
}
