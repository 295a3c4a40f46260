#pragma once

#include "base/Json.h"
#include "platform/LateAnswers.h"

#include <deque>

class PracticePhone;

// The application's native modules, reached as `zarnNative`. Without the practice phone this stand-in answers as a
// phone does that has no store application, no account service and no adverts. A `request` names its "operation"; the
// answers come through the signals, a frame later or when the player has answered.
class NativeBridge {
public:
    struct Call {
        std::string function;
        Json request;
    };

    struct PurchaseResult {
        std::string productId{};
        // Nothing if the purchase has failed, or the player has backed out. Then there is no error either.
        std::optional<std::string> data{};
        std::string bundleID{};
        std::string error{};
        std::string signature{};
    };

    // The event, the placement and a parameter.
    using AdvertEvents = Signal<const std::string&, const std::string&, const std::string&>;

    NativeBridge(LateAnswers& answers, PracticePhone* practice) : answers_(answers), practice_(practice) {}

    // The latest calls, oldest first.
    const std::deque<Call>& calls() const { return calls_; }

    // The application's life.
    void onStart() { note("onStart"); }
    void onResume() { note("onResume"); }
    void onPause() { note("onPause"); }
    void onExit() { note("onExit"); }
    void EmptyActivityShow() { note("EmptyActivityShow"); }
    void initSwizzle() { note("initSwizzle"); }

    // Analytics, attribution and push. Asked for an id or a token, they have none.
    std::string metrixSDK(const Json& request) { return askForId("metrixSDK", request); }
    std::string tenjingSDK(const Json& request) { return askForId("tenjingSDK", request); }
    std::string appMetricaSDK(const Json& request) { return askForId("appMetricaSDK", request); }
    std::string firebaseSDK(const Json& request) { return askForId("firebaseSDK", request); }
    void onesignalSetExternalId(const Json& request) { note("onesignalSetExternalId", request); }

    // The support chat. There is none, and a request to open it says so.
    void crispSDK(const Json& request);
    Signal<> supportChatUnavailable;

    // The store's rating screen.
    void showCafeBaazaarRatingActivity() { note("showCafeBaazaarRatingActivity"); }

    // The Google account on Android. The account's information is JSON text.
    bool checkGPService() const { return practice_ != nullptr; }
    void initCon();
    Signal<const std::string&> getUserInformationCallback;
    Signal<> googleCancelCallback;

    // The same on Apple devices, where the information's "status" says whether it has worked.
    using AccountHandler = std::function<void(const std::string& information)>;
    void initGoogle(AccountHandler onSignIn) { onSignIn_ = std::move(onSignIn); }
    void signInGoogle();
    void signOutGoogle(AccountHandler onSignOut);

    // Purchases in the Android stores. The error of these words says that the store's application is missing.
    static constexpr char noStoreApplication[] = "Market Issue";
    void purchasePackageWithId(const std::string& id, const std::string& bundleID, bool isSubscription = false);
    Signal<const PurchaseResult&> purchaseCallback;
    Signal<const PurchaseResult&> subscriptionCallback;
    void consumePurchase(const std::string& token);
    Signal<bool> consumePurchaseCallback;
    void checkSubscriptionWithId(const std::string& id, const std::string& bundleID,
                                 std::function<void(bool isActive)> checkSubscriptionCallback);

    // The store's tournaments. The answer is a method's name and its parameter.
    void myketGameHub(const Json& request);
    Signal<const std::string&, const std::string&> myketGamehubCallback;

    // Advert networks. The practice phone has an advert for all but the last.
    void tapsellConnector(const Json& request);
    AdvertEvents tapsellSetCallback;
    void adiveryConnector(const Json& request);
    AdvertEvents adiverySetCallback;
    void chartboostCacheAd();
    Signal<int> chartboostCacheAdCallback;
    void chartboostShowAd();
    Signal<int> chartboostShowAdCallback;
    void unityAdsDo(const Json& request);
    Signal<int> unityAdsCallback;

private:
    void note(std::string function, Json request = {});
    std::string askForId(std::string function, Json request);
    void signIn(std::function<void(Json account)> onSignedIn, Action onCancel);
    void answerForTapSell(const std::string& operation);

    LateAnswers& answers_;
    // Null without the stand-in.
    PracticePhone* practice_;
    std::deque<Call> calls_;
    AccountHandler onSignIn_;
    // Of the advert that was last prepared.
    std::string tapsellPlacement_;
};
