#pragma once

#include "platform/InputEvent.h"
#include "platform/NativeBridge.h"
#include "platform/Platform.h"

#include <set>

// Stand-ins for what a phone's system does around a game. Each answers as a phone without that service does, and keeps
// what it was asked, for tests to look at. With `standIn` in the settings some are played by the practice phone.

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

    StoreService(LateAnswers& answers, PracticePhone* practice);

    bool isAvailable;
    bool canLoadProducts;
    bool canMakePurchases;

    // Answers with those of the products that the store sells.
    void loadProducts(const std::vector<std::string>& ids, std::function<void(const std::vector<Product>&)> onLoaded);
    void purchase(const std::string& productId);
    Signal<const Transaction&> transactionEvent;
    void finishTransaction(const Transaction& transaction) { finished.push_back(transaction.productId); }

    std::vector<std::string> finished;

private:
    LateAnswers& answers_;
    PracticePhone* practice_;
};

// A web page inside the game's window. Only the stand-in's pages can be drawn: every other fails to load.
class WebPopup {
public:
    struct Options {
        Rect frame{};
        std::string url{};
        // Asked before each address is loaded. False refuses it and closes the pop-up.
        std::function<bool(const std::string& url)> shouldLoad{};
        std::function<void(const std::string& error)> onError{};
    };

    // A page asks to be closed by a link that begins so.
    static const std::string_view closeAddress;

    WebPopup(LateAnswers& answers, PracticePhone* practice) : answers_(answers), practice_(practice) {}

    void show(Options options);
    // Nothing is reported after this.
    void close();
    // What the page does when a link is followed.
    void navigate(const std::string& url);

    const std::optional<Options>& shown() const { return shown_; }

private:
    void load(const std::string& url);

    LateAnswers& answers_;
    PracticePhone* practice_;
    std::optional<Options> shown_;
    Life showing_;
    Life page_{showing_};
};

// The advert service of Apple devices. It starts, and never has an advert.
class AdmobService {
public:
    struct Start {
        bool isTestMode = false;
    };

    struct Request {
        std::string type{};
        std::string adUnitId{};
        bool hasUserConsent = false;
    };

    explicit AdmobService(LateAnswers& answers) : answers_(answers) {}

    void init(Start options);
    // Runs once the player has answered, in whichever way.
    void requestTrackingAuthorization(Action onAnswer) { answers_.post(std::move(onAnswer)); }
    void load(Request request);
    void show(std::string type) { shown.push_back(std::move(type)); }
    // The phase: "init", "loaded", "failed", "reward", "closed" or "clicked".
    Signal<const std::string&> event;
    bool isLoaded = false;

    std::optional<Start> started;
    std::vector<Request> requested;
    std::vector<std::string> shown;

private:
    LateAnswers& answers_;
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

    struct BusinessEvent {
        std::string currency{};
        // In hundredths.
        double amount = 0;
        std::string itemType{};
        std::string itemId{};
        std::string cartType{};
    };

    void start(Start options) { started = std::move(options); }
    void addDesignEvent(const std::string& name, std::optional<double> value)
    {
        designEvents.push_back(name);
        if (value)
            designSums[name] += *value;
    }

    std::optional<Start> started;
    std::string customDimension1;
    std::vector<std::string> designEvents;
    // Of the events that have come with a value.
    std::map<std::string, double> designSums;
    std::vector<BusinessEvent> businessEvents;
};

class Phone {
public:
    enum class Popup { share, activity, mail, rating };

    struct PopupRequest {
        Popup kind = Popup::share;
        std::string subject{};
        std::string message{};
        // What the activity pop-up points at, from above or below.
        Rect anchor{};
    };

    struct PermissionRequest {
        std::string permission{};
        std::string urgency{};
        std::string rationaleTitle{};
        std::string rationaleDescription{};
        std::string settingsRedirectTitle{};
        std::string settingsRedirectDescription{};
    };

    Phone();
    ~Phone();

    // Call `answers.deliver()` in each frame of the game.
    LateAnswers answers;
    // Null without the stand-in.
    const std::unique_ptr<PracticePhone> practice;

    // The phone sees all input first, and says whether it has kept it from the game.
    bool takes(const InputEvent& event);
    // Once a frame, also while the game is suspended.
    void step();
    // What it tells the game by itself: that a browser or a sheet has come before it or has gone, and links to it.
    Signal<const InputEvent&> events;

    NativeBridge bridge{answers, practice.get()};
    StoreService store{answers, practice.get()};
    WebPopup webPopup{answers, practice.get()};
    AdmobService admob{answers};
    LocalNotifications notifications;
    Attribution attribution;
    GameAnalytics gameAnalytics;
    // The protected storage for passwords, by their use. A desktop has none, so they last only as long as the run.
    std::map<std::string, std::string> credentials;

    // A desktop's line is taken to be up, and fixed.
    enum class Connection { none, mobile, fixed };
    Connection connection = Connection::fixed;

    // The stand-in's pages open in the practice phone; other web and mail addresses go to the desktop. No application
    // is installed that takes any other kind.
    bool canOpenURL(std::string_view url) const;
    bool openURL(const std::string& url);
    std::vector<std::string> openedURLs;

    // Only a mail can be shown, by the desktop's mail program.
    bool canShowPopup(Popup kind) const { return availablePopups.contains(kind); }
    bool showPopup(const PopupRequest& request);
    std::set<Popup> availablePopups{Popup::mail};
    std::vector<PopupRequest> requestedPopups;

    // Only the practice phone can ask the player. Without it a request grants nothing new.
    void requestAppPermission(PermissionRequest request, std::function<void(bool isGranted)> onResult);
    std::set<std::string> grantedPermissions;
    std::vector<PermissionRequest> requestedPermissions;

private:
    // A link that the desktop has taken: the window's next time without focus is spent there.
    enum class Outing { none, expected, underWay };

    void noteFocus(const Focus& focus);
    void tellOfChanges();

    Life life_;
    Outing outing_ = Outing::none;
    bool isMinimised_ = false;
    // As the game has last been told.
    bool isBehindBrowser_ = false;
    bool isBehindSheet_ = false;
    bool isTyping_ = false;
};

inline Phone& phone = globalPlace<Phone>.object;
inline NativeBridge& zarnNative = globalPlace<Phone>.object.bridge;
