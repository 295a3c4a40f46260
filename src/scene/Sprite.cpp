/*
 * Works out the frame to show from the time played. `playedBefore_` holds what was played up to
 * the last pause and `startedAt_` when the current run began, so `frame` needs no steps of its
 * own; a timer is set only to end a sequence with a loop count.
 */
#include "scene/Sprite.h"

#include "base/Log.h"
#include "scene/Stage.h"

#include <numeric>

namespace {

int firstFrame(const Sprite::Options& options)
{
    // Runs before the constructor fills in empty frame lists, so an empty one has to mean frame 1
    // here.
    return options.sequences.at(0).frames.empty() ? 1 : options.sequences[0].frames[0];
}

} // namespace

Sprite::Sprite(Options options)
    : Image(options.sheet, firstFrame(options)), sheet_(std::move(options.sheet)),
      sequences_(std::move(options.sequences)), firstFrameSize_(size())
{
    id = std::move(options.id);
    for (Sequence& sequence : sequences_) {
        // Both the time and the number of frames serve as divisors later, so neither may be 0.
        sequence.time = std::max(sequence.time, 1);
        if (sequence.frames.empty()) {
            sequence.frames.resize(std::max<size_t>(sheet_.frames.size(), 1));
            std::iota(sequence.frames.begin(), sequence.frames.end(), 1);
        }
    }
}

void Sprite::setSequence(std::string_view name)
{
    pause();
    playedBefore_ = 0;
    // With an unknown name the old sequence stays, stopped at its start.
    if (const auto found = std::ranges::find(sequences_, name, &Sequence::name); found != sequences_.end())
        current_ = found - sequences_.begin();
    else
        log("Missing sprite sequence", name);
}

void Sprite::setFrame(int place)
{
    const bool wasPlaying = isPlaying();
    pause();
    const int count = int(current().frames.size());
    // Place 3 of 4 in 1000 ms is 500 ms, from which `frame` gets 3 again.
    playedBefore_ = double(std::clamp(place, 1, count) - 1) * current().time / count;
    if (wasPlaying)
        play();
}

int Sprite::frame() const
{
    const auto count = std::ssize(current().frames);
    // The small addition keeps a place set by `setFrame` from being rounded down to the one
    // before.
    const auto passed = std::int64_t(playedTime() * count / current().time + 1e-6);
    const bool hasEnded = current().loopCount > 0 && passed >= count * current().loopCount;
    return int(hasEnded ? count : passed % count + 1);
}

void Sprite::play()
{
    if (isPlaying())
        return;
    startedAt_ = stage.beat();
    const int total = current().time * current().loopCount;
    if (total == 0)
        return;
    if (playedBefore_ >= total)
        playedBefore_ = 0;
    stage.after(run_, total - playedBefore_, [this, total] {
        pause();
        // Exactly the total, whatever the timer's delay, so that the last frame stays and `play`
        // starts over. It is set before `onEnded`, which may play again.
        playedBefore_ = total;
        callIfSet(onEnded);
    });
}

void Sprite::pause()
{
    playedBefore_ = playedTime();
    startedAt_.reset();
    run_.renew();
}

void Sprite::paint(Painter& painter) const
{
    // Frames may differ in size; each is stretched as much as the first.
    const Rect shown = sheet_.frame(current().frames[frame() - 1]);
    // If the first frame is 100 wide and the sprite 50, a frame of 80 is drawn 40 wide.
    const double wide = shown.width * width() / firstFrameSize_.width;
    const double high = shown.height * height() / firstFrameSize_.height;
    paintFrame(painter, {-anchor.x * wide, -anchor.y * high, wide, high}, shown);
}

double Sprite::playedTime() const
{
    return playedBefore_ + (startedAt_ ? stage.beat() - *startedAt_ : 0);
}
