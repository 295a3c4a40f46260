/*
 * Sends the requests of the mine, the bank and the potion lab, and copies the replies into
 * `mainPlayer`. Each call gives `network` a handler that writes the new figures first and runs the
 * caller's callback last, so the callback already finds them in place. Deposits and withdrawals
 * share one such handler.
 */
#include "features/home/HomeCalls.h"

#include "core/Analytics.h"
#include "core/Endpoints.h"
#include "core/Network.h"
#include "features/home/HomeEndpoints.h"
#include "model/Player.h"

namespace {

auto takeBankStatement(Action then)
{
    return [then](const Json& data) {
        data["player_gold"].into(mainPlayer.gold);
        // The player may have no bank building; the gold is still taken then, and the balance is
        // passed over.
        if (mainPlayer.bankBuilding)
            data["bank_account_balance"].into(mainPlayer.bankBuilding->gold);
        callIfSet(then);
    };
}

} // namespace

void collectGold(std::function<void(std::int64_t)> onSuccess, FailureCallback onFailure)
{
    Analytics::logEvent("Collect Mine Gold Called");
    const auto take = [=](const Json& data) {
        // Has to come before the gold is overwritten, or the old amount is lost.
        mainPlayer.previousGoldAmount = mainPlayer.gold;
        data["player_gold"].into(mainPlayer.gold);
        data["last_gold_collect_at"].into(mainPlayer.lastGoldCollectAt);
        mainPlayer.goldCollectionAllowed = data["gold_collection_allowed"].boolean();
        // A reply without a time leaves the last known one standing.
        if (const auto time = data["gold_collection_allowed_at"].asInteger())
            mainPlayer.goldCollectionAllowedAt = time;
        data["gold_collection_extraction"].into(mainPlayer.goldCollectionExtraction);
        callIfSet(onSuccess, data["collected_gold"].int64());
    };
    network.request({.path = API_CollectGold,
                     .onFailure = onFailure,
                     .onReply = take,
                     .required = {"player_gold", "last_gold_collect_at", "collected_gold"}});
}

void depositToBank(Action onSuccess, FailureCallback onFailure)
{
    network.request({.path = API_DepositToBank,
                     .onFailure = onFailure,
                     .onReply = takeBankStatement(onSuccess),
                     .required = {"player_gold", "bank_account_balance"}});
}

void withdrawFromBank(std::int64_t amount, Action onSuccess, FailureCallback onFailure)
{
    network.request({.path = API_WithdrawFromBank,
                     .body = {{"amount", amount}},
                     .onFailure = onFailure,
                     .onReply = takeBankStatement(onSuccess)});
}

void fillPotion(std::optional<int> amount, Action onSuccess, FailureCallback onFailure)
{
    const auto take = [=](const Json& data) {
        // Checked before anything is written, so an incomplete reply leaves the gold and the
        // potions as they were and counts as a failure.
        if (!data.hasAll({"gold", "potion_number"}))
            return callIfSet(onFailure, incompleteReply());
        data["gold"].into(mainPlayer.gold);
        data["potion_number"].into(mainPlayer.potionAmount);
        callIfSet(onSuccess);
    };
    // An amount is sent whenever one is given, even 0; otherwise the body is an empty `Json`.
    network.request({.path = API_PLAYER_FILL_POTION,
                     .body = amount ? Json{{"amount", *amount}} : Json(),
                     .onFailure = onFailure,
                     .onReply = take});
}
