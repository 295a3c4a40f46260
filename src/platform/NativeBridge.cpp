/*
 * Plays sign-in, store, tournament and advert services for the game. A call is noted first; its
 * answer is then posted to `answers_` and comes out later through a signal or the caller's
 * handler, which must be connected by then. Whether `practice_` is null decides what is said: with
 * the practice phone the player settles sign-ins, purchases and adverts, without it a refusal is
 * sent or nothing at all. Requests come by reference, so whatever an answer needs is copied out
 * before it is posted.
 */
#include "platform/NativeBridge.h"

#include "platform/Platform.h"
#include "platform/practice/PracticePhone.h"

namespace {

constexpr std::size_t keptCalls = 100;

// The numbers that the advert signals carry. 1 stands both for an advert that has been cached and
// for one watched to its end.
constexpr int chartboostSuccess = 1;
constexpr int chartboostHasNoAdvert = 0;
constexpr int chartboostClosedEarly = -3;
constexpr int unityAdsUnavailable = -1;

// A failed sign-in passes no account, so "status" 0 is all that its text holds.
std::string withStatus(bool hasWorked, Json account = {})
{
    return account.set("status", int(hasWorked)).dump();
}

// The practice store's receipt is its token too.
std::string purchaseData(const std::string& receipt, bool isSubscription)
{
    // Here the data is the bare receipt and no JSON, so whoever reads it has to know the store
    // before parsing.
    if (platform.settings.storeType == "samsung")
        return receipt;
    return Json{{isSubscription ? "recipt" : "receipt", receipt}, {"purchaseToken", receipt}}.dump();
}

} // namespace

void NativeBridge::note(std::string function, Json request)
{
    calls_.push_back({std::move(function), std::move(request)});
    // The 101st call pushes out the first, which keeps the list from growing through a long run.
    if (calls_.size() > keptCalls)
        calls_.pop_front();
}

std::string NativeBridge::askForId(std::string function, Json request)
{
    note(std::move(function), std::move(request));
    // The caller takes its answer from the return value, so nothing is posted and the practice
    // phone isn't asked.
    return {};
}

void NativeBridge::crispSDK(const Json& request)
{
    note("crispSDK", request);
    // Other operations are noted and get no answer.
    if (request["operation"].text() == "OpenChatBox")
        answers_.post([this] { supportChatUnavailable.emit(); });
}

void NativeBridge::signIn(std::function<void(Json)> onSignedIn, Action onCancel)
{
    // Both handlers are copied into the answer, since the caller's own may be gone when it runs.
    // Without the practice phone a sign-in ends as if it had been cancelled.
    answers_.post([=, this] { practice_ ? practice_->signIn(onSignedIn, onCancel) : onCancel(); });
}

void NativeBridge::initCon()
{
    note("initCon");
    signIn([this](Json account) { getUserInformationCallback.emit(account.dump()); },
           [this] { googleCancelCallback.emit(); });
}

void NativeBridge::signInGoogle()
{
    note("signInGoogle");
    // `onSignIn_` is read when the answer runs, so a handler that `initGoogle` sets in between is
    // the one called.
    signIn([this](Json account) { callIfSet(onSignIn_, withStatus(true, account)); },
           [this] { callIfSet(onSignIn_, withStatus(false)); });
}

void NativeBridge::signOutGoogle(AccountHandler onSignOut)
{
    note("signOutGoogle");
    answers_.post([this, onSignOut] { callIfSet(onSignOut, withStatus(practice_ != nullptr)); });
}

void NativeBridge::purchasePackageWithId(const std::string& id, const std::string& bundleID, bool isSubscription)
{
    note("purchasePackageWithId", {{"id", id}, {"bundleID", bundleID}});
    // A receipt becomes the data. Without one, an error text means failure and an empty one that
    // the player backed out. `isSubscription` picks the signal, so listeners of the other hear
    // nothing.
    const auto report = [=, this](const PracticePhone::Checkout& end) {
        (isSubscription ? subscriptionCallback : purchaseCallback)
            .emit({.productId = id,
                   .data = end.receipt ? std::optional(purchaseData(*end.receipt, isSubscription)) : std::nullopt,
                   .bundleID = bundleID,
                   .error = end.error});
    };
    // With no store the checkout holds an error and no receipt, and takes the same way through
    // `report` as a real end.
    answers_.post([=, this] { practice_ ? practice_->sell(id, report) : report({.error = noStoreApplication}); });
}

