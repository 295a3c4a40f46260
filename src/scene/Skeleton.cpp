/*
 * Reads jointed figures from JSON and draws them in the pose that belongs to the current moment.
 * Nothing is advanced from frame to frame: `setAnimation` only notes when a track started, and
 * `pose` works out each bone's matrix from `clock` whenever it is asked. `paint` and
 * `bonePosition` both use that pose, so they agree within one beat. The tracks point into the
 * animations in `options_.data`, which therefore must not change while they play.
 */
#include "scene/Skeleton.h"

#include "base/Files.h"
#include "base/Log.h"
#include "platform/Platform.h"
#include "scene/Painter.h"
#include "scene/Pictures.h"
#include "scene/Stage.h"

namespace {

// The value in column `column` of the keys at that time, or `otherwise` where the keys give none.
double valueAt(const SkeletonData::Timeline::Keys& keys, size_t column, double time, double otherwise)
{
    // Keys must be in order of time. Before the first one its value holds, after the last one that
    // one's; keys too short for the column are passed over.
    const std::vector<double>* before = nullptr;
    for (const auto& key : keys) {
        if (key.size() <= column)
            continue;
        if (key[0] > time) {
            if (!before)
                return key[column];
            const double share = (time - (*before)[0]) / (key[0] - (*before)[0]);
            // Eases in and out between two keys: a quarter of the way from 0 to 10 gives a share
            // of 0.156 and so about 1.56. The divisor can't be 0, as `before` is never later than
            // `time` and `key` always is.
            return std::lerp((*before)[column], key[column], share * share * (3 - 2 * share));
        }
        before = &key;
    }
    return before ? (*before)[column] : otherwise;
}

Rect boxOf(const SkeletonData::Slot& slot)
{
    return Rect::around({slot.x, slot.y}, {slot.width, slot.height});
}

} // namespace

void SkeletonData::Bone::fields(Fields& f)
{
    f("name", name);
    f("parent", parent);
    f("x", x);
    f("y", y);
}

void SkeletonData::Slot::fields(Fields& f)
{
    f("attachment", attachment);
    f("bone", bone);
    f("x", x);
    f("y", y);
    f("width", width);
    f("height", height);
}

void SkeletonData::Timeline::fields(Fields& f)
{
    f("rotate", rotate);
    f("translate", translate);
    f("scale", scale);
}

void SkeletonData::Animation::fields(Fields& f)
{
    f("duration", duration);
    f("bones", bones);
}

void SkeletonData::fields(Fields& f)
{
    f("bones", bones);
    f("slots", slots);
    f("animations", animations);
}

bool SkeletonData::isSound() const
{
    return !slots.empty() && std::ranges::all_of(slots, [this](const Slot& slot) {
        return !slot.attachment.empty() && slot.width > 0 && slot.height > 0 &&
               std::ranges::count(bones, slot.bone, &Bone::name) > 0;
    });
}

SkeletonData SkeletonData::load(const std::string& file)
{
    SkeletonData data;
    if (!readJsonFile(file.starts_with('/') ? file : platform.folders.art + file).into(data))
        log("Missing skeleton", file);
    return data;
}

Skeleton::Skeleton(Options options) : options_(std::move(options))
{
    id = options_.id;
    refreshPictures();
    // No track is set yet, so this is the pose at rest, and the bounds stay those of it during
    // animations.
    auto bones = pose();
    for (const auto& slot : options_.data.slots) {
        const Rect box = bones[slot.bone] * boxOf(slot);
        bounds_ = bounds_.isEmpty() ? box : bounds_.joined(box);
    }
}

void Skeleton::setAnimation(int track, const std::string& name, bool loops, double from)
{
    const auto found = options_.data.animations.find(name);
    // An unknown name or one without a duration clears the track. `pose` relies on this, since it
    // divides by the duration. With the clock at 10 and `from` at 2, the start is 8, so 2 seconds
    // count as played.
    if (found != options_.data.animations.end() && found->second.duration > 0)
        tracks_[track] = {&found->second, clock() - from, loops};
    else
        tracks_.erase(track);
}

void Skeleton::pause()
{
    // A second call keeps the first moment; otherwise the figure would jump ahead.
    pausedAt_ = pausedAt_.value_or(stage.beat());
}

void Skeleton::resume()
{
    if (pausedAt_)
        timePaused_ += stage.beat() - *std::exchange(pausedAt_, std::nullopt);
}

void Skeleton::refreshPictures()
{
    pictures_.clear();
    for (const auto& slot : options_.data.slots) {
        const std::string name = options_.pictureFor ? options_.pictureFor(slot.attachment) : "";
        // An empty slot keeps its place as null, because `paint` and `missingAttachments` use one
        // index for pictures and slots.
        pictures_.push_back(name.empty() ? nullptr : &pictures.find(name));
    }
}

std::vector<std::string> Skeleton::missingAttachments() const
{
    std::vector<std::string> missing;
    for (size_t index = 0; index < pictures_.size(); ++index)
        if (!pictures_[index])
            missing.push_back(options_.data.slots[index].attachment);
    return missing;
}

Point Skeleton::bonePosition(const std::string& name) const
{
    return pose()[name] * Point{};
}

void Skeleton::paint(Painter& painter) const
{
    auto bones = pose();
    for (size_t index = 0; index < pictures_.size(); ++index) {
        const auto& slot = options_.data.slots[index];
        if (pictures_[index])
            painter.add(boxOf(slot), PictureDraw{.picture = pictures_[index], .tint = tint, .isMonotone = isMonotone},
                        bones[slot.bone]);
    }
}

// In seconds, not counting pauses.
double Skeleton::clock() const
{
    // Paused at beat 3000 and resumed at 5000, it reads 3 all that time, and 4 at beat 6000.
    return (pausedAt_.value_or(stage.beat()) - timePaused_) / 1000;
}

std::map<std::string_view, Matrix> Skeleton::pose() const
{
    std::map<std::string_view, Matrix> placed;
    for (const auto& bone : options_.data.bones) {
        Point shift;
        Point scale{1, 1};
        double angle = 0;
        // Tracks come in rising order, and each passes the value so far as the fallback. A higher
        // one thus overrides only what it has keys for: one that just rotates a bone leaves the
        // lower one's shift.
        for (const auto& [number, track] : tracks_) {
            const auto found = track.animation->bones.find(bone.name);
            if (found == track.animation->bones.end())
                continue;
            const auto& keys = found->second;
            const double played = clock() - track.startedAt;
            const double time = track.loops ? std::fmod(played, track.animation->duration) : played;
            angle = valueAt(keys.rotate, 1, time, angle);
            shift = {valueAt(keys.translate, 1, time, shift.x), valueAt(keys.translate, 2, time, shift.y)};
            scale = {valueAt(keys.scale, 1, time, scale.x), valueAt(keys.scale, 2, time, scale.y)};
        }
        const auto parent = placed.find(bone.parent);
        // Parents must come before their children in the list; a bone whose parent isn't placed
        // yet counts as a root. Only roots take the overall scale, which the others inherit
        // through their parent.
        const Matrix outer =
            parent == placed.end() ? Matrix::placing({}, 0, options_.scale, options_.scale) : parent->second;
        placed[bone.name] = outer * Matrix::placing(Point{bone.x, bone.y} + shift, angle, scale.x, scale.y);
    }
    return placed;
}
