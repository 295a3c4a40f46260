#include "features/tribe/TribeCalls.h"
#include "core/Dialogs.h"
#include "core/Endpoints.h"
#include "core/ServerTime.h"
#include "features/chat/MessagePipe.h"
#include "features/tribe/TribeEndpoints.h"
#include "model/AchievementManager.h"
#include "model/Player.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

namespace {

constexpr int newTribe = 77;
constexpr TribeRequest invitation{.id = 3, .tribeId = newTribe};

Json tribeRecord()
{
    return {{"id", newTribe},
            {"name", "Night Kiwis"},
            {"description", "Up late"},
            {"status", "2"},
            {"gold", 500},
            {"rank", 9},
            {"score", 12},
            {"donates_number", 1},
            {"defense_building_level", 5},
            {"member_count", 8},
            {"offense_building_level", 4},
            {"cooldown_building_level", 10},
            {"mainhall_building_level", 6}};
}

Json without(Json record, std::string_view key)
{
    record.erase(key);
    return record;
}

// A player of level 6 in a tribe, for which three of his cards work.
class TribeCalls : public testing::Test {
protected:
    TribeCalls()
    {
        MessagePipe.createHub();
        MessagePipe.initHub();
        mainPlayer.level = 6;
        mainPlayer.positionInTribe = TribePosition::Elder;
    }

    // Gives their ids.
    static std::vector<int> putToWork()
    {
        std::vector<int> workers;
        for (auto& [id, card] : mainPlayer.cards) {
            card.setLastUsageDate(0);
            card.cardUsedForBuilding = workers.size() < 3;
            if (card.cardUsedForBuilding)
                workers.push_back(id);
        }
        mainPlayer.building(BuildingType::offensive)->assignedCards = {workers[0], workers[1]};
        mainPlayer.building(BuildingType::defensive)->assignedCards = {workers[2]};
        return workers;
    }

    void push(Json record, const char* kind)
    {
        game.server().hub().publish(concat("user", mainPlayer.id), record.set("push_message_type", kind));
    }

    bool listensTo(int room) { return game.server().hub().hasSubscribers(concat("tribe", room)); }

    FailureCallback keepFailure()
    {
        return [this](const Failure& why) { failures.push_back(why.text); };
    }

    std::vector<std::string> failures;
    TestGame game{{.player = TestGame::Who::Rich}};
};

} // namespace

