#pragma once

#include "base/Global.h"
#include "data/TutorialData.h"
#include "features/tutorial/TutorialHosts.h"
#include "ui/ZNDialogView.h"

#include <deque>

// Leads a new player through the steps of the tutorial script, one at a time. A step runs when a host is in sight that
// it waits for, and the player has its level. The server keeps the place; whoever stops in the middle of a sequence
// begins that again.
class TutorialEngine {
public:
    static constexpr int firstStepId = 50;

    TutorialEngine();

    // The next step, and its place in the script from 1. The id counts if the script has changed since.
    int tutorialId = firstStepId;
    int tutorialIndex = 1;
    // The step that is running, also while it still waits for its delay.
    std::optional<int> activeTutorialId;
    // For tests and trials: steps run whatever the player's level is.
    bool ignoreLevelTriggerLimit = false;

    // A step is running, or the player is still in the lessons of the first levels.
    bool isTeaching() const;

    // Goes on where the server says the player has got to. Without a step, the tutorial begins again.
    void updateTutorialIndexAndId(int id, std::optional<int> index);

    // Whether a step with this action is still to come.
    bool isAhead(const std::string& key) const;

    // Runs the next step if it is meant for this host. Hosts needn't call it: it hears of them.
    void checkForTutorial(const std::string& sceneName, DisplayObject& host);
    // Runs the step in place of the one that is running, which ends with it.
    void processTutorial(const TutorialStep& step, const std::string& sceneName, DisplayObject* host);
    // The step's mentor says its texts. The callback runs when he has left.
    void processInformativeTutorial(const TutorialStep& step, Action callback);

    // Gives up the running step with all that it shows. Its sequence begins again at the next check.
    void resetTutorialState();
    // Runs it once no step is running: the lesson is over, has been given up, or waits for another screen or a higher
    // level. For whoever has hidden or barred something for a step, so that the player is never left without a way on.
    void whenAtRest(const Life& owner, Action action);
    // What the player is to be taught next, if he has its level, or null.
    const TutorialStep* stepInReach();

    // For an action whose work is done already, or can't be done: the rest of its sequence is passed over for good.
    void passOverSequence();
    // What the running sequence is for has been paid and done: whoever quits before its last step begins after it.
    void keepWhatIsDone();

private:
    std::vector<TutorialStep>& steps();
    TutorialStep* currentStep();
    int indexForStepWithId(int id);
    int indexForStepMatchingPlayerLevel();
    void checkAndUpdateIndex();
    bool leadsHome();
    bool hasTutorialTriggered(const TutorialStep& step, const std::string& sceneName) const;

    // Ends the step that is running, whichever that is by then. Only the first call counts.
    Action completion(const std::string& sceneName, DisplayObject* host);
    void tutorialStepComplete(const std::string& sceneName, DisplayObject* host);
    void lookAround();
    void increaseTutorialIndex();
    void goOnAt(int index);
    void report(const TutorialStep& step);
    int nextBeginning();
    void sendReports();
    void dropLesson();

    void remindOfTask(const std::string& sceneName);
    bool isLevelReached(const TutorialStep& task);
    void performDialog(const std::string& operation, const Action& done);

    // The engine's own copy, for a step's level may change during a run.
    std::vector<TutorialStep> steps_;
    // The next check first seeks the place that the server has named.
    bool isPostLaunch_ = true;
    // What the server has yet to hear, one after the other, so that the last word is the newest.
    std::deque<Json> reports_;
    Json lostReport_;
    Life reportLife_;
    // The server has been told of this place ahead, and hears no more of those before it.
    int keptIndex_ = 0;
    // The mentor who spoke last. A later step may send him away.
    Ref<ZNDialogView> currentTutorialDialog_;
    Life life_;
    // Of the step that is running: its timers, and its right to be completed.
    Life running_{life_};
    // Of the action in it that waits. One may run another in its place.
    Life action_{running_};
};

inline TutorialEngine& TutorialManager2 = globalPlace<TutorialEngine>.object;
