/*
 * Holds the sample replies of the test server against a table of the fields each must have, then
 * tries the debug scene and two task views. The reply test needs no game; the others make their
 * own, because scenes and stage are globals that a game has to set up first. The views are put
 * straight onto the stage's scene layer and found again by name, with no scene around them.
 */
#include "base/Log.h"
#include "core/Language.h"
#include "data/Table.h"
#include "features/gallery/GalleryScenes.h"
#include "features/gallery/TaskViews.h"
#include "features/gallery/TestServer.h"
#include "scene/TableView.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// What no screen of the game uses so far.

namespace {

// One row of expectations. Field names are separated by spaces. A list that is null means there is
// no list to check, an empty one means the data itself is the list, and another text names the
// member that holds it.
struct Sample {
    const char* name;
    // Of the reply, or of its "data" if it has a "status".
    const char* fields;
    // A list in there, what each of its records must have, and how many there are.
    const char* list = nullptr;
    // Empty asks nothing of the records, so only their number is checked.
    const char* itemFields = "";
    int count = 0;
};

constexpr const char* auctionFields =
    "id activity_status base_card_id power created_at bid_count max_bidder_name max_bid";
// The fields of auctionFields and the owner's name and id.
constexpr const char* soldFields =
    "id activity_status base_card_id power created_at bid_count max_bidder_name max_bid owner_name owner_id";
constexpr const char* playerFields = "id name rank xp level tribeName tribeId";
constexpr const char* tribeFields = "id name rank description memberCount";
constexpr const char* battleFields =
    "outcome gold level xp rank xp_added gold_added tribe_gold attack_cards cards gift_card";

// The names are the keys of the replies and must be spelled as they are there. For example,
// getBattleOpponenetsTestJson has an empty list name, so its data must itself be an array of 5,
// each with the eight fields given.
constexpr Sample samples[] = {
    {"getTestJson",
     "id name rank xp level def_power gold tribe_permission gold_building_level new_messages restore_key invite_key "
     "cooldowns_bought_today total_quests gold_building_assigned_cards offense_building_assigned_cards "
     "defense_building_assigned_cards tribe achievements now",
     "cards", "id last_used_at power base_card_id player_id", 12},
    {"getCooloffCardTestJSON", "player_gold player_cooldowns_bought_today"},
    {"getEnhanceCardTestJSON", "player_gold new_card"},
    {"getEvolveCardTestJSON", "player_gold new_card"},
    {"getSendMessageTestJSON", ""},
    {"getFetchMessagesTestJSON", "", "messages", "message_sender message_date message_text message_type", 3},
    {"getFetchSystemMessagesTestJSON", "", "messages", "message_sender message_date message_text message_type", 7},
    {"getCollctionCardsTestJson", "", "cards", "", 8},
    {"buyCardTestJson", "gold", "cards", "id baseId power lastUsageDate forBuilding", 2},
    {"buyGoldTestJson", "gold"},
    {"getCreateTribeTestJSON", "id name gold rank description chiefId"},
    {"getGetRecommendedTribes", "", "tribes", tribeFields, 5},
    {"getFoundTribes", "", "tribes", tribeFields, 5},
    {"getTribeMembersTestJson", "", "members", "id name rank xp level positionInTribe", 10},
    {"getDonateTestJSON", "playerGold tribeGold"},
    {"getBattleOpponenetsTestJson", "", "", "id name rank possitionTribe level power_ratio def_power defendingCards",
     5},
    {"getNewBattleTestJson", battleFields, "gift_card", "id base_id power", 1},
    {"getGlobalRankingsTestJson", "topPlayers xpToRankUp", "nearPlayers", playerFields, 5},
    {"getLocalRankingTestJson", "topPlayers xpToRankUp region", "nearPlayers", playerFields, 5},
    {"getTribeRankingsTestJson", "topTribes score scoreToRankUp", "nearTribes", "id name rank score memberCount", 5},
    {"getUpgradeBuildingTestJSON", "gold level"},
    {"getMyAuctionsTestJSON", "", "", auctionFields, 5},
    {"getMyActiveAuctionsTestJSON", "", "", soldFields, 5},
    {"getSearchAuctionsTestJSON", "", "", soldFields, 5},
    {"getAuctionBidTestJSON", ""},
    {"getAuctionFollowTestJSON", ""},
    {"getAuctionSellTestJSON", ""},
    {"getAuctionCreateTestJSON", ""},
};

// An empty text gives no words at all, so a row without fields asks for none and not for a field
// with an empty name.
std::vector<std::string> words(const char* text)
{
    return *text ? split(text, ' ') : std::vector<std::string>{};
}

// The log names the function, and those of tests have names that fill a row.
void logAll(const std::vector<std::string>& lines)
{
    for (const std::string& line : lines)
        log(line);
}

} // namespace

