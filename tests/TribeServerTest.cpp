#include "base/Strings.h"
#include "core/Constants.h"
#include "features/chat/ChatEndpoints.h"
#include "features/tribe/TribeCalls.h"
#include "features/tribe/TribeEndpoints.h"
#include "model/CardUtils.h"
#include "model/Player.h"
#include "server/Admissions.h"
#include "server/ComputerPlayers.h"
#include "server/Inbox.h"
#include "server/Presence.h"
#include "server/Tribes.h"
#include "tests/Launch.h"
#include "tests/ScriptedPlayer.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// What the stand-in server lets players do with tribes.

using namespace standin;
using enum TribePosition;

namespace {

// Somebody online, at the level of the tribes, with gold for one of his own.
struct Person : ScriptedPlayer {
    explicit Person(TestWorld& world) : ScriptedPlayer(world.server)
    {
        id = load()["id"].integer();
        // Takes the level from the tuning, so that these people may join and found tribes whatever
        // level that requires.
        changeAccount([](Call& call, Account& account) { account.level = call.tuning.UnlockLevel_Tribe; });
    }

    int id = 0;
};

// The refusal's code, or 0.
int codeOf(const Json& reply)
{
    return reply["status"].boolean() ? 0 : reply["data"]["code"].integer();
}

// The order of the fields matters: the world comes first, then the people who live in it, then the
// tribes that two of them found by request. Founding makes the chief and the stranger chiefs of
// their tribes, while the loner belongs to none.
struct TribeServer : testing::Test {
    TestWorld world;
    Person chief{world}, elder{world}, member{world}, loner{world}, stranger{world};
    const int tribeId = found(chief, "Pip Squad", Tribe_Status_Invite_Only);
    const int otherId = found(stranger, "Rivals", Tribe_Status_Open);

    TribeServer()
    {
        put(elder, Elder);
        put(member, Member);
        // Drops what was pushed during the setup, so that a test finds only the records it has
        // caused itself.
        for (Person* person : {&chief, &elder, &member, &loner, &stranger})
            person->takeRecords();
    }

    // Static, because the tests with computer players borrow it for a person of their own.
    static int found(Person& person, const char* name, TribeStatus status)
    {
        const Json body{{"name", name}, {"description", "We never give up."}, {"status", int(status)}};
        return person.post(API_CreateTribe, body)["data"]["tribe"]["id"].integer();
    }

    // Uses the server's own function instead of a request, which gives any position in one step.
    void put(Person& person, TribePosition position)
    {
        person.changeAccount([&](Call& call, Account& account) { enterTribe(call, account, tribe(), position); });
    }

    // Read afresh on each call, so it shows what the last request has done. It throws once the
    // tribe is dissolved.
    TribeRecord tribe() { return world.server.database().find<TribeRecord>(tribeId).value(); }
    void changeTribe(const std::function<void(TribeRecord&)>& change)
    {
        world.server.perform([&](Call& call) {
            // This is a copy, so the change takes effect only through the save below.
            TribeRecord changed = tribe();
            change(changed);
            call.database.save(changed);
        });
    }

    // The newest first.
    static std::vector<InboxKind> inboxOf(Person& person)
    {
        std::vector<InboxKind> kinds;
        // Asks the way a client does, so requests that are already decided do not turn up here.
        const Json reply = person.post(API_FetchSystemMessages);
        for (const Json& message : reply["data"]["messages"].items())
            kinds.push_back(InboxKind(message["message_type"].integer()));
        return kinds;
    }

    // Of an elder about somebody who has asked, or of somebody who has been invited.
    Json decision(const char* decision, int newMemberId = 0) const
    {
        // The same body serves both cases: an invited player answers for himself and leaves the
        // member at 0. The req_id is 1 whichever request is meant; tribe and person tell them
        // apart.
        return {{"req_id", 1}, {"tribe_id", tribeId}, {"new_member_id", newMemberId}, {"decision", decision}};
    }

    // All that anybody could have changed.
    Json state()
    {
        Json all = Json::array({Json::from(tribe())});
        for (const Person* person : {&chief, &elder, &member, &loner, &stranger}) {
            Account account = person->account();
            // Left out of the comparison, so that a mere difference in this time does not count as
            // a change.
            account.updatedAt = 0;
            all.push(Json::from(account));
        }
        return all;
    }
};

} // namespace

