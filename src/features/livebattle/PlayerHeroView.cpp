/*
 * Compares the card that the player has laid in the hero round with the one last drawn, and builds
 * or removes the hero and his three rings to match. A new hero either stands there at once with
 * his rings, or flies in and gets them only when he has landed. Until then `heroAbilities_` is
 * null, and abilities used meanwhile are marked by a later `update`. A touch on a ring goes to the
 * manager; the ring is marked by its answer or by the next state of the battle, whichever comes
 * first.
 */
#include "features/livebattle/PlayerHeroView.h"

#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/livebattle/LiveBattleManager.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"

namespace {

constexpr double ringSize = 28;
// He rises from his card, shows himself in the middle, and goes to his place.
constexpr int riseTime = 400;
constexpr int showTime = 500;
constexpr int landingTime = 500;

int ringOf(LiveBattle::AbilityType type)
{
    // The types count from 1 and the rings from 0, so type 1 is ring 0. The items in
    // `addAbilities` must keep the order of the enum.
    return int(type) - 1;
}

} // namespace

PlayerHeroView::PlayerHeroView(Options options) : BaseView("playerHero"), options_(std::move(options)) {}

void PlayerHeroView::update(const LiveBattle& battle)
{
    // The first call clears the flag even if it finds no hero, so one who is played later does fly
    // in.
    const Pace pace{!std::exchange(isFirst_, false)};
    const auto* played = battle.cardOf(battle.playerId, LiveBattles::heroRound);
    const int cardId = played ? played->card.id : 0;
    // An unchanged id leaves everything as it is. A change to 0 only clears the place; a change to
    // another id also brings in the new hero.
    if (std::exchange(cardId_, cardId) != cardId) {
        hero_.remove();
        heroAbilities_.remove();
        if (cardId != 0)
            enter(played->card, pace);
    }
    if (!heroAbilities_)
        return;
    for (const LiveBattle::Ability& ability : battle.abilities())
        if (ability.ownerId == battle.playerId && !heroAbilities_->isUsed(ringOf(ability.type)))
            heroAbilities_->touchSuccessCallback(ringOf(ability.type), pace);
}

void PlayerHeroView::enter(const UserCard& card, Pace pace)
{
    // A square that fits under the rings. In a room of 90 by 120 it is min(90, 92) = 90, and its
    // centre lies 15 below the middle, so that it ends at the lower edge.
    const double side = std::min(options_.size.width, options_.size.height - ringSize);
    hero_ = add<HeroView>({0, (options_.size.height - side) / 2},
                          {.id = card.baseId, .size = {side, side}, .rigCharacter = true});
    hero_->addListenerToHero();
    if (pace == Pace::AtOnce)
        return addAbilities();
    const auto origin = options_.originOf ? options_.originOf(card.id) : std::nullopt;
    flyIn(origin ? contentToLocal(*origin) : Point{0, options_.size.height});
}

void PlayerHeroView::flyIn(Point origin)
{
    // Read before he is set down at the origin, for this is where the landing takes him back to.
    const Point place = hero_->position();
    const Point middle = contentToLocal(stage.centre());
    const auto land = [this, place] {
        // He waits out the show time before he moves. With the rise, the rings appear after 400 +
        // 500 + 500 = 1400 ms.
        stage.moveTo(*hero_, {.time = landingTime,
                              .delay = showTime,
                              .x = place.x,
                              .y = place.y,
                              .scale = 1,
                              .easing = Easing::inQuad,
                              .onComplete = [this] { addAbilities(); }});
    };
    hero_->setPosition(origin);
    stage.moveTo(
        *hero_,
        {.time = riseTime, .x = middle.x, .y = middle.y, .scale = 2.5, .easing = Easing::outBack, .onComplete = land});
    AudioManager.playEffect("Audio/GV-hero.wav");
}

void PlayerHeroView::addAbilities()
{
    using enum LiveBattle::AbilityType;
    const auto item = [this](LiveBattle::AbilityType type, const char* label, const char* fillImage) {
        return ZNHeroAbilityButtonView::Item{.size = ringSize,
                                             .fillImage = fillImage,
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

DisplayObject* PlayerHeroView::ring(LiveBattle::AbilityType type) const
{
    return heroAbilities_ ? &heroAbilities_->ring(ringOf(type)) : nullptr;
}

// Both callbacks hold the rings that were touched, not the view. If these are gone when the answer
// comes, nothing is marked, and a newer hero's rings are left alone.
void PlayerHeroView::trigger(LiveBattle::AbilityType type)
{
    // The server's news of it may have come first.
    const auto grant = [abilities = heroAbilities_, ring = ringOf(type)] {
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
