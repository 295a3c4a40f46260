/*
 * Handles upgrades of buildings, the cards that work in them, the mine's gold, the bank and the
 * purchase of potion. A building's level is reached through a pointer into either the account or
 * the loaded tribe record, so that one upgrade routine serves both. The handlers change the
 * account without saving it, whereas upgrade() saves the tribe itself. Computer chiefs build by
 * sending the same upgrade request as a player, and so pass the same checks.
 */
#include "rules/Buildings.h"
#include "core/Endpoints.h"
#include "core/Tuning.h"
#include "features/home/HomeEndpoints.h"
#include "rules/Rewards.h"
#include "server/Account.h"
#include "server/Captcha.h"
#include "server/ComputerPlayers.h"
#include "server/Presence.h"
#include "server/Prices.h"
#include "server/Tribes.h"

// The mine, the bank, the potion lab, and the levels and workers of all buildings.
namespace standin {

namespace {

constexpr Seconds pauseBetweenBuildings = 8 * hour;

// Null if the building is a tribe's and there is no tribe.
int* levelOf(BuildingType type, Account& account, std::optional<TribeRecord>& tribe)
{
    // The pointer leads into `tribe` or `account` themselves. It holds only as long as the caller
    // keeps that object and doesn't assign a new one to it.
    if (Buildings::belongsToTribe(type))
        return tribe ? tribe->buildingLevel(type) : nullptr;
    return type == BuildingType::gold ? &account.mine.level : &account.bank.level;
}

// A tribe's buildings begin at level 0, a player's own at 1.
std::optional<Refusal> checkHasBuilding(BuildingType type, const int* level)
{
    if (!level)
        return Refusal{ErrorCode::NotInTribe};
    if (*level == 0 && !Buildings::belongsToTribe(type))
        return Refusal{ErrorCode::NoSuchBuilding};
    return {};
}

// The cooldown building shortens every member's rests. Without his position, the news takes in nobody who has just
// left.
void tellMatesOfUpgrade(Call& call, const Account& builder, const TribeRecord& tribe)
{
    const Json news{{"push_message_type", "tribe_join"},
                    {"tribe", Json{{"id", tribe.id},
                                   {"gold", tribe.gold},
                                   {"defense_building_level", tribe.defenseLevel},
                                   {"offense_building_level", tribe.offenseLevel},
                                   {"cooldown_building_level", tribe.cooldownLevel},
                                   {"mainhall_building_level", tribe.mainhallLevel}}}};
    // The builder is left out, as he gets the new figures in his reply. The news is made from the
    // record in memory, which upgrade() saves only afterwards.
    for (const Account& mate : membersOf(call, tribe.id))
        if (mate.id != builder.id)
            call.publish(channelOf(mate.id), news);
}

// Any member may upgrade a tribe's building, out of the tribe's gold.
Answer upgrade(Call& call, Account& account)
{
    const auto type = Buildings::typeWithCode(call.body["type"].integer());
    if (!type)
        return Refusal{ErrorCode::Inconsistency};
    auto tribe = account.tribe(call);
    int* level = levelOf(*type, account, tribe);
    if (const auto refusal = checkHasBuilding(*type, level))
        return *refusal;
    const bool isOfTribe = Buildings::belongsToTribe(*type);
    // There is a tribe at this point, or checkHasBuilding() would have refused. The client names
    // the tribe it has shown, so that somebody who has since changed tribes doesn't spend the new
    // one's gold.
    if (isOfTribe && call.body["tribe_id"].integer() != tribe->id)
        return Refusal{ErrorCode::NotInTribe};

    // A mate may have been quicker. Nobody then pays for the next level, whose price this player hasn't seen.
    if (call.body["level"].integer(*level + 1) > *level) {
        // A player who sees level 3 asks for 4. If a mate has already brought it to 4, this block
        // is skipped, nothing is paid, and the reply just tells the current level. A request
        // without a level is for the next one.
        const auto cost = Buildings::upgradeCost(call.tuning, *type, *level);
        if (!cost)
            return Refusal{ErrorCode::BuildingAtTopLevel};
        if (isOfTribe && tribe->gold < *cost)
            return Refusal{ErrorCode::TribeLacksGold};
        // The gold leaves exactly one purse, and the level rises only after that. If payGold()
        // fails, the level is still the old one.
        if (isOfTribe)
            tribe->gold -= *cost;
        else if (!account.payGold(*cost))
            return Refusal{ErrorCode::NotEnoughGold};
        ++*level;
        if (isOfTribe)
            tellMatesOfUpgrade(call, account, *tribe);
    }
    Json state{{"player_gold", account.gold}, {"level", *level}};
    if (isOfTribe) {
        call.database.save(*tribe);
        state.set("tribe_gold", tribe->gold);
    }
    return state;
}

std::optional<Refusal> checkWorker(const Call& call, Account& account, int cardId, BuildingType type)
{
    const OwnedCard* card = account.card(cardId);
    // A card that already works here may stay. It would fail the test for free cards below, though
    // the new list merely keeps it.
    if (card && card->workplace == type)
        return {};
    if (const auto refusal = account.checkFree({cardId}))
        return refusal;
    // `card` can be null until checkFree() has passed, so the cooldown has to be asked for after
    // it.
    if (account.cooldownOf(call, *card) > 0)
        return Refusal{ErrorCode::CardResting};
    return {};
}

// The list takes the place of the building's workers. Those who leave begin to rest.
Answer assignCards(Call& call, Account& account)
{
    const auto type = Buildings::typeWithCode(call.body["type"].integer());
    const auto ids = readIdList(call.body["cards"]);
    if (!type || !ids)
        return Refusal{ErrorCode::Inconsistency};
    auto tribe = account.fortOwner(call);
    const int* level = levelOf(*type, account, tribe);
    if (const auto refusal = checkHasBuilding(*type, level))
        return *refusal;
    if (std::ssize(*ids) > Buildings::cardSlots(call.tuning, *type, *level))
        return Refusal{ErrorCode::NoRoomForCards};
    // The whole list is checked before the first card moves.
    for (const int id : *ids)
        if (const auto refusal = checkWorker(call, account, id, *type))
            return *refusal;

    // The mine is settled while the old workers are still in place, so that the time until now
    // isn't reckoned with the new ones.
    if (type == BuildingType::gold)
        account.settleMine(call);
    const int freeBefore = account.freeCardCount();
    Json removed = Json::array();
    // If 1 and 2 work here and the list is 2 and 3, then 3 comes in, 2 stays without a new rest,
    // and 1 leaves and is reported as removed. An empty list sends all of them away.
    for (auto& [id, card] : account.cards) {
        if (std::ranges::count(*ids, id) > 0) {
            card.workplace = type;
        } else if (card.workplace == type) {
            card.workplace.reset();
            card.lastUsedAt = call.now;
            removed.push({{"id", id}, {"last_used_at", call.now}});
        }
    }
    // Whoever had more free cards than a deck may go down to a full deck. Whoever had fewer may
    // exchange or withdraw workers, but not end up with fewer free cards than before. The count
    // needs the cards as changed, so a refusal here relies on the caller to drop the account
    // unsaved.
    if (account.freeCardCount() < std::min(freeBefore, Account::deckSize))
        return Refusal{ErrorCode::TooFewCardsLeft};
    return {{"removed_cards", removed}};
}

// Clients also ask when there is nothing to collect.
Answer collectGold(Call& call, Account& account)
{
    if (account.mine.level == 0)
        return Refusal{ErrorCode::NoSuchBuilding};
    account.settleMine(call);
    // Takes the stock and empties it in one step, so the same gold can't be collected twice. An
    // empty mine gives 0 and an ordinary reply.
    const std::int64_t collected = std::exchange(account.mine.stock, 0);
    account.gold += collected;
    return {{"player_gold", account.gold},
            {"collected_gold", collected},
            {"last_gold_collect_at", call.now},
            {"gold_collection_allowed", true}};
}

Answer bankStatement(const Account& account)
{
    return {{"player_gold", account.gold}, {"bank_account_balance", account.bank.balance}};
}

Answer depositToBank(Call& call, Account& account)
{
    Bank& bank = account.bank;
    if (bank.level == 0)
        return Refusal{ErrorCode::NoSuchBuilding};
    if (bank.balance >= Buildings::capacity(call.tuning, BuildingType::bank, bank.level))
        return Refusal{ErrorCode::BankFull};
    // All the gold that the player carries is offered. What he pays and what reaches his balance
    // are two figures, and each has to be used on its own side. If nothing would be credited, the
    // test below stops before payGold() takes anything.
    const auto [paid, credited] = Buildings::deposit(call.tuning, bank.level, bank.balance, account.gold);
    if (credited == 0 || !account.payGold(paid))
        return Refusal{ErrorCode::NotEnoughGold};
    bank.balance += credited;
    return bankStatement(account);
}

Answer withdrawFromBank(Call& call, Account& account)
{
    const auto amount = readAmount(call.body["amount"]);
    if (account.bank.level == 0)
        return Refusal{ErrorCode::NoSuchBuilding};
    if (!amount)
        return Refusal{ErrorCode::BadAmount};
    // The whole balance may be withdrawn, down to 0.
    if (*amount > account.bank.balance)
        return Refusal{ErrorCode::NotEnoughInBank};
    account.bank.balance -= *amount;
    account.gold += *amount;
    return bankStatement(account);
}

Answer fillPotion(Call& call, Account& account)
{
    if (account.level < call.tuning.UnlockLevel_Potions)
        return Refusal{ErrorCode::LevelTooLow, {call.tuning.UnlockLevel_Potions}};
    const int room = Rewards::potionRoom(call.tuning, account.potion);
    // Without an amount, the potion is filled up to the limit.
    const auto amount = call.body.has("amount") ? readAmount(call.body["amount"]) : room;
    if (!amount)
        return Refusal{ErrorCode::BadAmount};
    // The room has to be tested by itself: without an amount, the amount equals the room, and a
    // full store would pass as a purchase of 0.
    if (room <= 0 || *amount > room)
        return Refusal{ErrorCode::NoRoomForPotion};
    if (!account.payGold(*amount * Prices::potion))
        return Refusal{ErrorCode::NotEnoughGold};
    // The cast loses nothing, because the amount is no larger than `room`, which is an int.
    account.potion += int(*amount);
    return {{"gold", account.gold}, {"potion_number", account.potion}};
}

// A chief who asks for gold also spends it, on the cheapest building. He does it while no person of his tribe could be
// looking at the price, and leaves half of the chest to them.
void buildForTribes(Call& call, Seconds)
{
    // Only tribes with at least one person in them are collected, so those made up of computer
    // players alone don't build here. One person online is enough to take his tribe out again.
    std::set<int> tribeIds;
    for (const Account& person : call.database.where<Account>("is_computer", false))
        tribeIds.insert(person.tribeId);
    for (const Account& person : peopleOnline(call))
        tribeIds.erase(person.tribeId);
    for (const int id : tribeIds) {
        auto tribe = call.database.find<TribeRecord>(id);
        const auto chief = tribe ? chiefOf(call, *tribe) : std::nullopt;
        if (!chief || !chief->isComputer)
            continue;
        // The map sorts by price, so its first entry is the cheapest. At equal prices the type
        // that comes later in the list replaces the earlier one. Buildings at their top level have
        // no price and stay out.
        std::map<std::int64_t, BuildingType> types;
        for (const BuildingType type :
             {BuildingType::mainhall, BuildingType::cooldown, BuildingType::defensive, BuildingType::offensive})
            if (const auto cost = Buildings::upgradeCost(call.tuning, type, *tribe->buildingLevel(type)))
                types[*cost] = type;
        // With 1000 gold in the chest, a building for 500 is begun, and one for 501 has to wait.
        // The request names no level, so upgrade() takes it as one for the next.
        if (!types.empty() && types.begin()->first <= tribe->gold / 2)
            actAs(call, chief->id, withAccount(upgrade),
                  {{"type", Buildings::typeCode(types.begin()->second)}, {"tribe_id", id}});
    }
}

} // namespace

void addBuildings(Routes& routes)
{
    routes.post(API_UpgradeBuilding, withAccount(upgrade));
    routes.post(API_AssignCards, withAccount(assignCards));
    routes.post(API_CollectGold, behindCaptcha(withAccount(collectGold)));
    routes.post(API_DepositToBank, withAccount(depositToBank));
    routes.post(API_WithdrawFromBank, withAccount(withdrawFromBank));
    routes.post(API_PLAYER_FILL_POTION, withAccount(fillPotion));
    // A run raises at most one building by one level in each tribe, so a rich tribe's chest is
    // spent over several runs.
    routes.habit("build for tribes", pauseBetweenBuildings, buildForTribes);
}

} // namespace standin
