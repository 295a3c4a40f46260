#pragma once

#include "base/Global.h"
#include "base/Signal.h"
#include "features/livebattle/LiveBattle.h"

struct Opponent;

// A call to a live battle, which the player may follow for a short while: somebody attacks him, or a mate wants help.
struct BattleTicket {
    enum class Type { attack, help };

    Type ticketType = Type::attack;
    int battleId = 0;
    // The attacker, or the mate.
    int callerId = 0;
    std::string callerName{};
    // The attacker's.
    std::string callerTribe{};
    // For help: whom the mate fights.
    int mainEnemyId = 0;
    std::string mainEnemyName{};
    // By the server's clock.
    Seconds recivedTime = 0;
    // The server has been told that the player can see it. Only an attack needs that.
    bool isAcknowledged = false;

    // Made up for a lesson, and leads nowhere.
    bool isTutorial() const { return battleId <= 0; }
    // The same call, perhaps heard of twice.
    bool isSameAs(const BattleTicket& other) const
    {
        return battleId == other.battleId && ticketType == other.ticketType && callerId == other.callerId;
    }
};

// The live battles that the player hears of, the calls to them, and all that he sends to the server in them. Views draw
// what it keeps. They change nothing themselves, and need no news that came before them.
class LiveBattleManager {
public:
    LiveBattleManager();

    // Null if nothing has been heard of it. It stays in its place until another account is loaded.
    LiveBattle* find(int battleId);
    // The one on the board.
    LiveBattle* current() { return find(currentId_); }
    // With the id of the battle that has changed, in whatever way.
    Signal<int> changed;
    // A load has replaced what the last results brought, unless it knew of them. The server repeats those that it
    // didn't.
    void hearResultsAgain();
    // Another account comes.
    void reset();
    // Ends with the account.
    Life life;

    // ---- Ways to the board. If the server refuses, the player is told why.

    void accept(const BattleTicket& ticket);
    // Puts a battle on the board that the caller is about to open.
    void begin(LiveBattle& battle, Seconds createdAt);
    // The same with a practice against a made-up enemy, in place of the last one.
    LiveBattle& beginPractice(const std::string& enemyName, Seconds createdAt);
    // As if it had never been.
    void forget(int battleId) { battles_.erase(battleId); }

    // ---- Calls to battles. Only attacks wait while the player is on the board; none outlasts its time.

    std::vector<BattleTicket> tickets() const;
    void addTicket(BattleTicket ticket);
    void removeTickets();
    Signal<> ticketsChanged;
    Seconds lifeOf(const BattleTicket& ticket) const;
    // While a lesson speaks of its tickets, their time stands still.
    void pauseTickets();

    // ---- What the player does on the board. The battle changes at once, and back if the server refuses.

    // For the next round, or as the hero that it is.
    void sendSelectedCardToBattle(int cardId);
    void requestHelp(FailureCallback onFailure);
    void triggerHeroAbility(int heroId, LiveBattle::AbilityType type, Action onSuccess, FailureCallback onFailure);
    // No result has come in time, so he goes home.
    void giveUp();

    // ---- For those who bring the server's news.

    // Makes the battle when it is first heard of.
    LiveBattle& battleWithId(int battleId);
    // A main player's call has been granted: the player's own, or another's.
    void takeCallForHelp(LiveBattle& battle, int ownerId, Seconds at);

private:
    void attackTo(const Opponent& opponent);
    void enter(LiveBattle& battle, Seconds createdAt);
    // One in which the player is a main player himself.
    void enterDuel(int battleId, int enemyId, const std::string& enemyName, std::int64_t helpCost, Seconds createdAt);
    void acceptAttack(const BattleTicket& ticket);
    void acceptHelp(const BattleTicket& ticket);
    FailureCallback closeIfRefused(const BattleTicket& ticket, const std::string& title);
    void acknowledgeTickets();
    void takeRefusal(int battleId, int cardId, const Failure& failure);

    Life life_;
    std::map<int, LiveBattle> battles_;
    int currentId_ = 0;
    // Also those whose time is over, for the server may tell of them again.
    std::vector<BattleTicket> tickets_;
    std::optional<Seconds> pausedAt_;
};

inline LiveBattleManager& battleManager = globalPlace<LiveBattleManager>.object;
