/*
 * Checks the screen that lists the player's cards and the overlay that opens for one of them.
 * Tests usually change mainPlayer first and then open the scene again, so that the list is built
 * from the new state. The overlay is reached as a player would by openFromList, or directly by
 * openOverlay, and both wait until it has had time to open. What it offers is then read by
 * actions, and where its buttons lead is seen from the current scene path or the requests sent.
 */
#include "features/cards/CardsScreen.h"
#include "OwnedCards.h"
#include "TestGame.h"
#include "core/Endpoints.h"
#include "core/Language.h"
#include "core/Toolbox.h"
#include "features/cards/CardList.h"
#include "features/cards/CardOverlay.h"
#include "features/cards/CardView.h"
#include "scene/TableView.h"
#include "server/Account.h"
#include "tests/Launch.h"

#include <gtest/gtest.h>

namespace {

using Names = std::set<std::string>;

std::string viewOf(const UserCard& card)
{
    return concat("card", card.id);
}

int countCardViews()
{
    int count = 0;
    // Starts at the root of the stage, so a card shown in an open overlay would count as well.
    stage.root.forEachDescendant([&](DisplayObject& object) { count += dynamic_cast<CardView*>(&object) != nullptr; });
    return count;
}

// Drags the list on until that card is well in sight, and taps it.
void openFromList(TestGame& game, const UserCard& card)
{
    // The list makes views only for cards near the visible part, so there may be none yet. A view
    // that is cut off at the edge doesn't count either.
    const auto isInSight = [&] {
        const DisplayObject* view = game.find(viewOf(card));
        return view && view->contentBounds().left() > 0 && view->contentBounds().right() < stage.width();
    };
    // Each drag runs from 50 on one side of the centre to 50 on the other. Mirroring turns its
    // direction round for a language that runs from right to left.
    const double pull = Language.mirrorX(50);
    // The limit keeps a card that isn't in the list from dragging on for ever.
    for (int drags = 0; drags < 20 && !isInSight(); ++drags) {
        game.drag({stage.centre().x + pull, 150}, {stage.centre().x - pull, 150}, 1000);
        game.advance(1000);
    }
    game.tap(viewOf(card));
    game.advance(600);
}

void openOverlay(TestGame& game, const CardOverlayParams& params)
{
    showCardOverlay(params);
    game.advance(600);
}

Names actions(const TestGame& game)
{
    Names shown;
    // Only these ids are looked for. A new button in the overlay has to be added here before the
    // tests can notice it.
    for (const char* id : {"sell", "Enhance", "Max Power Reached", "Evolve", "Max Rarity"})
        if (game.shows(id))
            shown.insert(id);
    return shown;
}

} // namespace

TEST(CardsScreen, LeadsWithHeroesAboveAndTheWeakestBelowAndLeavesWorkersOut)
{
    TestGame game("Scenes.Cards");
    // These are copies, because clearing the player's cards would leave references pointing at
    // nothing.
    const UserCard cards[] = {ownedCard("Zadovavo", 3), ownedCard("Watermelon", 7), ownedCard("Apple", 4),
                              ownedCard("Almond", 1),   ownedCard("Lemon", 2),      ownedCard("Carrot", 5)};
    mainPlayer.cards.clear();
    for (const UserCard& card : cards)
        mainPlayer.cards[card.id] = card;
    // Opened a second time, as the first list was built from the cards that the player had before.
    game.open("Scenes.Cards");

    // The index is that of the array above: 0 to 2 are the upper row, 3 and 4 the lower one. The
    // Carrot at 5 is the worker and has no view to ask for, so six cards give five views.
    const auto place = [&](int index) { return game.get(viewOf(cards[index])).contentBounds().centre(); };
    const Point right = place(1) - place(0);
    // The step from one card to the next is wider than a card, so neighbours don't overlap.
    EXPECT_GT(right.x, game.get(viewOf(cards[0])).contentBounds().width);
    EXPECT_EQ(right.y, 0);
    EXPECT_NEAR((place(2) - place(1) - right).length(), 0, 1e-6);
    EXPECT_EQ(place(3).x, place(0).x);
    EXPECT_GT(place(3).y, place(0).y);
    EXPECT_NEAR((place(4) - place(3) - right).length(), 0, 1e-6);
    EXPECT_EQ(countCardViews(), 5);

    mainPlayer.cards.clear();
    // Rebuilds the list in place, without opening the scene again, and has to cope with no cards
    // at all.
    scenes.find<CardsScreen>()->refreshCards();
    EXPECT_EQ(countCardViews(), 0);
}

