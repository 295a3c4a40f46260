#include "Shopping.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "data/GameData.h"
#include "data/TutorialData.h"
#include "features/payments/PaymentEndpoints.h"
#include "features/payments/PurchaseComponent.h"
#include "features/shop/PackScenes.h"
#include "features/shop/ShopEndpoints.h"
#include "features/tutorial/TutorialHosts.h"
#include "model/Settings.h"
#include "scene/ScrollView.h"
#include "server/AvatarPacks.h"
#include "tests/Launch.h"
#include "ui/ActivityIndicatorView.h"

#include <gtest/gtest.h>

namespace {

using Names = std::vector<std::string>;

constexpr int boostsTab = 4;
constexpr TestGame::Who rich = TestGame::Who::Rich;

// The cards by their ids and the dividers by their titles, from left to right.
Names shelf(const TestGame& game)
{
    Names names;
    const Group& row = game.get<ScrollView>("shelf").content;
    for (int index = 0; index < row.childCount(); ++index) {
        // Other children count too: when products are missing, the label that stands in for them
        // appears in the list under its own id, "emptyListLabel".
        const DisplayObject& child = row.child(index);
        // A divider has to be a Group with its title as the second child. The casts are to
        // references, so another layout throws std::bad_cast instead of giving a wrong name.
        names.push_back(child.id == "divider" ? dynamic_cast<Text&>(dynamic_cast<const Group&>(child).child(1)).text()
                                              : child.id);
    }
    return names;
}

// An entry of the price list, with a sale for the next minute if it has a percent.
Json product(int itemId, int amount, int salePercent = 0)
{
    // An id that the table doesn't have throws here, before a half-made entry reaches the game.
    const BaseShopItem& row = gameData.baseShopItems().at(itemId);
    // The row decides whether the amount is sent as nectar or as gold. The ratio of 0.28 is what a
    // card later writes as "+28%".
    Json entry{{"product_uid", row.UID},
               {"price", {{Constants.StoreID, 5}}},
               {row.isNectar ? "nectar_amount" : "gold_amount", amount},
               {"gold_to_price_ratio", 0.28}};
    // A sale is start, end and percent, kept under the store's id. Without a percent the key is
    // left out altogether, so the product counts as not on sale.
    if (salePercent > 0)
        entry.set("onsale", {{Constants.StoreID, Json::Array{serverNow(), serverNow() + 60, salePercent}}});
    return entry;
}

// The list must be set before the shop opens, since opening is what asks for the prices.
void openWithPrices(TestGame& game, Json::Array entries)
{
    game.answer(API_GetProductList, Json(std::move(entries)));
    openShop(game, ShopParams::currencyTab);
}

// Tells whether the button is enabled, not whether it is in sight, so no scrolling is needed
// first. The card must be on the shelf.
bool canBuy(const TestGame& game, int itemId)
{
    return game.get<ZNButtonView>(concat("item", itemId, ".buy")).isEnabled();
}

} // namespace

TEST(Shop, SortsTheListedProductsIntoSections)
{
    // Gold goes from small to large unless the player has the descending flag: item 11 with 1,000
    // stands before item 10 with 3,000. A nectar sale moves the nectar section to the front, but
    // not for a player with that flag, as the third case shows.
    const struct {
        bool isDescending;
        int nectarSale;
        Names shelf;
    } cases[] = {{false, 0, {"Gold", "item11", "item10", "Nectar", "item31"}},
                 {false, 20, {"Nectar", "item31", "Gold", "item11", "item10"}},
                 {true, 20, {"Gold", "item10", "item11", "Nectar", "item31"}}};
    for (const auto& each : cases) {
        TestGame game({.player = rich});
        // Bundles would add a section of their own to the shelf and upset the expected lists.
        mainPlayer.bundles.clear();
        mainPlayer.isGoldPacksDescending = each.isDescending;
        // The server's amounts count, not the table's.
        openWithPrices(game, {product(10, 3000), product(11, 1000), product(31, 500, each.nectarSale)});
        EXPECT_EQ(shelf(game), each.shelf);
        // Opening the shop a second time must neither reorder the products nor double them.
        openShop(game, ShopParams::currencyTab);
        EXPECT_EQ(shelf(game), each.shelf);
    }
}

