#pragma once

#include "data/BaseCards.h"
#include "data/BaseHeroItems.h"

struct Tuning;

// An item on a hero. The table of items may lack it.
struct WornItem {
    int itemId = 0;
    // The side on which it is drawn, 1 or -1; 0 until it has been placed.
    int position = 0;
    // The record as the load brought it, to be sent back with all its fields. Null for an item that was put on since.
    Json received{};

    void fields(auto& f)
    {
        f("base_heroitem_id", itemId);
        f("position", position);
    }
};

// What a player has of a hero besides its card.
struct Hero {
    // Of the base card, which changes when the hero evolves.
    int id = 0;
    // Of the owned card.
    int cardId = 0;
    std::vector<WornItem> items{};
    int potion = 0;

    void fields(auto& f)
    {
        f("base_card_id", id);
        f("id", cardId);
        f("items", items);
        f("potion", potion);
    }
};

struct HeroAttributes {
    double powerValue = 0;
    double wisdomValue = 0;
    double blessingValue = 0;

    HeroAttributes& operator+=(const HeroAttributes& other);
};

namespace Heroes {

inline constexpr int itemsPerCategory = 2;

// What these items add to that hero. They count extra for the attribute of the hero's own type.
HeroAttributes gainedByItems(const Tuning& tuning, const BaseCard& hero, const std::vector<WornItem>& worn,
                             const Table<BaseHeroItem>& items);
// The hero's own attributes and the items' together.
HeroAttributes attributes(const Tuning& tuning, const BaseCard& hero, const std::vector<WornItem>& worn,
                          const Table<BaseHeroItem>& items);
// The share by which an attribute changes what it works on. `multiplier` is the tuning's for that attribute.
double share(const Tuning& tuning, double attribute, double multiplier);

} // namespace Heroes
