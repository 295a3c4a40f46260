#include "features/battle/DeckPicker.h"

#include "core/Constants.h"
#include "core/Language.h"
#include "model/Card.h"
#include "model/Player.h"

namespace {

constexpr Color plainColor = Palette::darkBlueColor;
constexpr Color safeColor = Color::hex(0x2f8a12);
constexpr Color closeColor = Color::hex(0xd97a00);
constexpr Color dangerColor = Color::hex(0xd8232a);

// Above this a quest's range is too narrow to be worth two numbers.
constexpr std::int64_t longestRange = 1000;
constexpr int firstLevelWithRange = 3;

constexpr Size sealSize{32, 32};
constexpr Point sealPlace{18, -28};

std::string rangeText(const QuestPower& power)
{
    if (power.minPower > longestRange)
        return "~" + Language.shortAmount(power.maxPower);
    if (mainPlayer.betterChooseDeck && mainPlayer.level < firstLevelWithRange)
        return "~" + Language.adjustNumber((power.minPower + power.maxPower) / 2);
    return Language.adjustNumber(concat(power.minPower, "~", power.maxPower));
}

struct Rating {
    const char* textKey;
    Color color;
};

Rating ratingOf(const Opponent& opponent)
{
    switch (opponent.powerRating) {
    case 1: return {"Weak", safeColor};
    case 3: return {"Strong", plainColor};
    case 4: return {"Very Strong", dangerColor};
    default: return {"Average", plainColor};
    }
}

// By the range alone, so it tells no more than the player may know.
Color prospectColor(std::int64_t power, const QuestPower& quest)
{
    if (power >= quest.maxPower)
        return safeColor;
    return power >= quest.minPower ? closeColor : dangerColor;
}

bool canUseHeroes()
{
    const int level = mainPlayer.heroTutorialAfterSecondQuest ? 1 : Constants.UnlockLevel_Hero;
    return mainPlayer.level >= level && !mainPlayer.heroSet.empty();
}

} // namespace

DeckPicker::DeckPicker(const Options& options)
    : CardPicker({.size = options.size,
                  .buttonLabel = Language["attack"],
                  .buttonId = "attack",
                  .onAccept = options.onAttack,
                  .onChange = [this] { updateSelectedCardsPowerLabel(); }}),
      totalPower_(addFigure(Language["Selected Power"], "totalPowerLabel")),
      fullPower_(addFigure(Language["Power with bonuses"], "fullPowerLabel"))
{}

void DeckPicker::setQuest(const QuestPower& power, bool isBoss)
{
    questPower_ = power;
    descriptionKey_ = "Quest card select title";
    showEnemy(Language["Quest power range"], rangeText(power), isBoss ? dangerColor : plainColor);
    button->setGreyed(false);
}

void DeckPicker::setOpponent(const std::optional<Opponent>& opponent)
{
    questPower_.reset();
    descriptionKey_ = opponent ? "Battle card select title" : "No opponent chosen";
    const Rating rating = ratingOf(opponent.value_or(Opponent{}));
    showEnemy(Language["Your opponent's power rating is"], opponent ? Language[rating.textKey] : "-", rating.color);
    button->setGreyed(!opponent);
}

void DeckPicker::showEnemy(const std::string& caption, const std::string& value, Color color)
{
    opStat_.caption->setText(caption);
    opStat_.value->setText(value);
    opStat_.value->color = color;
}

void DeckPicker::offerCards()
{
    fullPower_.isVisible = canUseHeroes() || mainPlayer.level >= Constants.UnlockLevel_Combos;
    const auto [upper, lower] = CardUtils::splitIntoRows(CardUtils::sortCardsWithPower(mainPlayer.cards));
    offer({.title = Language[descriptionKey_],
           .rows = {CardUtils::sortCardKeysWithCooldown(upper), CardUtils::reverseSortCardKeysWithCooldown(lower)},
           .heroes = canUseHeroes() ? Heroes::inOwnSlot : Heroes::onlyMarked});
}

Operation DeckPicker::operation() const
{
    Operation operation;
    for (const int id : chosen())
        if (const UserCard* card = mainPlayer.card(id))
            operation.attackingCards[id] = *card;
    if (const UserCard* card = mainPlayer.card(hero()); card && canUseHeroes()) {
        operation.attackingCards[card->id] = *card;
        operation.heroId = card->id;
    }
    return operation;
}

void DeckPicker::updateSelectedCardsPowerLabel()
{
    const Operation deck = operation();
    const Fights::Strength strength = deck.expectedStrength();
    // The tribe's workers would give even an empty deck some power.
    const bool isEmpty = deck.attackingCards.empty();
    totalPower_.setShortAmount(isEmpty ? 0 : Card.powerOfCards(deck.cardIds()));
    fullPower_.setShortAmount(isEmpty ? 0 : strength.total);
    sealCombos(strength.combos);

    totalPower_.value->color = fullPower_.value->color = plainColor;
    if (questPower_ && hasFighters())
        (fullPower_.isVisible ? fullPower_ : totalPower_).value->color = prospectColor(strength.total, *questPower_);
}

void DeckPicker::sealCombos(const std::vector<Fights::PlayedCombo>& combos) const
{
    for (const Fights::PlayedCombo& combo : combos)
        for (const Fights::RaisedCard& card : combo.cards) {
            Group& slot = slots->slot(int(std::ranges::find(chosen(), card.id) - chosen().begin()));
            slot.add<Image>(
                    sealPlace,
                    {.name = concat("Combos/seal", combo.benefit, ".png"), .size = sealSize, .id = slot.id + ".seal"})
                .ignoresTouches = true;
        }
}
