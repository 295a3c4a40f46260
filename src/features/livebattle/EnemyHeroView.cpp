/*
 * Shows the hero of the other main player and lets the worth of each of his abilities float up
 * once. Every update reads the whole battle and compares it with hero_ and shownAbilities_, so
 * repeated calls add nothing twice. What the first update finds is taken as old news: the hero
 * simply stands there, without sound or motion.
 */
#include "features/livebattle/EnemyHeroView.h"

#include "base/Strings.h"
#include "core/Language.h"
#include "features/cards/HeroView.h"
#include "features/livebattle/BoardLook.h"
#include "rules/Amounts.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/Label.h"

namespace {

constexpr int dropTime = 750;
constexpr int riseTime = 2400;

} // namespace

EnemyHeroView::EnemyHeroView(const Options& options) : BaseView("enemyHero"), size_(options.size)
{
    ignoresTouches = true;
}

void EnemyHeroView::update(const LiveBattle& battle)
{
    const bool isFirst = std::exchange(isFirst_, false);
    const auto* played = battle.cardOf(battle.mainEnemyId, LiveBattles::heroRound);
    if (played && !hero_) {
        const double side = std::min(size_.width, size_.height);
        auto& hero = add<HeroView>(
            {}, {.id = played->card.baseId, .size = {side, side}, .rigCharacter = true, .shouldHideHeroItems = true});
        hero.addListenerToHero();
        hero_ = hero;
        if (!isFirst) {
            AudioManager.playEffect("Audio/GV-hero.wav");
            stage.moveFrom(hero, {.time = dropTime, .y = -2 * size_.height, .easing = Easing::outBounce});
        }
    }
    // The order of these tests matters. An ability that comes before its hero stops at hero_ and
    // isn't marked as shown, so it still rises once he is there. The insertion comes before the
    // test of isFirst, so that abilities found at the start are marked and don't rise later.
    for (const LiveBattle::Ability& ability : battle.abilities())
        if (ability.ownerId == battle.mainEnemyId && hero_ && shownAbilities_.insert(ability.type).second && !isFirst)
            showBenefit(ability);
}

void EnemyHeroView::showBenefit(const LiveBattle::Ability& ability)
{
    const bool isFactor = ability.type == LiveBattle::AbilityType::Blessing;
    // A factor keeps one decimal: 1.26 becomes 12.6, rounds to 13 and shows as 1.3.
    const std::string worth = isFactor ? "\u00d7" + Language.adjustNumber(concat(std::round(10 * ability.benefit) / 10))
                                       : "+" + Language.shortAmount(wholeAmount(ability.benefit));
    auto& benefit = add<Label>({}, {.text = worth,
                                    .size = 18,
                                    .color = BoardLook::colorOf(ability.type),
                                    .outline = Color::white(),
                                    .maxWidth = size_.width,
                                    .isLeftToRight = true,
                                    .id = "enemyHero.benefit"});
    stage.moveTo(benefit, {.time = riseTime, .y = 10 - size_.height / 2, .easing = Easing::outQuad});
    stage.fadeAway(benefit, {.time = riseTime, .easing = Easing::inCubic});
}
