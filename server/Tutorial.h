#pragma once

#include "server/Account.h"

// Where a player stands in the tutorial, and what its lessons need of the server.
//
// Players are in groups that learn in different ways. An account's `switches` say which group it is in.
namespace standin {

// Puts him before the first step, in the usual group.
void beginTutorial(Call& call, Account& account);
bool isAtStartOfTutorial(const Account& account);
// What a load tells of it.
Json describeTutorial(const Call& call, const Account& account);

// Some groups fight beside a hero from their first quest on, all others from his level.
bool mayFightWithHero(const Call& call, const Account& account);
// One group loses its second quest, and learns that it needs a hero.
bool mustLoseQuest(const Call& call, const Account& account);
// One group learns faster: it needs five fights where the others need seven.
std::int64_t experienceInGroup(const Account& account, std::int64_t experience);
// For the first minion, on reaching the level that has any.
std::int64_t nectarForLevelUp(const Call& call, int levelBefore, int levelNow);
// Twins to evolve, as the "tutorial_required_cards" of a fight's reply. Each reply has to repeat them until the lesson
// is over, and clients take the record for the whole truth about the card.
void provideTwins(Call& call, Account& account, Json& reply);

} // namespace standin
