#pragma once

#include "rules/LiveBattles.h"
#include "server/Account.h"

// Live battles. LiveBattles.cpp answers the players, LiveBattleNews.cpp has what the battle tells them,
// LiveBattleEnd.cpp what comes of it, and LiveBattleRivals.cpp plays the computer players.
namespace standin {

struct LiveFighter {
    // A defender may be late: after a while his best cards fight without him, and he can only lose seeds.
    enum class State { awaited, here, away };

    struct Card {
        // As clients know it, with the power boost.
        Json record{};
        int round = 1;

        int id() const { return record["id"].integer(); }
        std::int64_t power() const { return record["power"].int64(); }
        bool isHero() const { return round == LiveBattles::heroRound; }

        void fields(auto& f)
        {
            f("record", record);
            f("round", round);
        }
    };

    struct Ability {
        enum class Type { power = 1, wisdom, blessing };

        Type type = Type::power;
        // As clients know them. Only power counts in the battle.
        Json benefits{};

        void fields(auto& f)
        {
            f("type", type);
            f("benefits", benefits);
        }
    };

    int id = 0;
    std::string name{};
    int tribeId = 0;
    // The main player of his side, who may be himself.
    int teamId = 0;
    State state = State::here;
    std::int64_t helpCost = 0;
    bool hasCalledForHelp = false;
    std::vector<Card> cards{};
    std::vector<Ability> abilities{};
    // Those that the battle has earned him.
    std::map<int, int> medals{};
    // He has been told how it has ended, or is no person.
    bool knowsResult = false;

    bool isHere() const { return state == State::here; }
    bool isMain() const { return id == teamId; }
    const Card* card(int cardId) const;
    const Card* cardOfRound(int round) const;
    const Ability* ability(Ability::Type type) const;
    // Of all abilities, under that name.
    std::int64_t benefit(std::string_view name) const;
    std::int64_t power() const;

    void fields(auto& f)
    {
        f("id", id);
        f("name", name);
        f("tribe_id", tribeId);
        f("team_id", teamId);
        f("state", state);
        f("help_cost", helpCost);
        f("has_called_for_help", hasCalledForHelp);
        f("cards", cards);
        f("abilities", abilities);
        f("medals", medals);
        f("knows_result", knowsResult);
    }
};

// What a computer player is going to do, or the server for somebody who stays away.
struct LiveStep {
    enum class Deed { come, help, playCard, useAbility, callForHelp, speak, leave };

    Seconds at = 0;
    int playerId = 0;
    Deed deed = Deed::come;
    // The card, the ability, or the main player whom he helps.
    int value = 0;
    // What he says.
    std::string text{};

    void fields(auto& f)
    {
        f("at", at);
        f("player_id", playerId);
        f("deed", deed);
        f("value", value);
        f("text", text);
    }
};

// It is kept for a while after its end, for those whose line to the hub was down.
struct LiveBattleRecord {
    static constexpr Sql table = "live_battles";

    int id = 0;
    Seconds startedAt = 0;
    std::optional<Seconds> lastCallAt{};
    // The attacker, the defender, and then the helpers.
    std::vector<LiveFighter> fighters{};
    std::vector<LiveStep> steps{};
    // What clients are told at the end. Null until then.
    Json result{};

    const LiveFighter& attacker() const { return fighters[0]; }
    const LiveFighter& defender() const { return fighters[1]; }
    // Whom the attacker or the defender fights.
    const LiveFighter& rivalOf(int mainPlayerId) const { return fighters[attacker().id == mainPlayerId ? 1 : 0]; }
    // Null if he takes no part.
    LiveFighter* fighter(int playerId);
    int teamOf(int playerId) const;
    std::int64_t powerOfTeam(int teamId) const;
    // For one more helper.
    bool hasRoomFor(int teamId) const;
    // From which the clocks of those who come later run.
    Seconds clockStart() const { return lastCallAt.value_or(startedAt); }
    Seconds end(const Tuning& tuning) const { return LiveBattles::end(tuning, startedAt, lastCallAt); }
    bool isOver() const { return !result.isNull(); }

    void fields(auto& f)
    {
        f("id", id);
        f("started_at", startedAt);
        f("last_call_at", lastCallAt);
        f("fighters", fighters);
        f("steps", steps);
        f("result", result);
    }
};

// While he fights, or is asked to.
bool isInLiveBattle(const Call& call, int playerId);
// The battles that he has begun or accepted, while they go on.
std::vector<LiveBattleRecord> duelsOf(const Call& call, int playerId);
std::string channelOfBattle(int battleId);

// ---- What may happen in a battle, once it has been checked. Only the first saves the battle.

LiveBattleRecord beginLiveBattle(Call& call, const Account& attacker, const Account& defender);
void joinLiveBattle(Call& call, LiveBattleRecord& battle, const Account& helper, int teamId);
void callForHelp(Call& call, LiveBattleRecord& battle, LiveFighter& caller);
// A fruit counts for that round.
void playLiveCard(Call& call, LiveBattleRecord& battle, LiveFighter& fighter, const Account& account,
                  const OwnedCard& card, int round);
// The account isn't saved.
void useAbility(Call& call, LiveBattleRecord& battle, LiveFighter& fighter, Account& account,
                LiveFighter::Ability::Type type);
// Pays everybody, and tells them. Saves all.
void settle(Call& call, LiveBattleRecord& battle);

// ---- What the battle tells.

void tellOfRequest(Call& call, const LiveBattleRecord& battle);
void tellOfCall(Call& call, const LiveBattleRecord& battle, const LiveFighter& caller);
void tellOfHelper(Call& call, const LiveBattleRecord& battle, const LiveFighter& helper);
void tellOfCard(Call& call, const LiveBattleRecord& battle, const LiveFighter& fighter, const LiveFighter::Card& card);
void tellOfAbility(Call& call, const LiveBattleRecord& battle, const LiveFighter& fighter,
                   const LiveFighter::Ability& ability);
// The battle isn't saved.
void tellResult(Call& call, LiveBattleRecord& battle);
// For a line that begins to listen to that channel: all that its player may have missed.
std::vector<Json> recallLiveBattles(Call& call, const std::string& channel);
// What a battle changes of a player's figures, as they are now.
Json describeStanding(const Call& call, const Account& account);

// ---- The computer players.

// Has those of the two who are computer players come, and fight.
void planEntrance(Call& call, LiveBattleRecord& battle, const Account& attacker, const Account& defender);
// Plays the best cards of somebody who stays away.
void planDefence(Call& call, LiveBattleRecord& battle, const Account& defender);
// Some of the caller's mates come.
void sendMates(Call& call, LiveBattleRecord& battle, const LiveFighter& caller);
void planFarewells(Call& call, LiveBattleRecord& battle);
// Somebody who is still in the battle's chat answers what a person has said there.
void answerInBattle(Call& call, const std::string& channel, const std::string& sender, const std::string& text);
// Does whatever has fallen due. Says whether there was anything.
bool takeSteps(Call& call, LiveBattleRecord& battle);

} // namespace standin