TEST_F(TribeServer, RefusesWhateverAPositionDoesNotAllow)
{
    loner.post(API_JoinRequest, {{"tribe_id", tribeId}});
    // The body for a deed of one mate to another in the first tribe.
    const auto on = [this](const Person& mate) { return Json{{"tribe_id", tribeId}, {"member_id", mate.id}}; };
    // Each row makes the next one possible.
    const struct {
        const char* path;
        TribePosition lowest;
        Json body;
    } rights[] = {
        {API_PokeUser, Member, on(chief)},
        {API_Donate, Member, {{"tribe_id", tribeId}, {"gold", "100"}}},
        {API_SendInviteRequest, Elder, {{"tribe_id", tribeId}, {"invitee_name", stranger.account().name}}},
        {API_AcceptJoinRequest, Elder, decision("approve", loner.id)},
        {API_KickUser, Elder, on(loner)},
        {API_PromoteUser, Elder, on(member)},
        {API_DemoteUser, Chief, on(member)},
        {API_BroadcastChiefMassage, Chief, {{"title", "Hear!"}, {"message", "I rule."}}},
        {API_EditTribe, Chief, {{"tribe_id", tribeId}, {"name", "Mine"}, {"description", "!"}, {"status", 1}}},
    };
    // Taken after the loner has asked to join, as that request is part of the starting point.
    const Json before = state();
    for (const auto& [path, lowest, body] : rights) {
        EXPECT_EQ(codeOf(loner.post(path, body)), ErrorCode::NotInTribe) << path;
        // The chief's message names no tribe. The stranger is a chief himself and could rightly
        // send one to his own people, so he is tried only where the body points to the other
        // tribe.
        if (body.has("tribe_id")) {
            EXPECT_EQ(codeOf(stranger.post(path, body)), ErrorCode::NotInTribe) << path;
        }
        // Relies on the positions being ordered Member < Elder < Chief.
        if (lowest > Member) {
            EXPECT_EQ(codeOf(member.post(path, body)), ErrorCode::PositionTooLow) << path;
        }
        if (lowest > Elder) {
            EXPECT_EQ(codeOf(elder.post(path, body)), ErrorCode::PositionTooLow) << path;
        }
    }
    // All refusals come before the first success, so one comparison covers the whole table.
    EXPECT_EQ(state(), before);
    // Now the lowest position that may do each deed does it, in the order of the table. The loner
    // has to be admitted before he can be removed, and the member has to be promoted before he can
    // be demoted.
    for (const auto& [path, lowest, body] : rights) {
        Person& actor = lowest == Chief ? chief : lowest == Elder ? elder : member;
        EXPECT_EQ(codeOf(actor.post(path, body)), 0) << path;
    }

    // An elder rules over members only, nobody over himself, and a chief over his own tribe.
    chief.post(API_PromoteUser, on(member));
    // The member has just become an elder again, so the two are equals.
    EXPECT_EQ(codeOf(elder.post(API_KickUser, on(member))), ErrorCode::PositionTooLow);
    EXPECT_EQ(codeOf(chief.post(API_KickUser, on(chief))), ErrorCode::Inconsistency);
    EXPECT_EQ(codeOf(chief.post(API_KickUser, on(stranger))), ErrorCode::NotTribeMate);
}

TEST_F(TribeServer, OneElderDecidesARequestForAll)
{
    // Empty data means that he is not in yet. Had he been admitted at once, the reply would hold
    // the tribe.
    EXPECT_TRUE(loner.post(API_JoinRequest, {{"tribe_id", tribeId}})["data"].members().empty());
    EXPECT_EQ(codeOf(loner.post(API_JoinRequest, {{"tribe_id", tribeId}})), ErrorCode::RequestAlreadySent);
    const auto askedOf = [](Person& person) { return std::ranges::count(inboxOf(person), InboxKind::JoinRequest); };
    // The chief and the elder are both asked, but not the plain member, who could not decide.
    EXPECT_EQ(std::tuple(askedOf(chief), askedOf(elder), askedOf(member)), std::tuple(1, 1, 0));

    EXPECT_EQ(codeOf(elder.post(API_AcceptJoinRequest, decision("approve", loner.id))), 0);
    // Once one of them has decided, the other is too late, whether he would have agreed or not.
    for (const char* late : {"approve", "reject"})
        EXPECT_EQ(codeOf(chief.post(API_AcceptJoinRequest, decision(late, loner.id))), ErrorCode::RequestClosed);
    EXPECT_EQ(std::pair(loner.account().tribeId, loner.account().position), std::pair(tribeId, Member));
    EXPECT_EQ(inboxOf(chief).front(), InboxKind::NewMember);
    // The question also disappears from the inbox of the one who did not answer it.
    EXPECT_EQ(askedOf(chief), 0);

    const auto pushed = loner.takeRecords();
    ASSERT_EQ(pushed.size(), 1U);
    EXPECT_EQ(pushed[0]["push_message_type"].text(), "tribe_join");
    // The chief, the elder, the member and now the loner.
    EXPECT_EQ(pushed[0]["tribe"]["member_count"].integer(), 4);
    EXPECT_EQ(inboxOf(loner), std::vector{InboxKind::Admission});
}

