/*
 * Turns each tribe action into a network request and brings the reply into `mainPlayer` and the
 * settings before the caller hears of it. Private helpers share the work: some read and sort
 * lists, others send decisions or actions on a member, and `changeTribe` puts a new tribe and
 * position in place. A reply may arrive after the player has changed tribes, so several calls note
 * the tribe's id when they are sent and compare it later. Where needed fields are missing, the
 * failure callback runs instead.
 */
#include "features/tribe/TribeCalls.h"

#include "core/Network.h"
#include "features/tribe/TribeEndpoints.h"
#include "model/AchievementManager.h"
#include "model/Player.h"
#include "model/Settings.h"

namespace {

// Two readings without a tribe compare as equal, 0 and 0. That is why code that writes into
// `mainPlayer.tribe` tests the tribe itself besides the id.
constexpr int noTribe = 0;

int ownTribeId()
{
    return mainPlayer.tribe ? mainPlayer.tribe->id : noTribe;
}

// Nothing if a field is missing in any of them.
template <class Row>
std::optional<std::vector<Row>> readRows(const Json& records, const std::vector<std::string>& required)
{
    const auto isComplete = [&](const Json& record) { return record.hasAll(required); };
    // One incomplete record spoils the whole list. An empty array passes, so a search that finds
    // nothing yields an empty list and not a failure.
    if (!records.isArray() || !std::ranges::all_of(records.items(), isComplete))
        return {};
    auto rows = records.as<std::vector<Row>>();
    // Sorts by rank first and by id among equals: (2, 7), (1, 9), (2, 3) become (1, 9), (2, 3),
    // (2, 7). The order thus doesn't depend on how the server sent them.
    std::ranges::sort(rows, {}, [](const Row& row) { return std::pair(row.rank, row.id); });
    return rows;
}

void fetchTribes(std::string_view path, Json body, const std::vector<std::string>& required, OnTribes onSuccess,
                 FailureCallback onFailure)
{
    // Captures copies, `required` among them, since the reply comes after this function has
    // returned.
    const auto take = [=](const Json& data) {
        if (const auto tribes = readRows<Tribe>(data["tribes"], required))
            callIfSet(onSuccess, *tribes);
        else
            callIfSet(onFailure, incompleteReply());
    };
    // Marked repeatable because fetching twice changes nothing. Calls such as `donate` and
    // `createTribe` go without the mark, as a second run could charge the player again.
    network.request(
        {.path = path, .body = std::move(body), .onFailure = onFailure, .onReply = take, .isRepeatable = true});
}

// Both kinds of member list share this request, and `coach_tribe` tells the server which is meant.
// The status isn't among the required fields, because a member may come without one.
void fetchMembers(bool ofSchool, OnMembers onSuccess, FailureCallback onFailure)
{
    const auto take = [=](const Json& data) {
        if (const auto members = readRows<TribeMember>(
                data["members"], {"id", "name", "tribe_permission", "xp", "rank", "level", "avatar_id"}))
            callIfSet(onSuccess, *members);
        else
            callIfSet(onFailure, incompleteReply());
    };
    network.request({.path = API_TribeMembers,
                     .body = {{"coach_tribe", ofSchool}},
                     .onFailure = onFailure,
                     .onReply = take,
                     .isRepeatable = true});
}

bool isCompleteTribe(const Json& record)
{
    // An id must be above 0, since 0 stands for no tribe in this code.
    return record["id"].integer() > 0 &&
           record.hasAll({"name", "description", "gold", "rank", "score", "donates_number"});
}

// The reply may also open the school to him, or give him the chief's messages in its place.
void changeTribe(const Json& reply, std::optional<Tribe> tribe, TribePosition position)
{
    // Read before the tribe changes, so that whoever hears of the change already finds the new
    // value.
    reply["coach_test"].into(mainPlayer.coachTest);
    mainPlayer.changeTribe(std::move(tribe), position);
}

// Sends the answer to a request, for invitations and join requests alike. The path tells which
// kind it is, and the decision goes along as a word.
void decide(std::string_view path, const TribeRequest& request, bool isApproved,
            std::function<void(const Json&)> onReply, FailureCallback onFailure)
{
    Json body{{"req_id", request.id}, {"tribe_id", request.tribeId}, {"decision", isApproved ? "approve" : "reject"}};
    // An invitation has no requester, so the field is left out: with `requesterId` 42 the body
    // gets `new_member_id` 42, with 0 it gets none.
    if (request.requesterId != 0)
        body.set("new_member_id", request.requesterId);
    network.request({.path = path, .body = body, .onFailure = onFailure, .onReply = std::move(onReply)});
}

// For a call that has nothing to tell but that it has worked.
auto ignoringData(Action onSuccess)
{
    return [onSuccess](const Json&) { callIfSet(onSuccess); };
}

// Shared by poking, promoting, demoting and kicking. Nothing in `mainPlayer` changes here, so the
// effect on a member shows when the list is fetched again.
void actOnMember(std::string_view path, int memberId, Action onSuccess, FailureCallback onFailure)
{
    network.request({.path = path,
                     .body = {{"tribe_id", ownTribeId()}, {"member_id", memberId}},
                     .onFailure = onFailure,
                     .onReply = ignoringData(onSuccess)});
}

} // namespace

