/*
 * Checks the shipped tables for what the game relies on, then feeds the readers small good and bad
 * samples. The `Tables` tests read the built-in files and follow the references between them: ids,
 * achievement chains, combo samples, tutorial steps and the texts of both languages. The
 * `TableReader` tests use JSON written in place, or a real row with one field changed, and expect
 * a bad value to make the reader refuse the whole table. The helpers above the tests turn tables
 * and texts into plain lists, sets and maps, so that a single comparison covers them.
 */
#include "base/Files.h"
#include "base/Root.h"
#include "base/Strings.h"
#include "data/BaseCards.h"
#include "data/GameData.h"

#include <gtest/gtest.h>
#include <set>

// The files in assets/tables, and their readers. None of this needs a game.

namespace {

using Texts = std::map<std::string, std::string>;

Texts screenTexts(std::string_view language)
{
    return readJsonFile(concat(rootFolder(), "assets/texts/", language, ".json")).as<Texts>();
}

// Both languages have the same keys and placeholders; the words differ.
std::map<std::string, std::set<std::string>> placeholdersByKey(const Texts& texts)
{
    // A key gets its entry even if its text has no placeholder, so a key that one language lacks
    // is noticed as well.
    std::map<std::string, std::set<std::string>> placeholders;
    for (const auto& [key, text] : texts) {
        EXPECT_FALSE(text.empty()) << key;
        auto& names = placeholders[key];
        // "Pay $$gold now or $$gold later" gives {gold}: a name ends at the first character that
        // is neither a letter nor a digit, and the set ignores order and repeats.
        for (size_t at = text.find("$$"); at != text.npos; at = text.find("$$", at + 2)) {
            const auto start = text.begin() + at + 2;
            // The parameter is unsigned because `std::isalnum` is undefined for negative values,
            // which the bytes of Persian text would be where `char` is signed.
            names.emplace(start, std::find_if_not(start, text.end(), [](unsigned char c) { return std::isalnum(c); }));
        }
    }
    return placeholders;
}

template <class Row>
std::vector<int> idsOf()
{
    std::vector<int> ids;
    for (const auto& [id, row] : builtInTable<Row>())
        ids.push_back(id);
    return ids;
}

// Both ends are included: {{1, 3}, {7, 7}} gives 1, 2, 3, 7.
std::vector<int> runs(std::initializer_list<std::pair<int, int>> firstAndLast)
{
    std::vector<int> ids;
    for (const auto& [first, last] : firstAndLast)
        for (int id = first; id <= last; ++id)
            ids.push_back(id);
    return ids;
}

// Taking the value outright makes a slip in a test's own JSON fail loudly, instead of passing for
// a table that the reader refused.
Json json(std::string_view text)
{
    return Json::parse(text).value();
}

// The first row of a built-in table, with one field changed.
Json withField(std::string_view tableName, std::string_view field, Json value)
{
    const Json table = builtInFile(tableName);
    // The file may be a list or an object by id. Either way the row goes out in a list, where it
    // has to carry its own id.
    Json row = table.isArray() ? table[0] : table.members().begin()->second;
    return Json::array({row.set(field, std::move(value))});
}

} // namespace

// The gaps are part of what is expected: there is no achievements set 11, and there are no help
// topics 11 and 12. Whoever adds or removes a row has to change the runs here.
TEST(Tables, HaveAllTheirRows)
{
    EXPECT_EQ(idsOf<Fruit>(), runs({{100, 148}}));
    EXPECT_EQ(idsOf<BaseHeroItem>(), runs({{1, 9}}));
    EXPECT_EQ(idsOf<CardCombo>(), runs({{1, 8}}));
    EXPECT_EQ(idsOf<BaseShopItem>(), runs({{1, 38}}));
    EXPECT_EQ(idsOf<Achievement>(), runs({{1, 42}, {150, 153}, {1000, 1002}, {2001, 2012}, {3001, 3001}}));
    EXPECT_EQ(idsOf<AchievementsSet>(), runs({{1, 10}, {12, 13}}));
    EXPECT_EQ(idsOf<HelpTopic>(), runs({{2, 10}, {13, 40}}));
    EXPECT_EQ(idsOf<Medal>(), runs({{10001, 10006}}));
    EXPECT_EQ(idsOf<Mood>(), runs({{1, 20}}));
    EXPECT_EQ(idsOf<GenderLabel>(), runs({{0, 2}}));
    EXPECT_EQ(idsOf<TribePositionLabel>(), runs({{0, 3}}));
}

