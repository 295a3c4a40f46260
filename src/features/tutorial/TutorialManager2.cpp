#include "features/tutorial/TutorialManager2.h"

#include "base/Log.h"
#include "core/BackKey.h"
#include "core/CommonScenes.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/Network.h"
#include "data/GameData.h"
#include "features/tutorial/TutorialEndpoints.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialOverlays.h"
#include "features/tutorial/ZNTaskOverlay.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/EffectsManager.h"
#include "ui/Wallet.h"

namespace {

// Between a host's own effect and the words about it.
constexpr int dialogDelay = 900;
constexpr int taskTime = 10;

// Whether the player's group has no use for the step. Such a step is over at once, on any screen and at any level.
bool isForOtherGroup(const TutorialStep::SkipFlags& flags)
{
    const ServerSwitches& player = mainPlayer;
    return (flags.heroTutorialAfterLevelFour && !player.heroTutorialAtLevelFour) ||
           (flags.mustBeIgnoredOnHeroTutorialOnSecondQuest && player.heroTutorialAfterSecondQuest) ||
           (flags.heroTutorialAfterSecondQuest && !player.heroTutorialAfterSecondQuest) ||
           (flags.levelUpTest && !player.showTaskUntilLevelUp) || (flags.coachTest && !mainPlayer.coachTest) ||
           (flags.skip && player.fasterLevelUp) || (flags.skipLeagueTutorialTest && !player.betterLeagueTutorial) ||
           (flags.skipLeagueTutorial && player.betterLeagueTutorial);
}

bool isPassedOver(const TutorialStep::SkipFlags& flags)
{
    return isForOtherGroup(flags) ||
           (flags.mustBeIgnoredOnHeroTutorialOnSecondQuest && mainPlayer.heroTutorialAtLevelFour);
}

bool isOutgrown(const TutorialStep& step)
{
    return step.level && *step.level < mainPlayer.level && !step.essential;
}

// For whoever has outgrown his own place. An essential lesson may be a level late, for its own fights raise the level.
bool suitsLevel(const TutorialStep& step)
{
    const int lateness = step.essential ? 1 : 0;
    return !step.level || *step.level + lateness >= mainPlayer.level;
}

// Another group's sequence is no place to begin.
bool isBeginning(const TutorialStep& step)
{
    return !step.sequenceStart && !isForOtherGroup(step.flags);
}

// `lost` runs if nobody can call `done` any more: the view that kept it has gone.
Action orElse(Action done, Action lost)
{
    const std::shared_ptr<const Action> kept(new Action(std::move(done)), [lost](const Action* end) {
        delete end;
        lost();
    });
    return [kept] { (*kept)(); };
}

} // namespace

TutorialEngine::TutorialEngine()
{
    tutorialHosts.hostShown.connect(life_, [this](const std::string& name, DisplayObject& host) {
        // During a load it might go to another player.
        if (!lostReport_.isNull() && !gameLoad.isLoading()) {
            reports_.push_back(lostReport_);
            sendReports();
        }
        checkForTutorial(name, host);
        remindOfTask(name);
    });
    // Banners and offers wait for these lessons too.
    wallet.isShowingTutorial = [this, hasOlderLesson = wallet.isShowingTutorial] {
        return isTeaching() || hasOlderLesson();
    };
}

bool TutorialEngine::isTeaching() const
{
    constexpr int endOfFirstLessons = 4;
    const std::vector<TutorialStep>& script = gameData.tutorialData().steps;
    return activeTutorialId || (mainPlayer.isLoaded() && mainPlayer.level < endOfFirstLessons && !script.empty() &&
                                tutorialId != script.back().id);
}

void TutorialEngine::updateTutorialIndexAndId(int id, std::optional<int> index)
{
    // What is left to say was about another player, or is what the server has just said.
    reports_.clear();
    lostReport_ = {};
    reportLife_.renew();
    keptIndex_ = 0;
    // The load may have brought another script.
    steps_.clear();
    tutorialId = id > 0 ? id : firstStepId;
    tutorialIndex = id > 0 ? index.value_or(tutorialIndex) : 1;
}

// ---- Where the player is.

std::vector<TutorialStep>& TutorialEngine::steps()
{
    if (steps_.empty())
        steps_ = gameData.tutorialData().steps;
    return steps_;
}

