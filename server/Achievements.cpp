#include "server/Achievements.h"

#include "base/Codecs.h"
#include "core/Endpoints.h"
#include "core/Tuning.h"
#include "data/BaseAchievements.h"

namespace standin {

namespace {

constexpr std::size_t longestBlob = 16'000;

// The server gives these by itself.
constexpr int notForAsking[] = {AchievementId::Invitation, AchievementId::Instagram, AchievementId::QuestMapFinished};
constexpr int levelSet = 9;

// Only the client counts, so it is believed in all that the account doesn't tell.
bool mayRegister(const Account& account, int id)
{
    static const auto table = builtInTable<Achievement>();
    const Achievement* achievement = findRow(table, id);
    if (!achievement || std::ranges::count(notForAsking, id) > 0)
        return false;
    const bool isForLevel = achievement->baseAchievementsSet == levelSet || achievement->taskSet == "TaskLevel";
    return !isForLevel || account.level >= achievement->limit;
}

// Clients repeat a registration until one is confirmed.
Answer registerAchievement(Call& call, Account& account)
{
    const std::string blob = call.body["achievement_blob"].text();
    if (blob.size() > longestBlob || !base64::decode(blob))
        return Refusal{ErrorCode::Inconsistency};
    if (!blob.empty())
        account.achievementsBlob = blob;

    if (!call.body.has("achievement_id"))
        return {};
    const int id = call.body["achievement_id"].integer();
    if (!mayRegister(account, id))
        return Refusal{ErrorCode::Inconsistency};
    grantAchievement(call, account, id);
    // Also for a repeat: the reply that first told of the gold may have been lost.
    return call.tuning.ACHIEVEMENTS_REWARDS.contains(id) ? Answer{{"gold", account.gold}} : Answer();
}

} // namespace

void grantAchievement(const Call& call, Account& account, int id)
{
    if (std::ranges::count(account.achievements, id) > 0)
        return;
    account.achievements.push_back(id);
    if (const std::int64_t* gold = findRow(call.tuning.ACHIEVEMENTS_REWARDS, id))
        account.gold += *gold;
}

void addAchievements(Routes& routes)
{
    routes.post(API_RegisterAchievements, withAccount(registerAchievement));
}

} // namespace standin
