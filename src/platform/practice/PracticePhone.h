#pragma once

#include "platform/practice/Antenna.h"
#include "platform/practice/PhoneScreen.h"

// What a phone would show by itself, for a build that plays against the stand-in server. Only `phone` and its bridge
// call it: the game asks them, and hears from them, as it does on a real device.
class PracticePhone {
public:
    // Puts its antenna in place of the platform's transport.
    PracticePhone();

    PhoneScreen screen;
    // A page has led to an address that is the game's own.
    Signal<const std::string&> returnLink;
    // The phone has no pictures of its own.
    std::function<const Picture*(const std::string& name)> findPicture;

    // Once a frame, also while the game is suspended.
    void step();

    void askPermission(const std::string& title, const std::string& reason, std::function<void(bool)> onAnswer);
    // Gives the account's information as the sign-in service does.
    void signIn(std::function<void(Json account)> onSignedIn, Action onCancel);

    // How a visit to the store ends: paid, failed, or neither if the player has backed out.
    struct Checkout {
        std::optional<std::string> receipt{};
        std::string error{};
    };
    // The store has its products, prices and receipts from the stand-in server.
    void sell(const std::string& productId, std::function<void(const Checkout&)> onEnd);
    // Gives the price texts of those that it sells, by their ids.
    void askPrices(const std::vector<std::string>& productIds, std::function<void(const Json&)> onPrices);
    // Who the player is in the store's tournaments. It lasts as long as the device's folder.
    static std::string storePlayerId();

    // It closes by itself after five seconds, and has then been watched.
    void playAdvert(std::function<void(bool isWatched)> onClose);

    // Whether it is a page of the stand-in's hosts.
    static bool hasPage(const std::string& url);
    // The game lies behind the browser until it is closed, or a link leads back.
    void browse(const std::string& url);
    // The page stays for as long as its owner does. Its links are only reported.
    void showPopup(const Life& owner, const Rect& frame, const std::string& url,
                   std::function<void(const std::string& url)> onLink, Action onError);

private:
    using PageHandler = std::function<void(const std::optional<WebPage>&)>;

    void fetch(const std::string& url, PageHandler onPage);
    // Null if the server doesn't answer, or has nothing there.
    void fetchJson(const std::string& pathAndQuery, std::function<void(const Json&)> onContent);
    void showInBrowser(const std::string& url, const WebPage& page);
    void showMessage(const TextMessage& message);
    void closeAdvert(bool isWatched);

    Antenna& antenna_;
    Life life_;
    Life browsing_{life_};
    Life advert_{life_};
    int advertFramesLeft_ = 0;
    std::function<void(bool isWatched)> onAdvertClose_;
};
