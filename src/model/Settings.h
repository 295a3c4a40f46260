#pragma once

#include "base/Global.h"
#include "base/Json.h"

#include <string>
#include <vector>

// The keys of `settings`.
namespace Setting {

inline constexpr char achievementsVersion[] = "achievementsVersion";
inline constexpr char activeTutorial[] = "activeTutorial";
inline constexpr char activeTutorialState[] = "activeTutorialState";
// The tip after a lost battle, and below after a lost quest, is given only once.
inline constexpr char battleLossTipShown[] = "battleLossTipShown";
// Music and sounds are on unless it is false.
inline constexpr char bgMusicEnabled[] = "bgMusicEnabled";
// A list of the restore keys that were replaced, the oldest first. Each may be written down nowhere else.
inline constexpr char formerRestoreKeys[] = "formerRestoreKeys";
inline constexpr char hasEmail[] = "hasEmail";
inline constexpr char inviteInputShown[] = "inviteInputShown";
// The player has entered a friend's invite code on this device.
inline constexpr char isInvited[] = "isInvited";
// False once the player has greeted the newcomers' room.
inline constexpr char isFirst[] = "isFirst";
// Absent until the player has heard that bought gold goes to the bank.
inline constexpr char isFirstSafePurchase[] = "isFirstSafePurchase";
inline constexpr char isShowingTutorial[] = "isShowingTutorial";
// By the device's clock: when the home screen last drew one of its banners.
inline constexpr char lastNotification[] = "lastNotification";
inline constexpr char liveBattleIsOn[] = "liveBattleIsOn";
// Chat lines after this time are unread.
inline constexpr char messageTimeStamp[] = "messageTimeStamp";
inline constexpr char newTutorial[] = "newTutorial";
// The player has opened that page of the game, and has its reward to come.
inline constexpr char perFormFB[] = "perFormFB";
inline constexpr char perFormInstagram[] = "perFormInstagram";
// The last number that was given for a web payment.
inline constexpr char purchaseMobileNumber[] = "purchaseMobileNumber";
inline constexpr char questLossTipShown[] = "questLossTipShown";
// Absent until the player has been asked.
inline constexpr char rated[] = "rated";
inline constexpr char restoreKey[] = "restoreKey";
inline constexpr char sawHeroTutorialOfShopScene[] = "sawHeroTutorialOfShopScene";
inline constexpr char sawTutorialOfHeroScene[] = "sawTutorialOfHeroScene";
inline constexpr char showCaptureEmailOverlay[] = "showCaptureEmailOverlay";
inline constexpr char showingRestoreButton[] = "showingRestoreButton";
// A `PlayerStatus`.
inline constexpr char tribeStatus[] = "tribeStatus";
// The card that the last fight has delivered for the tutorial.
inline constexpr char tutorialRequiredCardID[] = "tutorialRequiredCardID";

} // namespace Setting

// Whether it may be kept as a restore key. They are made to be typed, so what is longer is spoiled.
bool isRestoreKey(const Json& key);

// Flags and values by key, in a file of this device: they outlast the account. Several windows may share the file. Each
// writes only what it has changed, and hears of the others' changes when it reads: a lesson runs in one of them alone.
class Settings {
public:
    // An absent key reads as null, which is not the same as false.
    const Json& operator[](std::string_view key) const { return values_[key]; }
    bool has(std::string_view key) const { return values_.has(key); }

    // The device had no settings file.
    bool isFirstOppening = false;

    void loadSettings();
    // Null removes the key. Nothing saves it by itself. A restore key that is replaced or removed joins
    // `Setting::formerRestoreKeys`.
    void setSettingForKey(const std::string& key, Json value);
    void saveSettings();
    // Sets and saves.
    void saveSetting(const std::string& key, Json value);

    // The one to load this device's player by: the last, or if the server has refused that, the newest former one that
    // it hasn't. Empty if there is none.
    std::string restoreKey() const;
    // The server has refused it.
    void passOverRestoreKey();
    // It opens the player, so it is saved at once.
    void keepRestoreKey(const std::string& key);
    // False if the next start won't find the restore key, because the disk is full.
    bool isRestoreKeySaved() const;

private:
    struct Change {
        std::string key;
        Json value;
    };

    static void apply(const Change& change, Json& values);

    // Null until they have been read.
    Json values_;
    // Since they were last read or written.
    std::vector<Change> changes_;
    // Since a key was last good.
    std::vector<std::string> refusedKeys_;
    // The file lags behind, because it could not be written.
    bool hasUnsavedSettings_ = false;
};

inline Settings& settings = globalPlace<Settings>.object;