TutorialStep* TutorialEngine::currentStep()
{
    const bool exists = tutorialIndex >= 1 && tutorialIndex <= std::ssize(steps());
    return exists ? &steps_[tutorialIndex - 1] : nullptr;
}

const TutorialStep* TutorialEngine::stepInReach()
{
    const TutorialStep* step = currentStep();
    return step && step->level.value_or(0) <= mainPlayer.level ? step : nullptr;
}

int TutorialEngine::indexForStepWithId(int id)
{
    const auto found = std::ranges::find(steps(), id, &TutorialStep::id);
    if (found != steps_.end())
        return int(found - steps_.begin()) + 1;
    errorLog("Couldn't find tutorial index to match id:", id);
    return tutorialIndex;
}

bool TutorialEngine::isAhead(const std::string& key) const
{
    const std::vector<TutorialStep>& script = gameData.tutorialData().steps;
    const auto place = std::ranges::find(script, tutorialId, &TutorialStep::id);
    return std::ranges::find(place, script.end(), key, &TutorialStep::key) != script.end();
}

// Where the first sequence for his level begins. Never backwards: the player has had what lies there.
int TutorialEngine::indexForStepMatchingPlayerLevel()
{
    const auto suits = [](const TutorialStep& step) { return isBeginning(step) && suitsLevel(step); };
    return int(std::find_if(steps().begin() + tutorialIndex - 1, steps_.end(), suits) - steps_.begin()) + 1;
}

void TutorialEngine::checkAndUpdateIndex()
{
    const TutorialStep* step = currentStep();
    const bool isFirstCheck = isPostLaunch_ && (step || tutorialId > 0);
    if (isFirstCheck && (!step || step->id != tutorialId)) {
        tutorialIndex = indexForStepWithId(tutorialId);
        step = currentStep();
    }
    if (!step)
        return;
    isPostLaunch_ = false;

    if (isFirstCheck && step->sequenceStart) {
        tutorialIndex = indexForStepWithId(*step->sequenceStart);
        step = currentStep();
    }
    // He may have closed the game at the result of its quest, or during the fight.
    while (isFirstCheck && step && step->quest && *step->quest < mainPlayer.totalQuests) {
        goOnAt(nextBeginning());
        step = currentStep();
    }
    if (step && isOutgrown(*step) && !ignoreLevelTriggerLimit)
        goOnAt(indexForStepMatchingPlayerLevel());
}

// From the fight that has brought a new level. Whoever has closed the game there is home already.
bool TutorialEngine::leadsHome()
{
    if (!stepInReach())
        return false;
    const auto rest = steps() | std::views::take(nextBeginning() - 1) | std::views::drop(tutorialIndex - 1);
    return std::ranges::find(rest, "hideBattleOutcomeAndGoHome", &TutorialStep::key) != rest.end();
}

bool TutorialEngine::hasTutorialTriggered(const TutorialStep& step, const std::string& sceneName) const
{
    if (isForOtherGroup(step.flags))
        return true;
    return (!step.level || *step.level <= mainPlayer.level || ignoreLevelTriggerLimit) &&
           (step.scene.empty() || step.scene == sceneName);
}

// ---- Running a step.

void TutorialEngine::checkForTutorial(const std::string& sceneName, DisplayObject& host)
{
    // The lesson on live battles leads over several screens, and must not be interrupted.
    if (activeTutorialId || TutorialManager::isRunning(LiveBattleCourse::name))
        return;
    checkAndUpdateIndex();
    if (sceneName == HomeParams::scenePath && leadsHome())
        goOnAt(nextBeginning());
    TutorialStep* step = currentStep();
    if (!step)
        return;
    // Whether the player has outgrown the step was a matter of its usual level.
    if (mainPlayer.heroTutorialAfterSecondQuest && step->testLevel)
        step->level = step->testLevel;
    if (!hasTutorialTriggered(*step, sceneName))
        return;

    activeTutorialId = step->id;
    const int delay = isForOtherGroup(step->flags) ? 0 : step->delay;
    if (delay <= 0)
        return processTutorial(TutorialStep(*step), sceneName, &host);
    stage.after(running_, delay, [this, step = *step, sceneName, host = Ref(host)] {
        if (host && (step.scene.empty() || host->isShowing()))
            return processTutorial(step, sceneName, host.get());
        // The player has left meanwhile: the next visit begins it again.
        activeTutorialId.reset();
        lookAround();
    });
}

