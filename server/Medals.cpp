/*
 * Works out from an account's totals which medals are due, and raises the counts in its profile to
 * match. The account is changed in memory only, so the caller has to save it.
 */
#include "server/Medals.h"

#include "core/Tuning.h"
#include "data/ProfileTables.h"
#include "server/Catalogue.h"

namespace standin {

namespace {

// A share of wins says nothing before so many battles.
constexpr int fewestBattles = 50;

// Compares by multiplying, so no fraction is lost: 30 wins in 50 battles reach 60 percent, as 3000
// >= 50 * 60. The 64-bit products can't overflow.
bool winsAtLeast(const Account& account, int percent)
{
    const std::int64_t battles = std::int64_t(account.wonBattles) + account.lostBattles;
    return battles >= fewestBattles && account.wonBattles * std::int64_t(100) >= battles * percent;
}

} // namespace

std::map<int, int> awardMedals(const Call& call, Account& account)
{
    const Tuning& tuning = call.tuning;
    // Whole-number division gives one medal for each full set, so 25 wins at 10 a medal make 2.
    // The yes-or-no medals count as 1 or 0.
    const std::pair<int, int> earned[] = {
        {MedalId::FruitEater, account.liveBattles / tuning.LIVE_BATTLE_LORD_COUNT},
        {MedalId::WarMaster, winsAtLeast(account, tuning.WAR_MASTER_WON_RATIO)},
        {MedalId::Commander, winsAtLeast(account, tuning.COMMANDER_WON_RATIO)},
        {MedalId::Collectionair, account.collection.size() >= catalogue().baseCards.size()},
        {MedalId::Legend, account.wonLeagues / tuning.LEAGUE_WON_COUNT},
    };
    std::map<int, int> awarded;
    std::map<int, int>& owned = account.profile.medals;
    // A count only ever rises. A share of wins that has dropped again takes no medal away, and a
    // medal already held at that count isn't reported.
    for (const auto& [medal, count] : earned)
        if (count > (owned.contains(medal) ? owned[medal] : 0))
            awarded[medal] = owned[medal] = count;
    return awarded;
}

} // namespace standin
