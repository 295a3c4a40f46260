#pragma once

#include "features/battle/Operation.h"
#include "features/cards/CardPicker.h"

// The card picker of a fight: four cards and a hero, with their power set against the enemy's.
class DeckPicker : public CardPicker {
public:
    struct Options {
        Size size{};
        Action onAttack{};
    };

    explicit DeckPicker(const Options& options);

    // The enemy's power, and the deck's.
    FigureRow& opStat;
    FigureRow& totalPower;

    // Whom the deck is for. Without an opponent there is no attack.
    void setQuest(const QuestPower& power, bool isBoss);
    void setOpponent(const std::optional<Opponent>& opponent);
    // Lists the player's free cards as they are now, with none of them chosen.
    void offerCards();

    // For the tutorial: a hero who is in the next deck whatever the player's level, or 0.
    int presetHero = 0;

    // With the chosen cards and the hero filled in.
    Operation operation() const;
    std::int64_t power() const;
    const QuestPower& questPower() const { return questPower_; }
    // A hero doesn't fight alone.
    bool hasFighters() const { return !chosen().empty(); }

private:
    void showEnemy(const std::string& caption, const std::string& value, Color color);
    void updateSelectedCardsPowerLabel();

    bool usesHeroes() const;

    std::string descriptionKey_;
    QuestPower questPower_;
};
