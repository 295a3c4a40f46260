/*
 * Shows the cards one side has played, with a place for each round. `update()` compares every
 * place with the battle and changes only what differs, so it can be called as often as the battle
 * or the clock moves on. The first call sets things in place and later ones animate them. Each
 * place keeps its own card, clock and veil, while the row decides on size, position and where a
 * card flies in from.
 */
#include "features/livebattle/BattleCardSlots.h"

#include "base/Strings.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/cards/CardView.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/CircleTimer.h"

using LiveBattles::roundCount;

namespace {

constexpr double gap = 4;
// Height by width, as the cards are drawn.
constexpr double cardProportion = 1.343434;

constexpr double emptyAlpha = 0.6;

constexpr int flightTime = 450;
// From the start of the sound until the card knocks.
constexpr int knockDelay = 80;
constexpr int roomTime = 450;
constexpr double liftedScale = 1.3;

constexpr Color missedColor = Color::hex(0xd8232a).withAlpha(0.5);
constexpr Color ringColor = Color::hex(0xffd94a);
constexpr Color hurryColor = Color::hex(0xff5a3c);
constexpr Seconds hurry = 3;

} // namespace

// ---- One place.

BattleCardSlot::BattleCardSlot(const Options& options)
    : BaseView(options.id), cardHeight_(options.cardHeight),
      empty_(add<CardView>({}, {.size = CardSize::big,
                                .card = CardFace::slot(),
                                .cardHeight = options.cardHeight,
                                .createObjectForLiveBattle = true,
                                .id = options.id + ".empty"}))
{
    empty_.alpha = emptyAlpha;
}

// Only the empty card counts, so the place keeps its size while a card flies, a glow spreads or a
// ring surrounds it. The row is laid out by this size.
Rect BattleCardSlot::localBounds() const
{
    return empty_.localBounds();
}

// The place must be empty, which `updateSlot()` sees to. `from` is in the place's own coordinates;
// without it the card simply lies there.
void BattleCardSlot::setCard(const UserCard& card, std::optional<Point> from)
{
    cardId_ = card.id;
    card_ = add<CardView>({}, {.size = CardSize::big,
                               .card = card,
                               .isRevealed = true,
                               .cardHeight = cardHeight_,
                               .createObjectForLiveBattle = true,
                               .id = id + ".card"});
    power_ = card.power;
    if (!from)
        return;
    card_->setPosition(*from);
    card_->setScale(liftedScale);
    stage.moveTo(*card_, {.time = flightTime, .x = 0, .y = 0, .easing = Easing::inOutQuad});
    // The card drops in the last third of the flight: it starts at 300 ms and takes 150, so it
    // lands at 450 just as the flight ends.
    stage.moveTo(*card_, {.time = flightTime / 3,
                          .delay = flightTime * 2 / 3,
                          .scale = 1,
                          .easing = Easing::inQuad,
                          .onComplete = [this] { land(); }});
    // Starts at 450 - 80 = 370 ms, so that the knock in the sound meets the landing.
    stage.after(card_->life, flightTime - knockDelay, [] { AudioManager.playEffect("Audio/GV-cardPlay.wav"); });
}

void BattleCardSlot::land()
{
    auto& glow = add<Image>({}, {.name = "General/GV-rankup-glow1.png", .size = {66, 66}});
    glow.toBack();
    stage.moveTo(glow, {.time = 250, .scale = 2, .easing = Easing::outQuad});
    stage.fadeAway(glow, {.time = 500, .delay = 250});
    stage.moveFrom(*card_, {.time = 300, .scale = 0.9, .easing = Easing::outBack});
}

void BattleCardSlot::removeCard()
{
    // The place counts as empty at once, though the old card is still fading, so a new one can be
    // set right away.
    cardId_ = 0;
    if (!card_)
        return;
    // A flight left running would end in `land()`, which needs the `card_` that is emptied below.
    stage.cancel(*card_);
    stage.fadeAway(*card_, {.time = 300, .y = 30});
    card_ = {};
}

void BattleCardSlot::setPower(std::int64_t power, Pace pace)
{
    // `setCard()` has stored the card's own power, so the number moves only when the battle gives
    // another one. A change needs a card in place.
    if (std::exchange(power_, power) == power)
        return;
    card_->power->scaleIncreaseAmount = 0.3;
    card_->power->setValue(power, pace);
}

void BattleCardSlot::setClock(std::optional<Seconds> secondsLeft)
{
    // Clock and ring come and go together, so testing the clock is enough for both.
    if (!secondsLeft) {
        clock_.remove();
        ring_.remove();
        return;
    }
    if (!clock_) {
        ring_ = add<Shape>({}, {.size = localBounds().grown(1).size(),
                                .radius = 8,
                                .fill = Color::clear(),
                                .strokeWidth = 3,
                                .id = id + ".ring"});
        clock_ = add<CircleTimer>({}, {.id = id + ".clock"});
        stage.blink(*ring_, 1000, {}, 0.5);
    }
    // Repeated on every call, because a card may have been laid on top since they were made.
    ring_->toFront();
    clock_->toFront();
    // A card that was played ahead can be seen all the same.
    clock_->y = card_ ? -0.3 * height() : -0.05 * height();
    clock_->setScale(card_ ? 0.8 : 1.2);
    const bool isLate = *secondsLeft <= hurry;
    ring_->stroke = isLate ? hurryColor : ringColor;
    // Compared before the coin turns to the new number. The clock thus jumps once for each of the
    // last seconds, even if several updates fall into the same one.
    if (isLate && clock_->counter != *secondsLeft)
        stage.moveFrom(*clock_, {.time = 500, .scale = 1.6, .easing = Easing::outQuad});
    clock_->turnCoinTo(int(*secondsLeft));
}

