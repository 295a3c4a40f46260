/*
 * Follows receipts through what can go wrong between Pay and the goods: lost connections,
 * refusals, restarts, another player on the device and a store that answers late or not at all.
 * begin starts a game for a store and notes the wealth in before, buy opens a purchase whose
 * results are collected in outcomes, and receipts lists what the running game has sent. The rule
 * behind these tests is that a receipt is kept and sent again until the server has judged it, and
 * that its goods arrive exactly once. Price lists, banks, bundles, boosts and the practice ledger
 * follow.
 */
#include "base/Codecs.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/ErrorController.h"
#include "features/payments/PaymentEndpoints.h"
#include "features/payments/PaymentScenes.h"
#include "model/GameLoad.h"
#include "rules/Buildings.h"
#include "server/Ledger.h"
#include "server/WeeklySale.h"
#include "tests/Paying.h"
#include "tests/Shopping.h"

namespace {

using standin::Fault;
using standin::Refusal;
using Outcomes = std::vector<std::string>;

// A product that can be told from the first gold pack: its outcomes begin with "31", those of the
// gold with "1".
constexpr int firstNectarPack = 31;

TEST_F(Payments, KilledBetweenPayAndTheReplyTheGameHasTheGoldOnceAfterARestart)
{
    for (const char* storeType : {"myket", "appstore", "parsian"}) {
        for (const bool hasReachedServer : {false, true}) {
            SCOPED_TRACE(concat(storeType, ' ', hasReachedServer));
            begin(storeType);
            openShop(*game, ShopParams::currencyTab);
            pressBuy(*game, firstGoldPack);
            if (store == "parsian")
                givePhoneNumber(*game);
            // Without the fault the server credits the gold at once, and what is lost is the
            // game's knowledge of it.
            if (!hasReachedServer)
                game->answer(API_BuyGoldPack, Fault::NoConnection);
            // Held before the tap, so that the game can't act on the reply before it is killed.
            game->hold();
            game->tap("Pay");
            ASSERT_EQ(receipts().size(), 1U);
            EXPECT_EQ(wealthOnServer(*game), before + (hasReachedServer ? packGold : 0));
            // The purchase must stay open at the store while the game has seen no answer. Closed
            // too early, it couldn't be handed over again.
            EXPECT_EQ(consumptions() + phone.store.finished.size(), 0U);

            restart();
            ASSERT_TRUE(comesHome(*game));
            game->advance(300);
            // Whether the server credits the receipt now or did so before the restart, the player
            // sees one delivery and the gold of one pack.
            EXPECT_TRUE(game->shows(Language["Purchase Delivered"]));
            EXPECT_EQ(wealth(), before + packGold);
            EXPECT_EQ(wealthOnServer(*game), wealth());
            // One store consumes and the other finishes, so the sum is 1 for both. A payment in
            // the browser has nothing to close.
            EXPECT_EQ(consumptions() + phone.store.finished.size(), store == "parsian" ? 0U : 1U);
            EXPECT_FALSE(game->shows("alertText"));

            game->load();
            // The count starts anew with the restarted game. Once judged, the receipt isn't sent
            // by a further load.
            EXPECT_EQ(receipts().size(), 1U);
        }
    }
}

TEST_F(Payments, TwoWindowsLoseNeitherOnesReceipt)
{
    begin("google");
    PaymentFile one;
    // Both are opened before anything is written. If one wrote back what it had read at the start,
    // it would wipe out the other's receipt or bring a removed one back.
    PaymentFile other;
    const int first = one.keep(Payment::byLink("first"));
    const int second = other.keep(Payment::byLink("second"));
    one.keep(Payment::byLink("third"));
    other.remove(first);
    // Read through a new object, to see what is stored and not what one of the two remembers.
    const std::vector<Payment> kept = PaymentFile().all();
    ASSERT_EQ(kept.size(), 2U);
    EXPECT_EQ(std::pair(kept[0].id, kept[1].body["receipt"].text()), std::pair(second, std::string("third")));
}

TEST_F(Payments, AReceiptIsSentAfterEachLoadUntilTheServerHasJudgedIt)
{
    begin("google");
    SKComponent.buy(shopProduct(firstGoldPack), {.failedToBuyItem = showPurchaseFailure("Purchase", "Shop")});
    // The first answer meets the receipt after Pay, the second meets it after the reload. Neither
    // judges the receipt, so it must outlive both.
    game->answer(API_BuyGoldPack, Fault::NoConnection);
    game->answer(API_BuyGoldPack, Refusal{ErrorCode::AccessDenied});
    pressWhenThere(*game, "Pay");
    ASSERT_TRUE(showsAlert(*game, "Shop"));
    EXPECT_EQ(game->text("alertText"), Language[paymentPending]);
    EXPECT_TRUE(nothingIsLeftWaiting());
    game->tap("Reload");
    ASSERT_TRUE(comesHome(*game));
    EXPECT_EQ(wealth(), before);

    // Never for another player on the same device.
    const std::size_t tries = receipts().size();
    // Saved first, because the load below replaces mainPlayer with the other player.
    const std::string key = mainPlayer.restoreKey;
    game->load({.restoreKey = world->settings.key("secondSamplePlayer")});
    EXPECT_EQ(receipts().size(), tries);

    game->load({.restoreKey = key});
    game->advance(200);
    EXPECT_EQ(wealth(), before + packGold);
    // What is sent again must equal the first sending, or the server couldn't know it for the same
    // purchase.
    EXPECT_EQ(receipts().back(), receipts().front());
    EXPECT_EQ(receipts().back()["receipt"], receipts().back()["token"]);
}

TEST_F(Payments, ARefusalThatSaysNothingOfTheReceiptKeepsIt)
{
    using namespace ErrorCode;
    begin("appstore");
    SKComponent.buy(shopProduct(firstGoldPack), {.failedToBuyItem = showPurchaseFailure("Purchase", "Shop")});
    game->answer(API_BuyGoldPack, Refusal{Maintenance});
    pressWhenThere(*game, "Pay");
    EXPECT_EQ(game->text("alertText"), Language[paymentPending]);
    ASSERT_TRUE(game->shows("Reload"));
    scenes.hideOverlay();

    // None of these codes is a verdict on the receipt. After a load nobody is waiting for it, so
    // the failure stays silent and the next load tries again.
    for (const int code : {PlayingElsewhere, AccountBlocked, Inconsistency, Unexpected}) {
        game->answer(API_BuyGoldPack, Refusal{code});
        game->load();
        game->advance(1000);
        EXPECT_FALSE(game->shows("alertText")) << code;
    }
    // Five refusals later the transaction is still open at the store, since the goods haven't been
    // given.
    EXPECT_TRUE(phone.store.finished.empty());
    game->load();
    game->advance(200);
    EXPECT_EQ(wealth(), before + packGold);
}

TEST_F(Payments, AReceiptThatIsRefusedAfterARestartIsToldOnceTheGameHasStarted)
{
    begin("myket");
    buy();
    game->answer(API_BuyGoldPack, Fault::NoConnection);
    game->hold();
    game->tap("Pay");
    restart();
    game->answer(API_BuyGoldPack, Refusal{ErrorCode::BadReceipt});
    // The verdict may arrive while the game is still starting. The alert has to wait until the
    // home screen is there.
    ASSERT_TRUE(game->advanceUntil([&] { return game->shows("alertText"); }, 10'000));
    EXPECT_EQ(scenes.currentPath(), "Scenes.Home");
    EXPECT_EQ(game->text("alertText"), ErrorController.getErrorMessageByParams(toText(ErrorCode::BadReceipt), {}));
    closeAlert(*game);
    // Two more seconds show that a receipt judged bad is dropped and not told a second time.
    game->advance(2000);
    EXPECT_FALSE(game->shows("alertText"));
}

TEST_F(Payments, ARefusalIsToldToWhoeverHasPaidAndToNobodyElse)
{
    begin("myket");
    // Paid at the store without the game's doing, so the callback below brings a purchase that the
    // restarted game hasn't begun.
    const std::string receipt = order(1);
    restart();
    game->answer(API_BuyGoldPack, Refusal{ErrorCode::BadReceipt});
    const Json data{{"receipt", receipt}, {"purchaseToken", receipt}};
    zarnNative.purchaseCallback.emit({.productId = shopProduct(firstGoldPack).productId, .data = data.dump()});
    ASSERT_TRUE(showsAlert(*game, "Purchase"));

    // The next one waits for the end of this dialog, but another player comes first.
    game->answer(API_BuyGoldPack, Refusal{ErrorCode::Maintenance});
    game->answer(API_BuyGoldPack, Refusal{ErrorCode::BadReceipt});
    buy();
    pressWhenThere(*game, "Pay");
    game->advance(15'000);
    // One is from the purchase handed over and two are from this one: the first meets the
    // maintenance, and the second is refused while the earlier alert still covers the screen.
    ASSERT_EQ(receipts().size(), 3U);
    // The refusal that waits its turn belongs to the player who paid. With his successor loaded it
    // must be dropped, even when the dialog closes.
    game->load({.restoreKey = world->settings.key("secondSamplePlayer")});
    scenes.hideOverlay();
    game->advance(1000);
    EXPECT_FALSE(game->shows("alertText"));
}

TEST_F(Payments, AReceiptThatFailsAfterALoadIsTriedAgainAfterGrowingPauses)
{
    for (const char* storeType : {"myket", "samsung", "appstore", "parsian"}) {
        SCOPED_TRACE(storeType);
        begin(storeType);
        buy();
        // The sending after Pay uses up the first of the five, those after the load the other
        // four. The sixth is credited.
        for (int failures = 0; failures < 5; ++failures)
            game->answer(API_BuyGoldPack, Refusal{ErrorCode::Maintenance});
        pressWhenThere(*game, "Pay");
        game->load();

        // Seconds between sendings. The last entry grows until a receipt goes out, which opens a
        // new one at 0.
        std::vector<int> pauses{0};
        // The limit of 600 seconds ends the loop if the receipt is never credited or no longer
        // sent.
        while (wealth() == before && pauses.back() < 600) {
            const std::size_t tries = receipts().size();
            game->advance(1000);
            ++pauses.back();
            if (receipts().size() > tries)
                pauses.push_back(0);
        }
        // With less_equal as the order, equal neighbours count as unsorted, so the pauses must
        // grow strictly. The entry opened by the last sending stays at 0 and is left out by taking
        // four.
        EXPECT_TRUE(std::ranges::is_sorted(pauses | std::views::take(4), std::less_equal())) << pauses.size();
        EXPECT_EQ(receipts().size(), 6U);
        EXPECT_EQ(wealth(), before + packGold);
        EXPECT_TRUE(game->shows(Language["Purchase Delivered"]));
        EXPECT_TRUE(nothingIsLeftWaiting());
    }
}

// The load has come too early for it, and the server gives nothing twice.
TEST_F(Payments, WhatTheServerHasGivenSinceTheLoadIsFetchedByTheReload)
{
    for (const char* storeType : {"myket", "samsung", "appstore", "parsian"}) {
        SCOPED_TRACE(storeType);
        begin(storeType);
        buy();
        game->answer(API_BuyGoldPack, Fault::NoConnection);
        pressWhenThere(*game, "Pay");
        game->load();
        // Here the gold is credited but the reply doesn't come back. The game can't add it by
        // itself and has to fetch it with a load.
        game->answer(API_BuyGoldPack, Fault::Lost);
        game->load();
        ASSERT_TRUE(reloadsFrom(*game, "Bundle Title"));
        EXPECT_EQ(wealth(), before + packGold);
        EXPECT_EQ(wealthOnServer(*game), wealth());
        game->advance(600'000);
        // The exact total after ten more minutes shows that the receipt isn't sent for ever.
        EXPECT_EQ(receipts().size(), 6U);
    }
}

// The server wrote the load before it gave the goods, but the receipt's answer came first.
TEST_F(Payments, ALoadThatLacksWhatHasJustComeOffersTheReload)
{
    for (const char* storeType : {"myket", "samsung", "appstore", "parsian"}) {
        SCOPED_TRACE(storeType);
        begin(storeType);
        Json earlier;
        // Changes nothing, but keeps a copy of the load as it was before the purchase.
        game->transport().tamper = [&earlier](const std::string& path, const Json& data) {
            if (path.ends_with(API_LoadPath))
                earlier = data;
        };
        game->load();
        // Taken off again, so that no later load overwrites the copy and nothing keeps a reference
        // to the local.
        game->transport().tamper = {};

        buy();
        // Both answers take 1000 ms, but the receipt is sent first, so its answer arrives before
        // the outdated load. That load would wipe the new gold from the screen, hence the offer to
        // reload.
        game->transport().delay(API_BuyGoldPack, 1000);
        pressWhenThere(*game, "Pay");
        game->answer(API_LoadPath, earlier);
        game->transport().delay(API_LoadPath, 1000);
        game->load();
        ASSERT_TRUE(reloadsFrom(*game, "Bundle Title"));
        EXPECT_EQ(wealth(), before + packGold);
        EXPECT_TRUE(nothingIsLeftWaiting());
    }
}

// The game was closed while the player was paying. The store hands the purchase over at the next start, as early as it
// likes.
TEST_F(Payments, WhatWasPaidWhileTheGameWasClosedComesAtTheNextStart)
{
    for (const char* storeType : {"myket", "appstore"}) {
        for (const bool isKnown : {true, false}) {
            SCOPED_TRACE(concat(storeType, ' ', isKnown));
            begin(storeType);
            // Begun on this device before it was closed, so the game can remember it. Otherwise it
            // has nothing but what the store tells.
            if (isKnown)
                buy();
            // Makes the store's paid order directly, as no Pay is pressed while the game is
            // closed.
            const std::string receipt = order(1);
            const std::string productId = shopProduct(firstGoldPack).productId;
            restart();
            if (store == "myket") {
                const Json data{{"receipt", receipt}, {"purchaseToken", receipt}};
                // Emitted before the home screen is reached: what comes this early must be kept
                // until the player is loaded.
                zarnNative.purchaseCallback.emit({.productId = productId, .data = data.dump()});
            }
            ASSERT_TRUE(comesHome(*game));
            // Apple's service is heard only once the shop has been opened, or if a purchase is open.
            if (store == "appstore" && !isKnown)
                SKComponent.loadProductData({}, {});
            game->advance(300);
            if (store == "appstore")
                phone.store.transactionEvent.emit(
                    {.state = StoreService::Transaction::State::purchased, .productId = productId, .receipt = receipt});
            game->advance(500);
            ASSERT_EQ(receipts().size(), 1U);
            EXPECT_EQ(receipts()[0]["type"], 1);
            // The same whether or not the purchase was begun here, so for myket the payload has to
            // be made up from the player if it is unknown.
            EXPECT_EQ(receipts()[0]["payload"],
                      store == "myket" ? Json(mainPlayer.totalQuests * mainPlayer.id) : Json());
            EXPECT_EQ(wealth(), before + packGold);
            EXPECT_TRUE(game->shows(Language["Purchase Delivered"]));
        }
    }
}

TEST_F(Payments, ABundleThatWasPaidOnAnotherDeviceGoesOffSale)
{
    for (const bool isEarly : {true, false}) {
        SCOPED_TRACE(isEarly);
        begin("myket");
        const Bundle bundle = mainPlayer.bundles.at(*mainPlayer.activeBundleId);
        const std::string receipt = order(bundle.goldPackInfo->id);
        // Early, the purchase arrives while the game is starting, otherwise in the middle of play.
        if (isEarly)
            restart();
        const Json data{{"receipt", receipt}, {"purchaseToken", receipt}};
        // The store names just the product. The pack's type and the bundle both have to be found
        // from it, as the receipt below shows.
        zarnNative.purchaseCallback.emit({.productId = bundle.goldPackInfo->productUID, .data = data.dump()});
        ASSERT_TRUE(comesHome(*game));
        game->advance(500);
        ASSERT_EQ(receipts().size(), 1U);
        EXPECT_EQ(receipts()[0]["type"], bundle.goldPackInfo->id);
        EXPECT_EQ(receipts()[0]["bundle_id"], bundle.id);
        EXPECT_EQ(wealth(), before + bundle.goldAmount);
        EXPECT_FALSE(mainPlayer.bundles.contains(bundle.id));
    }
}

TEST_F(Payments, AConsumptionThatTheStoreNeverAnswersHoldsUpNoOtherPurchase)
{
    begin("myket");
    buy();
    // The delay leaves time to mute the store after it has confirmed the payment and before it is
    // asked to consume it.
    game->transport().delay(API_BuyGoldPack, 1000);
    pressWhenThere(*game, "Pay");
    phone.answers.isMuted = true;
    game->advance(2000);
    phone.answers.isMuted = false;
    EXPECT_EQ(consumptions(), 1);
    // The consumption has been asked for and not answered, so the buyer has been told nothing yet.
    EXPECT_EQ(outcomes, Outcomes());

    buy(firstNectarPack);
    pressWhenThere(*game, "Pay");
    game->advance(2000);
    // The second purchase went through, and the first has come to its end as well, without the
    // store's answer.
    EXPECT_EQ(outcomes.size(), 2U);
    EXPECT_FALSE(SKComponent.isSendingReceipt());

    // Nor does he wait for the store once the server has said that the goods are his.
    game->answer(API_BuyGoldPack, Refusal{ErrorCode::AlreadyDelivered});
    game->transport().delay(API_BuyGoldPack, 1000);
    buy();
    pressWhenThere(*game, "Pay");
    phone.answers.isMuted = true;
    game->advance(2000);
    phone.answers.isMuted = false;
    // Gold, nectar and this one: goods delivered earlier are consumed too, and the reload is
    // offered although the store is silent.
    EXPECT_EQ(consumptions(), 3);
    EXPECT_FALSE(activityIndicator.isShowing());
    EXPECT_TRUE(game->shows("Reload"));
}

TEST_F(Payments, ALateResultBelongsToItsOwnPurchase)
{
    begin("myket");
    buy();
    buy(firstNectarPack);
    game->advance(120'000);
    // The second purchase is turned away at once and so comes first in the list. The first runs
    // out after two minutes.
    EXPECT_EQ(outcomes, (Outcomes{"31 Purchase already in progress", "1 Purchase timeout"}));
    EXPECT_TRUE(nothingIsLeftWaiting());

    outcomes.clear();
    // Muted for this purchase alone. It stays open without a window, so the Pay below is still
    // that of the gold that timed out.
    phone.answers.isMuted = true;
    buy(firstNectarPack);
    phone.answers.isMuted = false;
    pressWhenThere(*game, "Pay");
    EXPECT_EQ(receipts().at(0)["type"], 1);
    // The late result must not be booked on the nectar, which is the purchase now open.
    EXPECT_EQ(outcomes, Outcomes{"1 bought"});
    EXPECT_TRUE(notLoading);
    EXPECT_EQ(phone.gameAnalytics.businessEvents.at(0).amount, 15);
}

TEST_F(Payments, TheZarnStoreSellsTheLaddersStepsAllTheSame)
{
    begin("zarn");
    // The step is made up for this test, so an empty answer is queued to accept it.
    game->answer(API_BuyProgressBundle, Json::object());
    buy(Purchase::ofLadderStep({.id = 1, .productUID = shopProduct(firstGoldPack).productId}));
    pressWhenThere(*game, "Pay");
    EXPECT_EQ(outcomes, Outcomes{"1 bought"});
    EXPECT_EQ(game->requests(API_BuyProgressBundle).at(0)["store"], 9);
    EXPECT_EQ(consumptions(), 1);
}

TEST_F(Payments, TheCallbackFileEndsThePurchaseOnce)
{
    begin("bazar");
    // With the store silent, the file is the one thing that can end the purchase. Its text becomes
    // the reason told.
    phone.answers.isMuted = true;
    buy();
    writeFile(world->documents.path() + "nativeCallback.txt", "No billing");
    game->advance(500);
    EXPECT_TRUE(nothingIsLeftWaiting());

    buy();
    // Had the file been left in place, it would end this second purchase as well, and "No billing"
    // would be in the list twice.
    game->advance(1000);
    zarnNative.purchaseCallback.emit({.productId = shopProduct(firstGoldPack).productId, .data = "no JSON"});
    // Longer than the two minutes of the timeout, to show that a purchase which has ended doesn't
    // time out afterwards.
    game->advance(121'000);
    EXPECT_EQ(outcomes, (Outcomes{"1 No billing", "1 Failed to parse server response"}));
}

TEST_F(Payments, ARefusedReceiptIsToldAndOneThatWasDeliveredOffersTheReload)
{
    for (const char* storeType : {"myket", "samsung", "appstore"}) {
        SCOPED_TRACE(storeType);
        begin(storeType);
        for (const int code : {ErrorCode::AlreadyDelivered, ErrorCode::BadReceipt}) {
            game->answer(API_BuyGoldPack, Refusal{code});
            buy();
            pressWhenThere(*game, "Pay");
            EXPECT_EQ(game->shows("Reload"), code == ErrorCode::AlreadyDelivered);
            // The text for 265 and the button to reload must come together or not at all.
            EXPECT_EQ(game->shows(*ErrorController.getErrorMessageByParams("265", {})), game->shows("Reload"));
            EXPECT_TRUE(nothingIsLeftWaiting());
            scenes.hideOverlay();
        }
        // Goods delivered earlier give no failure to the buyer, so of the two purchases just the
        // bad receipt is in the list.
        EXPECT_EQ(outcomes, Outcomes{"1 " + *ErrorController.getErrorMessageByParams("671", {})});
        // One consumption for two purchases: a bad receipt isn't consumed. At Apple's store both
        // transactions are finished.
        EXPECT_EQ(consumptions(), store == "myket");
        EXPECT_EQ(phone.store.finished.size(), store == "appstore" ? 2U : 0U);
    }
}

TEST_F(Payments, AppleMayHandOverAPurchaseThatThisDeviceHasNeverBegun)
{
    begin("appstore");
    // Starts the listening to Apple's service. Without it the transactions below would go unheard.
    SKComponent.loadProductData({}, {});
    game->advance(300);
    const StoreService::Transaction restored{.state = StoreService::Transaction::State::restored,
                                             .productId = shopProduct(firstGoldPack).productId,
                                             .receipt = order(1),
                                             .signature = "unused"};
    phone.store.transactionEvent.emit(restored);
    // The same transaction comes twice, as a store may repeat it, and must lead to a single
    // receipt.
    phone.store.transactionEvent.emit(restored);
    game->advance(300);
    ASSERT_EQ(receipts().size(), 1U);
    EXPECT_EQ(receipts()[0]["receipt"], base64::encode(restored.receipt));
    EXPECT_EQ(receipts()[0]["type"], 1);
    // The signature is left behind. The receipt travels alone, encoded as base64.
    EXPECT_FALSE(receipts()[0].has("signature"));
    EXPECT_EQ(wealth(), before + packGold);

    phone.store.canMakePurchases = false;
    buy();
    EXPECT_EQ(outcomes, Outcomes{"1 Purchases disabled on device"});
}

TEST_F(Payments, ThePriceListIsInTheStoresCurrencyAndServesForFiveMinutes)
{
    const auto priceOfGold = [this]() -> std::string {
        std::string outcome;
        SKComponent.loadProductData({}, [&](const Failure& failure) { outcome = failure.text; });
        game->advance(200);
        // The price is added behind any failure text, so a failed call that still left a gold
        // price in the list would show in the result.
        for (const PriceEntry& entry : SKComponent.productList.value_or(PriceList{}))
            outcome += entry.UID.ends_with(".gold1") ? entry.localPrice : "";
        return outcome;
    };
    const char* prices[][3] = {{"myket", "fa", "۱۵،۰۰۰ تومان"},
                               {"sibche", "en", "15,000 Toman"},
                               {"google", "en", "$ 0.99"},
                               {"appstore", "en", "$0.99"}};
    for (const auto& [storeType, language, price] : prices) {
        begin(storeType);
        Language.setLanguagePrefrence(language);
        EXPECT_EQ(priceOfGold(), price);
    }

    // 299 seconds after the last fetch the list still serves, which leaves one request. Two more
    // make 301, past the 300 of five minutes, and the next call asks again.
    game->skip(299);
    priceOfGold();
    EXPECT_EQ(game->requests(API_GetProductList), (std::vector<Json>{{{"test_group", "a"}}}));
    game->skip(2);
    const Json unknown{{"product_uid", "unknown"}, {"price", {{"1", 5}}}};
    const Json boost{{"name", "XP Boost 1"}, {"price", 40}};
    // Neither product can be sold by the store, so the list counts as failed. It isn't kept for
    // five minutes either: the next call asks at once.
    game->answer(API_GetProductList, Json::array({unknown, boost}));
    EXPECT_EQ(priceOfGold(), "AppStore not available on this device");
    game->answer(API_GetProductList,
                 Json::array({unknown, boost, {{"product_uid", "a.gold1"}, {"price", {{"1", 5}}}}}));
    EXPECT_EQ(priceOfGold(), "$0.99");
    ASSERT_EQ(SKComponent.productList->size(), 2U);
    // The boost is priced in the game's own shop and not by the store.
    EXPECT_EQ(gameData.baseShopItems().at(18).priceNumber, 40);

    begin("zarinpal");
    EXPECT_TRUE(priceOfGold().starts_with("We thank you"));
    // A store that sells no gold answers with its refusal before the server is asked.
    EXPECT_TRUE(game->requests(API_GetProductList).empty());
}

TEST_F(Payments, WhoeverHasALargeBankReadsThatHisGoldIsThere)
{
    begin("myket");
    const auto capacity = std::int64_t(Buildings::capacity(Constants, BuildingType::bank, 4));
    // Level, balance and whether the gold goes to the bank. Level 3 is too low, level 4 with room
    // for 10 is too full, and level 4 when empty takes the pack.
    const std::tuple<int, std::int64_t, bool> banks[] = {{3, 0, false}, {4, capacity - 10, false}, {4, 0, true}};
    for (const auto& [level, balance, isBanked] : banks) {
        SCOPED_TRACE(testing::Message() << level << " " << balance);
        game->changeAccount([level, balance](standin::Call&, standin::Account& account) {
            account.bank = {.level = level, .balance = balance};
        });
        // The account was changed on the server, so the game has to load it before the purchase.
        game->load();
        buy();
        pressWhenThere(*game, "Pay");
        EXPECT_EQ(game->shows(Language["Gold Has Been Banked"]), isBanked);
        EXPECT_FALSE(game->shows(Language["Purchase Delivered"]));
    }
    // The last case began with an empty bank, so it holds exactly one pack.
    EXPECT_EQ(mainPlayer.bankBuilding->gold, packGold);
}

TEST_F(Payments, TheAvatarPackTakesAFreeSlotOnlyOnceItHasCome)
{
    begin("myket");
    mainPlayer.avatarnumFreeSlots = 1;
    // With a free slot the pack is asked of the server and not of the store. The refusal must
    // leave the slot unused, so that the next attempt can take it.
    game->answer(API_Buy_Avatar_Pack, Refusal{ErrorCode::NotForSale});
    buy(ShopItemId::AvatarPack);
    EXPECT_TRUE(showsAlert(*game, "Profile setInfo ERROR :"));
    scenes.hideOverlay();
    buy(ShopItemId::AvatarPack);
    EXPECT_EQ(mainPlayer.avatarnumFreeSlots, 0);
    // No slot is left, so this one is paid at the store.
    buy(ShopItemId::AvatarPack);
    pressWhenThere(*game, "Pay");
    EXPECT_EQ(outcomes, (Outcomes{"8 ", "8 avatars", "8 bought", "8 avatars"}));

    // On a test server gold is turned away before any store window opens.
    globalPlace<BuildConfiguration>.object.serverType = "test";
    buy();
    EXPECT_EQ(outcomes.back(), "1 در این سرور امکان خرید طلا وجود ندارد.");
}

TEST_F(Payments, AcceptanceRetiresTheBundleMovesTheLadderAndBoostsEachCardOnce)
{
    // This store pays at once, so the answers queued below are met without pressing Pay.
    begin("test");
    mainPlayer.bundles = {{7, {}}, {8, {}}, {9, {}}};
    mainPlayer.bundles[9].showOnHome = true;
    mainPlayer.activeBundleId = 7;
    mainPlayer.ladder = Ladder{.step = 2};
    const UserCard old = mainPlayer.cards.begin()->second;
    const Json card{{"id", 9001}, {"base_card_id", old.baseId}, {"power", 101}};
    const auto boosting = [&](int boostId) {
        return Json{{"pwboost_created_at", world->now()}, {"boost_id", boostId}};
    };

    // Brings a new card and a boost in one reply. The card has to be added before the boosting, or
    // it would stay at 101.
    game->answer(API_BuyGoldPack, boosting(23).set("cards", Json::array({card})).set("fill_potion", true));
    buy(Purchase::ofBundle(7, {.id = 107}));
    EXPECT_EQ(receipts().at(0)["bundle_id"], 7);
    // The next bundle is 9 and not 8, the first one left, because 9 is marked for the home screen.
    EXPECT_EQ(mainPlayer.activeBundleId, 9);
    EXPECT_FALSE(mainPlayer.bundles.contains(7));
    EXPECT_EQ(mainPlayer.potionAmount, 50);
    EXPECT_EQ(mainPlayer.card(9001)->power, 112);

    game->answer(API_BuyProgressBundle, boosting(24));
    buy(Purchase::ofLadderStep({.id = 203}));
    EXPECT_EQ(mainPlayer.ladder->step, 3);
    // The second boost takes the place of the first and isn't put on top of it: 101 became 112 and
    // is now 122.
    EXPECT_EQ(mainPlayer.card(9001)->power, 122);
    // The power noted before the first boost must survive the second, or the boosted value would
    // pass for the card's own.
    EXPECT_EQ(mainPlayer.card(old.id)->powerBeforeBoost, old.power);
}

TEST_F(Payments, TheLedgerCreditsAnOrderOnceForItsOwnProductAtTheSaleOfItsTime)
{
    begin("myket");
    standin::WeeklySale sale;
    world->server.perform([&](standin::Call& call) { sale = weeklySale(call); });
    const BaseShopItem& nectar = gameData.baseShopItems().at(sale.products.back());
    // Ends one second before the sale does. The order is made then and shown an hour later, when
    // the sale is over.
    game->skip(sale.endTime - world->now() - 1);
    const std::string receipt = order(nectar.storeId);
    game->skip(3600);

    const auto show = [&] {
        // Claims another product than the one paid for. The ledger must go by the order and give
        // nectar, not gold.
        Purchase claimed = shopProduct(ShopItemId::SixthGoldPack);
        SKComponent.purchaseCallback(claimed, receipt, {});
        game->advance(200);
    };
    const std::int64_t held = mainPlayer.nectar;
    show();
    show();
    // Shown twice but credited once, with the percentage from the time of the order. For example,
    // 200 nectar at 50 percent give 200 * 150 / 100 = 300.
    EXPECT_EQ(game->account().nectar, held + nectar.baseCurrencyAmount * (100 + sale.percent) / 100);
    EXPECT_EQ(wealthOnServer(*game), before);

    // Another player who shows the same receipt gets nothing for it.
    game->load({.restoreKey = world->settings.key("secondSamplePlayer")});
    const std::int64_t others = mainPlayer.nectar;
    show();
    EXPECT_EQ(game->account().nectar, others);
}

TEST(Products, EachHasATypeAndANameOfItsOwn)
{
    for (const standin::Product& product : standin::allProducts()) {
        // Compares addresses: if two products shared a type or a name, the search would give the
        // same one for both and the check would fail for the other.
        EXPECT_EQ(standin::findProduct(product.packType), &product) << product.name;
        EXPECT_EQ(standin::findProduct("app." + product.name), &product) << product.name;
        EXPECT_GT(product.dollars, 0) << product.name;
    }
}

} // namespace
