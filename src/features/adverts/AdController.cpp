/*
 * Chooses the network whose advert the player sees next, and fetches his gold once he has watched
 * it. The choice rests on two lists in the player's record: the waterfall goes first, and the
 * random list counts only when nothing in the waterfall is ready. A claim writes the reply into
 * the player before it calls back, so the caller already finds the new gold and sales there.
 */
#include "features/adverts/AdController.h"

#include "core/DesignEvents.h"
#include "core/Network.h"
#include "features/adverts/AdvertEndpoints.h"
#include "features/payments/PurchaseComponent.h"
#include "model/Player.h"
#include "platform/Phone.h"

namespace {

// Counts a claim that the server has accepted. The design event goes out on any platform, the two
// native trackers get theirs on Android and iOS alone.
void reportReward()
{
    constexpr char name[] = "ad_reward";
    sendDesignEvent(name, "value", 1, 1);
    if (!platform.device.isAndroid() && !platform.device.isIOS())
        return;
    const Json event{{"operation", "SendEvent"}, {"eventName", name}, {"eventValue", "1"}};
    zarnNative.tenjingSDK(event);
    zarnNative.appMetricaSDK(event);
}

} // namespace

AdNetwork* Adverts::wrapperOf(Advertisement_Provider provider)
{
    switch (provider) {
    case Advertisement_Provider::TapSell: return &tapSell;
    case Advertisement_Provider::UnityAds: return &unityAds;
    case Advertisement_Provider::Chartboost: return &chartboost;
    case Advertisement_Provider::Admob: return &admob;
    case Advertisement_Provider::Adivery: return &adivery;
    }
    return nullptr;
}

void Adverts::checkAdAvailability(const Action& onReady)
{
    for (AdNetwork* each : std::initializer_list<AdNetwork*>{&tapSell, &adivery, &admob, &unityAds, &chartboost})
        each->checkAdAvailability(onReady);
}

bool Adverts::hasAdvert()
{
    return !readyAmong(mainPlayer.advertisment_providers_waterfall).empty() ||
           !readyAmong(mainPlayer.advertisment_providers_random).empty();
}

std::optional<Advertisement_Provider> Adverts::chooseProvider()
{
    if (const auto ready = readyAmong(mainPlayer.advertisment_providers_waterfall); !ready.empty())
        return ready.front();
    // One that is listed twice is twice as likely.
    if (const auto ready = readyAmong(mainPlayer.advertisment_providers_random); !ready.empty())
        return dice.pick(ready);
    return {};
}

std::vector<Advertisement_Provider> Adverts::readyAmong(std::vector<Advertisement_Provider> providers)
{
    // The list is a copy, so the player's own stays whole. Order and repeats survive: on Android a
    // waterfall of Admob, TapSell leaves TapSell in front, if that is ready, because Admob is
    // allowed on iOS alone.
    std::erase_if(providers, [this](Advertisement_Provider provider) {
        const AdNetwork* listed = wrapperOf(provider);
        return !listed || !listed->isAllowed() || !listed->adIsReady;
    });
    return providers;
}

void Adverts::claimRewardForAd(std::function<void(const Reward&)> onSuccess, FailureCallback onFailure)
{
    const auto take = [onSuccess](const Json& data) {
        reportReward();
        data["gold"].into(mainPlayer.gold);
        // Without a list in the reply, the sales in hand stay.
        if (data["sale_info"].isArray())
            mainPlayer.saleInfo = Sale::readAll(data["sale_info"]);
        const Reward reward{data["added_gold"].int64(), data["has_special_offer"].boolean()};
        // The prices in hand know nothing of the offer.
        if (reward.hasSpecialOffer)
            SKComponent.productList.reset();
        callIfSet(onSuccess, reward);
    };
    network.request({.path = API_CLAIM_AD_REWARD,
                     .body = {{"check", mainPlayer.check()}},
                     .onFailure = onFailure,
                     .onReply = take});
}
