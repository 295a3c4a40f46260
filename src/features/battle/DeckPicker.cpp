/*
 * Sets the deck being chosen against the enemy it is meant for. `setQuest` or `setOpponent` fills
 * in the enemy's figure, the title key and the state of the attack button; `offerCards` then reads
 * that key, so it has to come after them. A change of the choice returns through `onChange`, which
 * works out the shown power from the same `operation()` that callers get.
 */
#include "features/battle/DeckPicker.h"

#include "core/Constants.h"
#include "core/Language.h"
#include "model/Card.h"
#include "model/Player.h"
#include "ui/Screen.h"

namespace {

constexpr Color plainColor = Palette::darkBlueColor;
constexpr Color safeColor = Color::hex(0x2f8a12);
constexpr Color dangerColor = Color::hex(0xd8232a);

// Above this a quest's range is too narrow to be worth two numbers.
constexpr std::int64_t longestRange = 1000;
constexpr int firstLevelWithRange = 3;

std::string rangeText(const QuestPower& power)
{
    // With a lower limit of 1001 only the upper one is shown. Otherwise, under `betterChooseDeck`,
    // limits of 80 and 120 read as "~100" at level 2 and as both numbers from level 3 on.
    if (power.minPower > longestRange)
        return "~" + Language.shortAmount(power.maxPower);
    if (mainPlayer.betterChooseDeck && mainPlayer.level < firstLevelWithRange)
        return "~" + Language.adjustNumber((power.minPower + power.maxPower) / 2);
    return Language.localizedString("Quest power limits", {{"least", power.minPower}, {"most", power.maxPower}});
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

} // namespace

// The base is built before `totalPower` is bound, so `onChange` must not run from within its
// constructor. The enemy's row gets its caption later, from `showEnemy`.
DeckPicker::DeckPicker(const Options& options)
    : CardPicker({.size = options.size,
                  .leftRoom = Screen::chatButtonRoom,
                  .buttonLabel = Language["attack"],
                  .buttonId = "attack",
                  .onAccept = options.onAttack,
                  .onChange = [this] { updateSelectedCardsPowerLabel(); }}),
      opStat(addFigure({}, "opStat")), totalPower(addFigure(Language["Selected Power"], "totalPowerLabel"))
{}

void DeckPicker::setQuest(const QuestPower& power, bool isBoss)
{
    questPower_ = power;
    descriptionKey_ = "Quest card select title";
    showEnemy(Language["Quest power range"], rangeText(power), isBoss ? dangerColor : plainColor);
    // An earlier `setOpponent` without an opponent may have left the button greyed.
    button->setGreyed(false);
}

void DeckPicker::setOpponent(const std::optional<Opponent>& opponent)
{
    descriptionKey_ = opponent ? "Battle card select title" : "No opponent chosen";
    // Without an opponent the default one lends only its colour, as the text becomes "-".
    const Rating rating = ratingOf(opponent.value_or(Opponent{}));
    showEnemy(Language["Your opponent's power rating is"], opponent ? Language[rating.textKey] : "-", rating.color);
    button->setGreyed(!opponent);
}

void DeckPicker::showEnemy(const std::string& caption, const std::string& value, Color color)
{
    opStat.caption->setText(caption);
    opStat.value->setText(value);
    opStat.value->color = color;
}

void DeckPicker::offerCards()
{
    const auto [upper, lower] = CardUtils::splitIntoRows(CardUtils::sortCardsWithPower(mainPlayer.cards));
    // `presetHero` is handed over here, so it must be set before this call.
    offer({.title = Language[descriptionKey_],
           .rows = {CardUtils::sortCardKeysWithCooldown(upper), CardUtils::reverseSortCardKeysWithCooldown(lower)},
           .heroes = usesHeroes() ? Heroes::inOwnSlot : Heroes::onlyMarked,
           .presetHero = presetHero});
}

bool DeckPicker::usesHeroes() const
{
    // The hero tutorial lowers the level needed to 1, but a hero in `heroSet` is still required. A
    // preset hero passes both conditions.
    const int level = mainPlayer.heroTutorialAfterSecondQuest ? 1 : Constants.UnlockLevel_Hero;
    return presetHero != 0 || (mainPlayer.level >= level && !mainPlayer.heroSet.empty());
}

Operation DeckPicker::operation() const
{
    Operation operation;
    for (const int id : chosen())
        if (const UserCard* card = mainPlayer.card(id))
            operation.attackingCards[id] = *card;
    if (const UserCard* card = mainPlayer.card(hero()); card && usesHeroes()) {
        // He joins the map as well as `heroId`, so `power()` counts him, and being keyed by id he
        // can't count twice.
        operation.attackingCards[card->id] = *card;
        operation.heroId = card->id;
    }
    return operation;
}

std::int64_t DeckPicker::power() const
{
    const std::vector<int> deck = operation().cardIds();
    // The tribe's workers would give even an empty deck some power.
    return deck.empty() ? 0 : Card.powerOfCards(deck);
}

void DeckPicker::updateSelectedCardsPowerLabel()
{
    totalPower.setShortAmount(power());
}
