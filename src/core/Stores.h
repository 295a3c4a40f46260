#pragma once

#include <algorithm>
#include <optional>
#include <string_view>

// The stores that the game is built for. None stands for a build without one that is known.
enum class StoreType { none, appstore, sibche, google, bazar, samsung, myket, zarn, iraqapps, parsian, zarinpal, test };

// The way that real money takes. The file of payments holds these numbers.
enum class PaymentRoad { bridge, bridgeSubscription, samsung, apple, web, test };

namespace Stores {

inline constexpr char applePage[] = "https://get.grovanta.test/appstore";
inline constexpr char googlePage[] = "https://get.grovanta.test/google";
inline constexpr char sharingPage[] = "https://get.grovanta.test/";

struct Store {
    StoreType type = StoreType::none;
    // In settings, requests and texts.
    const char* name = "";
    // Its number on the game server.
    const char* id = "";
    const char* link = "";
    const char* sharingLink = sharingPage;

    // Nothing if real money buys nothing there.
    std::optional<PaymentRoad> road{};
    // Or else dollars.
    bool takesToman = false;
    // Its receipts come with a payload.
    bool wantsPayload = false;
    // The game server checks a purchase by its token, not by its receipt.
    bool goesByToken = false;

    bool sellsToIPhones = false;
    // Outside the home country its players have a server of their own.
    bool sellsWorldwide = false;
    // A page that installs the game lies beneath its link.
    bool hasInstallPage = false;
    // Its players may join the league that the Myket store runs.
    bool joinsMyketLeague = false;
};

inline constexpr Store all[] = {
    {.type = StoreType::appstore,
     .name = "appstore",
     .id = "1",
     .link = applePage,
     .road = PaymentRoad::apple,
     .sellsToIPhones = true,
     .sellsWorldwide = true},
    {.type = StoreType::sibche,
     .name = "sibche",
     .id = "2",
     .link = applePage,
     .road = PaymentRoad::web,
     .takesToman = true,
     .sellsToIPhones = true,
     .sellsWorldwide = true},
    {.type = StoreType::google,
     .name = "google",
     .id = "3",
     .link = googlePage,
     .road = PaymentRoad::bridge,
     .wantsPayload = true,
     .goesByToken = true,
     .sellsWorldwide = true,
     .joinsMyketLeague = true},
    {.type = StoreType::bazar,
     .name = "bazar",
     .id = "4",
     .link = "https://get.grovanta.test/bazar",
     .road = PaymentRoad::bridge,
     .takesToman = true,
     .wantsPayload = true,
     .hasInstallPage = true},
    {.type = StoreType::samsung, .name = "samsung", .id = "7", .road = PaymentRoad::samsung, .wantsPayload = true},
    {.type = StoreType::myket,
     .name = "myket",
     .id = "8",
     .link = "https://get.grovanta.test/myket",
     .sharingLink = "https://get.grovanta.test/myket/share",
     .road = PaymentRoad::bridge,
     .takesToman = true,
     .wantsPayload = true,
     .hasInstallPage = true,
     .joinsMyketLeague = true},
    {.type = StoreType::zarn,
     .name = "zarn",
     .id = "9",
     .link = "https://get.grovanta.test/zarn",
     .road = PaymentRoad::bridge,
     .takesToman = true,
     .wantsPayload = true,
     .goesByToken = true},
    {.type = StoreType::iraqapps,
     .name = "iraqapps",
     .id = "10",
     .link = "https://get.grovanta.test/iraqapps",
     .road = PaymentRoad::bridge,
     .takesToman = true,
     .wantsPayload = true},
    {.type = StoreType::parsian,
     .name = "parsian",
     .id = "12",
     .link = googlePage,
     .road = PaymentRoad::web,
     .takesToman = true,
     .wantsPayload = true,
     .joinsMyketLeague = true},
    {.type = StoreType::zarinpal, .name = "zarinpal", .id = "13", .link = sharingPage},
    {.type = StoreType::test, .name = "test", .id = "0", .sharingLink = "", .road = PaymentRoad::test},
};
inline constexpr Store none{.sharingLink = ""};

constexpr const Store& of(StoreType type)
{
    const Store* found = std::ranges::find(all, type, &Store::type);
    return found == std::end(all) ? none : *found;
}

constexpr const Store& named(std::string_view name)
{
    const Store* found = std::ranges::find(all, name, [](const Store& store) { return std::string_view(store.name); });
    return found == std::end(all) ? none : *found;
}

// What the identifiers of a build's products begin with.
inline const char* applicationId(const Store& store, std::string_view imageQuality)
{
    return store.sellsToIPhones   ? "com.zarn.grovantaduels"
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
