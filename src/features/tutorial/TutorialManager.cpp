#include "features/tutorial/TutorialManager.h"

#include "core/BackKey.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/FileNames.h"
#include "core/Language.h"
#include "data/BaseAchievements.h"
#include "features/navigation/BattleScenes.h"
#include "features/tutorial/TutorialManager2.h"
#include "features/tutorial/TutorialOverlays.h"
#include "model/AchievementManager.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/Screen.h"
#include "ui/ZNDialogView.h"

namespace {

std::string finishedKey(const std::string& name)
{
    return name + "TutorialFinished";
}

void endRunningTutorial()
{
    settings.setSettingForKey(Setting::isShowingTutorial, false);
    settings.setSettingForKey(Setting::activeTutorial, {});
    settings.saveSetting(Setting::activeTutorialState, 0);
}

void start(const std::string& name, const Json& state)
{
    settings.setSettingForKey(Setting::isShowingTutorial, true);
    settings.setSettingForKey(Setting::activeTutorial, name);
    settings.saveSetting(Setting::activeTutorialState, state);
}

// Three boxes tell what the game is about. Then the home screen points at the cards.
void introduce(std::vector<std::string> textKeys)
{
    if (textKeys.empty()) {
        if (scenes.currentPath() == HomeParams::scenePath)
            return TutorialManager::checkForTutorial("Home");
        return scenes.gotoScene(HomeParams{});
    }
    const std::string text = Language[textKeys.front()];
    textKeys.erase(textKeys.begin());
    VerticalOverlayView::open({.title = Language["Grovanta"],
                               .text = text,
                               .backdrop = {.bgAlpha = 0.2},
                               .imageName = Path_MentorImage,
                               .button1Text = Language["Continue"],
                               .button1Action = [textKeys] { introduce(textKeys); }});
}

constexpr char greetingState[] = "greeting";
constexpr char greetingId[] = "liveBattleGreeting";

// Whoever leaves the game meanwhile is greeted again.
void greet()
{
    if (stage.topLayer.descendant(greetingId))
        return;
    const auto begin = [] {
        start("liveBattle", "liveBattleState1");
        scenes.gotoScene(OpponentsParams{});
    };
    ZNDialogView::open({.mentorImage = "Tutorial/GV-Rizizuv.png",
                        .mentorWidth = 111,
                        .mentorHeight = 115,
                        .texts = {Language["LiveBattle Greetings"]},
                        .callBackFunction = begin,
                        .id = greetingId});
}

} // namespace

bool TutorialManager::isFinished(const std::string& name)
{
    return settings[finishedKey(name)].boolean();
}

bool TutorialManager::isRunning(const std::string& name)
{
    return settings[Setting::activeTutorial].text() == name;
}

void TutorialManager::checkForTutorial(const std::string& shortSceneName)
{
    Screen* screen = Screen::current();
    if (!screen || screen->path() != "Scenes." + shortSceneName)
        return;
    const bool isHome = shortSceneName == "Home";
    if (isHome && !settings[Setting::isShowingTutorial].boolean()) {
        if (!isFinished("liveBattle") && mainPlayer.level >= Constants.UnlockLevel_LiveBattle)
            start("liveBattle", greetingState);
        else if (isFinished("liveBattle") && !isFinished("profile"))
            start("profile", "showProfile");
    }
    if (!settings[Setting::isShowingTutorial].boolean())
        return;

    // On a screen with a bar the key heeds a lesson by itself.
    if (isHome)
        BackKey::_backAction = {};
    const std::string state = settings[Setting::activeTutorialState].text();
    if (isHome && state == greetingState)
        return greet();
    if (isHome && state == "goBackHome")
        finishedTutorial(settings[Setting::activeTutorial].text());
    screen->startTutorialSequence(state);
}

void TutorialManager::startTutorial(const std::string& name)
{
    start(name, 1);
}

void TutorialManager::startTutorialWithInitialState(const std::string& name, const std::string& state)
{
    start(name, state);
}

void TutorialManager::startNewPlayerTutorial()
{
    startTutorialWithInitialState("start", "showcaseCards");
    scenes.hideOverlay();
    introduce({"Tutorial intro text", "Game aim", "Game mechanics"});
}

void TutorialManager::restartStartingTutorial()
{
    for (const char* name : {"start", "quest"})
        settings.setSettingForKey(finishedKey(name), false);
    startNewPlayerTutorial();
}

void TutorialManager::finishedTutorial(const std::string& name)
{
    settings.saveSetting(finishedKey(name), true);
    if (name == "liveBattle")
        settings.saveSetting(Setting::liveBattleIsOn, true);
    const std::pair<const char*, int> achievements[] = {{"liveBattle", AchievementId::LiveBattleTutorial},
                                                        {"profile", AchievementId::ProfileTutorial},
                                                        {"boosts", AchievementId::BoostsTutorial}};
    for (const auto& [lesson, id] : achievements)
        if (name == lesson && !mainPlayer.achievements.contains(id))
            AchievementManager.earn(id);
    if (isRunning(name))
        endRunningTutorial();
}

void TutorialManager::unlockLiveBattles()
{
    const int unlockLevel = Constants.UnlockLevel_LiveBattle;
    const bool isLessonToCome = isRunning("liveBattle") || TutorialManager2.isAhead("setupForLiveBattleTutorial");
    const bool hasOutgrownLesson = mainPlayer.level > unlockLevel;
    settings.saveSetting(Setting::liveBattleIsOn, isFinished("liveBattle") || hasOutgrownLesson ||
                                                      (mainPlayer.level == unlockLevel && !isLessonToCome));
}

void TutorialManager::resetAllTutorials()
{
    for (const char* name : {"enhance", "start", "mine", "shop", "battle", "quest", "auction", "tribe", "tribeAv",
                             "shopMultiplier", "liveBattle", "league"})
        settings.setSettingForKey(finishedKey(name), false);
    settings.setSettingForKey(Setting::inviteInputShown, false);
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
            settings.setSettingForKey(finishedKey(name), true);
    endRunningTutorial();
}
