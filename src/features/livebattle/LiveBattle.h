#pragma once

#include "model/UserCard.h"
#include "rules/LiveBattles.h"

// What this player knows of one live battle: who takes part, what has been played, what it is worth, and what the clock
// says. It draws nothing and sends nothing.
//
// News of a battle comes in any order, some of it twice, and some before the player has entered. So every card, helper
// and ability has its name and counts once, and whatever can be worked out is never stored.
class LiveBattle {
public:
    enum class AbilityType { Power = 1, Wisdom, Blessing };

    struct Participant {
        int id = 0;
        std::string name{};
        // The main player of his side.
        int teamId = 0;
    };

    struct PlayedCard {
        UserCard card{};
        int playerId = 0;
        int teamId = 0;
        // 5 for a hero.
        int round = 1;
        // The server has told of it, so it stands whatever becomes of the request that sent it.
        bool isConfirmed = false;
    };

    struct Ability {
        int ownerId = 0;
        int teamId = 0;
        AbilityType type = AbilityType::Power;
        // Of its kind: power for the side, seconds of rest, or a factor for the gold.
        double benefit = 0;
        // What the power ability has added to each card.
        std::map<int, std::int64_t> raisedCards{};
    };

    // `playerId` is the one who looks at it.
    LiveBattle(int id, int playerId) : id(id), playerId(playerId) {}

    const int id;
    const int playerId;
    // Played on this device alone: nothing of it reaches the server, and nothing comes of it.
    bool isPractice() const { return id < 0; }
    // From here until `enter`, nobody knows whose side the player is on.
    int ownerTeamId = 0;
    int mainEnemyId = 0;
    std::string mainEnemyName{};
    std::string mainFriendName{};
    bool cameForHelp = false;
    std::int64_t helpCost = 0;
    // The server has told how it ended.
    bool isFinished = false;

    // ---- The clock. All times are the server's.

    void start(const Tuning& tuning, Seconds at);
    // A main player has called his tribe, which each may do once. The present round and those to come begin their time
    // anew. Says whether it is news.
    bool callForHelp(const Tuning& tuning, int ownerId, Seconds at);
    bool hasCalledForHelp(int ownerId) const { return callers_.contains(ownerId); }
    // While a lesson speaks, the clock stands still.
    void postpone(Seconds by);

    // The round whose clock runs, from 1. Nothing once the last one is over.
    std::optional<int> round(Seconds now) const;
    Seconds secondsLeft(Seconds now) const;
    Seconds end() const { return roundEnds_.back(); }
    // It is over, and the player has played nothing for it.
    bool isMissed(int round, Seconds now) const;
    // Until when help may be asked for.
    Seconds helpEnd = 0;

    // ---- What happens. Each says whether that is news.

    bool join(const Participant& participant);
    bool play(const PlayedCard& card);
    // For a practice: a card that nobody owns.
    void playMadeUp(int playerId, int teamId, int round, int baseId, std::int64_t power);
    bool use(const Ability& ability);

    // The round for which the player's next card counts: the present one, or a later one if he plays ahead.
    std::optional<int> nextRound(Seconds now) const;
    // The server has refused his card. Its round stays lost.
    void takeBack(int cardId);

    // ---- What it comes to.

    // Who has come to help, and the mate whom the player helps himself. The two opponents of a duel aren't among them.
    std::vector<Participant> helpers(bool isOwn) const;
    const std::vector<PlayedCard>& cards() const { return cards_; }
    const std::vector<Ability>& abilities() const { return abilities_; }

    bool isOwnSide(int teamId) const { return teamId == ownerTeamId; }
    std::vector<PlayedCard> cardsOf(int participantId) const;
    // What he has played in that round, or null. Good until the battle changes.
    const PlayedCard* cardOf(int participantId, int round) const;
    bool hasHero(int participantId) const;
    // With what heroes have added.
    std::int64_t powerOf(const PlayedCard& played) const;
    std::int64_t powerOfParticipant(int participantId) const;
    std::int64_t powerOfSide(bool isOwn) const;

private:
    LiveBattles::RoundEnds roundEnds_{};
    // Up to which the player has used his rounds, be it for cards that were refused.
    int lastRound_ = 0;
    std::set<int> callers_;
    Seconds lastCall_ = 0;
    std::vector<Participant> participants_;
    std::vector<PlayedCard> cards_;
    std::vector<Ability> abilities_;
};
