/*
 * Opens the combo list under different discoveries and parameters, then reads the chosen row, the
 * texts, the seal and the tilt of the sample cards. Which combo it opens on depends on the order
 * of discovery, on the row last chosen and on the scene parameters, so the tests write the
 * player's discoveries directly and reopen the scene. The last two go beyond the list itself: the
 * way back through the deck, and a tutorial step that the scene performs.
 */
#include "core/Constants.h"
#include "data/GameData.h"
#include "features/battle/FightScenes.h"
#include "features/navigation/CardScenes.h"
#include "features/tutorial/TutorialHosts.h"
#include "tests/Launch.h"
#include "tests/OwnedCards.h"
#include "ui/SideList.h"

namespace {

class ComboList : public testing::Test {
protected:
    // Gives the id of the combo that it opens on.
    int open(SceneParams params)
    {
        game.open(ComboListParams::scenePath, std::move(params));
        game.advance(200);
        // Rows count from 0 and combo ids from 1: row 5 is combo 6. With no row chosen, `value()`
        // throws and the test fails.
        return game.get<SideList>("combos.list").chosen().value() + 1;
    }

    // The angles in child order. It takes the parent of the first sample to hold nothing but
    // samples.
    std::vector<double> fan() const
    {
        std::vector<double> rotations;
        const Group& cards = *game.get("sample1").parent();
        for (int index = 0; index < cards.childCount(); ++index)
            rotations.push_back(cards.child(index).rotation);
        return rotations;
    }

    // A reference into the global player, so a test can assign to it before it opens the scene.
    std::vector<int>& discovered() const { return mainPlayer.availableIdsOfComboSet; }

    TestGame game{{.player = TestGame::Who::Rich}};
};

} // namespace

TEST_F(ComboList, OpensOnTheLatestDiscoveryOrWhereThePlayerLeftIt)
{
    // The latest discovery is the last in the list, here 4, not the highest id.
    discovered() = {1, 7, 4};
    game.open(ComboListParams::scenePath, ComboListParams{});
    // A tap before any time has passed must neither bring up the samples nor choose another row:
    // combo 4 is still the one explained afterwards.
    game.tapAt({80, 100});
    EXPECT_FALSE(game.shows("sample1"));
    game.advance(200);
    EXPECT_EQ(game.text("comboExplanation"), gameData.cardComboData().at(4).description);

    game.tap("combos.row5");
    EXPECT_EQ(open(ComboListParams{}), 6);
    // The flag for a new discovery outweighs the row that the player left it on.
    EXPECT_EQ(open(ComboListParams{.previousScene = HomeParams::scenePath, .newComboDiscovered = true}), 4);
    // As from the help.
    EXPECT_EQ(open({}), 1);
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);

    // The latest id, 99, leads to the first combo and not back to the 2 before it.
    discovered() = {2, 99};
    EXPECT_EQ(open(ComboListParams{.newComboDiscovered = true}), 1);
}

TEST_F(ComboList, AnUndiscoveredComboShowsOnlyItsHint)
{
    discovered() = {};
    EXPECT_EQ(open(ComboListParams{}), 1);
    EXPECT_EQ(game.text("comboExplanation"), "You haven't discovered this combo yet");
    EXPECT_EQ(game.text("comboDetails"), "");
    EXPECT_EQ(game.get("combos.row1.icon").alpha, 0.5);
    EXPECT_FALSE(game.shows("potionCost") || game.shows("seal"));
    EXPECT_EQ(fan(), (std::vector{-5.0, 5.0}));
    // An empty face: the hint must not give away a real card.
    EXPECT_EQ(game.get<CardView>("sample2").card(), CardFace());
}

TEST_F(ComboList, ADiscoveredComboShowsRealCardsItsRuleAndItsCost)
{
    discovered() = {6, 8};
    // The samples must show even when the player has seen none of their cards.
    mainPlayer.collection.clear();
    Constants.Combo_Cost_Modifier = 2;
    open(ComboListParams{});
    game.advance(500);
    EXPECT_EQ(game.text("comboDetails"), "Level: Any, Fruit: Different, Power: Any");
    EXPECT_EQ(game.text("potionCost"), "6");
    EXPECT_EQ(fan(), (std::vector{-15.0, -5.0, 5.0, 15.0}));

    const CardCombo::Sample& sample = gameData.cardComboData().at(8).sample.back();
    const auto& last = game.get<CardView>("sample4");
    EXPECT_EQ(last.cardImage(), "Cards/" + Card.baseCardWithId(sample.base_card_id)->picture());
    EXPECT_EQ(last.card().power, sample.power);
    const auto& seal = game.get("seal");
    EXPECT_TRUE(seal.isWithin(last) && seal.alpha == 1);
    EXPECT_EQ(game.get<Image>("sealPicture").pictureName(), "Combos/seal50.png");
    EXPECT_EQ(game.text("sealGain"), "50%");

    game.tap("combos.row5");
    // Three cards lie 15 degrees apart, while two or four lie 10 apart; in each case the fan is
    // centred on zero.
    EXPECT_EQ(fan(), (std::vector{-15.0, 0.0, 15.0}));
}

TEST_F(ComboList, TheWayBackToTheDeckKeepsItsQuest)
{
    mainPlayer.level = Constants.UnlockLevel_Combos;
    game.open(ChooseDeckParams::scenePath,
              ChooseDeckParams{.mode = OperationType::quest, .previousScene = CardsParams::scenePath});
    // Into the combo list, back to the deck, and back again to the scene that the deck was opened
    // from. That last step works only if the deck still has its own parameters.
    for (const char* button : {"comboButton", "back", "back"}) {
        game.tap(button);
        game.advance(300);
    }
    EXPECT_EQ(scenes.previousPath(), ChooseDeckParams::scenePath);
    EXPECT_EQ(scenes.currentPath(), CardsParams::scenePath);
}

TEST_F(ComboList, TheTutorialRingsThePotionUntilItsMentorHasLeft)
{
    open(ComboListParams{});
    TutorialStep step{.key = "highlightPotion"};
    // Borrows the first balloon that has an image, so that a mentor appears. The tutorial data
    // must hold one, since the search result is used unchecked.
    step.balloon = std::ranges::find_if(gameData.tutorialData().steps, [](const TutorialStep& each) {
                       return !each.balloon.image.empty();
                   })->balloon;
    bool isDone = false;
    ASSERT_TRUE(tutorialHosts.perform(*scenes.current(), step, [&] { isDone = true; }));
    game.advance(1900);
    EXPECT_TRUE(game.shows("potionRing") && game.shows("potionCost"));
    // Back leads through the mentor's pages. The limit of ten ends the loop if the step never
    // finishes.
    for (int page = 0; page < 10 && !isDone; ++page) {
        game.pressBack();
        game.advance(1000);
    }
    EXPECT_TRUE(isDone);
    EXPECT_FALSE(game.shows("potionRing"));
}
