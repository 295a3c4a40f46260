#include "model/Card.h"
#include "TestGame.h"
#include "base/Log.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "platform/Platform.h"

#include <gtest/gtest.h>

namespace {

using standin::Fault;

Json oneFruit(int maxLevel)
{
    return {{"100",
             {{"name", "Apple"},
              {"description", "Apple description"},
              {"smallImage", "fruits/Apple.png"},
              {"maxLevel", maxLevel}}}};
}

Json oneCard(const char* name, const char* image = "Almond lvl1", int rarity = 12)
{
    return {{"900", {{"fruitId", 100}, {"name", name}, {"image", image}, {"rarity", rarity}}}};
}

// The version is Json rather than a number, because the tests store it as text, as a number and as
// null.
void storeFile(const char* name, Json version, Json data)
{
    writeFile(platform.folders.documents + name, Json{{"version", version}, {"data", data}}.dump());
}

bool isStored(const char* name)
{
    return fileExists(platform.folders.documents + name);
}

// Says whether it succeeded, and makes sure that it ended exactly once.
bool updateCharacters(TestGame& game)
{
    // Counters instead of a flag: if both callbacks ran, or one of them ran twice, the sum would
    // be 2 and not 1.
    int successes = 0;
    int failures = 0;
    Constants.updateCharacters([&] { ++successes; }, [&](const Failure&) { ++failures; });
    game.advanceUntil([&] { return successes + failures > 0; });
    // Runs on after the first callback, so that a late second one is still counted.
    game.advance(200);
    EXPECT_EQ(successes + failures, 1);
    return successes == 1;
}

} // namespace

TEST(Card, IsNamedInThePlayersLanguageAndDigits)
{
    // The first entry spells out its type, which lets the ones after it be plain brace lists.
    for (const auto& [language, monster, hero] :
         {std::array{"en", "Demon 6", "Xakhmi 100"}, {"fa", "شیطان ۶", "زخمی ۱۰۰"}}) {
        TestGame game({.language = language});
        EXPECT_EQ(Card.baseCardWithId(815)->name, monster);
        EXPECT_EQ(Card.baseCardWithId(815)->description, Card.allFruits().at(130).description);
        EXPECT_EQ(Card.baseCardWithId(514)->name, hero);
        // An id without a card gives an empty result that can be tested.
        EXPECT_FALSE(Card.baseCardWithId(345));
    }
}

TEST(Card, TheStandInServerExportsWhatIsBuiltIn)
{
    TestGame game;
    // Both tables are kept as Json before the update, so that afterwards they can be compared
    // whole and by value.
    const Json fruits = Json::from(Card.allFruits());
    const Json cards = Json::from(Card.baseCards());
    // With this flag the cards are asked for after the fruits. Without it the fruits come alone,
    // as the next test shows.
    Constants.isNeedToUpdateCards = true;
    EXPECT_TRUE(updateCharacters(game));
    EXPECT_TRUE(isStored(Path_CardsFile));
    EXPECT_TRUE(Json::from(Card.allFruits()) == fruits);
    EXPECT_TRUE(Json::from(Card.baseCards()) == cards);
}

TEST(Card, NewFruitsAloneLeaveTheCardsAsTheyWere)
{
    TestGame game;
    game.answer(API_FruitsExport, oneFruit(20));
    EXPECT_TRUE(updateCharacters(game));
    EXPECT_EQ(Card.allFruits().at(100).maxLevel, 20);
    // Built-in card 100 keeps its own limit of 7 although its fruit now says 20. Card 900 in the
    // next test comes from an export and takes the 20 from its fruit.
    EXPECT_EQ(Card.baseCardWithId(100)->maxLevel, 7);
    EXPECT_TRUE(game.requests(API_CardsExport).empty());
    EXPECT_FALSE(isStored(Path_CardsFile));
}

TEST(Card, AnExportServesAtTheNextStartInAnyLanguage)
{
    // Both games share this world, so what the first one stores is there when the second starts.
    // The inner block ends the first game before that.
    const auto world = std::make_shared<TestWorld>();
    {
        TestGame game({.world = world});
        Constants.isNeedToUpdateCards = true;
        game.answer(API_FruitsExport, oneFruit(20));
        game.answer(API_CardsExport, Json{{"data", oneCard("Almond 12")}});
        EXPECT_TRUE(updateCharacters(game));
        EXPECT_EQ(Card.baseCardWithId(900)->name, "Almond 12");
        // An export replaces the whole table, so the built-in cards are gone.
        EXPECT_FALSE(Card.baseCardWithId(100));
    }
    TestGame game({.language = "fa", .world = world});
    EXPECT_EQ(Card.allFruits().at(100).name, "سیب");
    // Stored in an English game as "Almond 12", the name is still translated here, digits
    // included, so the file serves in either language.
    EXPECT_EQ(Card.baseCardWithId(900)->name, "بادام ۱۲");
    EXPECT_EQ(Card.baseCardWithId(900)->maxLevel, 20);
}

