/*
 * Shows the gold waiting in the mine and lets the player collect it with a tap.
 * checkCollectedGold() runs at construction and on clickEvent, works out the amount from the time
 * since the last collection, and from it shows the heaps and offers or withdraws the bubble. A tap
 * on an offered bubble starts collect(), which sets isCollecting_ to hold those checks off until
 * the answer has come. After a success the flag stays up while the gain floats away; after a
 * failure it drops at once, and the next check may offer the bubble again.
 */
#include "features/home/MineGold.h"

#include "core/ClockEvents.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/home/BuildingView.h"
#include "features/home/HomeCalls.h"
#include "features/home/HomeLayout.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "rules/Buildings.h"
#include "ui/AudioManager.h"
#include "ui/EffectsManager.h"
#include "ui/Label.h"
#include "ui/Theme.h"

namespace {

constexpr std::int64_t leastToCollect = 100;
constexpr double restScale = 0.15;
constexpr int floatTime = 1500;

std::int64_t minedGold()
{
    const auto& mine = mainPlayer.goldBuilding;
    if (!mine || !mainPlayer.lastGoldCollectAt)
        return 0;
    // The time left until a past moment is negative, so its negation is the time mined since: -90
    // becomes 90 seconds.
    return Buildings::minedGold(mine->benefitFromAssignedCards(), -secondsLeft(*mainPlayer.lastGoldCollectAt));
}

} // namespace

MineGold::MineGold()
{
    for (const Point place : HomeLayout::goldHeaps) {
        auto& heap =
            add<Image>(place, {.name = "Home/GV-home-goldCab.png", .id = concat("goldHeap", heaps_.size() + 1)});
        heap.ignoresTouches = true;
        heaps_.emplace_back(heap);
    }
    bubble_ = add<Image>(HomeLayout::goldBubble,
                         {.name = "Home/GV-home-goldBubble.png", .anchor = Anchor::bottom, .id = "goldBubble"});
    bubble_->isVisible = false;
    bubble_->onTouch = [this](const Touch& touch) {
        // A bubble that is fading out can still be touched, but isOffered_ is already false then,
        // so a second tap does not collect twice.
        if (touch.phase == TouchPhase::Ended && isOffered_)
            collect();
        return true;
    };

    clickEvent.connect(life, [this] { checkCollectedGold(); });
    checkCollectedGold();
}

void MineGold::checkCollectedGold()
{
    // hideGoldBubble() has cleared isOffered_, so a check during a collection could bring the
    // bubble straight back.
    if (isCollecting_)
        return;
    // Comes before goldCollectionAllowed is read below.
    mainPlayer.updateGoldCollection();
    const std::int64_t amount = minedGold();
    const auto& mine = mainPlayer.goldBuilding;
    const bool hasWheel = mine && mine->level >= GoldBuildingView::wheelLevel;
    bubble_->setPosition(hasWheel ? HomeLayout::highGoldBubble : HomeLayout::goldBubble);

    const double storage = mine ? mine->benefitFromLevel() : 0;
    // With four heaps and a storage of 1000, 500 gold gives 2000, which reaches 1000 and 2000 but
    // not 3000, so two heaps show. The test for more than 0 matters without a mine, where the
    // storage is 0 and 0 >= 0 would show them all.
    for (size_t index = 0; index < heaps_.size(); ++index)
        heaps_[index]->isVisible = amount > 0 && double(amount * heaps_.size()) >= storage * double(index + 1);

    // The gold may also have been collected on another screen.
    const bool isWorthIt = amount >= leastToCollect && mainPlayer.goldCollectionAllowed;
    // Acts only when the offer changes; showing the bubble on every check would restart its
    // animation.
    if (isWorthIt && !isOffered_)
        showGoldBubble();
    else if (!isWorthIt && isOffered_)
        bubble_->isVisible = isOffered_ = false;
}

void MineGold::showGoldBubble()
{
    // A hide may still be running, and its end would make the new bubble invisible. Scale and
    // alpha are set anew because the hide has changed them.
    stage.cancel(*bubble_);
    bubble_->isVisible = isOffered_ = true;
    bubble_->alpha = 1;
    bubble_->setScale(restScale);
    const auto pulse = [this] {
        stage.moveTo(*bubble_,
                     {.time = 4000, .scale = 0.85, .easing = Easing::inOutBack, .iterations = 0, .goesBack = true});
    };
    stage.moveTo(*bubble_, {.time = 500, .scale = 1, .easing = Easing::outBack, .onComplete = pulse});
}

void MineGold::hideGoldBubble()
{
    isOffered_ = false;
    // The pulse works on the scale too, so it has to stop before the bubble shrinks.
    stage.cancel(*bubble_);
    stage.moveTo(*bubble_, {.time = 400, .scale = restScale});
    // The fade outlasts the shrinking by 400 ms, so it is the one that ends by hiding the bubble.
    stage.moveTo(*bubble_, {.time = 800, .alpha = 0, .easing = Easing::outExpo, .onComplete = [this] {
                                bubble_->isVisible = false;
                            }});
}

void MineGold::collect()
{
    isCollecting_ = true;
    EffectsManager.sparkle(*this, 100, bubble_->bounds(), 6, Effects::Spark::light);
    hideGoldBubble();
    const auto failedToCollectGold = [this,
                                      tell = tellWhenFree(showFailure("Gold collecting"))](const Failure& failure) {
        isCollecting_ = false;
        tell(failure);
    };
    // Both callbacks use this object and are guarded by its life, as the answer may come after it
    // is gone.
    collectGold(life.guard([this](std::int64_t collected) { didCollectGold(collected); }),
                life.guard(failedToCollectGold));
}

void MineGold::didCollectGold(std::int64_t collected)
{
    AudioManager.playEffect(Theme::goldCollectSoundEffectName);
    for (const auto& heap : heaps_)
        heap->isVisible = false;
    showGoldAnimation(collected);
    // A rich mine has its next hundred within a second.
    stage.after(life, floatTime, [this] { isCollecting_ = false; });
    callIfSet(onCollected, collected);
}

// Three moves run together: the label pops up in 300 ms, while rising and fading both take
// floatTime. The fade eases in, so the figure stays readable for much of the way.
void MineGold::showGoldAnimation(std::int64_t amount)
{
    auto& gain = add<Label>(
        HomeLayout::goldBubble - Point{0, 12},
        {.text = "+" + Language.amount(amount), .size = 20, .maxWidth = 96, .isLeftToRight = true, .id = "goldGain"});
    gain.ignoresTouches = true;
    stage.moveFrom(gain, {.time = 300, .scale = 0.3, .easing = Easing::outBack});
    stage.moveBy(gain, {.time = floatTime, .y = -50, .easing = Easing::outQuad});
    stage.fadeAway(gain, {.time = floatTime, .easing = Easing::inQuart});
}
