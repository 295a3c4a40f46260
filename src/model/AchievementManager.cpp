/*
 * Counts the player's deeds in a JSON object of statistics and registers with the server the
 * achievements whose limits they reach. An event usually runs through checkAchievements, which
 * first takes over a newer file from another window, then raises the counter, saves, and passes
 * what is reached to earn. The server's reply marks the achievement as received and brings medals
 * and gold. Each change raises the statistics' version, which is mirrored in the settings and
 * decides at a load whether the file or the server's copy prevails. While ownsFile_ is false,
 * counting goes on in memory, and file and settings stay untouched.
 */
#include "model/AchievementManager.h"

#include "base/Codecs.h"
#include "base/Files.h"
#include "base/Log.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/Network.h"
#include "data/GameData.h"
#include "model/GameLoad.h"
#include "model/Medals.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/Stage.h"

namespace {

// Both the timer's interval and the amount that a tick adds, so the playing time is kept in the
// timer's own unit: three ticks make 60000.
constexpr int playTimeTick = 20'000;
constexpr int loadPollTime = 200;
// Statistics that have earned nothing for so long are uploaded all the same.
constexpr Seconds uploadPause = day;

// The one statistic that the server keeps.
constexpr char viewedCards[] = "numberOfViewCards";
constexpr char taskLevel[] = "TasksLevel";
// Whose statistics a file holds.
constexpr char ownerKey[] = "playerId";

// The secret achievement takes one card of each.
const std::vector<int> secretCards[] = {{146, 147, 148}, {234, 235, 236, 237, 238, 239}, {119, 120}, {126, 127}};

bool isReceived(int id)
{
    return mainPlayer.achievements.contains(id);
}

bool hasTasks()
{
    return mainPlayer.level <= Constants.Max_Player_level_For_Tasks;
}

// Empty if no counter decides about it.
std::string statisticOf(const Achievement& achievement)
{
    // A task's set name is also its statistic, except that the set "TaskLevel" is counted under
    // "TasksLevel".
    if (achievement.isTask())
        return achievement.taskSet == "TaskLevel" ? taskLevel : achievement.taskSet;
    const AchievementsSet* set = findRow(gameData.baseAchievementsSet(), achievement.baseAchievementsSet);
    return set ? set->staticsName : "";
}

// What the player lacks although the statistic has that value, from the easiest on.
std::vector<int> reachedBy(const std::string& statistic, std::int64_t value)
{
    // With limits of 10, 50 and 100, a value of 60 yields the first two, less those already
    // received. The statistic is looked up last, only for rows that pass the two simpler tests.
    std::vector<int> reached;
    for (const auto& [id, achievement] : gameData.baseAchievements())
        if (value >= achievement.limit && !isReceived(id) && statisticOf(achievement) == statistic)
            reached.push_back(id);
    return reached;
}

void didRegisterCallback(int id, const Json& data)
{
    // This one is not marked as received here, so isReceived doesn't stop it from being registered
    // again.
    if (id != AchievementId::QuestMapFinished)
        mainPlayer.achievements.insert(id);
    addToMedals(data["medals"]);
    data["gold"].into(mainPlayer.gold);
}

std::string storedPath()
{
    return platform.folders.documents + Path_AchievementsFile;
}

// One that names nobody counts as the player's.
bool isOwn(const Json& stored)
{
    return stored[ownerKey].integer(mainPlayer.id) == mainPlayer.id;
}

// Nothing unless it is Base64 of a JSON object.
std::optional<Json> decode(const Json& blob)
{
    const auto copy = Json::parse(base64::decode(blob.text()).value_or(""));
    return copy && copy->isObject() ? copy : std::nullopt;
}

} // namespace

Achievements::Achievements()
{
    mainPlayer.tribeChanged.connect(life_, [this] { checkJoinedTribe(); });
}

void Achievements::rizazoSquash()
{
    constexpr char squashed[] = "numberOfsquashedRizazo";
    // The count has to rise first, because the medal check reads the new total.
    checkAchievements(1, squashed);
    checkForRizazoMedal(statistics_[squashed].integer());
}

void Achievements::wonBattle()
{
    checkAchievements(1, "numberOfWonBattle");
}

void Achievements::wonQuest()
{
    checkAchievements(1, "numberOfWonQuest");
}

void Achievements::cardEvolved()
{
    // One event feeds two counters: this one rises at any level, the task's only up to
    // Max_Player_level_For_Tasks.
    checkAchievements(1, "numberOfEvolvedCards");
    countForTasks(1, "TaskEvolveCard");
}

