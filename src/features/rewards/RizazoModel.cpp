/*
 * Builds a small animated creature that a touch squashes. The constructor settles the colour,
 * loads the sheet for it and gives the sprite four named sequences, among which the `setupFor`
 * methods switch. A touch leads to `squash`, which leaves a fading splat on the top layer, while
 * `removeAndCancel` takes the creature away without one.
 */
#include "features/rewards/RizazoModel.h"

#include "base/Strings.h"
#include "core/Constants.h"
#include "model/AchievementManager.h"
#include "platform/Platform.h"
#include "scene/Stage.h"

namespace {

constexpr int colours = 4;
// The last colour makes way for this one, which wears a red cap.
constexpr int norouzColour = 5;
constexpr int blueOnButtons = 2;
// Before its scale. In the village it fits through a door.
constexpr Size frameSize{76, 76};

// With `Constants.Is_Norouz` set, 4 becomes 5, whether it was asked for or drawn by the dice; 1 to
// 3 stay as they are.
int chooseColour(std::optional<int> wanted)
{
    const int number = wanted ? *wanted : dice.between(1, colours);
    return number == colours && Constants.Is_Norouz ? norouzColour : number;
}

Sprite::Options walks(const std::string& colour)
{
    const SpriteSheet& sheet = pictures.sheet("Animations/GV-animations-rizazo" + colour);
    // `frontMove2` shares these frames but ends after one loop, so that `onEnded` can mark the end
    // of a round.
    const std::vector<int> front = sheet.framesNamed("b_front_");
    return {.sheet = sheet,
            .sequences = {{"frontMove", front},
                          {"backMove", sheet.framesNamed("a_back_")},
                          {"sideMove", sheet.framesNamed("c_side_")},
                          {.name = "frontMove2", .frames = front, .loopCount = 1}}};
}

} // namespace

RizazoModel::RizazoModel(const Options& options) : options_(options), colorNumber_(chooseColour(options.colorNumber))
{
    id = "rizazo";
    // Tests the colour that was asked for, so a 2 drawn by the dice keeps its numbered sheet even
    // on a button.
    const bool isBlue = options.buttonMode && options.colorNumber == blueOnButtons;
    view = add<Sprite>({}, walks(isBlue ? "Blue" : toText(colorNumber_)));
    view->setSize(frameSize);
    view->setScale(options.scale);
    view->tint = options.tint;
    if (options.buttonMode)
        setupForButton();

    onTouch = [this](const Touch&) {
        squash();
        return true;
    };
}

void RizazoModel::removeAndCancel(bool fade)
{
    stop();
    stage.cancel(*this);
    if (fade)
        stage.fadeAway(*this, {.time = 500});
    else
        removeSelf();
}

void RizazoModel::squash()
{
    // Comes before `removeSelf`, because the splat is placed by the creature's position on the
    // screen.
    leaveSplat();
    removeSelf();
    // The switch for effects doesn't silence it.
    platform.speaker->play("Animations/splat.wav");
    if (!options_.isLoading)
        AchievementManager.rizazoSquash();
}

// It lies on the glass, whatever comes to be shown beneath.
void RizazoModel::leaveSplat() const
{
    auto& splat = stage.topLayer.add<Image>(
        localToContent() + Point{0, 5},
        {.name = concat("Animations/GV-splat", colorNumber_, ".png"), .tint = options_.tint, .id = "splat"});
    // Keeps the splat in proportion: at the normal 0.4 the picture has its own size, at 0.2 half
    // of it.
    splat.setScale(options_.scale / normalScale);
    splat.ignoresTouches = true;
    stage.fadeAway(splat, {.time = 300, .delay = 4000});
}
