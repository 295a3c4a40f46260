/*
 * Plays the game's offers through from the button to the reward: the bundles that change by the
 * week and the ladder of ten steps. The helpers press buttons as a player would, waiting for each
 * to be reachable, and compare what the game holds with the account on the server. The first tests
 * buy everything as intended, and the later ones cut in with cancelled payments, lost replies,
 * offers that end while they lie open and a game that is killed after paying. Time moves by whole
 * weeks through game.skip(), and a load then brings the new week's offers.
 */
#include "core/CommonScenes.h"
#include "core/Dialogs.h"
#include "core/Endpoints.h"
#include "core/ServerTime.h"
#include "features/navigation/HomeScreen.h"
#include "features/navigation/ShopScenes.h"
#include "features/offers/LadderDetailsView.h"
#include "features/offers/OfferButtons.h"
#include "features/payments/PaymentEndpoints.h"
#include "features/shop/PackScenes.h"
#include "model/Card.h"
#include "platform/Phone.h"
#include "tests/Paying.h"
#include "tests/ScriptedPlayer.h"
#include "ui/ShopParams.h"
#include "ui/ZNButtonView.h"

namespace {

// Waits out an animation, however long.
void press(TestGame& game, const std::string& name)
{
    // A press thus takes at least 1400 ms of the game's time, so tests that measure a moment tap
    // directly instead. A failed ASSERT in here leaves only this helper, and the test goes on.
    ASSERT_TRUE(game.advanceUntil([&] { return game.canReach(name); })) << name << '\n' << game.tree();
    game.advance(1000);
    game.tap(name);
    game.advance(400);
}

// Goes on from the opening of a pack.
void leavePack(TestGame& game)
{
    ASSERT_TRUE(game.advanceUntil([&] { return game.shows(ShopAnimationParams::scenePath); }));
    game.advance(6000);
    game.pressBack();
    game.advance(700);
}

// All that an offer can change, as the game or the server has it.
std::tuple<std::int64_t, std::int64_t, std::int64_t, size_t, int> belongings()
{
    // Must list the same things in the same order as belongingsOnServer(), since tests compare the
    // two tuples whole. A player without a boost counts as having the id of an empty one.
    return {mainPlayer.gold, mainPlayer.nectar, mainPlayer.potionAmount, mainPlayer.cards.size(),
            mainPlayer.xpBoost.value_or(Boost{}).id};
}

auto belongingsOnServer(TestGame& game)
{
    const standin::Account account = game.account();
    return std::tuple(account.gold, account.nectar, account.potion, account.cards.size(),
                      account.xpBoost.value_or(Boost{}).id);
}

// A new player at home, in a week whose first bundle is that one.
class Offers : public testing::Test {
protected:
    Offers() { game.advance(100); }

    void goToWeekOf(int bundleId)
    {
        // Goes on week by week until the bundle is the active one, which may be no week at all, as
        // the id is compared first. An id that never comes up would keep it going. load() gives
        // something true when it fails.
        while (mainPlayer.activeBundleId != bundleId) {
            game.skip(week);
            ASSERT_FALSE(game.load());
        }
        game.open(HomeParams::scenePath);
    }

    void giveNectar(int amount)
    {
        // Changes the account and the game's copy together, so that they agree without a load.
        game.changeAccount([amount](standin::Call&, standin::Account& account) { account.nectar = amount; });
        mainPlayer.nectar = amount;
    }

    void openShop()
    {
        game.open(ShopParams::scenePath, ShopParams{});
        game.advance(600);
    }

    // A bundle of the test's own making on the home screen's button.
    void offer(const std::string& record)
    {
        // The record may leave out most fields, which then keep their empty values. The id and the
        // end, an hour from now, are set here, and the bundle takes the place of all others. The
        // button shows it only after updateUI().
        Bundle bundle{};
        Json::parse(record)->into(bundle);
        bundle.id = 1;
        bundle.endTime = serverNow() + 3600;
        mainPlayer.bundles = {{1, bundle}};
        mainPlayer.activeBundleId = 1;
        scenes.find<HomeScreen>()->updateUI();
    }

