/*
 * Works out what a deck is worth, and the hero benefits, experience levels, gifts and scouting
 * prices around a fight. `strength` sets the fruit cards apart, lets `bestCombos` search for the
 * split into combos with the largest gain, then applies the hero to the powers that the combos
 * leave. `bestCombos` calls itself on the cards outside each combo with the potion that is left,
 * and `make` decides with `follows` whether a group fits a combo's row.
 */
#include "rules/Fights.h"

#include "core/Tuning.h"
#include "rules/Amounts.h"

#include <set>

namespace Fights {

namespace {

// However wise the hero, his cards need some rest.
constexpr double largestRestShare = 0.75;

// Points into the deck and the catalogue, so it must not outlive the call to `strength` that
// builds it.
struct Candidate {
    const Fighter* fighter;
    const BaseCard* kind;
    ComboType series;
};
using Candidates = std::vector<Candidate>;

ComboType seriesOf(FruitCategory category)
{
    return category == FruitCategory::Monster   ? ComboType::Monster
           : category == FruitCategory::Crystal ? ComboType::Crystal
                                                : ComboType::Regular;
}

// `value` and `limit` give a card's level, fruit or power, and the highest that it could have.
bool follows(ComboRule rule, const Candidates& cards, const auto& value, const auto& limit)
{
    // A set drops duplicates, so its size tells whether the values agree or differ, and its ends
    // are the lowest and the highest.
    std::set<std::int64_t> values;
    for (const Candidate& card : cards)
        values.insert(value(card));
    const bool allDiffer = values.size() == cards.size();
    switch (rule) {
    case ComboRule::NoMatter: return true;
    case ComboRule::Same: return values.size() == 1;
    case ComboRule::Different: return allDiffer;
    case ComboRule::Max: return std::ranges::all_of(cards, [&](auto& card) { return value(card) >= limit(card); });
    // The order of the cards doesn't matter: levels 3, 5 and 4 all differ and span 5 - 3 = 2, one
    // less than the three cards.
    case ComboRule::Sequential: return allDiffer && *values.rbegin() - *values.begin() == std::ssize(cards) - 1;
    }
    return false;
}

// Both counts are needed: the first demands enough cards of the combo's series, the second leaves
// no room for a card of another. Fruit is passed as its own limit, so the rule Max holds whatever
// the fruit.
bool make(const CardCombo& combo, const Candidates& cards)
{
    const auto level = [](const Candidate& card) { return card.kind->rarity; };
    const auto topLevel = [](const Candidate& card) { return card.kind->maxLevel; };
    const auto fruit = [](const Candidate& card) { return card.kind->fruitId; };
    const auto power = [](const Candidate& card) { return card.fighter->unboostedPower; };
    const auto topPower = [](const Candidate& card) { return card.kind->powerLimit; };
    return std::ranges::count(cards, combo.type, &Candidate::series) == combo.count &&
           std::ssize(cards) == combo.count && follows(combo.level, cards, level, topLevel) &&
           follows(combo.fruit, cards, fruit, fruit) && follows(combo.power, cards, power, topPower);
}

struct ComboChoice {
    std::vector<PlayedCombo> combos{};
    int cost = 0;
    std::int64_t gain = 0;
};

// Tries every way, which for four cards is few.
ComboChoice bestCombos(const Tuning& tuning, const Table<CardCombo>& combos, const Candidates& cards, int potion)
{
    ComboChoice best;
    // Each bit stands for a card: 5 is binary 101 and puts cards 0 and 2 inside. Starting at 1
    // skips the empty group, so each deeper call has fewer cards and the search ends.
    for (unsigned subset = 1; subset < 1U << cards.size(); ++subset) {
        Candidates inside;
        Candidates outside;
        for (std::size_t i = 0; i < cards.size(); ++i)
            (subset >> i & 1 ? inside : outside).push_back(cards[i]);

        for (const auto& [id, combo] : combos) {
            const auto cost = timesRoundedUp(combo.cost, tuning.Combo_Cost_Modifier);
            if (cost > potion || !make(combo, inside))
                continue;
            ComboChoice choice = bestCombos(tuning, combos, outside, potion - int(cost));
            choice.cost += int(cost);
            PlayedCombo& played = choice.combos.emplace_back(PlayedCombo{.id = id, .benefit = combo.benefit});
            for (const Candidate& card : inside) {
                const std::int64_t gain = wholeAmount(double(card.fighter->power) * combo.benefit / 100);
                played.cards.push_back({card.fighter->id, card.fighter->power + gain});
                choice.gain += gain;
            }
            // Only a larger gain replaces the best, so of equal choices the first found stays,
            // even if a later one needs less potion.
            if (choice.gain > best.gain)
                best = std::move(choice);
        }
    }
    return best;
}

std::int64_t powerAfter(const std::vector<PlayedCombo>& combos, const Fighter& fighter)
{
    for (const PlayedCombo& combo : combos)
        for (const RaisedCard& card : combo.cards)
            if (card.id == fighter.id)
                return card.power;
    return fighter.power;
}

} // namespace

Strength strength(const Tuning& tuning, const Catalogue& catalogue, const Table<CardCombo>& combos, const Deck& deck)
{
    std::int64_t plain = 0;
    Candidates fruits;
    // Heroes and cards that the catalogue lacks count with their plain power but take no part in
    // combos or the hero's help.
    for (const Fighter& fighter : deck.cards) {
        plain += fighter.power;
        if (const BaseCard* kind = catalogue.baseCardWithId(fighter.baseId); kind && !kind->isHero)
            fruits.push_back({&fighter, kind, seriesOf(catalogue.categoryOf(*kind))});
    }

    const ComboChoice choice = bestCombos(tuning, combos, fruits, deck.potion);
    Strength result{.combos = choice.combos, .potionUsed = choice.cost, .bonusPower = deck.bonusPower};

    for (const Candidate& card : fruits) {
        const std::int64_t power = powerAfter(result.combos, *card.fighter);
        if (const std::int64_t gain = powerBenefit(tuning, deck.hero, power)) {
            result.hero.affectedCardsInfo.push_back({card.fighter->id, power + gain});
            result.hero.powerBenefit += gain;
        }
    }

    // `plain` already holds each card's own power, so only increases are added. With a hero's card
    // of 100, a fruit of 200, a combo gain of 20, a hero's share of 0.1 on those 220 and a bonus
    // of 50, this is 300 + 20 + 22 + 50 = 392.
    result.total = plain + choice.gain + result.hero.powerBenefit + result.bonusPower;
    return result;
}

int experienceLevel(int playerLevel)
{
    return std::min(playerLevel, 12);
}

int giftRarity(int playerLevel)
{
    // One level more from each of these on.
    constexpr int steps[] = {5, 10, 20, 30, 45, 60};
    // Level 12 has passed 5 and 10, so its gift has level 1 + 2 = 3.
    return 1 + int(std::ranges::count_if(steps, [playerLevel](int step) { return playerLevel >= step; }));
}

std::int64_t powerBenefit(const Tuning& tuning, const HeroAttributes& hero, std::int64_t power)
{
    return wholeAmount(double(power) * Heroes::share(tuning, hero.powerValue, tuning.Hero_Benefit_PowerMaxMultiplier));
}

std::int64_t goldBenefit(const Tuning& tuning, const HeroAttributes& hero, std::int64_t gold)
{
    return wholeAmount(double(gold) *
                       Heroes::share(tuning, hero.blessingValue, tuning.Hero_Benefit_BlessingMaxMultiplier));
}

std::int64_t cooldownBenefit(const Tuning& tuning, const HeroAttributes& hero, std::int64_t rest)
{
    const double share = Heroes::share(tuning, hero.wisdomValue, tuning.Hero_Benefit_WisdomMaxMultiplier);
    // At a share of 0.9, a rest of 1000 seconds still loses only 750.
    return wholeAmount(double(rest) * std::min(share, largestRestShare));
}

std::int64_t scoutCost(const Tuning& tuning, std::int64_t q)
{
    // The maximum holds for the part that grows with `q`; the base comes on top, so the price can
    // reach the sum of both.
    return wholeAmount(std::min<double>(double(q) * tuning.Scout_CostRelCoef, tuning.Scout_CostMax) +
                       tuning.Scout_CostBase);
}

} // namespace Fights
