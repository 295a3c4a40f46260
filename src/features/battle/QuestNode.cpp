/*
 * Draws a station and changes its look as the player gets on: made with a lock, made tappable by
 * `open`, given an emblem by `unlock` and a new disc by `finishProgress`. Disc and emblem live in
 * face_, lock and treasure beside it, so each can be moved or replaced alone. The animated changes
 * go on in completion callbacks, and the caller's `done` comes at their end.
 */
#include "features/battle/QuestNode.h"

#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/EffectsManager.h"
#include "ui/Label.h"
#include "ui/Theme.h"

namespace {

constexpr Size discSize{32, 32};
constexpr Size treasureSize{26, 26};
constexpr Point treasurePlace{0, 36};
constexpr double touchRadius = 26;

constexpr double openScale = 1.25;
constexpr double bounceScale = 1.3;
constexpr int burstDelay = 300;
constexpr int burstTime = 700;
constexpr int ripplePeriod = 1400;

void popIn(DisplayObject& object, Pace pace)
{
    if (pace == Pace::Animated)
        stage.moveFrom(object, {.time = 300, .scale = 0, .easing = Easing::outBack});
}

} // namespace

QuestNode::QuestNode(const Options& options) : BaseView(options.id)
{
    setScale(options.scale);
    if (options.hasTreasure) {
        treasure_ = add<Group>(treasurePlace);
        treasure_->ignoresTouches = true;
        treasure_->add<Sunbeam>({}, {.radius = 30, .color = Color::bytes(255, 250, 190)});
        treasure_->add<Image>({}, {.name = "Shop/GV-shop-box-closed.png", .size = treasureSize, .id = id + ".chest"});
    }
    face_ = add<Group>();
    face_->add<Image>({}, {.name = "Quest/Node.png", .size = discSize});
    lock_ = add<Image>({0, -3}, {.name = "Quest/lock.png", .size = {20, 20}, .id = id + ".lock"});
}

void QuestNode::open(Action onChosen)
{
    // A node that was made larger than openScale keeps its size.
    setScale(std::max(xScale, openScale));
    // A square with sides of 52, wider than the disc's 32, so that it is easier to hit.
    touchArea = Rect::around({}, Size{2, 2} * touchRadius);
    onTap = [onChosen] {
        AudioManager.playEffect(Theme::buttonTouchSoundName);
        onChosen();
    };
    toFront();
}

// Animated, `done` runs after 300 + 700 = 1000 milliseconds. At once, or with no lock left, it
// runs before this returns.
void QuestNode::unlock(Pace pace, const std::string& emblem, Action done)
{
    const auto end = [=, this] {
        hideLock();
        beckon(emblem, pace);
        callIfSet(done);
    };
    if (pace == Pace::AtOnce || !lock_)
        return end();

    // It takes half of burstDelay because it runs twice before the lock bursts.
    stage.moveTo(*lock_, {.time = burstDelay / 2, .rotation = 18, .iterations = 2, .goesBack = true});
    stage.after(life, burstDelay, [] { AudioManager.playEffect("Audio/GV-reveal.wav"); });
    stage.moveTo(*lock_, {.time = burstTime, .delay = burstDelay, .scale = 3, .alpha = 0, .onComplete = end});
}

void QuestNode::addPlate(const std::string& text, Color color, Pace pace)
{
    auto& plate = add<Group>({0, 20});
    // The label comes first because the plate's width is taken from it. The shape is then sent
    // behind the text.
    const auto& label = plate.add<Label>({}, {.text = text, .size = 9.5, .maxWidth = 80, .id = id + ".plate"});
    plate
        .add<Shape>(
            {},
            {.size = {label.width() + 12, 13}, .radius = 6.5, .fill = color, .stroke = Theme::ink, .strokeWidth = 1})
        .toBack();
    popIn(plate, pace);
}

// The emblem is put into face_ and so pulses with it. Each call adds another emblem and ripple, so
// call it once for a node.
void QuestNode::beckon(const std::string& emblem, Pace pace)
{
    popIn(face_->add<Image>({0, -2}, {.name = emblem, .size = {20, 20}}), pace);
    auto& ripple = add<Circle>({}, {.radius = discSize.width / 2, .fill = Color::white(0.85)});
    ripple.ignoresTouches = true;
    ripple.toBack();
    stage.moveTo(ripple, {.time = ripplePeriod, .scale = 2.1, .alpha = 0, .easing = Easing::outSine, .iterations = 0});
    stage.moveTo(*face_,
                 {.time = ripplePeriod, .scale = 1.12, .easing = Easing::inOutSine, .iterations = 0, .goesBack = true});
}

void QuestNode::finishProgress()
{
    hideLock();
    // Takes away the old disc together with an emblem. face_ itself stays, and with it the scale
    // that the animated version is working on.
    face_->removeChildren();
    face_->add<Image>({}, {.name = "Quest/NewNode.png", .size = discSize, .id = id + ".star"});
    showTreasure(Pace::AtOnce);
}

// Grows the face, changes the picture at its largest, and shrinks it again, so `done` comes after
// twice the duration.
void QuestNode::finishProgress(int duration, Action done)
{
    constexpr int sparks = 3;
    hideLock();
    const auto turn = [=, this] {
        finishProgress();
        // The call before has already put the gold there without motion. This one replaces it,
        // with the sound and the entrance.
        showTreasure(Pace::Animated);
        EffectsManager.sparkle(*this, duration, Rect::around({}, discSize), sparks);
        stage.moveTo(*face_, {.time = duration, .scale = 1, .easing = Easing::inSine, .onComplete = done});
    };
    stage.moveTo(*face_, {.time = duration, .scale = bounceScale, .easing = Easing::outSine, .onComplete = turn});
}

void QuestNode::showTreasure(Pace pace)
{
    if (!treasure_)
        return;
    // Clears the chest and its beams, and also gold from an earlier call, so there are never two.
    treasure_->removeChildren();
    auto& gold =
        treasure_->add<Image>({}, {.name = "Shop/3. 15000 Gold.png", .size = treasureSize, .id = id + ".gold"});
    if (pace == Pace::Animated) {
        AudioManager.playEffect("Audio/GV-gold.wav");
        stage.moveFrom(gold, {.time = 500, .scale = 0.5, .alpha = 0, .easing = Easing::outBack});
    }
}