    int rewardTiles() const
    {
        int count = 0;
        // Each object named reward adds one and the others add nothing. An overlay must be open.
        scenes.overlay()->forEachDescendant([&](const DisplayObject& object) { count += object.id == "reward"; });
        return count;
    }

    bool giftMoves()
    {
        const Image& gift = *game.get<ZNButtonView>("bundle").image;
        // Stops as soon as the gift leaves the height it has now, and gives up after 1600 ms. A
        // gift at rest therefore costs the full time.
        return game.advanceUntil([&gift, y = gift.y] { return gift.y != y; }, 1600);
    }

    TestGame game{{.scene = HomeParams::scenePath, .player = TestGame::Who::Fresh}};
};

} // namespace

// ---- Bundles.

TEST_F(Offers, ANewPlayerBuysEachBundleAndGetsWhatItShows)
{
    for (int id = 1; id <= 5; ++id) {
        SCOPED_TRACE(id);
        goToWeekOf(id);
        // A copy, because the purchase takes the bundle out of the player's list and its amounts
        // are needed afterwards.
        const Bundle bundle = mainPlayer.bundles.at(id);
        const auto [gold, nectar, potion, cards, boost] = belongings();
        press(game, "bundle");
        press(game, "purchase");
        EXPECT_EQ(rewardTiles(), bundle.rewardsCount);
        press(game, "Pay");
        EXPECT_FALSE(mainPlayer.bundles.contains(id));

        // Twenty cards are shown on a scene of their own, other packs are opened one by one, and a
        // bundle without a pack goes straight to the closing dialog.
        if (bundle.cardsInfo->cardPackId == ShopItemId::TwentyCardPack) {
            ASSERT_TRUE(game.advanceUntil([] { return scenes.currentPath() == ReceivedParams::scenePath; }));
            game.advance(500);
            game.pressBack();
        } else if (bundle.cardsInfo->type == CardsInfo::Type::Pack) {
            leavePack(game);
        }
        ASSERT_TRUE(game.advanceUntil([&] { return game.shows("The bundle is yours. Enjoy it!"); }));
        press(game, "Done Button");
        // Joined, the two paths equal the home screen's only if no overlay is left.
        EXPECT_EQ(scenes.currentPath() + scenes.overlayPath(), HomeParams::scenePath);
        EXPECT_EQ(mainPlayer.gold, gold + bundle.goldAmount);
        EXPECT_EQ(mainPlayer.nectar, nectar + bundle.nectarAmount);
        EXPECT_GT(mainPlayer.cards.size(), cards);
        EXPECT_EQ(std::get<0>(belongings()), std::get<0>(belongingsOnServer(game)));
        EXPECT_EQ(mainPlayer.cards.size(), game.account().cards.size());

        // The week's other bundle has the button now, and after a load too.
        const std::optional<int> next = mainPlayer.activeBundleId;
        EXPECT_TRUE(next && game.shows("bundle"));
        ASSERT_FALSE(game.load());
        EXPECT_FALSE(mainPlayer.bundles.contains(id));
        EXPECT_EQ(mainPlayer.activeBundleId, next);
        // Leaves this week behind, so that the search for the next bundle starts in a new one.
        game.skip(week);
        ASSERT_FALSE(game.load());
    }
}

TEST_F(Offers, TheButtonsComeWhenTheLastRewardHasLanded)
{
    const std::string product = R"("gold_pack_info": {"price": {"8": 100000}}, "discount_ratio": 0.25)";
    int hero = 0;
    for (const auto& [id, kind] : Card.baseCards())
        hero = kind.isHero ? id : hero;
    // The number is that of the tiles that appear, whatever rewards_count says: the first record
    // claims 4 and shows 1. The second shows gold, nectar, potion, boost and three cards, which
    // makes 7. The third has an unknown card and a hero, so none.
    const std::pair<std::string, int> cases[] = {
        {R"("gold_amount": 5, "rewards_count": 4)", 1},
        {R"("gold_amount": 5, "nectar_amount": 5, "fill_potion": true, "boost_pack_type": 22, "card_info": {"type": 1,
            "cards": [{"id": 1, "base_card_id": 100}, {"id": 2, "base_card_id": 101}, {"id": 3, "base_card_id": 102}]})",
         7},
        {concat(R"("card_info": {"type": 1, "cards": [{"id": 1, "base_card_id": 99999}, {"id": 2, "base_card_id": )",
                hero, "}]}"),
         0}};
    for (const auto& [rewards, tiles] : cases) {
        offer(concat('{', product, ',', rewards, '}'));
        game.tap("bundle");
        // Each tile adds 600 ms: one gives 2150 ms, seven give 5750. The buttons are still out of
        // reach then and must be there 350 ms later.
        game.advance(tiles > 0 ? 1550 + 600 * tiles : 600);
        EXPECT_FALSE(game.canReach("purchase") || game.canReach("later")) << tiles;
        game.advance(350);
        EXPECT_TRUE(game.canReach("purchase")) << tiles;
        EXPECT_EQ(rewardTiles(), tiles);
        // The price before the discount: 100,000 and a quarter of it on top.
        EXPECT_EQ(game.text("realPrice"), "125,000 Toman");
        press(game, "later");
    }
}