TEST(CardsScreen, MakesOnlyTheCardsInSightAndKeepsItsPlaceWhileThatExists)
{
    TestGame game("Scenes.Cards");
    // Adds 500 cards with ids from 1000 up, which are easy to take out again below.
    for (int id = 1000; id < 1500; ++id)
        mainPlayer.cards[id] = {.id = id, .baseId = kindOf("Apple", 1).id, .power = id};
    game.open("Scenes.Cards");
    // Looks the list up at each use, because leaving the screen and coming back makes a new one.
    const auto list = [&]() -> auto&
    {
        return *game.get<CardList>("cardList").scroller;
    };
    const double end = list().maxOffset();
    list().scrollTo(end);
    game.advance(100);
    // There are more than 500 cards, yet views exist only for those around the visible part.
    EXPECT_LE(countCardViews(), 14);

    game.tapAt({300, 100});
    game.advance(600);
    game.tap("close");
    game.advance(600);
    EXPECT_FALSE(scenes.overlay());
    // The overlay lay over the screen without replacing it, so the list stands where it was.
    EXPECT_EQ(list().offset(), end);

    game.tap("collectionButton");
    game.advance(600);
    std::erase_if(mainPlayer.cards, [](const auto& entry) { return entry.first >= 1000; });
    game.tap("back");
    // Going to another scene ended the old list, and the new one starts from the beginning.
    EXPECT_EQ(list().offset(), 0);
}

TEST(CardsScreen, WorkersAppearAsSoonAsThePlayerHasLostHisTribe)
{
    TestGame game("Scenes.Cards");
    const int worker = mainPlayer.tribe->buildings.defense.assignedCards.front();
    // Leaves the worker as the only card, so the count is 0 while he is left out and 1 once he
    // appears.
    std::erase_if(mainPlayer.cards, [worker](const auto& entry) { return entry.first != worker; });
    game.open("Scenes.Cards");
    EXPECT_EQ(countCardViews(), 0);
    // The scene isn't opened again after this: the open screen has to follow the change by itself.
    mainPlayer.changeTribe({}, TribePosition::None);
    EXPECT_EQ(countCardViews(), 1);
}

TEST(CardsScreen, ButtonsFollowTheLevelAndGiveWayToTheTutorial)
{
    TestGame game("Scenes.Cards");
    EXPECT_TRUE(game.shows("comboButton.level"));
    // High enough to unlock the combo button, which then no longer names the level it needs.
    mainPlayer.level = 15;
    for (const auto& [button, path] : {std::pair("collectionButton", "Scenes.Collection"),
                                       {"comboButton", "Scenes.ComboListScene"},
                                       {"heroButton", "Scenes.HeroScene"}}) {
        // Each tap leads away from the screen, so every round has to open it again.
        game.open("Scenes.Cards");
        EXPECT_FALSE(game.shows("comboButton.level"));
        game.tap(button);
        game.advance(100);
        EXPECT_EQ(scenes.currentPath(), path);
    }

    game.open("Scenes.Cards", Json{{"isTutorial", true}});
    EXPECT_FALSE(game.shows("back") || game.shows("heroButton"));
    // The back key must do nothing here, just as the back button is hidden.
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), "Scenes.Cards");
    // At level 4 the same flag no longer hides the buttons.
    mainPlayer.level = 4;
    game.open("Scenes.Cards", Json{{"isTutorial", true}});
    EXPECT_TRUE(game.shows("back") && game.shows("heroButton"));
}

