#include "features/livebattle/LiveBattleInfoView.h"

#include "base/Strings.h"
#include "core/Language.h"
#include "features/livebattle/AbilityLook.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/Theme.h"

namespace {

constexpr double margin = 5;
constexpr int flashTime = 1400;
constexpr int flashes = 3;

} // namespace

LiveBattleInfoView::LiveBattleInfoView(const Options& options)
    : BaseView(concat("helper", options.participant.id)), participantId_(options.participant.id)
{
    const Size size{options.width, heightFor(options.width)};
    const double room = size.width - 2 * margin;
    const Color ink = Theme::colorsSet::darkBlueColor;
    add<Image>({}, {.name = "LiveBattle/Help Frame.png", .size = size});
    add<Text>({0, -0.28 * size.height},
              {.text = options.participant.name, .size = 10, .color = ink, .maxWidth = room, .id = id + ".name"});
    const double step = room / LiveBattles::heroRound;
    for (int round = 1; round <= LiveBattles::heroRound; ++round)
        marks_.emplace_back(
            add<Image>({(round - 3) * step, 0},
                       {.name = "LiveBattle/Empty.png", .size = {step - 2, 0}, .id = concat(id, ".round", round)}));
    power_ = add<Text>({0, 0.28 * size.height}, {.text = Language.shortAmount(0),
                                                 .size = 11,
                                                 .font = Font::Title,
                                                 .color = ink,
                                                 .maxWidth = room,
                                                 .id = id + ".power"});
}

void LiveBattleInfoView::update(const LiveBattle& battle)
{
    for (const LiveBattle::PlayedCard& played : battle.cardsOf(participantId_))
        if (playedRounds_.insert(played.round).second)
            mark(played.round);
    power_->setText(Language.shortAmount(battle.powerOfParticipant(participantId_)));
    for (const LiveBattle::Ability& ability : battle.abilities())
        if (ability.ownerId == participantId_ && shownAbilities_.insert(ability.type).second && !isFirst_)
            flash(ability.type);
    isFirst_ = false;
}

void LiveBattleInfoView::mark(int round)
{
    if (round < 1 || round > LiveBattles::heroRound)
        return;
    Ref<Image>& mark = marks_[round - 1];
    const Image::Options look{.name = "LiveBattle/Card hit.png", .size = mark->size(), .id = mark->id};
    const Point place = mark->position();
    mark.remove();
    mark = add<Image>(place, look);
}

void LiveBattleInfoView::flash(LiveBattle::AbilityType type)
{
    const Image& hero = *marks_.back();
    auto& light = add<Shape>(hero.position(), {.size = hero.size() * 1.5, .radius = 4, .fill = colorOf(type)});
    light.alpha = 0;
    stage.moveTo(light, {.time = flashTime,
                         .iterations = flashes,
                         .onStep = [&light](double share) { light.alpha = std::sin(share * std::numbers::pi); },
                         .onComplete = [&light] { light.removeSelf(); }});
}
