#include "core/Constants.h"
#include "core/Dialogs.h"
#include "features/navigation/TribeScenes.h"
#include "features/tribe/CreateTribeView.h"
#include "features/tribe/TribeCalls.h"
#include "features/tribe/TribeEndpoints.h"
#include "model/Player.h"
#include "scene/TableView.h"
#include "scene/TextField.h"
#include "tests/Launch.h"
#include "ui/Screen.h"
#include "ui/ZNCarouselView.h"

namespace {

constexpr char finder[] = "Scenes.TribeFinderScene";
constexpr char home[] = "Scenes.Home";

Json row(int id, int rank, const Json& status, const std::string& name = "Kiwis", const std::string& description = "-")
{
    return {{"id", id},   {"name", name},    {"description", description}, {"member_count", 3}, {"rank", rank},
            {"score", 5}, {"status", status}};
}

Json tribeRecord(int id, const std::string& name)
{
    return row(id, 1, 1, name).set("gold", 0).set("donates_number", 0);
}

// A player without a tribe, who is offered one of each kind.
class TribeFinder : public testing::Test {
protected:
    TribeFinder()
    {
        mainPlayer.changeTribe({}, TribePosition::None);
        open();
    }

    void open()
    {
        game.answer(API_RecommendedTribes, Json{{"tribes", Json::array({row(9, 2, 3), row(8, 2, "1"), row(7, 1, 2)})}});
        game.open(finder);
        game.advance(200);
    }

    void search(const std::string& words)
    {
        game.tap("search");
        game.type(words);
        game.press({"return"});
        game.advance(100);
    }

    void fill(const std::string& name, const std::string& description)
    {
        game.get<TextField>("tribeName").setText(name);
        game.get<TextField>("tribeDescription").setText(description);
    }

    TestGame game{{.player = TestGame::Who::Rich}};
};

} // namespace

TEST_F(TribeFinder, OffersWhatEachTribeAllows)
{
    EXPECT_EQ(game.text("join7"), "Ask to Join");
    EXPECT_EQ(game.text("join8"), "Join");
    EXPECT_FALSE(game.shows("join9"));
    EXPECT_LT(game.get("join7").contentBounds().y, game.get("join8").contentBounds().y);

    game.answer(API_JoinRequest, Json::object());
    game.tap("join7");
    ASSERT_TRUE(showsAlert(game, "Join Request"));
    closeAlert(game);
    EXPECT_EQ(scenes.currentPath(), finder);
    EXPECT_FALSE(game.shows("join7"));
    EXPECT_EQ(game.get<TableView>("tribes").rowCount(), 3);
    EXPECT_EQ(game.requests(API_JoinRequest), (std::vector{Json{{"tribe_id", 7}}}));

    // He may be a member by now.
    game.answer(API_JoinRequest, standin::Fault::Lost);
    game.tap("join8");
    ASSERT_TRUE(showsAlert(game, "Join Request"));
    EXPECT_EQ(game.text("Done Button"), Language["Reload"]);
}

TEST_F(TribeFinder, SearchesAndGoesBackToTheRecommendedOnes)
{
    search("");
    EXPECT_TRUE(game.requests(API_FindTribe).empty());

    const std::string longName = "abcdefghijklmnopqrstuvwxyzABCD";
    const std::string longDescription(100, 'x');
    game.answer(API_FindTribe, Json{{"tribes", Json::array({row(4, 6, 1, longName + "E", longDescription + "y")})}});
    search(" Kiwi ");
    EXPECT_EQ(game.requests(API_FindTribe), (std::vector{Json{{"query", " Kiwi "}}}));
    EXPECT_TRUE(game.shows(longName));
    EXPECT_TRUE(game.shows(longDescription + "..."));
    EXPECT_FALSE(game.shows("join8"));
    game.tap("recommended");
    EXPECT_TRUE(game.shows("join8"));

    game.answer(API_FindTribe, Json{{"tribes", Json::array()}});
    search("?");
    ASSERT_TRUE(showsAlert(game, "Tribe Search"));
    EXPECT_EQ(readAlert(game), Language["Tribe not found"]);
    EXPECT_EQ(game.get<TableView>("tribes").rowCount(), 0);
    game.tap("recommended");

    game.answer(API_FindTribe, standin::Refusal{102});
    search("!");
    ASSERT_TRUE(showsAlert(game, "Tribe Search"));
    EXPECT_EQ(game.get<TableView>("tribes").rowCount(), 3);
}

