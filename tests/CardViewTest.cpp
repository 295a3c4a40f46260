/*
 * Checks how cards look and how they react to being tapped, cooled off, shaken or fanned into a
 * pack. The fixture plays as the rich player, starts the cooldown timer and places one view at a
 * time in the scene layer. Callbacks of the view add words to calls, so a test can compare what
 * was reported and in which order. The cards themselves belong to mainPlayer, and the tests change
 * them through references while a view is showing them. In these tests skip moves the clock by
 * seconds, while advance runs the game for milliseconds.
 */
#include "features/cards/SelectableCard.h"

#include "OwnedCards.h"
#include "TestGame.h"
#include "core/Endpoints.h"
#include "core/ErrorCode.h"
#include "features/cards/CardCooldownView.h"
#include "features/cards/CardPackView.h"
#include "model/GameClock.h"
#include "scene/Pictures.h"
#include "server/Account.h"

#include <gtest/gtest.h>

namespace {

using Calls = std::vector<std::string>;
constexpr char coolOffButton[] = "cooldownViewButton";

struct CardViews : testing::Test {
    TestGame game{{.player = TestGame::Who::Rich}};
    Calls calls;

    // The game member is built before this body runs, so the timer starts in a game that is
    // already set up.
    CardViews() { gameClock.startCooldownTimer(); }

    // In place of the last one.
    static CardView& show(CardView::Options options)
    {
        // Clearing the layer first means that a lookup by id, such as game.text, finds the parts
        // of the new view only. Don't go on using a view from an earlier call.
        stage.sceneLayer.removeChildren();
        return stage.sceneLayer.add<CardView>(stage.centre(), std::move(options));
    }

    // Shows one of the player's own cards by its id, with its cooldown if it is resting. Both
    // callbacks write to calls, which tells a toggle from a plain report.
    SelectableCard& showInDeck(const UserCard& card, bool hasSimpleAction = false)
    {
        stage.sceneLayer.removeChildren();
        return stage.sceneLayer.add<SelectableCard>(stage.centre(),
                                                    {.card = {.cardId = card.id},
                                                     .hasSimpleAction = hasSimpleAction,
                                                     .hasCooldownView = true,
                                                     .cardSelected = [this](int) { calls.push_back("selected"); },
                                                     .cardDeselected = [this](int) { calls.push_back("deselected"); }});
    }

    // On its name, which no button covers.
    void tap(const CardView& view) { game.tapAt(view.position() - Point{0, view.height() * 0.4}); }

    // Returned by reference, so a test that sets a value here changes the player's own card.
    static UserCard& ready() { return ownedCard("Apple", 4); }
    static UserCard& resting() { return ownedCard("Fig", 6); }

