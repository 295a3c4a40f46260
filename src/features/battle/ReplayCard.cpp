/*
 * Turns what happens to one card of the replay into motions, sounds and passing pictures. Powers
 * arrive as new totals: gains, hits and drops all end in `countTo`, which works out the difference
 * from the total before. The steps of a combo, lunges, falls and hops move `body_`, while the
 * hero's rise, the shaking and the swaying move `card_` inside it. The floating that a combo gain
 * begins renews itself, so `returnToRow` has to end it before the body can rest in its place.
 */
#include "features/battle/ReplayCard.h"

#include "core/Language.h"
#include "core/Toolbox.h"
#include "features/battle/ReplayScript.h"
#include "features/cards/ComboSeal.h"
#include "scene/Sprite.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/EffectsManager.h"
#include "ui/ParticleDesigner.h"

namespace {

// In shares of the card's height.
constexpr double comboStep = 0.1;
// At a card height of 120 a hero steps 36 forward, and a combo card 12.
constexpr double heroStep = 0.3;
// So far from its target's middle a lunge ends: the cards overlap, but the target's face stays in sight.
constexpr double strikingDistance = 0.72;

constexpr double gainPulse = 0.3;
constexpr int fallTime = 300;
constexpr Color gainColor = Color::hex(0x9dff5a);
constexpr Color lossColor = Color::hex(0xc40f1e);
// How long the amount stands on the card.
constexpr int gainStay = 1200;
// The scar waits as long before it fades, so the wound and the number leave at nearly the same
// time.
constexpr int lossStay = 650;

} // namespace

// `body_` is declared before `card_`, so it exists when the card is added to it. A face without a
// power counts as 0, and `isOut` holds for it from the start.
ReplayCard::ReplayCard(const Options& options)
    : BaseView(options.id), forward_(options.forward), power_(options.face.power.value_or(0)),
      card_(body_.add<CardView>({}, {.size = CardSize::big,
                                     .card = options.face,
                                     .isRevealed = true,
                                     .cardHeight = cardSize.height,
                                     .cardWidth = cardSize.width,
                                     .createObjectForLiveBattle = !CardView::showNewSeriesOfCards(true),
                                     .battleAnimationCard = true,
                                     // The items that a hero's view knows of are the player's own.
                                     .hideHeroItems = options.forward > 0,
                                     .id = options.id + ".card"}))
{
    card_.setCooldownTimeVisibility(!options.isCircled);
    card_.animateCardPowerLabel(options.isCircled);
}

// ---- Combos.

void ReplayCard::riseForCombo()
{
    // With `forward_` at -1 and a height of 120, y becomes -12, which is up; a card of the upper
    // row goes to 12.
    stage.moveTo(body_,
                 {.time = ReplayScript::riseTime, .y = forward_ * comboStep * height(), .easing = Easing::outBounce});
}

void ReplayCard::gainByCombo(std::int64_t power, int benefit)
{
    addGlow();
    addSeal(benefit);
    countTo(power);
    // The centre is the spot that `riseForCombo` reached, so the card keeps its step forward while
    // it floats.
    floatAbout({0, forward_ * comboStep * height()});
}

void ReplayCard::returnToRow()
{
    // The drifts belong to this life. Without its renewal the next drift would pull the body out
    // of the row again.
    floating_.renew();
    stage.moveTo(body_, {.time = ReplayScript::riseTime, .x = 0, .y = 0, .easing = Easing::outElastic});
}

void ReplayCard::addGlow()
{
    // The ring in each frame is 108 by 138.
    auto& glow = card_.add<Sprite>({}, {.sheet = SpriteSheet::grid("Combos/comboGlowEffect.png", {140, 170}, 3),
                                        .sequences = {{.time = 300}},
                                        .id = "comboGlow"});
    // Kept so that `dropTo` can take the glow off a card that is knocked out.
    glow_ = glow;
    // Fits the ring, not the whole frame, to the card: 88 / 108 is about 0.81 across, and 120 /
    // 138 about 0.87 down.
    glow.xScale = width() / 108;
    glow.yScale = height() / 138;
    stage.moveFrom(glow, {.time = 600, .alpha = 0, .onComplete = [&glow] { glow.play(); }});
}

