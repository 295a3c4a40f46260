/*
 * Reads profiles and changes the player's own, with `mainPlayer` as the one place where the
 * player's state is kept. The avatar, mood and medal setters go through `ask` and change
 * `mainPlayer` only when the reply has come, so a failure leaves it as it was. The private details
 * work the other way round: their setters change it at once, and `sendPrivateInfo` later sends
 * them together. `getPlayerInfo` builds the same `ProfileInfo` from `mainPlayer` for the player
 * and from a reply for others.
 */
#include "features/profile/ProfileManager.h"

#include "base/Log.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Endpoints.h"
#include "core/Language.h"
#include "core/Network.h"
#include "data/GameData.h"
#include "features/avatars/AvatarSets.h"
#include "model/Medals.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"

namespace {

// For what reads a profile or sets a part of the player's own. `name` is the key of the indicator's text, and part of
// the key of the dialog's title.
void ask(std::string_view path, const char* name, Json body, FailureCallback onFailure,
         std::function<void(const Json&)> onReply)
{
    // `fail` captures this hold, so the indicator stays for as long as the request keeps that
    // callback, even if it is never called.
    const auto busy = activityIndicator.hold(Language[name]);
    const bool onlyReads = path == API_PROFILE_GET_PLAYER_INFO;
    const auto fail = [name, onFailure, busy, onlyReads](const Failure& failure) {
        // The caller's callback comes before the alert, so whatever it opens or restores is
        // already there when the alert appears.
        callIfSet(onFailure, failure);
        AlertParams alert{.title = concat("Profile ", name, " ERROR :"), .text = failure.text};
        // An overlay that was to show the answer comes back without it.
        if (onlyReads)
            scenes.interruptOverlay(AlertParams::scenePath, std::move(alert));
        else
            showSimpleDialog(std::move(alert));
    };
    network.request({.path = path,
                     .body = std::move(body),
                     .onFailure = fail,
                     .onReply = std::move(onReply),
                     .isRepeatable = true});
}

// Only logs. The reply is still read, and a missing field gets whatever default its reader gives.
void expectFields(const Json& data, std::initializer_list<const char*> names)
{
    for (const char* name : names)
        if (!data.has(name))
            errorLog("A profile came without", name);
}

// Leaves out what isn't known.
Json bodyOf(Json::Object details)
{
    // A value that was set to empty or 0 is not null, so it stays in and can overwrite what the
    // server has.
    std::erase_if(details, [](const auto& detail) { return detail.second.isNull(); });
    return details;
}

// The game data's way of saying "no league" is the id 0; a profile says it with an empty optional.
std::optional<int> unlessZero(int id)
{
    return id != 0 ? std::optional(id) : std::nullopt;
}

// An unset mood, or an id that isn't in the table, becomes the mood of row 1. A profile's `mood`
// is therefore never null as long as that row exists.
const Mood* orUsual(const Mood* mood)
{
    return mood ? mood : findRow(gameData.moods(), 1);
}

const TribePositionLabel* positionLabel(int position)
{
    const TribePositionLabel* label = findRow(gameData.tribePositionData(), position);
    return label ? label : findRow(gameData.tribePositionData(), int(TribePosition::None));
}

// With 30 won and 10 lost there are 40 battles and a ratio of 0.75. If either number is missing,
// the total and the ratio stay empty, which is not the same as 0.
void countBattles(ProfileInfo& info, std::optional<int> won, std::optional<int> lost)
{
    info.wonBattleNum = won;
    if (!won || !lost)
        return;
    // Added as doubles, because the sum of two large ints could overflow.
    const double total = double(*won) + *lost;
    info.battleNum = Json(total).integer();
    // Without a battle the ratio is 0 instead of a division by zero.
    info.wonRatio = total > 0 ? *won / total : 0;
}

// Copies the state as it is now, so a page has to ask again after a change. The avatar, mood,
// gender and position are pointers to rows or objects that live elsewhere.
ProfileInfo ownProfile()
{
    ProfileInfo info{.name = mainPlayer.name,
                     .updatedAt = mainPlayer.updatedAt,
                     .lastLoadAt = mainPlayer.lastLoadAt,
                     .totalRank = mainPlayer.rank,
                     .mood = orUsual(mainPlayer.mood),
                     .avatar = &mainPlayer.avatar(),
                     .medals = mainPlayer.medals,
                     .leagueID = unlessZero(mainPlayer.leagueId.value_or(0)),
                     .leagueRank = mainPlayer.leagueRank,
                     .preLeagueID = unlessZero(mainPlayer.preLeagueID),
                     .preLeagueRank = mainPlayer.preLeagueRank,
                     .realName = mainPlayer.realName,
                     .birthYear = mainPlayer.birthYear,
                     .gender = mainPlayer.gender,
                     .phone = mainPlayer.phone,
                     .address = mainPlayer.address};
    // `tribe` may be read only inside this check. Outside a tribe the three tribe fields stay
    // empty and `tribePosition` stays null.
    if (mainPlayer.isInTribe()) {
        info.tribe = mainPlayer.tribe->name;
        info.tribeRank = mainPlayer.tribe->rank;
        info.tribePosition = positionLabel(int(mainPlayer.positionInTribe));
    }
    countBattles(info, mainPlayer.wonBattleNum, mainPlayer.lostBattleNum);
    return info;
}

// The private fields stay empty here, as they belong only to the player's own profile. Unlike
// `ownProfile`, this fills in a position even without a tribe, falling back to the row for `None`.
ProfileInfo profileFrom(const Json& data)
{
    expectFields(data, {"name", "total_rank", "won_battle_num", "mood_id", "avatar_id"});
    // Keeps a number that is missing apart from one that is 0, which `countBattles` relies on.
    const auto number = [&data](const char* name) { return data[name].as<std::optional<int>>(); };
    ProfileInfo info{.name = data["name"].text(),
                     .updatedAt = data["updated_at"].int64(),
                     .lastLoadAt = data["last_load_at"].int64(),
                     .totalRank = data["total_rank"].integer(),
                     .mood = orUsual(findRow(gameData.moods(), data["mood_id"].integer())),
                     .avatar = &gameData.getAvatarByID(data["avatar_id"].integer(1)),
                     .medals = readMedals(data["medals"]),
                     .tribe = data["tribe_name"].asText(),
                     .tribeRank = number("tribe_rank"),
                     .tribePosition = positionLabel(data["tribe_position"].integer()),
                     .leagueID = unlessZero(data["league_id"].integer()),
                     .leagueRank = data["league_rank"].integer(),
                     .preLeagueID = unlessZero(data["prev_league_id"].integer()),
                     .preLeagueRank = data["prev_league_rank"].integer()};
    countBattles(info, number("won_battle_num"), number("lost_battle_num"));
    return info;
}

} // namespace

