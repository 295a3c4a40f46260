/*
 * Lets the player pick one of three closed boxes and shows the prize in whichever it is. `create`
 * spreads the boxes and makes them wobble. A tap runs `pick`, which turns the row until the picked
 * box is in the middle; after the swing, `open` replaces it with its open picture, marks the other
 * two places as missed and adds the claim button. That button just closes the overlay, and the
 * caller's callback runs from `destroy`.
 */
#include "core/Language.h"
#include "features/rewards/WheelOfFortuneParams.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/EffectsManager.h"
#include "ui/Label.h"
#include "ui/ParentStandardBaseOverlayClass.h"
#include "ui/ZNButtonView.h"

namespace {

// The order matters: an index here is also the box's first place and the `picked` number, by which
// `open` finds the colour again after the boxes have been turned.
constexpr const char* colours[] = {"red", "yellow", "blue"};
// The box that is picked goes to the middle one.
constexpr Point places[] = {{-135, -10}, {0, 35}, {135, -10}};
constexpr int moveTime = 500;

// The chance box's three boxes. Whichever the player picks holds the prize that the server has drawn.
class WheelOfFortuneView final : public ParentStandardBaseOverlayClass {
    void create(const SceneParams& params) override
    {
        ParentStandardBaseOverlayClass::create(params);
        params_ = params.as<WheelOfFortuneParams>();
        mask->alpha = 0.8;
        title_ = contentGroup->add<Label>({0, -110}, {.text = Language["WheelOfFortuneTitle"], .size = 20});
        for (int index = 0; index < std::ssize(colours); ++index) {
            auto& box = contentGroup->add<Image>({}, {.name = concat("WheelOfFortune/", colours[index], "Box.png"),
                                                      .id = concat(colours[index], "Box")});
            box.onTap = [this, index] { pick(index); };
            stage.moveTo(box, {.time = moveTime, .delay = 100, .x = places[index].x, .y = places[index].y});
            EffectsManager.wobble(box, 5, Effects::wobbleTime, choosing_);
            boxes_.emplace_back(box);
        }
    }

    // However it is closed, the prize is the player's.
    void destroy() override { callIfSet(params_.claimButtonCallback); }

    // Picking the left box, 0, rotates by (0 + 2) % 3 = 2, so red, yellow, blue become blue, red,
    // yellow. The right one, 2, rotates by 1 and gives yellow, blue, red. From here on the picked
    // box has index 1.
    void pick(int picked)
    {
        // Stops the wobble, which would otherwise work against the rotation that `swing` resets.
        choosing_.end();
        title_.remove();
        // All three go round by one place, unless the picked one is in the middle already.
        std::ranges::rotate(boxes_, boxes_.begin() + (picked + 2) % 3);
        // A middle box needn't travel, so with 0 the others take their smaller size and the box
        // opens without a wait.
        const int time = picked == 1 ? 0 : moveTime;
        for (int index = 0; index < std::ssize(boxes_); ++index)
            swing(*boxes_[index], places[index], index == 1, time);
        stage.after(life, time, [this, picked] { open(picked); });
    }

    // One direction arrives before the other, so that the boxes pass each other on curves.
    static void swing(Image& box, Point place, bool isPicked, int time)
    {
        // 500 gives 375: the picked box has its height and size after 375 ms and slides sideways
        // until 500, and the other two do it the other way round.
        const int shorter = time * 3 / 4;
        // All three boxes come through here, so the first pick is final.
        box.onTap = {};
        // The entrance may still be running if the player taps early, and would pull the box back
        // to its old place.
        stage.cancel(box);
        box.rotation = 0;
        stage.moveTo(box, {.time = isPicked ? time : shorter, .x = place.x, .easing = Easing::inSine});
        stage.moveTo(box, {.time = isPicked ? shorter : time,
                           .y = place.y,
                           .scale = isPicked ? 1 : 0.75,
                           .easing = Easing::inOutSine});
    }

    void open(int picked)
    {
        boxes_[1].remove();
        contentGroup->add<Image>(places[1], {.name = concat("WheelOfFortune/", colours[picked], "OpenBox.png")});
        contentGroup->add<Label>(places[1] + Point{0, -62}, {.text = params_.winnerBoxText,
                                                             .size = 22,
                                                             .maxWidth = 150,
                                                             .maxHeight = 60,
                                                             .anchor = Anchor::bottom,
                                                             .id = "won"});
        // The first text goes to the left and the second to the right, unless the right box was
        // picked: then `first` is 2, and the second text goes to 2 - 2 = 0.
        const int first = picked == 2 ? 2 : 0;
        showMissed(places[first], params_.firstBoxText, "firstMissed");
        showMissed(places[2 - first], params_.secondBoxText, "secondMissed");

        AudioManager.playEffect(Theme::goldCollectSoundEffectName);
        EffectsManager.showFireworkEffect(stage.centre());
        contentGroup->add<ZNButtonView>(
            {0, 125}, {.label = Language["GetReward"], .onRelease = [this] { hideWithAnimation(); }, .id = "claim"});
    }

    void showMissed(Point place, const std::string& text, const char* name)
    {
        contentGroup->add<Image>(place + Point{18, 16}, {.name = "WheelOfFortune/uncheck_sign.png", .size = {36, 36}});
        contentGroup->add<Label>(
            place + Point{0, -34},
            {.text = text, .size = 13, .maxWidth = 110, .maxHeight = 36, .anchor = Anchor::bottom, .id = name});
    }

    WheelOfFortuneParams params_;
    Ref<Text> title_;
    // By their places.
    std::vector<Ref<Image>> boxes_;
    Life choosing_{life};
};

} // namespace

std::unique_ptr<Scene> makeWheelOfFortuneView()
{
    return std::make_unique<WheelOfFortuneView>();
}