TEST(Shop, ShowsWhatLevelAndSaleAddUntilTheSaleEnds)
{
    // Each row begins with an amount of 1,000. At level 9 a 20 percent sale adds 200. At level 10
    // gold is multiplied by 2.5, so the sale adds 20 percent of 2,500, which is 500. With the
    // ratio shown, the card leaves the amount out and gives the sum, 2,500 + 500 = 3,000. Nectar
    // has no multiplier at level 10: 40 percent of 1,000 is 400.
    const struct {
        int level;
        bool showsRatio;
        int itemId;
        int percent;
        // Base, amount, bonus, ratio and multiplier.
        Names onSale;
        const char* amountAfterwards;
    } cases[] = {{9, false, 10, 20, {"", "1,000 Gold", "+200", "", ""}, "1,000 Gold"},
                 {10, false, 10, 20, {"1,000 Gold", "2,500 Gold", "+500", "", "x2.5"}, "2,500 Gold"},
                 {10, true, 10, 20, {"1,000 Gold", "", "3,000", "+28%", "x2.5"}, "2,500 Gold"},
                 {10, false, 31, 40, {"", "1,000 Nectar", "+400", "", ""}, "1,000 Nectar"}};
    for (const auto& each : cases) {
        TestGame game({.player = rich});
        game.setLevel(each.level);
        mainPlayer.betterGoldPackRatio = each.showsRatio;
        openWithPrices(game, {product(each.itemId, 1000, each.percent)});
        const auto part = [&](const char* name) { return concat("item", each.itemId, ".", name); };
        Names texts;
        // A hidden part is noted as an empty text, so a single comparison covers both what is
        // shown and what it says.
        for (const char* name : {"base", "amount", "bonus", "ratio", "multiplier"})
            texts.push_back(game.shows(part(name)) ? game.text(part(name)) : "");
        EXPECT_EQ(texts, each.onSale);
        // The 40 percent case expects no "sale" part, though its countdown runs like the others.
        EXPECT_EQ(game.shows(part("sale")), each.percent == 20);
        EXPECT_TRUE(game.shows(part("countdown")));

        // The sale lasts 60 seconds, so 61 put the clock just past its end. The advance then gives
        // the open screen time to notice, without being opened again.
        game.skip(61);
        game.advance(1100);
        EXPECT_FALSE(game.shows(part("sale")) || game.shows(part("countdown")) || game.shows(part("bonus")));
        // What the level adds stays when the sale goes. In the third case the amount, hidden
        // during the sale, comes back as 2,500.
        EXPECT_EQ(game.text(part("amount")), each.amountAfterwards);
    }
}

TEST(Shop, ReckonsASaleByTheServersClock)
{
    TestGame game({.player = rich});
    // The server is an hour ahead of the player. By the player's own clock the first sale below
    // would not have begun yet.
    serverClock.timeDelta = 3600;
    const Seconds now = serverNow();
    EXPECT_TRUE(checkForSale({now, now + 1}));
    // The end is exclusive and the start inclusive: a sale that ends now is over, while the one
    // above that starts now is on.
    EXPECT_FALSE(checkForSale({now - 10, now}));
    EXPECT_FALSE(checkForSale({now + 1, now + 10}));
}

TEST(Shop, FollowsThePlayersLevel)
{
    TestGame game({.player = rich});
    // Level, whether the boosts tab is there, and the number of things on the card pack shelf.
    // Levels 11 and 12 are the two sides of the step at which boosts appear.
    const std::tuple<int, bool, std::size_t> cases[] = {{5, false, 8}, {11, false, 9}, {12, true, 9}, {40, true, 11}};
    for (const auto& [level, hasBoosts, packs] : cases) {
        mainPlayer.level = level;
        openShop(game, ShopParams::cardPacksTab);
        EXPECT_EQ(game.shows("tab4"), hasBoosts) << level;
        EXPECT_EQ(shelf(game).size(), packs) << level;
        EXPECT_TRUE(canBuy(game, ShopItemId::HeroPack));
    }
    mainPlayer.level = 3;
    openShop(game, ShopParams::cardPacksTab);
    // The hero pack's card is still on the shelf at level 3, but its button is disabled. At level
    // 5 above it can be pressed.
    EXPECT_FALSE(canBuy(game, ShopItemId::HeroPack));
}

