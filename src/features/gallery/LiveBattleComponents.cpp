/*
 * Draws the parts of a live battle's board and runs their clocks. The pack rebuilds its fan of
 * cards and its total whenever a card joins, while the single card is settled at construction. The
 * help button and the round timer each keep one repeating stage timer, which a new start cancels
 * first, so that two countdowns do not overlap. Optional callbacks tell the owner of a press that
 * counted and of the end of the seconds.
 */
#include "features/gallery/LiveBattleComponents.h"

#include "core/Language.h"
#include "features/cards/CardPackView.h"
#include "scene/Shape.h"
#include "scene/Stage.h"

namespace {

// Height by width.
constexpr double cardProportion = 1.357;

} // namespace

// ---- The pack.

LiveBattleCardPackView::LiveBattleCardPackView(Options options) : BaseView(options.id), options_(std::move(options))
{
    // The inner frame is narrower by this much, which leaves a strip of 15 on each side for the
    // name and the power. With a width of 150 the strips run from 60 to 75 off the centre, and the
    // texts sit in their middle, at 67.5.
    constexpr double sideRoom = 30;
    const Size outer{options_.size.width, options_.size.height - 5};
    for (const Size size : {outer, Size{outer.width - sideRoom, outer.height}})
        add<Shape>({}, {.size = size, .radius = 6, .stroke = Color::bytes(50, 116, 44), .strokeWidth = 2});
    const auto addSideText = [&](int side, double fontSize) -> Text& {
        auto& text =
            add<Text>({side * (outer.width - sideRoom / 2) / 2, 0},
                      {.size = fontSize, .font = Font::Title, .color = Theme::ink, .maxWidth = outer.height - 8});
        // On its side the text runs along the frame's height, hence a maxWidth taken from the
        // height.
        text.rotation = -side * 90;
        return text;
    };
    addSideText(-1, 9).setText(options_.name);
    power_ = addSideText(1, 12);
    // Writes through power_, so it has to follow the side texts.
    showCards();
}

void LiveBattleCardPackView::liveBattleAddCard(const CardFace& card)
{
    options_.cards.push_back(card);
    showCards();
}

void LiveBattleCardPackView::showCards()
{
    // The fan is replaced as a whole and the power summed from zero again, a card without a known
    // power counting as 0.
    pack_.remove();
    pack_ = add<CardPackView>({}, {.cards = options_.cards, .cardHeight = options_.size.height - 25});
    std::int64_t power = 0;
    for (const CardFace& card : options_.cards)
        power += card.power.value_or(0);
    power_->setText(Language.shortAmount(power));
}

// ---- The card.

LiveBattleCardView::LiveBattleCardView(const Options& options)
    : BaseView(options.id), card(add<SelectableCard>({}, {.card = {.size = CardSize::big,
                                                                   .cardId = options.cardId,
                                                                   .card = options.card,
                                                                   .isRevealed = true,
                                                                   .cardHeight = options.height,
                                                                   .cardWidth = options.height / cardProportion,
                                                                   .createObjectForLiveBattle = true},
                                                          .hasCooldownView = options.cardId != 0,
                                                          .cardSelected = options.cardSelected,
                                                          .cardDeselected = options.cardDeselected}))
{
    if (!options.hasName)
        card->name.remove();
    const int count = card->card().starCount();
    if (options.hasStars && count > 0) {
        auto& stars = add<Image>({0, 0.22 * options.height}, CardView::getStarImage(count, CardSize::medium));
        stars.shrinkToFit({0.8 * card->width(), 0.1 * options.height});
    }
}

// ---- The call for help.

LiveBattleHelpRequestButton::LiveBattleHelpRequestButton(const Options& options)
    : BaseView(options.id), onTouch_(options.onTouch), clock_(add<Group>())
{
    clock_->add<Image>({}, {.name = "LiveBattle/Clock.png", .size = options.size});
    const double length = options.size.width / 2;
    hand_ = clock_->add<Image>({}, {.name = "LiveBattle/clock-hands-hi.png",
                                    .size = {length, 32 * options.size.width / 412},
                                    .anchor = {0.2257, 0.5}});
    hand_->rotation = -90;
    onTap = [this] { press(); };
}

void LiveBattleHelpRequestButton::startClock(int ticks)
{
    isEnabled_ = true;
    ticking_.cancel();
    // Ten ticks turn the hand by 36 degrees each, in the first half of every second. For 0 ticks
    // the quotient goes unused, as no timer starts.
    const auto tick = [this, turn = 360.0 / ticks] {
        stage.moveBy(*hand_, {.time = 500, .rotation = turn, .easing = Easing::inOutCubic});
    };
    if (ticks > 0)
        ticking_ = stage.every(life, 1000, tick, ticks);
}

void LiveBattleHelpRequestButton::shakeClock()
{
    stage.moveTo(*clock_, {.time = 1000, .scale = 1.3, .easing = Easing::inOutBack, .goesBack = true});
}

void LiveBattleHelpRequestButton::press()
{
    // Reads and clears the flag in one step, so further presses do nothing until the next
    // startClock. As it is cleared before onTouch_ runs, that callback may start the clock again.
    if (!std::exchange(isEnabled_, false))
        return;
    shakeClock();
    callIfSet(onTouch_);
}

// ---- The round's time.

LiveBattleTimer::LiveBattleTimer(const Options& options)
    : BaseView(options.id), nextRoundFunction_(options.nextRoundFunction)
{
    const auto [width, height] = options.size;
    add<Image>({}, {.name = "LiveBattle/Round Time.png", .size = options.size});
    const auto addText = [this, height](double x, double maxWidth, Font font, std::string text, const char* name) {
        return Ref(add<Text>({x, 0}, {.text = std::move(text),
                                      .size = 0.45 * height,
                                      .font = font,
                                      .color = Theme::ink,
                                      .maxWidth = maxWidth,
                                      .id = id + name}));
    };
    time_ = addText(0.12 * width, 0.5 * width, Font::Text, options.text, ".time");
    round_ = addText(-0.3 * width, 0.25 * width, Font::Title, Language.adjustNumber(1), ".round");
}

void LiveBattleTimer::startTimer(const std::string& endText)
{
    stopTimer();
    // Copies endText, because the closure outlives this call. From 10 the text goes through 9 to
    // 1, then the tenth tick shows endText and calls nextRoundFunction_. The first change comes
    // after a second; until then the earlier text stays.
    const auto tick = [this, endText] {
        if (--secondsLeft_ > 0)
            return time_->setText(Language.adjustNumber(secondsLeft_));
        time_->setText(endText);
        callIfSet(nextRoundFunction_);
    };
    // The number of ticks is fixed here, so a new value from setTimer calls for a new start.
    if (secondsLeft_ > 0)
        ticking_ = stage.every(life, 1000, tick, secondsLeft_);
}
