/*
 * Plays the hero page and its item overlay: wearing, taking off and buying items, turning to
 * another hero, and the lesson for a player without items. Changes show in mainPlayer at once and
 * travel to the server's account in an API_SetHeroItems request, sent when the page is left or the
 * game suspended. Tests therefore compare three things: mainPlayer, game.account() and the number
 * of requests. A fault, delay or hold has to be set before the tap that sends the request, and
 * plain game.tap is used where the next step must come before time passes.
 */
#include "core/CommonScenes.h"
#include "core/Endpoints.h"
#include "features/cards/CardOverlay.h"
#include "features/heroes/HeroEndpoints.h"
#include "features/heroes/ItemInfoOverlay.h"
#include "features/heroes/ItemView.h"
#include "features/navigation/CardScenes.h"
#include "model/GameLoad.h"
#include "model/Settings.h"
#include "server/Account.h"
#include "tests/Launch.h"
#include "tests/OwnedCards.h"
#include "ui/ActivityIndicatorView.h"

namespace {

using Ids = std::vector<int>;

// The sample player's first hero wears Paleez, the knife and the gun, and his second Xameen.
constexpr int xameen = 1;
constexpr int paleez = 2;
// For sale at the start, at 80 nectar.
constexpr int roboLeaf = 3;
constexpr int knife = 4;
// Locked for the sample heroes' page, as it asks for a hero of level 20.
constexpr int thorny = 6;
// A weapon that the player already owns, found after turning the shelf with categories.right.
constexpr int hairDryer = 7;
constexpr int gun = 8;

// Keeps the order of hero.items, which is the order of putting on and can differ from that of the
// slots.
Ids wornBy(const Hero& hero)
{
    Ids ids;
    for (const WornItem& worn : hero.items)
        ids.push_back(worn.itemId);
    return ids;
}

// Advances the game by 450 after the tap, so that the next step finds the page or overlay settled.
// Use game.tap where something must happen sooner.
void press(TestGame& game, std::string_view name)
{
    game.tap(name);
    game.advance(450);
}

// The overlay covers the upper half of the icons.
void pressItem(TestGame& game, int itemId)
{
    game.tapAt(game.get(concat("item", itemId)).localToContent({0, 15}));
    game.advance(450);
}

// The sign of the difference in ids picks the arrow, turned round by Language.mirrorX where the
// layout is mirrored. Three steps at most, so a page that doesn't turn fails the assertion and
// can't loop for ever.
void leafTo(TestGame& game, int heroId)
{
    for (int steps = 0; steps < 3 && mainPlayer.activeHeroID != heroId; ++steps)
        press(game, Language.mirrorX(heroId - mainPlayer.activeHeroID) > 0 ? "heroes.right" : "heroes.left");
    ASSERT_EQ(mainPlayer.activeHeroID, heroId);
}

// 0 for an empty one.
Ids slots(const TestGame& game)
{
    // Reads what the page shows, while wornBy reads the model, so a page that lags behind its hero
    // is noticed.
    Ids ids;
    for (const char* slot : {"slot1", "slot2", "slot3", "slot4"})
        ids.push_back(game.shows(slot) ? game.get<ItemView>(slot).itemId() : 0);
    return ids;
}

// Opens the hero page afresh for each test. Since a request count starts at zero with each game,
// tests can state totals outright.
class HeroPage : public testing::Test {
protected:
    // The :: is needed, because the plain name would find this member, which takes no game.
    void press(std::string_view name) { ::press(game, name); }
    // Counts requests and not successes: a refused save and its repeat make two.
    std::size_t saves() const { return game.requests(API_SetHeroItems).size(); }

    void beginWithoutItems()
    {
        // The page is left before the items go, and the load then brings mainPlayer into line with
        // the changed account. Items are cleared from the heroes too, or they would wear what
        // nobody owns. The setting is cleared after that, as the fixture's first visit had marked
        // the lesson as seen.
        game.open(CardsParams::scenePath);
        game.changeAccount([](standin::Call&, standin::Account& account) {
            account.heroItems.clear();
            for (auto& [id, hero] : account.heroes)
                hero.items.clear();
        });
        game.load();
        settings.saveSetting(Setting::sawTutorialOfHeroScene, {});
        press("heroButton");
    }