void getRecommendedTribes(OnTribes onSuccess, FailureCallback onFailure)
{
    fetchTribes(API_RecommendedTribes, {}, {"id", "name", "description", "member_count", "rank"}, std::move(onSuccess),
                std::move(onFailure));
}

void searchForTribeWithQuery(const std::string& query, OnTribes onSuccess, FailureCallback onFailure)
{
    // Asks for the score too, which the recommended tribes may lack.
    fetchTribes(API_FindTribe, {{"query", query}}, {"id", "name", "description", "member_count", "rank", "score"},
                std::move(onSuccess), std::move(onFailure));
}

void createTribe(const std::string& name, const std::string& description, TribeStatus status, Action onSuccess,
                 FailureCallback onFailure)
{
    const auto take = [=](const Json& data) {
        // Checked before anything is stored, so an incomplete reply leaves the player's gold and
        // tribe as they were.
        if (!isCompleteTribe(data["tribe"]))
            return callIfSet(onFailure, incompleteReply());
        auto tribe = data["tribe"].as<Tribe>();
        // The server's status wins; the one the player chose fills in if the reply has none.
        tribe.status = tribe.status.value_or(status);
        tribe.buildings = Tribe::OwnBuildings::ofNewTribe();
        // The gold is brought up to date before the tribe changes, so that listeners to that
        // change see the price already paid.
        data["player_gold"].into(mainPlayer.gold);
        changeTribe(data, std::move(tribe), TribePosition::Chief);
        callIfSet(onSuccess);
    };
    network.request({.path = API_CreateTribe,
                     .body = {{"name", name}, {"description", description}, {"status", int(status)}},
                     .onFailure = onFailure,
                     .onReply = take});
}

void sendJoinRequestToTribeWithId(int tribeId, std::function<void(bool joined)> onSuccess, FailureCallback onFailure)
{
    const auto take = [onSuccess](const Json& data) {
        const Json& tribe = data["tribe"];
        // A reply without a complete tribe and its status is no failure here: the request has been
        // sent but he isn't a member yet. The caller then gets `false` and `mainPlayer` stays as
        // it is.
        const bool hasJoined = isCompleteTribe(tribe) && tribe.has("status");
        if (hasJoined)
            changeTribe(data, tribe.as<Tribe>(), TribePosition::Member);
        callIfSet(onSuccess, hasJoined);
    };
    network.request(
        {.path = API_JoinRequest, .body = {{"tribe_id", tribeId}}, .onFailure = onFailure, .onReply = take});
}

