#pragma once

#include "platform/NativeBridge.h"
#include "platform/Platform.h"

#include <set>

// Stand-ins for what a phone's system does around a game. Each answers as a phone without that service does, and keeps
// what it was asked, for tests to look at.

// Reminders for while the game is closed. They are kept, and never shown.
struct LocalNotifications {
    struct Notification {
        // By the device's clock.
        Seconds dueAt = 0;
        std::string text{};
    };

    void schedule(Seconds delay, std::string text)
    {
        scheduled.push_back({platform.wallClock() + delay, std::move(text)});
    }
    void cancelAll() { scheduled.clear(); }

    std::vector<Notification> scheduled;
};

// The Apple store's purchase service.
class StoreService {
public:
    struct Product {
        std::string id{};
        std::string localizedPrice{};
    };

    struct Transaction {
        enum class State { purchased, restored, cancelled, failed };

        State state = State::failed;
        std::string productId{};
        std::string receipt{};
        std::string signature{};
        std::string errorText{};
    };

    explicit StoreService(LateAnswers& answers) : answers_(answers) {}

    bool isAvailable = false;
    bool canLoadProducts = false;
    bool canMakePurchases = false;

    // Answers with those of the products that the store sells.
    void loadProducts(const std::vector<std::string>& ids, std::function<void(const std::vector<Product>&)> onLoaded);
    void purchase(const std::string& productId);
    Signal<const Transaction&> transactionEvent;
    void finishTransaction(const Transaction& transaction) { finished.push_back(transaction.productId); }

    std::vector<Product> productsOnSale;
    std::vector<std::string> finished;

private:
    LateAnswers& answers_;
};

// A web page inside the game's window. There is no browser to draw it, so every page fails to load.
class WebPopup {
public:
    struct Options {
        Rect frame{};
        std::string url{};
        // Asked before each address is loaded. False refuses it and closes the pop-up.
        std::function<bool(const std::string& url)> shouldLoad{};
        std::function<void(const std::string& error)> onError{};
    };

    explicit WebPopup(LateAnswers& answers) : answers_(answers) {}

    void show(Options options);
    // Nothing is reported after this.
    void close();
    // What the page does when a link is followed.
    void navigate(const std::string& url);

    const std::optional<Options>& shown() const { return shown_; }

private:
    LateAnswers& answers_;
    std::optional<Options> shown_;
    Life showing_;
};

// Tells the advertisers which installs they brought.
struct Attribution {
    struct Start {
        std::string appId{};
        std::string developerKey{};
        bool hasUserConsent = false;
    };

    void start(Start options) { started = std::move(options); }
    // The service has given this device none.
    std::string deviceId() const { return {}; }

    std::optional<Start> started;
};

// Counts what players do, by the groups that they are in.
struct GameAnalytics {
    struct Start {
        std::string gameKey{};
        std::string gameSecret{};
        // What each of the three custom dimensions may be set to.
        std::vector<std::string> dimensionValues{};
    };

    void start(Start options) { started = std::move(options); }

    std::optional<Start> started;
    std::string customDimension1;
    std::vector<std::string> designEvents;
};

class Phone {
public:
    enum class Popup { share, activity, mail, rating };

    struct PopupRequest {
        Popup kind = Popup::share;
        std::string subject{};
        std::string message{};
    };

    struct PermissionRequest {
        std::string permission{};
        std::string urgency{};
        std::string rationaleTitle{};
        std::string rationaleDescription{};
        std::string settingsRedirectTitle{};
        std::string settingsRedirectDescription{};
    };

    // Call `answers.deliver()` once a frame.
    LateAnswers answers;

    NativeBridge bridge{answers};
    StoreService store{answers};
    WebPopup webPopup{answers};
    LocalNotifications notifications;
    Attribution attribution;
    GameAnalytics gameAnalytics;

    // Web and mail addresses go to the desktop. No application is installed that takes any other kind.
    bool canOpenURL(std::string_view url) const;
    bool openURL(const std::string& url);
    std::vector<std::string> openedURLs;

    // Only a mail can be shown, by the desktop's mail program.
    bool canShowPopup(Popup kind) const { return kind == Popup::mail; }
    bool showPopup(const PopupRequest& request);
    std::vector<PopupRequest> requestedPopups;

    // There is nobody to ask, so a request grants nothing new. `onResult` hears whether the permission is granted.
    void requestAppPermission(PermissionRequest request, std::function<void(bool isGranted)> onResult);
    std::set<std::string> grantedPermissions;
    std::vector<PermissionRequest> requestedPermissions;
};

inline Phone& phone = globalPlace<Phone>.object;
inline NativeBridge& zarnNative = globalPlace<Phone>.object.bridge;