TEST_F(TribeCalls, EveryWayInAndOutFreesTheWorkersAndMovesThePlayerToHisNewRoom)
{
    const Json reply{{"tribe", tribeRecord()}, {"player_gold", 70}, {"coach_test", false}};
    const struct {
        const char* name;
        Action go;
        TribePosition position;
        // Of defence, attack, cooldown and main hall.
        std::array<int, 4> levels{};
    } ways[] = {
        {"found",
         [&] {
             game.answer(API_CreateTribe, reply);
             const auto checkGold = [] { EXPECT_EQ(mainPlayer.gold, 70); };
             createTribe("Night Kiwis", "Up late", Tribe_Status_Invite_Only, checkGold, keepFailure());
         },
         TribePosition::Chief,
         {1, 0, 0, 1}},
        {"join",
         [&] {
             game.answer(API_JoinRequest, reply);
             sendJoinRequestToTribeWithId(newTribe, {}, keepFailure());
         },
         TribePosition::Member,
         {5, 4, 10, 6}},
        {"accept",
         [&] {
             game.answer(API_AcceptInviteRequest, reply);
             acceptUserInviteRequest(invitation, {}, keepFailure());
         },
         TribePosition::Member,
         {5, 4, 10, 6}},
        {"admitted",
         [&] {
             push({{"tribe", tribeRecord()}, {"tribe_permission", 2}, {"coach_test", false}}, "tribe_join");
         },
         TribePosition::Elder,
         {5, 4, 10, 6}},
        {"leave",
         [&] {
             game.answer(API_LeaveTribe, Json{{"coach_test", true}});
             leaveTribe({}, keepFailure());
         },
         TribePosition::None},
        {"kicked",
         [&] {
             push({{"coach_test", true}}, "tribe_kick");
         },
         TribePosition::None},
    };
    for (const auto& way : ways) {
        SCOPED_TRACE(way.name);
        mainPlayer.changeTribe(Tribe{.id = 5}, TribePosition::Member);
        mainPlayer.coachTest = way.position != TribePosition::None;
        game.advance(200);
        ASSERT_TRUE(listensTo(5));
        const std::vector<int> workers = putToWork();
        const auto registered = game.requests(API_RegisterAchievements).size();

        way.go();
        game.advance(200);
        const bool isIn = way.position != TribePosition::None;
        EXPECT_EQ(mainPlayer.isInTribe(), isIn);
        EXPECT_EQ(mainPlayer.coachTest, !isIn) << "the school has the place of the chief's news";
        EXPECT_EQ(mainPlayer.positionInTribe, way.position);
        EXPECT_EQ(game.requests(API_RegisterAchievements).size(), registered + isIn);
        for (const int id : workers) {
            const UserCard& worker = *mainPlayer.card(id);
            EXPECT_FALSE(worker.cardUsedForBuilding);
            EXPECT_NEAR(worker.lastUsageDate, serverNow(), 1);
            EXPECT_TRUE(worker.isUnavailable());
        }
        EXPECT_FALSE(listensTo(5));
        EXPECT_EQ(listensTo(newTribe), isIn);
        if (!isIn)
            continue;
        const Tribe& tribe = *mainPlayer.tribe;
        EXPECT_EQ(std::tuple(tribe.id, tribe.name, tribe.status, tribe.gold),
                  std::tuple(newTribe, "Night Kiwis", Tribe_Status_Invite_Only, 500));
        const auto& buildings = tribe.buildings;
        EXPECT_EQ((std::array{buildings.defense.level, buildings.offense.level, buildings.cooldown.level,
                              buildings.mainhall.level}),
                  way.levels);
    }
    EXPECT_EQ(failures, std::vector<std::string>{});
}

TEST_F(TribeCalls, ThoseWhoWorkForTheNewTribeStayAtWork)
{
    const std::vector<int> workers = putToWork();
    push({{"tribe", tribeRecord()},
          {"tribe_permission", 1},
          {"offense_building_assigned_cards", Json::array({{{"id", workers[2]}}, {{"id", 999999}}})}},
         "tribe_join");
    game.advance(200);
    EXPECT_EQ(mainPlayer.building(BuildingType::offensive)->assignedCards, std::vector{workers[2]});
    EXPECT_TRUE(mainPlayer.card(workers[2])->cardUsedForBuilding);
    EXPECT_FALSE(mainPlayer.card(workers[0])->cardUsedForBuilding);
}

