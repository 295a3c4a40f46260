#pragma once

#include "features/battle/Operation.h"
#include "scene/Transitions.h"
#include "ui/BaseView.h"
#include "ui/Pace.h"

// The result of a fight on a panel, with its two buttons, around the middle of the screen, where it is to be placed. It
// is as high as what there is to tell. Only the buttons take touches.
class OutcomeSheet : public BaseView {
public:
    struct Options {
        Operation result{};
        // Animated, one thing enters after the other and the numbers count.
        Pace pace = Pace::Animated;
        Action onAgain{};
        Action onHome{};
    };

    // In percent of a level. An increment that passes 100 goes on in the next.
    struct Progress {
        int start = 0;
        int increment = 0;

        bool operator==(const Progress&) const = default;
    };

    explicit OutcomeSheet(Options options);

    Ref<Group> buttons;
    Ref<DisplayObject> againButton;
    Ref<DisplayObject> homeButton;

    // The player has already got the fight's experience.
    static Progress calculateXPProgressBarValues(const Operation& result);

private:
    struct Reward;

    void addBanner();
    void addSubtitle();
    void addHeroBenefits();
    void addLevel();
    void addRewards();
    void addRewardRow(const std::vector<Reward>& rewards);
    void addReward(Point place, const Reward& reward);
    void addReadyCards();
    DisplayObject& addButton(int side, const char* picture, const char* label, const Action& action);

    // Takes a strip of the panel below the last, and gives its middle.
    double nextRow(double height);
    // The object comes into sight after the motion's delay, from the motion's values.
    void enter(DisplayObject& object, Motion from) const;
    // At once, unless the sheet is animated.
    void at(int time, Action action) const;

    Options options_;
    const Operation& result_ = options_.result;
    // Its origin is the middle of the panel's top edge, as that of `buttons` is.
    Group& page_ = add<Group>();
    double bottom_ = 0;
};
