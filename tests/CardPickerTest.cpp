/*
 * Tests how cards are picked for a deck or a building by tapping them in a list and in the slots.
 * The fixture gives six cards known powers, offers them to the picker and compares chosen() with
 * the cards marked in the list, since the two have to agree. The cases cover what a full choice
 * gives up, the separate slot for a hero, cards scrolled out of sight and cards that still rest.
 */
#include "features/cards/CardPicker.h"
#include "OwnedCards.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

namespace {

using Ids = std::vector<int>;

// The order of the members matters: game has to be running before the picker is added to the stage
// and before withPower looks up the player's cards, and rows needs the ids.
struct Picker : testing::Test {
    TestGame game{{.player = TestGame::Who::Rich}};
    CardPicker& picker = stage.sceneLayer.add<CardPicker>(stage.centre(), {.size = {546, 262}});

    // From the strongest to the weakest; the heroes are weaker than all of them.
    const int melon = withPower("Watermelon", 7, 500);
    const int apple = withPower("Apple", 4, 400);
    const int lemon = withPower("Lemon", 2, 300);
    const int almond = withPower("Almond", 1, 200);
    const int hero = withPower("Xakhmi", 8, 20);
    const int otherHero = withPower("Xebelus", 5, 10);
    const CardUtils::Rows rows{{melon, apple, hero}, {lemon, almond, otherHero}};

    static int withPower(const char* fruit, int level, int power)
    {
        UserCard& card = ownedCard(fruit, level);
        card.power = power;
        return card.id;
    }

    // The cards have to be in sight, because the list has no view for a card that is scrolled
    // away.
    void tap(const Ids& cards)
    {
        for (const int id : cards)
            game.tap(picker.list->view(id)->id);
    }

    // In the list.
    Ids marked() const
    {
        // Heroes first, then by falling power, which is the order of chosen(), so the two can be
        // compared directly.
        Ids ids;
        for (const int id : {hero, otherHero, melon, apple, lemon, almond})
            if (picker.list->view(id)->selected())
                ids.push_back(id);
        return ids;
    }
};

} // namespace

TEST_F(Picker, ACardBeyondTheLimitPushesOutTheWeakestAndHeroesLast)
{
    struct Case {
        int limit;
        Ids before, taps, after;
    };
    // A newcomer stays even if it is the weakest: with room for two, almond (200) pushes out apple
    // (400) and leaves melon (500). A hero of 20 outlasts melon, and between two heroes the one of
    // 10 goes. A second tap on a card drops it.
    const Case cases[] = {
        {2, {}, {apple, melon, almond}, {melon, almond}},
        {2, {hero}, {melon, lemon}, {hero, lemon}},
        {2, {otherHero, hero}, {almond}, {hero, almond}},
        {4, {melon}, {apple, melon}, {apple}},
        {0, {}, {melon}, {}},
        // More than the building has room for by now.
        {2, {melon, apple, lemon}, {almond}, {melon, almond}},
    };
    for (const Case& each : cases) {
        picker.offer({.rows = rows, .chosen = each.before, .limit = each.limit});
        tap(each.taps);
        EXPECT_EQ(picker.chosen(), each.after);
        EXPECT_EQ(marked(), each.after);
        EXPECT_EQ(game.shows("slot3.lock"), each.limit < 3);
    }
}

TEST_F(Picker, OneHeroStandsBesideAFullDeckAndLeavesByATapOnItsSlot)
{
    picker.offer({.rows = rows, .heroes = CardPicker::Heroes::inOwnSlot});
    // The second hero replaces the first, though it is weaker, and the four fruits keep their
    // places.
    tap({hero, almond, lemon, apple, melon, otherHero});
    EXPECT_EQ(picker.hero(), otherHero);
    EXPECT_EQ(marked(), (Ids{otherHero, melon, apple, lemon, almond}));

    game.tap("heroSlot1");
    // Slots count from 1 in the order of power, so this one holds apple.
    game.tap("slot2");
    EXPECT_EQ(picker.hero(), 0);
    EXPECT_EQ(picker.chosen(), (Ids{melon, lemon, almond}));
    EXPECT_EQ(marked(), picker.chosen());
}

TEST_F(Picker, AChoiceOutlastsScrollingAndChangesOutOfSight)
{
    Ids upper = CardUtils::freeCards(mainPlayer.cards);
    // Both are taken out before they go to the front, so that no card is listed twice.
    std::erase_if(upper, [this](int id) { return id == melon || id == apple; });
    upper.insert(upper.begin(), {melon, apple});
    picker.offer({.rows = {.upper = upper}});
    tap({melon, apple});

    picker.list->scroller->scrollToRow(15);
    ASSERT_EQ(picker.list->view(melon), nullptr);
    // Drops melon while it has no view. The mark must be right when a view for it is made again.
    game.tap("slot1");
    picker.list->scroller->scrollToRow(0);
    EXPECT_FALSE(picker.list->view(melon)->selected());
    EXPECT_TRUE(picker.list->view(apple)->selected());
}

TEST_F(Picker, ARestingCardCanBeDroppedButPickedOnlyOnceItIsCooledOff)
{
    const int fig = ownedCard("Fig", 6).id;
    picker.offer({.rows = {.upper = {fig}}, .chosen = {fig}});
    game.tap("slot1");
    // The same point is tapped before and after the cooling off, so nothing but the card's rest
    // can account for the different outcome.
    const Point corner = picker.list->view(fig)->localToContent({0, -58});
    game.tapAt(corner);
    EXPECT_EQ(picker.chosen(), Ids{});

    game.tap("cooldownViewButton");
    game.advance(500);
    game.tapAt(corner);
    EXPECT_EQ(picker.chosen(), Ids{fig});
}
