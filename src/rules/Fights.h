#pragma once

#include "data/CardComboData.h"
#include "rules/Heroes.h"

// What a deck is worth in a battle or a quest. Every hit takes as much from the one card as from the other, so the
// greater total wins, and the attacker wins a tie.
namespace Fights {

// A card, and its power after a combo or the hero has raised it.
struct RaisedCard {
    int id = 0;
    std::int64_t power = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("power", power);
    }
};

struct PlayedCombo {
    int id = 0;
    std::vector<RaisedCard> cards{};
    // In percent, and the number in the name of its seal's picture.
    int benefit = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("cards", cards);
        f("benefit", benefit);
    }
};

struct HeroBenefits {
    std::vector<RaisedCard> affectedCardsInfo{};
    // For all cards together; the last is in seconds.
    std::int64_t powerBenefit = 0;
    std::int64_t goldBenefit = 0;
    std::int64_t cooldownBenefit = 0;

    void fields(auto& f)
    {
        f("cards", affectedCardsInfo);
        f("power_benefit", powerBenefit);
        f("gold_benefit", goldBenefit);
        f("cooldown_benefit", cooldownBenefit);
    }
};

struct Fighter {
    int id = 0;
    int baseId = 0;
    // With the power boost, and without. Combos look at the latter.
    std::int64_t power = 0;
    std::int64_t unboostedPower = 0;
};

struct Deck {
    // The hero's card is one of them.
    std::vector<Fighter> cards{};
    HeroAttributes hero{};
    // What may be spent on combos.
    int potion = 0;
    // What the tribe's military building adds. It fights as one more card.
    std::int64_t bonusPower = 0;
};

struct Strength {
    std::vector<PlayedCombo> combos{};
    int potionUsed = 0;
    // Its cards and its power only; empty without a hero.
    HeroBenefits hero{};
    std::int64_t bonusPower = 0;
    // Never less than the deck screen's figure, which has the tribe's bonus but neither combos nor the hero's help.
    std::int64_t total = 0;
};

// Plays the best combos that the potion pays for, no card in two of them; then the hero raises all the other cards.
Strength strength(const Tuning& tuning, const Catalogue& catalogue, const Table<CardCombo>& combos, const Deck& deck);

// For a win, before the hero's blessing and any boost.
struct Reward {
    std::int64_t gold = 0;
    std::int64_t xp = 0;
    int nectar = 0;
    int potion = 0;
};

// What a fight teaches grows with the player's level, but only up to some level: from there on each takes longer.
int experienceLevel(int playerLevel);
// The level of the card that a player is given on reaching this level.
int giftRarity(int playerLevel);

// What the hero adds to a card of that power, what his blessing adds to that gold, and what his wisdom takes off a rest
// of so many seconds.
std::int64_t powerBenefit(const Tuning& tuning, const HeroAttributes& hero, std::int64_t power);
std::int64_t goldBenefit(const Tuning& tuning, const HeroAttributes& hero, std::int64_t gold);
std::int64_t cooldownBenefit(const Tuning& tuning, const HeroAttributes& hero, std::int64_t rest);

// In gold. `q` is the server's counter.
std::int64_t scoutCost(const Tuning& tuning, std::int64_t q);

} // namespace Fights