void ReplayCard::addSeal(int benefit)
{
    auto& seal = card_.add<ComboSeal>({-0.25 * width(), 0.1 * height()}, benefit, 44);
    seal.rotation = -20;
    // `moveFrom` starts at the values given and ends at the present ones, so the seal drops from
    // the middle, four times as large, onto its place.
    stage.moveFrom(seal, {.time = 450, .x = 0, .y = 0, .scale = 4, .alpha = 0, .easing = Easing::outBounce});
    // Ends 2700 ms after the gain. The script has the gain at 3300, so the seal has faded at 6000,
    // just when the combos are over.
    stage.fadeAway(seal, {.time = 1500, .delay = 1200, .easing = Easing::inCubic});
}

// Each drift starts the next when it ends. The new point is drawn around the same centre and not
// around the last point, so the card stays within 1 sideways and 3 up or down of it.
void ReplayCard::floatAbout(Point centre)
{
    stage.moveTo(body_, {.time = 600,
                         .x = centre.x + dice.between(-1, 1),
                         .y = centre.y + dice.between(-3, 3),
                         .easing = Easing::inOutSine,
                         .owner = &floating_,
                         .onComplete = [=, this] { floatAbout(centre); }});
}

// ---- Heroes.

void ReplayCard::riseAsHero()
{
    // Grown by a fifth, the card would otherwise be covered by neighbours that lie over it.
    toFront();
    const auto sink = [this] {
        stage.moveTo(card_, {.time = 200, .delay = 10, .y = 0, .scale = 1, .easing = Easing::outBounce});
    };
    stage.moveTo(card_, {.time = ReplayScript::riseTime,
                         .y = forward_ * heroStep * height(),
                         .scale = 1.2,
                         .easing = Easing::outBounce,
                         .onComplete = sink});
}

void ReplayCard::gainByHero(std::int64_t power)
{
    EffectsManager.sparkle(card_, 100, card_.power->bounds(), 2);
    countTo(power);
}

void ReplayCard::showClock()
{
    const Point corner{0.35 * width(), 0.38 * height()};
    auto& clock =
        card_.add<Image>({0, 0.1 * height()}, {.name = "Heroes/GV-Time.png", .size = {20, 20}, .id = "clock"});
    // Comes in from the corner for a second; the next motion waits that long before the clock
    // grows and fades.
    stage.moveFrom(clock, {.time = 1000, .x = corner.x, .y = corner.y, .alpha = 0, .easing = Easing::outExpo});
    stage.fadeAway(clock, {.time = 1000, .delay = 1000, .scale = 3, .easing = Easing::inQuad});
}

// ---- Blows.

void ReplayCard::lungeAt(const ReplayCard& target)
{
    toFront();
    // The target's place, seen from this card's own. Moves act on the bodies within, so the way is
    // right even while either card is moving. For a target at {100, -150}, `forward_` -1 and a
    // height of 120, the lunge ends at x 85 and y -150 + 86.4 = -63.6. It leans by 100 / 8 = 12.5
    // degrees, give or take 5; from 160 sideways the lean before that chance stays at 20.
    const Point way = contentToLocal(target.localToContent());
    const auto back = [this] {
        // Out and back take `lungeTime` each. The script sets the hit after the first and the
        // recoil after the second.
        stage.moveTo(body_,
                     {.time = ReplayScript::lungeTime, .x = 0, .y = 0, .rotation = 0, .easing = Easing::inOutQuad});
    };
    // It draws back a little first, and leans into the blow.
    stage.moveTo(body_, {.time = ReplayScript::lungeTime,
                         .x = 0.85 * way.x,
                         .y = way.y - forward_ * strikingDistance * height(),
                         .rotation = std::clamp(way.x / 8, -20.0, 20.0) + dice.between(-5, 5),
                         .easing = Easing::inBack,
                         .onComplete = back});
}

// The impact is added to the parent, so `matrix()` carries its place there from this card's
// coordinates: 0.22 of the height towards the striker.
void ReplayCard::takeHit(std::int64_t power)
{
    // One draw picks both the sound and the picture of the scar, so the two belong together.
    const int kind = dice.between(1, 2);
    AudioManager.playEffect(concat("Audio/GV-hit", kind, ".wav"));
    card_.shakeCard(1, 5);
    addScar(kind);

    // In front of both cards.
    auto& impact =
        parent()->add<Image>(matrix() * Point{0, forward_ * 0.22 * height()}, {.name = "BattleItems/Impact.png"});
    impact.rotation = dice.between(0, 359);
    impact.setScale(0.8);
    stage.fadeAway(impact, {.time = 220, .scale = 1.3, .easing = Easing::inQuad});
    dropTo(power);
}