std::optional<ProfileInfo> ProfileManager::getPlayerInfo(std::optional<int> playerId,
                                                         std::function<void(const ProfileInfo&)> onSuccess,
                                                         FailureCallback onFailure)
{
    if (!playerId || playerId == mainPlayer.id)
        return ownProfile();
    ask(API_PROFILE_GET_PLAYER_INFO, "getPlayerInfo", {{"player_id", *playerId}}, onFailure,
        [onSuccess](const Json& data) { callIfSet(onSuccess, profileFrom(data)); });
    // Tells the caller to wait for `onSuccess`.
    return {};
}

// `onSuccess` runs last, because the profile page answers it by reading `mainPlayer` again and
// must find the new avatar there.
void ProfileManager::setAvatar(int avatarId, Action onSuccess, FailureCallback onFailure)
{
    ask(API_PROFILE_SET_PLAYER_INFO, "setAvatar", {{"avatar_id", avatarId}}, onFailure, [=](const Json& data) {
        addAvatar(avatarId);
        mainPlayer.avatarId = avatarId;
        settings.saveSettings();
        data["avatar_payment_available"].into(Constants.Can_Open_Avatar_Pack);
        callIfSet(onSuccess);
    });
}

void ProfileManager::setMood(int moodId, Action onSuccess, FailureCallback onFailure)
{
    ask(API_PROFILE_SET_PLAYER_INFO, "setMood", {{"mood_id", moodId}}, onFailure, [=](const Json&) {
        // Points into the mood table. An id without a row gives null, which `ownProfile` then
        // shows as the usual mood.
        mainPlayer.mood = findRow(gameData.moods(), moodId);
        settings.saveSettings();
        callIfSet(onSuccess);
    });
}

