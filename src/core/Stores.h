#pragma once

#include <algorithm>
#include <string_view>

// The stores that the game is built for, by store type.
namespace Stores {

inline constexpr char applePage[] = "https://get.grovanta.test/appstore";
inline constexpr char googlePage[] = "https://get.grovanta.test/google";
inline constexpr char sharingLink[] = "https://get.grovanta.test/";

struct Store {
    const char* type;
    const char* id;
    const char* link;
    const char* sharingLink;
    // Or else dollars.
    bool takesToman = false;
};

inline constexpr Store all[] = {
    {"appstore", "1", applePage, sharingLink},
    {"sibche", "2", applePage, sharingLink, true},
    {"google", "3", googlePage, sharingLink},
    {"bazar", "4", "https://get.grovanta.test/bazar", sharingLink, true},
    {"samsung", "7", "", sharingLink},
    {"myket", "8", "https://get.grovanta.test/myket", "https://get.grovanta.test/myket/share", true},
    {"zarn", "9", "https://get.grovanta.test/zarn", sharingLink, true},
    {"iraqapps", "10", "https://get.grovanta.test/iraqapps", sharingLink, true},
    {"parsian", "12", googlePage, sharingLink, true},
    {"zarinpal", "13", sharingLink, sharingLink},
    {"test", "0", "", ""},
};

// Null if there is none of that type.
inline const Store* find(std::string_view type)
{
    const Store* found = std::ranges::find(all, type, &Store::type);
    return found == std::end(all) ? nullptr : found;
}

inline bool sellsToIPhones(std::string_view type)
{
    return type == "sibche" || type == "appstore";
}

// What the identifiers of that build's products begin with.
inline const char* applicationId(std::string_view type, std::string_view imageQuality)
{
    return sellsToIPhones(type)   ? "com.zarn.grovantaduels"
           : imageQuality == "SD" ? "com.zarn.grovanta"
                                  : "com.zarn.grovantahd";
}

} // namespace Stores

// The game server's page for paying in the browser, and what follows `Sibche_APIKey` in the links that lead back.
namespace PaymentPage {

inline constexpr char path[] = "store/startwebpayment";
inline constexpr char receiptLink[] = "://micropayment/";
inline constexpr char errorLink[] = "://micropayment/error/";

} // namespace PaymentPage

// The links that end a payment on the Sibche store's own page.
namespace SibchePage {

inline constexpr char receiptLink[] = "sibche://paymentreceipt/";
inline constexpr char errorLink[] = "sibche://paymenterror/";

} // namespace SibchePage

// The Myket store's pages for the league that it runs. What follows names the game and the player's id in the store's
// hub: "grovanta%2F", and the id percent-encoded.
namespace StoreLeaguePages {

inline constexpr char registration[] = "https://get.grovanta.test/myket/league/register?player=";
inline constexpr char leaderboard[] = "https://get.grovanta.test/myket/league/ranking?player=";

} // namespace StoreLeaguePages