TEST_F(TribeServer, ARequestIsRefusedOrEndsWhenThePlayerGoesElsewhere)
{
    const auto ask = [this](int id) { return codeOf(loner.post(API_JoinRequest, {{"tribe_id", id}})); };
    EXPECT_EQ(ask(999), ErrorCode::TribeNotFound);
    changeTribe([](TribeRecord& tribe) { tribe.status = Tribe_Status_Closed; });
    EXPECT_EQ(ask(tribeId), ErrorCode::TribeClosed);
    changeTribe([](TribeRecord& tribe) { tribe.status = Tribe_Status_Invite_Only; });
    // Level 5 is one too low; with 6, below, the same request goes through.
    loner.changeAccount([](Call&, Account& account) { account.level = 5; });
    EXPECT_EQ(ask(tribeId), ErrorCode::LevelTooLow);
    loner.changeAccount([](Call&, Account& account) { account.level = 6; });

    EXPECT_EQ(ask(tribeId), 0);
    // Both requests return 0, but with different results: the first waits for a decision, while
    // the open tribe takes him at once.
    EXPECT_EQ(ask(otherId), 0) << "that one takes anybody";
    EXPECT_EQ(loner.account().tribeId, otherId);
    EXPECT_EQ(ask(tribeId), ErrorCode::AlreadyInTribe);
    // By joining elsewhere he has ended his first request, so the elder can no longer fetch him
    // over.
    EXPECT_EQ(codeOf(elder.post(API_AcceptJoinRequest, decision("approve", loner.id))), ErrorCode::RequestClosed);
}

TEST_F(TribeServer, WhoAsksAndIsInvitedIsInWhicheverCameFirst)
{
    const auto ask = [this](Person& person) { return person.post(API_JoinRequest, {{"tribe_id", tribeId}}); };
    const auto invite = [this](Person& person) {
        return codeOf(elder.post(API_SendInviteRequest, {{"invitee_name", person.account().name}}));
    };
    // He asks first and is invited second. The two wishes meet, so nobody has to approve anything.
    ask(loner);
    EXPECT_EQ(invite(loner), 0);
    EXPECT_EQ(loner.account().tribeId, tribeId);
    // He is told by a push, as it was the elder's request that brought him in.
    EXPECT_EQ(loner.takeRecords().back()["tribe"]["id"].integer(), tribeId);
    EXPECT_EQ(inboxOf(loner), std::vector{InboxKind::Admission});
    EXPECT_EQ(inboxOf(elder).front(), InboxKind::NewMember);
    EXPECT_EQ(std::ranges::count(inboxOf(elder), InboxKind::JoinRequest), 0) << "nothing is left to decide";

    Person other(world);
    EXPECT_EQ(invite(other), 0);
    // The other way round: the invitation came first, so his own request admits him and its reply
    // already holds the tribe. The invitation is gone from his inbox.
    EXPECT_EQ(ask(other)["data"]["tribe"]["id"].integer(), tribeId);
    EXPECT_TRUE(inboxOf(other).empty());

    // He has gone elsewhere since he asked.
    Person third(world);
    ask(third);
    third.post(API_JoinRequest, {{"tribe_id", otherId}});
    // His old request ended when he joined the other tribe. The invitation is sent like any other,
    // and he stays where he is until he accepts it.
    EXPECT_EQ(invite(third), 0);
    EXPECT_EQ(third.account().tribeId, otherId);
}