TEST(CardsScreen, ARestingCardOpensLikeAnyOther)
{
    // Goes through both languages because the list runs the other way in the second.
    for (const char* language : {"en", "fa"}) {
        TestGame game({.scene = "Scenes.Cards", .language = language});
        const UserCard& card = ownedCard("Orange", 5);
        openFromList(game, card);
        EXPECT_EQ(game.text("description"), card.base().description);
        // Looking at the card doesn't end its rest, and the overlay has no button for cooling it
        // off.
        EXPECT_TRUE(card.isUnavailable());
        EXPECT_FALSE(game.shows("cooldownViewButton"));
    }
}

TEST(CardOverlay, OffersWhatTheCardAndThePlayerAllow)
{
    // The rows with a prepare step change one thing against the plain ones. With the second Lemon
    // 2 at work the first has no twin, so "Evolve" goes. Without a tribe "Max Rarity" goes. At
    // player level 6 "sell" is missing, at 5 "Evolve" as well, and at 1 nothing is left.
    const struct {
        const char* fruit;
        int level;
        Names offered;
        Action prepare{};
    } cases[] = {
        {"Lemon", 2, {"sell", "Enhance", "Evolve"}},
        {"Apple", 4, {"sell", "Enhance"}},
        {"Peach", 2, {"sell", "Max Power Reached"}},
        {"Watermelon", 7, {"sell", "Enhance", "Max Rarity"}},
        {"Dragon", 1, {"Enhance"}},
        {"Xebelus", 5, {"Enhance", "Evolve"}},
        {"Carrot", 5, {"sell"}},
        {"Lemon", 2, {"sell", "Enhance"}, [] { ownedCard("Lemon", 2, 1).cardUsedForBuilding = true; }},
        {"Watermelon", 7, {"sell", "Enhance"}, [] { mainPlayer.tribe.reset(); }},
        {"Lemon", 2, {"Enhance", "Evolve"}, [] { mainPlayer.level = 6; }},
        {"Lemon", 2, {"Enhance"}, [] { mainPlayer.level = 5; }},
        {"Lemon", 2, {}, [] { mainPlayer.level = 1; }},
        // A boost doesn't count towards the limit.
        {"Apple",
         4,
         {"sell", "Enhance"},
         [] {
             UserCard& card = ownedCard("Apple", 4);
             // The exchange raises the power to the limit and keeps the old value as the power
             // before the boost, so "Enhance" stays.
             card.powerBeforeBoost = std::exchange(card.power, card.base().powerLimit);
         }},
    };
    TestGame game("Scenes.Cards");
    const PlayerState loaded = mainPlayer;
    for (const auto& each : cases) {
        // Puts back only the PlayerState part of mainPlayer, which undoes what the previous row
        // prepared. The order matters: restore, prepare, and only then look up the card.
        static_cast<PlayerState&>(mainPlayer) = loaded;
        callIfSet(each.prepare);
        openOverlay(game, {.card = ownedCard(each.fruit, each.level)});
        EXPECT_EQ(actions(game), each.offered) << "case " << &each - cases;
    }
}

TEST(CardOverlay, OnlyShowsALotOrACardThatHasGone)
{
    TestGame game("Scenes.Cards");
    // A copy with the id of an owned card but of another kind. The overlay has to show what it is
    // given, the Kiwi 3, and not look the id up among the player's cards.
    UserCard lot = ownedCard("Orange", 5);
    lot.baseId = kindOf("Kiwi", 3).id;
    openOverlay(game, {.card = lot, .noButtons = true});
    EXPECT_EQ(game.get<CardView>("cardUI").card().name, "Kiwi 3");
    EXPECT_EQ(actions(game), Names{});

    mainPlayer.cards.erase(lot.id);
    // Buttons aren't turned off this time. None appear because the player no longer has a card
    // with this id.
    openOverlay(game, {.card = lot});
    EXPECT_EQ(actions(game), Names{});
}

