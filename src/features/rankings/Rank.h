#pragma once

#include "base/Global.h"
#include "core/Failure.h"

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

// One line of any ranking, or of the results of a past week.
struct RankedRow {
    // The player's, or the tribe's.
    int id = 0;
    std::string name{};
    // From 1. 0 if the server doesn't say.
    int place = 0;
    // What the ranking goes by: XP, progress or seeds.
    std::int64_t value = 0;

    // Only of players. The results of past weeks name the tribe, but not its id.
    int level = 0;
    int avatarId = 1;
    int tribeId = 0;
    std::string tribeName{};
};

struct Ranking {
    std::vector<RankedRow> top{};
    // Those around the player, or around his tribe.
    std::vector<RankedRow> near{};
};

// The results of one week, best first, by league id.
using LeagueWeek = std::map<int, std::vector<RankedRow>>;

// Rankings of players and tribes, and the rules of the player's league. What a ranking tells of the player himself is
// in `mainPlayer` before `onSuccess` runs. A reply that lacks anything changes nothing.
class RankModel {
public:
    using OnRanking = std::function<void(const Ranking&)>;
    // By the number of weeks that have passed since. `maxRound` is how far the server's memory reaches.
    using OnHistory = std::function<void(const std::map<int, LeagueWeek>& weeks, int maxRound)>;

    // Whoever is this high in his league at the end of the week goes up, and whoever is this low goes down.
    int leagueRising = 0;
    int leagueFalling = 9'000'000;

    // The places that win the second and the third prize of a league. The first is the winner's.
    struct PrizeRanges {
        int secondMin = 2;
        int secondMax = 10;
        int thirdMin = 11;
        int thirdMax = 50;

        void fields(auto& f)
        {
            f("second_min", secondMin);
            f("second_max", secondMax);
            f("third_min", thirdMin);
            f("third_max", thirdMax);
        }
    };
    PrizeRanges winnerRanges;

    void fetchGlobalRankings(OnRanking onSuccess, FailureCallback onFailure) const;
    // Players of the same region.
    void fetchLocalRankings(OnRanking onSuccess, FailureCallback onFailure) const;
    // By how fast they gain.
    void risingRankings(OnRanking onSuccess, FailureCallback onFailure) const;
    void fetchLeagueRanking(OnRanking onSuccess, FailureCallback onFailure) const;

    void fetchTribeRankings(OnRanking onSuccess, FailureCallback onFailure) const;
    void fetchTribeRankingsBasedOnSeeds(OnRanking onSuccess, FailureCallback onFailure) const;

    void fetchLeagueHistory(const std::vector<int>& rounds, OnHistory onSuccess, FailureCallback onFailure) const;
};

inline RankModel& Rank = globalPlace<RankModel>.object;