TEST_F(Offers, TheGiftRestsWhileItsBundleIsOpenAndGoesWithItsTime)
{
    offer(R"({"gold_amount": 5, "gold_pack_info": {}})");
    EXPECT_TRUE(giftMoves());
    game.tap("bundle");
    EXPECT_FALSE(giftMoves());
    // A tap near the upper edge of the screen, outside the offer, closes it.
    game.tapAt({stage.centre().x, 8});
    game.advance(400);
    EXPECT_TRUE(giftMoves());

    game.tap("bundle");
    // Brings the clock to the bundle's end while it lies open. The purchase is then turned down,
    // and the button goes as well.
    game.skip(3600);
    press(game, "purchase");
    EXPECT_TRUE(game.shows("This offer has ended. Keep an eye out for the next one!"));
    press(game, "Done Button");
    EXPECT_EQ(scenes.overlayPath(), "");
    EXPECT_FALSE(game.shows("bundle") || mainPlayer.canBuyBundle);
}

TEST_F(Offers, ABundleThatIsNotPaidForStaysOnSale)
{
    const auto before = belongings();
    for (const std::string choice : {"Cancel", "Fail"}) {
        press(game, "bundle");
        press(game, "purchase");
        press(game, choice);
        // A cancelled payment closes without a word, whereas a failed one has a dialog to dismiss.
        if (choice == "Fail")
            press(game, "Done Button");
        EXPECT_EQ(scenes.overlayPath(), "") << choice;
        EXPECT_TRUE(giftMoves() && nothingIsLeftWaiting()) << choice;
    }
    // A new player starts with three, and none of them is gone.
    EXPECT_EQ(mainPlayer.bundles.size(), 3);
    EXPECT_EQ(belongings(), before);
}

TEST_F(Offers, ABundleBoughtFromItsCardLeavesTheShop)
{
    goToWeekOf(3);
    openShop();
    press(game, "bundle3.buy");
    press(game, "purchase");
    press(game, "Pay");
    // Nothing cuts the rewards' flight short.
    game.pressBack();
    press(game, "Done Button");
    EXPECT_EQ(scenes.currentPath() + scenes.overlayPath(), ShopParams::scenePath);
    EXPECT_FALSE(game.shows("bundle3"));
    EXPECT_TRUE(game.shows("bundle5"));

    game.skip(week);
    // A little over a second, for the shop to notice by itself, without a load, that the week is
    // over.
    game.advance(1100);
    EXPECT_FALSE(game.shows("bundle5"));
}