void BattleCardSlot::setMissed(bool isMissed, Pace pace)
{
    // Repeated calls with the same answer leave the veil alone, so it does not fade in again.
    if (isMissed == bool(missed_))
        return;
    missed_.remove();
    if (!isMissed)
        return;
    missed_ = add<Shape>({}, {.size = localBounds().size(), .radius = 6, .fill = missedColor, .id = id + ".missed"});
    if (pace == Pace::Animated)
        stage.moveFrom(*missed_, {.time = 300, .alpha = 0});
}

// ---- The row.

BattleCardSlots::BattleCardSlots(Options options)
    : BaseView(options.isOwn ? "ownSlots" : "enemySlots"), options_(std::move(options))
{
    // Each card gives up one gap of the width. Five rounds in a width of 320 would leave (320 -
    // 20) / 5 = 60 for a card, about 80.6 high, unless the row's height allows less.
    const double widest = (options_.size.width - roundCount * gap) / roundCount;
    const double height = std::min(options_.size.height, widest * cardProportion);
    for (int round = 1; round <= roundCount; ++round) {
        auto& slot = row_.add<BattleCardSlot>(
            {}, {.cardHeight = height, .id = concat(options_.isOwn ? "ownSlot" : "enemySlot", round)});
        // Counts from the middle of the row: five rounds stand at -2 to 2 steps. Dividing by 2.0
        // keeps the half that an even number needs, so four stand at -1.5 to 1.5.
        slot.x = Language.mirrorX((round - (roundCount + 1) / 2.0) * (slot.width() + gap));
        slots_.push_back(slot);
    }
}

void BattleCardSlots::update(const LiveBattle& battle)
{
    // The first update shows a battle as it already stands, so its cards must not fly in.
    const Pace pace = Pace(!std::exchange(isFirst_, false));
    makeRoom(battle.hasHero(options_.isOwn ? battle.playerId : battle.mainEnemyId), pace);
    for (int round = 1; round <= roundCount; ++round)
        updateSlot(battle, round, pace);
}

void BattleCardSlots::updateSlot(const LiveBattle& battle, int round, Pace pace)
{
    BattleCardSlot& place = slot(round);
    const auto* played = battle.cardOf(options_.isOwn ? battle.playerId : battle.mainEnemyId, round);
    const int cardId = played ? played->card.id : 0;
    // An exchanged card passes through both steps: if 7 lies here and the battle says 9, the
    // removal sets the id to 0, and the next test then lays down 9.
    if (cardId != place.cardId())
        place.removeCard();
    if (cardId != 0 && place.cardId() == 0) {
        const bool flies = pace == Pace::Animated;
        place.setCard(played->card, flies ? std::optional(originOf(played->card, round)) : std::nullopt);
        if (flies) {
            // Above its neighbours.
            place.toFront();
            // The row itself rises as well, so the card also flies above what stands beside the
            // row.
            toFront();
        }
    }
    // Comes after the card is set, because the power in battle may differ from the one printed on
    // the card.
    if (cardId != 0)
        place.setPower(battle.powerOf(*played), pace);
    // Missed rounds and the clock are shown only on the player's own side.
    if (!options_.isOwn)
        return;
    const Seconds now = serverNow();
    place.setMissed(battle.isMissed(round, now), pace);
    // Only the place of the current round gets a time; the empty value takes the clock away from
    // the others.
    place.setClock(battle.round(now) == round ? std::optional(battle.secondsLeft(now)) : std::nullopt);
}

Point BattleCardSlots::originOf(const UserCard& card, int round) const
{
    const BattleCardSlot& place = slot(round);
    // The owner may know where the card was, and gives that in content coordinates. If it has no
    // answer, the fallback below is used.
    if (options_.originOf)
        if (const auto origin = options_.originOf(card.id))
            return place.contentToLocal(*origin);
    // Odd rounds come from the left and even ones from the right, own cards from below and the
    // enemy's from above. For a place of 60 by 80, the player's first card starts at (-60, 80).
    return {(round % 2 == 1 ? -1 : 1) * place.width(), (options_.isOwn ? 1 : -1) * place.height()};
}

// The hero takes one end of the room, and the cards the middle of the rest, smaller if need be.
void BattleCardSlots::makeRoom(bool isForHero, Pace pace)
{
    // Acts only when the hero comes or goes, so other updates do not start the movement again.
    if (std::exchange(hasHero_, isForHero) == isForHero)
        return;
    // With a width of 300 and a hero of 60, the rest is 240: the player's row moves to 30 and the
    // enemy's to -30. A row 280 wide shrinks to 240 / 280, about 0.86, and one that fits keeps its
    // full size.
    const double rest = options_.size.width - (isForHero ? options_.heroWidth : 0);
    const double scale = std::min(rest / row_.width(), 1.0);
    const double x = (options_.isOwn ? 1 : -1) * (options_.size.width - rest) / 2;
    if (pace == Pace::AtOnce) {
        row_.x = x;
        row_.setScale(scale);
    } else {
        stage.moveTo(row_, {.time = roomTime, .x = x, .scale = scale, .easing = Easing::inOutQuad});
    }
}
