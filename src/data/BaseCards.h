#pragma once

#include "data/Table.h"

enum class FruitCategory { Regular, Special, Monster, Crystal, Hero };

// A character. Every card is one level of a fruit.
struct Fruit {
    static constexpr auto tableName = "BaseFruits";

    int id = 0;
    // In files these two are keys of the fruit texts: "Almond", "Almond description".
    std::string name = "name not set";
    std::string description = "description not set";
    // Below "Cards/".
    std::string smallImage{};
    FruitCategory category = FruitCategory::Regular;
    int minLevel = 1;
    int maxLevel = 0;

    void fields(Fields& f);
    bool isSound() const;
};

// The attribute for which a hero's items count extra.
enum class HeroType { Power, Wisdom, Blessing };

// From one level of a regular fruit to the next, limits and prices double so many times.
inline constexpr double rarityExponent = 1.7;

// A kind of card. Powers are wide because two of the strongest already add up to more than an int holds.
struct BaseCard {
    int id = 0;
    int fruitId = 0;
    // In files, the fruit's key and the level: "Almond 1".
    std::string name = "name not set";
    // Below "Cards/" and without an ending: "Almond lvl1".
    std::string image{};
    // The card's level within its fruit.
    int rarity = 1;
    // The level of the regular card that would have this power limit. It weighs the card when another is enhanced.
    double virtualRarity = 0;
    std::int64_t power = 0;
    // Enhancing stops here.
    std::int64_t powerLimit = 0;
    // Seconds of rest after use.
    int cooldown = 0;
    // Above 0 for crystal cards, which have prices of their own and can't be sold.
    int veteran_level = 0;
    // `heroType` counted from 1, and 0 for a card that is no hero. Only the export carries it.
    int hero_type = 0;

    bool isHero = false;
    HeroType heroType = HeroType::Power;
    int powerAttribute = 0;
    int wisdomAttribute = 0;
    int blessingAttribute = 0;
    // The potion that the hero must hold to evolve.
    int potion_limit = 0;
    // The skeleton, below "Heroes/" and the fruit's key.
    std::string rigJson{};

    // These two are the fruit's.
    int maxLevel = 0;
    std::string description{};

    // The stem of the card's pictures and the folder of a hero's: "Almond".
    std::string fruitKey() const;
    // The file that shows the card, below "Cards/". A hero has one for all its levels.
    std::string picture() const;
    bool cardIsEvolvable() const { return rarity < maxLevel; }

    void fields(Fields& f);
    bool isSound() const;
};

// All fruits and all kinds of card. The lookups give null for what doesn't exist.
struct Catalogue {
    Table<Fruit> fruits{};
    Table<BaseCard> baseCards{};

    // As the game ships it, with text keys in place of texts.
    static Catalogue builtIn();

    // Replaces all cards, and gives each what it takes from its fruit. One whose fruit is unknown can't evolve.
    void setBaseCards(Table<BaseCard> cards);

    const BaseCard* baseCardWithId(int id) const;
    const BaseCard* baseCardFromFruitAndLevel(int fruitId, int level) const;
    // The same fruit, one level higher. Ids say nothing about this.
    const BaseCard* evolvesTo(const BaseCard& card) const;
    // A card whose fruit is unknown counts as regular.
    FruitCategory categoryOf(const BaseCard& card) const;
};
