/*
 * Keeps the running lesson in three settings, a flag, a name and a state, and one finished flag
 * for each lesson. `checkForTutorial` is where a screen comes in: at home it may choose a lesson,
 * and then it hands the state to the screen's `startTutorialSequence`. `moveOnTo` replaces the
 * state, and `finishedTutorial` sets the lesson's flag, earns its achievement if it has one, and
 * clears the running lesson. `settleTutorials` brings flags and achievements into line, then
 * decides about live battles.
 */
#include "features/tutorial/TutorialManager.h"

#include "core/BackKey.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "data/BaseAchievements.h"
#include "features/navigation/BattleScenes.h"
#include "features/tutorial/RetiredLessons.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/AchievementManager.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/Screen.h"
#include "ui/ZNDialogView.h"

namespace {

// The achievement that keeps a lesson's end on the server.
constexpr std::pair<const char*, int> achievements[] = {{LiveBattleCourse::name, AchievementId::LiveBattleTutorial},
                                                        {ProfileCourse::name, AchievementId::ProfileTutorial},
                                                        {RetiredLessons::boosts, AchievementId::BoostsTutorial}};

void endRunningTutorial()
{
    // The three settings belong together. The last write is the one that saves, so it has to stay
    // last.
    settings.setSettingForKey(Setting::isShowingTutorial, false);
    settings.setSettingForKey(Setting::activeTutorial, {});
    settings.saveSetting(Setting::activeTutorialState, 0);
}

void start(const std::string& name, const Json& state)
{
    // Replaces a lesson that is already running without marking it as finished.
    settings.setSettingForKey(Setting::isShowingTutorial, true);
    settings.setSettingForKey(Setting::activeTutorial, name);
    settings.saveSetting(Setting::activeTutorialState, state);
}

constexpr char greetingId[] = "liveBattleGreeting";

// Whoever leaves the game meanwhile is greeted again.
void greet()
{
    // The state remains `greeting` until the dialog calls back, so another check at home comes
    // here again. The id prevents a second dialog.
    if (stage.topLayer.descendant(greetingId))
        return;
    const auto begin = [] {
        // The state must be stored before the change of scene, so that the opponents' screen finds
        // the first practice battle waiting.
        start(LiveBattleCourse::name, LiveBattleCourse::weakEnemy);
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

bool LiveBattleCourse::isPracticeBattle(const std::string& state)
{
    return state == weakEnemy || state == strongEnemy || state == hero;
}

std::string TutorialManager::finishedKey(const std::string& name)
{
    // "quest" gives "questTutorialFinished". These keys are stored on devices, so another suffix
    // would make finished lessons look new.
    return name + "TutorialFinished";
}

bool TutorialManager::isFinished(const std::string& name)
{
    return settings[finishedKey(name)].boolean();
}

bool TutorialManager::isRunning(const std::string& name)
{
    return settings[Setting::activeTutorial].text() == name;
}

std::string TutorialManager::state()
{
    return settings[Setting::activeTutorialState].text();
}

void TutorialManager::moveOnTo(const std::string& state)
{
    settings.saveSetting(Setting::activeTutorialState, state);
}

void TutorialManager::checkForTutorial(const std::string& shortSceneName)
{
    // The caller may no longer be the current screen. "Home" passes only while the path is
    // "Scenes.Home".
    Screen* screen = Screen::current();
    if (!screen || screen->path() != "Scenes." + shortSceneName)
        return;
    const bool isHome = shortSceneName == "Home";
    if (isHome && !settings[Setting::isShowingTutorial].boolean()) {
        // The profile lesson waits for the one on live battles. A player below the unlock level
        // who hasn't finished that one gets neither.
        if (!isFinished(LiveBattleCourse::name) && mainPlayer.level >= Constants.UnlockLevel_LiveBattle)
            start(LiveBattleCourse::name, LiveBattleCourse::greeting);
        else if (isFinished(LiveBattleCourse::name) && !isFinished(ProfileCourse::name))
            start(ProfileCourse::name, ProfileCourse::ownPage);
    }
    // Asked again, because the lines above may just have begun a lesson.
    if (!settings[Setting::isShowingTutorial].boolean())
        return;

    // Elsewhere the key only does what the arrow does.
    if (isHome)
        BackKey::_backAction = {};
    // A copy, taken before `finishedTutorial` can reset the setting. After `goBackHome` the screen
    // is still handed that word, although the lesson is over.
    const std::string state = TutorialManager::state();
    if (isHome && state == LiveBattleCourse::greeting)
        return greet();
    if (isHome && state == RetiredLessons::goBackHome)
        finishedTutorial(settings[Setting::activeTutorial].text());
    screen->startTutorialSequence(state);
}

void TutorialManager::startTutorialWithInitialState(const std::string& name, const std::string& state)
{
    start(name, state);
}

void TutorialManager::finishedTutorial(const std::string& name)
{
    // Also works for a lesson that isn't running, as `settleTutorials` needs: its flag is set, and
    // another lesson under way goes on.
    settings.saveSetting(finishedKey(name), true);
    if (name == LiveBattleCourse::name)
        settings.saveSetting(Setting::liveBattleIsOn, true);
    for (const auto& [lesson, id] : achievements)
        if (name == lesson && !mainPlayer.achievements.contains(id))
            AchievementManager.earn(id);
    if (isRunning(name))
        endRunningTutorial();
}

void TutorialManager::unlockLiveBattles()
{
    // With an unlock level of 5, a player at level 4 needs the finished lesson, one at 5 gets live
    // battles unless the lesson is running or ahead, and one at 6 has them regardless. The setting
    // is written either way, so this can also switch them off.
    const int unlockLevel = Constants.UnlockLevel_LiveBattle;
    const bool isLessonToCome =
        isRunning(LiveBattleCourse::name) || TutorialManager2.isAhead("setupForLiveBattleTutorial");
    const bool hasOutgrownLesson = mainPlayer.level > unlockLevel;
    settings.saveSetting(Setting::liveBattleIsOn, isFinished(LiveBattleCourse::name) || hasOutgrownLesson ||
                                                      (mainPlayer.level == unlockLevel && !isLessonToCome));
}

void TutorialManager::settleTutorials()
{
    for (const auto& [lesson, id] : achievements)
        if (mainPlayer.achievements.contains(id))
            finishedTutorial(lesson);
    // Its achievement may still be missing.
    if (isFinished(LiveBattleCourse::name) && !mainPlayer.achievements.contains(AchievementId::LiveBattleTutorial))
        finishedTutorial(LiveBattleCourse::name);
    // Comes last, because it reads the finished flag that the lines above may have set.
    unlockLiveBattles();
}

void TutorialManager::resetAllTutorials()
{
    settings.setSettingForKey(finishedKey(LiveBattleCourse::name), false);
    settings.setSettingForKey(Setting::inviteInputShown, false);
    // Needs the new account's player in `mainPlayer`. The writes up to here don't save;
    // `endRunningTutorial` does.
    RetiredLessons::recalculateTutorials();
    endRunningTutorial();
}

void TutorialManager::startTutorial(const std::string& name)
{
    // This state is a number, not a word, which is why `start` takes Json.
    start(name, 1);
}
