/*
 * Shows level, progress and gold and keeps them in step with mainPlayer. The constructor builds
 * the parts once; refresh fills them, updateGold changes the gold with or without effects, and
 * bonusTimer runs at each clickEvent to switch between the plain and the golden look. Two memories
 * of the gold work side by side: previousGoldAmount in the player serves the difference label,
 * shownGold_ tells this panel whether its number is out of date.
 */
#include "features/home/LevelPanel.h"

#include "core/ClockEvents.h"
#include "core/Language.h"
#include "core/Toolbox.h"
#include "features/home/HomeLayout.h"
#include "features/navigation/AccountScenes.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "ui/EffectsManager.h"

namespace {

constexpr Size fullBar{140, 13};
constexpr double goldRoom = 52;
constexpr Size goldenHourSize{58, 18};

} // namespace

LevelPanel::LevelPanel()
{
    // The button sits at the panel's origin. throwCoin relies on this: its coins belong to the
    // panel, yet aim at the icon's place within the button.
    button_ = add<ZNButtonView>({}, {.imageName = "Home/GV-home-progress.png",
                                     .onRelease = [] { scenes.gotoScene(SocialParams{}); },
                                     .id = "levelButton"});
    button_->scaleDecreaseAmount = 0.03;
    button_->add<Label>(HomeLayout::levelWord, {.text = Language["Level"], .size = 9, .maxWidth = 26});
    levelNumber_ = button_->add<Label>(HomeLayout::levelNumber, {.size = 19, .maxWidth = 32, .id = "level"});
    barFill_ = button_->add<Image>(HomeLayout::levelBar,
                                   {.name = "Home/GV-home-bar.png", .anchor = Anchor::left, .id = "levelBar"});

    goldIcon_ = button_->add<Image>(HomeLayout::goldIcon, {.name = Theme::goldIconImage, .size = {0, 19}});
    goldLabel_ = button_->add<ZNNumberLabelView>(HomeLayout::goldLabel, {.value = mainPlayer.gold,
                                                                         .fontSize = 14,
                                                                         .labelColor = Palette::darkBlueColor,
                                                                         .maxWidth = goldRoom,
                                                                         .anchor = Anchor::left,
                                                                         .scaleIncreaseAmount = 0.15,
                                                                         .id = "goldLabel"});
    difference_ = add<DifferenceLabel>(HomeLayout::goldDifference);

    goldenHour_ = button_->add<Group>(HomeLayout::goldenHour);
    goldenHour_->add<Shape>({}, {.size = goldenHourSize,
                                 .radius = goldenHourSize.height / 2,
                                 .fill = Palette::goldColor,
                                 .stroke = Theme::ink,
                                 .strokeWidth = 1.5});
    goldenTime_ = goldenHour_->add<Label>(
        {}, {.size = 11, .maxWidth = goldenHourSize.width - 8, .isLeftToRight = true, .id = "goldenHour"});
    clickEvent.connect(life, [this] { bonusTimer(); });
}

void LevelPanel::refresh()
{
    levelNumber_->setText(Language.adjustNumber(mainPlayer.level));
    const int percent = std::clamp(mainPlayer.levelProgress(), 0, 100);
    // Shorter than this, its round ends would be squeezed.
    barFill_->setWidth(std::max(fullBar.height, fullBar.width * percent / 100));
    barFill_->isVisible = percent > 0;
    updateGold(Pace::AtOnce);
    bonusTimer();
}

// The exchange stores the new amount at once: going from 1,000 to 1,250 gives a change of 250, and
// a second call gives 0. An animated call with nothing new ends early, but Pace::AtOnce always
// sets the label. The player's rollingGold chooses the effect: a rolling number with the
// difference beside it, or sparkles and an immediate number.
void LevelPanel::updateGold(Pace pace)
{
    // Each change is shown once, not at every visit.
    const std::int64_t change = mainPlayer.gold - std::exchange(mainPlayer.previousGoldAmount, mainPlayer.gold);
    if (std::exchange(shownGold_, mainPlayer.gold) == mainPlayer.gold && pace == Pace::Animated)
        return;
    if (!mainPlayer.rollingGold && pace == Pace::Animated)
        EffectsManager.sparkle(*this, 1000, goldLabel_->bounds(), 15);
    if (mainPlayer.rollingGold && change != 0)
        difference_->show(change);
    // A roll that is still under way must end before the next value is set, or two would work on
    // the same label.
    goldLabel_->cancelAndFinishAnimation();
    goldLabel_->setValue(mainPlayer.gold, mainPlayer.rollingGold ? pace : Pace::AtOnce);
}

void LevelPanel::catchCoins(Point from, std::int64_t gold)
{
    constexpr int coinsPerDigit = 3;
    constexpr int mostCoins = 18;
    // Three coins for each digit, but no more than 18: 250 gives 9, and a million would give 21
    // and is cut to 18. Zero or a loss gives none.
    const int coins = gold > 0 ? std::min(mostCoins, coinsPerDigit * int(toText(gold).size())) : 0;
    // The delay holds back the flight, not the spring: the coins burst out together and then leave
    // one after another, 30 apart.
    for (int index = 0; index < coins; ++index)
        throwCoin(contentToLocal(from), 30 * index);
}

void LevelPanel::bonusTimer()
{
    const Seconds left = mainPlayer.bonusRemainingTime();
    const bool isGolden = left > 0;
    // The player's end time is cleared here once it has passed, so this display also changes the
    // model.
    if (!isGolden)
        mainPlayer.bonusEndTime.reset();
    button_->image->setPicture(isGolden ? "Home/GV-home-golden-progress.png" : "Home/GV-home-progress.png");
    barFill_->setPicture(isGolden ? "Home/GV-home-golden-bar.png" : "Home/GV-home-bar.png");
    goldenHour_->isVisible = isGolden;
    goldenTime_->setText(Language.adjustNumber(Toolbox::getRemainingTime(left, Toolbox::TimeStyle::small)));
}

void LevelPanel::throwCoin(Point from, int delay)
{
    auto& coin = add<Image>(from, {.name = Theme::goldIconImage, .size = {0, 19}, .id = "coin"});
    coin.ignoresTouches = true;
    coin.setScale(0.3);

    const auto arrive = [this, &coin] {
        coin.removeSelf();
        // Coins arrive in quick succession, so the icon may still be shrinking from the last one.
        // That movement is stopped before the icon is enlarged again.
        stage.cancel(*goldIcon_);
        goldIcon_->setScale(1.4);
        stage.moveTo(*goldIcon_, {.time = 200, .scale = 1});
    };
    const auto fly = [&coin, delay, arrive] {
        constexpr int time = 480;
        // Two movements with different easings bend the path into a curve. They share time and
        // delay and so end together, and arrive hangs on just one of them, because it removes the
        // coin and must run once.
        stage.moveTo(coin, {.time = time, .delay = delay, .y = HomeLayout::goldIcon.y, .easing = Easing::inSine});
        stage.moveTo(coin, {.time = time,
                            .delay = delay,
                            .x = HomeLayout::goldIcon.x,
                            .easing = Easing::inCubic,
                            .onComplete = arrive});
    };
    // A random spot near the start, up to 42 to one side and 36 to the other, keeps the coins from
    // lying on top of each other.
    const Point spring = from + Point{dice.real(-42, 36), dice.real(4, 44)};
    stage.moveTo(coin,
                 {.time = 240, .x = spring.x, .y = spring.y, .scale = 1, .easing = Easing::outBack, .onComplete = fly});
}
