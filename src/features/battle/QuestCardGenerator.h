#pragma once

#include "model/UserCard.h"

// The server sends no cards for a quest, so the replay makes some up. They never reach the server or the collection.
namespace QuestCardGenerator {

// Four cards whose powers add up to the total, the strongest first, with the ids 1 to 4.
std::vector<UserCard> generateCardSet(std::int64_t totalPower);
// Of a kind that could have this power: of those, the weakest `skipCount` are passed over.
UserCard generateCard(std::int64_t power, int skipCount);

} // namespace QuestCardGenerator
