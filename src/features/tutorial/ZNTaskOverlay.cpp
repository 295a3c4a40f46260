/*
 * Shows the player's current task in a banner on the stage's top layer, ticks it when it is done
 * and brings on the next. perform() picks the operation by the step's key; completing a task ends
 * in show() with the same step, whose text is the next task, or in hide() if it has none. Each
 * operation renews running_, which owns the timers and animations, so that nothing left from the
 * one before interferes. Meanwhile the banner looks for a free place by itself in each frame.
 */
#include "features/tutorial/ZNTaskOverlay.h"

#include "core/Language.h"
#include "data/GameData.h"
#include "features/tutorial/TutorialManager2.h"
#include "scene/Image.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "scene/Text.h"
#include "ui/BaseView.h"
#include "ui/Exhibits.h"
#include "ui/Theme.h"
#include "ui/TopBar.h"
#include "ui/ZNDialogView.h"

namespace {

constexpr double stripHeight = 18;
// Below the buttons of a screen's bar, and above most of what its page shows.
constexpr double stripTop = TopBar::barHeight - 5;
constexpr double padding = 8;
constexpr Size boxSize{14, 14};
constexpr double boxGap = 4;

// Milliseconds.
constexpr int appearingTime = 1200;
// Counted from the start of the fade, so it has to be longer than appearingTime: the task stands
// fully visible for 700 ms before it is ticked.
constexpr int readingTime = 1900;
constexpr int tickedTime = 1000;

// Whether a box is open that no lesson has to do with.
bool isInPlayersBox()
{
    // May be null. Then a box that opens while no step is running counts as the player's own.
    const TutorialStep* next = TutorialManager2.stepInReach();
    return scenes.overlay() && !TutorialManager2.activeTutorialId && !(next && next->scene == scenes.overlayPath());
}

} // namespace

// The strip and the line of text on it are separate children, so that one task can give way to the
// next while the strip stays. An alpha of 0 means that the banner is not showing; isVisible only
// hides it for the moment.
class TaskBanner : public BaseView {
public:
    TaskBanner() : BaseView("taskBanner")
    {
        alpha = 0;
        ignoresTouches = true;
        stage.enterFrame.connect(life, [this] { keepClear(); });
    }

    void setTask(const std::string& task)
    {
        isOpen = true;
        label.setText(task);
        // Measured after the text is set. Box and label are centred as one: for a label 82 wide
        // the whole is 100, the box is centred at -43 and the label at 9, with the gap of 4
        // between them, and the strip becomes 116 wide.
        const double width = boxSize.width + boxGap + label.width();
        box.x = Language.mirrorX((boxSize.width - width) / 2);
        label.x = Language.mirrorX((width - label.width()) / 2);
        strip.setWidth(width + 2 * padding);
        setTicked(false);
    }

    void setTicked(bool isTicked) { box.setPicture(isTicked ? "Task/check_sign.png" : "Task/check_sign_off.png"); }

    // Aside from what a lesson is showing and from the mentor, or down to the edge.
    void keepClear()
    {
        if (alpha == 0)
            return;
        const double height = stripTop + stripHeight / 2;
        const double side = padding + strip.width() / 2;
        // In order of preference, for the first of equals is taken: if nothing is in the way, the
        // banner stays in the centre below the bar.
        const Point places[] = {{stage.centre().x, height},
                                {side, height},
                                {stage.width() - side, height},
                                {stage.centre().x, stage.height() - padding - stripHeight / 2}};
        const auto& mentor = mentorDialogs.current;
        // Adds up what the exhibits and the mentor, if there is one, cover of the strip at that
        // place. If even the best place is half covered, the banner is hidden until a later frame
        // finds room.
        const auto areaCovered = [&](Point place) {
            const Rect area = Rect::around(place, strip.size());
            return exhibits.areaWithin(area) + (mentor ? mentor->areaWithin(area) : 0);
        };
        setPosition(*std::ranges::min_element(places, {}, areaCovered));
        // While cards fight all over the screen, there is no room for it.
        isVisible = areaCovered(position()) < strip.localBounds().area() / 2 && !isInPlayersBox();
    }

    // The player has yet to do what it says.
    bool isOpen = false;
    // It takes several fights, and so outlasts a lesson that is given up.
    bool isLasting = false;