TEST(Card, AStoredTableCountsUnlessItIsOlderThanTheConstantsOrUnsound)
{
    // Versions count as numbers even when they are stored as text: "1000" is newer than "137" and
    // "99" is too old, while a comparison of the texts would say the opposite. A fruit limit of 0
    // or of a million spoils the table.
    const struct {
        Json version;
        Json data;
        bool counts;
    } cases[] = {
        {"137", oneFruit(20), true},         {"1000", oneFruit(20), true}, {"99", oneFruit(20), false},
        {nullptr, oneFruit(20), false},      {"137", oneFruit(0), false},  {"137", "garbage", false},
        {"137", oneFruit(1'000'000), false},
    };
    for (const auto& [version, data, counts] : cases) {
        TestGame game;
        storeFile(Path_FruitsFile, version, data);
        EXPECT_EQ(Card.allFruits().size(), counts ? 1u : 49u) << version.dump() << data.dump();
        EXPECT_EQ(Card.baseCardWithId(100)->maxLevel, 7);
    }
}

TEST(Card, ANameSplitsAtItsLastNumberAndAnUnknownKeyStaysAsItIs)
{
    // "FigE" has no number, so it is translated whole and only the joining space follows. "Star
    // Fruit 2 3" splits into "Star Fruit 2" and 3, and as that key is unknown it comes back
    // unchanged. "7" has nothing before its number, which leaves the space in front.
    for (const auto& [stored, shown] :
         {std::pair{"FigE", "Mummy "}, {"Star Fruit 2 3", "Star Fruit 2 3"}, {"7", " 7"}}) {
        TestGame game;
        storeFile(Path_CardsFile, 137, oneCard(stored));
        EXPECT_EQ(Card.baseCardWithId(900)->name, shown);
    }
}

TEST(Card, ABadFruitExportChangesNothingAndEndsTheChain)
{
    TestGame game;
    Constants.isNeedToUpdateCards = true;
    const standin::Substitute unreachable(Fault::NoConnection);
    for (const standin::Substitute& answer : {unreachable, {Json::object()}, {oneFruit(0)}}) {
        game.answer(API_FruitsExport, answer);
        EXPECT_FALSE(updateCharacters(game));
    }
    EXPECT_EQ(Card.allFruits().size(), 49u);
    EXPECT_FALSE(isStored(Path_FruitsFile));
    // The cards were due as well, but a failed fruit export stops the chain before they are asked
    // for.
    EXPECT_TRUE(game.requests(API_CardsExport).empty());
}

TEST(Card, ABadCardExportChangesNothing)
{
    TestGame game;
    // Set once for all rounds, so the flag has to outlast a failed update. Otherwise the next
    // round would ask for the fruits alone and succeed.
    Constants.isNeedToUpdateCards = true;
    // The last answer has a sound body, and only its status of 500 makes it fail.
    const standin::Substitute answers[] = {
        Fault::Hiccup,
        Fault::Garbage,
        Json{{"status", false}, {"data", {{"code", 100}}}},
        Json{{"data", oneCard("Almond 1", "../../settings")}},
        Json{{"data", oneCard("Almond 1", "Almond lvl1", 1'000'000)}},
        standin::Page{.body = Json{{"data", oneCard("Almond 1")}}.dump(), .status = 500},
    };
    for (const auto& answer : answers) {
        game.answer(API_CardsExport, answer);
        EXPECT_FALSE(updateCharacters(game));
    }
    EXPECT_EQ(Card.baseCards().size(), 690u);
    EXPECT_FALSE(isStored(Path_CardsFile));
}

TEST(Card, OnlyCardsWithATwinCanEvolve)
{
    struct Owned {
        int baseId;
    } owned[] = {{100}, {107}, {100}, {100}};
    // Groups by baseId: the three cards of 100 form one group, and 107 is left out because it has
    // no twin.
    const auto groups = CardModel::evolvableCards(std::vector{&owned[0], &owned[1], &owned[2], &owned[3]});
    EXPECT_EQ(groups.size(), 1u);
    EXPECT_EQ(groups.at(100).size(), 3u);
}

TEST(Card, OnlyADebugBuildDumpsItsTables)
{
    TestGame game;
    const std::string path = platform.folders.documents + "fruitDump.txt";
    // The silent case has to come first, since a file left by the other dump would spoil the check
    // that none exists.
    Log::setDebugMode(false);
    Card.dumpFruits();
    EXPECT_FALSE(fileExists(path));
    Log::setDebugMode(true);
    Card.dumpFruits();
    EXPECT_NE(readFile(path).value_or("").find("\n130.name :Demon\n"), std::string::npos);
}