TEST(CardOverlay, LeadsToTheScreenThatFitsTheCard)
{
    TestGame game("Scenes.Cards");
    const UserCard fruit = ownedCard("Lemon", 2);
    const UserCard hero = ownedCard("Xebelus", 5);
    for (const auto& [card, button, path] : {std::tuple(fruit, "Enhance", "Scenes.Enhance"),
                                             {hero, "Enhance", "Scenes.Enhance"},
                                             {fruit, "Evolve", "Scenes.Evolve"},
                                             {hero, "Evolve", "Scenes.HeroEvolveScene"}}) {
        // The button of the previous round led to another scene.
        game.open("Scenes.Cards");
        openOverlay(game, {.card = card});
        game.tap(button);
        EXPECT_EQ(scenes.currentPath(), path);
    }

    // Among the heroes it asks first.
    game.open("Scenes.HeroScene");
    openOverlay(game, {.card = hero});
    game.tap("Enhance");
    game.advance(600);
    EXPECT_EQ(scenes.currentPath(), "Scenes.HeroScene");
    game.tap("OK");
    EXPECT_EQ(scenes.currentPath(), "Scenes.Enhance");
}

TEST(CardOverlay, ClosesInThreeWaysAndHandsTheBackKeyToTheScreenBelow)
{
    TestGame game("Scenes.Cards");
    const Action ways[] = {[&] { game.tap("close"); }, [&] { game.tapAt({10, 200}); }, [&] { game.pressBack(); }};
    for (const Action& close : ways) {
        // Opens two scenes in a row, so that the back key has one to return to at the end.
        game.open("Scenes.Cards");
        game.open("Scenes.Collection");
        openOverlay(game, {.card = ownedCard("Lemon", 2)});
        // A tap on the overlay's own text must not close it.
        game.tap("description");
        game.advance(600);
        ASSERT_TRUE(scenes.overlay());
        close();
        game.advance(600);
        EXPECT_FALSE(scenes.overlay());
        // The back key, too, closes just the overlay. Only the next press leaves the collection.
        EXPECT_EQ(scenes.currentPath(), "Scenes.Collection");
        game.pressBack();
        EXPECT_EQ(scenes.currentPath(), "Scenes.Cards");
    }
}

TEST(CardOverlay, SellsTheCardForThePriceThatItNames)
{
    TestGame game("Scenes.Cards");
    const int lemon = ownedCard("Lemon", 2).id;
    const auto ask = [&] {
        game.tap("sell");
        game.advance(600);
        return game.text("alertText");
    };
    // A reference this time, since the test reads the card's state again after each answer.
    UserCard& card = *mainPlayer.card(lemon);
    card.power = 2261;
    // The price follows the power before the boost: 2055 times 6 is 12,330, whereas 2261 would
    // give 13,566.
    card.powerBeforeBoost = 2055;
    openFromList(game, card);
    EXPECT_EQ(ask(), Language.localizedString("Card auction alert", {{"price", "12,330 gold"}}));
    game.tap("Cancel");
    game.advance(600);
    ASSERT_TRUE(game.shows("cardUI"));
    ask();
    // Like "Cancel", the back key closes the question alone. The overlay stays and nothing has
    // been sent.
    game.pressBack();
    game.advance(600);
    ASSERT_TRUE(game.shows("cardUI"));
    EXPECT_TRUE(game.requests(API_AuctionCreate).empty());

    // A refusal leaves the card where it was.
    for (const bool isAccepted : {false, true}) {
        // Opens the card again only if its overlay has gone. The refused round has to come first,
        // because an accepted one takes the card out of the list.
        if (!game.shows("cardUI"))
            openFromList(game, card);
        ask();
        game.answer(API_AuctionCreate, isAccepted ? standin::Substitute(Json{}) : standin::Refusal{104});
        game.tap("Done Button");
        game.advance(600);
        // The same flag that marks a card at work in a building is set for one at auction.
        EXPECT_EQ(card.cardUsedForBuilding, isAccepted);
        EXPECT_EQ(scenes.overlay() != nullptr, !isAccepted);
        if (!isAccepted) {
            EXPECT_EQ(readAlert(game), "Card is already in auction.");
        }
    }
    EXPECT_EQ(game.requests(API_AuctionCreate).back()["card_id"].integer(), lemon);
    // The open list has dropped the view by itself, although the player still holds the card.
    EXPECT_EQ(game.get<CardList>("cardList").view(lemon), nullptr);
}