TEST_F(Offers, TheAvatarBundleCostsNectarOnceHoweverTheRestGoes)
{
    // Leaves just the bundles that aren't sold for money, so that the one for nectar is in easy
    // reach in the shop.
    std::erase_if(mainPlayer.bundles, [](const auto& row) { return row.second.goldPackInfo.has_value(); });
    openShop();
    const auto buy = [&](const std::string& expected) {
        press(game, "bundle6.buy");
        EXPECT_TRUE(game.shows(expected)) << game.tree();
        press(game, "Done Button");
    };
    // One short of the price of 40, so no purchase is made.
    giveNectar(39);
    buy("Special Offer");
    // The reply carries the balance but no avatar. The game takes over the 12 even though it has
    // to report a failure.
    game.answer(API_Buy_Avatar_Pack, Json{{"nectar", 12}});
    buy("We couldn't change your avatar. Please try again.");
    EXPECT_EQ(mainPlayer.nectar, 12);

    giveNectar(100);
    // Here the purchase itself succeeds and only saving the avatar is refused. The player learns
    // of that first, then gets the bundle all the same, for 40 of his 100.
    game.answer(API_PROFILE_SET_PLAYER_INFO, standin::Refusal{100});
    buy("Couldn't Save Your Avatar");
    ASSERT_TRUE(game.advanceUntil([&] { return game.shows("The bundle is yours. Enjoy it!"); }));
    press(game, "Done Button");
    EXPECT_FALSE(game.shows("bundle6"));
    EXPECT_EQ(mainPlayer.nectar, 60);

    game.skip(week);
    ASSERT_FALSE(game.load());
    // The load has brought the other bundles back.
    std::erase_if(mainPlayer.bundles, [](const auto& row) { return row.second.goldPackInfo.has_value(); });
    openShop();
    // Read before the purchase, which takes the bundle away.
    const int shown = mainPlayer.bundles.at(6).avatar->avatarSetId;
    buy("The bundle is yours. Enjoy it!");
    const standin::Account account = game.account();
    // 60 were left last week, and the second purchase costs another 40.
    EXPECT_EQ(account.nectar, 20);
    EXPECT_EQ(account.profile.ownedAvatars.size(), 6);
    EXPECT_EQ(account.profile.avatarId, shown);
}

// ---- The ladder.

TEST_F(Offers, ANewPlayerClimbsTheWholeLadder)
{
    // A copy, since the steps' contents are compared while the player's own ladder changes.
    const Ladder ladder = *mainPlayer.ladder;
    ASSERT_EQ(ladder.data.size(), 10);
    press(game, "ladder");
    for (int number = 1; number <= 10; ++number) {
        SCOPED_TRACE(number);
        // Steps are named from 1 and stored from 0.
        const LadderStep& step = ladder.data[number - 1];
        const auto before = belongings();
        // Just one step can be bought at a time: the one after it isn't open yet, and the one
        // before it is used up.
        EXPECT_FALSE(number < 10 && game.get<ZNButtonView>(concat("step", number + 1, ".buy")).isEnabled());
        EXPECT_FALSE(number > 1 && game.get<ZNButtonView>(concat("step", number - 1, ".buy")).isEnabled());
        press(game, concat("step", number, ".buy"));
        if (step.purchaseType == LadderStep::PurchaseType::Paid)
            press(game, "Pay");
        if (step.cardsInfo)
            leavePack(game);
        EXPECT_EQ(scenes.overlayPath(), LadderDetailsParams::scenePath);
        EXPECT_EQ(mainPlayer.ladder->step, number);
        EXPECT_NE(belongings(), before);
        EXPECT_EQ(belongings(), belongingsOnServer(game));
        // The event counts from 0, so step 1 is reported as ladder_0.
        EXPECT_EQ(phone.gameAnalytics.designEvents.back(), concat("ladder_", number - 1));
    }
    EXPECT_FALSE(game.get<ZNButtonView>("step10.buy").isEnabled());

    ASSERT_FALSE(game.load());
    EXPECT_EQ(mainPlayer.ladder->step, 10);
    game.skip(week);
    ASSERT_FALSE(game.load());
    // A new week brings a new ladder, and the climb starts from the bottom.
    EXPECT_EQ(mainPlayer.ladder->step, 0);
}

TEST_F(Offers, ALadderThatLiesOpenSellsNothingAfterItsWeek)
{
    for (const char* button : {"ladder", "step1.buy", "step2.buy"})
        press(game, button);
    // Goes exactly to the end of the ladder, without a load, so the overlay still shows its old
    // steps.
    game.skip(secondsLeft(mainPlayer.ladder->finishTime));
    press(game, "step3.buy");
    EXPECT_EQ(game.text("alertText"), "This offer has ended. Keep an eye out for the next one!");
    EXPECT_FALSE(game.shows("Pay"));
}