TEST_F(TribeFinder, ComesHomeWithATribeHoweverTheNoticeEnds)
{
    const auto join = [&] {
        game.answer(API_JoinRequest, Json{{"tribe", tribeRecord(8, "Night Kiwis")}});
        game.tap("join8");
        ASSERT_TRUE(showsAlert(game, "Join"));
        EXPECT_NE(game.text("alertText").find("Night Kiwis"), std::string::npos);
    };
    const auto found = [&] {
        game.tap("tab2");
        fill("Kiwis", "-");
        game.answer(API_CreateTribe, Json{{"tribe", tribeRecord(6, "Kiwis")}});
        game.tap("send");
        ASSERT_TRUE(showsAlert(game, "Create Tribe"));
    };
    const auto interrupted = [&] {
        showSimpleDialog("Notice", "Error occurred");
        game.advance(500);
        EXPECT_EQ(scenes.currentPath(), finder);
        game.pressBack();
    };
    for (const Action& enter : std::vector<Action>{join, found})
        for (const Action& close :
             std::vector<Action>{[&] { closeAlert(game); }, [&] { game.pressBack(); }, interrupted}) {
            enter();
            EXPECT_EQ(scenes.currentPath(), finder);
            close();
            game.advance(500);
            EXPECT_EQ(scenes.currentPath(), home);
            EXPECT_FALSE(scenes.overlay());
            EXPECT_TRUE(mainPlayer.isInTribe());
            mainPlayer.changeTribe({}, TribePosition::None);
            open();
        }

    // Admitted while he looks on, he needs no other.
    mainPlayer.changeTribe(Tribe{.id = 5}, TribePosition::Member);
    game.advance(100);
    EXPECT_EQ(scenes.currentPath(), home);
    // Nor if it happened while he was away from it.
    scenes.gotoScene(finder);
    EXPECT_EQ(scenes.currentPath(), home);
}

TEST_F(TribeFinder, FoundingKeepsWhatWasTypedUntilItSucceeds)
{
    game.tap("tab2");
    for (const auto& [name, description] : {std::pair{"", "-"}, {"Kiwis", ""}}) {
        fill(name, description);
        game.tap("send");
        ASSERT_TRUE(showsAlert(game, "Create Tribe"));
        closeAlert(game);
    }
    EXPECT_TRUE(game.requests(API_CreateTribe).empty());

    fill(" ", "Up late");
    game.tap("tribeStatus.right");
    game.tap("tribeName");
    game.press({"return"});
    game.answer(API_CreateTribe, standin::Refusal{102});
    game.tap("send");
    ASSERT_TRUE(showsAlert(game, "Create Tribe"));
    closeAlert(game);
    game.answer(API_CreateTribe, standin::Fault::Lost);
    game.tap("send");
    ASSERT_TRUE(showsAlert(game, "Create Tribe"));
    EXPECT_EQ(game.text("Done Button"), Language["Reload"]);
    const Json sent{{"name", " "}, {"description", "Up late"}, {"status", 2}};
    EXPECT_EQ(game.requests(API_CreateTribe), (std::vector{sent, sent}));
}

TEST(TribeForm, AnEditCountsOnlyOnceTheServerHasTakenIt)
{
    TestGame game({.player = TestGame::Who::Rich});
    mainPlayer.changeTribe(Tribe{.id = 5, .name = "Kiwis", .description = "Up late", .status = Tribe_Status_Closed},
                           TribePosition::Chief);
    stage.sceneLayer.add<CreateTribeView>(stage.centre(), CreateTribeView::Mode::edit);
    const auto tribe = [] {
        return std::tuple(mainPlayer.tribe->name, mainPlayer.tribe->description, *mainPlayer.tribe->status);
    };
    const auto former = tribe();
    EXPECT_EQ(game.text("tribeName"), "Kiwis");
    game.tap("tribeStatus.left");
    game.get<TextField>("tribeName").setText("Limes");

    for (const bool isAccepted : {false, true}) {
        if (isAccepted)
            game.answer(API_EditTribe, Json::object());
        else
            game.answer(API_EditTribe, standin::Refusal{102});
        game.tap("send");
        ASSERT_TRUE(showsAlert(game, "Edit Tribe"));
        closeAlert(game);
        EXPECT_EQ(tribe(), isAccepted ? std::tuple("Limes", "Up late", Tribe_Status_Invite_Only) : former);
    }
    EXPECT_EQ(game.requests(API_EditTribe).back(),
              (Json{{"tribe_id", 5}, {"name", "Limes"}, {"description", "Up late"}, {"status", 2}}));
}
