/*
 * Builds a banner of two name bars that slide in from opposite sides and meet under an emblem,
 * with or without a burst of light that uncovers it. The constructor puts all parts in place but
 * hidden, and `animationEffect` shows them and starts the bars afresh at each call.
 * `showBlackOverlay` darkens the stage and later moves and scales the banner as a whole. The bars
 * move inside the banner, so both animations can run side by side.
 */
#include "features/battle/BossBattleAlert.h"

#include "core/Language.h"
#include "model/Player.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/Label.h"

namespace {

constexpr char tag[] = "quest_trans";
constexpr int bossNameCount = 4;

constexpr double barStart = 300;
// The right bar's height on the banner. The left one lies as far to the other side.
constexpr double barOffset = -10;
constexpr double nameMargin = 12;
constexpr int slideTime = 500;

constexpr int flashDelay = 75;
constexpr int flashTime = 400;

constexpr int darkTime = 1250;
constexpr int withdrawalTime = 700;

std::string anyBossName()
{
    return Language[concat("Boss Name", dice.between(1, bossNameCount))];
}

} // namespace

BossBattleAlert::BossBattleAlert(const Options& options) : BaseView("bossBattleAlert"), barWidth_(options.barSize.width)
{
    banner_.isVisible = false;
    banner_.ignoresTouches = true;
    leftText = addBar(leftBar_, -1, mainPlayer.isNameTemp ? Language["My Cards"] : mainPlayer.name, options);
    rightText = addBar(rightBar_, 1, options.opponentName.empty() ? anyBossName() : options.opponentName, options);
    circle_ = banner_.add<Image>({}, {.name = "BattleItems/GV-VS.png", .size = options.vsImageSize, .id = "versus"});
}

Text& BossBattleAlert::addBar(Group& bar, int side, const std::string& name, const Options& options)
{
    bar.y = side * barOffset;
    bar.add<Image>(
        {}, {.name = side < 0 ? "BattleItems/GV-VS-own.png" : "BattleItems/GV-VS-enemy.png", .size = options.barSize});
    // The name keeps to the part of the bar that the emblem leaves free.
    const double covered = options.vsImageSize.width / 2;
    // The emblem covers the inner end of each bar, so the name is centred in what is left. With
    // the default sizes 75 of 200 are covered: the name moves 37.5 outwards and may be 200 - 75 -
    // 24 = 101 wide.
    return bar.add<Label>({side * covered / 2, 0}, {.text = name,
                                                    .size = options.fontSize,
                                                    .maxWidth = barWidth_ - covered - 2 * nameMargin,
                                                    .id = side < 0 ? "leftText" : "rightText"});
}

void BossBattleAlert::animationEffect(bool withLight)
{
    banner_.isVisible = true;
    slideIn(leftBar_, -1);
    slideIn(rightBar_, 1);
    light_.remove();
    circle_->isVisible = !withLight;
    if (withLight)
        flash();
}

void BossBattleAlert::slideIn(Group& bar, int side) const
{
    // A repeated call starts from outside again, without a move still under way pulling at the
    // same bar.
    stage.cancel(bar);
    bar.x = side * barStart;
    // The bar ends half its width from the middle, so the inner ends meet at 0. A bar of 200 goes
    // from 300 to 100.
    stage.moveTo(bar, {.time = slideTime, .x = side * barWidth_ / 2, .easing = Easing::outQuart, .tag = tag});
}

void BossBattleAlert::flash()
{
    light_ = banner_.add<Image>({-10, 0}, {.name = "General/GV-rankup-glow1.png", .size = {200, 200}, .id = "light"});
    light_->alpha = 0;
    const auto reveal = [this] {
        circle_->isVisible = true;
        stage.fadeAway(*light_, {.time = flashTime, .scale = 15, .tag = tag});
    };
    // Two moves share the light: it is fully bright after 75 + 200 ms, and goes on growing until
    // 475 ms, when the emblem appears beneath it.
    stage.moveTo(*light_, {.time = flashTime / 2, .delay = flashDelay, .alpha = 1, .tag = tag});
    stage.moveTo(*light_, {.time = flashTime, .delay = flashDelay, .scale = 10, .tag = tag, .onComplete = reveal});
}

void BossBattleAlert::showBlackOverlay(Point restingPlace, double restingScale)
{
    removeBlackOverlay();
    blackOverlay_ = add<Shape>(contentToLocal(stage.centre()),
                               {.size = Stage::fullScreen, .fill = Color::black(0.7), .id = "blackOverlay"});
    blackOverlay_->toBack();
    blackOverlay_->blockTouches();

    // Whoever cancels the tag must not leave the screen dark.
    const auto lift = [layer = blackOverlay_] { layer.remove(); };
    stage.moveTo(
        *blackOverlay_,
        {.time = withdrawalTime, .delay = darkTime, .alpha = 0, .tag = tag, .onComplete = lift, .onCancel = lift});

    // The resting place is given on the stage, but the banner is placed within this view.
    const Point place = contentToLocal(restingPlace);
    stage.moveTo(banner_, {.time = withdrawalTime,
                           .delay = darkTime,
                           .x = place.x,
                           .y = place.y,
                           .scale = restingScale,
                           .easing = Easing::outExpo,
                           .tag = tag});
}