void acceptUserInviteRequest(const TribeRequest& request, Action onSuccess, FailureCallback onFailure)
{
    const auto take = [=](const Json& data) {
        if (!isCompleteTribe(data["tribe"]))
            return callIfSet(onFailure, incompleteReply());
        // Replaces whatever tribe he had, and he starts as a plain member even if he was chief
        // elsewhere.
        changeTribe(data, data["tribe"].as<Tribe>(), TribePosition::Member);
        callIfSet(onSuccess);
    };
    decide(API_AcceptInviteRequest, request, true, take, onFailure);
}

void rejectUserInviteRequest(const TribeRequest& request, Action onSuccess, FailureCallback onFailure)
{
    decide(API_RejectInviteRequest, request, false, ignoringData(onSuccess), onFailure);
}

void getTribeMembers(OnMembers onSuccess, FailureCallback onFailure)
{
    // The id is taken when the request goes out. If he was in tribe 5 then and is in 8 when the
    // reply comes, his position in 5 must not overwrite the one in 8. The list still goes to the
    // caller.
    const auto take = [=, tribeId = ownTribeId()](const std::vector<TribeMember>& members) {
        // A server that pushes no new positions tells of a promotion only here, and none tells elsewhere that he hides.
        for (const TribeMember& member : members) {
            if (member.id != mainPlayer.id || tribeId != ownTribeId())
                continue;
            mainPlayer.positionInTribe = member.positionInTribe;
            // Any other status says nothing of his choice: his line may be down.
            const bool isChosen = member.status == Player_Status_Online || member.status == Player_Status_Invisible;
            // Written just when it differs, so that fetching the list again doesn't save the same
            // choice anew. `isChosen` also makes sure that there is a status to read.
            if (isChosen && settings[Setting::tribeStatus] != *member.status)
                settings.saveSetting(Setting::tribeStatus, *member.status);
        }
        callIfSet(onSuccess, members);
    };
    fetchMembers(false, take, std::move(onFailure));
}

void getTrainees(OnMembers onSuccess, FailureCallback onFailure)
{
    fetchMembers(true, std::move(onSuccess), std::move(onFailure));
}

void changePlayerStatus(PlayerStatus status, Action onSuccess, FailureCallback onFailure)
{
    const auto take = [=](const Json&) {
        // Saved after the server has agreed, so a failed call leaves the earlier choice in place.
        settings.saveSetting(Setting::tribeStatus, int(status));
        callIfSet(onSuccess);
    };
    network.request({.path = API_TribeInvisible,
                     .body = {{"status", int(status)}},
                     .onFailure = onFailure,
                     .onReply = take,
                     .isRepeatable = true});
}

void donate(const std::string& amount, Action onSuccess, FailureCallback onFailure)
{
    const auto take = [=, tribeId = ownTribeId()](const Json& data) {
        // Both amounts must be there before either is stored, so the player's gold and the tribe's
        // don't drift apart through half a reply.
        if (!data.hasAll({"player_gold", "tribe_gold"}))
            return callIfSet(onFailure, incompleteReply());
        data["player_gold"].into(mainPlayer.gold);
        // His own gold is right whatever tribe he is in now, but the tribe's gold belongs to the
        // tribe he gave to. If he has left it or joined another, that figure is dropped.
        if (mainPlayer.tribe && tribeId == ownTribeId())
            data["tribe_gold"].into(mainPlayer.tribe->gold);
        // The reply's amounts are totals, so the achievement counts the amount that was sent, read
        // as a 64-bit number.
        AchievementManager.goldCollectedForTribe(Json(amount).int64());
        callIfSet(onSuccess);
    };
    network.request({.path = API_Donate,
                     .body = {{"tribe_id", ownTribeId()}, {"gold", amount}},
                     .onFailure = onFailure,
                     .onReply = take});
}

void leaveTribe(Action onSuccess, FailureCallback onFailure)
{
    const auto take = [=, tribeId = ownTribeId()](const Json& data) {
        // Another may have admitted him meanwhile.
        if (tribeId == ownTribeId())
            changeTribe(data, {}, TribePosition::None);
        // Runs even if he is in another tribe by now, because the leaving itself has worked.
        callIfSet(onSuccess);
    };
    network.request({.path = API_LeaveTribe, .onFailure = onFailure, .onReply = take});
}