void TutorialEngine::processTutorial(const TutorialStep& step, const std::string& sceneName, DisplayObject* host)
{
    activeTutorialId = step.id;
    action_.renew();
    const Action done = completion(sceneName, host);
    log("Tutorial step", step.id, step.type, step.key);
    if (isPassedOver(step.flags))
        return done();

    if (step.type == "informative") {
        if (step.key.empty() || !host)
            return processInformativeTutorial(step, done);
        tutorialHosts.perform(*host, step, {});
        stage.after(running_, dialogDelay, [this, step, done] { processInformativeTutorial(step, done); });
    } else if (step.type == "action") {
        // Whatever the player is to press, he can't leave by the back key.
        const Life::Watch isRunning = running_.watch();
        const Action beginAgain = action_.guard([this] { stage.after(action_, 0, [this] { resetTutorialState(); }); });
        if (!host || !tutorialHosts.perform(*host, step, orElse(done, beginAgain)))
            return done();
        if (isRunning.isAlive())
            backKey.switchOff(running_);
    } else if (step.type == "scene") {
        // In this order, for the next step may lead to another screen at once.
        scenes.gotoScene(step.name, step.params);
        done();
    } else if (step.type == "overlay") {
        scenes.showOverlay(step.name, step.params);
        afterOverlay(running_, done);
    } else if (step.type == "sound") {
        AudioManager.playEffect(step.name);
        stage.after(running_, step.length, done);
    } else if (step.type == "task") {
        if (!isLevelReached(step))
            taskOverlay.perform(step);
        stage.after(running_, taskTime, done);
    } else if (step.type == "dialog") {
        performDialog(step.key, done);
    } else {
        done();
    }
}

void TutorialEngine::remindOfTask(const std::string& sceneName)
{
    const TutorialStep* next = currentStep();
    if (activeTutorialId || taskOverlay.isShowing() || !next || next->id != tutorialId)
        return;
    const auto isTask = [](const TutorialStep& step) {
        return (step.type == "task" || step.innerType == "task") && !isForOtherGroup(step.flags);
    };
    const auto taken = steps() | std::views::take(tutorialIndex - 1) | std::views::reverse;
    const auto last = std::ranges::find_if(taken, isTask);
    if (last == taken.end() || last->returnsAt != sceneName || isLevelReached(*last))
        return;
    TutorialStep task = *last;
    task.type = "task";
    task.key = "show";
    taskOverlay.perform(task);
}

// Of the lesson that a returning task leads to.
bool TutorialEngine::isLevelReached(const TutorialStep& task)
{
    if (task.returnsAt.empty())
        return false;
    const auto place = std::ranges::find(steps(), task.id, &TutorialStep::id);
    const auto goal = std::find_if(place, steps_.end(), [&task](const TutorialStep& step) {
        return !isForOtherGroup(step.flags) && step.level > task.level;
    });
    return goal != steps_.end() && *goal->level <= mainPlayer.level;
}

void TutorialEngine::processInformativeTutorial(const TutorialStep& step, Action callback)
{
    const TutorialStep::Balloon& balloon = step.balloon;
    const auto& mentors = gameData.tutorialData().images;
    const auto mentor = mentors.find(balloon.image);
    if (mentor == mentors.end())
        errorLog("Couldn't find the image data for the given tutorial step", tutorialIndex, step.id);
    // Without texts there is no dialog either.
    if (mentor == mentors.end() || balloon.text.empty())
        return callIfSet(callback);
    const bool isLeft = balloon.dir == "left" || (balloon.dir == "start" && !Language.isLanguageRightToLeft());
    currentTutorialDialog_ =
        ZNDialogView::open({.mentorImage = mentor->second.image,
                            .mentorWidth = mentor->second.imageWidth,
                            .mentorHeight = mentor->second.imageHeight,
                            .texts = gameData.tutorialTexts().localisedStringsForStep(step),
                            .mentorAlignment = isLeft ? ZNDialogView::Side::left : ZNDialogView::Side::right,
                            .mode = balloon.size == "semi" ? ZNDialogView::Mode::semi : ZNDialogView::Mode::full,
                            .callBackFunction = std::move(callback),
                            .delay = balloon.mentorDelay,
                            .hasButton = balloon.dialogHasButton,
                            .buttonLabel = balloon.labelOfDialogButton,
                            .isBackInteractive = balloon.isDialogBackInteractive,
                            .isComplete = balloon.isComplete,
                            .id = concat("Tutorial Dialog ", step.id)});
}

