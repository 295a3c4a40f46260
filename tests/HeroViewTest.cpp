/*
 * Checks the animated figure of a hero: which items and empty hands it shows and on which side,
 * how it starts, stops and keeps time, and how it copes with art that has to be fetched. Tests set
 * items(), start a view, and read it back either as names through parts() or as painted output
 * through drawn(). Files that the game lacks are supplied through offer() before the view asks for
 * them. The last test leaves the figure and covers buying through ItemModel.
 */
#include "features/cards/HeroView.h"

#include "Outcome.h"
#include "OwnedCards.h"
#include "core/Endpoints.h"
#include "core/ResourceManager.h"
#include "platform/DrawList.h"
#include "server/Account.h"

namespace {

// Weapons and minions.
constexpr int knife = 4;
constexpr int cursedGun = 5;
constexpr int rainbowGun = 8;
constexpr int xameen = 1;
constexpr int paleez = 2;

struct HeroViews : testing::Test {
    TestGame game{{.player = TestGame::Who::Rich}};
    const int heroId = kindOf("Xakhmi", 8).id;

    std::vector<WornItem>& items() { return mainPlayer.heroSet.at(heroId).items; }

    // Each call adds another view and leaves earlier ones on the stage. A view shows nothing until
    // addListenerToHero has been called.
    HeroView& start(bool hidesItems = false)
    {
        auto& view = stage.sceneLayer.add<HeroView>(
            stage.centre(), {.id = heroId, .rigCharacter = true, .shouldHideHeroItems = hidesItems});
        view.addListenerToHero();
        return view;
    }

    // The figures beside the body, from back to front; a star marks the mirrored.
    static std::string parts(const HeroView& view)
    {
        // A knife mirrored beside an empty hand reads "BloodyKnife* leftHand". The body is left
        // out, being the same in each case.
        std::string text;
        view.forEachDescendant([&](const DisplayObject& object) {
            if (dynamic_cast<const HeroAnimation*>(&object) && object.id != "heroBody")
                text += concat(text.empty() ? "" : " ", object.id, object.xScale < 0 ? "*" : "");
        });
        return text;
    }

    // Paints without letting time pass, so a difference between two lists comes from what happened
    // between the calls.
    static DrawList drawn()
    {
        DrawList list;
        stage.paint(list);
        return list;
    }

    // The server will answer for a file that the game lacks with one that it has.
    void offer(const std::string& file, const std::string& like)
    {
        game.answer(concat(API_ImageStorage, "Assets-SD/Heroes/", file),
                    standin::Page{readFile(platform.folders.art + "Heroes/" + like).value()});
    }

