/*
 * Makes the client's tables on demand and keeps them. Tables built into the game go through
 * `filled`, which reads the rows once and lets a `complete` overload turn text keys into texts and
 * add values from `Constants`. Tables that a download can replace are read through a `Module` and
 * cached by `kept` in `modules_`, which is emptied when a module is replaced, so that the next
 * request reads anew. Avatars and their sets come from no file but are made from their ids.
 * `priceBoosts` and `updateGoldenTimeContent` later write into rows that are already filled.
 */
#include "data/GameData.h"

#include "core/Constants.h"
#include "core/DataManager.h"
#include "core/Language.h"
#include "core/Toolbox.h"

#include <cmath>

namespace {

// Kept here as well because `complete` overwrites the topic's description with the finished text,
// and the key is needed again to write new hours.
constexpr char goldenHourHelp[] = "Bonus Time full help";

// "6:44 to 7:14 and 21:00 to 22:00". A start without an end is left out.
std::string goldenHours()
{
    const auto starts = Toolbox::splitString(Constants.bonus_Time_Begining);
    const auto ends = Toolbox::splitString(Constants.bonus_Time_Ending);
    const size_t count = std::min(starts.size(), ends.size());
    std::string text;
    for (size_t i = 0; i < count; ++i) {
        // The separator goes before each span but the first: with three spans, the second follows
        // "," and the third "and".
        if (i > 0)
            text += concat(" ", Language[i + 1 == count ? "and" : ","], " ");
        text += concat(Language.adjustNumber(starts[i]), " ", Language["to"], " ", Language.adjustNumber(ends[i]));
    }
    return text;
}

// The names must match the placeholders in the topic's text. A topic that isn't listed gets no
// values.
std::vector<Placeholder> helpValues(int topicId)
{
    switch (topicId) {
    case HelpTopicId::Bank: return {{"percent", Constants.Wage_Percent}};
    case HelpTopicId::GoldenHour: return {{"bonusTime", goldenHours()}};
    // Dividing by 60.0 keeps the fraction for the rounding: 90 seconds count as 2 minutes.
    case HelpTopicId::Boosts:
        // The server's own wording counts the minutes.
        return {{"time", Toolbox::getLength(Constants.XP_BOOST_TOTAL_TIME)},
                {"count", std::lround(Constants.XP_BOOST_TOTAL_TIME / 60.0)}};
    case HelpTopicId::Lab: return {{"potionCapacity", Constants.Potion_Capacity}};
    default: return {};
    }
}

std::vector<Placeholder> medalValues(int medalId)
{
    switch (medalId) {
    case MedalId::FruitEater: return {{"count", Constants.LIVE_BATTLE_LORD_COUNT}};
    case MedalId::WarMaster: return {{"percent", Constants.WAR_MASTER_WON_RATIO}};
    case MedalId::Commander: return {{"percent", Constants.COMMANDER_WON_RATIO}};
    case MedalId::Legend: return {{"count", Constants.LEAGUE_WON_COUNT}};
    default: return {};
    }
}

// Rounded, because the factor 1.1 would give 10.000000000000009.
double boostPercent(int itemId)
{
    // Six decimals remain, so a factor of 1.125 gives 12.5. An item without a factor gets 0
    // percent.
    const double* factor = findRow(Constants.BOOST_MULTIPLIERS, itemId);
    return factor ? std::round((*factor - 1) * 100 * 1e6) / 1e6 : 0;
}

// Each `complete` turns a row as its file has it into the row that the screens show.

void complete(Achievement& achievement)
{
    // A row without a name is left as the file has it, without even the image or gold set below.
    if (achievement.name.empty())
        return;
    std::vector<Placeholder> values;
    if (!achievement.packName.empty())
        values.emplace_back("name", lowerCase(Language[achievement.packName]));
    achievement.name = Language[achievement.name];
    achievement.description = Language.localizedString(achievement.description, values);
    if (achievement.isTask())
        achievement.image = "Tutorial/Dandelion-head.png";
    // A reward in `Constants` takes the place of the row's own gold, which stays where there is
    // none.
    if (const std::int64_t* gold = findRow(Constants.ACHIEVEMENTS_REWARDS, achievement.id))
        achievement.rewards.gold = *gold;
}

void complete(AchievementsSet& set)
{
    set.name = Language[set.name];
}

void complete(BaseShopItem& item)
{
    if (item.itemType == ShopItemType::StoreProduct)
        item.UID = Constants.App_UID + item.UID;
    // Must come before the description is made, which shows this number as its percent.
    if (item.itemType == ShopItemType::Boost)
        item.multiplier = boostPercent(item.id);
    item.name = Language.localizedString(item.name, {{"level", item.level}});
    item.description = Language.localizedString(item.description, {{"percent", item.multiplier}});
}

void complete(HelpTopic& topic)
{
    topic.name = Language[topic.name];
    topic.description = Language.localizedString(topic.description, helpValues(topic.id));
}

void complete(Medal& medal)
{
    medal.name = Language[medal.name];
    medal.description = Language.localizedString(medal.description, medalValues(medal.id));
}

void complete(Mood& mood)
{
    mood.text = Language[mood.text];
}

void complete(GenderLabel& label)
{
    label.gender = Language[label.gender];
}

// Somebody without a tribe has a dash, which is no key.
void complete(TribePositionLabel& label)
{
    if (label.id != 0)
        label.position = Language[label.position];
}

// A new `complete` must be declared above this template. The row types are global, and lookup by
// argument type doesn't search the unnamed namespace, so a later overload would not be found.
template <class Row>
Table<Row>& filled(Table<Row>& table)
{
    // An empty table means that it wasn't read yet. `complete` must run just once on a row: a
    // second run would take finished texts for keys and put `App_UID` before a product's UID
    // twice. The texts stay in the language of the first call.
    if (table.empty()) {
        table = builtInTable<Row>();
        for (auto& [id, row] : table)
            complete(row);
    }
    return table;
}

// A data module with its one reader, which also decides whether a download may take its place.
template <class Content>
struct Module {
    const char* name;
    std::optional<Content> (*read)(const Json&);
    // It comes once for each language, whose code follows the name.
    bool isTranslated = false;

