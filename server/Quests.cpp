/*
 * Plays one battle on the quest map. The attack is mustered, or refused on the spot, then its
 * power is held against the station's, and the outcome is settled and told to the client with the
 * counters that have moved on.
 */
#include "rules/Quests.h"

#include "core/Endpoints.h"
#include "server/Attack.h"
#include "server/Captcha.h"
#include "server/Tutorial.h"

namespace standin {

namespace {

Answer quest(Call& call, Account& account)
{
    Attack attack(call, account);
    if (const auto refusal = attack.muster())
        return *refusal;

    // Kept from before the counter moves on, since the reward, the boss flag and the finished map
    // all concern the station just played.
    const int number = account.totalQuests;
    // Equal power wins. A battle that he must lose is lost whatever his power, which isn't even
    // asked for then.
    const bool isWon =
        !mustLoseQuest(call, account) && attack.power() >= Quests::power(call.tuning, number, account.level, account.q);
    Json reply = attack.settle(isWon, isWon ? Quests::reward(call.tuning, number, account.level) : Fights::Reward{});

    account.totalQuests = Quests::next(call.tuning, number, isWon);
    // A station that is played again after a lost boss quest doesn't make that boss much stronger.
    account.q = std::max(account.q, Quests::counterAt(account.totalQuests));
    if (isWon && number == Quests::totalWorldsLevelNumbers)
        account.achievements.push_back(Quests::mapFinishedAchievement);

    return reply.set("boss_mode", Quests::isBoss(call.tuning, number))
        .set("total_quests", account.totalQuests)
        .set("q", account.q);
}

} // namespace

void addQuests(Routes& routes)
{
    routes.post(API_Quest, behindCaptcha(withAccount(quest)));
}

} // namespace standin
