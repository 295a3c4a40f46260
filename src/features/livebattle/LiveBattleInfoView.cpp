/*
 * Draws the strip of one helper and keeps it in step with the battle. The constructor lays out the
 * frame, the name, a row of empty pictures and the number for the power. After that update()
 * compares the battle with two sets of what has been handled already, so it can run at every
 * change and still treat each round and each kind of ability once. New cards go to setCard(), new
 * abilities of this helper to applyHeroAbility().
 */
#include "features/livebattle/LiveBattleInfoView.h"

#include "base/Strings.h"
#include "core/Language.h"
#include "features/livebattle/BoardLook.h"
#include "scene/Stage.h"

using LiveBattles::heroRound;

namespace {

constexpr double margin = 6;
constexpr int markingTime = 400;
constexpr int flashTime = 1400;
constexpr int flashes = 3;

std::string pictureOf(int round, bool isPlayed)
{
    if (round == heroRound)
        return isPlayed ? "LiveBattle/Hero hit.png" : "LiveBattle/Hero empty.png";
    return isPlayed ? "LiveBattle/Card hit.png" : "LiveBattle/Empty.png";
}

} // namespace

LiveBattleInfoView::LiveBattleInfoView(const Options& options)
    : BaseView(concat("helper", options.participant.id)), participantId_(options.participant.id)
{
    const Size size{options.width, heightFor(options.width)};
    const double room = size.width - 2 * margin;
    const Color ink = Palette::darkBlueColor;
    add<Image>({}, {.name = "LiveBattle/Help Frame.png", .size = size});
    add<Text>({0, -0.26 * size.height}, {.text = options.participant.name,
                                         .size = 10,
                                         .color = ink,
                                         .width = room,
                                         .maxHeight = 0.34 * size.height,
                                         .id = id + ".name"});
    // With a width of 112 the room is 100 and a step 20, so rounds 1 to 5 stand at -40, -20, 0, 20
    // and 40, each picture 19 wide.
    const double step = room / heroRound;
    for (int round = 1; round <= heroRound; ++round)
        cards_.emplace_back(
            add<Image>({Language.mirrorX((round - 3) * step), 0.04 * size.height},
                       {.name = pictureOf(round, false), .size = {step - 1, 0}, .id = concat(id, ".round", round)}));
    power_ = add<ZNNumberLabelView>({0, 0.3 * size.height},
                                    {.fontSize = 13, .labelColor = ink, .maxWidth = room, .id = id + ".power"});
}

void LiveBattleInfoView::update(const LiveBattle& battle)
{
    const Pace pace{!std::exchange(isFirst_, false)};
    for (const LiveBattle::PlayedCard& played : battle.cardsOf(participantId_))
        if (playedRounds_.insert(played.round).second)
            setCard(played.round, pace);
    // The insertion stands before the test of the pace, so an ability found by the first call
    // counts as shown and won't flash later.
    for (const LiveBattle::Ability& ability : battle.abilities())
        if (ability.ownerId == participantId_ && shownAbilities_.insert(ability.type).second && pace == Pace::Animated)
            applyHeroAbility(ability.type);
    power_->setValue(battle.powerOfParticipant(participantId_), pace);
}

void LiveBattleInfoView::setCard(int round, Pace pace)
{
    // A round outside this range has no picture, and the index below would miss the list.
    if (round < 1 || round > heroRound)
        return;
    Image& card = *cards_[round - 1];
    card.setPicture(pictureOf(round, true));
    // It starts at twice its size and would otherwise pass under its neighbours.
    card.toFront();
    if (pace == Pace::Animated)
        stage.moveFrom(card, {.time = markingTime, .scale = 2, .alpha = 0, .easing = Easing::outBack});
}

void LiveBattleInfoView::applyHeroAbility(LiveBattle::AbilityType type)
{
    const Image& hero = *cards_.back();
    auto& light =
        add<Shape>(hero.position(),
                   {.size = hero.size() * 1.35, .radius = 6, .fill = BoardLook::colorOf(type), .id = id + ".flash"});
    // The frame was added first, so the light lies behind the pictures, and only its larger rim
    // shows around the hero.
    constexpr int aboveTheFrame = 1;
    insert(light, aboveTheFrame);
    light.alpha = 0;
    stage.moveTo(light, {.time = flashTime,
                         .iterations = flashes,
                         .onStep =
                             [&light](double share) {
                                 // The sine is 0 at both ends of a pass and 1 in its middle, so
                                 // passes join without a jump.
                                 light.alpha = std::sin(share * std::numbers::pi);
                                 light.setScale(1.3 - 0.4 * share);
                             },
                         .onComplete = [&light] { light.removeSelf(); }});
}