TEST_F(Offers, ADoubleTapClaimsOneStep)
{
    press(game, "ladder");
    // Keeps the server's answer back, so that the second tap falls while the first claim is still
    // open.
    game.hold();
    // The place is taken once, so that both taps hit it whatever happens to the button in between.
    const Point button = game.get("step1.buy").localToContent();
    game.tapAt(button);
    game.tapAt(button);
    game.release();
    game.advance(300);
    EXPECT_EQ(game.requests(API_BuyProgressBundle).size(), 1);
    EXPECT_EQ(mainPlayer.ladder->step, 1);
}

TEST_F(Offers, TheNextStepCanBeTakenAtTheEdgeOfItsButton)
{
    press(game, "ladder");
    press(game, "step1.buy");
    game.advance(1000);
    const Rect button = game.get("step2.buy").contentBounds();
    // Four units inside the left edge. The whole width of the button must take the tap once the
    // next step has moved into place.
    game.tapAt({button.left() + 4, button.centre().y});
    game.advance(300);
    EXPECT_EQ(mainPlayer.ladder->step, 2);
}

TEST_F(Offers, ALadderThatIsInterruptedWhileItClosesStaysClosed)
{
    press(game, "ladder");
    game.pressBack();
    // Comes up while the ladder is still closing. Dismissing it must not bring back an overlay
    // that the player has already left.
    showSimpleDialog("Error", "Error occurred");
    game.advance(1000);
    press(game, "Done Button");
    EXPECT_FALSE(scenes.overlay());
}

TEST_F(Offers, TheLadderComesBackAfterEachFailureWithTheSameStep)
{
    // The ladder has to return after each dialog with the step unchanged and nothing pending, or
    // the next try in the test couldn't begin.
    const auto expectFailure = [&](const char* title, int step) {
        EXPECT_TRUE(game.advanceUntil([&] { return game.shows(title); }, 2000)) << title;
        press(game, "Done Button");
        EXPECT_EQ(scenes.overlayPath(), LadderDetailsParams::scenePath);
        EXPECT_EQ(mainPlayer.ladder->step, step);
        EXPECT_TRUE(nothingIsLeftWaiting());
    };
    press(game, "ladder");
    game.answer(API_BuyProgressBundle, standin::Refusal{100});
    press(game, "step1.buy");
    expectFailure("Oops!", 0);

    press(game, "step1.buy");
    press(game, "step2.buy");
    // The first two steps are free, and step 3 is the first to be paid. Unlike a bundle, it shows
    // the same dialog for a cancelled payment as for a failed one.
    for (const char* choice : {"Cancel", "Fail"}) {
        press(game, "step3.buy");
        press(game, choice);
        expectFailure("Purchase Failed", 2);
    }
}