// Of all that it can do, only its leaving takes time.
void TutorialEngine::performDialog(const std::string& operation, const Action& done)
{
    if (currentTutorialDialog_)
        currentTutorialDialog_->perform(operation);
    if (operation != "hideWithAnimation" || !currentTutorialDialog_)
        return done();
    stage.await(
        running_, [this] { return !currentTutorialDialog_; }, done);
}

// ---- Going on.

Action TutorialEngine::completion(const std::string& sceneName, DisplayObject* host)
{
    return running_.guard([this, sceneName, host = host ? Ref(*host) : Ref<DisplayObject>()] {
        tutorialStepComplete(sceneName, host.get());
    });
}

void TutorialEngine::tutorialStepComplete(const std::string& sceneName, DisplayObject* host)
{
    running_.renew();
    activeTutorialId.reset();
    increaseTutorialIndex();
    if (host && host->isShowing())
        checkForTutorial(sceneName, *host);
    lookAround();
}

// The player may be on another screen by now, which has asked in vain.
void TutorialEngine::lookAround()
{
    if (const TutorialHosts::Host host = tutorialHosts.inSight(); host.view)
        checkForTutorial(host.name, *host.view);
}

void TutorialEngine::increaseTutorialIndex()
{
    ++tutorialIndex;
    const TutorialStep* step = currentStep();
    if (!step)
        return;
    tutorialId = step->id;
    if (mainPlayer.sendAllTutorialSteps || isBeginning(*step))
        report(*step);
}

void TutorialEngine::report(const TutorialStep& step)
{
    const int index = int(&step - steps_.data()) + 1;
    if (index < keptIndex_)
        return;
    reports_.push_back({{"id", step.id}, {"index", index}});
    if (reports_.size() == 1)
        sendReports();
}

// A lost one is sent again with the next screen, unless there is a newer one, which says more.
void TutorialEngine::sendReports()
{
    lostReport_ = {};
    const auto next = reportLife_.guard([this] {
        reports_.pop_front();
        if (!reports_.empty())
            sendReports();
    });
    network.request({.path = API_TutorialStateSet,
                     .body = reports_.front(),
                     .onFailure = reportLife_.guard([this, next](const Failure& failure) {
                         errorLog("Failed to update the tutorial index:", failure.text);
                         if (failure.isUnanswered)
                             lostReport_ = reports_.front();
                         next();
                     }),
                     .onReply = next});
}

void TutorialEngine::whenAtRest(const Life& owner, Action action)
{
    stage.await(
        owner, [this] { return !activeTutorialId; }, std::move(action));
}

void TutorialEngine::passOverSequence()
{
    dropLesson();
    goOnAt(nextBeginning());
    lookAround();
}

void TutorialEngine::goOnAt(int index)
{
    tutorialIndex = index;
    if (const TutorialStep* step = currentStep()) {
        tutorialId = step->id;
        report(*step);
    }
}

void TutorialEngine::keepWhatIsDone()
{
    keptIndex_ = nextBeginning();
    if (const auto next = steps().begin() + keptIndex_ - 1; next < steps_.end())
        report(*next);
}

int TutorialEngine::nextBeginning()
{
    const auto after = steps().begin() + std::min<std::ptrdiff_t>(tutorialIndex, std::ssize(steps_));
    return int(std::find_if(after, steps_.end(), isBeginning) - steps_.begin()) + 1;
}

void TutorialEngine::resetTutorialState()
{
    dropLesson();
    TutorialBox::removeCurrentOverlay();
    isPostLaunch_ = true;
}

void TutorialEngine::dropLesson()
{
    running_.renew();
    activeTutorialId.reset();
    currentTutorialDialog_.remove();
    ZNDialogView::removeCurrentDialog();
    // A lost fight is no reason to forget what the next ones are for.
    if (!taskOverlay.isLasting())
        taskOverlay.drop();
    spotlight.remove();
    EffectsManager.removePoint();
    tutorialHosts.lessonDropped.emit();
}