const Table<Mood>& ProfileManager::getMoodList()
{
    return gameData.moods();
}

void ProfileManager::setRealName(std::string name)
{
    mainPlayer.realName = std::move(name);
}

// The year 0 is stored as a known value, so `sendPrivateInfo` includes it and can clear an earlier
// year on the server. An empty optional would be left out, and the server would not hear of the
// change.
void ProfileManager::setBirthYear(int year)
{
    mainPlayer.birthYear = year;
}

// An id that isn't in the table leaves the gender null, and `sendPrivateInfo` then omits it.
void ProfileManager::setGender(int genderId)
{
    mainPlayer.gender = findRow(gameData.genderData(), genderId);
}

void ProfileManager::setPhone(std::string phone)
{
    mainPlayer.phone = std::move(phone);
}

void ProfileManager::setAddress(std::string address)
{
    mainPlayer.address = std::move(address);
}

// Sends every detail that is known, not only the changed ones, so one successful call makes up for
// earlier ones that failed. The body is built at once; edits made after that need another call.
void ProfileManager::sendPrivateInfo(Action onSuccess, FailureCallback onFailure)
{
    ask(API_PROFILE_SET_PLAYER_INFO, "setInfo",
        bodyOf({{"address", Json::from(mainPlayer.address)},
                {"realname", Json::from(mainPlayer.realName)},
                {"gender", mainPlayer.gender ? Json(mainPlayer.gender->id) : Json()},
                {"birth_year", Json::from(mainPlayer.birthYear)},
                {"phone", Json::from(mainPlayer.phone)}}),
        onFailure, [onSuccess](const Json&) { callIfSet(onSuccess); });
}

// Goes to the network directly and not through `ask`, so the caller learns of a failure only
// through `onFailure`.
void ProfileManager::sendGooglePlusInformation(Action onSuccess, FailureCallback onFailure)
{
    // The id is always there: only by it can the server tell these details from the private ones.
    network.request({.path = API_PROFILE_SET_PLAYER_INFO,
                     .body = bodyOf({{"realname", Json::from(mainPlayer.googleName)},
                                     {"email", Json::from(mainPlayer.googleEmail)},
                                     {"google_id", mainPlayer.googleId},
                                     {"gender", mainPlayer.googleGender},
                                     {"birth_year", mainPlayer.googleBirthDate}}),
                     .onFailure = onFailure,
                     .onReply = [onSuccess](const Json&) { callIfSet(onSuccess); },
                     .isRepeatable = true});
}

const Avatar& ProfileManager::getAvatar()
{
    return mainPlayer.avatar();
}

// Returns at once with what is known. The reply fills in `mainPlayer.mood` for a later call, and
// until then each call sends another request.
const Mood* ProfileManager::getMood()
{
    if (!mainPlayer.mood) {
        ask(API_PROFILE_GET_PLAYER_INFO, "getMood", {}, {}, [](const Json& data) {
            expectFields(data, {"mood_id"});
            mainPlayer.mood = findRow(gameData.moods(), data["mood_id"].integer());
        });
    }
    return mainPlayer.mood;
}

const LeagueStanding* ProfileManager::getLeagueInfo()
{
    // The pointer leads into `mainPlayer` itself, so it must not be kept beyond a change of
    // `leagueInfo`.
    if (mainPlayer.leagueInfo)
        return &*mainPlayer.leagueInfo;
    ask(API_PROFILE_GET_PLAYER_INFO, "getLeagueInfo", {}, {}, [](const Json& data) {
        expectFields(data, {"league_rank", "league_id", "prev_league_id", "prev_league_rank"});
        mainPlayer.leagueInfo = data.as<LeagueStanding>();
    });
    return nullptr;
}

void ProfileManager::setMedal(int medalId, Action onSuccess, FailureCallback onFailure)
{
    ask(API_PROFILE_SET_PLAYER_INFO, "setMedal", {{"medal_id", medalId}}, onFailure, [=](const Json&) {
        const Medal* medal = findRow(gameData.medals(), medalId);
        // Setting a medal the player already has adds no second copy, and an id without a row adds
        // nothing. `onSuccess` runs in all these cases.
        if (medal && std::ranges::count(mainPlayer.medals, medalId, &Medal::id) == 0)
            mainPlayer.medals.push_back(*medal);
        callIfSet(onSuccess);
    });
}
