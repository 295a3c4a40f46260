#pragma once

#include "features/battle/Operation.h"
#include "features/tutorial/TutorialHosts.h"
#include "ui/BaseView.h"
#include "ui/Pace.h"

class OutcomeSheet;

// What a fight has brought, and the way to the next one or home. It lies above the screen and below its overlays, and
// goes at the latest when the screen changes. There is only one at a time.
class BattleOutComeView2 : public BaseView {
public:
    // Also tells of a new level, a gift card or a new combo, and gives a beginner his tip. After the last quest of the
    // map a farewell takes the place of the view, and the Ref is empty. A replay that was seen to its end has played
    // the verdict.
    static Ref<BattleOutComeView2> open(const Operation& result, bool hasVerdict = false);
    // The view alone, for a result that has been opened before.
    static Ref<BattleOutComeView2> reopen(const Operation& result);
    static bool isOpen() { return current() != nullptr; }
    // Closes the one that is there, if any, and goes home.
    static void removeOverlay();
    // Only closes it, for the screen beneath it.
    static void dismiss();
    // The sound of a win or a loss.
    static void playVerdict(const Operation& result);

    explicit BattleOutComeView2(Operation result);

    // As it begins to go.
    Signal<> closed;

    // Ends the entrance: all stands where it belongs, with its final number.
    void tap();
    void pressAgainButton();
    void pressHomeButton(bool fade);

private:
    static BattleOutComeView2* current();

    void offerLessons();
    void hideButtons();
    void setButtonsHidden(bool areHidden);
    // The step's mentor speaks, and the screen beneath stays.
    void hideOnDialogComplete(TutorialStep step, const Action& done);
    void hideAndGoHome(const Action& done);
    void whenRead(Action next);
    // The player goes on when he likes, by the button that leads home. This takes the place of what that does.
    void letLeave(Action leave);
    void pointAtMoreButton(const Action& done);
    void performStepBasedOnOutcome(TutorialStep step, const Action& done);

    void createAllElements(Pace pace);
    void close(bool fade = false);

    Operation operation_;
    bool isAnimate_ = true;
    // The player has had the time to see what he has won.
    bool isRead_ = false;
    // For a lesson. There is then no way out, not even by the back key.
    bool shouldHideButtons_ = false;
    Action onLeave_;
    Ref<OutcomeSheet> sheet_;
    // Until it begins to go.
    Life standing_{life};
    // Of a step that waits until the result has been read.
    Life reading_{standing_};
};
