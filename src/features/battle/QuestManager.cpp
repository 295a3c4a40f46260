#include "features/battle/QuestManager.h"

#include "model/Player.h"

namespace {

// By then the player has seen enough replays, and only bosses get one.
constexpr int firstQuestWithoutReplay = 30;

// Whether the result has brought the player to the first quest of a stretch of that length.
bool begins(int quests, const Operation& result)
{
    return result.outcome && result.nextQuest > result.quest && result.nextQuest % quests == 1;
}

} // namespace

Quests::MapPosition QuestManager::position()
{
    return Quests::findPlayerQuestMapInfo(mainPlayer.totalQuests);
}

bool QuestManager::isFinishedQuestMap()
{
    return mainPlayer.totalQuests > Quests::totalWorldsLevelNumbers ||
           mainPlayer.achievements.contains(Quests::mapFinishedAchievement);
}

void QuestManager::updateQuestMap(const Operation& result)
{
    if (begins(Quests::numberOfEachWorldLevels, result)) {
        mapState = 0;
        isNewWorldAnimationOn = true;
    }
}

QuestManager::Sequel QuestManager::sequelOf(const Operation& result) const
{
    if (!result.isQuest())
        return {};

    Sequel sequel{.hasReplay = result.isBoss || result.nextQuest < firstQuestWithoutReplay,
                  .endsQuestMap = result.outcome && result.quest == Quests::totalWorldsLevelNumbers};
    const WorldMapParams map{.isNextSubWorld = begins(Quests::numberOfEeachSubWorldLevels, result) &&
                                               !begins(Quests::numberOfEachWorldLevels, result),
                             .isBackSubWorld = result.isBoss && !result.outcome};
    if (!isFinishedQuestMap() && (map.isNextSubWorld || map.isBackSubWorld || mapState == 0))
        sequel.map = map;
    return sequel;
}
