#pragma once

#include "base/Fields.h"

#include <array>

enum class BuildingType { gold, offensive, defensive, cooldown, mainhall, bank };

// In the order of the enumeration.
inline constexpr std::array buildingTypeNames{"gold", "offensive", "defensive", "cooldown", "mainhall", "bank"};

// One level's figure for each type of building that has one.
template <class Number>
struct BuildingRow {
    std::array<std::optional<Number>, buildingTypeNames.size()> cells{};

    std::optional<Number>& operator[](BuildingType type) { return cells[std::size_t(type)]; }
    std::optional<Number> operator[](BuildingType type) const { return cells[std::size_t(type)]; }

    void fields(auto& f)
    {
        for (std::size_t type = 0; type < cells.size(); ++type)
            f(buildingTypeNames[type], cells[type]);
    }
};

// Rows by building level, from 0.
template <class Number>
using BuildingTable = std::map<int, BuildingRow<Number>>;

// A level that the table lacks gives an empty row: `buildingGet(costs, level)[BuildingType::bank]`.
template <class Number>
BuildingRow<Number> buildingGet(const BuildingTable<Number>& table, int level)
{
    const auto row = table.find(level);
    return row == table.end() ? BuildingRow<Number>{} : row->second;
}

BuildingTable<std::int64_t> builtInUpgradeCosts();
BuildingTable<double> builtInBenefits();
BuildingTable<int> builtInMaxAssign();
