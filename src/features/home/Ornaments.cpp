/*
 * Makes the moving and still ornaments that buildings are dressed with. Flags and torches get
 * their sprite options from looping(), then set their scale and start at a random frame, so that
 * several of them seldom move in step. Smoke stays empty until puff() adds clouds, which it takes
 * from a sheet through addSheetPart().
 */
#include "features/home/Ornaments.h"

#include "platform/Platform.h"
#include "scene/Stage.h"

namespace {

Sprite::Options looping(const std::string& sheetName, std::string_view stem, int time, std::string id)
{
    const SpriteSheet& sheet = pictures.sheet(sheetName);
    return {.sheet = sheet, .sequences = {{.frames = sheet.framesNamed(stem), .time = time}}, .id = std::move(id)};
}

} // namespace

FlagModelView::FlagModelView(Color cloth, double scale)
    : Sprite(looping("Animations/GV-animations-flag", "Flag_", 700, "flag"))
{
    tint = cloth;
    setScale(scale);
    // The upper bound must not exceed the number of flag frames in the sheet.
    setFrame(dice.between(1, 10));
    play();
}

TorchModel::TorchModel(double scale) : Sprite(looping("Animations/GV-animation-fire", "Fire_", 1500, "torch"))
{
    // The caller's scale is relative to 0.8: a torch asked for at 0.8 is drawn at 0.64.
    setScale(0.8 * scale);
    setFrame(dice.between(1, 18));
    play();
}

Smoke::Smoke(const Options& options) : options_(options)
{
    ignoresTouches = true;
}

void Smoke::puff()
{
    // The number of clouds is drawn once, before the first round.
    for (int left = dice.between(1, 3); left > 0; --left) {
        Image& cloud = addSheetPart(*this, {}, "Home/GV-Mine-sheet", "Cloud");
        cloud.setScale(0.1);
        cloud.alpha = 0;
        // Starts only when the cloud has finished growing, so that the two moves do not both work
        // on its alpha.
        const auto rise = [this, &cloud] { stage.fadeAway(cloud, {.time = options_.riseTime, .y = -options_.rise}); };
        stage.moveTo(cloud, {.time = 300,
                             .delay = 50,
                             .x = dice.real(-options_.spread, options_.spread),
                             .y = -dice.real(6, 14),
                             .scale = dice.real(0.4, options_.largestScale),
                             .alpha = 0.9,
                             .easing = Easing::outQuad,
                             .onComplete = rise});
    }
}

Image& addSheetPart(Group& group, Point place, const std::string& sheetName, const std::string& partName)
{
    const SpriteSheet& sheet = pictures.sheet(sheetName);
    auto& part = group.add<Image>(place, sheet, sheet.getFrameIndex(partName));
    // The part can later be found by its name in the sheet.
    part.id = partName;
    return part;
}
