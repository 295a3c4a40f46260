#pragma once

#include "base/Files.h"
#include "data/Table.h"

// Minions float beside the hero, weapons are held in its hands.
enum class HeroItemCategory { Minions = 1, Weapons = 2 };

// Something that a hero can wear.
struct BaseHeroItem {
    static constexpr auto tableName = "BaseHeroItems";

    int id = 0;
    // The name of its picture and of its skeleton, below "Heroes/Items/".
    std::string image{};
    int powerAmount = 0;
    int wisdomAmount = 0;
    int blessingAmount = 0;
    // In nectar.
    int cost = 0;
    // The level that the player's best hero must have.
    int unlock_level = 0;
    HeroItemCategory category{};

    // From the table's own texts.
    std::string name{};
    std::string description{};

    void fields(auto& f)
    {
        f("id", id);
        f("image", image);
        f("powerAmount", powerAmount);
        f("wisdomAmount", wisdomAmount);
        f("blessingAmount", blessingAmount);
        f("cost", cost);
        f("unlock_level", unlock_level);
        f("category", category);
    }

    bool isSound() const
    {
        const bool hasCategory = category == HeroItemCategory::Minions || category == HeroItemCategory::Weapons;
        return hasCategory && cost >= 0 && isSafeFileName(image);
    }
};
