#pragma once

#include "features/battle/Opponents.h"
#include "model/UserCard.h"
#include "rules/Fights.h"

enum class OperationType { battle, quest };

// What the deck screen tells of a quest: the true power lies somewhere in the range.
struct QuestPower {
    std::int64_t realPower = 0;
    std::int64_t minPower = 0;
    std::int64_t maxPower = 0;
};

// One battle or quest, and once the server has decided it, its result. A plain value: the replay and the outcome each
// get a copy.
//
//     Operation{.operationType = OperationType::quest, .attackingCards = deck}.newOperation(onResult, onFailure);
struct Operation {
    // ---- What is sent.

    OperationType operationType = OperationType::quest;
    // Of a battle.
    Opponent defender{};
    // The hero's card among them.
    UserCards attackingCards{};
    std::optional<int> heroId{};

    // ---- The result.

    // Won.
    bool outcome = false;
    std::int64_t goldGain = 0;
    std::int64_t xpGain = 0;
    int levelChange = 0;
    std::optional<std::int64_t> scoreAdded{};
    std::optional<std::int64_t> leagueBonus{};
    int giftPotion = 0;
    std::int64_t giftNectar = 0;
    // The player already has it.
    std::optional<UserCard> giftCard{};
    // How many of the attacker's combos the player has made for the first time.
    int newComboCount = 0;

    // Of a battle: the defender's name, and his cards.
    std::string opponentName{};
    UserCards defendingCards{};

    // Of a quest: its number, and that of the one to be played next.
    int quest = 0;
    int nextQuest = 0;
    bool isBoss = false;
    // What the quest's made-up cards must add up to. It is the power from before the fight, changed if need be so that
    // a replay ends as `outcome` says.
    std::int64_t questPower = 0;

    std::vector<Fights::PlayedCombo> attackerComboCardData{};
    std::vector<Fights::PlayedCombo> defenderComboCardData{};
    // Nothing for a side without a hero's benefits. The defender's has only the cards.
    std::optional<Fights::HeroBenefits> attackerHeroData{};
    std::optional<Fights::HeroBenefits> defenderHeroData{};
    // From the tribes.
    std::int64_t attackBonusPower = 0;
    std::int64_t defenceBonusPower = 0;

    bool isQuest() const { return operationType == OperationType::quest; }
    bool newComboDiscovered() const { return newComboCount > 0; }
    std::vector<int> cardIds() const;
    // Of the attacker's row in the replay, after combos, hero and tribe.
    std::int64_t attackPower() const;

    // Sends it. `onSuccess` gets a copy with the result, once that has been written into the player, the quest map and
    // the day's count of wins. A failure changes nothing.
    void newOperation(std::function<void(const Operation&)> onSuccess, FailureCallback onFailure) const;

    // Both are about the player's next quest. The range is drawn anew at each call.
    static bool isBossQuest();
    static QuestPower getQuestPower();
};