TEST_F(TribeServer, TheMainHallLimitsTheSizeOnEveryWayIn)
{
    // This request and the invitation below are made while there is still room, so that both can
    // be decided once the tribe is full.
    loner.post(API_JoinRequest, {{"tribe_id", tribeId}});
    chief.post(API_SendInviteRequest, {{"invitee_name", stranger.account().name}});
    // Open, so that the latecomer's request would admit him at once and thus meets the limit
    // itself.
    changeTribe([](TribeRecord& tribe) { tribe.status = Tribe_Status_Open; });
    world.server.perform([this](Call& call) {
        // The tribe is read again before each newcomer, and the loop ends when the server's own
        // rule finds it full.
        while (tribe().hasRoom(call.database, call.tuning)) {
            Account mate = makeComputerPlayer(call, call.random, inventName(call, call.random, false), 100);
            enterTribe(call, mate, tribe(), Member);
        }
    });
    Person late(world);
    // The four ways in, one after the other: joining, approving a request, accepting an invitation
    // and sending one.
    EXPECT_EQ(codeOf(late.post(API_JoinRequest, {{"tribe_id", tribeId}})), ErrorCode::TribeFull);
    EXPECT_EQ(codeOf(chief.post(API_AcceptJoinRequest, decision("approve", loner.id))), ErrorCode::TribeFull);
    EXPECT_EQ(codeOf(stranger.post(API_AcceptInviteRequest, decision("approve"))), ErrorCode::TribeFull);
    EXPECT_EQ(codeOf(elder.post(API_SendInviteRequest, {{"invitee_name", late.account().name}})), ErrorCode::TribeFull);

    // They stay open until there is room.
    changeTribe([](TribeRecord& tribe) { ++tribe.mainhallLevel; });
    // The same decision was refused above. That it now succeeds shows that the refusal did not use
    // up the request.
    EXPECT_EQ(codeOf(chief.post(API_AcceptJoinRequest, decision("approve", loner.id))), 0);
}

TEST_F(TribeServer, WhoeverAcceptsAnInvitationLeavesHisFormerTribe)
{
    // The spaces around the name must not keep the player from being found.
    const Json invitation{{"tribe_id", tribeId}, {"invitee_name", " " + stranger.account().name + " "}};
    EXPECT_EQ(codeOf(elder.post(API_SendInviteRequest, invitation)), 0);
    // One invitation per player and tribe, even if it is another mate who sends the second.
    EXPECT_EQ(codeOf(chief.post(API_SendInviteRequest, invitation)), ErrorCode::RequestAlreadySent);
    EXPECT_EQ(codeOf(chief.post(API_SendInviteRequest, {{"invitee_name", "Nobody"}})), ErrorCode::PlayerNotFound);
    // The loner was not invited, so there is nothing for him to accept.
    EXPECT_EQ(codeOf(loner.post(API_AcceptInviteRequest, decision("approve"))), ErrorCode::RequestClosed);

    // Puts a second player into the open tribe, so that somebody is there to take over when its
    // founder goes.
    loner.post(API_JoinRequest, {{"tribe_id", otherId}});
    const Json reply = stranger.post(API_AcceptInviteRequest, decision("approve"));
    EXPECT_TRUE(reply["data"]["tribe"].hasAll({"id", "name", "description", "gold", "rank", "score", "donates_number",
                                               "defense_building_level", "mainhall_building_level"}));
    EXPECT_EQ(codeOf(stranger.post(API_AcceptInviteRequest, decision("approve"))), ErrorCode::RequestClosed);
    // He is no longer merely invited, and the code has to tell the difference.
    EXPECT_EQ(codeOf(chief.post(API_SendInviteRequest, invitation)), ErrorCode::AlreadyMember);
    EXPECT_EQ(std::pair(stranger.account().tribeId, stranger.account().position), std::pair(tribeId, Member));
    EXPECT_EQ(loner.account().position, Chief) << "he was the last one there";
    // The second newest: one more message has reached the elder since.
    EXPECT_EQ(inboxOf(elder)[1], InboxKind::InvitationTaken);
}

