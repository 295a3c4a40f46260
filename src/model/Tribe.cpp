/*
 * Prepares the buildings of a player's own tribe, at its founding or from a reply.
 */
#include "model/Tribe.h"

Tribe::OwnBuildings Tribe::OwnBuildings::ofNewTribe()
{
    OwnBuildings buildings;
    buildings.defense.level = buildings.mainhall.level = 1;
    return buildings;
}

Tribe Tribe::ownFromReply(const Json& data)
{
    // The tribe comes first, because the cards are read into its buildings.
    auto tribe = data["tribe"].as<Tribe>();
    tribe.buildings.defense.readAssignedCards(data["defense_building_assigned_cards"]);
    tribe.buildings.offense.readAssignedCards(data["offense_building_assigned_cards"]);
    return tribe;
}
