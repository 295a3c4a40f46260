/*
 * Opens the collection scene on a prepared reply and reads back what the player sees: the pictures
 * in the fruit list and the names in the gallery. Choosing a fruit's row changes the gallery, so
 * the tests go from row to row and compare names. Later tests refuse the fetch or leave the scene
 * before the reply comes, and check what stays on screen and in the player's data.
 */
#include "core/FileNames.h"
#include "features/collection/CollectionEndpoints.h"
#include "features/navigation/CardScenes.h"
#include "tests/Launch.h"
#include "tests/OwnedCards.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/SideList.h"

namespace {

class Collection : public testing::Test {
protected:
    void openWith(const std::vector<int>& baseIds)
    {
        // Set before the scene opens, so that the fetch finds this reply waiting.
        game.answer(API_CardCollection, Json{{"collection", Json::from(baseIds)}});
        game.open(CollectionParams::scenePath);
        game.advance(200);
    }

    // Gives the picture of its row.
    std::string choose(const BaseCard& card)
    {
        const std::string name = Card.allFruits().at(card.fruitId).name;
        // The row is the number of fruits that sort before this one, by name and then by id, so
        // two fruits of one name still get different rows.
        const auto row = std::ranges::count_if(Card.allFruits(), [&](const auto& each) {
            return std::pair(each.second.name, each.first) < std::pair(name, card.fruitId);
        });
        game.get<SideList>("fruits.list").table->scrollToRow(int(row));
        game.tap(concat("fruits.row", row));
        return game.get<Image>(concat("fruits.row", row, ".icon")).pictureName();
    }

    // The names of the gallery's cards; that of an unseen one ends in a question mark.
    std::vector<std::string> gallery() const
    {
        std::vector<std::string> names;
        // Slots count from 1 and the first one missing ends the list.
        for (int slot = 1; game.shows(concat("slot", slot)); ++slot) {
            const CardFace& face = game.get<CardView>(concat("slot", slot)).card();
            names.push_back(face.name + (face.power ? "" : "?"));
        }
        return names;
    }

    TestGame game{{.player = TestGame::Who::Rich}};
};

} // namespace

TEST_F(Collection, SeenCardsTakeTheirLevelsPlaceInTheirOwnFruit)
{
    const BaseCard& special = kindOf("KiwiC", 5);
    const BaseCard& hero = kindOf("Xakhmi", 57);
    const std::string kiwi = Card.allFruits().at(special.fruitId).name;
    openWith({kindOf("Almond", 3).id, 987'654, special.id, kindOf("Xakhmi", 90).id, hero.id});

    using Names = std::vector<std::string>;
    EXPECT_EQ(gallery(),
              (Names{"Almond 1?", "Almond 2?", "Almond 3", "Almond 4?", "Almond 5?", "Almond 6?", "Almond 7?"}));
    EXPECT_NE(choose(special), Path_MissingImage);
    EXPECT_EQ(gallery(), (Names{kiwi + " 4?", special.name}));
    choose(hero);
    // Both Xakhmi cards are in the collection, yet they share one slot, which takes the power of
    // `hero`.
    EXPECT_EQ(gallery(), Names{"Xakhmi"});
    EXPECT_EQ(game.get<CardView>("slot1").card().power, hero.power);
    EXPECT_EQ(choose(kindOf("Xebelus", 1)), Path_MissingImage);
    EXPECT_EQ(gallery(), Names{"Xebelus?"});

    // With nothing seen, the gallery is back at the first fruit, and index 2 is its level 3.
    openWith({});
    EXPECT_EQ(gallery().at(2), "Almond 3?");
    EXPECT_TRUE(game.shows("fruits.row0"));
}

TEST_F(Collection, AFailedFetchLeavesWhatWasThere)
{
    openWith({kindOf("Almond", 1).id});
    game.answer(API_CardCollection, standin::Refusal{102});
    game.open(CollectionParams::scenePath);
    ASSERT_TRUE(showsAlert(game, "Collection"));
    EXPECT_FALSE(activityIndicator.isShowing());
    EXPECT_EQ(gallery().at(0), "Almond 1");
}

TEST_F(Collection, ALateReplyIsTakenButOpensNoDialog)
{
    // The order matters: the first reply stores 7, and the refusal in the second round must leave
    // that 7 in place.
    for (const standin::Substitute& reply :
         {standin::Substitute(Json{{"collection", Json::from(std::vector{7})}}), {standin::Refusal{102}}}) {
        game.answer(API_CardCollection, reply);
        game.open(CollectionParams::scenePath);
        // Leaves before any time has passed, so the reply finds another scene.
        scenes.gotoScene(CardsParams{});
        game.advance(300);
        EXPECT_EQ(mainPlayer.collection, std::vector{7});
        EXPECT_FALSE(scenes.overlay() || activityIndicator.isShowing());
    }
}