    // Members are built in the order of their declaration, so the game exists before kindOf is
    // called for the two heroes.
    TestGame game{HeroParams::scenePath};
    const int first = kindOf("Xakhmi", 8).id;
    const int second = kindOf("Xebelus", 5).id;
};

} // namespace

TEST(HeroPagePlay, WhatWasBoughtWornAndChosenOutlastsTheHelpAndARestart)
{
    for (const char* language : {"en", "fa"}) {
        // Outlives the first game, so that the second one starts from what the first left behind.
        const auto world = std::make_shared<TestWorld>();
        std::int64_t nectar = 0;
        {
            TestGame game({.scene = CardsParams::scenePath, .language = language, .world = world});
            const int first = kindOf("Xakhmi", 8).id;
            const int second = kindOf("Xebelus", 5).id;
            // The expected balance is worked out before the purchase, while the price is still to
            // be paid.
            nectar = mainPlayer.nectar - mainPlayer.heroItems.at(roboLeaf).cost;
            press(game, "heroButton");
            pressItem(game, roboLeaf);
            // Buys, confirms in the dialog and puts on. The overlay stays open after the purchase,
            // which is why useItem can follow directly.
            for (const char* button : {"buyItem", "Done Button", "useItem"})
                press(game, button);
            EXPECT_EQ(mainPlayer.nectar, nectar);
            EXPECT_EQ(slots(game), (Ids{paleez, knife, gun, roboLeaf}));

            leafTo(game, second);
            // Takes Xameen off the second hero. While he wears it, the first is offered no button
            // to use it.
            press(game, "slot1");
            leafTo(game, first);
            pressItem(game, xameen);
            press(game, "useItem");
            // Xameen takes slot1 from Paleez, and the other three stay where they were.
            EXPECT_EQ(slots(game), (Ids{xameen, knife, gun, roboLeaf}));
            EXPECT_TRUE(game.shows("Xameen") && game.shows("item1.worn"));
            EXPECT_FALSE(game.shows("Paleez") || game.shows("item2.worn"));
            // Power counts twice for this hero.
            EXPECT_EQ(game.text("powerGain"), " + " + Language.adjustNumber(2 * (2 + 2 + 3 + 2)));
            // Wisdom counts once, 6 + 3 + 1 + 1 = 11, while the power above comes to 2 * 9 = 18.
            EXPECT_EQ(game.text("wisdomGain"), " + " + Language.adjustNumber(6 + 3 + 1 + 1));
            EXPECT_GT(game.get<Text>("wisdomGain").contentBounds().left(),
                      game.get<Text>("wisdomValue").contentBounds().right());

            leafTo(game, second);
            // Leaving for the help sends the save, and press gives it time to arrive before the
            // end of the block destroys the game.
            press(game, "help");
            EXPECT_EQ(scenes.currentPath(), HelpParams::scenePath);
        }
        TestGame game({.language = language, .world = world});
        game.start();
        ASSERT_TRUE(comesHome(game));
        EXPECT_EQ(mainPlayer.nectar, nectar);
        EXPECT_EQ(mainPlayer.activeHeroID, kindOf("Xebelus", 5).id);
        EXPECT_EQ(wornBy(mainPlayer.heroSet.at(mainPlayer.activeHeroID)), Ids{});
        // Xameen was put on last and so comes last here, although the page shows it in slot1.
        EXPECT_EQ(wornBy(mainPlayer.heroSet.at(kindOf("Xakhmi", 8).id)), (Ids{knife, gun, roboLeaf, xameen}));
        EXPECT_EQ(mainPlayer.heroItems.at(paleez).assignedHeroID, 0);
    }
}

