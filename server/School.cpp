#include "server/School.h"

#include "core/Endpoints.h"

namespace standin {

namespace {

// Rooms that are no tribe have ids below 0.
constexpr int schoolRoom = -1;

Answer coach(Call& call, Account& account)
{
    const auto wanted = call.body["make_me_coach"].asBoolean();
    if (!wanted)
        return Refusal{ErrorCode::Inconsistency};
    if (*wanted && account.level < call.tuning.UnlockLevel_School)
        return Refusal{ErrorCode::LevelTooLow, {call.tuning.UnlockLevel_School}};
    account.isCoach = *wanted;
    return {{"coach_status", account.isCoach}, {"coaching", describeCoaching(account)}};
}

} // namespace

Json describeCoaching(const Account& account)
{
    Json coaching{{"trained_players", account.trainedPlayers}};
    return account.isCoach ? coaching.set("tribe_id", schoolRoom) : coaching;
}

void addSchool(Routes& routes)
{
    routes.post(API_TribeCoach, withAccount(coach));
}

} // namespace standin
