#pragma once

#include "features/battle/OpponentPicker.h"

class Screen;

// What the tutorial does on the opponents' screen. The lesson on the first battle is driven by the tutorial's steps, by
// the actions that this offers. In the lesson on live battles a made-up opponent takes the place of the list.
class OpponentLessons : public BaseView {
public:
    OpponentLessons(Screen& screen, OpponentPicker& picker);

    bool isOn() const { return isTutorial_ || isPractice_; }
    bool isTutorial() const { return isTutorial_; }
    bool isPractice() const { return isPractice_; }
    void startTutorialSequence(const std::string& state);

    // The player scouts. What comes back is to run once that is over, well or not.
    Action beginScout();
    // There is nobody to teach it on. It may begin again at home if only the line has failed.
    void endLesson(bool mayBeginAgain);

private:
    void offerActions();
    void whenListed(Action lesson);
    void setupForTutorialSequence(bool isTaught);
    void setDimmed(bool isDimmed);
    void showPractice(bool isStrong, Opponent::Status status);
    void explainStatus(int step);

    Screen& screen_;
    OpponentPicker& picker_;

    bool isTutorial_ = false;
    bool isPractice_ = false;
    // Of a step that has come before the list.
    Life waiting_{life};
    // Ends the step that waits for the player to scout.
    Action onScouted_;
};
