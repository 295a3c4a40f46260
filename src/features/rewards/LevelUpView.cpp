/*
 * Lays a badge with the new level over the whole stage for a moment and then fades it out. `show`
 * puts the view into the top layer, and its constructor starts every timer, so it needs no further
 * call. Other code can pass its next step to `makeWay`, which holds it until the fading begins. No
 * pointer to the view is stored: `current` searches the top layer for it.
 */
#include "features/rewards/LevelUpView.h"

#include "core/BackKey.h"
#include "core/Language.h"
#include "model/Player.h"
#include "platform/Phone.h"
#include "scene/Image.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/Label.h"
#include "ui/Theme.h"
#include "ui/ZNDialogView.h"

namespace {

constexpr int entranceTime = 200;
constexpr int holdTime = 1900;
// Taken from the end of the hold: the badge fades from 1600 to 1900, and the rest of the view from
// 1900 to 2800.
constexpr int badgeFadeTime = 300;
constexpr int fadeTime = 900;
constexpr int starCount = 30;
constexpr double starFlight = 300;

void reportMilestone()
{
    const int level = mainPlayer.level;
    // Only these two levels are reported, and the setting is looked up under a key such as
    // "attributionLevel10Event".
    if (platform.device.isAndroid() && (level == 10 || level == 20))
        zarnNative.metrixSDK({{"operation", "NewEvent"},
                              {"eventSlug", platform.settings.service(concat("attributionLevel", level, "Event"))}});
}

} // namespace

void LevelUpView::show()
{
    // An earlier view may still be fading, and two at once would stack their backgrounds.
    remove();
    reportMilestone();
    AudioManager.playEffect("Audio/GV-rank-up.wav");
    stage.topLayer.add<LevelUpView>(stage.centre());
}

void LevelUpView::remove()
{
    if (LevelUpView* view = current())
        view->removeSelf();
}

void LevelUpView::makeWay(const Life& owner, Action next)
{
    // `fading_` is emitted once. A step connected after that would never run, so a view that is
    // already fading counts as gone and `next` runs at once.
    if (LevelUpView* view = current(); view && !view->isFading_)
        view->fading_.connect(owner, std::move(next));
    else
        next();
}

LevelUpView* LevelUpView::current()
{
    Ref<LevelUpView> found;
    stage.topLayer.forEachDescendant([&found](DisplayObject& object) {
        if (auto* view = dynamic_cast<LevelUpView*>(&object))
            found = *view;
    });
    return found.get();
}

LevelUpView::LevelUpView() : BaseView("levelUp")
{
    auto& background = add<Shape>({}, {.size = Stage::fullScreen, .fill = Color::black(0.7)});
    background.blockTouches();
    // Without an action, the key does nothing while the badge stands.
    backKey.claim(*this);
    mentorDialogs.holdBack(life);
    contentGroup_ = add<Group>();
    contentGroup_->add<Image>({}, {.name = "General/LevelUp.png"});
    contentGroup_->add<Text>(
        {0, 34}, {.text = Language["Level up"], .size = 17, .font = Font::Title, .color = Theme::ink, .maxWidth = 130});
    contentGroup_->add<Label>(
        {0, -17}, {.text = Language.adjustNumber(mainPlayer.level), .size = 60, .maxWidth = 70, .id = "levelLabel"});

    stage.moveFrom(background, {.time = entranceTime, .alpha = 0});
    stage.moveFrom(*contentGroup_, {.time = entranceTime, .alpha = 0.3});
    stage.moveFrom(*contentGroup_, {.time = 2400, .scale = 1.5, .easing = Easing::outElastic});
    stage.after(life, entranceTime, [this] { animateStars(); });
    stage.after(life, holdTime, [this] {
        // Set before the signal, so that a listener which calls `makeWay` again goes straight on
        // instead of waiting.
        isFading_ = true;
        fading_.emit();
    });
    // The badge goes first, and leaves the room to what comes next.
    stage.moveTo(*contentGroup_, {.time = badgeFadeTime, .delay = holdTime - badgeFadeTime, .alpha = 0});
    stage.fadeAway(*this, {.time = fadeTime, .delay = holdTime});
}

void LevelUpView::animateStars()
{
    for (int made = 0; made < starCount; ++made) {
        auto& star = contentGroup_->add<Image>({}, {.name = "Shop/Star.png", .size = {20, 20}});
        // The stars start at the centre, hidden behind the badge, and come out from under it. As
        // children of its group they also fade with it.
        star.toBack();
        // Any direction, with the same distance: 60 degrees ends at 150 across and about 260 down.
        const double angle = toRadians(dice.real(0, 360));
        stage.moveTo(star, {.time = 1500,
                            .delay = dice.between(0, 600),
                            .x = starFlight * std::cos(angle),
                            .y = starFlight * std::sin(angle),
                            .alpha = 0,
                            .easing = Easing::outCubic});
    }
}