TEST(Shop, IsWholeForWhoeverRisesALevelInTheChat)
{
    TestGame game({.player = rich});
    openShop(game, ShopParams::currencyTab);
    const Names products = shelf(game);
    game.tap("chatButton");
    game.advance(300);
    // The level changes while the chat covers the shop. Going back must land in the shop again
    // with the same products, though they were laid out at the old level.
    mainPlayer.level = 30;
    game.tap("back");
    game.advance(300);
    EXPECT_EQ(scenes.currentPath(), ShopParams::scenePath);
    EXPECT_EQ(shelf(game), products);
}

TEST(Shop, ShowsTheCardsOfAPackThatIsBoughtAgainAtANewLevel)
{
    TestGame game({.player = rich});
    // The gold is raised on the server's side, enough for both packs twice over. Only the load
    // after it makes the game know of it.
    game.changeAccount([](standin::Call&, standin::Account& account) { account.gold = 3'000'000; });
    game.load();
    for (const auto& [pack, screen] :
         {std::pair{1, ShopAnimationParams::scenePath}, {ShopItemId::TwentyCardPack, ReceivedParams::scenePath}}) {
        openShop(game, ShopParams::cardPacksTab);
        pressBuy(game, pack);
        // Puts the new level between the first purchase and the second, with the screen of the
        // first still open.
        ++mainPlayer.level;
        // Counted after the first purchase, so only the cards of the second can make the number
        // grow.
        const int cards = mainPlayer.numberOfCards();
        pressWhenThere(game, "Buy Again");
        EXPECT_GT(mainPlayer.numberOfCards(), cards);
        EXPECT_EQ(scenes.currentPath(), screen);
    }
}

TEST(Shop, ScrollsToNectarAndShowsTheCurrencyOfEachEnd)
{
    TestGame game({.player = rich});
    game.open(ShopParams::scenePath, ShopParams{.selectedTab = 1, .scrollingToNectarPacks = true});
    game.advance(1200);
    // The wait above lets the scrolling end. The first nectar product then rests near the left
    // edge, within one unit of 80.
    EXPECT_NEAR(game.get("item31").localToContent().x, 80, 1);

    // Eight drags of 360 units carry the shelf to its end, and the pause after each lets it come
    // to rest. Dragging from right to left leads to the nectar, the other way back to the gold,
    // and the currency display must change along.
    const auto swipe = [&game](double from, double to) {
        for (int count = 0; count < 8; ++count) {
            game.drag({from, 120}, {to, 120}, 100);
            game.advance(600);
        }
    };
    swipe(420, 60);
    EXPECT_EQ(game.text("currency.amount"), "1,200");
    swipe(60, 420);
    EXPECT_EQ(game.text("currency.amount"), "750K");
}

