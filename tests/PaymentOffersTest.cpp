/*
 * Plays the chance box membership, its agreement and the storefront promotion through the screens,
 * with a practice store and server behind them. Buttons are pressed by name. The outcome is then
 * read from the texts on screen, the overlay path, the global mainPlayer and the requests that
 * were sent. An answer queued with game.answer replaces the server's own, so it has to be queued
 * before the press that leads to the request.
 */
#include "core/Constants.h"
#include "core/ServerTime.h"
#include "features/navigation/HomeScreen.h"
#include "features/navigation/ShopScenes.h"
#include "features/payments/PaymentEndpoints.h"
#include "features/payments/PaymentScenes.h"
#include "features/payments/Subscription.h"
#include "features/rewards/RewardCalls.h"
#include "tests/Paying.h"

namespace {

// The code of the refusal, or 0.
int openChanceBox(TestGame& game)
{
    int code = 0;
    turnTheWheel([](const WheelResult&) {}, [&](const Failure& failure) { code = *failure.code; });
    // The failure callback writes to a local by reference, so the answer has to arrive during this
    // advance. If the wheel turns, code stays 0.
    game.advance(100);
    return code;
}

TEST(Membership, OpensTheChanceBoxEveryDayUntilItIsCancelled)
{
    TestGame game(VasSubscriptionParams::scenePath);
    ASSERT_EQ(openChanceBox(game), 0);
    game.skip(day);
    EXPECT_EQ(openChanceBox(game), ErrorCode::ChanceBoxNotReady);
    // The clock was skipped under a standing screen, so the countdown is redrawn before it is
    // read. One day of the wait has passed and 48 hours are left, so without a membership the box
    // takes 72 hours.
    scenes.find<HomeScreen>()->updateUI();
    EXPECT_EQ(game.text("chanceBox.countdown"), "48 : 00 : 00");

    pressWhenThere(game, "subscribe");
    pressWhenThere(game, "Cancel");
    // Serves a single request: the next subscription, made with the same presses, is judged by the
    // server itself.
    game.answer(API_BuyGoldPack, standin::Refusal{ErrorCode::BadReceipt});
    pressWhenThere(game, "subscribe");
    pressWhenThere(game, "Pay");
    ASSERT_TRUE(showsAlert(game, "Vas Subscription"));
    closeAlert(game);
    EXPECT_FALSE(mainPlayer.isSubscribedToCharkhoneh);

    pressWhenThere(game, "subscribe");
    pressWhenThere(game, "Pay");
    const Json sent = game.requests(API_BuyGoldPack).back();
    // The store makes up the receipt, so it can't be written here. It is compared with the token
    // beside it, and the equality of the whole object also rules out further fields.
    EXPECT_EQ(sent, (Json{{"type", 38}, {"store", 8}, {"receipt", sent["token"]}, {"token", sent["token"]}}));
    EXPECT_TRUE(mainPlayer.isSubscribedToCharkhoneh);
    // The two days that were left are dropped with the purchase: the label stands where the
    // countdown was.
    EXPECT_EQ(game.text("chanceBox.countdown"), Language["Chance Box"]);
    EXPECT_EQ(scenes.overlayPath(), "");
    EXPECT_TRUE(nothingIsLeftWaiting());
    // Unlike a gold pack from the same store, a membership isn't consumed.
    EXPECT_EQ(consumptions(), 0);
    EXPECT_EQ(openChanceBox(game), 0);
    // A member too is held back when he opens the box twice in a row, but with another code than
    // the one for a box that isn't ready.
    EXPECT_EQ(openChanceBox(game), ErrorCode::TooOften);
    // He isn't offered what he has.
    for (const char* button : {"chanceBox", "Done Button", "Done Button"})
        pressWhenThere(game, button);
    EXPECT_EQ(scenes.overlayPath(), "");

    Json reply;
    const Payment::Proof proof{sent["receipt"].text()};
    // Asked before the cancellation, so the reply still says true, though a day later the box is
    // closed to him again.
    checkSubscriptionWithServer(proof, [&](const Json& whole) { reply = whole; }, {});
    cancelSubscription(proof, {}, {});
    game.skip(day);
    EXPECT_EQ(openChanceBox(game), ErrorCode::ChanceBoxNotReady);
    EXPECT_EQ(reply["data"]["is_subscribed"], true);
}

TEST(Membership, BoughtOnTheWebItIsAnnouncedAndVerifiesTheNumber)
{
    TestGame game({.scene = VasSubscriptionParams::scenePath, .store = "parsian"});
    pressWhenThere(game, "subscribe");
    pressWhenThere(game, "close");
    pressWhenThere(game, "subscribe");
    // This store wants a phone number before Pay can be pressed. Once paid, the number counts as
    // verified too.
    givePhoneNumber(game);
    pressWhenThere(game, "Pay");
    EXPECT_EQ(game.text("alertText"), Language["Vas Subscribed Successfully"]);
    EXPECT_TRUE(mainPlayer.isSubscribedToCharkhoneh && mainPlayer.mobileNumberVerified);
    closeAlert(game);
    EXPECT_EQ(scenes.overlayPath(), "");
}

TEST_F(Payments, AMemberWhoPaysForTheMembershipAgainGetsGoldForIt)
{
    for (const char* storeType : {"myket", "parsian"}) {
        SCOPED_TRACE(storeType);
        begin(storeType);
        buy(membership());
        pressWhenThere(*game, "Pay");
        EXPECT_EQ(wealth(), before);

        // As in a second window, which doesn't know of it.
        mainPlayer.chanceBoxOpenningTime = serverNow() + day;
        buy(membership());
        pressWhenThere(*game, "Pay");
        // The first payment brought the membership and no gold. The server knows him as a member
        // by now, so the second is turned into the gold of three packs.
        EXPECT_EQ(wealth(), before + 3 * packGold);
        EXPECT_EQ(wealthOnServer(*game), wealth());
        // The opening time that was set a day ahead has to be back at now or earlier, or the
        // member would wait for a box he may open.
        EXPECT_LE(secondsLeft(mainPlayer.chanceBoxOpenningTime), 0);
    }
}

TEST(Membership, ALateSubscriptionIsToldOfThoughItsOfferHasBeenClosed)
{
    TestGame game(VasSubscriptionParams::scenePath);
    pressWhenThere(game, "subscribe");
    // After two minutes and with the overlay gone, the store's own window is still there, and Pay
    // in it must count.
    game.advance(121'000);
    scenes.hideOverlay();
    game.advance(500);
    pressWhenThere(game, "Pay");
    EXPECT_EQ(game.text("alertText"), Language["Vas Subscribed Successfully"]);
}

TEST(Membership, WithoutTheStoresApplicationThatIsOffered)
{
    TestGame game(VasSubscriptionParams::scenePath);
    // Muted before the press, so that the error emitted by hand is the one answer the game gets.
    phone.answers.isMuted = true;
    pressWhenThere(game, "subscribe");
    zarnNative.subscriptionCallback.emit({.productId = membership().productId, .error = "Market Issue"});
    EXPECT_NE(game.text("alertText").find("Myket"), std::string::npos);
    pressWhenThere(game, "Done Button");
    EXPECT_EQ(phone.openedURLs, std::vector{Constants.marketURL()});
}

TEST(Membership, TheAgreementShowsItsDecisionsOnTheSecondPage)
{
    // Declared before the game, as the callbacks given to the scene keep a reference to it. Had
    // both decisions been called, it would read "buysubscribe".
    std::string decided;
    TestGame game(CharkhoneAgreementParams::scenePath,
                  CharkhoneAgreementParams{[&] { decided += "buy"; }, [&] { decided += "subscribe"; }});
    // Back on the first page must not close the agreement, or there would be no Next to press.
    game.pressBack();
    EXPECT_FALSE(game.shows("Subscribe"));
    pressWhenThere(game, "Next");
    EXPECT_EQ(game.text("agreement"), Language["Charkhone Agreement Desc2"]);
    pressWhenThere(game, "Subscribe");
    EXPECT_EQ(decided, "subscribe");
    EXPECT_EQ(scenes.overlayPath(), "");
}

TEST(Storefront, ThePromotionLeadsToItsPageAndCloses)
{
    TestGame game(VitrinPromotionParams::scenePath);
    pressWhenThere(game, "install");
    pressWhenThere(game, "Open the game");
    // Of the two presses, just one may open an address.
    EXPECT_EQ(phone.openedURLs.size(), 1U);
    EXPECT_EQ(scenes.overlayPath(), "");
}

} // namespace
