/*
 * Buys gold, a step of the ladder and a bundle on each road of a table, a road being a store
 * together with the circumstances that change how it is paid. The fixture starts a game for the
 * road, and the tests branch on its way: a refusal ends the test early, a payment at once skips
 * the window, and the others are cancelled, fail and are then paid. At the end the goods on the
 * device and on the server must agree, and no purchase may be left waiting.
 */
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "features/navigation/ShopScenes.h"
#include "features/payments/PaymentEndpoints.h"
#include "features/shop/PackScenes.h"
#include "tests/Paying.h"
#include "tests/Shopping.h"

namespace {

// In minutes: 3.5 hours ahead of UTC are 3.5 * 60 = 210. With this offset the appstore and google
// roads lead to the browser instead of the sheet.
constexpr int tehran = 210;

// How gold is paid for. A browser payment asks for a phone number first and reports a
// cancellation, while a cancelled sheet stays silent. With atOnce no window comes up.
enum class Way { sheet, browser, atOnce, refused };

struct Road {
    const char* name;
    const char* store;
    Way way;
    // What the receipt names.
    int storeNumber = 0;
    // Whether the receipt carries totalQuests * id of the player. If not, the field is null.
    bool hasPayload = false;
    // Compared with the number of consumptions, so true stands for exactly one.
    bool isConsumed = false;
    int utcOffset = 0;
    // The answer to the load is altered to name a gateway, which sends a store with a sheet of its
    // own to the browser.
    bool isSentToGateway = false;
};

// Fields left out keep their defaults. The last three rows repeat a store from above under other
// circumstances, and the receipt's number follows the road: google gives 3 by its sheet, but 14
// through the browser.
const Road roads[] = {
    {"myket", "myket", Way::sheet, 8, true, true},
    {"bazar", "bazar", Way::sheet, 4, true, true},
    {"iraqapps", "iraqapps", Way::sheet, 10, true, true},
    {"google", "google", Way::sheet, 3, true, true},
    {"samsung", "samsung", Way::sheet, 7, true},
    {"appstore", "appstore", Way::sheet, 1},
    {"sibche", "sibche", Way::browser, 2},
    {"parsian", "parsian", Way::browser, 14, true},
    {"zarn", "zarn", Way::refused},
    {"zarinpal", "zarinpal", Way::refused},
    {"test", "test", Way::atOnce, 0},
    {"storefront", "appstore", Way::browser, 2, false, false, tehran},
    {"googleAtHome", "google", Way::browser, 14, true, false, tehran},
    {"gateway", "myket", Way::browser, 14, true, false, 0, true},
};

// Found by googletest, which also makes the test's name from it. A road's name must therefore be
// unique and hold just letters, digits and underscores.
void PrintTo(const Road& road, std::ostream* out)
{
    *out << road.name;
}

class PaymentRoad : public testing::TestWithParam<Road> {
protected:
    PaymentRoad()
    {
        if (!road.isSentToGateway)
            return;
        // The game is already running when the constructor's body begins, so it is loaded again to
        // see the altered answer. The change stays for later loads.
        game.transport().tamper = [](const std::string& path, Json& data) {
            if (path == API_LoadPath)
                data.set("gateway", "web");
        };
        game.load();
    }

    void buy()
    {
        openShop(game, ShopParams::currencyTab);
        // Without a price list there is nothing to press.
        if (SKComponent.productList)
            pressBuy(game, firstGoldPack);
        if (road.way == Way::browser)
            givePhoneNumber(game);
        game.advance(400);
    }

    // Gives what an alert has said, if one has come.
    std::string end(const char* button)
    {
        // Expects the payment window to be open already. However it is ended, the purchase must be
        // settled before the alert is read.
        EXPECT_TRUE(game.text("phoneText").ends_with("Practice store: no real money is taken"));
        EXPECT_TRUE(notLoading);
        pressWhenThere(game, button);
        EXPECT_TRUE(nothingIsLeftWaiting()) << button;
        return game.shows("alertText") ? readAlert(game) : "";
    }

    void expectRefusal()
    {
        EXPECT_EQ(game.text("alertText"), "Sorry, gold isn't for sale right now.\nThanks for asking!");
        EXPECT_TRUE(nothingIsLeftWaiting());
        EXPECT_TRUE(game.requests(API_BuyGoldPack).empty());
    }

