#pragma once

#include "base/Signal.h"
#include "core/BuildingTables.h"
#include "core/Failure.h"
#include "model/Balance.h"

// The player's mine or bank, or one of the tribe's four buildings. A load or a change of tribe makes them anew, so keep
// the type and find the building again with `mainPlayer.building(type)`.
struct Building {
    BuildingType buildingType = BuildingType::gold;
    int level = 0;
    // The ids of the player's cards that work here.
    std::vector<int> assignedCards{};
    // The bank's balance.
    Balance gold{};

    // In the player's language.
    std::string name() const;
    std::string description() const;

    // As screens tell it. For the fort that the newcomers' room lends, the constants name it and not the room.
    int shownLevel() const;
    // Nothing at the last level.
    std::optional<std::int64_t> upgradeCost() const;
    bool canUpgrade() const { return upgradeCost().has_value(); }
    // The new level and what is left of the player's and the tribe's gold come from the server.
    void upgrade(Action onSuccess, FailureCallback onFailure) const;

    // The gold that the mine or the bank holds; a factor for the military buildings and the cooldown building.
    double benefitFromLevel() const;
    // The figure that screens show, which for those three is a percentage.
    double benefitFromLevelText() const;
    // The same for the next level, if there is one.
    std::optional<double> benefitFromNextLevel() const;
    // The number of card slots.
    int avilableAssignCard() const;

    // Puts those of the listed records' cards to work here that the player owns.
    void readAssignedCards(const Json& records);
    // On this device alone, these cards take the place of the workers.
    void replaceWorkers(const std::vector<int>& cardIds);
    // The same on the server too. Those who leave begin to rest.
    void assignCards(const std::vector<int>& cardIds, Action onSuccess, FailureCallback onFailure) const;

    // What these cards would give here, with their heroes' share: gold per hour in the mine, power in the two military
    // buildings.
    std::int64_t benefitWithAssignedCards(const std::vector<int>& cardIds) const;
    std::int64_t benefitFromAssignedCards() const { return benefitWithAssignedCards(assignedCards); }
};
