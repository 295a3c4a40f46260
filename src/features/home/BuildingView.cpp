/*
 * Gives a village building its layers and its answer to touch. `refresh` hands a changed level to
 * the subclass's `build`, which fills `behind`, the picture and `inFront`; a touch that ends over
 * the building hands the current level to `release`. The groups must exist before parts are added,
 * so the constructor calls `clear` once itself.
 */
#include "features/home/BuildingView.h"

#include "data/TutorialData.h"
#include "features/tutorial/TutorialManager2.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/Theme.h"

namespace {

constexpr double pressedBrightness = 100.0 / 255 - 1;
// A finger that moves keeps the building grey only within this box, and only for a while.
constexpr Rect greyArea = Rect::around({}, {74, 88}).grown(-10);
constexpr int restoreTime = 500;

} // namespace

BuildingView::BuildingView(std::string name, Size hitSize) : BaseView(std::move(name))
{
    touchArea = Rect::around({}, hitSize);
    onTouch = [this](const Touch& touch) { return handle(touch); };
    clear();
}

void BuildingView::refresh(int level)
{
    // Before the first call no level is held, so even 0 builds. `std::exchange` stores the new
    // level before `build` runs and passes on the old one: from 2 to 4 it calls build(4, 2).
    if (currentSetup_ != level)
        build(level, std::exchange(currentSetup_, level));
}

void BuildingView::clear()
{
    elements_.remove();
    elements_ = add<Group>();
    elements_->ignoresTouches = true;
    behind = elements_->add<Group>();
    inFront = elements_->add<Group>();
}

Image& BuildingView::setPicture(const std::string& name, double bottom)
{
    picture_.remove();
    picture_ = elements_->add<Image>({0, bottom}, {.name = name, .anchor = Anchor::bottom, .id = id + ".picture"});
    // The new picture is added on top of the rest, so the front parts have to be raised over it
    // again.
    inFront->toFront();
    return *picture_;
}

bool BuildingView::handle(const Touch& touch)
{
    if (touch.phase == TouchPhase::Began) {
        stage.input.setFocus(*this);
        setGrey(true);
        return true;
    }
    // A touch that has lost the focus is swallowed without effect, but a cancelled one goes on, to
    // take the grey away.
    if (stage.input.focus() != this && touch.phase != TouchPhase::Cancelled)
        return true;

    const Point place = contentToLocal(touch.position);
    restoring_.renew();
    if (touch.phase == TouchPhase::Moved && greyArea.contains(place))
        stage.after(restoring_, restoreTime, [this] { setGrey(false); });
    else
        setGrey(false);

    // This asks whether a level is held, not what it is, so a locked building at 0 answers too.
    if (touch.phase == TouchPhase::Ended && covers(place) && currentSetup_) {
        AudioManager.playEffect(Theme::buttonTouchSoundName);
        release(*currentSetup_);
    }
    return true;
}

void BuildingView::setGrey(bool isGrey)
{
    elements_->forEachDescendant([isGrey](DisplayObject& part) {
        if (auto* image = dynamic_cast<Image*>(&part))
            image->brightness = isGrey ? pressedBrightness : 0;
    });
}

void explainLockedBuilding(const std::string& text, const std::string& side, Action next)
{
    const TutorialStep step{
        .id = -1, .type = "informative", .balloon = {.text = {text}, .image = "Rizizuv", .size = "semi", .dir = side}};
    TutorialManager2.processInformativeTutorial(step, std::move(next));
}
