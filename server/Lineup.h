#pragma once

#include "rules/Fights.h"
#include "server/Account.h"

namespace standin {

// Cards of one player that fight together, and what they are worth with combos, hero and tribe.
struct Lineup {
    // The hero's card among them.
    std::vector<int> cardIds{};
    // Nothing if no hero fights.
    std::optional<HeroAttributes> hero{};
    Fights::Strength strength{};
    // As the deck screen shows it: without combos and the hero's help.
    std::int64_t shownPower = 0;

    std::int64_t power() const { return strength.total; }
};

// Nothing unless that card is a hero's.
std::optional<HeroAttributes> heroAttributes(const Call& call, const Account& account, const OwnedCard& card);

// `support` is the military building that helps: the offensive or the defensive one.
Lineup lineUp(const Call& call, const Account& account, std::vector<int> cardIds, BuildingType support);

// Both take the four strongest free fruits, rested or not, and the active hero. The defence is what a scout sees, and
// what fights.
Lineup bestAttack(const Call& call, const Account& account);
Lineup defenceOf(const Call& call, const Account& account);

} // namespace standin
