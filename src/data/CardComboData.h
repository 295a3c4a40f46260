#pragma once

#include "base/Files.h"
#include "data/Table.h"

// Not the numbers of FruitCategory.
enum class ComboType { Regular, Monster, Crystal };

// What a combo asks of its cards' levels, fruits or powers. Max: each card at its power limit.
enum class ComboRule { NoMatter, Same, Different, Max, Sequential };

// Cards that are stronger together. The server finds them in a battle; the client only shows them.
struct CardCombo {
    static constexpr auto tableName = "CardComboData";

    struct Sample {
        int base_card_id = 0;
        std::int64_t power = 0;

        void fields(auto& f)
        {
            f("base_card_id", base_card_id);
            f("power", power);
        }
    };

    int id = 0;
    ComboType type = ComboType::Regular;
    // Below "Combos/icons/".
    std::string smallImage{};
    int count = 0;
    ComboRule level = ComboRule::NoMatter;
    ComboRule fruit = ComboRule::NoMatter;
    ComboRule power = ComboRule::NoMatter;
    // The bonus, and the number in the name of its seal's picture.
    int benefit = 0;
    // In potion.
    int cost = 0;
    std::vector<Sample> sample{};

    // From the table's own texts. The last is shown until the player has made the combo.
    std::string name{};
    std::string description{};
    std::string unlockDescription{};

    void fields(auto& f)
    {
        f("id", id);
        f("type", type);
        f("smallImage", smallImage);
        f("count", count);
        f("level", level);
        f("fruit", fruit);
        f("power", power);
        f("benefit", benefit);
        f("cost", cost);
        f("sample", sample);
    }

    bool isSound() const
    {
        const auto isRule = [](ComboRule rule) { return rule >= ComboRule::NoMatter && rule <= ComboRule::Sequential; };
        return count >= 2 && count <= 4 && std::ssize(sample) == count && isRule(level) && isRule(fruit) &&
               isRule(power) && cost >= 0 && isSafeFileName(smallImage);
    }
};
