/*
 * Buys packs in a simulated game and follows their opening: the cards shown, the counters, the
 * buttons and the scene that comes after. Time moves only when a test advances it, so the waits
 * must be long enough for the animations before anything is tapped. Several tests prepare a
 * refusal or a lost reply for the next request, then compare the player in the game with the
 * account on the server to see that nothing was charged wrongly.
 */
#include "Launch.h"
#include "Shopping.h"
#include "core/Endpoints.h"
#include "core/Language.h"
#include "data/GameData.h"
#include "features/avatars/AvatarView.h"
#include "features/cards/CardView.h"
#include "features/navigation/CardScenes.h"
#include "features/payments/PaymentEndpoints.h"
#include "features/shop/PackScenes.h"
#include "features/shop/ShopEndpoints.h"
#include "model/Settings.h"
#include "tests/ScriptedPlayer.h"

#include <gtest/gtest.h>

namespace {

constexpr TestGame::Who rich = TestGame::Who::Rich;
// How far to advance until a pack has been opened. Offered heroes need the shorter time below.
constexpr int openingTime = 3800;
constexpr int heroesTime = 2200;

// Collects the views of one type that are showing, in the order of the stage's tree. The stage
// keeps owning them, so the pointers must not be used once their scene has gone.
template <class View>
std::vector<View*> onShow()
{
    std::vector<View*> views;
    stage.root.forEachDescendant([&](DisplayObject& object) {
        if (auto* view = dynamic_cast<View*>(&object); view && view->isShowing())
            views.push_back(view);
    });
    return views;
}

std::string firstHerosButton()
{
    // With no card on show, at() throws here instead of reading past the end.
    return onShow<CardView>().at(0)->id + ".choose";
}

} // namespace

TEST(ShopOpening, ShowsThePacksCardsBeforeATapGoesOn)
{
    TestGame game({.player = rich});
    const int cards = mainPlayer.numberOfCards();
    openShop(game, ShopParams::cardPacksTab);
    pressBuy(game, 4);
    // The pack is paid for, but the counter still shows the gold from before, and falls by the
    // price of 10K during the opening.
    EXPECT_EQ(game.text("goldCounter"), "750K");
    game.advance(3000);
    // Neither this tap nor the back button may leave the scene before the cards have been seen.
    game.tapAt(stage.centre());
    game.pressBack();
    ASSERT_EQ(scenes.currentPath(), ShopAnimationParams::scenePath);
    EXPECT_EQ(game.text("goldCounter"), "740K");

    game.advance(600);
    const auto shown = onShow<CardView>();
    ASSERT_EQ(shown.size(), 2u);
    // The two cards lie side by side without touching.
    EXPECT_LT(shown[0]->contentBounds().right(), shown[1]->contentBounds().left());
    for (const CardView* view : shown) {
        EXPECT_TRUE(game.account().cards.contains(view->cardId()));
        EXPECT_TRUE(mainPlayer.isSeenCardWithId(view->card().baseId));
    }
    game.tapAt(shown[0]->localToContent());
    game.advance(300);
    EXPECT_TRUE(game.shows("item4"));
    EXPECT_EQ(game.text("currency.amount"), "740K");
    EXPECT_EQ(mainPlayer.numberOfCards(), cards + 2);
}

TEST(ShopOpening, CountsDownByThePriceAlsoWhenTheFirstPackEarnsGold)
{
    TestGame game({.player = rich});
    openShop(game, ShopParams::cardPacksTab);
    pressBuy(game, 4);
    // Stands for gold earned by the pack itself. The counter must still end at 750K less the
    // price, not at the player's new total.
    mainPlayer.gold += 50000;
    game.advance(3000);
    EXPECT_EQ(game.text("goldCounter"), "740K");
}

TEST(ShopOpening, BuysAgainOnceForEachPressUpToTheLimit)
{
    const std::tuple<int, int, const char*> cases[] = {{1, 2, ShopAnimationParams::scenePath},
                                                       {ShopItemId::TwentyCardPack, 20, ReceivedParams::scenePath}};
    for (const auto& [itemId, size, scene] : cases) {
        TestGame game({.player = rich});
        // Leaves room for exactly two packs: 196 cards and twice 2, or 160 and twice 20, make 200.
        fillBasket(game, 200 - 2 * size);
        openShop(game, ShopParams::cardPacksTab);
        pressBuy(game, itemId);
        game.advance(openingTime);
        // The point is taken beforehand, so the second tap doesn't depend on the button still
        // being there.
        const Point button = game.get("Buy Again").localToContent();
        game.hold();
        // Two taps before the release must buy a single pack. The room left allows just that one.
        game.tapAt(button);
        game.tapAt(button);
        game.release();
        game.advance(300 + openingTime);
        ASSERT_EQ(scenes.currentPath(), scene);
        ASSERT_EQ(std::ssize(onShow<CardView>()), size);
        // The cards are sorted by id, so the last one shown has to be the one with the highest id.
        EXPECT_EQ(onShow<CardView>().back()->cardId(), mainPlayer.cards.rbegin()->first);

        game.tap("Buy Again");
        game.advance(600);
        EXPECT_TRUE(game.shows(Language["You have more than 200 cards and can't buy anymore!"]));
        EXPECT_EQ(scenes.currentPath(), scene);
        // The refused press added nothing, on the server either.
        EXPECT_EQ(game.account().cards.size(), 200u);
    }
}

