#include "server/Profiles.h"

#include "base/Strings.h"
#include "base/Url.h"
#include "core/Endpoints.h"
#include "core/Toolbox.h"
#include "data/ProfileTables.h"
#include "server/AvatarPacks.h"
#include "server/Secret.h"

// What players may see of each other, and what each may change of himself.
namespace standin {

namespace {

constexpr int longestDetail = 200;
// The first medal comes one step beyond the last achievement for squashing, and another with every further 500.
constexpr int rizazosPerMedal = 500;
constexpr int mostRizazoMedals = 99;

// Never the private details.
Answer getPlayerInfo(Call& call)
{
    const auto account = call.database.find<Account>(call.body["player_id"].integer(call.playerId));
    if (!account)
        return Refusal{ErrorCode::PlayerNotFound};

    Json data{{"name", account->name},
              {"updated_at", account->updatedAt},
              {"last_load_at", account->lastLoadAt},
              {"total_rank", account->rank(call)},
              {"won_battle_num", account->wonBattles},
              {"lost_battle_num", account->lostBattles},
              {"mood_id", account->profile.moodId},
              {"avatar_id", account->profile.avatarId},
              {"medals", Json::from(account->profile.medals)},
              {"league_id", account->leagueId},
              {"league_rank", account->leagueRank(call)},
              {"prev_league_id", account->previousLeagueId},
              {"prev_league_rank", account->previousLeagueRank}};
    if (const auto tribe = account->tribe(call))
        data.set("tribe_name", tribe->name)
            .set("tribe_rank", tribe->rank(call.database))
            .set("tribe_position", Json::from(account->position));
    return data;
}

bool isFreeAvatar(int id)
{
    const int set = id / Avatar::perSet;
    const int place = id % Avatar::perSet;
    return place > 0 && set < std::ssize(freeAvatars) && place <= freeAvatars[set];
}

Answer setAvatar(Account& account, int id)
{
    Profile& profile = account.profile;
    if (!isFreeAvatar(id) && std::ranges::count(profile.ownedAvatars, id) == 0)
        return Refusal{ErrorCode::AvatarNotOwned};
    profile.avatarId = id;
    return {{"avatar_payment_available", !missingAvatars(account).empty()}};
}

Answer setMood(Profile& profile, int id)
{
    static const auto moods = builtInTable<Mood>();
    if (!moods.contains(id))
        return Refusal{ErrorCode::Inconsistency};
    profile.moodId = id;
    return {};
}

// Only the client can count them. It reports far more often than a medal is due, so a report earns one at most.
Answer reportRizazos(Profile& profile, int count)
{
    if (count <= rizazosPerMedal)
        return Refusal{ErrorCode::BadAmount};
    int& medals = profile.medals[MedalId::RizazoSlayer];
    if (medals < std::min(count / rizazosPerMedal, mostRizazoMedals))
        ++medals;
    return {{"medals", {{toText(MedalId::RizazoSlayer), medals}}}};
}

// Shuts out the devices that came in by the linked address, but not the one that asks: it may be the owner's only one.
void withdrawLinkedKeys(Call& call)
{
    const int firstKeyId = call.database.where<RestoreKey>("player_id", call.playerId).at(0).id;
    withdrawKeys(call.database, call.playerId, [&](int keyId) { return keyId == call.keyId || keyId == firstKeyId; });
}

// Without an address it undoes the link. Nothing else of the Google account is kept.
Answer linkGoogleAccount(Call& call, Account& account)
{
    const std::string address = lowerCase(trimmed(call.body["email"].text()));
    if (call.body.has("email")) {
        if (!looksLikeEmail(address))
            return Refusal{ErrorCode::BadEmail};
        // The other player would lose his way back.
        if (const auto holder = call.database.findBy<Account>("linked_email", address);
            holder && holder->id != account.id)
            return Refusal{ErrorCode::EmailTaken};
    }
    // Also when there is no link any more: whoever has come in by it may have undone it himself.
    if (std::exchange(account.linkedEmail, address) != address || address.empty())
        withdrawLinkedKeys(call);
    return {};
}

// By the Persian calendar or the Gregorian.
bool isBirthYear(int year)
{
    return (year >= 1300 && year < 1500) || (year >= 1900 && year < 2100);
}

// What the body leaves out stays as it is. The year 0 is none.
Answer setPrivateDetails(Profile& profile, const Json& body)
{
    static const auto genders = builtInTable<GenderLabel>();
    bool fits = true;
    const auto take = [&](const char* name, auto& detail) {
        if (body.has(name))
            fits = fits && Toolbox::stringUTFLength(body[name].text()) <= longestDetail && body[name].into(detail);
    };
    take("realname", profile.realName);
    take("address", profile.address);
    take("phone", profile.phone);
    take("birth_year", profile.birthYear);
    take("gender", profile.gender);
    if (!fits || (profile.gender && !genders.contains(*profile.gender)))
        return Refusal{ErrorCode::Inconsistency};
    if (profile.birthYear == 0)
        profile.birthYear.reset();
    if (profile.birthYear && !isBirthYear(*profile.birthYear))
        return Refusal{ErrorCode::BadBirthYear};
    return {};
}

} // namespace

Answer changeProfile(Call& call, Account& account)
{
    const Json& body = call.body;
    Profile& profile = account.profile;
    if (body.has("avatar_id"))
        return setAvatar(account, body["avatar_id"].integer());
    if (body.has("mood_id"))
        return setMood(profile, body["mood_id"].integer());
    // Nobody awards himself one.
    if (body.has("medal_id"))
        return profile.medals.contains(body["medal_id"].integer()) ? Answer() : Refusal{ErrorCode::AccessDenied};
    if (body.has("rizazo"))
        return reportRizazos(profile, body["rizazo"].integer());
    if (body.has("google_id"))
        return linkGoogleAccount(call, account);
    return setPrivateDetails(profile, body);
}

void addProfiles(Routes& routes)
{
    routes.post(API_PROFILE_GET_PLAYER_INFO, getPlayerInfo);
}

} // namespace standin
