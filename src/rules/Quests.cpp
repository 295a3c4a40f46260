#include "rules/Quests.h"

#include "core/Tuning.h"
#include "rules/Amounts.h"

namespace Quests {

namespace {

// A quest's power is reckoned as if each step of `q` had brought the player a little more gold than the one before.
constexpr double goldGrowthPerStep = 1.0 / 40;

// With one step a quest, the whole map would fall to the first four cards.
constexpr int stepsPerQuest = 8;
// These fall to whoever plays on. Each later one takes more steps than the last, and soon asks for better cards.
constexpr int easyQuests = 10 * numberOfEeachSubWorldLevels;

// From this level on, a quest's power follows another curve.
constexpr int veteranLevel = 80;

constexpr double xpPerLevel = 1.5;
constexpr int goldFactor = 4;
constexpr int bossRewardFactor = 3;
constexpr int treasureGoldFactor = 4;
constexpr int bossNectar = 2;
constexpr int questsPerPotion = 5;

} // namespace

MapPosition findPlayerQuestMapInfo(int quest)
{
    const int done = (std::max(quest, 1) - 1) % totalWorldsLevelNumbers;
    return {.world = done / numberOfEachWorldLevels + 1,
            .subWorld = done % numberOfEachWorldLevels / numberOfEeachSubWorldLevels + 1,
            .subWorld_level = done % numberOfEeachSubWorldLevels + 1};
}

bool isTreasureNode(int world, int station)
{
    return world == 1 && station % 3 == 2;
}

bool isBoss(const Tuning& tuning, int quest)
{
    return quest % std::max(tuning.Quest_BossStep, 1) == 0;
}

std::int64_t basePower(const Tuning& tuning, int playerLevel, std::int64_t q)
{
    const auto steps = double(q);
    if (playerLevel >= veteranLevel)
        return std::max(tuning.Quest_DefenceMin,
                        wholeAmount(tuning.Quest_Coef * std::pow(steps, tuning.Quest_Exponent)));
    const double goldSoFar = tuning.Quest_InitialQuestGold * steps + steps * (steps - 1) / 2 * goldGrowthPerStep;
    return wholeAmount(tuning.Quest_InitialQuestPower + goldSoFar / tuning.Quest_CostPerPowerRatio);
}

std::int64_t scaledFor(const Tuning& tuning, int quest, std::int64_t power)
{
    return isBoss(tuning, quest) ? wholeAmount(double(power) * tuning.Quest_BossPowerMultiplier) : power;
}

std::int64_t power(const Tuning& tuning, int quest, int playerLevel, std::int64_t q)
{
    return scaledFor(tuning, quest, basePower(tuning, playerLevel, q));
}

std::int64_t counterAt(int quest)
{
    const std::int64_t hardQuests = std::max(quest - 1 - easyQuests, 0);
    return 1 + std::int64_t(quest - 1) * stepsPerQuest + hardQuests * hardQuests;
}

int next(const Tuning& tuning, int quest, bool isWon)
{
    if (isWon)
        return quest + 1;
    return isBoss(tuning, quest) ? quest + 1 - findPlayerQuestMapInfo(quest).subWorld_level : quest;
}

Fights::Reward reward(const Tuning& tuning, int quest, int playerLevel)
{
    Fights::Reward reward{.gold = (tuning.Quest_InitialQuestGold + quest) * goldFactor,
                          .xp = wholeAmount(Fights::experienceLevel(playerLevel) * xpPerLevel)};
    if (!isBoss(tuning, quest)) {
        reward.potion = playerLevel >= tuning.UnlockLevel_Potions && quest % questsPerPotion == 0 ? 1 : 0;
        return reward;
    }

    reward.gold *= bossRewardFactor;
    reward.xp *= bossRewardFactor;
    reward.nectar = bossNectar;
    const MapPosition place = findPlayerQuestMapInfo(quest);
    if (quest < totalWorldsLevelNumbers && isTreasureNode(place.world, place.subWorld))
        reward.gold *= treasureGoldFactor;
    if (quest == totalWorldsLevelNumbers)
        reward.gold += tuning.QUEST_MAP_FINISHED_REWARD;
    return reward;
}

} // namespace Quests