void Achievements::cardEnhanced(int count)
{
    checkAchievements(count, "numberOfEnhancedCards");
    countForTasks(count, "TaskEnhanceCard");
}

void Achievements::goldCollectedForTribe(std::int64_t amount)
{
    if (mainPlayer.isInTribe())
        checkAchievements(amount, "numberOfCollectedGold");
}

void Achievements::buyCardPacks(int packType)
{
    // The type is part of the statistic's name: type 3 counts under "TaskBuyCardsPack3".
    countForTasks(1, concat("TaskBuyCardsPack", packType));
}

void Achievements::checkLevelAchievement()
{
    // Needed before the level is set: checkAchievements looks at the file again, and one that is
    // several versions ahead would then replace the statistics together with the new level.
    heedOtherWindows();
    const auto check = [this](const char* statistic) {
        // The level is set and not added up. The increment of 0 that follows serves to save it and
        // compare it with the limits.
        setAchievementForKey(statistic, mainPlayer.level);
        checkAchievements(0, statistic);
    };
    check("playerLevel");
    if (hasTasks())
        check(taskLevel);
}

// One at a time.
void Achievements::checkColletionAchievements()
{
    if (const auto reached = reachedBy(viewedCards, std::ssize(mainPlayer.collection)); !reached.empty())
        earn(reached.front());
}

void Achievements::checkSecretAchievements()
{
    // One card of each group suffices, so 147, 239, 119 and 126 together earn it; a group without
    // an owned card blocks it.
    const auto ownsOneOf = [](const std::vector<int>& baseIds) {
        return std::ranges::any_of(baseIds, [](int id) { return mainPlayer.haveCardWithId(id); });
    };
    if (!isReceived(AchievementId::Secret) && std::ranges::all_of(secretCards, ownsOneOf))
        earn(AchievementId::Secret);
}

void Achievements::checkJoinedTribe()
{
    if (!hasTasks() || !mainPlayer.isInTribe())
        return;
    setAchievementForKey("TaskPlayerJoinedTheTribe", true);
    earn(AchievementId::JoinedTribe);
}

void Achievements::startGame()
{
    // Only the first call starts the timer. A second timer would count the same time twice.
    if (!std::exchange(isPlaying_, true))
        stage.every(life_, playTimeTick, [this] { countPlayTime(); });
}

// An upload renews "updateTime", so the next one for this reason waits for the whole pause again.
void Achievements::countPlayTime()
{
    // The server may already take the device for another player, whose statistics these are not.
    if (gameLoad.isLoading())
        return;
    // A time that lies ahead dates from a clock that has been put right since.
    if (std::abs(platform.wallClock() - statistics_["updateTime"].int64()) > uploadPause)
        registerAchievementsWithId();
    checkAchievements(playTimeTick, "timeOfPlaying");
}

// One of the same player may have counted on meanwhile.
void Achievements::heedOtherWindows()
{
    const Json stored = readJsonFile(storedPath());
    ownsFile_ = isOwn(stored);
    if (ownsFile_ && stored["version"].int64() > statistics_["version"].int64())
        statistics_ = stored;
}

void Achievements::checkAchievements(std::int64_t increment, const std::string& statistic)
{
    // The other window's counts come in before the increment: if its newer file says 12 and this
    // window 10, one more makes 13 and not 11.
    heedOtherWindows();
    setAchievementForKey(statistic, statistics_[statistic].int64() + increment);
    saveAchievements();
    for (const int id : reachedBy(statistic, statistics_[statistic].int64()))
        earn(id);
}

void Achievements::countForTasks(std::int64_t increment, const std::string& statistic)
{
    if (hasTasks())
        checkAchievements(increment, statistic);
}

std::int64_t Achievements::getAchievementsProgress(std::string_view statistic) const
{
    // The server's count is that of the last load.
    if (statistic == viewedCards)
        return std::max<std::int64_t>(mainPlayer.numberOfviewCards, std::ssize(mainPlayer.collection));
    return statistics_[statistic].int64();
}

Achievements::Next Achievements::getNextAchievementForSetId(int setId) const
{
    // The set must list at least one id, since a complete set answers with its last. Of the ids 4,
    // 5 and 6 with only 4 received, the answer is 5 and false; with all received it is 6 and true.
    const std::vector<int>& ids = gameData.baseAchievementsSet().at(setId).achievementsID;
    const auto next = std::ranges::find_if_not(ids, isReceived);
    const bool isSetComplete = next == ids.end();
    return {gameData.baseAchievements().at(isSetComplete ? ids.back() : *next), isSetComplete};
}