TEST(TestServer, EverySampleReplyHasTheFieldsOfItsKind)
{
    for (const Sample& sample : samples) {
        const HttpReply reply = TestServer::reply(sample.name);
        const Json whole = Json::parse(reply.response).value();
        // A reply may be wrapped in an object with "data" or stand bare; from here on both are
        // treated alike.
        const Json& data = whole.has("data") ? whole["data"] : whole;
        // A bare reply has no status, and the default of true lets it pass. A status that is there
        // must be true.
        EXPECT_TRUE(reply.isOk() && whole["status"].boolean(true)) << sample.name;
        EXPECT_TRUE(data.hasAll(words(sample.fields))) << sample.name;
        if (!sample.list)
            continue;
        // Tells the empty name from a real one by its first character; null has already been dealt
        // with above.
        const Json& list = *sample.list ? data[sample.list] : data;
        EXPECT_EQ(list.size(), sample.count) << sample.name;
        for (const Json& item : list.items())
            EXPECT_TRUE(item.hasAll(words(sample.itemFields))) << sample.name;
    }
    // Works in the other direction: a reply added to the built-in file without a row in the table
    // fails here.
    EXPECT_EQ(builtInFile("SampleReplies").size(), std::ssize(samples));
}

TEST(DebugScene, ShowsTheLogUntilItIsClearedAndTheMemoryInUse)
{
    const auto world = std::make_shared<TestWorld>();
    // Set on the world before the game is made from it.
    world->settings.buildType = "debug";
    TestGame game({.scene = "Scenes.Cards", .world = world});
    game.advance(1000);
    // Logged before the scene opens, so the scene has to show what came earlier. The first line is
    // over 300 characters long and cannot fit on one row.
    logAll({"a line that is wider than any screen" + std::string(300, '!'), "the newest line"});
    scenes.gotoScene(DebugParams{});
    const auto& list = game.get<TableView>("log");
    EXPECT_GT(list.rowCount(), 3);
    const std::string shown = game.tree();
    // The newest line must come first. A text that is not found gives npos, the largest value, so
    // the comparison also fails if the newest line is missing.
    EXPECT_LT(shown.find("the newest line"), shown.find("a line that is wider"));
    // The figure is the third word of the label, and Json turns its text into a number.
    EXPECT_GT(Json(split(game.text("memory"), ' ')[2]).number(), 1000);

    game.tap("Clear");
    // The reference was taken before the tap, so clearing must empty this same list and not put a
    // new one in its place.
    EXPECT_EQ(list.rowCount(), 0);
    game.tap("X");
    EXPECT_EQ(scenes.currentPath(), "Scenes.Cards");
}

TEST(TaskViews, ALongTitleIsSmallerThenCutAndAlwaysFitsItsBox)
{
    TestGame game;
    // Each call adds another box to the stage, so the title is looked up inside its own box; by
    // name alone, that of an earlier box could be found. The callers use the pointer unchecked, so
    // a box must have a title that is a Text.
    const auto titleOf = [](const std::string& title, double width) {
        auto& box = stage.sceneLayer.add<BoxWithTitleView>({}, {.width = width, .name = title});
        return dynamic_cast<Text*>(box.descendant("title"));
    };
    struct Case {
        const char* title;
        double size;
        const char* shown;
    };
    // At a width of 300, 8 characters keep size 13 and 12 characters fit whole at size 9. With 15
    // even that is too small, so the first 11 are kept and three dots follow.
    for (const auto& [title, size, shown] : {Case{"12345678", 13, "12345678"},
                                             {"123456789012", 9, "123456789012"},
                                             {"123456789012345", 9, "12345678901..."}}) {
        EXPECT_EQ(titleOf(title, 300)->fontSize(), size) << title;
        EXPECT_EQ(titleOf(title, 300)->text(), shown);
        // At 40 neither size nor wording is laid down, only that the title stays inside.
        EXPECT_LE(titleOf(title, 40)->width(), 40) << title;
    }
}

TEST(TaskViews, ARewardHasAPlusAndALossItsMinus)
{
    TestGame game;
    auto& view = stage.sceneLayer.add<TasksRewardView>({}, 200, 80);
    // Zero has no sign, a gain gets a plus and a loss brings its own minus. One view takes all
    // three in turn, so each call must replace the text of the one before.
    for (const auto& [gold, shown] : {std::pair{0, "0"}, {1500, "+1,500"}, {-20, "-20"}}) {
        view.setRewards({gold});
        EXPECT_EQ(game.text("goldGain"), shown);
    }
}