void pokeUser(int memberId, Action onSuccess, FailureCallback onFailure)
{
    actOnMember(API_PokeUser, memberId, std::move(onSuccess), std::move(onFailure));
}

void coach(bool makeMeCoach, Action onSuccess, FailureCallback onFailure)
{
    const auto take = [=](const Json& data) {
        // The school's id is replaced if the reply brings one; otherwise the old one stays.
        if (data["coaching"].has("tribe_id"))
            data["coaching"]["tribe_id"].into(mainPlayer.coachTribeID);
        data["coaching"]["trained_players"].into(mainPlayer.numberOfTrainedPlayers);
        // Follows the server's answer and not `makeMeCoach`, so the player counts as a trainer
        // just when the reply says so.
        mainPlayer.trainer = data["coach_status"].boolean();
        callIfSet(onSuccess);
    };
    network.request({.path = API_TribeCoach,
                     .body = {{"make_me_coach", makeMeCoach}},
                     .onFailure = onFailure,
                     .onReply = take,
                     .isRepeatable = true});
}

void sendInviteRequest(const std::string& playerName, Action onSuccess, FailureCallback onFailure)
{
    network.request({.path = API_SendInviteRequest,
                     .body = {{"tribe_id", ownTribeId()}, {"invitee_name", playerName}},
                     .onFailure = onFailure,
                     .onReply = ignoringData(onSuccess)});
}

// The newcomer isn't added to anything here; he appears when the members are fetched again.
void acceptUserJoinRequest(const TribeRequest& request, Action onSuccess, FailureCallback onFailure)
{
    decide(API_AcceptJoinRequest, request, true, ignoringData(onSuccess), onFailure);
}

void rejectUserJoinRequest(const TribeRequest& request, Action onSuccess, FailureCallback onFailure)
{
    decide(API_RejectJoinRequest, request, false, ignoringData(onSuccess), onFailure);
}

void promoteUser(int memberId, Action onSuccess, FailureCallback onFailure)
{
    actOnMember(API_PromoteUser, memberId, std::move(onSuccess), std::move(onFailure));
}

void demoteUser(int memberId, Action onSuccess, FailureCallback onFailure)
{
    actOnMember(API_DemoteUser, memberId, std::move(onSuccess), std::move(onFailure));
}

void kickUser(int memberId, Action onSuccess, FailureCallback onFailure)
{
    actOnMember(API_KickUser, memberId, std::move(onSuccess), std::move(onFailure));
}

void editTribe(const std::string& name, const std::string& description, TribeStatus status, Action onSuccess,
               FailureCallback onFailure)
{
    // Taken once, so the id in the request and the one compared on the reply are the same.
    const int tribeId = ownTribeId();
    const auto take = [=](const Json& data) {
        if (mainPlayer.tribe && tribeId == ownTribeId()) {
            // The reply's wording wins over what was typed, which serves if the reply has none.
            // The status is taken as it was sent.
            mainPlayer.tribe->name = data["name"].text(name);
            mainPlayer.tribe->description = data["description"].text(description);
            mainPlayer.tribe->status = status;
        }
        callIfSet(onSuccess);
    };
    network.request(
        {.path = API_EditTribe,
         .body = {{"tribe_id", tribeId}, {"name", name}, {"description", description}, {"status", int(status)}},
         .onFailure = onFailure,
         .onReply = take,
         .isRepeatable = true});
}

// Sends no tribe id, unlike the calls on members. The texts go out as given, so their length has
// to be checked beforehand, as the chief's form does.
void broadcastChiefMessage(const std::string& title, const std::string& text, Action onSuccess,
                           FailureCallback onFailure)
{
    network.request({.path = API_BroadcastChiefMassage,
                     .body = {{"title", title}, {"message", text}},
                     .onFailure = onFailure,
                     .onReply = ignoringData(onSuccess)});
}