TEST(ShopOpening, ShowsAnOffersCardsWithoutAPriceAndCallsBackOnce)
{
    TestGame game(HomeParams::scenePath);
    const std::vector items{mainPlayer.cards.rbegin()->first};
    int calls = 0;
    const Action count = [&calls] { ++calls; };
    // The same card is opened as a bundle in a scene, as a ladder's prize in an overlay, and in
    // the scene for received cards. Going back must end at home each time.
    const Action openings[] = {
        [&] {
            scenes.gotoScene(
                ShopAnimationParams{.items = items, .shopItem = {2}, .isBundle = true, .callbackFunction = count});
        },
        [&] {
            scenes.showOverlay(
                ShopAnimationParams{.items = items, .shopItem = {2}, .isLadder = true, .callbackFunction = count});
        },
        [&] { scenes.gotoScene(ReceivedParams{.items = items, .isBundle = true, .callbackFunction = count}); }};
    for (const Action& open : openings) {
        // Counted anew for each way, so that 1 below means one call for this opening.
        calls = 0;
        open();
        game.advance(1500);
        EXPECT_FALSE(game.shows("goldCounter"));
        game.advance(openingTime - 1500);
        EXPECT_FALSE(game.shows("Buy Again"));
        // A single card stands in the middle, to within one unit.
        EXPECT_NEAR(onShow<CardView>().at(0)->localToContent().x, stage.centre().x, 1);
        game.pressBack();
        game.advance(600);
        EXPECT_EQ(std::tuple(scenes.currentPath(), scenes.overlayPath(), calls),
                  std::tuple(HomeParams::scenePath, "", 1));
    }
}

TEST(ShopOpening, LeadsANewPlayerToHisFirstHero)
{
    TestGame game({.scene = HomeParams::scenePath, .player = TestGame::Who::Fresh});
    const std::int64_t nectar = mainPlayer.nectar;
    game.advance(1000);
    game.tap("shop");
    game.advance(2500);
    EXPECT_TRUE(game.shows("pointer"));
    // While the pointer leads to the heroes, the other packs can't be bought.
    EXPECT_FALSE(game.get<ZNButtonView>("item7.buy").isEnabled());
    game.tap("item32.buy");
    game.advance(heroesTime);
    // The first hero has to be chosen: the back button, a tap beside the cards and a close button
    // are no way out.
    game.pressBack();
    game.tapAt({10, 310});
    ASSERT_EQ(onShow<CardView>().size(), 3u);
    EXPECT_FALSE(game.shows("close"));

    const int hero = onShow<CardView>()[0]->card().baseId;
    game.tap(firstHerosButton());
    game.advance(300);
    EXPECT_EQ(scenes.currentPath(), HeroParams::scenePath);
    // The nectar is unchanged, so the first hero was free. The price of 150 appears only for the
    // next one.
    EXPECT_EQ(std::tuple(mainPlayer.activeHeroID, mainPlayer.heroMaxRarity, mainPlayer.nectar),
              std::tuple(hero, 1, nectar));
    EXPECT_EQ(mainPlayer.heroSet.at(hero).cardId, game.account().heroes.at(hero).cardId);

    openShop(game, ShopParams::cardPacksTab);
    game.advance(2000);
    EXPECT_FALSE(game.shows("pointer"));
    EXPECT_TRUE(game.get<ZNButtonView>("item7.buy").isEnabled());
    EXPECT_EQ(game.text("item32.buy.price"), "150");
}