TEST_F(Offers, AStepThatMayHaveBeenPaidIsNotCalledAFailure)
{
    for (const char* button : {"ladder", "step1.buy", "step2.buy", "step3.buy"})
        press(game, button);
    // Just over two minutes on the payment page without a choice. The game can't know whether
    // money has changed hands, so it speaks of a pending payment.
    game.advance(121'000);
    ASSERT_TRUE(showsAlert(game, "Ladder Title"));
    EXPECT_EQ(game.text("alertText"), Language[paymentPending]);

    // The payment goes through, but the reply to its receipt is lost, which leaves the outcome as
    // open as before.
    game.answer(API_BuyProgressBundle, standin::Fault::Lost);
    press(game, "Pay");
    ASSERT_TRUE(game.advanceUntil([&] { return game.shows("Reload"); }));
    EXPECT_EQ(game.text("alertText"), Language[paymentPending]);
    // While he reads, the receipt is sent again.
    game.advance(15'000);
    ASSERT_TRUE(reloadsFrom(game, "Ladder Title"));
    game.advance(300);
    EXPECT_TRUE(game.shows(Language["Purchase Delivered"]));
    // The receipt reached the server more than once, yet the ladder stands at 3 and not further.
    EXPECT_EQ(mainPlayer.ladder->step, 3);
}

TEST_F(Offers, ALostReplyLeadsToTheLoadThatTellsWhatWasGiven)
{
    const auto lose = [&](const char* path, const char* button) {
        // The server gives the reward and just its reply is lost. The game can't tell, so it
        // offers a reload, after which both sides must agree.
        game.answer(path, standin::Fault::Lost);
        press(game, button);
        ASSERT_TRUE(game.advanceUntil([&] { return game.shows("Reload"); }));
        press(game, "Done Button");
        ASSERT_TRUE(comesHome(game));
        EXPECT_EQ(belongings(), belongingsOnServer(game));
    };
    press(game, "ladder");
    lose(API_BuyProgressBundle, "step1.buy");
    EXPECT_EQ(mainPlayer.ladder->step, 1);

    giveNectar(100);
    std::erase_if(mainPlayer.bundles, [](const auto& row) { return row.second.goldPackInfo.has_value(); });
    openShop();
    lose(API_Buy_Avatar_Pack, "bundle6.buy");
    // The avatar bundle has cost its 40 once.
    EXPECT_EQ(mainPlayer.nectar, 60);
}

TEST_F(Offers, TheLadderCanFadeInAndNameARewardAndItsButtonFadeOut)
{
    press(game, "ladder");
    // Starts the elements out of sight again, so the button is out of reach at first and back
    // within a second.
    dynamic_cast<LadderDetailsView&>(*scenes.overlay()).animateElements();
    EXPECT_FALSE(game.canReach("step1.buy"));
    game.advance(1000);
    EXPECT_TRUE(game.canReach("step1.buy"));

    // Only their number matters here, for the text about two cards.
    const UserCards cards{{1, {}}, {2, {}}};
    for (const auto& [index, text] :
         {std::pair{0, "Gold received!"}, {2, "2 Cards received!"}, {4, "Boost activated!"}}) {
        LadderDetailsView::showRewardPopup(mainPlayer.ladder->data[index], cards);
        EXPECT_EQ(game.text("alertText"), text);
        press(game, "Done Button");
    }

    game.get<LadderButton>("ladder").removeLadderButton();
    game.advance(600);
    EXPECT_FALSE(game.shows("ladder"));
}

TEST_F(Offers, TheServerGivesNoPaidStepForNothingAndNoOfferTwice)
{
    standin::ScriptedPlayer player(game.server());
    player.load();
    // More than enough, so that no refusal below is for want of nectar.
    player.changeAccount([](standin::Call&, standin::Account& account) { account.nectar = 1000; });
    const auto isGiven = [&](const char* path, const Json& body = Json::object()) {
        return player.post(path, body)["status"].boolean();
    };
    // The && keeps the order: the first two steps are claimed one after the other, both free.
    EXPECT_TRUE(isGiven(API_BuyProgressBundle) && isGiven(API_BuyProgressBundle));
    // The third has to be paid, so it is refused both without a receipt and with one that the
    // store doesn't know.
    EXPECT_FALSE(isGiven(API_BuyProgressBundle));
    EXPECT_FALSE(isGiven(API_BuyProgressBundle, {{"receipt", "forged"}, {"type", 203}, {"store", 8}}));
    // Bundle 1 is sold for money and can't be had through the purchase for nectar.
    EXPECT_FALSE(isGiven(API_Buy_Avatar_Pack, {{"bundle_id", 1}}));
    EXPECT_TRUE(isGiven(API_Buy_Avatar_Pack, {{"bundle_id", 6}}));
    EXPECT_FALSE(isGiven(API_Buy_Avatar_Pack, {{"bundle_id", 6}}));

    // What he still sees is last week's.
    game.skip(week);
    // No load has told him of the new week, so his request is about offers that are over, and the
    // server must not take it for the new ones.
    EXPECT_FALSE(isGiven(API_BuyProgressBundle) || isGiven(API_Buy_Avatar_Pack, {{"bundle_id", 6}}));
}

// ---- What has been paid for.

TEST(OffersOnTheWeb, BothOverlaysOutlastThePhoneNumberAndThePaymentPage)
{
    // This store asks for a phone number and sends the player to a payment page. The overlay he
    // came from has to be there again afterwards.
    TestGame game({.scene = HomeParams::scenePath, .player = TestGame::Who::Fresh, .store = "parsian"});
    const auto pay = [&game] {
        givePhoneNumber(game);
        press(game, "Pay");
    };
    for (const char* button : {"ladder", "step1.buy", "step2.buy", "step3.buy"})
        press(game, button);
    pay();
    leavePack(game);
    // The ladder is back and has moved on to the step after the paid one.
    EXPECT_TRUE(game.advanceUntil([&] { return game.canReach("step4.buy"); }));
    game.pressBack();

    for (const char* button : {"bundle", "purchase"})
        press(game, button);
    pay();
    leavePack(game);
    press(game, "Done Button");
    EXPECT_EQ(scenes.overlayPath(), "");
    EXPECT_EQ(mainPlayer.bundles.size(), 2);
    EXPECT_EQ(belongings(), belongingsOnServer(game));
}

namespace {

struct Interruption {
    bool isLadder;
    // The server has the receipt before the game ends.
    bool hasArrived;
    // Time that passes between the payment and the next start. Zero stays in the same week.
    Seconds absence;
};

// GoogleTest finds this function by its name and uses it to show the parameter in its output.
void PrintTo(const Interruption& interruption, std::ostream* out)
{
    *out << (interruption.isLadder ? "step" : "bundle") << (interruption.hasArrived ? "_arrived" : "_lost")
         << (interruption.absence > 0 ? "_ended" : "");
}

class PaidOffer : public testing::TestWithParam<Interruption> {};

} // namespace

TEST_P(PaidOffer, IsHonouredOnceAlthoughTheGameWasKilled)
{
    const auto [isLadder, hasArrived, absence] = GetParam();
    // Lives longer than the games below, so that each start finds the same server and the same
    // documents on the phone.
    const auto world = std::make_shared<TestWorld>();
    size_t cards = 0;
    int bundleId = 0;
    {
        TestGame game({.scene = HomeParams::scenePath, .player = TestGame::Who::Fresh, .world = world});
        cards = mainPlayer.cards.size();
        bundleId = *mainPlayer.activeBundleId;
        for (const char* button : isLadder ? std::vector{"ladder", "step1.buy", "step2.buy", "step3.buy"}
                                           : std::vector{"bundle", "purchase"})
            press(game, button);
        // Either the request arrives and its reply is held back, or it doesn't get out at all. In
        // both cases the game hasn't got its reward when the block ends and takes it away.
        hasArrived ? game.hold() : game.transport().setReachable(false);
        press(game, "Pay");
        ASSERT_EQ(mainPlayer.cards.size(), cards);
        // Makes sure that the case is the one intended: the server has given the cards just when
        // the receipt has arrived.
        ASSERT_EQ(game.account().cards.size() > cards, hasArrived);
        game.skip(absence);
    }

    std::optional<decltype(belongings())> delivered;
    // The first start delivers what was paid for. The second must add nothing, although the
    // receipt may still be on the phone.
    for (int start = 0; start < 2; ++start) {
        TestGame game({.world = world});
        game.start();
        ASSERT_TRUE(comesHome(game));
        game.advance(1000);
        EXPECT_EQ(belongings(), belongingsOnServer(game));
        // At the first start there is nothing to compare with yet, so this holds by itself. At the
        // second it demands the same belongings.
        EXPECT_EQ(belongings(), delivered.value_or(belongings()));
        delivered = belongings();
        // Both the bundle and the third step hold two cards, so one delivery makes two more and a
        // double one would make four.
        EXPECT_EQ(mainPlayer.cards.size(), cards + 2);
        // It uses up nothing of another week.
        EXPECT_EQ(mainPlayer.ladder->step, isLadder && absence == 0 ? 3 : 0);
        // Not asked at the first start after an absence. From then on, a bundle paid in this week
        // is gone, and one that came round again after five weeks must still be for sale.
        if (!isLadder && (start > 0 || absence == 0)) {
            EXPECT_EQ(mainPlayer.bundles.contains(bundleId), absence > 0);
        }
    }
}

// After five weeks the same bundle is on sale again.
INSTANTIATE_TEST_SUITE_P(Offers, PaidOffer,
                         testing::Values(Interruption{false, true, 0}, Interruption{false, false, 0},
                                         Interruption{false, false, 5 * week}, Interruption{true, true, 0},
                                         Interruption{true, false, 0}, Interruption{true, false, week}));
