/*
 * Draws one day of the daily rewards: icon, gold, day number and a check box, placed from the side
 * where a line begins. The status decides the rest. Today's row starts with an empty box and runs
 * a timed chain, from the celebration to the falling tick and its landing, while the other rows
 * are shaded and stay still.
 */
#include "features/rewards/DailyRewardItemView.h"

#include "core/Language.h"
#include "rules/Rewards.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/EffectsManager.h"
#include "ui/ZNNumberLabelView.h"

namespace {

constexpr char tickedBox[] = "Rewards/GV-SignedOpenCheckBox.png";
constexpr char emptyBox[] = "Rewards/GV-UnsignedOpenCheckBox.png";

constexpr int celebrationDelay = 2000;
// Counted from the start of the celebration and not from the row's creation, so the tick begins to
// fall after 2000 + 2100 = 4100.
constexpr int tickDelay = 2100;

} // namespace

DailyRewardItemView::DailyRewardItemView(const Options& options) : BaseView(concat("day", options.dayNumber))
{
    const double height = options.size.height;
    // By their distance from the side on which a line begins.
    const auto at = [&](double x) { return Point{Language.mirrorX(x - options.size.width / 2), 0}; };
    // Days that are multiples of `richDay` show a box instead of the gold pack, and their amount
    // in another colour.
    const bool isRich = options.dayNumber % Rewards::richDay == 0;

    add<Image>({}, {.name = "cell_background.png", .size = options.size});
    // In a row of 250 by 40 this is 40 * 0.6 = 24 from the leading side, so 24 - 125 = -101 from
    // the centre before mirroring.
    const Point iconPlace = at(height * 0.6);
    add<Image>(iconPlace, {.name = isRich ? "Shop/GV-mysterious-box-closed.png" : "Shop/4. Gold Pack.png",
                           .size = {height - 5, height - 5},
                           .id = id + ".icon"});
    add<ZNGoldLabelView>(at(height * 1.2), {.value = options.rewardAmount,
                                            .fontSize = 14,
                                            .labelColor = isRich ? Theme::gainedAttributeColor : Palette::darkBlueColor,
                                            .showSign = true,
                                            .maxWidth = 56,
                                            .image = "BattleItems/GV-Outcome-gold.png",
                                            .mode = Language.languageAlignment(),
                                            .anchor = Language.leadingAnchor(),
                                            .id = id + ".gold"});
    add<Text>(at(options.size.width - height * 1.1),
              {.text = Language.localizedString("Number of Reward Day", {{"num", options.dayNumber}}),
               .size = 11,
               .color = Palette::darkBlueColor,
               .maxWidth = 64,
               .anchor = Language.trailingAnchor()});
    // Today's box is still empty here, and `dropTick` changes its picture later.
    checkBox_ = add<Image>(at(options.size.width - height * 0.6),
                           {.name = options.status == Status::Rewarded ? tickedBox : emptyBox,
                            .size = Size{height, height} * 0.8,
                            .id = id + ".box"});

    // The shade is added last and so lies over the whole row, which leaves today's as the bright
    // one.
    if (options.status == Status::Today)
        stage.after(life, celebrationDelay, [this, iconPlace] { animateCurrentRewardView(iconPlace); });
    else
        add<Shape>({}, {.size = {options.size.width - 2, height - 2}, .radius = 7, .fill = Color::black(0.1)});
}

void DailyRewardItemView::animateCurrentRewardView(Point iconPlace)
{
    // The row grows a little beyond its place, and its neighbours would otherwise cover the edges.
    toFront();
    stage.moveTo(*this, {.time = 600, .scale = 1.02});
    // The delays chain the three moves: the row swells until 600, shrinks until 1200 and is back
    // to normal at 1320.
    stage.moveTo(*this, {.time = 600, .delay = 600, .scale = 0.99, .alpha = 0.8});
    stage.moveTo(*this, {.time = 120, .delay = 1200, .scale = 1, .alpha = 1});
    EffectsManager.rewardEffect(iconPlace, *this);
    stage.after(life, tickDelay, [this] { dropTick(); });
}

void DailyRewardItemView::dropTick()
{
    const auto land = [this] {
        AudioManager.playEffect(Theme::checkBoxSound);
        // The drop lands after 600, when the fade over 1200 is only half done. It is cancelled and
        // the box made opaque, so that the two don't pull at `alpha` while the box blinks.
        stage.cancel(*checkBox_);
        checkBox_->alpha = 1;
        stage.moveTo(*checkBox_, {.time = 480, .alpha = 0.6, .goesBack = true});
    };
    checkBox_->setPicture(tickedBox);
    stage.moveFrom(*checkBox_, {.time = 1200, .alpha = 0});
    stage.moveFrom(*checkBox_, {.time = 600, .y = -30, .scale = 1.4, .onComplete = land});
}