TEST_F(TribeCalls, AnIncompleteReplyChangesNothing)
{
    const Json row{{"id", 4}, {"name", "Kiwis"}, {"description", "-"}, {"member_count", 3}, {"rank", 1}, {"score", 9}};
    const Json member{{"id", 4},   {"name", "Kiwi"}, {"tribe_permission", 1}, {"xp", 3},
                      {"rank", 1}, {"level", 9},     {"avatar_id", 1}};
    const auto listed = [](const char* key, const Json& complete, const char* missing) {
        return Json{{key, Json::array({complete, without(complete, missing)})}};
    };
    const auto fail = keepFailure();
    const auto unexpected = [](const auto&...) { FAIL(); };
    const struct {
        const char* path;
        Json reply;
        Action call;
    } cases[] = {
        {API_CreateTribe,
         {{"player_gold", 5}, {"tribe", without(tribeRecord(), "score")}},
         [&] { createTribe("Kiwis", "-", Tribe_Status_Open, unexpected, fail); }},
        {API_AcceptInviteRequest, Json::object(), [&] { acceptUserInviteRequest(invitation, unexpected, fail); }},
        {API_AcceptInviteRequest,
         {{"tribe", tribeRecord().set("id", 0)}},
         [&] { acceptUserInviteRequest(invitation, unexpected, fail); }},
        {API_RecommendedTribes, listed("tribes", row, "rank"), [&] { getRecommendedTribes(unexpected, fail); }},
        {API_FindTribe, listed("tribes", row, "score"), [&] { searchForTribeWithQuery("K", unexpected, fail); }},
        {API_FindTribe, Json::object(), [&] { searchForTribeWithQuery("K", unexpected, fail); }},
        {API_TribeMembers, listed("members", member, "avatar_id"), [&] { getTribeMembers(unexpected, fail); }},
        {API_Donate, {{"player_gold", 5}}, [&] { donate("100", unexpected, fail); }},
    };
    const std::int64_t gold = mainPlayer.gold;
    const int tribeId = mainPlayer.tribe->id;
    for (const auto& each : cases) {
        game.answer(each.path, each.reply);
        each.call();
        game.advance(100);
        EXPECT_EQ(std::exchange(failures, {}), std::vector{incompleteReply().text}) << each.path;
    }

    // A request that is only filed brings no complete tribe either.
    std::optional<bool> hasJoined;
    game.answer(API_JoinRequest, Json{{"tribe", without(tribeRecord(), "status")}});
    sendJoinRequestToTribeWithId(
        newTribe, [&](bool joined) { hasJoined = joined; }, fail);
    game.advance(100);
    EXPECT_EQ(hasJoined, false);
    EXPECT_EQ(std::tuple(mainPlayer.gold, mainPlayer.tribe->id, mainPlayer.positionInTribe),
              std::tuple(gold, tribeId, TribePosition::Elder));
    EXPECT_TRUE(game.requests(API_RegisterAchievements).empty());
}

TEST_F(TribeCalls, ALateReplyLeavesTheNextTribeAlone)
{
    game.answer(API_LeaveTribe, Json::object());
    game.answer(API_EditTribe, Json::object());
    game.answer(API_Donate, Json{{"player_gold", 5}, {"tribe_gold", 6}});
    game.answer(API_TribeMembers, Json{{"members", Json::array({{{"id", mainPlayer.id},
                                                                 {"name", "Kiwi"},
                                                                 {"tribe_permission", 3},
                                                                 {"xp", 3},
                                                                 {"rank", 1},
                                                                 {"level", 9},
                                                                 {"avatar_id", 1}}})}});
    int answers = 0;
    const auto count = [&](const auto&...) { ++answers; };
    editTribe("Old", "Old", Tribe_Status_Closed, count, {});
    donate("100", count, {});
    getTribeMembers(count, {});
    leaveTribe(count, {});
    mainPlayer.changeTribe(tribeRecord().as<Tribe>(), TribePosition::Member);
    game.advance(100);

    EXPECT_EQ(answers, 4);
    ASSERT_TRUE(mainPlayer.isInTribe());
    EXPECT_EQ(std::tuple(mainPlayer.tribe->name, mainPlayer.tribe->gold, mainPlayer.tribe->status),
              std::tuple("Night Kiwis", 500, Tribe_Status_Invite_Only));
    EXPECT_EQ(mainPlayer.positionInTribe, TribePosition::Member);
}

TEST_F(TribeCalls, RowsStandByRankThenIdAndTheMembersBringThePlayersPosition)
{
    const auto member = [](int id, int rank, int position) {
        return Json{{"id", id},   {"name", "Kiwi"}, {"tribe_permission", position}, {"xp", 3}, {"rank", rank},
                    {"level", 9}, {"avatar_id", 1}};
    };
    game.answer(API_TribeMembers,
                Json{{"members", Json::array({member(8, 4, 1), member(mainPlayer.id, 9, 3), member(7, 4, 1)})}});
    std::vector<int> ids;
    getTribeMembers(
        [&](const auto& members) {
            for (const TribeMember& each : members)
                ids.push_back(each.id);
            EXPECT_FALSE(members.front().status);
        },
        {});
    game.advance(100);
    EXPECT_EQ(ids, (std::vector{7, 8, mainPlayer.id}));
    EXPECT_EQ(mainPlayer.positionInTribe, TribePosition::Chief);
}