void ReplayCard::addScar(int kind)
{
    auto& scar = card_.add<Group>({0, -0.1 * height()});
    scar.id = "scar";
    scar.rotation = dice.between(10, 30);
    const Rect whole = scar.add<Image>({}, {.name = concat("BattleItems/Scar", kind, ".png")}).bounds();
    // Shows the upper share of the scar, so that it is drawn from top to bottom: at 0.5 the clip
    // covers the upper half. `whole` is measured once, before there is a clip.
    const auto uncover = [&scar, whole](double share) {
        scar.clip = Rect{whole.x, whole.y, whole.width, whole.height * share};
    };
    // Without this the whole scar could be seen until the first step of the motion.
    uncover(0);
    stage.moveTo(scar, {.time = 150, .onStep = uncover});
    stage.fadeAway(scar, {.time = 300, .delay = lossStay});
}

void ReplayCard::dropTo(std::int64_t power)
{
    countTo(power);
    // `countTo` has stored the new power already, though the label is still counting down to it.
    if (!isOut())
        return;
    // The card stays bright until the number has run down. The wait hangs on `life`, the view's
    // own, and not on `floating_`, which may be renewed meanwhile.
    stage.after(life, card_.power->numberUpdateAnimationLength, [this] {
        glow_.remove();
        card_.disable();
        card_.removeEnterFrameListener(true);
        // The swings widen: 1.6 degrees at a share of 0.2, -4.8 at 0.6, and 8 at the end, where
        // the card stays tilted until it falls.
        const auto sway = [this](double share) {
            card_.rotation = 8 * share * std::sin(share * 2.5 * std::numbers::pi);
        };
        stage.moveTo(card_, {.time = 450, .onStep = sway});
    });
}

void ReplayCard::fall()
{
    AudioManager.playEffect("Audio/GV-fall.wav");
    // Hangs on the view and not on `body_`, so the juice doesn't shrink, turn and fade with the
    // card.
    ParticleDesigner::newEmitter(*this, {}, "Effects/juice.json");
    // Away from the other row: at a height of 120 a card of the lower row sinks by 30.
    stage.moveTo(body_, {.time = fallTime,
                         .y = -forward_ * 0.25 * height(),
                         .scale = 0.6,
                         .rotation = 35,
                         .alpha = 0,
                         .easing = Easing::inQuad});
}

void ReplayCard::cheer(int delay)
{
    // Towards the other row: a lower card hops up, an upper one down.
    stage.moveTo(body_, {.time = 560,
                         .delay = delay,
                         .y = forward_ * 12,
                         .easing = Easing::outQuad,
                         .iterations = 4,
                         .goesBack = true});
}

// ---- The number.

void ReplayCard::countTo(std::int64_t power)
{
    // Stores the new power and takes the old one out in one go: from 500 to 320 gives -180.
    const std::int64_t difference = power - std::exchange(power_, power);
    // A second blow doesn't wait for the count of the first.
    card_.power->cancelAndFinishAnimation();
    // The label swells for a gain only. It is set each time, as a gain before may have left its
    // pulse here.
    card_.power->scaleIncreaseAmount = difference > 0 ? gainPulse : 0;
    card_.power->setValue(power);
    if (difference != 0)
        floatDifference(difference);
}

void ReplayCard::floatDifference(std::int64_t difference)
{
    const std::string amount = (difference > 0 ? "+" : "") + Toolbox::shortenLongNumber(double(difference));
    // A second change soon after the first would otherwise lay two amounts over each other.
    difference_.remove();
    difference_ = add<Label>({0, -0.16 * height()}, {.text = Language.adjustNumber(amount),
                                                     .size = 26,
                                                     .color = difference > 0 ? gainColor : Color::white(),
                                                     .outline = difference > 0 ? Theme::ink : lossColor,
                                                     .maxWidth = 0.9 * width(),
                                                     .isLeftToRight = true,
                                                     .id = "difference"});
    const int stay = difference > 0 ? gainStay : lossStay;
    // The three motions overlap but change different things: size, height and alpha. A gain is
    // gone after 1200 + 200 ms, a loss after 650 + 200.
    stage.moveFrom(*difference_, {.time = 200, .scale = 0.3, .easing = Easing::outBack});
    stage.moveBy(*difference_, {.time = stay, .y = -12, .easing = Easing::outCubic});
    stage.fadeAway(*difference_, {.time = 200, .delay = stay});
}
