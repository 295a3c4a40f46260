/*
 * Keeps the parts of the player's state in step as cards, level and tribe change. Cards, heroes,
 * hero items and buildings name each other by id, so a change to one has to be carried to the
 * others here. `building` is the common way to a workplace and gives null where there is none,
 * which its callers have to check. Time limits are measured by the server's clock.
 */
#include "model/Player.h"

#include "base/Log.h"
#include "core/Constants.h"
#include "core/ServerTime.h"
#include "data/GameData.h"
#include "model/Settings.h"
#include "platform/Digest.h"
#include "rules/Buildings.h"
#include "ui/Wallet.h"

Player::Player()
{
    // The wallet gets functions, not values, so it reads the player as he is at each call and
    // needs no update after a change. Without a tribe its gold is 0, and a level below 1 is given
    // as 1.
    wallet = {.gold = [this] { return gold; },
              .nectar = [this] { return nectar; },
              .tribeGold = [this] { return tribe ? std::int64_t(tribe->gold) : 0; },
              .rollingGold = [this] { return rollingGold; },
              .level = [this] { return std::max(level, 1); },
              .hasActiveHero = [this] { return activeHeroID != 0; },
              .isShowingTutorial = [] { return settings[Setting::isShowingTutorial].boolean(); },
              .bgMusicEnabled = [] { return settings[Setting::bgMusicEnabled].boolean(true); }};
}

void Player::reset()
{
    // Only the base part is replaced, so `tribeChanged` keeps its listeners when the account goes.
    static_cast<PlayerState&>(*this) = {};
}

Building* Player::building(BuildingType type)
{
    // The pointers lead into the player's own optionals. They end when the building is reset or
    // the tribe is replaced, so don't keep them across `changeTribe`.
    switch (type) {
    case BuildingType::gold: return goldBuilding ? &*goldBuilding : nullptr;
    case BuildingType::bank: return bankBuilding ? &*bankBuilding : nullptr;
    case BuildingType::offensive: return tribe ? &tribe->buildings.offense : nullptr;
    case BuildingType::defensive: return tribe ? &tribe->buildings.defense : nullptr;
    case BuildingType::cooldown: return tribe ? &tribe->buildings.cooldown : nullptr;
    case BuildingType::mainhall: return tribe ? &tribe->buildings.mainhall : nullptr;
    }
    return nullptr;
}

const UserCard& Player::addCard(UserCard card)
{
    card.applyPowerBoostToCard();
    card.setLastUsageDate(card.lastUsageDate);
    if (!isSeenCardWithId(card.baseId))
        collection.push_back(card.baseId);
    if (card.base().isHero) {
        // A hero who is there already keeps his entry, with the items he wears, when another card
        // of his kind comes.
        heroSet.try_emplace(card.baseId, Hero{.id = card.baseId, .cardId = card.id});
        heroMaxRarity = std::max(heroMaxRarity, card.base().rarity);
        // 0 stands for no active hero, so the first one to come takes the place.
        if (activeHeroID == 0)
            activeHeroID = card.baseId;
    }
    // A card with the same id is replaced.
    return cards[card.id] = card;
}

void Player::removeCard(int cardId)
{
    const UserCard* lost = card(cardId);
    if (!lost)
        return;
    // The erase tells whether the card's kind was among the heroes; for a plain card the steps
    // inside are skipped.
    if (heroSet.erase(lost->baseId) > 0) {
        for (auto& [itemId, item] : heroItems)
            if (item.assignedHeroID == lost->baseId)
                item.assignedHeroID = 0;
        if (activeHeroID == lost->baseId)
            activeHeroID = 0;
    }
    using enum BuildingType;
    for (const BuildingType type : {gold, offensive, defensive, cooldown})
        if (Building* workplace = building(type))
            std::erase(workplace->assignedCards, cardId);
    // Comes last, because `lost` points into `cards` and its `baseId` is read until then.
    cards.erase(cardId);
}

int Player::numberOfAvailableCards() const
{
    return int(std::ranges::count_if(
        cards, [](const auto& entry) { return !entry.second.isUnavailable() && !entry.second.cardUsedForBuilding; }));
}

