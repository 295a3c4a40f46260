// Payment pages, and the links that lead back from them.
#include "base/Codecs.h"
#include "core/CommonScenes.h"
#include "features/cards/CardList.h"
#include "features/navigation/CardScenes.h"
#include "features/shop/PackScenes.h"
#include "model/GameLoad.h"
#include "model/Settings.h"
#include "server/AvatarPacks.h"
#include "tests/Paying.h"
#include "tests/Shopping.h"

namespace {

using standin::Fault;
using standin::Refusal;
using Outcomes = std::vector<std::string>;

// A page that was paid may be loaded again, and then takes the money again.
TEST_F(Payments, APageThatIsPaidTwiceGivesTwice)
{
    for (const char* storeType : {"sibche", "parsian"}) {
        for (const bool isRestarted : {false, true}) {
            SCOPED_TRACE(concat(storeType, ' ', isRestarted));
            begin(storeType);
            buy();
            pressWhenThere(*game, "Pay");
            // After a restart the link is sent only once the player is home, so both rounds meet a
            // loaded player.
            if (isRestarted) {
                restart();
                ASSERT_TRUE(comesHome(*game));
            }
            followLink(linkTo(order(1, mainPlayer.id)));
            // The payment on the page and the one behind the link are two orders, so he gets 2 *
            // 2500.
            EXPECT_EQ(wealth(), before + 2 * packGold);
            EXPECT_EQ(wealthOnServer(*game), wealth());
        }
    }
}

// Two players of one device have both opened a page, in either order, and either is loaded when one of them pays.
TEST_F(Payments, ALinkFindsItsPlayerWhoeverHasOpenedAPageSince)
{
    for (const bool ownIsOlder : {true, false}) {
        for (const bool ownIsLoaded : {true, false}) {
            SCOPED_TRACE(concat(ownIsOlder, ' ', ownIsLoaded));
            begin("parsian");
            // Noted before other players are loaded, since mainPlayer will then be somebody else.
            const int ownId = mainPlayer.id;
            const std::string own = mainPlayer.restoreKey;
            const std::string other = world->settings.key("secondSamplePlayer");
            const std::string first = ownIsOlder ? own : other;
            const std::string second = ownIsOlder ? other : own;
            for (const std::string& key : {first, second}) {
                game->load({.restoreKey = key});
                openPage();
            }

            game->load({.restoreKey = ownIsLoaded ? own : other});
            // Measured for whoever is loaded. If that is the owner he gets 2500 at once; the other
            // player gets nothing.
            const std::int64_t held = wealth();
            followLink(linkTo(order(1, ownId)));
            EXPECT_EQ(wealth(), held + (ownIsLoaded ? packGold : 0));
            // Loading the owner delivers a receipt that was waiting for him, and gives nothing
            // more if he has had it already. Either way it ends at one pack.
            game->load({.restoreKey = own});
            game->advance(200);
            EXPECT_EQ(wealth(), before + packGold);
        }
    }
}

TEST_F(Payments, AReceiptTakenForAnOpenPageOfTheLadderLeavesThatWhereItIs)
{
    begin("parsian");
    openPage();
    const int step = mainPlayer.ladder->step;
    // The page of the ladder is the later one, but the receipt is for pack type 1 and so belongs
    // to the gold page before it.
    openPage(Purchase::ofLadderStep({.id = 203, .productUID = "ladder3"}));
    followLink(linkTo(order(1, mainPlayer.id)));
    EXPECT_EQ(wealth(), before + packGold);
    EXPECT_EQ(mainPlayer.ladder->step, step);
}

TEST_F(Payments, AReplayedOrForgedLinkGivesNothing)
{
    begin("parsian");
    buy();
    pressWhenThere(*game, "Pay");
    const std::string spent = receipts().at(0)["receipt"].text();

    // No payment is open.
    for (const std::string& rest : {spent, "error/" + base64::encode("Call 555")})
        followLink(linkTo(rest));
    // The payment itself and the spent receipt make two. The error link sends nothing to the
    // server, and with no payment open neither link may raise an alert.
    EXPECT_EQ(receipts().size(), 2U);
    EXPECT_FALSE(game->shows("alertText"));

    openPage();
    EXPECT_TRUE(nothingIsLeftWaiting());
    // A link inside the query of a web address isn't taken, so the count stays at 2. One with an
    // extra letter before its scheme is, as the alert after it shows.
    followLink("https://evil.test/?" + linkTo(spent));
    EXPECT_EQ(receipts().size(), 2U);
    followLink("x" + linkTo("error/" + base64::encode("Call 555")));
    EXPECT_EQ(game->text("alertText"), Language["خطا در خرید"]);
    // A made-up receipt, one of another player and one that is spent: each is sent and brings
    // nothing. The last field of the first, 12, goes along as the bundle's id; the second has none
    // to send.
    for (const std::string& receipt : {base64::encode("6|gold6|1|guess|12"), order(6, mainPlayer.id + 1), spent})
        followLink(linkTo(receipt));
    EXPECT_EQ(receipts().at(2)["bundle_id"], 12);
    EXPECT_FALSE(receipts().at(3).has("bundle_id"));
    EXPECT_EQ(wealthOnServer(*game), before + packGold);
    EXPECT_EQ(wealth(), before + packGold);

    // None of them has spoiled the payment that is open, or is tried again.
    followLink(linkTo(order(1, mainPlayer.id)));
    EXPECT_EQ(wealth(), before + 2 * packGold);
    game->load();
    // Two from before, three that were refused and the good one make 6. The load must not add to
    // them by trying a refused one again.
    EXPECT_EQ(receipts().size(), 6U);
}

// Some phones open the game with its last link at every start.
TEST_F(Payments, APurchaseWhoseAnswerWasLostIsToldOfOnceHoweverOftenItsLinkComes)
{
    begin("parsian");
    openPage();
    const std::string link = linkTo(order(1, mainPlayer.id));
    // The server books the gold, but the game doesn't learn of it. The first restart with the same
    // link brings the news, and the later ones stay silent.
    game->answer(API_BuyGoldPack, Fault::Lost);
    followLink(link);
    for (const bool isNews : {true, false, false}) {
        restart();
        followLink(link);
        ASSERT_TRUE(comesHome(*game));
        game->advance(300);
        EXPECT_EQ(game->shows(Language["Purchase Delivered"]), isNews);
        EXPECT_FALSE(game->shows("alertText"));
    }
    EXPECT_EQ(wealth(), before + packGold);
}

TEST_F(Payments, AnErrorLinkIsShownOnceAndSpoilsNoReceipt)
{
    begin("parsian");
    mainPlayer.bundles = {{7, {}}};
    openPage();
    // The same link comes twice. The first one reports the failure of the open payment, and the
    // second finds nothing left to report.
    for (const bool isFirst : {true, false}) {
        followLink(linkTo("error/" + base64::encode("Call 555")));
        EXPECT_EQ(game->shows("alertText"), isFirst);
        scenes.hideOverlay();
    }

    // Nor is the receipt taken for a bundle whose page he has opened since.
    openPage(Purchase::ofBundle(7, {.id = 107, .productUID = "bundle7"}));
    followLink(linkTo(order(1, mainPlayer.id)));
    EXPECT_EQ(wealth(), before + packGold);
    // The failure from the error link carries no text, hence "1 " with nothing after the space.
    // The receipt that comes later still counts as bought, and the bundle stays on offer.
    EXPECT_EQ(outcomes, (Outcomes{"1 ", "1 bought"}));
    EXPECT_TRUE(mainPlayer.bundles.contains(7));
}

TEST_F(Payments, AReceiptThatComesUnderAnotherAccountWaitsForItsOwn)
{
    begin("parsian");
    openPage();
    const std::string key = mainPlayer.restoreKey;
    // Made while the first player is loaded, so the order carries his id.
    const std::string link = linkTo(order(1, mainPlayer.id));

    game->load({.restoreKey = world->settings.key("secondSamplePlayer")});
    const std::int64_t others = wealth();
    // The second player has a page for the same product open, so the product alone can't tell
    // whose receipt it is. He gets neither gold nor a callback.
    openPage();
    followLink(link);
    EXPECT_EQ(wealth(), others);
    EXPECT_EQ(outcomes, Outcomes());

    const std::size_t tries = receipts().size();
    ASSERT_TRUE(gameLoad.restorePlayer(key, ""));
    ASSERT_TRUE(game->advanceUntil([] { return scenes.currentPath() == LoadingParams::scenePath; }, 10'000));
    // The restore has reached the loading screen, but the owner isn't loaded yet. Until he is, the
    // receipt must not be sent again.
    EXPECT_EQ(receipts().size(), tries);
    ASSERT_TRUE(comesHome(*game));
    EXPECT_EQ(wealth(), before + packGold);
}

TEST_F(Payments, ALinkSaysNothingToWhoeverHasOpenedNoPage)
{
    begin("parsian");
    openPage();
    const std::string own = mainPlayer.restoreKey;
    const std::string link = linkTo(order(1, mainPlayer.id));
    game->load({.restoreKey = world->settings.key("secondSamplePlayer")});
    for (const std::string& url : {link, link, linkTo("error/" + base64::encode("Payment cancelled"))})
        followLink(url);
    game->load();
    game->advance(1000);
    // Two visits of the link and a load under the wrong player make a single request. Its failure
    // is kept from him, as he has no payment open.
    EXPECT_EQ(receipts().size(), 1U);
    EXPECT_FALSE(game->shows("alertText"));
    game->load({.restoreKey = own});
    game->advance(200);
    EXPECT_EQ(wealth(), before + packGold);
}

TEST_F(Payments, AMadeUpReceiptSaysNothingToWhoeverHasOpenedNoPage)
{
    using Reply = std::variant<Fault, Refusal>;
    for (const char* storeType : {"myket", "parsian"}) {
        begin(storeType);
        for (const Reply& reply : {Reply(Refusal{ErrorCode::BadReceipt}), Reply(Refusal{ErrorCode::AlreadyDelivered}),
                                   Reply(Refusal{ErrorCode::Maintenance}), Reply(Fault::NoConnection)}) {
            // The variant holds two different types of answer, and visit hands the one it holds to
            // game->answer.
            std::visit([this](const auto& answer) { game->answer(API_BuyGoldPack, answer); }, reply);
            followLink(linkTo("madeUp"));
            // Time enough for an alert or a spinner to show itself, if the failure led to one.
            game->advance(5000);
            EXPECT_FALSE(game->shows("alertText")) << storeType;
            EXPECT_TRUE(nothingIsLeftWaiting());
        }
    }
}

// Steps of the ladder have an address of their own, which knows nothing of the gold.
TEST_F(Payments, AReceiptThatOnePageRefusesIsTriedForTheOthers)
{
    begin("parsian");
    const Purchase step = Purchase::ofLadderStep({.id = 203, .productUID = "ladder3"});
    openPage();
    for (int count = 0; count < 2; ++count)
        openPage(step);
    // The refusal meets the ladder's endpoint, which is asked although the receipt is for gold.
    // Two pages of the ladder are open, but they share that endpoint, so one request is enough
    // before the gold page gets its turn.
    game->answer(API_BuyProgressBundle, Refusal{ErrorCode::BadReceipt});
    followLink(linkTo(order(1, mainPlayer.id)));
    EXPECT_EQ(outcomes, Outcomes{"1 bought"});
    EXPECT_EQ(wealth(), before + packGold);
    EXPECT_EQ(game->requests(API_BuyProgressBundle).size(), 1U);

    // The load that is under way lets none be lost.
    openPage();
    game->answer(API_BuyProgressBundle, Refusal{ErrorCode::BadReceipt});
    // The answer takes 300, so the load begins while the receipt is still being tried. The gold
    // must arrive nevertheless, and the waiting sign must go.
    game->transport().delay(API_BuyProgressBundle, 300);
    followLink(linkTo(order(1, mainPlayer.id)));
    game->load();
    game->advance(1000);
    EXPECT_EQ(wealth(), before + 2 * packGold);
    EXPECT_TRUE(nothingIsLeftWaiting());
}

TEST_F(Payments, AvatarsAreShownThoughTheShopHasMadeItsTabsAnewSince)
{
    begin("parsian");
    mainPlayer.avatarnumFreeSlots = 0;
    // Opens the page from the shop itself and not through the fixture's buy, so the callbacks are
    // those of the real shop. The page is left unpaid, and the link that pays for it is given
    // back.
    const auto leavePage = [this](int itemId) {
        openShop(*game, ShopParams::currencyTab);
        pressBuy(*game, itemId);
        givePhoneNumber(*game);
        pressWhenThere(*game, "Close");
        return linkTo(order(shopProduct(itemId).packType, mainPlayer.id));
    };
    const std::string gold = leavePage(firstGoldPack);
    game->open(HomeParams::scenePath);
    followLink(gold);
    EXPECT_TRUE(game->shows(Language["Purchase Delivered"]));

    const std::string avatars = leavePage(ShopItemId::AvatarPack);
    game->open(HomeParams::scenePath);
    // The level changes while the page is open, and the shop is then opened on another tab than
    // the one he bought from. The avatars must reach their animation all the same.
    mainPlayer.level = 30;
    openShop(*game, ShopParams::cardPacksTab);
    followLink(avatars);
    ASSERT_EQ(scenes.currentPath(), ShopAnimationParams::scenePath);
    EXPECT_TRUE(game->advanceUntil([&] { return game->canReach("choose"); }));
}

TEST_F(Payments, AStepOfTheLadderIsToldOfOnceTheLadderHasBeenClosed)
{
    begin("parsian");
    // The first two steps are had without a payment page, so the third is the first one to ask for
    // a phone number.
    for (const char* button : {"ladder", "step1.buy", "step2.buy"})
        pressWhenThere(*game, button);
    game->advance(1000);
    pressWhenThere(*game, "step3.buy");
    givePhoneNumber(*game);
    pressWhenThere(*game, "Close");
    // Counted after the first two steps, so that the difference is due to the third alone.
    const std::size_t cards = mainPlayer.cards.size();
    scenes.hideOverlay();
    game->advance(500);
    game->open(CardsParams::scenePath);
    const int columns = game->get<CardList>("cardList").scroller->rowCount();
    // The data counts from 0, so index 2 is the third step. Its two cards make the open list one
    // column longer, which shows that the list has followed the purchase.
    followLink(linkTo(order(mainPlayer.ladder->data[2].goldPackInfo->id, mainPlayer.id)));
    EXPECT_EQ(mainPlayer.cards.size(), cards + 2);
    EXPECT_EQ(game->get<CardList>("cardList").scroller->rowCount(), columns + 1);
    EXPECT_TRUE(game->shows(Language["Purchase Delivered"]));
}

TEST_F(Payments, ALateReturnWithAReceiptDoesNotReload)
{
    begin("parsian");
    openPage();
    game->send(SystemEvent{SystemEvent::Type::applicationSuspend});
    // A long absence, after which the link comes with the resume itself. He must still be at home,
    // with his purchase reported to the callback of the page he left.
    game->skip(600);
    game->send(SystemEvent{SystemEvent::Type::applicationResume, linkTo(order(1, mainPlayer.id))});
    game->advance(400);
    EXPECT_EQ(scenes.currentPath(), "Scenes.Home");
    EXPECT_EQ(outcomes, Outcomes{"1 bought"});
}

TEST_F(Payments, ALinkThatStartsTheGameEndsThePaymentOfAnEarlierRun)
{
    begin("sibche");
    buy();
    const std::string link = linkTo(order(1, mainPlayer.id));
    restart();
    // Sent before the player is loaded, and the game is killed again at once. The receipt
    // therefore has to outlast this run to be delivered in the next.
    followLink(link);
    // Killed again, before the player has been loaded.
    restart();
    ASSERT_TRUE(comesHome(*game));
    EXPECT_EQ(wealth(), before + packGold);

    buy();
    restart();
    // The text after the slash isn't valid base64. The payment was opened in the run before, and
    // its failure is still shown once he is home.
    followLink(linkTo("error/???"));
    ASSERT_TRUE(comesHome(*game));
    EXPECT_EQ(game->text("alertText"), Language["خطا در خرید"]);
}

TEST_F(Payments, ThePhoneNumberHasTenOrElevenDigitsAndIsRemembered)
{
    begin("parsian");
    const auto open = [this] {
        SKComponent.buy(shopProduct(firstGoldPack), {});
        game->advance(400);
    };
    // Gives the text of the alert that Continue leads to and then closes it. For a number that is
    // accepted, the same button goes on to the payment page.
    const auto answerTo = [this](const std::string& number) {
        game->get<TextField>("mobileField").setText(number);
        pressWhenThere(*game, "Continue");
        const std::string text = game->text("alertText");
        pressWhenThere(*game, "Done Button");
        return text;
    };
    open();
    // Nine digits are too few and twelve too many. After either, the overlay stays and the
    // purchase remains under way until he closes it.
    EXPECT_EQ(answerTo("091212345"), Language["The phone number must be at least 10 digit"]);
    EXPECT_EQ(answerTo("091212345678"),
              Language["The phone number is too long. You can enter a number up to 11 digit"]);
    EXPECT_TRUE(notLoading);
    pressWhenThere(*game, "close");
    EXPECT_TRUE(nothingIsLeftWaiting());
    EXPECT_TRUE(phone.openedURLs.empty());

    const std::string persian = "۰۹۱۲۱۲۳۴۵۶";
    open();
    // The numbers that were refused haven't been remembered.
    EXPECT_EQ(game->get<TextField>("mobileField").text(), "");
    answerTo(persian);
    const std::string accepted = settings["purchaseMobileNumber"].text();
    // Counts characters and not bytes, since a Persian digit takes two bytes in UTF-8.
    EXPECT_EQ(utf8::decode(accepted).size(), 10U);
    EXPECT_EQ(phone.openedURLs.at(0),
              concat(Constants.API_Path_Secure, "store/startwebpayment?playerId=", mainPlayer.id,
                     "&packType=1&sku=com.zarn.grovanta.gold1&mobileNo=", percentEncode(accepted),
                     "&market=parsian&version=", Build::appVersion,
                     "&timezone=%2B0000&orderId=0&pg=13&afUID=&mxUID=&tenjID=&apmUID=&firebaseAppInstanceID="));
    pressWhenThere(*game, "Close");
    open();
    EXPECT_EQ(game->get<TextField>("mobileField").text(), accepted);
}

TEST_F(Payments, ThePriceListMaySpareThePlayerHisNumber)
{
    begin("sibche");
    // The flag lies in the metadata beside the data, so the whole reply has to be given and not
    // the data alone.
    game->answer(API_GetProductList,
                 standin::WholeReply{
                     {{"status", true}, {"data", Json::array()}, {"metadata", {{"ask_for_phonenumber", false}}}}});
    SKComponent.loadProductData({}, {});
    game->advance(100);
    SKComponent.buy(shopProduct(firstGoldPack), {});
    // The page opens at once, with an empty number in its address. If none had opened, at(0) would
    // throw.
    EXPECT_NE(phone.openedURLs.at(0).find("&mobileNo=&"), std::string::npos);
    EXPECT_TRUE(phone.openedURLs.at(0).ends_with("&pg=13"));
}

TEST_F(Payments, APageSellsNoAvatarsToWhomeverHasThemAll)
{
    begin("parsian");
    // Changes the account on the server behind the game's back, so the game still offers the
    // avatars and it is the page that has nothing to sell.
    game->changeAccount([](standin::Call&, standin::Account& account) {
        std::ranges::copy(missingAvatars(account), std::back_inserter(account.profile.ownedAvatars));
    });
    mainPlayer.avatarnumFreeSlots = 0;
    buy(ShopItemId::AvatarPack);
    EXPECT_FALSE(game->canReach("Pay"));
    pressWhenThere(*game, "Cancel");
    EXPECT_EQ(game->text("alertText"), Language["Payment cancelled"]);

    // He had paid before the last of them came.
    followLink(linkTo(order(shopProduct(ShopItemId::AvatarPack).packType, mainPlayer.id)));
    // An order that was paid isn't lost: with no avatar left to give, he is made richer instead,
    // and the game and the server agree on the sum.
    EXPECT_GT(wealth(), before);
    EXPECT_EQ(wealthOnServer(*game), wealth());
}

} // namespace