TEST_F(TribeServer, LeavingFreesTheWorkersAndPassesTheLeadOn)
{
    // Puts three cards to work in three different buildings. The experience goes up by the current
    // time, which puts the member ahead of the elder and makes the choice of the next chief a real
    // test.
    const auto work = [](Call& call, Account& account) {
        auto card = account.cards.begin();
        card->second.workplace = BuildingType::offensive;
        (++card)->second.workplace = BuildingType::defensive;
        (++card)->second.workplace = BuildingType::gold;
        account.xp += call.now;
    };
    // The cards in the offensive and the defensive building become free, with this moment as their
    // last use. The third card works for gold and has to stay there, tribe or no tribe.
    const auto expectWorkersRest = [this](const Person& person) {
        const Account account = person.account();
        EXPECT_EQ(std::pair(account.tribeId, account.position), std::pair(0, None));
        auto card = account.cards.begin();
        for (int count = 0; count < 2; ++count, ++card)
            EXPECT_TRUE(card->second.isFree() && card->second.lastUsedAt == world.now());
        EXPECT_EQ(card->second.workplace, BuildingType::gold);
    };
    // Both get working cards, since one is going to leave and the other to be removed.
    for (Person* person : {&chief, &member})
        person->changeAccount(work);
    // A request still open while the lead changes hands. It has to remain with the elder and
    // vanish from the inbox of the chief who left.
    loner.post(API_JoinRequest, {{"tribe_id", tribeId}});

    EXPECT_EQ(codeOf(chief.post(API_LeaveTribe)), 0);
    expectWorkersRest(chief);
    EXPECT_EQ(elder.account().position, Chief) << "the member has more experience, but an elder goes first";
    EXPECT_EQ(std::ranges::count(inboxOf(elder), InboxKind::Note), 1) << "he reads of it";
    EXPECT_TRUE(chief.takeRecords().empty()) << "the reply has told him";
    EXPECT_EQ(std::ranges::count(inboxOf(chief), InboxKind::JoinRequest), 0) << "that is for the others to decide";
    EXPECT_EQ(std::ranges::count(inboxOf(elder), InboxKind::JoinRequest), 1);

    // The body names no tribe, so the one of the acting player counts.
    EXPECT_EQ(codeOf(elder.post(API_KickUser, {{"member_id", member.id}})), 0);
    expectWorkersRest(member);
    EXPECT_EQ(inboxOf(member).front(), InboxKind::Kick);
    // Unlike somebody who leaves, a removed player has had no reply to tell him, so he gets a
    // push.
    EXPECT_EQ(member.takeRecords().back()["push_message_type"], "tribe_kick");

    elder.post(API_LeaveTribe);
    // Asks the database directly, since tribe() would throw here.
    EXPECT_FALSE(world.server.database().find<TribeRecord>(tribeId)) << "nobody is left";
    EXPECT_EQ(codeOf(loner.post(API_JoinRequest, {{"tribe_id", tribeId}})), ErrorCode::TribeNotFound);
}

