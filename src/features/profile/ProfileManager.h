#pragma once

#include "core/Failure.h"
#include "model/PlayerState.h"

// What a profile page shows.
struct ProfileInfo {
    std::string name{};
    Seconds updatedAt = 0;
    Seconds lastLoadAt = 0;
    int totalRank = 0;
    // Never null.
    const Mood* mood = nullptr;
    const Avatar* avatar = nullptr;
    std::vector<Medal> medals{};

    std::optional<std::string> tribe{};
    std::optional<int> tribeRank{};
    const TribePositionLabel* tribePosition = nullptr;

    // The last two only if the lost battles are known too. The ratio is from 0 to 1.
    std::optional<int> wonBattleNum{};
    std::optional<int> battleNum{};
    std::optional<double> wonRatio{};

    // Nothing for no league.
    std::optional<int> leagueID{};
    int leagueRank = 0;
    std::optional<int> preLeagueID{};
    int preLeagueRank = 0;

    // Only in the player's own.
    std::optional<std::string> realName{};
    std::optional<int> birthYear{};
    const GenderLabel* gender = nullptr;
    std::optional<std::string> phone{};
    std::optional<std::string> address{};
};

// The profiles of players, and what the player changes in his own.
//
// Unless it says otherwise, what asks the server holds the busy indicator. If it fails it changes nothing, calls its
// failure callback, if there is one, and then opens a dialog.
namespace ProfileManager {

// The player's own profile is given at once, and no callback runs. Another's comes through `onSuccess`.
std::optional<ProfileInfo> getPlayerInfo(std::optional<int> playerId = {},
                                         std::function<void(const ProfileInfo&)> onSuccess = {},
                                         FailureCallback onFailure = {});

void setAvatar(int avatarId, Action onSuccess = {}, FailureCallback onFailure = {});
void setMood(int moodId, Action onSuccess = {}, FailureCallback onFailure = {});
const Table<Mood>& getMoodList();

// The private details change on this device only, until they are sent.
void setRealName(std::string name);
void setBirthYear(int year);
void setGender(int genderId);
void setPhone(std::string phone);
void setAddress(std::string address);
void sendPrivateInfo(Action onSuccess = {}, FailureCallback onFailure = {});
// Sends the player's Google account; without its address that undoes the link. No indicator and no dialog.
void sendGooglePlusInformation(Action onSuccess, FailureCallback onFailure);

// ---- Nothing in the game calls these.

const Avatar& getAvatar();
// These two give null while it isn't known, and then fetch it for the next call.
const Mood* getMood();
const LeagueStanding* getLeagueInfo();
void setMedal(int medalId, Action onSuccess = {}, FailureCallback onFailure = {});

} // namespace ProfileManager