TEST_F(HeroPage, EveryWayOutSavesChangesOnce)
{
    const Action ways[] = {
        [&] { game.tap("back"); },
        [&] { game.pressBack(); },
        [&] { game.tap("help"); },
        [&] { scenes.gotoScene(HomeParams{}); },
        [&] { game.send(SystemEvent{SystemEvent::Type::applicationSuspend}); },
    };
    // The count carries over from one way to the next, since saves() totals the whole test: after
    // the third way it must be 3.
    for (std::size_t count = 0; const Action& leave : ways) {
        game.open(HeroParams::scenePath);
        // Picks whichever hero isn't active, so that each round has a real change to save.
        const int other = mainPlayer.activeHeroID == first ? second : first;
        leafTo(game, other);
        // Turning to another hero sends nothing by itself; the request belongs to the leaving.
        EXPECT_EQ(saves(), count);
        leave();
        game.advance(200);
        EXPECT_EQ(game.account().activeHeroId, other) << count;
        EXPECT_EQ(saves(), ++count);
    }
}

TEST_F(HeroPage, AVisitWithoutChangesSavesOnlyByTheBackButton)
{
    press("help");
    EXPECT_EQ(saves(), 0U);
    game.open(HeroParams::scenePath);
    // The back button sends a save even with nothing changed, whereas the help above sent none.
    press("back");
    EXPECT_EQ(saves(), 1U);
    EXPECT_EQ(scenes.currentPath(), CardsParams::scenePath);
}

TEST_F(HeroPage, AFailedSaveKeepsThePlayerAndHisChanges)
{
    press("slot1");
    // Refuses just the next save, so the repeat after the alert gets through.
    game.answer(API_SetHeroItems, standin::Refusal{102});
    press("back");
    ASSERT_TRUE(showsAlert(game, "Heroes"));
    EXPECT_EQ(scenes.currentPath(), HeroParams::scenePath);
    EXPECT_FALSE(activityIndicator.isShowing());

    ASSERT_TRUE(reloadsFrom(game, "Heroes"));
    ASSERT_EQ(saves(), 2U);
    // The repeat must carry the same content as the refused request, or the change made before it
    // would be lost.
    EXPECT_EQ(game.requests(API_SetHeroItems)[1], game.requests(API_SetHeroItems)[0]);
    EXPECT_EQ(wornBy(game.account().heroes.at(first)), (Ids{knife, gun}));
}

TEST_F(HeroPage, WhoeverHasEvolvedAHeroInAnotherWindowCanReloadAndLeave)
{
    // Changes only the server's side: the second hero's card gives way to its next form. The page
    // still knows the old hero, so its save doesn't fit the account until a reload.
    game.changeAccount([this](standin::Call& call, standin::Account& account) {
        account.removeCard(account.heroes.at(second).cardId);
        account.giveCard(call, *UserCard::getNextCardForbaseId(second));
    });
    press("back");
    ASSERT_TRUE(reloadsFrom(game, "Heroes"));
    game.open(HeroParams::scenePath);
    press("back");
    EXPECT_EQ(scenes.currentPath(), CardsParams::scenePath);
    EXPECT_FALSE(scenes.overlay());
}

TEST_F(HeroPage, ChangesThatNeverArrivedGoWithTheNextScreenButRefusedOnesWaitForThePage)
{
    leafTo(game, second);
    game.answer(API_SetHeroItems, standin::Fault::NoConnection);
    game.tap("help");
    // Long enough for the save to be given up. A lost connection raises no dialog once the player
    // has left the page, and the account still has the first hero.
    game.advance(6000);
    EXPECT_FALSE(scenes.overlay());
    EXPECT_EQ(game.account().activeHeroId, first);

    game.answer(API_SetHeroItems, standin::Refusal{102});
    // Opening another screen sends the waiting change again, this time to be refused, which does
    // raise the alert.
    game.open(CardsParams::scenePath);
    ASSERT_TRUE(showsAlert(game, "Heroes"));
    const std::size_t count = saves();
    // After a refusal neither another screen nor the return to the page sends anything; only
    // leaving the page tries again, and succeeds.
    game.open(CardsParams::scenePath);
    press("heroButton");
    EXPECT_EQ(saves(), count);
    press("help");
    EXPECT_EQ(game.account().activeHeroId, second);
}