int Achievements::numberOfCollectedAchievements() const
{
    return int(
        std::ranges::count_if(gameData.baseAchievements(), [](const auto& row) { return isReceived(row.first); }));
}

void Achievements::earn(int id)
{
    // The id is bound to the callback because the callback takes the achievement from its
    // argument, not from the reply.
    if (!gameLoad.isLoading())
        return registerAchievementsWithId(id, std::bind_front(didRegisterCallback, id));
    // The load has counted the player's gold without what this pays, and would have the last word.
    stage.after(life_, loadPollTime, [this, id, playerId = mainPlayer.id] {
        // The load may have brought another player, for whom this was not earned. For the same
        // player earn looks again whether the load is over, and otherwise waits once more.
        if (mainPlayer.id == playerId)
            earn(id);
    });
}

// Ends in one of three ways: the file is kept, the server's copy is taken, or the statistics get a
// fresh stamp and are uploaded. The file can only be kept if it is the player's own and this is no
// restore; then it wins over a copy that can't be read and over one with a lower version.
void Achievements::adoptServerCopy(const Json& blob, bool isRestore)
{
    // From here on the file is the current player's, whoever owned it before; otherwise
    // saveAchievements would not write it.
    ownsFile_ = true;
    const Json stored = readJsonFile(storedPath());
    const bool mayKeepFile = !isRestore && isOwn(stored);
    const std::optional<Json> copy = decode(blob);
    if (!copy && !blob.text().empty() && mayKeepFile) {
        errorLog("The server's achievement statistics can't be read");
        return loadAchievements();
    }

    const bool isStamped = copy && copy->has("version") && copy->has("updateTime");
    // The file may be lost, or older than the settings.
    const std::int64_t ownVersion = std::min(settings[Setting::achievementsVersion].int64(), stored["version"].int64());
    // With 9 in the settings but 5 in the file, a server copy of version 7 wins; with 9 in both,
    // the file does. Equal versions go to the server's copy.
    if (isStamped && mayKeepFile && ownVersion > (*copy)["version"].int64())
        return loadAchievements();

    // A copy without a stamp keeps its counters; outside a restore it gets version 0 and the
    // present time below.
    statistics_ = copy.value_or(Json::object());
    const bool beginsAnew = !copy || (!isStamped && !isRestore);
    if (beginsAnew)
        statistics_.set("version", 0).set("updateTime", platform.wallClock());
    // Has to precede the registration, which reads the file again: an old file with a higher
    // version would replace what was just adopted.
    saveAchievements();
    if (beginsAnew)
        registerAchievementsWithId();
}

void Achievements::registerAchievementsWithId(std::optional<int> id, std::function<void(const Json&)> onSuccess,
                                              FailureCallback onFailure)
{
    heedOtherWindows();
    // Renews the time from which countPlayTime measures the pause, and raises the version like any
    // other change.
    setAchievementForKey("updateTime", platform.wallClock());
    // The copy must bear the version that the settings now hold, or it would never win at a load.
    saveAchievements();
    Json body{{"achievement_blob", base64::encode(statistics_.dump())}};
    if (id)
        body.set("achievement_id", *id);
    network.request({.path = API_RegisterAchievements, .body = body, .onFailure = onFailure, .onReply = onSuccess});
}

void Achievements::setAchievementForKey(std::string_view key, Json value)
{
    // A missing version counts as -1, so the first change makes it 0.
    const std::int64_t version = std::int64_t(statistics_["version"].integer(-1)) + 1;
    statistics_.set("version", version);
    // The settings' version is compared with the file's at a load, so it may only move along with
    // a file that is this player's.
    if (ownsFile_)
        settings.saveSetting(Setting::achievementsVersion, version);
    // adoptServerCopy regards a copy without this time as unstamped, so no change may leave it
    // out.
    if (!statistics_.has("updateTime"))
        statistics_.set("updateTime", platform.wallClock());
    statistics_.set(key, std::move(value));
}

void Achievements::saveAchievements()
{
    // The owner is entered even when the file isn't written, so an upload names the player too.
    statistics_.set(ownerKey, mainPlayer.id);
    if (ownsFile_)
        writeFile(storedPath(), statistics_.dump());
}

void Achievements::loadAchievements()
{
    // Anything but a JSON object gives way to an empty one, and counting starts afresh.
    const Json stored = readJsonFile(storedPath());
    statistics_ = stored.isObject() ? stored : Json::object();
}