bool Player::isSeenCardWithId(int baseId) const
{
    return std::ranges::find(collection, baseId) != collection.end();
}

bool Player::haveCardWithId(int baseId) const
{
    return std::ranges::any_of(cards, [baseId](const auto& entry) { return entry.second.baseId == baseId; });
}

std::vector<int> Player::markCardsAsUsed(const Json& records)
{
    std::vector<int> ids;
    for (const Json& record : records.items()) {
        if (UserCard* used = card(record["id"].integer())) {
            used->cardUsedForBuilding = true;
            ids.push_back(used->id);
        } else {
            log("Skipped a working card that the player doesn't own:", record["id"].integer());
        }
    }
    return ids;
}

void Player::restCards(const Json& records)
{
    for (const Json& record : records.items())
        if (UserCard* resting = card(record["id"].integer()))
            resting->setLastUsageDate(record["last_used_at"].int64(resting->lastUsageDate));
}

void Player::reachLevel(int newLevel)
{
    const int oldLevel = std::exchange(level, newLevel);
    // The level is already the new one here. Prices are worked out again only when the step
    // changes the multiplier.
    if (Constants.getShopMultiplier(level) != Constants.getShopMultiplier(oldLevel))
        gameData.priceBoosts(level, nectarPrice);
    // A tribe that `isInTribe` doesn't count is the newcomers' room, so a real tribe's forts are
    // never cleared here.
    if (!tribe || isInTribe() || Buildings::lendsFort(Constants, level))
        return;
    for (Building* fort : {&tribe->buildings.offense, &tribe->buildings.defense}) {
        // The workers have to go while the fort still lists them; the next line leaves it nothing
        // but its type.
        fort->replaceWorkers({});
        *fort = {fort->buildingType};
    }
}

void Player::updatePlayerGoldBuilding()
{
    // A mine that is there already stays untouched, so this may be called again at any time.
    if (!goldBuilding && level >= Constants.UnlockLevel_Mine)
        goldBuilding = Building{.buildingType = BuildingType::gold, .level = 1};
}

void Player::updatePlayerBankBuilding()
{
    if (!bankBuilding && level >= Constants.UnlockLevel_Mine)
        bankBuilding = Building{.buildingType = BuildingType::bank, .level = 1};
}

void Player::updateGoldCollection()
{
    // With exactly 0 seconds left the stop still holds; it ends at -1. Without a known end it
    // stays until a reply changes it.
    if (goldCollectionAllowed || !goldCollectionAllowedAt || secondsLeft(*goldCollectionAllowedAt) >= 0)
        return;
    goldCollectionAllowed = true;
    goldCollectionExtraction = 0;
}

void Player::changeTribe(std::optional<Tribe> newTribe, TribePosition position)
{
    // Looks the forts up at each call, so the same function reaches the old tribe's workers before
    // the move and the new one's after it.
    const auto workers = [this](const auto& then) {
        for (Building* fort : {building(BuildingType::offensive), building(BuildingType::defensive)})
            for (const int id : fort ? fort->assignedCards : std::vector<int>())
                if (UserCard* worker = card(id))
                    then(*worker);
    };
    // Has to run before `tribe` is overwritten, for the lists of the old workers go with it.
    workers([](UserCard& worker) {
        worker.cardUsedForBuilding = false;
        worker.setLastUsageDate(serverNow());
    });
    tribe = std::move(newTribe);
    positionInTribe = position;
    // Cards that the new tribe's forts list are at work from the start. Without a tribe this does
    // nothing.
    workers([](UserCard& worker) { worker.cardUsedForBuilding = true; });
    // A tribe's cooldown building shortens every rest.
    UserCard::updateCooldownForAllCards();
    // Sent last, so that listeners find the new tribe, position and cooldowns in place.
    tribeChanged.emit();
}

Seconds Player::bonusRemainingTime() const
{
    // An hour that ended 5 seconds ago gives 0, not -5.
    return bonusEndTime ? std::max<Seconds>(secondsLeft(*bonusEndTime), 0) : 0;
}

std::string Player::check() const
{
    return md5Hex(toText(q));
}
