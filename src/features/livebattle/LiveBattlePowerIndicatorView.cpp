/*
 * Draws a balance between two sides as two fills, of which one at a time is meant to have a width.
 * A new value either lets the leading fill grow or shrink to its length or, if the lead changes,
 * empties that fill first and then hands over to the other.
 */
#include "features/livebattle/LiveBattlePowerIndicatorView.h"

#include "scene/Stage.h"
#include "ui/Label.h"

namespace {

constexpr int emptyingTime = 1000;
constexpr int growingTime = 2000;
constexpr double textMargin = 7;

} // namespace

LiveBattlePowerIndicatorView::LiveBattlePowerIndicatorView(const Options& options)
    : BaseView(options.id), own_(addHalf(options, true)), enemy_(addHalf(options, false))
{
    ignoresTouches = true;
}

LiveBattlePowerIndicatorView::Half LiveBattlePowerIndicatorView::addHalf(const Options& options, bool isOwn)
{
    const Size size{(options.size.width - options.gap) / 2, options.size.height};
    const double side = isOwn ? -1 : 1;
    // Both pictures hang by their inner end, so a greater width reaches outwards. A size of 200
    // with a gap of 14 makes halves of 93 that begin at -7 and 7.
    const Point innerEnd{side * options.gap / 2, 0};
    const Point anchor = isOwn ? Anchor::right : Anchor::left;
    const char* frame = isOwn ? "LiveBattle/Score frame.png" : "LiveBattle/Score frame1.png";
    add<Image>(innerEnd, {.name = frame, .size = size, .anchor = anchor});
    auto& fill = add<Image>(innerEnd, {.name = isOwn ? "LiveBattle/win2.png" : "LiveBattle/lose2.png",
                                       .size = size,
                                       .anchor = anchor,
                                       .id = isOwn ? "ownFill" : "enemyFill"});
    fill.setWidth(0);
    add<Label>(innerEnd + Point{side * size.width / 2, 0}, {.text = isOwn ? options.redSideName : options.greenSideName,
                                                            .size = 12,
                                                            .maxWidth = size.width - 2 * textMargin,
                                                            .id = isOwn ? "ownName" : "enemyName"});
    return {fill, size.width};
}

void LiveBattlePowerIndicatorView::setNumber(double value, Pace pace)
{
    finalValue_ = std::clamp(value, -1.0, 1.0);
    // This drops the movement under way together with its onComplete. Otherwise a change of sides
    // from an earlier call could still come and undo this one.
    moving_.renew();
    // Zero counts as the player's lead. At -0.5 the enemy's fill gets half its length, 46.5 of 93.
    const bool staysAhead = (finalValue_ >= 0) == isOwnLeading_;
    const auto changeSides = [this] {
        leading().fill->setWidth(0);
        isOwnLeading_ = !isOwnLeading_;
    };
    if (pace == Pace::AtOnce) {
        if (!staysAhead)
            changeSides();
        leading().fill->setWidth(std::abs(finalValue_) * leading().length);
    } else if (staysAhead) {
        grow();
    } else {
        // The lead changes hands only when the old fill is empty. A call that interrupts the
        // emptying still finds the side that can be seen as the leading one.
        const auto goOn = [=, this] {
            changeSides();
            grow();
        };
        stage.moveTo(
            *leading().fill,
            {.time = emptyingTime, .width = 0, .easing = Easing::outQuad, .owner = &moving_, .onComplete = goOn});
    }
}

void LiveBattlePowerIndicatorView::grow()
{
    stage.moveTo(*leading().fill, {.time = growingTime,
                                   .width = std::abs(finalValue_) * leading().length,
                                   .easing = Easing::outQuad,
                                   .owner = &moving_});
}
