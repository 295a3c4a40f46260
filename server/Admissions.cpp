/*
 * Brings players into tribes and out again, by asking, by invitation, by leaving or by being
 * thrown out. Requests and invitations share one kind of row, TribeRequest, which also remembers
 * the inbox messages that announce it: file opens it and close removes both. Every admission ends
 * in enterTribe, which first runs leaveTribe, and both save the player before they tell others.
 * Three habits let computer players take part, mostly by calling the same handlers through actAs,
 * so that they obey the same rules.
 */
#include "server/Admissions.h"

#include "base/Strings.h"
#include "core/Tuning.h"
#include "features/tribe/TribeEndpoints.h"
#include "rules/Buildings.h"
#include "server/ComputerPlayers.h"
#include "server/Presence.h"
#include "server/School.h"
#include "server/Tribes.h"

namespace standin {

namespace {

constexpr int longestList = 30;

// Somebody who may become a member, if the other side agrees.
struct TribeRequest {
    static constexpr Sql table = "tribe_requests";
    static constexpr Sql indexes[] = {"player_id", "tribe_id", "created_at"};

    int id = 0;
    int tribeId = 0;
    int playerId = 0;
    // The elder who has invited him. 0 if he has asked by himself.
    int inviterId = 0;
    // Decides when the request may be repeated, and when a computer player answers it.
    Seconds createdAt = 0;
    // They go when it is decided.
    std::vector<int> messageIds{};

    bool isInvitation() const { return inviterId != 0; }