    // For "CardComboLanguage" and "fa" this gives "CardComboLanguage_fa"; an untranslated module
    // ignores the language.
    std::string nameIn(std::string_view language) const { return isTranslated ? concat(name, "_", language) : name; }

    void setFormCheck() const
    {
        // Both languages are covered, whichever is in use. An untranslated module has the same
        // name in both rounds and just sets the same check again. The lambda copies `read`, so it
        // doesn't depend on this object.
        for (const char* language : {"fa", "en"})
            DataManager.setFormCheck(nameIn(language), [read = read](const Json& data) { return bool(read(data)); });
    }

    // Data that the reader refuses gives empty content instead of an error.
    Content content() const { return read(DataManager.dataWithName(nameIn(Language.lang))).value_or(Content{}); }
};

constexpr Module<TutorialScript> tutorialModule{"TutorialData", TutorialScript::read};
constexpr Module<TutorialScript> secondTutorialModule{"TutorialDataSecondVersion", TutorialScript::read};
constexpr Module<TutorialTexts> tutorialTextsModule{"TutorialLanguage", TutorialTexts::read, true};
constexpr Module<Table<CardCombo>> combosModule{CardCombo::tableName, readTable<CardCombo>};
constexpr Module<TableTexts> comboTextsModule{"CardComboLanguage", TableTexts::read, true};
constexpr Module<Table<BaseHeroItem>> heroItemsModule{BaseHeroItem::tableName, readTable<BaseHeroItem>};
constexpr Module<TableTexts> heroItemTextsModule{"BaseHeroItemsLanguage", TableTexts::read, true};
constexpr Module<TableTexts> fruitTextsModule{"BaseFruitLanguage", TableTexts::read, true};

Table<BaseHeroItem> namedHeroItems()
{
    auto items = heroItemsModule.content();
    const TableTexts texts = heroItemTextsModule.content();
    for (auto& [id, item] : items) {
        // Item 7 has its texts under "Item7" and "Item7 description".
        item.name = texts[concat("Item", id)];
        item.description = texts[concat("Item", id, " description")];
    }
    return items;
}

Table<CardCombo> namedCombos()
{
    auto combos = combosModule.content();
    const TableTexts texts = comboTextsModule.content();
    for (auto& [id, combo] : combos) {
        combo.name = texts[concat("Combo", id)];
        combo.description = texts[concat("Combo", id, " description")];
        // Combos have a third text, under a key such as "Combo7 unlock description".
        combo.unlockDescription = texts[concat("Combo", id, " unlock description")];
    }
    return combos;
}

template <class Content>
const Content& kept(std::optional<Content>& place, const auto& make)
{
    // Unlike `filled`, this tells "not made" from "made but empty", so an empty result is kept too
    // and not read again on each call.
    if (!place)
        place = make();
    return *place;
}

} // namespace