TEST(Tables, AchievementsGetHarderWithinTheirSetAndEveryTaskCanBeReached)
{
    const auto achievements = builtInTable<Achievement>();
    for (const auto& [setId, set] : builtInTable<AchievementsSet>()) {
        std::int64_t previous = 0;
        for (const int id : set.achievementsID) {
            EXPECT_EQ(achievements.at(id).baseAchievementsSet, setId);
            // In a set with a `staticsName` the limits must rise strictly from above zero, as 10,
            // 50, 100 do. In a set without one no limit may exceed the one before, so 0, 0 passes.
            EXPECT_EQ(achievements.at(id).limit > previous, !set.staticsName.empty()) << id;
            previous = achievements.at(id).limit;
        }
    }

    // Follows `nextTasks` from the first task, and the list grows while it is walked, hence the
    // index instead of an iterator. The second bound ends the walk if tasks open one another in a
    // circle. A task opened twice would stand in the list twice and fail the comparison.
    std::vector<int> opened{2001};
    for (size_t i = 0; i < opened.size() && i < achievements.size(); ++i)
        std::ranges::copy(achievements.at(opened[i]).nextTasks, std::back_inserter(opened));
    std::ranges::sort(opened);
    EXPECT_EQ(opened, runs({{2001, 2011}}));
}

TEST(Tables, ComboSamplesKeepTheirCombosRules)
{
    const Catalogue catalogue = Catalogue::builtIn();
    for (const auto& [id, combo] : builtInTable<CardCombo>()) {
        std::set<std::int64_t> levels, fruits, powers;
        for (const auto& sample : combo.sample) {
            const BaseCard& card = catalogue.baseCards.at(sample.base_card_id);
            levels.insert(card.rarity);
            fruits.insert(card.fruitId);
            powers.insert(sample.power);
            // Under `Max` every sample card has to be at its own limit. The check below also wants
            // a single power among them, so their limits must be equal.
            EXPECT_TRUE(combo.power != ComboRule::Max || sample.power == card.powerLimit) << id;
        }
        for (const auto& [rule, values] :
             {std::pair{combo.level, levels}, {combo.fruit, fruits}, {combo.power, powers}}) {
            // The sets hold distinct values. With a count of 4, `Same` and `Max` need one value,
            // `NoMatter` takes any number, and the remaining case needs four different ones.
            const int expected = rule == ComboRule::Same || rule == ComboRule::Max ? 1 : combo.count;
            EXPECT_TRUE(rule == ComboRule::NoMatter || std::ssize(values) == expected) << id;
        }
    }
}

TEST(Tables, TutorialStepsNameMentorsLinesAndSequencesThatExist)
{
    // English is enough here, since another test holds the Persian keys to the same set.
    const auto texts = TutorialTexts::read(builtInFile("TutorialLanguage_en")).value();
    for (const char* name : {"TutorialData", "TutorialDataSecondVersion"}) {
        const auto script = TutorialScript::read(builtInFile(name)).value();
        std::set<int> earlier;
        for (const TutorialStep& step : script.steps) {
            SCOPED_TRACE(concat(name, " ", step.id));
            // Checked before the step's own id is added, so a sequence can start neither at the
            // step itself nor at a later one.
            EXPECT_TRUE(!step.sequenceStart || earlier.contains(*step.sequenceStart));
            earlier.insert(step.id);
            // A missing key would not stop the game: `localisedStringsForStep` would show the key
            // itself to the player.
            for (const std::string& key : step.balloon.text)
                EXPECT_TRUE(texts.text.byKey.contains(key) || texts.tasks.byKey.contains(key)) << key;
            if (step.type == "informative" || !step.balloon.image.empty()) {
                EXPECT_TRUE(script.images.contains(step.balloon.image));
                EXPECT_FALSE(step.balloon.text.empty());
            }
            // Sounds are looked for among the built art, so `build/art` has to be filled before
            // this test runs.
            EXPECT_TRUE(step.type != "sound" || fileExists(rootFolder() + "build/art/" + step.name));
        }
    }
}

TEST(Tables, BothLanguagesHaveTheSameKeysAndPlaceholders)
{
    const auto compare = [](const Texts& english, const Texts& persian) {
        const auto first = placeholdersByKey(english);
        const auto second = placeholdersByKey(persian);
        std::map<std::string, std::set<std::string>> differing;
        // Needs both ranges sorted, which maps are. A key whose placeholders differ comes out once
        // from each side, but the map keeps one entry, so it is reported once.
        std::ranges::set_symmetric_difference(first, second, std::inserter(differing, differing.end()));
        for (const auto& [key, names] : differing)
            ADD_FAILURE() << key;
        // Two empty files would agree with each other, so emptiness has to fail separately.
        EXPECT_FALSE(first.empty());
    };
    compare(screenTexts("en"), screenTexts("fa"));
    for (const std::string name : {"BaseFruitLanguage", "BaseHeroItemsLanguage", "CardComboLanguage"})
        compare(builtInFile(name + "_en").as<Texts>(), builtInFile(name + "_fa").as<Texts>());
    for (const char* part : {"text", "tasks"})
        compare(builtInFile("TutorialLanguage_en")[part].as<Texts>(),
                builtInFile("TutorialLanguage_fa")[part].as<Texts>());
}

