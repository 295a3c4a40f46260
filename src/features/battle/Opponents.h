#pragma once

#include "base/Global.h"
#include "base/Signal.h"
#include "core/Failure.h"
#include "model/PlayerRecord.h"

// A player who may be attacked.
struct Opponent : PlayerRecord {
    enum class Status { offline, online, busy, shield };

    // Made up for a lesson. The server knows nothing of him.
    static constexpr int practiceId = -1;
    bool isPractice() const { return id == practiceId; }

    // Nothing if the list gave none that is known.
    std::optional<Status> status{};
    std::int64_t gold = 0;
    int leagueId = 0;
    int leagueRank = 0;
    std::optional<std::string> tribeName{};
    // From 1 to 4: the quarter of the list that his defence power is in, 4 being the strongest.
    int powerRating = 2;
    // From 1 to 4: the picture behind him.
    int weather = 1;
    // The player's wins against him.
    std::optional<int> attacksInToday{};
    // His power has been paid for, and is shown.
    bool isPowerVisit = false;

    // Until live battles are switched on, everybody is offline but in their lesson.
    Status shownStatus() const;

    void fields(auto& f)
    {
        PlayerRecord::fields(f);
        f("gold", gold);
        f("league_id", leagueId);
        f("league_rank", leagueRank);
        f("tribe_name", tribeName);
    }
};

// The list of opponents, what is learnt about them, and how often each has been beaten today.
class Opponents {
public:
    // If a list names none.
    static constexpr int usualScoutCost = 200;

    Opponents();

    struct List {
        // Those who are online come first.
        std::vector<Opponent> players{};
        std::int64_t scoutCost = 0;
        bool isNew = false;
    };

    // A list is served again a few times, inside the call, before the server is asked for another.
    void fetchBattleOpponent(std::function<void(const List&)> onSuccess, FailureCallback onFailure);
    // What is written into it lasts as long as the list. Null if the list has no such player, or is gone.
    Opponent* cachedOpponent(int playerId);
    void clearCachedBattleOpponents() { cachedBattleOpponents_.reset(); }

    // Takes a pushed status code. Without a list it does nothing.
    void changeStatus(int playerId, int code);
    Signal<int, Opponent::Status> statusChanged;

    // The player attacks one who is online. That is no matter of decks, but of live battles.
    Signal<const Opponent&> attackedOnline;

    // Takes the cost from the player and marks the opponent in the list. The server is told of neither.
    void scout(int playerId, std::int64_t cost, Action onSuccess, FailureCallback onFailure);
    static std::int64_t calculateScoutCost();

    // The counts are kept in a file, and end with the device's day.
    static void opponentArrayAttackInToday(std::vector<Opponent>& list);
    // One more win.
    static void setAttacksInTodayForOpponent(int playerId);
    // Nothing in the game calls it.
    static int getAttackInTodayToOpponentWithId(int playerId);

private:
    Life life_;
    std::optional<std::vector<Opponent>> cachedBattleOpponents_;
    int cachedUsageCount_ = 0;
};

inline Opponents& opponents = globalPlace<Opponents>.object;
