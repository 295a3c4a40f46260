#include "features/livebattle/PlayerHeroView.h"

#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/livebattle/LiveBattleManager.h"
#include "scene/Stage.h"
#include "ui/ZNHeroAbilityButtonView.h"

namespace {

constexpr double ringSize = 28;
constexpr int flightTime = 1200;

} // namespace

PlayerHeroView::PlayerHeroView(Options options) : BaseView("playerHero"), options_(std::move(options)) {}

void PlayerHeroView::update(const LiveBattle& battle)
{
    const bool isFirst = std::exchange(isFirst_, false);
    const auto cards = battle.cardsOf(battle.playerId);
    const auto played = std::ranges::find(cards, LiveBattles::heroRound, &LiveBattle::PlayedCard::round);
    const int cardId = played == cards.end() ? 0 : played->card.id;
    if (std::exchange(cardId_, cardId) != cardId) {
        hero_.remove();
        heroAbilities_.remove();
        if (cardId != 0)
            enter(played->card, isFirst ? Pace::AtOnce : Pace::Animated);
    }
    if (heroAbilities_)
        for (const LiveBattle::Ability& ability : battle.abilities())
            if (const int ring = int(ability.type) - 1;
                ability.ownerId == battle.playerId && !heroAbilities_->isUsed(ring))
                heroAbilities_->touchSuccessCallback(ring, isFirst ? Pace::AtOnce : Pace::Animated);
}

void PlayerHeroView::enter(const UserCard& card, Pace pace)
{
    const double side = std::min(options_.size.width, options_.size.height - ringSize);
    const Point place{0, (options_.size.height - side) / 2};
    hero_ = add<HeroView>(place, {.id = card.baseId, .size = {side, side}, .rigCharacter = true});
    hero_->addListenerToHero();
    if (pace == Pace::AtOnce)
        return addAbilities();
    const auto origin = options_.originOf ? options_.originOf(card.id) : std::nullopt;
    const Point from = origin ? contentToLocal(*origin) : Point{0, options_.size.height};
    stage.moveFrom(*hero_,
                   {.time = flightTime, .x = from.x, .y = from.y, .easing = Easing::inOutQuad, .onComplete = [this] {
                        addAbilities();
                    }});
}

void PlayerHeroView::addAbilities()
{
    using enum LiveBattle::AbilityType;
    const auto item = [this](LiveBattle::AbilityType type, const char* label, const char* picture) {
        return ZNHeroAbilityButtonView::Item{.size = ringSize,
                                             .fillImage = picture,
                                             .label = Language[label],
                                             .touchCallback = [this, type] { trigger(type); },
                                             .id = label};
    };
    heroAbilities_ =
        add<ZNHeroAbilityButtonView>({0, (ringSize - options_.size.height) / 2},
                                     {.items = {item(Power, "Power Attribute", "General/RedProgressFill.png"),
                                                item(Wisdom, "Wisdom Attribute", "General/ProgressFill.png"),
                                                item(Blessing, "Blessing Attribute", "General/GreenProgressFill.png")},
                                      .id = "heroAbilities"});
}

void PlayerHeroView::trigger(LiveBattle::AbilityType type)
{
    const auto grant = [abilities = heroAbilities_, ring = int(type) - 1] {
        if (abilities && !abilities->isUsed(ring))
            abilities->touchSuccessCallback(ring);
    };
    const auto refuse = [abilities = heroAbilities_](const Failure& failure) {
        showFailure("Error")(failure);
        if (abilities)
            abilities->touchFailureCallback();
    };
    battleManager.triggerHeroAbility(cardId_, type, grant, refuse);
}
