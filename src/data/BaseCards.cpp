/*
 * Builds the table of cards and looks cards up in it. For each fruit, `builtIn` gets one row of
 * numbers per level, from columns in the BaseCards file or, for heroes, from `heroLevels`, and
 * adds ids and names by counting levels upwards. `setBaseCards` then copies in what the fruit
 * knows, so `fruits` must be filled before it runs. The lookups search the finished table by id,
 * or by fruit and level.
 */
#include "data/BaseCards.h"

#include "base/Files.h"
#include "base/Log.h"
#include "data/HeroSeries.h"

#include <array>

namespace {

constexpr std::string_view levelMark = " lvl";
// Ten times as far as heroes get. Screens make something for each level.
constexpr int highestLevel = 1000;

// The numbers of a fruit's cards, from its lowest level up. Its series gives some columns, the fruit itself the rest.
struct Columns {
    std::vector<std::int64_t> power{};
    std::vector<std::int64_t> powerLimit{};
    std::vector<int> cooldown{};
    std::vector<double> virtualRarity{};

    void fields(Fields& f)
    {
        f("power", power);
        f("powerLimit", powerLimit);
        f("cooldown", cooldown);
        f("virtualRarity", virtualRarity);
    }

    // Row 0 is the fruit's lowest level. A column shorter than the fruit's range of levels makes
    // `at` throw.
    BaseCard card(int row) const
    {
        return {.virtualRarity = virtualRarity.at(row),
                .power = power.at(row),
                .powerLimit = powerLimit.at(row),
                .cooldown = cooldown.at(row)};
    }
};

// The server numbered monsters in four batches, one of them backwards.
int monsterCardId(int place, int level)
{
    // Place 2 gets 314 and 315 for levels 1 and 2, 334 and 335 for levels 3 and 4, 342 for level 5
    // and 817 above that.
    switch (level) {
    case 1:
    case 2: return 310 + 2 * place + level - 1;
    case 3:
    case 4: return 330 + 2 * place + level - 3;
    case 5: return 344 - place;
    default: return 815 + place;
    }
}

// The eighth crystal level came last, in the alphabetical order of the fruits.
int crystalCardId(int place, int level)
{
    constexpr std::array eighthLevel{821, 823, 820, 824, 822};
    // Place 2 has 394 to 400 for levels 1 to 7, then 820. A place above 4 throws at level 8.
    return level == 8 ? eighthLevel.at(place) : 380 + 7 * place + level - 1;
}

// The steps leave room for seven levels of a regular fruit, two of a special one, counted from
// level 4, and a hundred of a hero; more would run into the next fruit's ids. Regular fruit 101 at
// level 3 gives 100 + 7 + 2 = 109.
int cardId(const Fruit& fruit, int level)
{
    switch (fruit.category) {
    case FruitCategory::Regular: return 100 + 7 * (fruit.id - 100) + level - 1;
    case FruitCategory::Monster: return monsterCardId(fruit.id - 130, level);
    case FruitCategory::Special: return 320 + 2 * (fruit.id - 135) + level - 4;
    case FruitCategory::Crystal: return crystalCardId(fruit.id - 140, level);
    case FruitCategory::Hero: return 415 + 100 * (fruit.id - 145) + level - 1;
    }
    return 0;
}

// The numbers of all the fruit's cards, from its lowest level up.
std::vector<BaseCard> levelsOf(const Fruit& fruit, const Json& file)
{
    // `heroLevels` counts from level 1 and `builtIn` from `minLevel`, so the two agree for a hero
    // whose `minLevel` is 1.
    if (fruit.category == FruitCategory::Hero)
        return heroLevels(fruit, file);

    Columns columns;
    // The category's number picks the series, so the order of `FruitCategory` must match the file.
    // Both reads fill the same `columns`.
    file["series"][int(fruit.category)].into(columns);
    file["fruits"][fruit.name].into(columns);
    std::vector<BaseCard> cards;
    for (int row = 0; row <= fruit.maxLevel - fruit.minLevel; ++row)
        cards.push_back(columns.card(row));
    return cards;
}

// A row without a picture only looks poor; one that names a file elsewhere could do harm.
bool isSafeOrAbsent(const std::string& fileName)
{
    return fileName.empty() || isSafeFileName(fileName);
}

} // namespace

