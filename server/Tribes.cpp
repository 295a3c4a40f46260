/*
 * Handles what members do with their tribe and with each other, and lets computer players take
 * part in it. A request passes through wrappers first: they find the player and his tribe, compare
 * his position with the lowest one allowed and, for deeds done to a mate, look up that mate. Only
 * then does the handler itself run, change the records and save the tribe or the mate. The habits
 * at the end choose who acts and send him through the same wrapped handlers, so a computer player
 * meets the same refusals as a person.
 */
#include "server/Tribes.h"

#include "base/Strings.h"
#include "core/Toolbox.h"
#include "core/Tuning.h"
#include "features/tribe/TribeEndpoints.h"
#include "server/Admissions.h"
#include "server/Battles.h"
#include "server/ComputerPlayers.h"
#include "server/Names.h"
#include "server/Presence.h"
#include "server/School.h"

namespace standin {

namespace {

constexpr int longestName = 30;
constexpr int longestDescription = 200;

// Builds the check that stands before a tribe handler: first membership, then position. The
// request's "tribe_id" is compared with the player's own, which also serves as the fallback, so a
// request without one passes. The habits below count on that, as they send none.
Routes::Handler withTribe(TribePosition lowest, TribeHandler handler)
{
    return withAccount([lowest, handler = std::move(handler)](Call& call, Account& account) -> Answer {
        auto tribe = account.tribe(call);
        if (!tribe || call.body["tribe_id"].integer(tribe->id) != tribe->id)
            return Refusal{ErrorCode::NotInTribe};
        // Relies on the positions rising from Member over Elder to Chief. A chief therefore passes
        // where an elder is asked for.
        if (account.position < lowest)
            return Refusal{ErrorCode::PositionTooLow};
        return handler(call, account, *tribe);
    });
}

// ---- The tribe.

// Takes name, description and status from the request.
std::optional<Refusal> describeAnew(const Call& call, TribeRecord& tribe)
{
    // Trimmed before the checks, so that spaces at the ends neither use up the length nor make a
    // taken name look new.
    const std::string name(trimmed(call.body["name"].text()));
    if (!isFitLine(name, longestName))
        return Refusal{ErrorCode::BadName};
    // A tribe that keeps its name in an edit finds itself here, hence the look at the id. A tribe
    // being founded still has id 0, so whatever is found is another one.
    if (const auto namesake = call.database.findBy<TribeRecord>("name", name); namesake && namesake->id != tribe.id)
        return Refusal{ErrorCode::TribeNameTaken};
    const std::string description(trimmed(call.body["description"].text()));
    // Counted in characters, not bytes: a Persian letter takes two bytes in UTF-8, and a limit on
    // bytes would halve the room for such texts.
    if (Toolbox::stringUTFLength(description) > longestDescription)
        return Refusal{ErrorCode::DescriptionTooLong, {longestDescription}};
    // The range is checked on the plain number, before the cast below, which would accept any
    // value.
    const int status = call.body["status"].integer();
    if (status < Tribe_Status_Open || status > Tribe_Status_Closed)
        return Refusal{ErrorCode::Inconsistency};
    // Nothing is assigned until every check has passed, so a refusal leaves the tribe as it was.
    tribe.name = name;
    tribe.description = description;
    tribe.status = TribeStatus(status);
    return {};
}

// Needs no tribe handler, as the founder must not have a tribe yet. Everything that can be refused
// without touching his gold comes before the payment, so a bad or taken name costs him nothing.
Answer found(Call& call, Account& account)
{
    if (account.level < call.tuning.Player_TribeJoinLevelLimit)
        return Refusal{ErrorCode::LevelTooLow, {call.tuning.Player_TribeJoinLevelLimit}};
    if (account.tribeId != 0)
        return Refusal{ErrorCode::AlreadyInTribe};
    TribeRecord tribe;
    if (const auto refusal = describeAnew(call, tribe))
        return *refusal;
    if (!account.payGold(call.tuning.Player_TribeCreationCost))
        return Refusal{ErrorCode::NotEnoughGold};
    // Has to come before he enters: until it is saved the tribe has id 0, which in an account
    // means no tribe, and the description below counts members by that id.
    call.database.save(tribe);
    enterTribe(call, account, tribe, TribePosition::Chief);
    return {
        {"tribe", tribe.describe(call.database)}, {"player_gold", account.gold}, {"coach_test", seesSchool(account)}};
}

Answer edit(Call& call, Account&, TribeRecord& tribe)
{
    if (const auto refusal = describeAnew(call, tribe))
        return *refusal;
    call.database.save(tribe);
    // The texts go back as they were stored, which may differ from what was sent by the spaces at
    // the ends.
    return {{"name", tribe.name}, {"description", tribe.description}};
}

// The amount is taken from the purse first; only if that succeeds is it added to the giver's total
// and to the chest. The giver's total is what later earns him a promotion from a computer chief.
Answer donate(Call& call, Account& account, TribeRecord& tribe)
{
    const std::int64_t smallest = call.tuning.Player_MinimumDonationAmount;
    const auto gold = readAmount(call.body["gold"]);
    if (!gold)
        return Refusal{ErrorCode::BadAmount};
    if (*gold < smallest)
        return Refusal{ErrorCode::GiftTooSmall, {smallest}};
    if (!account.payGold(*gold))
        return Refusal{ErrorCode::NotEnoughGold};
    account.tribeGifts += *gold;
    tribe.gold += *gold;
    ++tribe.donatesNumber;
    call.database.save(tribe);
    // The giver himself is left out, for the answer tells him the new balances.
    tellMembers(call, tribe.id, {.kind = InboxKind::Donation, .name = account.name, .second = *gold}, account.id);
    return {{"player_gold", account.gold}, {"tribe_gold", tribe.gold}};
}

// The title may be empty, the message may not consist of spaces alone. Trimming serves just that
// test: the text is left to the members as it was written.
Answer broadcast(Call& call, Account&, TribeRecord& tribe)
{
    const std::string title = call.body["title"].text();
    const std::string text = call.body["message"].text();
    if (Toolbox::stringUTFLength(title) > call.tuning.Tribe_ChiefMessageTitleCharacterLimit ||
        Toolbox::stringUTFLength(text) > call.tuning.Tribe_ChiefMessageBodyCharacterLimit || trimmed(text).empty())
        return Refusal{ErrorCode::Inconsistency};
    leaveBroadcast(call, tribe.id, title, text);
    return {};
}

// ---- Its members.

// Whoever reads the list is there, and is told himself if he hides.
Answer listPlayers(const Call& call, const Account& reader, const std::vector<Account>& players)
{
    const auto statusOf = [&](const Account& member) {
        if (member.id != reader.id)
            return statusForMates(call, member);
        return member.isInvisible ? Player_Status_Invisible : Player_Status_Online;
    };
    Json members = Json::array();
    for (const Account& member : players)
        members.push({{"id", member.id},
                      {"name", member.name},
                      {"tribe_permission", Json::from(member.position)},
                      {"xp", member.xp},
                      {"rank", member.rank(call)},
                      {"level", member.level},
                      {"avatar_id", member.profile.avatarId},
                      {"status", int(statusOf(member))}});
    return {{"members", members}};
}

Answer listMembers(Call& call, Account& account, TribeRecord& tribe)
{
    return listPlayers(call, account, membersOf(call, tribe.id));
}

Answer listTrainees(Call& call, Account& trainer)
{
    return listPlayers(call, trainer, traineesOf(call, trainer));
}

Answer listMembersOrTrainees(Call& call)
{
    // The wrapper is chosen anew for each request. Trainees are listed without asking for a tribe,
    // so a trainer who has none gets his list as well.
    return (call.body["coach_tribe"].boolean() ? withAccount(listTrainees) : forMembers(listMembers))(call);
}

Answer changeVisibility(Call& call, Account& account)
{
    const int status = call.body["status"].integer();
    // Only these two can be chosen; any other status in the request is refused.
    if (status != Player_Status_Online && status != Player_Status_Invisible)
        return Refusal{ErrorCode::Inconsistency};
    // Set before the two calls below, which get the account and must find the new choice in it.
    account.isInvisible = status == Player_Status_Invisible;
    tellMates(call, account);
    tellRivals(call, account);
    return {};
}

// Saves the mate, then reports to the whole tribe except the one who did it. The mate is among
// those who get the report.
void changePosition(Call& call, const Account& elder, Account& mate, TribePosition position, InboxKind report)
{
    givePosition(call, mate, position);
    tellMembers(call, elder.tribeId, {.kind = report, .text = mate.name, .name = elder.name, .first = mate.id},
                elder.id);
}

// Another elder may have been quicker.
Answer promote(Call& call, Account& account, Account& mate)
{
    // Without this test, a chief named in the request would be turned into an elder.
    if (mate.position == TribePosition::Member)
        changePosition(call, account, mate, TribePosition::Elder, InboxKind::Promotion);
    return {};
}

Answer demote(Call& call, Account& account, Account& mate)
{
    // Someone who is no elder any more gets the same empty answer, so a repeated request neither
    // saves nor reports anything twice.
    if (mate.position != TribePosition::Elder)
        return {};
    changePosition(call, account, mate, TribePosition::Member, InboxKind::Demotion);
    takeRequestsFrom(call, mate);
    return {};
}

// Once an hour, so that nobody fills a mate's inbox.
Answer poke(Call& call, Account& account, Account& mate)
{
    // The inbox itself remembers the last poke: the poker's id is stored as `second` below and
    // looked for here, so the two must change together. Others may still poke the same mate within
    // the hour, and a poke exactly one hour old no longer counts.
    for (const InboxMessage& message : call.database.where<InboxMessage>("player_id", mate.id))
        if (message.kind == InboxKind::Poke && message.second == account.id && message.createdAt > call.now - hour)
            return Refusal{ErrorCode::TooOften};
    leaveMessage(call, mate.id,
                 {.kind = InboxKind::Poke, .name = account.name, .first = account.tribeId, .second = account.id});
    return {};
}

// ---- Computer players. They live in tribes where somebody is online.

std::vector<TribeRecord> tribesOfPeople(const Call& call)
{
    // A set, so that a tribe with several people online gets its turn just once. People without a
    // tribe put 0 in it, for which no tribe is found below.
    std::set<int> ids;
    for (const Account& person : peopleOnline(call))
        ids.insert(person.tribeId);
    std::vector<TribeRecord> tribes;
    for (const int id : ids)
        if (const auto tribe = call.database.find<TribeRecord>(id))
            tribes.push_back(*tribe);
    return tribes;
}

// Empty if there is no chief or if a person leads, which keeps the habits from promoting or
// speaking in a person's place.
std::optional<Account> computerChiefOf(const Call& call, const TribeRecord& tribe)
{
    const auto chief = chiefOf(call, tribe);
    return chief && chief->isComputer ? chief : std::nullopt;
}

void donateNowAndThen(Call& call, Seconds)
{
    constexpr std::int64_t purseParts = 20;
    constexpr std::int64_t roundTo = 100;
    for (const TribeRecord& tribe : tribesOfPeople(call)) {
        std::vector<Account> givers = membersOf(call, tribe.id);
        std::erase_if(givers, [](const Account& member) { return !member.isComputer; });
        if (givers.empty())
            continue;
        const Account& giver = call.random.pick(givers);
        // A twentieth of the purse, rounded down to hundreds: 12,345 gold gives 617 and then 600.
        // With less than 2,000 the result is 0, and it is left to `donate` to refuse what is too
        // small. The answer is ignored, so a refused gift is simply dropped.
        actAs(call, giver.id, forMembers(donate), {{"gold", giver.gold / purseParts / roundTo * roundTo}});
    }
}

// Any gift at all is enough. The test of the position leaves out those promoted earlier, who would
// otherwise be sent through the handler again at every look.
void promoteGivers(Call& call, Seconds)
{
    for (const TribeRecord& tribe : tribesOfPeople(call))
        if (const auto chief = computerChiefOf(call, tribe))
            for (const Account& member : membersOf(call, tribe.id))
                if (!member.isComputer && member.position == TribePosition::Member && member.tribeGifts > 0)
                    actAs(call, chief->id, forElders(onMate(promote)), {{"member_id", member.id}});
}

// Has to fit the limits that `broadcast` checks. A speech that is too long would be refused
// without a word, as nobody reads the answer.
struct Speech {
    const char* title;
    const char* text;
};

constexpr Speech latinSpeeches[] = {
    {"Walls first",
     "Our buildings could do with another level. If you have gold to spare, you know where the chest is."},
    {"Well fought!", "I counted more wins than bruises. Let your best fruit rest, and we'll climb higher still."},
    {"A word of advice", "Put a strong fruit to work in the attack building, and all your attacks hit harder."},
    {"Friends wanted",
     "Know somebody who fights well and complains little? Tell an elder, and we'll send an invitation."},
    {"Orchard rules", "No poking before breakfast. For the rest of the day, poke away."},
};
// The escapes are zero-width non-joiners: they part letters within a word without a space, and
// would be invisible if typed directly.
constexpr Speech persianSpeeches[] = {
    {"صندوق منتظره", "ساختمون\u200Cهامون یه ارتقا لازم دارن. هر کی طلای اضافه داره، صندوق قبیله رو فراموش نکنه!"},
    {"دمتون گرم!", "بردهامون از زخم\u200Cهامون بیشتر بود. میوه\u200Cهای قویتون رو خوب استراحت بدین تا بالاتر هم بریم."},
    {"یه نصیحت", "یه میوه قوی بذار تو ساختمون حمله کار کنه تا همه حمله\u200Cهات محکم\u200Cتر بشن."},
    {"رفیق می\u200Cخوایم",
     "کسی رو می\u200Cشناسی که خوب می\u200Cجنگه و کم غر می\u200Cزنه؟ به ریش\u200Cسفیدها بگو دعوتش کنن."},
    {"قانون باغ", "سقلمه قبل از صبحونه ممنوع! بقیه روز آزاده."},
};

void speakToTribes(Call& call, Seconds)
{
    constexpr Seconds silence = 8 * hour;
    for (const TribeRecord& tribe : tribesOfPeople(call)) {
        const auto chief = computerChiefOf(call, tribe);
        // The habit looks far more often than it speaks. After a broadcast at 10:00, the next one
        // can come at 18:00 at the earliest.
        if (!chief || lastBroadcastTo(call, tribe.id) > call.now - silence)
            continue;
        // The first letter of the chief's name decides the language, so that he speaks the one his
        // name is written in.
        const Speech& speech = Toolbox::isFirstCharachterInPersian(chief->name) ? call.random.pick(persianSpeeches)
                                                                                : call.random.pick(latinSpeeches);
        actAs(call, chief->id, forChief(broadcast), {{"title", speech.title}, {"message", speech.text}});
    }
}

} // namespace

Routes::Handler forMembers(TribeHandler handler)
{
    return withTribe(TribePosition::Member, std::move(handler));
}

Routes::Handler forElders(TribeHandler handler)
{
    return withTribe(TribePosition::Elder, std::move(handler));
}

Routes::Handler forChief(TribeHandler handler)
{
    return withTribe(TribePosition::Chief, std::move(handler));
}

// Gives a tribe handler, not a finished route, so it must stand inside one of the three wrappers
// above. They make sure of the tribe and the position before anybody is looked up here.
TribeHandler onMate(std::function<Answer(Call&, Account&, Account& mate)> handler)
{
    return [handler = std::move(handler)](Call& call, Account& account, TribeRecord& tribe) -> Answer {
        auto mate = call.database.find<Account>(call.body["member_id"].integer());
        if (!mate || mate->tribeId != tribe.id)
            return Refusal{ErrorCode::NotTribeMate};
        // Besides making no sense, it would leave the handler with two copies of one account,
        // where saving one could undo the other.
        if (mate->id == account.id)
            return Refusal{ErrorCode::Inconsistency};
        return handler(call, account, *mate);
    };
}

// A snapshot: the loops over it can change accounts in the database without disturbing their own
// round. For id 0 it would give everybody who has no tribe.
std::vector<Account> membersOf(const Call& call, int tribeId)
{
    return call.database.where<Account>("tribe_id", tribeId);
}

// The message takes the tribe from the member as he is now, so his `tribeId` has to be right
// before the call.
void givePosition(Call& call, Account& member, TribePosition position)
{
    member.position = position;
    call.database.save(member);
    // With the tribe, or it would also hold in the next one if it comes late.
    call.publish(channelOf(member.id), {{"push_message_type", "tribe_join"},
                                        {"tribe", Json{{"id", member.tribeId}}},
                                        {"tribe_permission", Json::from(position)}});
}

void tellMembers(Call& call, int tribeId, const InboxMessage& message, int exceptId)
{
    for (const Account& member : membersOf(call, tribeId))
        if (member.id != exceptId)
            leaveMessage(call, member.id, message);
}

void addTribes(Routes& routes)
{
    // The founder has no tribe yet, so `forMembers` would turn him away.
    routes.post(API_CreateTribe, withAccount(found));
    routes.post(API_EditTribe, forChief(edit));
    routes.post(API_Donate, forMembers(donate));
    routes.post(API_BroadcastChiefMassage, forChief(broadcast));
    routes.post(API_TribeMembers, listMembersOrTrainees);
    routes.post(API_TribeInvisible, withAccount(changeVisibility));
    routes.post(API_PromoteUser, forElders(onMate(promote)));
    // Only the chief can demote, while elders can promote, too.
    routes.post(API_DemoteUser, forChief(onMate(demote)));
    routes.post(API_PokeUser, forMembers(onMate(poke)));
    routes.habit("donate to tribes", hour / 4, donateNowAndThen);
    routes.habit("promote givers", 20, promoteGivers);
    // This is just how often they look; the silence that `speakToTribes` keeps decides when
    // somebody speaks.
    routes.habit("speak to tribes", 60, speakToTribes);
}

} // namespace standin
