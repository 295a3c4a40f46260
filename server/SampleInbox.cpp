/*
 * Fills a player's inbox with messages of many kinds, dated back over ten weeks, and gives him an
 * invitation and an application to decide on. `chooseCast` first looks in the database for players
 * and tribes to name in them. Where it finds none, the invented ones of `Cast` stay in their
 * roles.
 */
#include "server/SampleInbox.h"

#include "base/Strings.h"
#include "core/Tuning.h"
#include "rules/Levels.h"
#include "server/Admissions.h"
#include "server/Inbox.h"

namespace standin {

namespace {

// Those who turn up in the messages.
struct Cast {
    TribeRecord tribe;
    TribeRecord otherTribe{.name = "The Windfalls"};
    Account mate{.name = "Cherry Picker"};
    Account otherChief{.name = "Fig Deal"};
    Account applicant{.name = "Turbo Fig", .level = 7};
};

// An empty result leaves the role as it was, with its invented name.
template <class Record>
void take(Record& role, const std::vector<Record>& found)
{
    if (!found.empty())
        role = found.front();
}

Cast chooseCast(const Call& call, const Account& account)
{
    Database& database = call.database;
    Cast cast{.tribe = account.tribe(call).value_or(TribeRecord())};
    take(cast.mate,
         database.select<Account>("WHERE tribe_id = ? AND id != ? ORDER BY id LIMIT 1", account.tribeId, account.id));
    // The nearest tribe below his own: if the scores are 900, 700 and 400 and his has 700, it is
    // the one with 400.
    take(cast.otherTribe,
         database.select<TribeRecord>("WHERE score < ? ORDER BY score DESC LIMIT 1", cast.tribe.score));
    // Only now is it settled which tribe the other one is, and the chief has to be that tribe's.
    if (const auto chief = chiefOf(call, cast.otherTribe))
        cast.otherChief = *chief;
    const auto experience = Levels::xpForNextLevel(call.tuning, call.tuning.Player_TribeJoinLevelLimit);
    // Of the computer players without a tribe, the one with the least experience that still
    // exceeds what leads on from the level limit for joining.
    take(cast.applicant,
         database.select<Account>("WHERE is_computer = 1 AND tribe_id = 0 AND xp > ? ORDER BY xp LIMIT 1", experience));
    return cast;
}

} // namespace

// The account must already have a card in its collection, since the league prize shows the first
// and the last of them. With a single card, both are the same one.
void fillSampleInbox(Call& call, const Account& account)
{
    const auto [tribe, otherTribe, mate, otherChief, applicant] = chooseCast(call, account);
    using enum InboxKind;
    // The oldest first.
    const std::pair<Seconds, InboxMessage> messages[] = {
        {70 * day, {.kind = Kick, .name = otherChief.name, .first = otherTribe.id}},
        {45 * day, {.kind = Admission, .name = tribe.name, .first = tribe.id}},
        {32 * day, {.kind = Plain, .text = "Hello, welcome to Grovanta!\u200E به گروانتا خوش اومدی!\u200F"}},
        {20 * day, {.kind = Promotion, .text = account.name, .name = mate.name, .first = account.id}},
        {12 * day,
         {.kind = LeaguePrize,
          .name = Json::from(std::vector{account.collection.front(), account.collection.back()}).dump(),
          .first = account.leagueId,
          .second = 12}},
        {7 * day, {.kind = KickReport, .text = "Rotten Apple", .name = account.name, .first = tribe.id}},
        {5 * day, {.kind = Demotion, .text = mate.name, .name = account.name, .first = mate.id}},
        {3 * day, {.kind = InvitationTaken, .name = mate.name}},
        {3 * day - minute, {.kind = NewMember, .text = tribe.name, .name = mate.name}},
        {day, {.kind = Donation, .name = mate.name, .second = 12'500}},
        {20 * hour, {.kind = OtherPlain, .text = "Hooray, fruit!\u200E هورا میوه!\u200F"}},
        {9 * hour,
         {.kind = Announcement,
          .text = "Our website has news from the orchard.",
          .textFa = "سایت ما از باغ خبرهای تازه داره.",
          .name = "https://www.grovanta.test/"}},
        {5 * hour,
         {.kind = Note,
          .text = "Thank you for playing! The fruits say hello.",
          .textFa = "مرسی که بازی می‌کنی! میوه‌ها سلام می‌رسونن."}},
        {hour, {.kind = Attack, .name = otherChief.name, .second = otherChief.id}},
        {40 * minute, {.kind = Poke, .name = mate.name, .first = tribe.id, .second = mate.id}},
    };
    // Each entry is copied, as the list is constant and its messages have yet to get their time.
    // The age counts back from now, so 3 * day - minute puts the new member's message one minute
    // after the invitation that was taken.
    for (auto [age, message] : messages) {
        message.createdAt = call.now - age;
        leaveMessage(call, account.id, message);
    }
    // He can decide on these.
    inviteInto(call, otherTribe, otherChief, account);
    // Here someone wants to join the player's own tribe, while the invitation above asks him into
    // the other one.
    askForAdmission(call, applicant, tribe);
}

} // namespace standin
