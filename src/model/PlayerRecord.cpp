/*
 * Answers questions about a player's record from the catalogue, the level rules and the language
 * table.
 */
#include "model/PlayerRecord.h"

#include "core/Constants.h"
#include "core/Language.h"
#include "data/GameData.h"
#include "rules/Levels.h"

const Avatar& PlayerRecord::avatar() const
{
    return gameData.getAvatarByID(avatarId);
}

// With 500 as the next level's figure and 420 as xp it gives 80, so both must be counted from the
// same start.
std::int64_t PlayerRecord::xpTillLevelUp() const
{
    return Levels::xpForNextLevel(Constants, level) - xp;
}

int PlayerRecord::levelProgress() const
{
    return Levels::levelProgressForLevelAndXP(Constants, level, xp);
}

std::string PlayerRecord::getPositionInTribe() const
{
    switch (positionInTribe) {
    case TribePosition::Member: return Language["Member"];
    case TribePosition::Elder: return Language["Tribe Elder"];
    case TribePosition::Chief: return Language["Tribe Chief"];
    default: return {};
    }
}
