/*
 * Sends the requests for a gift code, the wheel and the two page rewards, and writes the reply's
 * balances into `mainPlayer`. That happens before the caller's callback, so a screen that redraws
 * from there reads the new amounts. The page rewards share one helper and differ in their endpoint
 * and their logged event. A failure goes straight to `onFailure`.
 */
#include "features/rewards/RewardCalls.h"

#include "core/Analytics.h"
#include "core/Constants.h"
#include "core/Network.h"
#include "core/ServerTime.h"
#include "features/rewards/RewardEndpoints.h"
#include "model/Player.h"
#include "rules/Rewards.h"

namespace {

void claimPageReward(std::string_view path, Action onSuccess, FailureCallback onFailure)
{
    const auto take = [=](const Json& data) {
        data["player_gold"].into(mainPlayer.gold);
        callIfSet(onSuccess);
    };
    network.request({.path = path, .onFailure = onFailure, .onReply = take});
}

} // namespace

void redeemRewardCode(const std::string& code, std::function<void(const Gift&)> onSuccess, FailureCallback onFailure)
{
    const auto take = [=](const Json& data) {
        // The first three values replace the player's totals. The `added_` ones just tell the
        // caller what the gift was, and must not be added on top.
        data["gold"].into(mainPlayer.gold);
        data["nectar"].into(mainPlayer.nectar);
        data["potion"].into(mainPlayer.potionAmount);
        Gift gift{data["added_gold"].asInteger(), data["added_nectar"].asInteger()};
        data["added_potion"].into(gift.addedPotion);
        callIfSet(onSuccess, gift);
    };
    network.request({.path = API_RedeemGift, .body = {{"code", code}}, .onFailure = onFailure, .onReply = take});
}

void turnTheWheel(std::function<void(const WheelResult&)> onSuccess, FailureCallback onFailure)
{
    const auto take = [=](const Json& data) {
        data["gold"].into(mainPlayer.gold);
        data["nectar"].into(mainPlayer.nectar);
        WheelResult result;
        data["won_prize_number"].into(result.wonPrizeIndex);
        data["prizes"].into(result.prizes);
        // A server that names no time opens the box again after a day.
        mainPlayer.chanceBoxOpenningTime = serverNow() + Rewards::chanceBoxRest;
        // Has to come after the default above, which would otherwise overwrite the time that the
        // server names.
        data["wheel_of_fortune_opens_in"].into(mainPlayer.chanceBoxOpenningTime);
        callIfSet(onSuccess, result);
    };
    network.request({.path = API_TURN_THE_WHEEL,
                     .body = {{"store", Constants.StoreID}, {"check", mainPlayer.check()}},
                     .onFailure = onFailure,
                     .onReply = take});
}

void claimFBReward(Action onSuccess, FailureCallback onFailure)
{
    Analytics::logEvent("Collect FB Reward Called");
    claimPageReward(API_ClaimFBReward, std::move(onSuccess), std::move(onFailure));
}

void claimInstagramReward(Action onSuccess, FailureCallback onFailure)
{
    Analytics::logEvent("Collect Instagram Reward Called");
    claimPageReward(API_ClaimInstagramReward, std::move(onSuccess), std::move(onFailure));
}