GameData::GameData()
{
    tutorialModule.setFormCheck();
    secondTutorialModule.setFormCheck();
    tutorialTextsModule.setFormCheck();
    combosModule.setFormCheck();
    comboTextsModule.setFormCheck();
    heroItemsModule.setFormCheck();
    heroItemTextsModule.setFormCheck();
    fruitTextsModule.setFormCheck();
    // Empties the whole cache, whatever the name of the replaced module. Hero items and combos are
    // each joined from two modules, so a change in either must undo them.
    DataManager.moduleReplaced.connect(life_, [this](const std::string&) { modules_ = {}; });
}

const Table<Achievement>& GameData::baseAchievements()
{
    return filled(achievements_);
}

const Table<AchievementsSet>& GameData::baseAchievementsSet()
{
    return filled(achievementsSets_);
}

Table<BaseShopItem>& GameData::baseShopItems()
{
    return filled(shopItems_);
}

Table<HelpTopic>& GameData::fullHelpChunks()
{
    return filled(helpTopics_);
}

const Table<Medal>& GameData::medals()
{
    return filled(medals_);
}

const Table<Mood>& GameData::moods()
{
    return filled(moods_);
}

const Table<GenderLabel>& GameData::genderData()
{
    return filled(genders_);
}

const Table<TribePositionLabel>& GameData::tribePositionData()
{
    return filled(tribePositions_);
}

const Avatar& GameData::getAvatarByID(int id)
{
    // Ids below 1 share avatar 1, so no rows arise for them.
    id = std::max(id, 1);
    if (const Avatar* avatar = findRow(avatars_, id))
        return *avatar;
    // The row is made at the first request and found by the search above from then on.
    // `findAvatarSet` makes the set's row on the way.
    return avatars_[id] = {.id = id,
                           .name = concat("Avatar", id),
                           .image = concat("Avatars/Avatar", id, ".png"),
                           .avatarSet = findAvatarSet(id)};
}

const AvatarSet& GameData::getAvatarSetByID(int id)
{
    id = std::max(id, 1);
    if (const AvatarSet* set = findRow(avatarSets_, id))
        return *set;
    return avatarSets_[id] = {
               .id = id, .name = Language["Fruits"], .smallImage = concat("Avatars/AvatarSet", id, ".png")};
}

int GameData::findAvatarSet(int avatarId)
{
    // The division drops the remainder: ids below `perSet` belong to set 1, and `perSet` itself
    // begins set 2.
    return getAvatarSetByID(avatarId / Avatar::perSet + 1).id;
}

const Table<BaseHeroItem>& GameData::baseHeroItems()
{
    return kept(modules_.heroItems, namedHeroItems);
}

const Table<CardCombo>& GameData::cardComboData()
{
    return kept(modules_.combos, namedCombos);
}

const TableTexts& GameData::fruitTexts()
{
    return kept(modules_.fruitTexts, [] { return fruitTextsModule.content(); });
}

const TutorialScript& GameData::tutorialData()
{
    return kept(modules_.tutorial, [] { return tutorialModule.content(); });
}

const TutorialTexts& GameData::tutorialTexts()
{
    return kept(modules_.tutorialTexts, [] { return tutorialTextsModule.content(); });
}

void GameData::priceBoosts(int playerLevel, double nectarPrice)
{
    for (auto& [id, item] : baseShopItems()) {
        // The item's type isn't asked for: a row for which there is no price keeps the one it has.
        if (const auto price = Constants.getBoostPackPrice(item.priceSize, playerLevel, nectarPrice)) {
            item.priceNumber = *price;
            // The label is rounded while `priceNumber` keeps the fraction: 99.5 is shown as 100.
            item.price = toText(std::llround(*price));
        }
    }
}

void GameData::updateGoldenTimeContent()
{
    // Starts from the key and not from the present description, so it can be repeated whenever the
    // hours change. Without the topic nothing happens.
    if (HelpTopic* topic = findRow(fullHelpChunks(), HelpTopicId::GoldenHour))
        topic->description = Language.localizedString(goldenHourHelp, helpValues(topic->id));
}
