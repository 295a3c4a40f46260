#include "base/Codecs.h"
#include "core/Endpoints.h"
#include "data/BaseAchievements.h"
#include "server/Account.h"

namespace standin {

namespace {

constexpr std::size_t longestBlob = 16'000;

bool isAchievement(int id)
{
    static const auto table = builtInTable<Achievement>();
    return table.contains(id);
}

// Clients repeat a registration until one is confirmed.
Answer registerAchievement(Call& call, Account& account)
{
    const std::string blob = call.body["achievement_blob"].text();
    if (blob.size() > longestBlob || !base64::decode(blob))
        return Refusal{ErrorCode::Inconsistency};
    if (!blob.empty())
        account.achievementsBlob = blob;

    if (call.body.has("achievement_id")) {
        const int id = call.body["achievement_id"].integer();
        if (!isAchievement(id))
            return Refusal{ErrorCode::Inconsistency};
        if (std::ranges::count(account.achievements, id) == 0)
            account.achievements.push_back(id);
    }
    return {};
}

} // namespace

void addAchievements(Routes& routes)
{
    routes.post(API_RegisterAchievements, withAccount(registerAchievement));
}

} // namespace standin
