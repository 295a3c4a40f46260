/*
 * Tells what a building shows, costs and yields, and sends upgrades and card assignments to the
 * server. The figures come from the rules in Buildings, which get the constants and this
 * building's type and level. Nothing is changed in advance: the reply's handler finds the player's
 * building by its type and only then sets its level or its workers. Gold and the tribe's level
 * depend on the tribe still being the one that the request was made for.
 */
#include "model/Building.h"

#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/Language.h"
#include "core/Network.h"
#include "data/GameData.h"
#include "model/Player.h"
#include "rules/Buildings.h"

namespace {

struct TextKeys {
    const char* name;
    const char* description;
};

// In the order of the enumeration.
constexpr TextKeys textKeys[] = {
    {"Gold Building", "gold description"},         {"attack building", "attack description"},
    {"defence building", "defence description"},   {"cooldown building", "cooldown description"},
    {"mainhall building", "mainhall description"}, {"Bank Building", "bank description"},
};

std::optional<int> ownTribeId()
{
    return mainPlayer.tribe ? std::optional(mainPlayer.tribe->id) : std::nullopt;
}

} // namespace

std::string Building::name() const
{
    // The type's number picks the row, so a new enumerator needs its row at the same place, or the
    // index would leave the array.
    return Language[textKeys[std::size_t(buildingType)].name];
}

std::string Building::description() const
{
    return Language[textKeys[std::size_t(buildingType)].description];
}

int Building::shownLevel() const
{
    // Only the two forts of a player without a tribe deviate from the stored level: they show 0
    // until the player's level entitles him to the lent fort, and then the level from the
    // constants.
    const bool isFort = buildingType == BuildingType::offensive || buildingType == BuildingType::defensive;
    if (!isFort || mainPlayer.isInTribe())
        return level;
    if (!Buildings::lendsFort(Constants, mainPlayer.level))
        return 0;
    return buildingType == BuildingType::offensive ? Constants.FakeTribe_OffenseBuildingLevel
                                                   : Constants.FakeTribe_DefenseBuildingLevel;
}

std::optional<std::int64_t> Building::upgradeCost() const
{
    return Buildings::upgradeCost(Constants, buildingType, level);
}

void Building::upgrade(Action onSuccess, FailureCallback onFailure) const
{
    // Noted before the request, so that the reply can be compared with the tribe of that later
    // moment.
    const std::optional<int> tribeId = ownTribeId();
    // A mate may have been quicker. The tribe then has this level already, and needn't pay for the next.
    Json body{{"type", Buildings::typeCode(buildingType)}, {"level", level + 1}};
    if (tribeId)
        body.set("tribe_id", *tribeId);

    const auto take = [onSuccess, tribeId, type = buildingType](const Json& data) {
        data["player_gold"].into(mainPlayer.gold);
        // The player may have been moved to another tribe meanwhile.
        const bool isSameTribe = tribeId && tribeId == ownTribeId();
        // Without a tribe both ids are empty and thus equal. The test of tribeId itself keeps the
        // missing tribe's gold from being touched.
        if (isSameTribe)
            data["tribe_gold"].into(mainPlayer.tribe->gold);
        // The new level of a tribe's building counts only in the same tribe, that of the player's
        // own building in any case.
        if (Building* building = mainPlayer.building(type);
            building && (isSameTribe || !Buildings::belongsToTribe(type)))
            data["level"].into(building->level);
        callIfSet(onSuccess);
    };
    network.request({.path = API_UpgradeBuilding,
                     .body = body,
                     .onFailure = onFailure,
                     .onReply = take,
                     .required = {"player_gold", "level"}});
}

double Building::benefitFromLevel() const
{
    return Buildings::benefitFromLevel(Constants, buildingType, level);
}

double Building::benefitFromLevelText() const
{
    return Buildings::benefitFigure(Constants, buildingType, level);
}

std::optional<double> Building::benefitFromNextLevel() const
{
    // At the last level there is no cost and so no upgrade, and the table isn't asked for a level
    // beyond its end.
    return canUpgrade() ? buildingGet(Constants.Building_Benefits, level + 1)[buildingType] : std::nullopt;
}

int Building::avilableAssignCard() const
{
    return Buildings::cardSlots(Constants, buildingType, level);
}

void Building::readAssignedCards(const Json& records)
{
    assignedCards = mainPlayer.markCardsAsUsed(records);
}

void Building::replaceWorkers(const std::vector<int>& cardIds)
{
    // The old workers are freed before the new ones are marked, so a card in both lists ends up
    // marked: replacing 1 and 2 by 2 and 3 frees only 1.
    for (const int id : std::exchange(assignedCards, {}))
        if (UserCard* card = mainPlayer.card(id))
            card->cardUsedForBuilding = false;
    for (const int id : cardIds) {
        // An id that the player doesn't own is left out of the workers.
        if (UserCard* card = mainPlayer.card(id)) {
            card->cardUsedForBuilding = true;
            assignedCards.push_back(id);
        }
    }
}

void Building::assignCards(const std::vector<int>& cardIds, Action onSuccess, FailureCallback onFailure) const
{
    const auto take = [cardIds, onSuccess, type = buildingType](const Json& data) {
        if (Building* building = mainPlayer.building(type))
            building->replaceWorkers(cardIds);
        mainPlayer.restCards(data["removed_cards"]);
        callIfSet(onSuccess);
    };
    // The bank has a code only for its upgrades.
    const int code = buildingType == BuildingType::bank ? 0 : Buildings::typeCode(buildingType);
    // The ids travel as one text that holds a JSON array, such as "[4,7]".
    network.request({.path = API_AssignCards,
                     .body = {{"type", code}, {"cards", Json::from(cardIds).dump()}},
                     .onFailure = onFailure,
                     .onReply = take});
}

std::int64_t Building::benefitWithAssignedCards(const std::vector<int>& cardIds) const
{
    // Cards that are no longer the player's add nothing. The workers passed here needn't be
    // assigned, so a choice can be valued before it is sent.
    std::vector<CardWithPower> workers;
    for (const int id : cardIds)
        if (const UserCard* card = mainPlayer.card(id))
            workers.push_back({card->base(), card->power});
    return Buildings::benefitOfWorkers(Constants, buildingType, workers, mainPlayer.heroSet, gameData.baseHeroItems());
}
