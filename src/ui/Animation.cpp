/*
 * Loops a base animation on track 0 and lets `playNext` lay the added ones over it, each call
 * setting the timer for the next. Those timers belong to `changes_`, so ending that life breaks
 * the chain.
 */
#include "ui/Animation.h"

#include "core/Checks.h"
#include "platform/Platform.h"
#include "scene/Stage.h"

namespace {

constexpr double designHeight = 480;

Skeleton::Options skeletonOf(const Animation::Options& options)
{
    const auto pictureFor = [folder = options.picturesPath](const std::string& attachment) {
        return folder + attachment + ".png";
    };
    // Scales to the height of the stage: at 720 points, 720 / 480 = 1.5.
    return {SkeletonData::load(options.jsonPath), pictureFor, stage.height() / designHeight, options.id};
}

int entryOr(const std::vector<int>& list, int index, int otherwise)
{
    return index < std::ssize(list) ? list[index] : otherwise;
}

} // namespace

// The base reads `options` before they are moved into the member.
Animation::Animation(Options options) : Skeleton(skeletonOf(options)), options_(std::move(options))
{
    if (!options_.baseAnimate.empty())
        setAnimation(0, options_.baseAnimate, true);
    // `playNext` falls back on the first delay, so it must not run with an empty list.
    if (!options_.addAnimates.empty() &&
        checkAssert(!options_.delayBeforeChangeAnimation.empty(), "Added animations need a delay", "Animation"))
        playNext();
}

void Animation::destroyAnimation()
{
    changes_.end();
    pause();
}

void Animation::playNext()
{
    const int count = int(options_.addAnimates.size());
    // In order, three animations give 0, 1, 2 and then 0 again.
    const int index =
        options_.makeRandomAnimate ? dice.between(0, count - 1) : std::exchange(next_, (next_ + 1) % count);
    setAnimation(entryOr(options_.trackIndex, index, 1), options_.addAnimates[index], options_.addedAnimationsLoop);
    const auto& delays = options_.delayBeforeChangeAnimation;
    stage.after(changes_, entryOr(delays, index, delays.front()), [this] { playNext(); });
}
