/*
 * Runs the school, in which online trainers teach computer players for gold. At each look, train
 * goes through the trainers online, lets one trainee at most finish whose time is up, and fills
 * the free places. Finishing adds to the trainer's total, and each full round of trainees pays
 * him. The Trainee rows tie the two together and outlast the training, so nobody is taught twice.
 */
#include "server/School.h"

#include "base/Strings.h"
#include "core/Toolbox.h"
#include "core/Tuning.h"
#include "features/tribe/TribeEndpoints.h"
#include "rules/Rewards.h"
#include "server/ComputerPlayers.h"
#include "server/Inbox.h"
#include "server/Presence.h"

namespace standin {

namespace {

constexpr Seconds pauseBetweenLooks = 5;
// The first trainee of all is quick, so that his trainer soon sees what it is about.
constexpr Seconds firstTraining = 3 * minute;
// In minutes, to be multiplied by the trainer's level in enrol: 60 to 300 means one to five hours
// at level 1, two to ten at level 2.
constexpr int shortestTraining = 60;
constexpr int longestTraining = 300;
constexpr int mostCandidates = 100;

// A computer player who is or was at school. Its id is his.
struct Trainee {
    static constexpr Sql table = "trainees";
    static constexpr Sql indexes[] = {"trainer_id"};

    int id = 0;
    // 0 once he has finished.
    int trainerId = 0;
    Seconds since = 0;
    Seconds until = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("trainer_id", trainerId);
        f("since", since);
        f("until", until);
    }
};

// A weak player who has never been to school.
int findTrainee(Call& call)
{
    // The weakest come first, and a row in trainees rules a player out even after he has finished.
    // If every candidate has one, a newcomer is made and saved before his id is read.
    for (const Account& player :
         call.database.select<Account>("WHERE is_computer = 1 ORDER BY xp LIMIT ?", mostCandidates))
        if (!call.database.find<Trainee>(player.id))
            return player.id;
    Account newcomer =
        makeComputerPlayer(call, call.random, inventName(call, call.random, call.random.chance(0.5)), weakestDeck);
    call.database.save(newcomer);
    return newcomer.id;
}

// The higher the trainer has risen, the more he is paid for them, and the longer they take.
void enrol(Call& call, const Account& trainer, bool isQuick)
{
    const int level = Rewards::getLevelOfTrainerProgression(call.tuning, trainer.trainedPlayers);
    const Seconds length =
        isQuick ? firstTraining : minute * level * call.random.between(shortestTraining, longestTraining);
    // Saved at once, so that the next findTrainee of the same look passes him over.
    Trainee trainee{findTrainee(call), trainer.id, call.now, call.now + length};
    call.database.save(trainee);
}

void rewardTrainer(Call& call, Account& trainer)
{
    // finish calls this only when the total is a multiple of the maximum, so nothing is lost in
    // the division: with a maximum of 5, the tenth trainee completes level 2. Saving the gold is
    // left to finish.
    const int level = trainer.trainedPlayers / call.tuning.Maximum_Trainees_Per_Level;
    const std::int64_t gold = Rewards::trainerReward(call.tuning, level);
    trainer.gold += gold;
    const std::string amount = Toolbox::stringThousandCommaSeperated(gold);
    leaveMessage(call, trainer.id,
                 {.kind = InboxKind::Note,
                  .text = concat("All your trainees of level ", level, " have finished. ", amount, " gold for you!"),
                  .textFa = Toolbox::convertEnglishNumberToPersian(
                      concat("همه شاگردهای سطح ", level, " درسشون تموم شد. ", amount, " طلا مزد تو!"))});
}

void finish(Call& call, Account& trainer, Trainee& trainee)
{
    trainee.trainerId = 0;
    call.database.save(trainee);
    // The total and the reward come before the save and the message, so that both hold the new
    // gold.
    if (++trainer.trainedPlayers % call.tuning.Maximum_Trainees_Per_Level == 0)
        rewardTrainer(call, trainer);
    call.database.save(trainer);
    call.publish(channelOf(trainer.id),
                 {{"push_message_type", "trainee_trained"},
                  {"trainee_name", call.database.find<Account>(trainee.id).value_or(Account()).name},
                  {"time_length", trainee.until - trainee.since},
                  {"player_gold", trainer.gold}});
}

// While a trainer is away his trainees wait for him, and then finish one after the other.
void train(Call& call, Seconds)
{
    for (Account& trainer : peopleOnline(call)) {
        if (!trainer.isCoach)
            continue;
        auto trainees = call.database.where<Trainee>("trainer_id", trainer.id);
        const auto done =
            std::ranges::find_if(trainees, [&call](const Trainee& trainee) { return trainee.until <= call.now; });
        if (done != trainees.end()) {
            finish(call, trainer, *done);
            // Only now, since finish works on the element itself. The shorter list frees his place
            // for the loop below.
            trainees.erase(done);
        }
        // finish has already raised the total, so this holds only for a trainer with neither
        // trainees nor a past. std::exchange then gives the quick training to the first one
        // enrolled and to no other.
        bool isQuick = trainees.empty() && trainer.trainedPlayers == 0;
        for (int places = call.tuning.Maximum_Trainees_Per_Level - int(trainees.size()); places > 0; --places)
            enrol(call, trainer, std::exchange(isQuick, false));
    }
}

Answer coach(Call& call, Account& account)
{
    const auto wanted = call.body["make_me_coach"].asBoolean();
    if (!wanted)
        return Refusal{ErrorCode::Inconsistency};
    // The level matters only to those who want to begin. Stopping is possible at any.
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

bool seesSchool(const Account& account)
{
    return account.isCoach || account.tribeId == 0;
}

std::vector<Account> traineesOf(const Call& call, const Account& trainer)
{
    std::vector<Account> players;
    // Those who have finished have trainerId 0 and don't turn up here. A trainee without an
    // account is left out.
    for (const Trainee& trainee : call.database.where<Trainee>("trainer_id", trainer.id))
        if (auto player = call.database.find<Account>(trainee.id))
            players.push_back(std::move(*player));
    return players;
}

void addSchool(Routes& routes)
{
    routes.post(API_TribeCoach, withAccount(coach));
    routes.habit("train", pauseBetweenLooks, train);
}

} // namespace standin