TEST_F(TribeServer, AFounderPaysForANameThatNobodyHas)
{
    const auto found = [this](const char* name, int status = 1, const std::string& description = "!") {
        return codeOf(loner.post(API_CreateTribe, {{"name", name}, {"description", description}, {"status", status}}));
    };
    // 199 marks and one letter that takes two bytes in UTF-8 make 200 characters but 201 bytes. It
    // is accepted below, while one more mark is too much, so the limit of 200 counts characters.
    const std::string persianDescription = concat(std::string(199, '!'), "\u06CC");
    EXPECT_EQ(found("   "), ErrorCode::BadName);
    // 31 characters, spaces included.
    EXPECT_EQ(found("Thirty letters are far too many"), ErrorCode::BadName);
    // Neither the case nor the spaces around it make the name a different one from "Pip Squad".
    EXPECT_EQ(found(" pip squad "), ErrorCode::TribeNameTaken);
    // A status of 3 is accepted further down; 4 is outside the range.
    EXPECT_EQ(found("Fine", 4), ErrorCode::Inconsistency);
    EXPECT_EQ(found("Fine", 1, persianDescription + "!"), ErrorCode::DescriptionTooLong);
    const std::int64_t gold = loner.account().gold;
    // One piece short of the price of 15,000. The former amount is put back afterwards, so that
    // the payment can be checked exactly.
    loner.changeAccount([](Call&, Account& account) { account.gold = 14'999; });
    EXPECT_EQ(found("Fine"), ErrorCode::NotEnoughGold);
    loner.changeAccount([gold](Call&, Account& account) { account.gold = gold; });

    EXPECT_EQ(found(" Fine ", 3, persianDescription), 0);
    // Exactly one price is gone, so none of the refused attempts has cost him anything.
    EXPECT_EQ(loner.account().gold, gold - 15'000);
    EXPECT_EQ(loner.account().position, Chief);
    // Found without the spaces that were typed around it.
    EXPECT_TRUE(world.server.database().findBy<TribeRecord>("name", std::string("Fine")));
    EXPECT_EQ(found("Finer"), ErrorCode::AlreadyInTribe);
}

TEST_F(TribeServer, GiftsAreWholeAmountsThatTheGiverHas)
{
    // The amount travels as text, so the server has to judge its form as well as its size.
    const auto give = [this](const char* gold) {
        return member.post(API_Donate, {{"tribe_id", tribeId}, {"gold", gold}});
    };
    member.changeAccount([](Call&, Account& account) { account.gold = 500; });
    // Nothing, a debt, a fraction, a number with a letter behind it, and zero are all turned down
    // before the size of the gift matters.
    for (const char* gold : {"", "-200", "100.5", "1e2x", "0"})
        EXPECT_EQ(codeOf(give(gold)), ErrorCode::BadAmount) << gold;
    // One below the smallest gift. The reply carries that limit of 100 along with the code.
    EXPECT_EQ(give("99")["data"], (Json{{"code", ErrorCode::GiftTooSmall}, {"arguments", Json::array({100})}}));
    // One more than the 500 he owns.
    EXPECT_EQ(codeOf(give("501")), ErrorCode::NotEnoughGold);
    // 500 - 200 leaves him 300, and the chest holds exactly 200, so nothing came in from the
    // refused gifts.
    EXPECT_EQ(give("200")["data"], (Json{{"player_gold", 300}, {"tribe_gold", 200}}));
    EXPECT_EQ(inboxOf(chief).front(), InboxKind::Donation);
}

TEST_F(TribeServer, AnInvisibleMemberLooksAsIfHeWereAway)
{
    // The member's status as the given reader sees it, or -1 if he is not in the list.
    const auto look = [this](Person& reader) {
        const Json reply = reader.post(API_TribeMembers, {{"coach_tribe", false}});
        for (const Json& mate : reply["data"]["members"].items())
            if (mate["id"].integer() == member.id)
                return mate["status"].integer();
        return -1;
    };
    // Has to come before the change of status, as the push is read from this channel.
    chief.subscribe(channelOfTribe(tribeId));
    EXPECT_EQ(look(chief), Player_Status_Online);
    EXPECT_EQ(codeOf(member.post(API_TribeInvisible, {{"status", 2}})), ErrorCode::Inconsistency);
    member.post(API_TribeInvisible, {{"status", int(Player_Status_Invisible)}});
    EXPECT_EQ(look(chief), Player_Status_Offline);
    // Only the member himself learns that he is invisible. To the chief he is offline, both in the
    // list and in the pushed record, so neither gives him away.
    EXPECT_EQ(look(member), Player_Status_Invisible);
    EXPECT_EQ(chief.takeRecords().back()["status"].integer(), Player_Status_Offline);
}

TEST_F(TribeServer, TellsWhatBefellTheMembers)
{
    const Json onMember{{"member_id", member.id}};
    elder.post(API_PromoteUser, onMember);
    chief.post(API_DemoteUser, onMember);
    chief.post(API_PokeUser, onMember);
    // The second poke comes right after the first and is refused. It leaves no message either, as
    // the exact list below shows.
    EXPECT_EQ(codeOf(chief.post(API_PokeUser, onMember)), ErrorCode::TooOften);
    // The newest first, so this is the reverse of the order in which things were done.
    const std::vector told{InboxKind::Poke, InboxKind::Demotion, InboxKind::Promotion};
    EXPECT_EQ(inboxOf(member), told);
    EXPECT_EQ(inboxOf(elder).front(), InboxKind::Demotion);
    // The elder promoted, so the chief reads of that. The demotion was the chief's own deed and is
    // not reported to him, though it came later.
    EXPECT_EQ(inboxOf(chief).front(), InboxKind::Promotion) << "he knows what he has done himself";

    chief.post(API_BroadcastChiefMassage, {{"title", "Hear!"}, {"message", "Onwards."}});
    const Json news = member.post(API_FetchTribeBroadcastMessages);
    EXPECT_EQ(news["data"]["messages"][0]["text"].text(), "Onwards.");
}

// ---- Computer players.

namespace {

// A person alone among computer players, who are awake.
struct TribeLife : testing::Test {
    // The world has to be declared first, because the person and the database reference below both
    // depend on it.
    TestWorld world;
    Person person{world};
    Database& database = world.server.database();

    TribeLife() { world.server.populate(Others::Active); }

    // Ticks once for every second, so that the computer players get each turn. Where a test adds
    // to world.milliseconds directly, the clock leaps and the time between brings no ticks.
    void pass(Seconds seconds)
    {
        for (; seconds > 0; --seconds) {
            world.milliseconds += 1000;
            world.server.tick();
        }
    }

    // The first tribe of that status among those recommended to the person. If there is none, the
    // exception fails the test.
    TribeRecord tribeWith(TribeStatus status)
    {
        const Json reply = person.post(API_RecommendedTribes);
        for (const Json& row : reply["data"]["tribes"].items())
            if (row["status"].integer() == status)
                return database.find<TribeRecord>(row["id"].integer()).value();
        throw std::runtime_error("no such tribe is recommended");
    }
};

} // namespace

TEST_F(TribeLife, AChiefAdmitsWhoAsksAndPromotesWhoGives)
{
    const TribeRecord tribe = tribeWith(Tribe_Status_Invite_Only);
    EXPECT_EQ(codeOf(person.post(API_JoinRequest, {{"tribe_id", tribe.id}})), 0);
    // Not in after 19 seconds but in after 21, so the chief neither answers at once nor takes long
    // over it.
    pass(19);
    EXPECT_EQ(person.account().tribeId, 0);
    pass(2);
    EXPECT_EQ(person.account().tribeId, tribe.id);
    pass(60);
    EXPECT_EQ(person.post(API_FetchTribeBroadcastMessages)["data"]["messages"].size(), 1) << "the chief has news";

    EXPECT_EQ(person.account().position, Member);
    // The smallest gift that the server takes is enough to be promoted.
    person.post(API_Donate, {{"gold", "100"}});
    pass(20);
    EXPECT_EQ(person.account().position, Elder);
}

TEST_F(TribeLife, AChiefBuildsOutOfAFullChestWhileNobodyLooks)
{
    TribeRecord tribe = tribeWith(Tribe_Status_Open);
    // An open tribe takes him at once, so from here on a person belongs to it and may be looking.
    person.post(API_JoinRequest, {{"tribe_id", tribe.id}});
    tribe.gold = 100'000'000;
    database.save(tribe);
    // The sum of all four buildings, so it does not matter which one the chief picks.
    const auto levels = [&] {
        const TribeRecord now = database.find<TribeRecord>(tribe.id).value();
        return now.defenseLevel + now.offenseLevel + now.cooldownLevel + now.mainhallLevel;
    };
    const int before = levels();
    // Eight hours pass in one leap, but the person is still connected, so nothing may be built.
    world.milliseconds += 8 * hour * 1000.0;
    pass(2);
    EXPECT_EQ(levels(), before);
    person.hangUp();
    world.milliseconds += 8 * hour * 1000.0;
    pass(2);
    // The same wait again, now with nobody connected. However much gold is in the chest, it buys
    // just one level.
    EXPECT_EQ(levels(), before + 1);
    EXPECT_LT(database.find<TribeRecord>(tribe.id)->gold, tribe.gold);
}

TEST_F(TribeLife, ANewcomerIsInvitedOnce)
{
    const auto invitations = [this] {
        std::vector<Json> found;
        const Json reply = person.post(API_FetchSystemMessages);
        for (const Json& message : reply["data"]["messages"].items())
            if (message["message_type"].integer() == int(InboxKind::Invitation))
                found.push_back(message);
        return found;
    };
    pass(30);
    ASSERT_EQ(invitations().size(), 1U);
    const Json invitation = invitations()[0];
    // In an invitation, intmetadata1 holds the id of the tribe.
    const Json body{{"req_id", invitation["id"]}, {"tribe_id", invitation["intmetadata1"]}, {"decision", "reject"}};
    EXPECT_EQ(codeOf(person.post(API_RejectInviteRequest, body)), 0);
    // As long again as it took for the first invitation to arrive, and none follows the one he
    // rejected.
    pass(30);
    EXPECT_TRUE(invitations().empty());
}

TEST_F(TribeLife, AFounderFindsMembersWhoBringGold)
{
    const int tribeId = TribeServer::found(person, "Lonely Hearts", Tribe_Status_Invite_Only);
    // A computer player without a tribe; at(0) throws if the query finds none.
    const auto loner = database.select<Account>("WHERE tribe_id = 0 AND is_computer = 1 AND xp > 1000 LIMIT 1").at(0);
    // This one has a tribe already, so the same invitation must not lure him away.
    const auto leader = database.findBy<Account>("name", std::string("Fig Deal")).value();
    for (const Account& player : {loner, leader})
        person.post(API_SendInviteRequest, {{"invitee_name", player.name}});
    pass(21);
    EXPECT_EQ(database.find<Account>(loner.id)->tribeId, tribeId);
    EXPECT_EQ(database.find<Account>(leader.id)->tribeId, leader.tribeId);

    // A leap of 15 minutes, and a single tick afterwards has to bring both a request and a gift.
    world.milliseconds += 900'000;
    pass(1);
    const auto inbox = TribeServer::inboxOf(person);
    EXPECT_GE(std::ranges::count(inbox, InboxKind::JoinRequest), 1);
    EXPECT_GE(std::ranges::count(inbox, InboxKind::Donation), 1);
}

TEST(TribeJourney, TheSamplePlayerCanDecideOnAnApplicantAndAnInvitation)
{
    TestWorld world;
    world.server.populate(Others::Still);
    ScriptedPlayer sample(world.server);
    sample.load(world.settings.key("samplePlayer"));
    // Fetched once, before either decision, so both messages are taken from the same state of the
    // inbox.
    const Json inbox = sample.post(API_FetchSystemMessages)["data"]["messages"];
    // Answers the first message of the kind with the ids that it carries: tribe first, then
    // applicant. Without such a message the result is -1, which fails the checks for 0.
    const auto decide = [&](InboxKind kind, const char* path) {
        for (const Json& message : inbox.items())
            if (message["message_type"].integer() == int(kind))
                return codeOf(sample.post(path, {{"req_id", message["id"]},
                                                 {"tribe_id", message["intmetadata1"]},
                                                 {"new_member_id", message["intmetadata2"]},
                                                 {"decision", "approve"}}));
        return -1;
    };
    const int formerTribe = sample.account().tribeId;
    // The applicant has to come first. Accepting the invitation takes the player out of this
    // tribe, and with it goes his right to decide here.
    EXPECT_EQ(decide(InboxKind::JoinRequest, API_AcceptJoinRequest), 0);
    EXPECT_EQ(decide(InboxKind::Invitation, API_AcceptInviteRequest), 0);
    EXPECT_NE(sample.account().tribeId, formerTribe);
}

TEST(TribeJourney, AnApplicantIsAdmittedAsHePlaysAndTakesHisWorkersAlongWhenHeLeaves)
{
    TestGame game({.others = Others::Active});
    game.start();
    ASSERT_TRUE(comesHome(game));
    game.setLevel(Constants.UnlockLevel_Tribe);

    std::vector<Tribe> tribes;
    // The reply arrives only while the game advances, so the list is still empty on the next line.
    getRecommendedTribes([&](const std::vector<Tribe>& found) { tribes = found; }, {});
    game.advance(100);
    const auto tribe = std::ranges::find(tribes, Tribe_Status_Invite_Only, &Tribe::status);
    ASSERT_NE(tribe, tribes.end());
    sendJoinRequestToTribeWithId(tribe->id, {}, {});
    // The client itself has to learn of the admission; up to 30 seconds are allowed for the
    // computer chief to decide.
    ASSERT_TRUE(game.advanceUntil([] { return mainPlayer.isInTribe(); }, 30'000));
    EXPECT_EQ(std::pair(mainPlayer.tribe->name, mainPlayer.positionInTribe), std::pair(tribe->name, Member));

    const int cardId = CardUtils::freeCards(mainPlayer.cards).front();
    mainPlayer.building(BuildingType::offensive)->assignCards({cardId}, {}, {});
    game.advance(100);
    // Makes sure that the server knows of the worker before the player leaves. Otherwise a free
    // card at the end would prove nothing.
    EXPECT_EQ(game.account().workersIn(BuildingType::offensive).size(), 1U);
    leaveTribe({}, {});
    game.advance(100);
    // The card is compared on both sides, as the client has to free its own copy just as the
    // server does.
    const OwnedCard known = game.account().cards.at(cardId);
    const UserCard& shown = *mainPlayer.card(cardId);
    EXPECT_TRUE(known.isFree() && !shown.cardUsedForBuilding && !mainPlayer.isInTribe());
    // The two times may differ by one, since client and server need not read the clock at the same
    // moment.
    EXPECT_NEAR(double(shown.lastUsageDate), double(known.lastUsedAt), 1);
}