TEST(Shop, GivesWhatTheCardOfAProductOnSalePromises)
{
    TestGame game({.player = rich, .store = "test"});
    // Moves the clock on by five days before loading, and the cards below then carry a sale bonus.
    game.skip(5 * 86'400);
    game.load();
    openShop(game, ShopParams::currencyTab);
    // 1,500 is 20 percent of 7,500, and the purchase must give both parts: 7,500 + 1,500 = 9,000.
    EXPECT_EQ(game.text("item11.amount") + game.text("item11.bonus"), "7,500 Gold+1,500");
    const std::int64_t gold = mainPlayer.gold;
    pressBuy(game, 11);
    game.advance(2000);
    EXPECT_EQ(mainPlayer.gold, gold + 9000);
    EXPECT_EQ(game.text("currency.amount"), Language.shortAmount(mainPlayer.gold));

    EXPECT_EQ(game.text("item33.amount") + game.text("item33.bonus"), "150 Nectar+30");
    pressBuy(game, 33);
    game.advance(2000);
    // The player starts with 1,200 nectar, and 150 + 30 come on top, which makes 1,380. The
    // display must also have changed from gold to nectar.
    EXPECT_EQ(game.text("currency.amount"), "1,380");
}

TEST(Shop, PromisesNoPricesWhereTheStoreHasNone)
{
    TestGame game({.player = rich});
    // Has to be set between making the game and opening the shop, which chooses what to show by
    // the store.
    SKComponent.storeType = StoreType::zarinpal;
    openShop(game, ShopParams::currencyTab);
    game.advance(500);
    EXPECT_EQ(game.text("emptyListLabel"), Language[notForSale]);
}

TEST(Shop, AsksForThePricesAgainAfterHelpIfTheyHadFailed)
{
    TestGame game({.player = rich});
    // The refusal serves one request. The next one gets the usual list, which is how the products
    // can appear further down.
    game.answer(API_GetProductList, standin::Refusal{100});
    openShop(game, ShopParams::currencyTab);
    game.advance(500);
    game.tap("OK");
    game.advance(600);
    // Nothing here asks for prices directly. Returning from the help screen must do so, and must
    // also take the label for the empty list away.
    for (const char* button : {"help", "back"}) {
        game.tap(button);
        game.advance(500);
    }
    EXPECT_EQ(scenes.currentPath(), ShopParams::scenePath);
    EXPECT_TRUE(game.shows("item10"));
    EXPECT_FALSE(game.shows("emptyListLabel"));
}

// A pack that has nothing left to give must not take his money.
TEST(Shop, SellsNoAvatarPackOnceTheLastAvatarHasCome)
{
    // Four ways to get the last avatar: the avatar pack itself, the same pack with its reply lost,
    // a gold pack that brings avatars, and a bundle.
    for (const char* lastWay : {"item9", "lostReply", "item14", "bundle6"}) {
        SCOPED_TRACE(lastWay);
        TestGame game({.player = rich, .store = "test"});
        // The avatar of bundle 6 is the one left missing, so that the bundle and the packs all
        // have the same single avatar to give.
        const int last = mainPlayer.bundles.at(6).avatar->avatarSetId;
        game.changeAccount([last](standin::Call&, standin::Account& account) {
            for (const int id : missingAvatars(account))
                if (id != last)
                    account.profile.ownedAvatars.push_back(id);
        });
        openShop(game, ShopParams::currencyTab);
        // Asks the ShopView, the parent of the shelf, for the card. A check of what is shown could
        // take a card that is merely scrolled away for one that is gone.
        const auto isOffered = [&game] {
            return dynamic_cast<ShopView&>(*game.get("shelf").parent()).cardOf(ShopItemId::AvatarPack) != nullptr;
        };
        ASSERT_TRUE(isOffered());
        game.get<ScrollView>("shelf").scrollTo(0);
        // Compared as std::string, since == between two const char pointers would compare
        // addresses and not the text.
        if (lastWay == std::string("bundle6")) {
            game.tap("bundle6.buy");
            game.advance(1000);
        } else if (lastWay == std::string("lostReply")) {
            // The server carries out the purchase and only its answer goes missing. The game
            // learns of the avatar through the reload, so the shop has to be opened again
            // afterwards.
            game.answer(API_Buy_Avatar_Pack, standin::Fault::Lost);
            pressBuy(game, ShopItemId::AvatarPack);
            ASSERT_TRUE(reloadsFrom(game, "Shop"));
            openShop(game, ShopParams::currencyTab);
        } else {
            pressBuy(game, lastWay == std::string("item9") ? ShopItemId::AvatarPack : 14);
            // Without a choice, as if the game had been closed.
            game.advance(1000);
            openShop(game, ShopParams::currencyTab);
        }
        // Read from the server's account, which shows that the avatar was really given in each of
        // the four ways.
        EXPECT_EQ(game.account().profile.ownedAvatars.back(), last);
        EXPECT_EQ(scenes.currentPath(), ShopParams::scenePath);
        EXPECT_FALSE(isOffered() || game.shows("bundle6"));

        // Each load brings the constants again, which say that such packs are sold.
        game.load();
        openShop(game, ShopParams::currencyTab);
        EXPECT_FALSE(isOffered());
        // Without this an empty shelf would pass the check above.
        EXPECT_TRUE(game.shows("item10") || game.shows("bundle2"));
    }
}

TEST(Shop, ShowsTheAvatarsThatComeWithAGoldPack)
{
    TestGame game({.player = rich, .store = "test"});
    openShop(game, ShopParams::currencyTab);
    EXPECT_TRUE(game.shows("item14.avatar"));
    EXPECT_FALSE(game.shows("item13.avatar"));
    const std::int64_t gold = mainPlayer.gold;
    // The avatars are counted on the server's account and the gold in the game, so both sides of
    // the purchase are checked. Item 14 brings three avatars besides its gold.
    const std::size_t avatars = game.account().profile.ownedAvatars.size();
    pressBuy(game, 14);
    game.advance(2000);
    EXPECT_GT(mainPlayer.gold, gold);
    EXPECT_EQ(scenes.currentPath(), ShopAnimationParams::scenePath);
    EXPECT_EQ(game.account().profile.ownedAvatars.size(), avatars + 3);
}

TEST(Shop, SellsPacksAndBoostsWithoutAPriceList)
{
    TestGame game({.player = rich});
    game.answer(API_GetProductList, standin::Refusal{ErrorCode::NotForSale});
    openShop(game, ShopParams::currencyTab);
    game.advance(500);
    // The refusal must end the waiting as well, or the indicator would stay over the alert.
    EXPECT_FALSE(activityIndicator.isShowing());
    game.tap("OK");
    game.advance(600);
    // Bundles and avatar packs keep their places. The label replaces just the gold and nectar
    // sections, which need the price list.
    EXPECT_EQ(shelf(game),
              (Names{"Special Offers", "bundle2", "bundle5", "Avatar Packs", "bundle6", "emptyListLabel"}));

    game.tap("tab4");
    pressBuy(game, 18);
    // value() throws if the purchase has set no boost.
    EXPECT_EQ(mainPlayer.xpBoost.value().id, 18);
    game.tap("tab2");
    pressBuy(game, 1);
    EXPECT_EQ(scenes.currentPath(), ShopAnimationParams::scenePath);
}

TEST(Shop, SendsNothingThatThePlayerCannotPayOrKeep)
{
    // The first three cases fall one short of the price, such as 1,999 gold for a pack of 2,000.
    // The last two lack room for cards: 181 and twenty more would make 201, whereas the crystal
    // test below fills the basket to exactly 200.
    const struct {
        int itemId;
        std::int64_t gold;
        std::int64_t nectar;
        int cards;
        const char* button;
    } cases[] = {{2, 1999, 5000, 0, "Get Gold"},
                 // His fourth hero.
                 {ShopItemId::HeroPack, 5000, 249, 0, "Get Nectar"},
                 {18, 5000, 149, 0, "Get Nectar"},
                 {1, 5000, 0, 199, "OK"},
                 {ShopItemId::TwentyCardPack, 50'000, 0, 181, "OK"}};
    for (const auto& each : cases) {
        TestGame game({.player = rich});
        // Must come before the two lines below, because it loads the player again and would
        // overwrite his gold and nectar.
        fillBasket(game, each.cards);
        mainPlayer.gold = each.gold;
        mainPlayer.nectar = each.nectar;
        openShop(game, each.itemId == 18 ? boostsTab : ShopParams::cardPacksTab);
        pressBuy(game, each.itemId);
        EXPECT_TRUE(game.shows(Language[each.button])) << each.itemId;
        // The game itself has to refuse. The server's account was not made poorer, so it could
        // well accept a request.
        EXPECT_TRUE(game.requests(API_BuyCardPack).empty() && game.requests(API_Buy_Boost_Pack).empty());
    }
}

TEST(Shop, WritesThePricesOutWhereButtonsHaveNoIcons)
{
    TestGame game({.player = rich});
    mainPlayer.unifiedGoldIcon = false;
    openShop(game, boostsTab);
    // The price of item 19 comes with the reply to the purchase of item 18, and its button must
    // change while the tab stays open.
    game.answer(API_Buy_Boost_Pack, Json{{"xpboost_created_at", serverNow()}, {"next_prices", {{"19", 1777}}}});
    pressBuy(game, 18);
    EXPECT_EQ(game.text("item19.buy"), "1,777G");

    game.tap("tab2");
    EXPECT_EQ(game.text("item2.buy"), "2,000G");
    // A nectar price is written as the bare number, while gold gets a G.
    EXPECT_EQ(game.text("item32.buy"), "250");
    // A hero is paid in nectar all the same.
    mainPlayer.gold = 0;
    pressBuy(game, ShopItemId::HeroPack);
    EXPECT_EQ(scenes.currentPath(), ShopAnimationParams::scenePath);
}

TEST(Shop, WarnsOfCrystalsOnceAndThenSellsOne)
{
    TestGame game({.player = rich});
    // No load is needed here, since fillBasket loads the player after adding the cards.
    game.changeAccount([](standin::Call&, standin::Account& account) { account.gold = 3'000'000; });
    game.setLevel(40);
    fillBasket(game, 199);
    openShop(game, ShopParams::cardPacksTab);
    pressBuy(game, ShopItemId::CrystalPack);
    EXPECT_TRUE(game.shows(Language["Crystal CardPack Warning"]));
    // The first press brings the warning and sends nothing. After it has been closed, the same
    // button buys at once.
    EXPECT_TRUE(game.requests(API_BuyCardPack).empty());

    game.pressBack();
    game.advance(600);
    pressBuy(game, ShopItemId::CrystalPack);
    // 199 cards and one more reach 200, which is still allowed.
    EXPECT_EQ(mainPlayer.numberOfCards(), 200);
    // The newest card is the last entry, and it must be of a veteran kind.
    EXPECT_GT(mainPlayer.cards.rbegin()->second.base().veteran_level, 0);
}

TEST(Shop, RaisesEveryCardOnceByTheLatestPowerBoost)
{
    TestGame game({.player = rich});
    game.changeAccount([](standin::Call&, standin::Account& account) { account.nectar = 2000; });
    game.load();
    // A copy, because the boosts below change the card in the player's collection.
    const UserCard before = mainPlayer.cards.begin()->second;
    openShop(game, boostsTab);
    pressBuy(game, 22);
    pressBuy(game, 23);
    EXPECT_EQ(mainPlayer.nectar, 2000 - 150 - 1500);
    // Ten percent more, rounded up in whole numbers: a power of 51 gives (561 + 9) / 10 = 57. It
    // is reckoned from the power before both boosts, so the second replaces the first and is not
    // added to it.
    EXPECT_EQ(mainPlayer.card(before.id)->power, (before.power * 11 + 9) / 10);

    game.tap("tab2");
    pressBuy(game, 4);
    // A card bought while the boost runs comes in already raised, and keeps its plain power beside
    // it for when the boost ends.
    const UserCard& bought = mainPlayer.cards.rbegin()->second;
    EXPECT_EQ(bought.powerBeforeBoost, bought.base().power);
    EXPECT_EQ(bought.power, (bought.base().power * 11 + 9) / 10);
}

TEST(Shop, ChargesTheBoostPriceThatItShowsAfterANewLevel)
{
    TestGame game({.player = rich});
    game.setLevel(19);
    // The server's account and the game reach level 20 separately, with no load between them that
    // would refresh the prices.
    game.changeAccount([](standin::Call&, standin::Account& account) { account.level = 20; });
    mainPlayer.reachLevel(20);
    // Read before the purchase, as the reply to one can bring new prices. priceNumber is rounded
    // because nectar is counted in whole numbers.
    const auto price = std::llround(gameData.baseShopItems().at(18).priceNumber);
    const std::int64_t nectar = mainPlayer.nectar;
    openShop(game, boostsTab);
    pressBuy(game, 18);
    game.advance(2000);
    EXPECT_EQ(mainPlayer.nectar, nectar - price);
}

TEST(Shop, KeepsTheNextPricesOfBoosts)
{
    TestGame game({.player = rich});
    openShop(game, boostsTab);
    // Of the three prices only that of 19, a boost, may be taken over. Item 1 is a card pack and
    // keeps its 600, and an unknown id such as 99 must do no harm.
    game.answer(API_Buy_Boost_Pack,
                Json{{"xpboost_created_at", serverNow()}, {"next_prices", {{"19", 777}, {"1", 5}, {"99", 5}}}});
    pressBuy(game, 18);
    game.advance(2000);
    EXPECT_EQ(game.requests(API_Buy_Boost_Pack).at(0), (Json{{"type", 18}, {"with_nectar", true}}));
    EXPECT_EQ(mainPlayer.xpBoost.value().id, 18);
    EXPECT_EQ(game.text("item19.buy.price"), "777");
    openShop(game, boostsTab);
    // Still there after the shop is opened again, so the price is kept in the data and not just on
    // the button.
    EXPECT_EQ(game.text("item19.buy.price"), "777");
    EXPECT_EQ(gameData.baseShopItems().at(1).priceNumber, 600);
}

TEST(Shop, OffersTheReloadWhenAPacksReplyIsLost)
{
    TestGame game({.player = rich});
    openShop(game, ShopParams::cardPacksTab);
    game.answer(API_BuyCardPack, standin::Fault::Lost);
    pressBuy(game, 1);
    ASSERT_TRUE(game.advanceUntil([&] { return game.shows("Reload"); }));
    EXPECT_EQ(game.text("alertText"), Language["Network error"]);
    // The request is not repeated by itself. The server may have made the sale already, and a
    // second request could buy the pack twice.
    EXPECT_EQ(game.requests(API_BuyCardPack).size(), 1u);
    EXPECT_FALSE(activityIndicator.isShowing());
}

TEST(Shop, TellsOfTheBankUntilItHasBeenHeard)
{
    TestGame game({.player = rich});
    game.changeAccount([](standin::Call&, standin::Account& account) { account.bank.level = 4; });
    game.load();
    // During the tutorial the mentor must keep quiet about the bank, and this visit must not count
    // as having told of it.
    game.open(ShopParams::scenePath, ShopParams{.selectedTab = 2, .isTutorial = true});
    game.advance(1500);
    EXPECT_FALSE(game.shows("mentorDialog"));

    // A change of screen in the middle of it takes the mentor along.
    openShop(game, ShopParams::cardPacksTab);
    // Left before the mentor was heard to the end, so he must begin again at the next visit.
    game.open(HomeParams::scenePath);
    EXPECT_FALSE(game.shows("mentorDialog") || game.shows("dimBackground"));

    openShop(game, ShopParams::cardPacksTab);
    game.advance(2000);
    // The card pack tab was asked for, yet item 10, a gold product, is in sight: the mentor's talk
    // brings the currency shelf up.
    EXPECT_TRUE(game.shows(Language["Fig says the advantage of gold purchase"]) && game.shows("item10"));
    game.tapAt(stage.centre());
    game.advance(2000);
    EXPECT_FALSE(game.shows("dimBackground"));
    openShop(game, ShopParams::cardPacksTab);
    EXPECT_FALSE(game.shows("mentorDialog"));
}

TEST(Shop, LetsTheTutorialSellOnePackAndLeadHome)
{
    TestGame game({.player = rich});
    game.open(ShopParams::scenePath, ShopParams{.selectedTab = 2, .isTutorial = true});
    int done = 0;
    // The callback reports that the step is done. It must come once, with the purchase and not
    // before.
    tutorialHosts.perform(*scenes.current(), {.key = "pointAtPack", .packId = 1}, [&] { ++done; });
    game.advance(300);
    // Going back is blocked during the lesson. Had it worked, the pointer checked below would be
    // gone.
    game.pressBack();
    EXPECT_FALSE(game.shows("tab1") || game.shows("back") || game.shows("chatButton") || game.canReach("item2.buy"));
    EXPECT_TRUE(game.shows("pointer") && game.shows("currency"));

    pressBuy(game, 1);
    EXPECT_EQ(done, 1);
    game.advance(4000);
    EXPECT_FALSE(game.shows("Buy Again"));
    // Once the pack has been opened, going back leads home, and the next visit has its tabs and
    // the other packs again.
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
    openShop(game, ShopParams::cardPacksTab);
    EXPECT_TRUE(game.shows("tab1") && canBuy(game, 2));
}

TEST(Shop, BringsThePackOfTheLessonIntoSightAndPointsAtIt)
{
    TestGame game({.player = rich});
    openShop(game, ShopParams::cardPacksTab);
    settings.setSettingForKey(Setting::activeTutorial, "shop");
    for (const auto& [state, card] : {std::pair{"buySimplePack", "item1"}, {"gotoShopForGoodPack", "item2"}}) {
        // Scrolls the shelf away first, so that the card can't be in reach merely because nothing
        // has moved.
        game.get<ScrollView>("shelf").scrollTo(600);
        // The state picks the card, and has to be written before the shop is opened again.
        settings.setSettingForKey(Setting::activeTutorialState, state);
        openShop(game, ShopParams::cardPacksTab);
        EXPECT_EQ(game.get("pointer").parent()->id, card);
        EXPECT_TRUE(game.canReach(concat(card, ".buy")));
    }
}

TEST(Shop, EndsTheLessonOnBoosts)
{
    TestGame game({.player = rich});
    settings.setSettingForKey(Setting::activeTutorial, "boosts");
    settings.setSettingForKey(Setting::activeTutorialState, "showBoosts");
    openShop(game, boostsTab);
    game.advance(2500);
    game.tap("OK");
    game.advance(600);
    // The end leaves a lasting mark and also clears the active tutorial, so that the lesson is not
    // taken up again.
    EXPECT_TRUE(settings["boostsTutorialFinished"].boolean());
    EXPECT_FALSE(settings.has(Setting::activeTutorial));
}