    Shape& strip = add<Shape>({}, {.size = {0, stripHeight},
                                   .radius = stripHeight / 2,
                                   .fill = Theme::ink.withAlpha(0.85),
                                   .stroke = Palette::creamColor,
                                   .strokeWidth = 1.5});
    Group& line = add<Group>();
    Text& label =
        line.add<Text>({}, {.size = 11, .font = Font::Title, .maxWidth = stage.width() / 2, .id = "taskText"});
    Image& box = line.add<Image>({}, {.name = "Task/check_sign_off.png", .size = boxSize, .id = "taskBox"});
};

void TaskOverlay::perform(const TutorialStep& step)
{
    if (step.key == "show")
        show(step);
    else if (step.key == "completeTask")
        completeTask(step);
    else if (step.key == "hide")
        hide();
}

// Only the first of the step's texts is used. The banner's own alpha isn't reset: after a tick the
// strip is still there, and just the new line fades in.
void TaskOverlay::show(const TutorialStep& step)
{
    const std::vector<std::string> tasks = gameData.tutorialTexts().localisedStringsForStep(step);
    if (tasks.empty())
        return hide();

    running_.renew();
    if (!banner_)
        banner_ = stage.topLayer.add<TaskBanner>();
    banner_->toFront();
    banner_->setTask(tasks.front());
    banner_->isLasting = !step.returnsAt.empty();
    // The line starts unseen and 3 higher, and drops into place between 600 and 1800 ms, when the
    // strip is already half there.
    banner_->line.alpha = 0;
    banner_->line.y = -3;
    stage.moveTo(*banner_, {.time = appearingTime, .alpha = 1, .owner = &running_});
    stage.moveTo(banner_->line, {.time = appearingTime,
                                 .delay = appearingTime / 2,
                                 .y = 0,
                                 .alpha = 1,
                                 .easing = Easing::outCubic,
                                 .owner = &running_});
    // Counted from now, not from the end of the fade. Without a delay the task stays until another
    // operation ends it.
    if (step.hideAfterDelay > 0)
        stage.after(running_, step.hideAfterDelay, [this] { hide(); });
}

void TaskOverlay::completeTask(const TutorialStep& step)
{
    // With no open task there is nothing to tick, so the step's own task comes at once.
    if (!banner_ || !banner_->isOpen)
        return show(step);

    running_.renew();
    banner_->toFront();
    banner_->setTicked(false);
    // An interrupted show() may have left the line half faded and out of place, and tick() moves
    // it on from where it is.
    banner_->line.alpha = 1;
    banner_->line.y = 0;
    if (banner_->alpha == 1)
        return tick(step);
    // He first has to read what it was.
    stage.moveTo(*banner_, {.time = appearingTime, .alpha = 1, .owner = &running_});
    // The step is copied, since the timer runs after the caller has returned.
    stage.after(running_, readingTime, [this, step] { tick(step); });
}

void TaskOverlay::tick(const TutorialStep& step)
{
    // Closed before the animation, so that a second completion during it goes straight to the next
    // task.
    banner_->isOpen = false;
    banner_->setTicked(true);
    banner_->box.setScale(1.5);
    stage.moveTo(banner_->box, {.time = 150, .scale = 1, .owner = &running_});
    // Relative, so it counts on the line being at alpha 1 and y 0. It leaves after 1000 ms and is
    // gone at 1600, when the next task is shown.
    stage.moveBy(banner_->line, {.time = 600,
                                 .delay = tickedTime,
                                 .y = 5,
                                 .alpha = -1,
                                 .easing = Easing::inSine,
                                 .owner = &running_,
                                 .onComplete = [this, step] { show(step); }});
}

// Leaves isOpen as it is: completeTask() can still bring the task back to tick it, and isLasting()
// still counts it.
void TaskOverlay::hide()
{
    running_.renew();
    if (banner_)
        stage.moveTo(*banner_, {.time = 900, .alpha = 0, .owner = &running_});
}

void TaskOverlay::drop()
{
    // Has to come first, or a fade that is still running would raise the alpha again.
    running_.renew();
    if (!banner_)
        return;
    banner_->alpha = 0;
    banner_->isOpen = false;
}

bool TaskOverlay::isLasting() const
{
    return banner_ && banner_->isOpen && banner_->isLasting;
}

// Goes by alpha alone, so it also holds during a fade and while the banner is hidden for want of
// room.
bool TaskOverlay::isShowing() const
{
    return banner_ && banner_->alpha > 0;
}