void Fruit::fields(Fields& f)
{
    f("id", id);
    f("name", name);
    f("description", description);
    f("smallImage", smallImage);
    f("category", category);
    f("minLevel", minLevel);
    f("maxLevel", maxLevel);
}

bool Fruit::isSound() const
{
    return minLevel >= 1 && minLevel <= maxLevel && maxLevel <= highestLevel && isSafeOrAbsent(smallImage);
}

std::string BaseCard::fruitKey() const
{
    // "Almond lvl1" gives "Almond". Without the mark, `find` gives npos and the whole name stays.
    return image.substr(0, image.find(levelMark));
}

std::string BaseCard::picture() const
{
    return (isHero ? fruitKey() : image) + ".jpg";
}

void BaseCard::fields(Fields& f)
{
    f("id", id);
    f("fruitId", fruitId);
    f("name", name);
    f("image", image);
    f("rarity", rarity);
    f("virtualRarity", virtualRarity);
    f("power", power);
    f("powerLimit", powerLimit);
    f("cooldown", cooldown);
    f("veteran_level", veteran_level);
    f("hero_type", hero_type);
    f("isHero", isHero);
    // `isHero` may have been read just above, so its field has to come before this test.
    if (!isHero)
        return;
    f("heroType", heroType);
    f("powerAttribute", powerAttribute);
    f("wisdomAttribute", wisdomAttribute);
    f("blessingAttribute", blessingAttribute);
    f("potion_limit", potion_limit);
    f("rigJson", rigJson);
}

bool BaseCard::isSound() const
{
    // The stem is also used alone as a name, so it is checked apart from the whole image.
    const bool hasSafeNames =
        isSafeOrAbsent(image) && (!isHero || (isSafeOrAbsent(fruitKey()) && isSafeOrAbsent(rigJson)));
    return fruitId > 0 && rarity >= 1 && rarity <= highestLevel && power >= 0 && powerLimit >= 0 && cooldown >= 0 &&
           hasSafeNames;
}

Catalogue Catalogue::builtIn()
{
    Catalogue catalogue{.fruits = builtInTable<Fruit>()};
    const Json file = builtInFile("BaseCards");
    Table<BaseCard> cards;
    for (const auto& [fruitId, fruit] : catalogue.fruits) {
        int level = fruit.minLevel;
        for (BaseCard& card : levelsOf(fruit, file)) {
            card.id = cardId(fruit, level);
            card.fruitId = fruitId;
            card.name = concat(fruit.name, " ", level);
            card.image = concat(fruit.name, levelMark, level);
            // Moves on to the next level, so it must follow the lines that use `level`.
            card.rarity = level++;
            card.veteran_level = fruit.category == FruitCategory::Crystal ? 1 : 0;
            cards.emplace(card.id, std::move(card));
        }
    }
    catalogue.setBaseCards(std::move(cards));
    return catalogue;
}

void Catalogue::setBaseCards(Table<BaseCard> cards)
{
    baseCards = std::move(cards);
    for (auto& [id, card] : baseCards) {
        const Fruit* fruit = findRow(fruits, card.fruitId);
        // With an unknown fruit the limit equals the card's own level, which makes
        // `cardIsEvolvable` false.
        card.maxLevel = fruit ? fruit->maxLevel : card.rarity;
        card.description = fruit ? fruit->description : "";
    }
}

const BaseCard* Catalogue::baseCardWithId(int id) const
{
    const BaseCard* card = findRow(baseCards, id);
    if (!card)
        log(concat("Base card with ID ", id, " doesn't exist"));
    return card;
}

const BaseCard* Catalogue::baseCardFromFruitAndLevel(int fruitId, int level) const
{
    for (const auto& [id, card] : baseCards)
        if (card.fruitId == fruitId && card.rarity == level)
            return &card;
    return nullptr;
}

const BaseCard* Catalogue::evolvesTo(const BaseCard& card) const
{
    // At level 7 of 7 this gives null without a search; at 6 it looks for level 7.
    return card.cardIsEvolvable() ? baseCardFromFruitAndLevel(card.fruitId, card.rarity + 1) : nullptr;
}

FruitCategory Catalogue::categoryOf(const BaseCard& card) const
{
    const Fruit* fruit = findRow(fruits, card.fruitId);
    return fruit ? fruit->category : FruitCategory::Regular;
}
