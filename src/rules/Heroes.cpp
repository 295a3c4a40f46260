/*
 * Adds the attributes of worn items to a hero's own and turns a single attribute into a share.
 * `attributes` builds on `gainedByItems`; `share` then takes one value of the result at a time.
 */
#include "rules/Heroes.h"

#include "core/Tuning.h"

HeroAttributes& HeroAttributes::operator+=(const HeroAttributes& other)
{
    powerValue += other.powerValue;
    wisdomValue += other.wisdomValue;
    blessingValue += other.blessingValue;
    return *this;
}

HeroAttributes Heroes::gainedByItems(const Tuning& tuning, const BaseCard& hero, const std::vector<WornItem>& worn,
                                     const Table<BaseHeroItem>& items)
{
    HeroAttributes gained;
    // Items that the table lacks add nothing.
    for (const WornItem& each : worn)
        if (const BaseHeroItem* item = findRow(items, each.itemId))
            gained += {double(item->powerAmount), double(item->wisdomAmount), double(item->blessingAmount)};

    // A reference, so that the multiplication changes the sum itself. It touches only what the
    // items gave: with a multiplier of 2, a Power hero of 10 whose items give 5 ends with 10 + 5 *
    // 2 = 20.
    double& own = hero.heroType == HeroType::Power    ? gained.powerValue
                  : hero.heroType == HeroType::Wisdom ? gained.wisdomValue
                                                      : gained.blessingValue;
    own *= tuning.Hero_AttributeMultiplier;
    return gained;
}

HeroAttributes Heroes::attributes(const Tuning& tuning, const BaseCard& hero, const std::vector<WornItem>& worn,
                                  const Table<BaseHeroItem>& items)
{
    HeroAttributes all{double(hero.powerAttribute), double(hero.wisdomAttribute), double(hero.blessingAttribute)};
    return all += gainedByItems(tuning, hero, worn, items);
}

double Heroes::share(const Tuning& tuning, double attribute, double multiplier)
{
    // A product below 0 gives no share rather than a penalty.
    return std::max(0.0, attribute * tuning.Hero_BenefitModifier * multiplier / tuning.Hero_BenefitDecreaseModifier);
}