TEST(TableReader, TakesRowsAsAListOrByTheirId)
{
    EXPECT_EQ(readTable<Mood>(json(R"([{"id": 7, "text": "Cold"}])")).value().at(7).text, "Cold");
    // The row has no id of its own here; the key "7" gives it.
    EXPECT_EQ(readTable<Mood>(json(R"({"7": {"text": "Cold"}})")).value().at(7).id, 7);
}

// Besides broken rows and a repeated id, an empty table and a server's error message must be
// refused, though both are valid JSON.
TEST(TableReader, RefusesWhatIsNoWholeTable)
{
    for (const char* file : {"null", "[]", "{}", R"("Bad gateway")", R"({"status": false, "data": {"code": 100}})",
                             R"([{"text": "no id"}])", R"([{"id": 1}, 2])", R"([{"id": 1}, {"id": 1}])"})
        EXPECT_FALSE(readTable<Mood>(json(file))) << file;
    for (const char* file : {"{}", R"(["Almond"])", R"({"Almond": "Almond", "Apple": {}})"})
        EXPECT_FALSE(TableTexts::read(json(file))) << file;
}

TEST(TableReader, RefusesRowsThatWouldHarmTheGame)
{
    // A number written as a string is still taken; a word is not.
    EXPECT_TRUE(readTable<Fruit>(withField("BaseFruits", "maxLevel", "9")));
    EXPECT_FALSE(readTable<Fruit>(withField("BaseFruits", "maxLevel", "many")));
    // File names from a table may not lead out of the folder of pictures, neither by ".." nor by
    // an absolute path.
    EXPECT_FALSE(readTable<Fruit>(withField("BaseFruits", "smallImage", "../../settings.txt")));
    EXPECT_FALSE(readTable<BaseHeroItem>(withField("BaseHeroItems", "image", "/etc/passwd")));
    EXPECT_FALSE(readTable<BaseHeroItem>(withField("BaseHeroItems", "category", 3)));
    EXPECT_FALSE(readTable<CardCombo>(withField("CardComboData", "count", 3)));
    EXPECT_FALSE(readTable<CardCombo>(withField("CardComboData", "fruit", 5)));

    // Builds a hero's row with just enough fields to be accepted, so that a refusal below must
    // come from the one name that was changed.
    const auto readHero = [](const char* image, const char* rigJson) {
        return readTable<BaseCard>(
            {{"1", {{"fruitId", 145}, {"isHero", true}, {"image", image}, {"rigJson", rigJson}}}});
    };
    EXPECT_TRUE(readHero("Xakhmi lvl1", "Xakhmi.json"));
    EXPECT_FALSE(readHero("Xakhmi lvl1", "../Xakhmi.json"));
    EXPECT_FALSE(readHero(".. lvl1", "Xakhmi.json"));

    // In turn: no steps, a repeated id, a step that is no object, and a sound and a picture whose
    // paths lead elsewhere.
    for (const char* file : {R"({"images": {}, "steps": []})", R"({"images": {}, "steps": [{"id": 5}, {"id": 5}]})",
                             R"({"images": {}, "steps": [{"id": 5}, "six"]})",
                             R"({"images": {}, "steps": [{"id": 5, "type": "sound", "name": "../x.wav"}]})",
                             R"({"images": {"Olive": {"image": "../x.png"}}, "steps": [{"id": 5}]})"})
        EXPECT_FALSE(TutorialScript::read(json(file))) << file;
}

TEST(TableReader, AStepHasPagesOrOneTaskAndAnUnknownKeyShowsAsItIs)
{
    const auto texts = TutorialTexts::read(json(R"({"text": {"a": "Line"}, "tasks": {"a": "Task"}})")).value();
    // The step's type decides where a key is looked up. "a" stands in both parts, giving "Line"
    // for an informative step and "Task" for a task.
    const auto pages = [&](const char* step) { return texts.localisedStringsForStep(json(step).as<TutorialStep>()); };
    using Pages = std::vector<std::string>;
    EXPECT_EQ(pages(R"({"type": "informative", "text": ["b", "a"]})"), (Pages{"b", "Line"}));
    EXPECT_EQ(pages(R"({"type": "task", "text": "a"})"), Pages{"Task"});
    EXPECT_EQ(pages(R"({"type": "scene"})"), Pages{});
}