TEST_F(HeroPage, AChangeOutlivesAHeroWhoEvolvesBeforeItArrives)
{
    game.changeAccount([this](standin::Call&, standin::Account& account) {
        // Fills the potion to its limit, so that the hero is ready to evolve.
        account.heroes.at(second).potion = kindOf("Xebelus", 5).potion_limit;
    });
    press("slot1");
    leafTo(game, second);
    // The fault holds the save up, so that the hero evolves while it is still on its way.
    game.answer(API_SetHeroItems, standin::Fault::Hiccup);
    game.tap("help");
    ownedCard("Xebelus", 5).evolveHeroCard({}, {});
    game.advance(3000);
    game.open(CardsParams::scenePath);
    game.advance(500);
    EXPECT_FALSE(scenes.overlay());
    EXPECT_EQ(wornBy(game.account().heroes.at(first)), (Ids{knife, gun}));
    // Compared with mainPlayer and not with second, since the evolved hero goes by another id.
    EXPECT_EQ(game.account().activeHeroId, mainPlayer.activeHeroID);
}

TEST_F(HeroPage, AChangeOutlivesALoadThatOvertakesIt)
{
    press("slot1");
    game.answer(API_SetHeroItems, standin::Fault::NoConnection);
    game.tap("help");
    game.advance(6000);

    game.answer(API_SetHeroItems, standin::Fault::Hiccup);
    // The load brings an account in which Paleez is still worn. The unsaved change must be laid
    // over it and then reach the server.
    gameLoad.reload();
    ASSERT_TRUE(comesHome(game));
    game.advance(300);
    EXPECT_EQ(wornBy(mainPlayer.heroSet.at(first)), (Ids{knife, gun}));
    EXPECT_EQ(mainPlayer.heroItems.at(paleez).assignedHeroID, 0);
    EXPECT_EQ(wornBy(game.account().heroes.at(first)), (Ids{knife, gun}));
}