    // Has to stay above game, which reads it while being initialised.
    const Road road = GetParam();
    TestGame game{{.scene = "Scenes.Home", .device = {.utcOffset = road.utcOffset}, .store = road.store}};
};

TEST_P(PaymentRoad, CancelsFailsAndPaysOrRefuses)
{
    const std::int64_t before = wealth();
    buy();
    if (road.way == Way::refused)
        return expectRefusal();
    if (road.way != Way::atOnce) {
        EXPECT_EQ(end("Cancel"), road.way == Way::browser ? Language["Payment cancelled"] : "");
        buy();
        EXPECT_NE(end("Fail"), "");
        // Neither a cancelled nor a failed payment may send a receipt, so the one sent after Pay
        // is the first.
        EXPECT_TRUE(game.requests(API_BuyGoldPack).empty());
        buy();
        EXPECT_EQ(end("Pay"), "");
    }

    EXPECT_TRUE(nothingIsLeftWaiting());
    // That message is for goods that arrive late. Here the buyer is still waiting, and the sound
    // must be played once.
    EXPECT_FALSE(game.shows(Language["Purchase Delivered"]));
    EXPECT_EQ(std::ranges::count(game.sounds(), "Audio/GV-buyGold.wav"), 1);
    EXPECT_EQ(wealth(), before + packGold);
    EXPECT_EQ(wealthOnServer(game), wealth());

    const Json sent = game.requests(API_BuyGoldPack).at(0);
    EXPECT_EQ(sent["type"], 1);
    EXPECT_EQ(sent["store"], road.storeNumber);
    EXPECT_EQ(sent["payload"], road.hasPayload ? Json(mainPlayer.totalQuests * mainPlayer.id) : Json());
    EXPECT_EQ(sent.has("metrix_id"), platform.device.isAndroid());
    EXPECT_EQ(consumptions(), road.isConsumed);

    // Nothing is left to be sent again.
    game.load();
    game.advance(200);
    EXPECT_EQ(game.requests(API_BuyGoldPack).size(), 1U);
}

TEST_P(PaymentRoad, SellsAStepOfTheLadderOrRefuses)
{
    const auto buyStep = [this] {
        pressWhenThere(game, "step3.buy");
        if (road.way == Way::browser)
            givePhoneNumber(game);
    };
    for (const char* button : {"ladder", "step1.buy", "step2.buy"})
        pressWhenThere(game, button);
    // Lets the first two steps settle, so that their cards are in the count and the two expected
    // later come from the third.
    game.advance(1000);
    const size_t cards = mainPlayer.cards.size();
    buyStep();
    // Zarn sells nothing but these.
    if (road.way == Way::refused && road.store != std::string("zarn"))
        return expectRefusal();
    if (road.way != Way::atOnce) {
        for (const char* button : {"Cancel", "Fail"}) {
            EXPECT_NE(end(button), "") << button;
            // An unpaid step leads back to the ladder, where the next purchase is begun, so Pay
            // ends the third attempt.
            ASSERT_EQ(scenes.overlayPath(), LadderDetailsParams::scenePath) << button;
            buyStep();
        }
        EXPECT_EQ(end("Pay"), "");
    }

    EXPECT_TRUE(game.shows(ShopAnimationParams::scenePath));
    EXPECT_FALSE(game.shows(Language["Purchase Delivered"]));
    EXPECT_EQ(mainPlayer.ladder->step, 3);
    EXPECT_EQ(mainPlayer.cards.size(), cards + 2);
    EXPECT_EQ(game.account().cards.size(), cards + 2);
    // Steps are sent to an endpoint of their own, so no request for a gold pack may appear.
    EXPECT_TRUE(nothingIsLeftWaiting() && game.requests(API_BuyGoldPack).empty());
}

TEST_P(PaymentRoad, SellsABundleOrRefuses)
{
    // Copied, because the entry is removed from mainPlayer once the bundle is paid.
    const Bundle bundle = mainPlayer.bundles.at(*mainPlayer.activeBundleId);
    const std::int64_t before = wealth();
    const auto buyBundle = [&] {
        pressWhenThere(game, "bundle");
        // The rewards appear one after another before the button can be pressed, so the wait grows
        // with them: three would take 1800 ms.
        game.advance(600 * bundle.rewardsCount);
        pressWhenThere(game, "purchase");
        if (road.way == Way::browser)
            givePhoneNumber(game);
    };
    buyBundle();
    if (road.way == Way::refused)
        return expectRefusal();
    if (road.way != Way::atOnce) {
        for (const char* button : {"Cancel", "Fail"}) {
            end(button);
            ASSERT_EQ(scenes.overlayPath(), "") << button;
            buyBundle();
        }
        EXPECT_EQ(end("Pay"), "");
    }

    EXPECT_EQ(game.requests(API_BuyGoldPack).at(0)["bundle_id"], bundle.id);
    EXPECT_FALSE(mainPlayer.bundles.contains(bundle.id));
    EXPECT_EQ(wealth(), before + bundle.goldAmount);
    EXPECT_EQ(wealthOnServer(game), wealth());
    EXPECT_TRUE(nothingIsLeftWaiting());
}

// Runs the three tests on each of the 14 roads, 42 in all, with names that end in the road's, such
// as "myket".
INSTANTIATE_TEST_SUITE_P(Every, PaymentRoad, testing::ValuesIn(roads), testing::PrintToStringParamName());

} // namespace
