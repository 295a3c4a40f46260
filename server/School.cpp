#include "server/School.h"

#include "core/Endpoints.h"

namespace standin {

namespace {

// Rooms that are no tribe have ids below 0.
constexpr int schoolRoom = -1;

struct Trainee {
    static constexpr Sql table = "trainees";
    static constexpr Sql indexes[] = {"trainer_id", "player_id"};

    int id = 0;
    int trainerId = 0;
    int playerId = 0;
    Seconds since = 0;
    // 0 until he has finished.
    Seconds finishedAt = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("trainer_id", trainerId);
        f("player_id", playerId);
        f("since", since);
        f("finished_at", finishedAt);
    }
};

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

std::vector<Account> traineesOf(const Call& call, const Account& trainer)
{
    std::vector<Account> players;
    for (const Trainee& trainee : call.database.where<Trainee>("trainer_id", trainer.id))
        if (trainee.finishedAt == 0)
            if (auto player = call.database.find<Account>(trainee.playerId))
                players.push_back(std::move(*player));
    return players;
}

void addSchool(Routes& routes)
{
    routes.post(API_TribeCoach, withAccount(coach));
}

} // namespace standin