void NativeBridge::consumePurchase(const std::string& token)
{
    note("consumePurchase", token);
    answers_.post([this] { consumePurchaseCallback.emit(practice_ != nullptr); });
}

void NativeBridge::checkSubscriptionWithId(const std::string& id, const std::string& bundleID,
                                           std::function<void(bool)> checkSubscriptionCallback)
{
    note("checkSubscriptionWithId", {{"id", id}, {"bundleID", bundleID}});
    // False even with the practice phone, whatever has been bought there.
    answers_.post([=] { callIfSet(checkSubscriptionCallback, false); });
}

void NativeBridge::myketGameHub(const Json& request)
{
    note("myketGameHub", request);
    // Whatever isn't "Init" is answered as a request for the player's id.
    const bool isInit = request["operation"].text() == "Init";
    answers_.post([this, isInit] {
        if (!practice_)
            return myketGamehubCallback.emit(isInit ? "devApiNotSupported" : "gameIdFailed", "");
        isInit ? myketGamehubCallback.emit("devApiSupported", "")
               : myketGamehubCallback.emit("gameIdSucceeded", PracticePhone::storePlayerId());
    });
}

void NativeBridge::tapsellConnector(const Json& request)
{
    note("tapsellConnector", request);
    // A request that names no placement keeps the last one, so showing an advert can leave it out
    // after preparing it.
    tapsellPlacement_ = request["placementId"].text(tapsellPlacement_);
    answers_.post([this, operation = request["operation"].text()] { answerForTapSell(operation); });
}

void NativeBridge::answerForTapSell(const std::string& operation)
{
    // Reads the placement when the event is sent, not when it was asked for. The advert's callback
    // below takes a copy of this function, as it can run after the method has returned.
    const auto tell = [this](const char* event, const char* param = "") {
        tapsellSetCallback.emit(event, tapsellPlacement_, param);
    };
    if (operation == "Initialize")
        return tell(practice_ ? "onInitializeSuccess" : "onInitializeFailed");
    // Any operation besides "Initialize" and "ShowAd" counts as preparing an advert.
    if (operation != "ShowAd")
        return practice_ ? tell("onRewardedVideoResponse", "practice") : tell("onPrepareError");
    if (!practice_)
        return tell("onShowError");

    tell("onOpened");
    practice_->playAdvert([tell](bool isWatched) {
        // The reward goes out before the closing. An advert watched to the end gives onOpened,
        // onRewarded, onClosed; one broken off gives onOpened, onClosed.
        if (isWatched)
            tell("onRewarded");
        tell("onClosed");
    });
}

// This network says nothing when it has no advert.
void NativeBridge::adiveryConnector(const Json& request)
{
    note("adiveryConnector", request);
    // The call has been noted by now. Leaving here also lets the posted answer use `practice_`
    // without a check.
    if (!practice_)
        return;
    // The placement is copied, so each answer keeps that of its own request even if another comes
    // in between.
    const auto tell = [this, placement = request["placementId"].text()](const char* event, const char* param = "") {
        adiverySetCallback.emit(event, placement, param);
    };
    answers_.post([this, tell, operation = request["operation"].text()] {
        if (operation == "PrepareRewardedAd") {
            tell("onRewardedAdLoaded");
        } else if (operation == "ShowAd") {
            tell("onRewardedAdShown");
            // A single event ends the advert, and its parameter says whether it was watched.
            practice_->playAdvert([tell](bool isWatched) { tell("onRewardedAdClosed", isWatched ? "true" : "false"); });
        }
    });
}

void NativeBridge::chartboostCacheAd()
{
    note("chartboostCacheAd");
    answers_.post([this] { chartboostCacheAdCallback.emit(practice_ ? chartboostSuccess : chartboostHasNoAdvert); });
}

void NativeBridge::chartboostShowAd()
{
    note("chartboostShowAd");
    // Gives 1 for a watched advert and -3 for one broken off. Without the practice phone this
    // isn't reached, and 0 is sent instead.
    const auto onEnd = [this](bool isWatched) {
        chartboostShowAdCallback.emit(isWatched ? chartboostSuccess : chartboostClosedEarly);
    };
    answers_.post([this, onEnd] {
        practice_ ? practice_->playAdvert(onEnd) : chartboostShowAdCallback.emit(chartboostHasNoAdvert);
    });
}

void NativeBridge::unityAdsDo(const Json& request)
{
    note("unityAdsDo", request);
    // -1 with or without the practice phone, whatever the operation.
    answers_.post([this] { unityAdsCallback.emit(unityAdsUnavailable); });
}