    bool buy(int itemId) { return succeeds(game, std::bind_front(ItemModel::buyHeroItem, itemId)); }
};

TEST_F(HeroViews, ItemsTakeSidesAndEmptyHandsFillTheRest)
{
    // Sides are 1 and -1, and the star goes with 1. A position of 0 takes a free side, and 7 is
    // read as 1. When two weapons both claim 1, the later keeps it and the earlier moves to -1.
    // Minions share out their own pair of sides, so they leave the empty hand in place.
    const struct {
        std::vector<WornItem> worn;
        const char* parts;
        std::vector<int> sides;
    } cases[] = {
        {{}, "leftHand rightHand*", {}},
        {{{knife, 0}}, "BloodyKnife* leftHand", {1}},
        {{{knife, -1}}, "BloodyKnife rightHand*", {-1}},
        {{{knife, 1}, {rainbowGun, 0}}, "BloodyKnife* RainbowGun", {1, -1}},
        {{{knife, 1}, {rainbowGun, 1}}, "BloodyKnife RainbowGun*", {-1, 1}},
        {{{knife, 7}, {xameen, 0}, {paleez, 0}}, "Paleez* Xameen BloodyKnife* leftHand", {1, -1, 1}},
    };
    HeroView& view = start();
    for (const auto& row : cases) {
        items() = row.worn;
        view.setAndRunAnimationOfHeroItems();
        EXPECT_EQ(parts(view), row.parts);
        // The chosen sides are written back to the hero's own items, not just used for drawing.
        EXPECT_TRUE(std::ranges::equal(items(), row.sides, {}, &WornItem::position)) << row.parts;
    }
    // Hiding the items shows both empty hands, though the hero still wears what the last case gave
    // him.
    EXPECT_EQ(parts(start(true)), "leftHand rightHand*");
}

TEST_F(HeroViews, ItShowsOnceStartedStandsStillWhenStoppedAndRestartsWhole)
{
    auto& view = stage.sceneLayer.add<HeroView>(stage.centre(), {.id = heroId, .rigCharacter = true});
    EXPECT_TRUE(drawn().empty());
    view.addListenerToHero();
    const std::string dressed = parts(view);
    const auto moves = [&] {
        const DrawList before = drawn();
        game.advance(300);
        return before != drawn();
    };
    EXPECT_TRUE(moves());

    // With reset the stopped figure keeps its parts; without it they are removed. Both stand
    // still, and both come back whole on a new start.
    for (const bool reset : {true, false}) {
        view.removeHero(reset);
        EXPECT_EQ(parts(view), reset ? dressed : "");
        EXPECT_FALSE(moves());
        view.addListenerToHero();
        EXPECT_EQ(parts(view), dressed);
        EXPECT_TRUE(moves());
    }
}

TEST_F(HeroViews, FiguresMoveInStepWheneverTheyWereStarted)
{
    HeroView& early = start();
    // The first view pauses for 500 and the second starts later still. Their hats can agree only
    // if the pose follows a common clock and not each view's own start.
    early.removeHero();
    game.advance(500);
    early.addListenerToHero();
    game.advance(800);
    const Point hat = game.get<Skeleton>("heroBody").bonePosition("hat");
    start();
    EXPECT_NEAR((game.get<Skeleton>("heroBody").bonePosition("hat") - hat).length(), 0, 1e-6);
}

TEST_F(HeroViews, ABodyThatHasToBeFetchedStartsWhenItComes)
{
    // The card is const to the game; the test names a file that isn't there, so the body has to be
    // fetched.
    const_cast<BaseCard&>(kindOf("Xakhmi", 8)).rigJson = "Later.json";
    offer("Xakhmi/Later.json", "Xakhmi/Xakhmi.json");
    // A view that goes while its body is being fetched must not disturb the one that follows.
    start().removeSelf();
    HeroView& view = start();
    EXPECT_FALSE(view.jsonIsAvailableNow());
    EXPECT_TRUE(game.shows("heroPicture"));
    game.advance(200);
    EXPECT_TRUE(game.shows("heroBody") && game.shows("BloodyKnife"));
    EXPECT_FALSE(game.shows("heroPicture"));
}

TEST_F(HeroViews, APictureThatHasToBeFetchedJoinsTheFigure)
{
    offer("Later/hat@2x.png", "Xakhmi/hat@2x.png"); // not art
    const std::string file = ResourceManager.findSkeleton("Heroes/Xakhmi/Xakhmi.json").value();
    stage.sceneLayer.add<HeroAnimation>(stage.centre(), {.folder = "Later", .file = file}).addEnterFrame();
    EXPECT_TRUE(drawn().empty());
    game.advance(200);
    // Only the hat was offered from that folder, so a single picture is drawn.
    EXPECT_EQ(drawn().size(), 1U);
}

TEST_F(HeroViews, AFetchedItemAppearsOnlyIfItIsStillWorn)
{
    mainPlayer.heroItems.at(knife).image = "Spoon";
    mainPlayer.heroItems.at(xameen).image = "Moth";
    mainPlayer.heroItems.at(paleez).image = "Broken";
    offer("Items/Spoon.json", "Items/BloodyKnife.json");
    offer("Items/Moth.json", "Items/Xameen.json");
    offer("Items/Broken.json", "Items/Xameen@2x.png"); // not art
    items() = {{knife, 1}, {xameen, 1}, {paleez, -1}};
    HeroView& view = start();
    // Nothing has arrived yet, but the knife's side is already taken, so only the other hand shows
    // as empty.
    EXPECT_EQ(parts(view), "leftHand");

    // Takes off Xameen while its file is on the way. Of the three only the Spoon may appear, since
    // the third file is a picture and can't be read as a skeleton.
    items().erase(items().begin() + 1);
    view.setAndRunAnimationOfHeroItems();
    game.advance(500);
    EXPECT_EQ(parts(view), "Spoon* leftHand");
    EXPECT_TRUE(game.isIdle());
}

TEST_F(HeroViews, AnItemIsBoughtOnceByWhoeverHasTheHeroAndTheNectar)
{
    const std::int64_t price = mainPlayer.heroItems.at(knife).cost;
    // Sets the server's account first and then loads, so that both sides agree on the nectar and
    // on owning nothing.
    const auto begin = [&](std::int64_t nectar) {
        game.changeAccount([=](standin::Call&, standin::Account& account) {
            account.nectar = nectar;
            account.heroItems.clear();
            for (auto& [id, hero] : account.heroes)
                hero.items.clear();
        });
        game.load();
    };

    begin(price - 1);
    EXPECT_FALSE(buy(knife));
    EXPECT_FALSE(mainPlayer.heroItems.at(knife).isOwned());

    begin(1000);
    EXPECT_TRUE(buy(knife));
    EXPECT_EQ(mainPlayer.nectar, 1000 - price);
    EXPECT_EQ(mainPlayer.heroItems.at(knife).assignedHeroID, 0);
    // The knife is refused because it is already owned; the nectar and the owner are checked again
    // after a load.
    for (const int refused : {knife, cursedGun, 10})
        EXPECT_FALSE(buy(refused)) << refused;

    game.load();
    EXPECT_EQ(mainPlayer.nectar, 1000 - price);
    EXPECT_EQ(mainPlayer.heroItems.at(knife).assignedHeroID, 0);

    // An answer without a balance still counts as a success and leaves the nectar as it was.
    game.answer(API_BuyHeroItem, Json::object());
    EXPECT_TRUE(buy(xameen));
    EXPECT_EQ(mainPlayer.nectar, 1000 - price);
}

} // namespace