    // Looks at every depth and counts duplicates too, which matters where something must exist
    // exactly once. The comparison adds 0 or 1.
    static int count(const Group& group, std::string_view id)
    {
        int found = 0;
        group.forEachDescendant([&](const DisplayObject& object) { found += object.id == id; });
        return found;
    }
};

TEST(CardFace, EachThresholdBelongsToTheHigherFrame)
{
    // Rows come in pairs around a threshold: 49 is still tier 0 and 50 is tier 1, 59999 is tier 13
    // and 60000 is tier 14. The colour changes less often than the tier, so 49 and 50 share one.
    // Five thousand million doesn't fit into 32 bits. Both heroes have a power of 1, yet they get
    // tiers 16 and 17 by their veteran level.
    const struct {
        std::int64_t power;
        int veteranLevel;
        bool isHero;
        int tier;
        Color color;
    } cases[] = {
        {49, 0, false, 0, Color::bytes(76, 105, 40)},
        {50, 0, false, 1, Color::bytes(76, 105, 40)},
        {149, 0, false, 1, Color::bytes(76, 105, 40)},
        {150, 0, false, 2, Color::bytes(155, 76, 23)},
        {59999, 0, false, 13, Color::bytes(44, 18, 42)},
        {60000, 0, false, 14, Color::bytes(230, 230, 230)},
        {5'000'000'000, 0, false, 15, Color::bytes(230, 230, 230)},
        {1, 1, true, 16, Color::white()},
        {1, 0, true, 17, Color::white()},
    };
    for (const auto& row : cases) {
        const CardFace face = BaseCard{.power = row.power, .veteran_level = row.veteranLevel, .isHero = row.isHero};
        EXPECT_EQ(face.tier(), row.tier) << row.power;
        EXPECT_EQ(face.getFontColor(), row.color) << row.power;
    }
}

TEST_F(CardViews, EveryFruitHasItsPicturesAndItsWholeNameInEveryLook)
{
    mainPlayer.newCards = true;
    // Tries the highest level of each fruit in both arts and all three sizes. With
    // battleAnimationCard the new art isn't held back by the player's level.
    for (const auto& [id, fruit] : Card.allFruits()) {
        const BaseCard& kind = *Card.baseCardFromFruitAndLevel(id, fruit.maxLevel);
        for (const bool isNewArt : {false, true}) {
            mainPlayer.showNewCards = isNewArt;
            for (const CardSize size : {CardSize::big, CardSize::medium, CardSize::small}) {
                const CardView& view = show({.size = size, .card = kind, .battleAnimationCard = true});
                // A look without a name passes. Where there is one, it may be shrunk to fit, but
                // not below size 8.
                EXPECT_TRUE(!view.name || view.name->fontSize() >= 8) << kind.name;
            }
        }
    }
    // The names of missing pictures pile up over the whole loop, so one check at the end covers
    // every view.
    EXPECT_EQ(pictures.missingNames(), std::set<std::string>{});
}

TEST_F(CardViews, TheNewArtEndsAtLevelFourExceptInTheLastBattle)
{
    // Without newCards there is no new art, not even in the battle animation. With it, level 3 is
    // enough for a plain card, while level 4 also needs battleAnimationCard and showNewCards. A
    // card for the collection keeps the old art even at level 3.
    const struct {
        int level;
        bool newCards, showNewCards;
        CardView::Options options;
        bool isNew;
    } cases[] = {
        {3, true, false, {}, true},
        {3, false, true, {.battleAnimationCard = true}, false},
        {3, true, true, {.isObjectForCollection = true}, false},
        {4, true, true, {}, false},
        {4, true, true, {.battleAnimationCard = true}, true},
        {4, true, false, {.battleAnimationCard = true}, false},
    };
    // Takes a copy of the row, because the options still get their card id below.
    for (auto [level, newCards, showNewCards, options, isNew] : cases) {
        mainPlayer.level = level;
        mainPlayer.newCards = newCards;
        mainPlayer.showNewCards = showNewCards;
        options.cardId = ready().id;
        const CardView& view = show(options);
        // The new art shows an Apple 4 with its lvl1 picture and a rarity label, where the old art
        // has a picture for the level and one star for each level.
        EXPECT_EQ(view.cardImage(), isNew ? "Cards/New Characters/Apple lvl1.png" : "Cards/Apple lvl4.jpg");
        EXPECT_EQ(view.width(), isNew ? 119 : 98);
        EXPECT_EQ(count(view, "star"), isNew ? 0 : 4);
        EXPECT_EQ(game.shows("rarityLabel"), isNew);
    }
}

TEST_F(CardViews, ABigCardHidesWhatThePlayerHasNeverSeen)
{
    // The player neither owns this card nor has it in the collection. Only a big view that isn't
    // revealed hides it: the medium one shows the picture, and so does a big one of an owned card.
    const BaseCard& unseen = kindOf("Tomato", 7);
    const auto pictureOf = [](const CardFace& card, CardSize size = CardSize::big, bool isRevealed = false) {
        return show({.size = size, .card = card, .isRevealed = isRevealed}).cardImage();
    };
    EXPECT_EQ(pictureOf(unseen), "Cards/Unknown.jpg");
    EXPECT_EQ(pictureOf(unseen, CardSize::big, true), "Cards/Tomato lvl7.jpg");
    EXPECT_EQ(pictureOf(unseen, CardSize::medium), "Cards/Tomato lvl7.jpg");
    EXPECT_EQ(pictureOf(ready()), "Cards/Apple lvl4.jpg");
    // An entry in the collection is enough, the card needn't be owned.
    mainPlayer.collection.push_back(unseen.id);
    EXPECT_EQ(pictureOf(unseen), "Cards/Tomato lvl7.jpg");
}

TEST_F(CardViews, ACardThatHasYetToBeFoundShowsItsNameAndItsLevel)
{
    // An unknown face has a name and a level but no power, hence the question mark. The level of 3
    // gives three stars.
    const CardView& view = show({.size = CardSize::big, .card = CardFace::unknown("Fig 3", 3)});
    EXPECT_EQ(view.name->text(), "Fig 3");
    EXPECT_EQ(view.power->label->text(), "?");
    EXPECT_FALSE(view.cooldown);
    EXPECT_EQ(count(view, "star"), 3);
}

TEST_F(CardViews, ThePowerIsShortOrWhole)
{
    // Written to the player's card before the views are built, as they look it up by its id.
    ready().power = 12345;
    EXPECT_EQ(show({.cardId = ready().id}).power->label->text(), "12K");
    EXPECT_EQ(show({.cardId = ready().id, .shortPower = false}).power->label->text(), "12,345");
}

TEST_F(CardViews, OnlyThePlayersOwnHeroCountsItsItems)
{
    const UserCard& hero = ownedCard("Xakhmi", 8);
    // Given as a face, the hero shows its base value even though the player owns it. Given by its
    // id, it is looked up among the player's cards and its items are added.
    show({.card = hero});
    EXPECT_EQ(game.text("powerAttribute"), toText(hero.base().powerAttribute));
    show({.cardId = hero.id});
    EXPECT_GT(std::stoi(game.text("powerAttribute")), hero.base().powerAttribute);
    EXPECT_TRUE(game.shows("BloodyKnife"));
}

TEST_F(CardViews, TapsToggleOrOnlyReport)
{
    SelectableCard& view = showInDeck(ready());
    tap(view);
    EXPECT_TRUE(view.selected() && game.shows("selectedView"));
    tap(view);
    EXPECT_FALSE(view.selected() || game.shows("selectedView"));

    // With a simple action a tap reports "selected" and leaves the view unselected.
    SelectableCard& simple = showInDeck(ready(), true);
    tap(simple);
    EXPECT_FALSE(simple.selected());
    simple.setSelectable(false);
    tap(simple);
    // Of the four taps, two toggled the first view and one reported from the simple one. The last
    // met a view that wasn't selectable, so it left neither a call nor a sound.
    EXPECT_EQ(calls, (Calls{"selected", "deselected", "selected"}));
    EXPECT_EQ(game.sounds().size(), 3U);
}

TEST_F(CardViews, AGreyedCardStaysOutOfReachUntilItIsMadeSelectable)
{
    SelectableCard& view = showInDeck(resting());
    view.didSelect();
    view.disable();
    // The second call must not lay another grey sheet over the first.
    view.disable();
    EXPECT_FALSE(view.selected());
    EXPECT_EQ(count(view, "disableBG"), 1);

    // Waits until the rest is over, so that it can't be what stops the tap below.
    game.skip(resting().cooldownRemaining());
    game.advance(1100);
    view.enable();
    tap(view);
    EXPECT_FALSE(game.shows("disableBG"));
    // Still empty: enable takes the grey away but doesn't make the card selectable again, and
    // neither didSelect nor disable reports through the callbacks.
    EXPECT_EQ(calls, Calls{});
}

TEST_F(CardViews, ARestingCardCountsDownAndCanThenBeChosen)
{
    // Leaves four seconds of the rest. The cards are then brought up to date with the clock before
    // the view is built.
    game.skip(resting().cooldownRemaining() - 4);
    UserCard::updateCooldownForAllCards();
    SelectableCard& view = showInDeck(resting());
    // The end of the rest undoes this, which is why the tap at the end selects the card.
    view.setSelectable(false);
    EXPECT_EQ(game.text("cooldownTimeLabel"), "4 s");
    EXPECT_TRUE(game.advanceUntil([&] { return game.text("cooldownTimeLabel") == "1 s"; }, 4000));
    EXPECT_EQ(game.text("cooldownCostLabel"), toText(resting().cooldownCost()));

    // A little more than a second, so that the last beat of the countdown falls within it.
    game.advance(1100);
    EXPECT_FALSE(game.shows(coolOffButton));
    tap(view);
    EXPECT_EQ(calls, Calls{"selected"});
}

TEST_F(CardViews, TheButtonBuysOneCoolOff)
{
    // The cost is read while the card is still resting, before the purchase ends that.
    const std::int64_t goldAfter = mainPlayer.gold - resting().cooldownCost();
    const SelectableCard& view = showInDeck(resting());
    tap(view);
    // Holds the answer back, so that the second press falls into the wait for the first. It must
    // not send another request.
    game.hold();
    game.tap(coolOffButton);
    game.advance(200);
    game.tap(coolOffButton);
    EXPECT_FALSE(game.shows("cooldownCostLabel"));
    EXPECT_EQ(calls, Calls{});

    game.release();
    game.advance(100);
    EXPECT_EQ(game.requests(API_CooloffCard).size(), 1U);
    EXPECT_EQ(mainPlayer.gold, goldAfter);
    EXPECT_FALSE(view.cooldownGroup);
    tap(view);
    EXPECT_EQ(calls, Calls{"selected"});
}

TEST_F(CardViews, ARefusedCoolOffIsToldAndCanBeTriedAgain)
{
    showInDeck(resting());
    // Serves for one request only, so the second try below gets the usual answer and succeeds.
    game.answer(API_CooloffCard, standin::Refusal{ErrorCode::NotEnoughGold});
    game.tap(coolOffButton);
    game.advance(1000);
    EXPECT_TRUE(game.shows("You don't have enough gold."));
    EXPECT_TRUE(game.shows("cooldownCostLabel"));
    // After a refusal the button is back in its starting position and shows its cost again, ready
    // for the next try.
    EXPECT_EQ(game.get(coolOffButton).rotation, 0);

    game.tap("OK");
    game.advance(1000);
    game.tap(coolOffButton);
    game.advance(100);
    EXPECT_FALSE(resting().isUnavailable());
}

TEST_F(CardViews, ViewAndCardMayGoInTheMiddleOfThings)
{
    SelectableCard& first = showInDeck(resting());
    game.tap(coolOffButton);
    // The view goes while its request is under way. The answer must still end the card's rest
    // without relying on the view.
    first.removeSelf();
    game.advance(100);
    EXPECT_FALSE(resting().isUnavailable());

    const SelectableCard& second = showInDeck(ownedCard("Orange", 5));
    // This time the card goes and the view stays. The next beat drops the cooldown, while the name
    // remains on show.
    mainPlayer.cards.erase(second.cardId());
    game.advance(1100);
    EXPECT_FALSE(second.cooldownGroup);
    EXPECT_EQ(second.name->text(), "Orange 5");
}

TEST_F(CardViews, ARestCanStandStillAndItsButtonServeAnother)
{
    SelectableCard& view = showInDeck(resting());
    // Once this is set, a press calls it in place of buying the cool-off, so no request goes out.
    view.didPressCooloffButton = [this](int) { calls.push_back("pressed"); };
    // Stops the countdown on the label. The clock then jumps by 61 seconds, so even a label in
    // whole minutes would have changed if it still ran.
    view.cooldownGroup->linger();
    const std::string time = game.text("cooldownTimeLabel");
    game.skip(61);
    game.advance(1100);
    EXPECT_EQ(game.text("cooldownTimeLabel"), time);
    game.tap(coolOffButton);
    EXPECT_EQ(calls, Calls{"pressed"});
    EXPECT_TRUE(game.requests(API_CooloffCard).empty());

    // Builds the cooldown view anew from the current time, which ends the standstill.
    view.showCooldownView();
    EXPECT_NE(game.text("cooldownTimeLabel"), time);
    view.hideCooldownView();
    EXPECT_FALSE(game.shows(coolOffButton));
}

TEST_F(CardViews, ShakesAndRingsLeaveNothingBehind)
{
    CardView& view = showInDeck(ready());
    const int transitions = stage.transitionCount();
    // With 2 as its second value the call doesn't move the card at all, while 5 and 4 below do.
    view.shakeCard(1, 2);
    EXPECT_FALSE(stage.isMoving(view));

    view.shakeCard(1, 5);
    view.animateCardPowerLabel(true);
    view.animateCardPowerLabel(true);
    game.advance(50);
    EXPECT_GT((view.position() - stage.centre()).length(), 0);
    // Begins while the first shake has the card out of place. It must still end at the centre and
    // not where the card happened to be.
    view.shakeCard(1, 4);
    view.animateCardPowerLabel(false);
    game.advance(350);
    EXPECT_NEAR((view.position() - stage.centre()).length(), 0, 1e-9);
    EXPECT_EQ(count(view, "ring"), 0);
    // Back at the count taken before the shakes, so no transition is left running.
    EXPECT_EQ(stage.transitionCount(), transitions);
}

TEST_F(CardViews, APackIsFannedAroundItsPlaceWithTheFirstCardOnTop)
{
    auto& pack = stage.sceneLayer.add<CardPackView>({}, {.cards = {ready(), resting(), resting()}, .cardHeight = 90});
    // Later children are drawn on top, so the first card of the pack is the last child. The
    // offsets run from -5 to 5 both ways, which adds 10 to the card's 66 by 90.
    const auto& top = dynamic_cast<CardView&>(pack.child(2));
    EXPECT_EQ(top.card().name, "Apple 4");
    EXPECT_EQ(top.position(), Point(-5, 5));
    EXPECT_EQ(pack.localBounds(), Rect::around({}, {66 + 10, 90 + 10}));
}

TEST_F(CardViews, ACardThatWakesWhileItsCoolOffIsBoughtCanBeChosenAtOnce)
{
    UserCard& card = resting();
    game.skip(card.cooldownRemaining() - 4);
    UserCard::updateCooldownForAllCards();
    SelectableCard& view = showInDeck(card);
    game.hold();
    game.tap(coolOffButton);
    // Longer than the four seconds left, so the card wakes by itself while the answer is still
    // held back. The waiting purchase must not block the tap.
    game.advance(6000);
    EXPECT_FALSE(card.isUnavailable());
    EXPECT_FALSE(view.cooldownGroup);
    tap(view);
    EXPECT_EQ(calls, Calls{"selected"});
}

} // namespace