TEST(ShopOpening, ChargesForAFurtherHeroOnlyWhenHeIsChosen)
{
    TestGame game({.player = rich});
    const int active = mainPlayer.activeHeroID;
    // Expects 1200 nectar each time it is called, which proves that closing an offer or being
    // refused a hero has cost nothing.
    const auto showOffer = [&game] {
        ASSERT_EQ(scenes.currentPath(), ShopParams::scenePath);
        EXPECT_EQ(game.account().nectar, 1200);
        pressBuy(game, ShopItemId::HeroPack);
        game.advance(heroesTime);
    };
    openShop(game, ShopParams::cardPacksTab);
    showOffer();
    game.tap("close");

    showOffer();
    // Set after the offer has arrived, because the offer comes from the same endpoint and would
    // use up the answer.
    game.answer(API_BuyCardPack, standin::Refusal{ErrorCode::HeroNotFound});
    game.tap(firstHerosButton());
    game.advance(800);
    game.tap("OK");
    game.advance(600);

    showOffer();
    game.tap(firstHerosButton());
    game.advance(300);
    EXPECT_EQ(scenes.currentPath(), ShopParams::scenePath);
    // The hero cost 250 of the 1200. He joins the others without taking the active one's place.
    EXPECT_EQ(std::tuple(mainPlayer.nectar, mainPlayer.heroSet.size(), mainPlayer.activeHeroID),
              std::tuple(950, 4u, active));
}

TEST(ShopOpening, BringsAHeroWhoseReplyWasLostByTheReload)
{
    TestGame game({.player = rich});
    openShop(game, ShopParams::cardPacksTab);
    pressBuy(game, ShopItemId::HeroPack);
    game.advance(heroesTime);
    // The server sells the hero, but the game never hears of it. The reload must bring both the
    // hero and the lower nectar.
    game.answer(API_BuyCardPack, standin::Fault::Lost);
    game.tap(firstHerosButton());
    ASSERT_TRUE(game.advanceUntil([&] { return game.shows("Reload"); }));
    game.advance(600);
    game.tap("Reload");
    ASSERT_TRUE(comesHome(game));
    EXPECT_EQ(std::tuple(mainPlayer.nectar, mainPlayer.heroSet.size()), std::tuple(950, 4u));
}

TEST(ShopOpening, AFreeAvatarPackThatAnotherWindowHasTakenIsForSaleAfterTheReload)
{
    TestGame game({.player = rich});
    openShop(game, ShopParams::currencyTab);
    // A second client on the same account takes the free pack, while the game still shows it as
    // free.
    standin::ScriptedPlayer other(game.server());
    other.load(mainPlayer.restoreKey);
    ASSERT_TRUE(other.post(API_Buy_Avatar_Pack)["status"].boolean());

    pressBuy(game, ShopItemId::AvatarPack);
    ASSERT_TRUE(reloadsFrom(game, "Profile setInfo ERROR :"));
    // The outdated press must not turn into a payment that the player did not agree to.
    EXPECT_TRUE(game.requests(API_BuyGoldPack).empty());
    openShop(game, ShopParams::currencyTab);
    EXPECT_TRUE(game.text("item9.buy").ends_with("Toman"));
}

TEST(ShopOpening, GivesAvatarsOnTheFreeSlotAndLetsThePlayerWearOne)
{
    TestGame game({.player = rich});
    openShop(game, ShopParams::currencyTab);
    EXPECT_EQ(game.text("item9.buy"), "Free");
    // A refused request must leave the free slot unused, so that the same press works the second
    // time.
    game.answer(API_Buy_Avatar_Pack, standin::Refusal{ErrorCode::NotForSale});
    pressBuy(game, ShopItemId::AvatarPack);
    EXPECT_EQ(mainPlayer.avatarnumFreeSlots, 1);
    scenes.hideOverlay();
    game.advance(600);

    pressBuy(game, ShopItemId::AvatarPack);
    game.advance(3000);
    EXPECT_EQ(mainPlayer.avatarnumFreeSlots, 0);
    game.pressBack();
    // Nothing is selected yet, so this brings a message instead of a request.
    game.tap("choose");
    game.advance(600);
    EXPECT_TRUE(game.shows(Language["You Must Select an avatar"]));
    game.pressBack();
    game.advance(600);

    const auto tiles = onShow<AvatarView>();
    ASSERT_EQ(tiles.size(), 3u);
    const int wanted = tiles[2]->avatar.id;
    game.tap(tiles[0]->id);
    game.tap(tiles[2]->id);
    // Selecting a second avatar clears the first, so at most one is worn.
    EXPECT_TRUE(!tiles[0]->selected() && tiles[2]->selected());
    game.answer(API_PROFILE_SET_PLAYER_INFO, standin::Refusal{ErrorCode::AvatarNotOwned});
    game.tap("choose");
    game.advance(800);
    game.pressBack();
    game.advance(1000);
    EXPECT_TRUE(game.shows(Language["Could not set Avatar"]));
    game.pressBack();
    game.advance(600);

    // The selection survived the refusal, so choosing again is enough.
    game.tap("choose");
    game.advance(300);
    EXPECT_EQ(scenes.currentPath(), ShopParams::scenePath);
    // With the slot used up, the pack shows its price instead of "Free".
    EXPECT_EQ(game.text("item9.buy"), "30,000 Toman");
    EXPECT_EQ(game.account().profile.avatarId, wanted);
}
