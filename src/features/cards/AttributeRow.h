#pragma once

#include "rules/Heroes.h"
#include "ui/BaseView.h"
#include "ui/Theme.h"

#include <array>

// A hero's power, wisdom and blessing, centred on its position. Each is an icon, a value and what is added to it.
//
//     add<AttributeRow>(place, {.values = AttributeRow::of(hero), .gains = AttributeRow::between(hero, next)});
//
// The texts have the ids "powerValue", "powerGain", "wisdomValue" and so on, the icons "powerIcon".
class AttributeRow : public BaseView {
public:
    enum class Layout {
        // In the direction of the language.
        row,
        column,
        // Wisdom on the left and blessing on the right, in every language.
        powerInMiddle,
    };

    struct Options {
        // Either may be left out.
        std::optional<HeroAttributes> values{};
        std::optional<HeroAttributes> gains{};
        // Before each gain.
        std::string plus = "+";

        Layout layout = Layout::row;
        // Each attribute has a third of it, and its numbers shrink to fit that.
        Size size{210, 24};
        double iconSize = 20;
        double fontSize = 12;
        // A light one gets the dark outline.
        Color color = Palette::darkBlueColor;
        Color gainColor = Theme::gainedAttributeColor;
        std::function<void(HeroType)> onTap{};
        std::string id{};
    };

    static constexpr std::array attributes{HeroType::Power, HeroType::Wisdom, HeroType::Blessing};

    explicit AttributeRow(const Options& options);

    // A hero's own attributes, and what it gains by becoming another.
    static HeroAttributes of(const BaseCard& hero);
    static HeroAttributes between(const BaseCard& hero, const BaseCard& next);
    // As in the names of its pictures: "power".
    static std::string nameOf(HeroType attribute);

    void show(const std::optional<HeroAttributes>& values, const std::optional<HeroAttributes>& gains);
    // `show` makes it anew.
    DisplayObject& icon(HeroType attribute) const { return *icons_[int(attribute)]; }

    Rect localBounds() const override { return Rect::around({}, look_.size); }

private:
    Rect cellOf(HeroType attribute) const;
    void addCell(HeroType attribute);
    Group& addNumbers(Group& cell, HeroType attribute) const;

    Options look_;
    std::array<Ref<DisplayObject>, attributes.size()> icons_;
};
