#include "features/tutorial/TutorialManager.h"

#include "core/Constants.h"
#include "data/BaseAchievements.h"
#include "model/AchievementManager.h"
#include "model/Player.h"
#include "model/Setting.h"
#include "scene/SceneManager.h"
#include "ui/Screen.h"

namespace {

std::string finishedKey(const std::string& name)
{
    return name + "TutorialFinished";
}

void endRunningTutorial()
{
    mainPlayer.setSettingForKey(Setting::isShowingTutorial, false);
    mainPlayer.setSettingForKey(Setting::activeTutorial, {});
    mainPlayer.saveSetting(Setting::activeTutorialState, 0);
}

} // namespace

bool TutorialManager::isFinished(const std::string& name)
{
    return mainPlayer.settings[finishedKey(name)].boolean();
}

void TutorialManager::finishedTutorial(const std::string& name)
{
    mainPlayer.setSettingForKey(finishedKey(name), true);
    if (name == "liveBattle") {
        mainPlayer.setSettingForKey(Setting::liveBattleIsOn, true);
        AchievementManager.registerAchievementsWithId(AchievementId::LiveBattleTutorial);
    }
    endRunningTutorial();
}

void TutorialManager::checkForTutorial(const std::string& shortSceneName)
{
    auto* screen = dynamic_cast<Screen*>(scenes.getScene("Scenes." + shortSceneName));
    if (screen && mainPlayer.settings[Setting::isShowingTutorial].boolean())
        screen->startTutorialSequence(mainPlayer.settings[Setting::activeTutorialState].text());
}

void TutorialManager::unlockLiveBattles()
{
    const bool isUnlocked = mainPlayer.level >= Constants.UnlockLevel_LiveBattle;
    mainPlayer.saveSetting(Setting::liveBattleIsOn, isUnlocked || isFinished("liveBattle"));
    if (isUnlocked && !mainPlayer.achievements.contains(AchievementId::LiveBattleTutorial))
        AchievementManager.registerAchievementsWithId(AchievementId::LiveBattleTutorial);
}

void TutorialManager::resetAllTutorials()
{
    for (const char* name : {"enhance", "start", "mine", "shop", "battle", "quest", "auction", "tribe", "tribeAv",
                             "shopMultiplier", "liveBattle", "league"})
        mainPlayer.setSettingForKey(finishedKey(name), false);
    mainPlayer.setSettingForKey(Setting::inviteInputShown, false);
    endRunningTutorial();
}

void TutorialManager::recalculateTutorials()
{
    constexpr int shopMultiplierLevel = 9;
    const int level = mainPlayer.level;
    const std::pair<const char*, bool> outgrown[] = {{"start", true},
                                                     {"quest", true},
                                                     {"enhance", level > Constants.UnlockLevel_Enhance},
                                                     {"mine", level > Constants.UnlockLevel_Mine},
                                                     {"auction", level > Constants.UnlockLevel_Auction},
                                                     {"battle", level > Constants.UnlockLevel_Battle},
                                                     {"tribeAv", level > Constants.UnlockLevel_Tribe},
                                                     {"tribe", mainPlayer.tribe.has_value()},
                                                     {"shopMultiplier", level > shopMultiplierLevel},
                                                     {"league", level > Constants.UnlockLevel_League}};
    for (const auto& [name, isOutgrown] : outgrown)
        if (isOutgrown)
            mainPlayer.setSettingForKey(finishedKey(name), true);
    endRunningTutorial();
}