    void fields(auto& f)
    {
        f("id", id);
        f("tribe_id", tribeId);
        f("player_id", playerId);
        f("inviter_id", inviterId);
        f("created_at", createdAt);
        f("message_ids", messageIds);
    }
};

// The direction has to be given, because a player may have asked a tribe and been invited by it at
// the same time.
std::optional<TribeRequest> findRequest(const Call& call, int tribeId, int playerId, bool isInvitation)
{
    for (const TribeRequest& request : call.database.where<TribeRequest>("player_id", playerId))
        if (request.tribeId == tribeId && request.isInvitation() == isInvitation)
            return request;
    return {};
}

void close(Call& call, const TribeRequest& request)
{
    // The message is named by its id alone; nothing else of it is needed to remove it.
    for (const int id : request.messageIds)
        call.database.remove(InboxMessage{.id = id});
    call.database.remove(request);
}

// One that nobody has answered for a day may be repeated: it goes to those who are elders by then.
Answer file(Call& call, TribeRequest request, const std::vector<int>& readers, const InboxMessage& message)
{
    if (const auto earlier = findRequest(call, request.tribeId, request.playerId, request.isInvitation())) {
        // Sent at second 0, it blocks a repeat up to second 86,399; at 86,400 it gives way.
        if (call.now < earlier->createdAt + day)
            return Refusal{ErrorCode::RequestAlreadySent};
        // Takes the old messages out of the inboxes, so that no reader finds the same request
        // twice.
        close(call, *earlier);
    }
    request.createdAt = call.now;
    for (const int reader : readers)
        request.messageIds.push_back(leaveMessage(call, reader, message));
    // Saved after the messages, because their ids belong to the row. Without them close couldn't
    // clear the inboxes.
    call.database.save(request);
    return {};
}

// Nothing if it is neither.
std::optional<bool> isApproved(const Call& call)
{
    // Three outcomes: yes, no, or nothing for any other text. Callers must test for nothing before
    // they look at the value, or a misspelt decision would be read as one.
    const std::string decision = call.body["decision"].text();
    if (decision != "approve" && decision != "reject")
        return {};
    return decision == "approve";
}

// ---- In and out.

void freeWorkers(const Call& call, Account& player)
{
    // Cards in buildings that don't belong to the tribe go on working.
    for (auto& [id, card] : player.cards) {
        if (card.workplace && Buildings::belongsToTribe(*card.workplace)) {
            card.workplace.reset();
            // Leaving the building counts as a use, so the card has to rest first.
            // Account::freeStrandedWorkers, in contrast, starts no rest.
            card.lastUsedAt = call.now;
        }
    }
}

// Whoever brings the player in or throws him out. Nothing if he does it himself.
std::optional<Account> decider(const Call& call, const Account& player)
{
    // Tells the two cases apart by who sent the request, so leaveTribe and enterTribe need no
    // extra parameter for it.
    return call.playerId == player.id ? std::nullopt : call.database.find<Account>(call.playerId);
}

void tellOfKick(Call& call, const Account& player, const Account& elder, int tribeId)
{
    leaveMessage(call, player.id, {.kind = InboxKind::Kick, .name = elder.name, .first = tribeId});
    // The player has already been saved without a tribe, so this goes to those who remain.
    tellMembers(call, tribeId,
                {.kind = InboxKind::KickReport, .text = player.name, .name = elder.name, .first = tribeId}, elder.id);
    call.publish(channelOf(player.id), {{"push_message_type", "tribe_kick"}, {"coach_test", seesSchool(player)}});
}

void tellOfAdmission(Call& call, const Account& player, const TribeRecord& tribe)
{
    // Needs the player's new position and tribe in place, for both go into the pushed message. The
    // inbox message stays for later, while the push tells a client at once.
    leaveMessage(call, player.id, {.kind = InboxKind::Admission, .name = tribe.name, .first = tribe.id});
    call.publish(channelOf(player.id), {{"push_message_type", "tribe_join"},
                                        {"tribe", tribe.describe(call.database)},
                                        {"tribe_permission", Json::from(player.position)},
                                        {"coach_test", seesSchool(player)},
                                        {"defense_building_assigned_cards", Json::array()},
                                        {"offense_building_assigned_cards", Json::array()}});
}

void passOnLead(Call& call, std::vector<Account>& members)
{
    // Position comes first and experience decides between equals: an elder with 100 xp goes before
    // a plain member with 9000. The list must not be empty, which leaveTribe makes sure of by
    // ending such a tribe earlier.
    Account& heir = *std::ranges::max_element(
        members, {}, [](const Account& member) { return std::pair(member.position, member.xp); });
    givePosition(call, heir, TribePosition::Chief);
    leaveMessage(call, heir.id,
                 {.kind = InboxKind::Note,
                  .text = "The chief has left, and now the tribe is yours. Long live the chief!",
                  .textFa = "رئیس از قبیله رفت و حالا نوبت توئه. مبارکه، رئیس!"});
}

// Those that nobody has in his inbox any more, so that the players may ask again.
void dropUnheardRequests(Call& call, const TribeRecord& tribe)
{
    for (const TribeRequest& request : call.database.where<TribeRequest>("tribe_id", tribe.id)) {
        // A request without any messages counts as unheard too, as none_of holds for an empty
        // list. Invitations are spared, since they wait in the invited player's inbox and not in
        // an elder's.
        const auto isThere = [&call](int id) { return call.database.find<InboxMessage>(id).has_value(); };
        if (!request.isInvitation() && std::ranges::none_of(request.messageIds, isThere))
            close(call, request);
    }
}

void end(Call& call, const TribeRecord& tribe)
{
    // Before the tribe goes, since otherwise requests and invitations would stay behind for a
    // tribe that can't be found.
    for (const TribeRequest& request : call.database.where<TribeRequest>("tribe_id", tribe.id))
        close(call, request);
    call.database.remove(tribe);
}

// Doesn't look at the tribe's status, which is up to the caller, and lets members of other tribes
// pass, as enterTribe takes them out of theirs.
std::optional<Refusal> checkCanEnter(const Call& call, const Account& player, const TribeRecord& tribe)
{
    if (player.level < call.tuning.Player_TribeJoinLevelLimit)
        return Refusal{ErrorCode::LevelTooLow, {call.tuning.Player_TribeJoinLevelLimit}};
    if (player.tribeId == tribe.id)
        return Refusal{ErrorCode::AlreadyMember};
    if (!tribe.hasRoom(call.database, call.tuning))
        return Refusal{ErrorCode::TribeFull};
    return {};
}

Answer admit(Call& call, Account& player, const TribeRecord& tribe)
{
    // The tribe is described after the entry, so the reply already shows it with the new member.
    // When the player acts for himself, this reply takes the place of tellOfAdmission.
    enterTribe(call, player, tribe, TribePosition::Member);
    return {{"tribe", tribe.describe(call.database)}, {"coach_test", seesSchool(player)}};
}

// ---- Finding a tribe.

Answer listTribes(const Call& call, const std::vector<TribeRecord>& tribes)
{
    Json rows = Json::array();
    for (const TribeRecord& tribe : tribes) {
        const Json record = tribe.describe(call.database);
        // The score goes out twice, as "xp" and as "score". The rest of the record stays here,
        // except for the keys listed below.
        Json row{{"xp", tribe.score}};
        for (const char* key : {"id", "name", "description", "status", "member_count", "rank", "score"})
            row.set(key, record[key]);
        rows.push(row);
    }
    return {{"tribes", rows}};
}

// Who is about as far as he is.
std::vector<Account> peersOf(const Call& call, const Account& player)
{
    constexpr int reach = 80;
    // Up to 80 with as much experience or more, and up to 80 with less. The two conditions don't
    // overlap, so nobody comes twice, but the player himself may be among the first.
    auto peers = call.database.select<Account>("WHERE xp >= ? ORDER BY xp LIMIT ?", player.xp, reach);
    // Descending, or the limit would pick the weakest players of all instead of the nearest.
    std::ranges::move(call.database.select<Account>("WHERE xp < ? ORDER BY xp DESC LIMIT ?", player.xp, reach),
                      std::back_inserter(peers));
    return peers;
}

// Those that take members, and where his peers have gone.
std::vector<TribeRecord> tribesFor(const Call& call, const Account& player)
{
    // A set, so that a tribe with several of the peers is listed once. The 0 of those without a
    // tribe gets in too and is dropped when no tribe is found for it.
    std::set<int> ids;
    for (const Account& peer : peersOf(call, player))
        ids.insert(peer.tribeId);
    std::vector<TribeRecord> tribes;
    for (const int id : ids)
        if (const auto tribe = call.database.find<TribeRecord>(id);
            tribe && tribe->status != Tribe_Status_Closed && tribe->hasRoom(call.database, call.tuning))
            tribes.push_back(*tribe);
    return tribes;
}

Answer recommend(Call& call, Account& account)
{
    return listTribes(call, tribesFor(call, account));
}

// By a part of the name. A half-space counts as a space, for few keyboards have one.
Answer findTribe(Call& call)
{
    // Name and query go through the same replacements, so either may have the half-space. SQLite's
    // lower folds ASCII letters. The handler needs no account, so it is bound without withAccount.
    return listTribes(call, call.database.select<TribeRecord>(
                                "WHERE instr(replace(lower(name), char(0x200C), ' '), "
                                "replace(lower(?), char(0x200C), ' ')) > 0 ORDER BY score DESC, id LIMIT ?",
                                trimmed(call.body["query"].text()), longestList));
}

// ---- Asking and inviting.

Answer askToJoin(Call& call, Account& account)
{
    const auto tribe = call.database.find<TribeRecord>(call.body["tribe_id"].integer());
    if (!tribe)
        return Refusal{ErrorCode::TribeNotFound};
    // Whoever asks has to leave his tribe first. Accepting an invitation, in contrast, moves him
    // straight over.
    if (account.tribeId != 0)
        return Refusal{ErrorCode::AlreadyInTribe};
    // Comes before the look for an invitation, so a closed tribe refuses here even those it has
    // invited. They get in through decideInvitation.
    if (tribe->status == Tribe_Status_Closed)
        return Refusal{ErrorCode::TribeClosed};
    // Checked now and once more in decideJoin, because the tribe may fill up while the request
    // waits.
    if (const auto refusal = checkCanEnter(call, account, *tribe))
        return *refusal;
    // An elder who has invited him needn't be asked.
    if (tribe->status == Tribe_Status_Open || findRequest(call, tribe->id, account.id, true))
        return admit(call, account, *tribe);
    return askForAdmission(call, account, *tribe);
}

Answer decideJoin(Call& call, Account&, TribeRecord& tribe)
{
    const auto approved = isApproved(call);
    const auto request = findRequest(call, tribe.id, call.body["new_member_id"].integer(), false);
    if (!approved)
        return Refusal{ErrorCode::Inconsistency};
    // Gives nothing both for a missing request and for a player who no longer exists, so one test
    // below covers the two.
    auto player = request ? call.database.find<Account>(request->playerId) : std::nullopt;
    if (!player)
        return Refusal{ErrorCode::RequestClosed};
    if (!*approved) {
        // The player isn't told of it. With the row gone he may ask again at once, without waiting
        // out the day.
        close(call, *request);
        return {};
    }
    // A refusal leaves the request open, so an elder can approve it later, say when a full tribe
    // has room again.
    if (const auto refusal = checkCanEnter(call, *player, tribe))
        return *refusal;
    // Also closes the request, and tells the player, since it is an elder who acts here.
    enterTribe(call, *player, tribe, TribePosition::Member);
    return {};
}

// Also somebody who is in another tribe, or too young yet: that is for him to settle before he accepts.
Answer invite(Call& call, Account& elder, TribeRecord& tribe)
{
    auto player = call.database.findBy<Account>("name", trimmed(call.body["invitee_name"].text()));
    if (!player)
        return Refusal{ErrorCode::PlayerNotFound};
    if (player->tribeId == tribe.id)
        return Refusal{ErrorCode::AlreadyMember};
    if (!tribe.hasRoom(call.database, call.tuning))
        return Refusal{ErrorCode::TribeFull};
    // He has asked for it himself.
    if (findRequest(call, tribe.id, player->id, false) && !checkCanEnter(call, *player, tribe)) {
        // Both sides have agreed, so no invitation is needed. If something still keeps him out,
        // such as his level, he gets an ordinary invitation instead.
        enterTribe(call, *player, tribe, TribePosition::Member);
        return {};
    }
    return inviteInto(call, tribe, elder, *player);
}

Answer decideInvitation(Call& call, Account& account)
{
    const auto approved = isApproved(call);
    const auto tribe = call.database.find<TribeRecord>(call.body["tribe_id"].integer());
    // Without a tribe there is no invitation either, so the test for the invitation covers both,
    // and the tribe may be used after it.
    const auto invitation = tribe ? findRequest(call, tribe->id, account.id, true) : std::nullopt;
    if (!approved)
        return Refusal{ErrorCode::Inconsistency};
    if (!invitation)
        return Refusal{ErrorCode::RequestClosed};
    if (!*approved) {
        close(call, *invitation);
        return {};
    }
    // The invitation survives a refusal: a player whose level is too low can accept it once he has
    // risen. The tribe's status isn't asked, so an invitation opens even a closed one.
    if (const auto refusal = checkCanEnter(call, account, *tribe))
        return *refusal;
    // After the last refusal, so the inviter hears of it when the entry is certain.
    leaveMessage(call, invitation->inviterId, {.kind = InboxKind::InvitationTaken, .name = account.name});
    return admit(call, account, *tribe);
}

// ---- Leaving.

Answer leave(Call& call, Account& account, TribeRecord&)
{
    // May remove the tribe itself, if he was its last member.
    leaveTribe(call, account);
    return {{"coach_test", seesSchool(account)}};
}

Answer kick(Call& call, Account& account, Account& mate)
{
    // Equals can't throw each other out, and nobody can throw out himself, as his position equals
    // his own.
    if (mate.position >= account.position)
        return Refusal{ErrorCode::PositionTooLow};
    // Finds by itself that somebody else is acting, and then tells both the player and the mates
    // who remain.
    leaveTribe(call, mate);
    return {};
}

// ---- Computer players.

// They answer after so long.
constexpr Seconds thinkingTime = 20;

// Nothing if it is for a person to decide.
std::optional<Account> computerDeciding(const Call& call, const TribeRequest& request)
{
    // An invitation is decided by the invited player, a request by the tribe's chief. Nothing
    // comes back if that one is a person or can't be found.
    const auto tribe = call.database.find<TribeRecord>(request.tribeId);
    const auto player = request.isInvitation() ? call.database.find<Account>(request.playerId)
                        : tribe                ? chiefOf(call, *tribe)
                                               : std::nullopt;
    return player && player->isComputer ? player : std::nullopt;
}

void answerRequests(Call& call, Seconds since)
{
    // The window is open at its start and closed at its end: from 1000 to 1001 it takes what was
    // created after 980 and up to 981. Windows that follow on each other thus neither skip a
    // request nor take it twice.
    for (const TribeRequest& request : call.database.select<TribeRequest>(
             "WHERE created_at > ? AND created_at <= ? ORDER BY id", since - thinkingTime, call.now - thinkingTime)) {
        const auto player = computerDeciding(call, request);
        if (!player)
            continue;
        // The body serves both handlers: decideInvitation reads the tribe, decideJoin the new
        // member.
        const auto decide = [&](const char* decision) {
            return actAs(call, player->id,
                         request.isInvitation() ? withAccount(decideInvitation) : forElders(decideJoin),
                         {{"tribe_id", request.tribeId}, {"new_member_id", request.playerId}, {"decision", decision}});
        };
        // Whoever has a say in his tribe goes to no other.
        const bool isWilling = !request.isInvitation() || player->position < TribePosition::Elder;
        // If the approval is refused, for a full tribe perhaps, the request is rejected. Left
        // open, it would fall outside the next windows and get no answer.
        if (!isWilling || decide("approve").refusal)
            decide("reject");
    }
}

// Once in his life, as soon as he may have a tribe.
void inviteNewcomers(Call& call, Seconds)
{
    for (Account& person : peopleOnline(call)) {
        // The claim stands last, so it isn't tried on somebody who is in a tribe or too young.
        if (person.tribeId != 0 || person.level < call.tuning.Player_TribeJoinLevelLimit ||
            !person.claimOnce("invitation into a tribe"))
            continue;
        std::vector<Account> chiefs;
        for (const TribeRecord& tribe : tribesFor(call, person))
            if (const auto chief = chiefOf(call, tribe); chief && chief->isComputer)
                chiefs.push_back(*chief);
        // Leaves without saving, so the claim above is forgotten and the player gets another
        // chance in a later round.
        if (chiefs.empty())
            continue;
        // Has to come before actAs. The invitation may admit him at once, if he has asked that
        // tribe himself, and saving this older copy afterwards would undo his entry.
        call.database.save(person);
        actAs(call, call.random.pick(chiefs).id, forElders(invite), {{"invitee_name", person.name}});
    }
}

// Of people who could take them in, and have no crowd at the door yet.
void sendApplicants(Call& call, Seconds)
{
    constexpr int crowd = 3;
    for (const Account& person : peopleOnline(call)) {
        // Somebody without a tribe has the position None and drops out here as well. The crowd
        // counts all open rows of the tribe, invitations included.
        if (person.position < TribePosition::Elder ||
            call.database.where<TribeRequest>("tribe_id", person.tribeId).size() >= crowd)
            continue;
        std::vector<Account> peers = peersOf(call, person);
        // Leaves computer players who have no tribe and are old enough for one.
        std::erase_if(peers, [&call](const Account& peer) {
            return !peer.isComputer || peer.tribeId != 0 || peer.level < call.tuning.Player_TribeJoinLevelLimit;
        });
        if (!peers.empty())
            actAs(call, call.random.pick(peers).id, withAccount(askToJoin), {{"tribe_id", person.tribeId}});
    }
}

} // namespace

void takeRequestsFrom(const Call& call, const Account& player)
{
    // Removes the messages but not the requests behind them: other elders may still have theirs,
    // and dropUnheardRequests looks after those that nobody has.
    for (const InboxMessage& message : call.database.where<InboxMessage>("player_id", player.id))
        if (message.kind == InboxKind::JoinRequest)
            call.database.remove(message);
}

void leaveTribe(Call& call, Account& player)
{
    // Works for a player without a tribe too, as enterTribe needs: he is reset and saved, and
    // nobody is told.
    freeWorkers(call, player);
    // Has to be fetched before tribeId becomes 0, for everything after the save depends on it.
    const auto tribe = player.tribe(call);
    // Reads the old position and clears it in one step.
    const bool wasChief = std::exchange(player.position, TribePosition::None) == TribePosition::Chief;
    player.tribeId = 0;
    player.tribeGifts = 0;
    // Saved before the members are listed, or he would be among them: the tribe would not end with
    // its last member, and a chief might become his own heir.
    call.database.save(player);
    if (!tribe)
        return;
    takeRequestsFrom(call, player);

    auto members = membersOf(call, tribe->id);
    if (members.empty())
        return end(call, *tribe);
    if (wasChief) {
        // First the heir, so that the tribe has a chief again before the requests are sorted out.
        passOnLead(call, members);
        dropUnheardRequests(call, *tribe);
    }
    tellMates(call, player, tribe->id, Player_Status_Offline);
    if (const auto elder = decider(call, player))
        tellOfKick(call, player, *elder, tribe->id);
}

void enterTribe(Call& call, Account& player, const TribeRecord& tribe, TribePosition position)
{
    // Also clears position and gifts for someone without a tribe. The caller must have run
    // checkCanEnter, as nothing is checked here.
    leaveTribe(call, player);
    player.tribeId = tribe.id;
    player.position = position;
    // Saved before the news goes out, so that whatever reads the members from the database finds
    // him there.
    call.database.save(player);
    // Invitations from other tribes stay open.
    for (const TribeRequest& request : call.database.where<TribeRequest>("player_id", player.id))
        if (!request.isInvitation() || request.tribeId == tribe.id)
            close(call, request);

    tellMembers(call, tribe.id, {.kind = InboxKind::NewMember, .text = tribe.name, .name = player.name}, player.id);
    tellMates(call, player);
    // Skipped when he has come by his own request, for then the handler's reply tells him.
    if (decider(call, player))
        tellOfAdmission(call, player, tribe);
}

Answer askForAdmission(Call& call, const Account& player, const TribeRecord& tribe)
{
    // Everybody from elder upwards is asked, the chief included. Any one of them can decide, and
    // the others' messages go with the request.
    std::vector<int> elders;
    for (const Account& member : membersOf(call, tribe.id))
        if (member.position >= TribePosition::Elder)
            elders.push_back(member.id);
    // No inviter is given, and that 0 marks the row as the player's own request. The two text
    // fields carry his rank and level here, not one sentence in two languages.
    return file(call, {.tribeId = tribe.id, .playerId = player.id}, elders,
                {.kind = InboxKind::JoinRequest,
                 .text = toText(player.rank(call)),
                 .textFa = toText(player.level),
                 .name = player.name,
                 .first = tribe.id,
                 .second = player.id});
}

Answer inviteInto(Call& call, const TribeRecord& tribe, const Account& elder, const Account& player)
{
    // The elder's id makes this an invitation and tells decideInvitation whom to inform. The one
    // reader is the invited player.
    return file(call, {.tribeId = tribe.id, .playerId = player.id, .inviterId = elder.id}, {player.id},
                {.kind = InboxKind::Invitation,
                 .text = toText(elder.rank(call)),
                 .name = elder.name,
                 .first = tribe.id,
                 .second = elder.id});
}

void addAdmissions(Routes& routes)
{
    // The wrapper decides what a handler is given: withAccount the caller, forElders and
    // forMembers his tribe as well, and onMate the mate in question.
    routes.post(API_RecommendedTribes, withAccount(recommend));
    routes.post(API_FindTribe, findTribe);
    routes.post(API_JoinRequest, withAccount(askToJoin));
    routes.post(API_AcceptJoinRequest, forElders(decideJoin));
    routes.post(API_SendInviteRequest, forElders(invite));
    routes.post(API_AcceptInviteRequest, withAccount(decideInvitation));
    routes.post(API_LeaveTribe, forMembers(leave));
    routes.post(API_KickUser, forElders(onMate(kick)));
    routes.habit("answer tribe requests", 1, answerRequests);
    routes.habit("invite newcomers", 10, inviteNewcomers);
    routes.habit("ask to join", 300, sendApplicants);
}

} // namespace standin