TEST_F(HeroPage, AChangeAfterALoadHoldsAgainstALostOneFromBeforeIt)
{
    press("slot1");
    // Keeps the first save on its way through the whole reload and the second change.
    game.transport().delay(API_SetHeroItems, 15'000);
    game.tap("help");
    game.advance(300);

    gameLoad.reload();
    ASSERT_TRUE(comesHome(game));
    game.open(HeroParams::scenePath);
    game.advance(300);
    press("slot2");
    const Ids chosen = wornBy(mainPlayer.heroSet.at(first));
    game.tap("help");
    // Outlasts the delay of 15'000, so the older save has run its course. The newer choice must
    // stand both here and on the server.
    game.advance(20'000);
    EXPECT_EQ(wornBy(mainPlayer.heroSet.at(first)), chosen);
    EXPECT_EQ(wornBy(game.account().heroes.at(first)), chosen);
}

TEST_F(HeroPage, ASaveWaitsForTheOneBeforeIt)
{
    leafTo(game, second);
    // With the server held, the first save stays unanswered and the second has to wait: one
    // request before the release, two after it. Were both on their way together, the older could
    // arrive last and restore the wrong hero.
    game.hold();
    game.tap("help");
    game.open(HeroParams::scenePath);
    leafTo(game, first);
    press("back");
    EXPECT_EQ(saves(), 1U);
    game.release();
    game.advance(300);
    EXPECT_EQ(saves(), 2U);
    EXPECT_EQ(game.account().activeHeroId, first);
    EXPECT_EQ(scenes.currentPath(), CardsParams::scenePath);
}

TEST_F(HeroPage, AnUnknownActiveHeroGivesWayToTheFirstAndNoHeroWearsNothing)
{
    // An id that none of the player's heroes has; the page falls back on the first in heroSet.
    mainPlayer.activeHeroID = 1;
    game.open(HeroParams::scenePath);
    EXPECT_EQ(mainPlayer.activeHeroID, mainPlayer.heroSet.begin()->first);

    mainPlayer.heroSet.clear();
    mainPlayer.activeHeroID = 0;
    game.open(HeroParams::scenePath);
    press("categories.right");
    pressItem(game, hairDryer);
    press("useItem");
    EXPECT_TRUE(showsAlert(game, "Heroes"));
    // Parentheses make four zeros, that is four empty slots; braces would make a single 4.
    EXPECT_EQ(slots(game), Ids(4));
    EXPECT_EQ(mainPlayer.heroItems.at(hairDryer).assignedHeroID, 0);
}

TEST_F(HeroPage, TheHeroOpensItsCardAndAnAttributeItsExplanation)
{
    leafTo(game, second);
    game.tapAt(game.get(concat("hero", second)).localToContent());
    game.advance(450);
    EXPECT_EQ(scenes.overlayPath(), CardOverlayParams::scenePath);
    EXPECT_TRUE(game.shows(kindOf("Xebelus", 5).name));
    press("close");

    EXPECT_EQ(game.text("blessingValue"), toText(kindOf("Xebelus", 5).blessingAttribute));
    press("wisdomIcon");
    EXPECT_EQ(game.text("description"), Language["Wisdom Attribute Details"]);
}

TEST_F(HeroPage, AThirdWeaponTakesTheFirstOnesSlotAndComesOffWhileItFadesIn)
{
    press("categories.right");
    pressItem(game, hairDryer);
    press("useItem");
    // The third weapon replaces the knife in slot2 although slot4 is empty, and the gun keeps its
    // place.
    EXPECT_EQ(slots(game), (Ids{paleez, hairDryer, gun, 0}));
    EXPECT_FALSE(game.shows("leftHand") || game.shows("rightHand"));
    // Tapped while the new weapon is still fading in. It must come off for good, without bringing
    // the displaced knife back.
    game.tap("slot2");
    game.advance(1000);
    EXPECT_EQ(wornBy(mainPlayer.heroSet.at(first)), (Ids{paleez, gun}));
    EXPECT_EQ(mainPlayer.heroItems.at(knife).assignedHeroID, 0);
    EXPECT_TRUE(game.shows("rightHand"));
}

TEST_F(HeroPage, TheOverlayOffersWhatFitsTheItemAndLeavesTheShelfInReach)
{
    // The shelf runs 2, 1, 3 from left to right, not by id.
    EXPECT_LT(game.get("item2").x, game.get("item1").x);
    EXPECT_LT(game.get("item1").x, game.get("item3").x);
    const Point icon = game.get("item3").localToContent();
    // A drag that begins on an icon moves the shelf and must not count as a press on the item.
    game.drag(icon, icon - Point{40, 0});
    game.advance(1000);
    EXPECT_FALSE(scenes.overlay());

    for (const auto& [itemId, mark, remark] :
         {std::tuple{thorny, "item6.locked", "You need a hero of level 20 or higher."},
          {xameen, "item1.worn", "Xebelus 5 is using this item."}}) {
        // The second item is pressed with the first one's overlay still open, which works only
        // while the overlay leaves the icons uncovered.
        pressItem(game, itemId);
        EXPECT_TRUE(game.shows(mark));
        EXPECT_EQ(game.text("remark"), remark);
        EXPECT_FALSE(game.shows("buyItem") || game.shows("useItem"));
    }
    // It follows what happens beside it.
    pressItem(game, paleez);
    EXPECT_TRUE(game.shows("remark"));
    // Takes Paleez off beside the open overlay, whose remark gives way to the button for using it.
    press("slot1");
    EXPECT_FALSE(game.shows("remark"));
    press("useItem");
    EXPECT_TRUE(game.shows("item2.worn"));

    pressItem(game, roboLeaf);
    EXPECT_TRUE(game.shows("item3.forSale"));
    EXPECT_EQ(game.text("buyItem.price"), "80");
    EXPECT_EQ(game.text("blessingGain"), "+ 6");
}

TEST_F(HeroPage, APurchaseNeedsItsNectarAndComesBackToTheItemUnlessItSucceeds)
{
    // One short of the price of 80; the second half starts with exactly enough.
    mainPlayer.nectar = 79;
    pressItem(game, roboLeaf);
    press("buyItem");
    EXPECT_TRUE(showsAlert(game, "Shop"));
    press("Cancel");

    mainPlayer.nectar = 80;
    pressItem(game, roboLeaf);
    // Set once for three endings. Cancelling and going back send nothing, so the refusal waits for
    // the third, and the total below is one request.
    game.answer(API_BuyHeroItem, standin::Refusal{102});
    const Action endings[] = {[&] { game.tap("Other Button"); }, [&] { game.pressBack(); },
                              [&] {
                                  game.tap("Done Button");
                                  ASSERT_TRUE(showsAlert(game, "Failed to buy"));
                                  game.tap("Done Button");
                              }};
    for (const Action& end : endings) {
        press("buyItem");
        end();
        game.advance(600);
        ASSERT_TRUE(game.canReach("buyItem"));
    }
    EXPECT_EQ(game.requests(API_BuyHeroItem).size(), 1U);
    EXPECT_TRUE(game.shows("item3.forSale"));
}

TEST_F(HeroPage, ThePriceLeavesTheBarWhileTheItemStaysOpen)
{
    pressItem(game, roboLeaf);
    press("buyItem");
    press("Done Button");
    game.advance(1500);
    ASSERT_TRUE(game.shows("useItem"));
    EXPECT_EQ(game.text("currency"), Language.amount(mainPlayer.nectar));
}

TEST_F(HeroPage, APurchaseWhoseAnswerIsLostOffersTheReload)
{
    pressItem(game, roboLeaf);
    press("buyItem");
    // The purchase goes through but its answer doesn't arrive, so the game learns of the new item
    // only by the reload.
    game.answer(API_BuyHeroItem, standin::Fault::Lost);
    game.tap("Done Button");
    ASSERT_TRUE(reloadsFrom(game, "Buy Item"));
    EXPECT_TRUE(mainPlayer.heroItems.at(roboLeaf).isOwned());
}

TEST_F(HeroPage, APurchaseThatEndsElsewhereOpensNothing)
{
    pressItem(game, roboLeaf);
    press("buyItem");
    game.hold();
    press("Done Button");
    // The player leaves while the purchase is under way. The item becomes his, but no overlay may
    // open over the cards and the indicator must be let go.
    game.open(CardsParams::scenePath);
    game.release();
    game.advance(300);
    EXPECT_TRUE(mainPlayer.heroItems.at(roboLeaf).isOwned());
    EXPECT_FALSE(scenes.overlay() || activityIndicator.isShowing());
}

TEST_F(HeroPage, TheLessonLastsUntilTheFirstItemIsBought)
{
    // One who owns an item needs none.
    EXPECT_TRUE(settings[Setting::sawTutorialOfHeroScene].boolean());
    EXPECT_FALSE(game.shows("pointer"));

    beginWithoutItems();
    EXPECT_EQ(game.get("pointer").localToContent(), game.get("item2").localToContent());
    // While the lesson points at Paleez, other items and the shelf's arrow don't respond.
    pressItem(game, xameen);
    press("categories.right");
    EXPECT_FALSE(scenes.overlay());

    pressItem(game, paleez);
    EXPECT_EQ(game.get("pointer").localToContent(), game.get("buyItem").localToContent());
    press("buyItem");
    // Neither a cancelled nor a refused purchase ends the lesson; the setting changes only with a
    // success.
    press("Other Button");
    game.answer(API_BuyHeroItem, standin::Refusal{102});
    press("Done Button");
    ASSERT_TRUE(showsAlert(game, "Failed to buy"));
    press("Done Button");
    EXPECT_FALSE(settings[Setting::sawTutorialOfHeroScene].boolean());
    pressItem(game, xameen);
    EXPECT_EQ(game.text("buyItem.price"), "70");

    press("buyItem");
    press("Done Button");
    EXPECT_TRUE(settings[Setting::sawTutorialOfHeroScene].boolean());
    EXPECT_TRUE(game.shows("spark"));
    press("useItem");
    press("categories.right");
    pressItem(game, knife);
    EXPECT_TRUE(game.shows("buyItem"));
    EXPECT_FALSE(game.shows("pointer"));
}

TEST_F(HeroPage, TheLessonPointsAtNothingWithoutAButton)
{
    // Opened directly as a lesson for a locked item, which has no button to point at.
    game.open(ItemInfoParams::scenePath, ItemInfoParams{.itemId = thorny, .isLesson = true});
    game.advance(450);
    EXPECT_TRUE(game.shows("remark"));
    EXPECT_FALSE(game.shows("pointer"));
}
