/*
 * Checks the game's tables: that their texts exist in both languages, their pictures are drawn,
 * their numbers follow the constants, and a download replaces them. One helper walks the tables
 * and gathers texts and picture paths, which two tests then examine; another offers a document
 * through the data manager's update check. The tables, constants and language are globals, so each
 * test makes a game before it reads them, and the language of that game decides what the texts
 * say.
 */
#include "data/GameData.h"
#include "Outcome.h"
#include "TestGame.h"
#include "core/Constants.h"
#include "core/DataManager.h"
#include "core/Endpoints.h"
#include "core/Language.h"
#include "model/Card.h"
#include "platform/Platform.h"

#include <gtest/gtest.h>

namespace {

// All that the tables give a screen to show.
struct Shown {
    std::vector<std::string> texts;
    std::vector<std::string> pictures;

    // Takes a row of any type that has a name and a description. The pictures are paths below the
    // art folder, written as sizes.json has them.
    void add(const auto& row, std::initializer_list<std::string> rowPictures = {})
    {
        texts.insert(texts.end(), {row.name, row.description});
        pictures.insert(pictures.end(), rowPictures);
    }
};

// Copies the texts and pictures of the game that is running, so it must be called again after a
// change of language. Each table has its own rule for turning an image name into a path, and the
// rules here must agree with the folders.
Shown listTables()
{
    Shown shown;
    for (const auto& [id, fruit] : Card.allFruits())
        shown.add(fruit, {"Cards/" + fruit.smallImage});
    for (const auto& [id, card] : Card.baseCards())
        shown.add(card, {"Cards/" + card.picture()});
    for (const auto& [id, item] : gameData.baseHeroItems())
        shown.add(item, {"Heroes/Items/" + item.image + ".png"});
    for (const auto& [id, combo] : gameData.cardComboData()) {
        // The seal is chosen by the benefit: a benefit of 2 would give "Combos/seal2.png".
        shown.add(combo, {"Combos/icons/" + combo.smallImage, concat("Combos/seal", combo.benefit, ".png")});
        shown.texts.push_back(combo.unlockDescription);
    }
    for (const auto& [id, item] : gameData.baseShopItems()) {
        // A boost's image has no ending and stands for two pictures, the full one and a small one.
        // The images of other items are complete file names.
        if (item.itemType == ShopItemType::Boost)
            shown.add(item, {item.image + ".png", item.image + "-small.png"});
        else
            shown.add(item, {item.image});
    }
    // An achievement that belongs to set 0 and is no task is left out, so neither its texts nor
    // its picture are checked.
    for (const auto& [id, achievement] : gameData.baseAchievements())
        if (achievement.baseAchievementsSet != 0 || achievement.isTask())
            shown.add(achievement, {achievement.image});
    for (const auto& [id, topic] : gameData.fullHelpChunks())
        shown.add(topic);
    for (const auto& [id, medal] : gameData.medals())
        shown.add(medal, {medal.image + ".png", medal.image + "-small.png"});
    for (const auto& [name, mentor] : gameData.tutorialData().images)
        shown.pictures.push_back(mentor.image);
    for (const auto& [id, set] : gameData.baseAchievementsSet())
        shown.texts.push_back(set.name);
    for (const auto& [id, mood] : gameData.moods()) {
        shown.texts.push_back(mood.text);
        shown.pictures.push_back(mood.image);
    }
    for (const auto& [id, label] : gameData.genderData())
        shown.texts.push_back(label.gender);
    // Position 0 is just "-", which has no letters and would fail the test for Persian.
    for (const auto& [id, label] : gameData.tribePositionData())
        if (id != 0)
            shown.texts.push_back(label.position);
    // Avatars are made when asked for and not listed in a table, so the first one and its set are
    // checked for all.
    shown.pictures.insert(shown.pictures.end(),
                          {gameData.getAvatarByID(1).image, gameData.getAvatarSetByID(1).smallImage});
    return shown;
}

// Offers the document as the next version of the module, and says whether the game took it.
bool download(TestGame& game, const char* module, const char* path, const Json& document)
{
    // The answer has to be in place before the check, which may ask for it at once.
    game.answer(path, document);
    const int next = DataManager.moduleVersion(module) + 1;
    // The check as a whole must succeed even if the document is refused; only the version tells
    // whether it was taken.
    EXPECT_TRUE(succeeds(game, std::bind_front(&DataModules::checkForUpdates, &DataManager, Json{{module, next}})));
    return DataManager.moduleVersion(module) == next;
}

} // namespace

TEST(GameData, EveryRowHasItsTextsInBothLanguages)
{
    for (const std::string language : {"en", "fa"}) {
        TestGame game({.language = language});
        for (const std::string& text : listTables().texts) {
            // Compares whole code points, so the text is decoded first. The range ends before the
            // Persian digits, so a text with digits alone does not count as Persian.
            const auto isPersian = [](char32_t letter) { return letter >= U'ا' && letter <= U'ی'; };
            EXPECT_FALSE(text.empty());
            EXPECT_EQ(text.find("$$"), text.npos) << text;
            // A key that has no text would show here, being English.
            EXPECT_EQ(std::ranges::any_of(utf8::decode(text), isPersian), language == "fa") << text;
        }
        // In English, a key that is shown in place of its text would pass the test of letters, so
        // the language's own list of missing keys is checked as well.
        EXPECT_EQ(Language.missingKeys(), std::set<std::string>());
    }
}

TEST(GameData, EveryPictureAndSkeletonHasBeenDrawn)
{
    TestGame game;
    const std::string art = platform.folders.art;
    // The keys are picture paths relative to the art folder, so looking one up tells whether the
    // picture is there without opening it.
    const Json sizes = readJsonFile(art + "sizes.json");
    for (const std::string& picture : listTables().pictures)
        EXPECT_TRUE(sizes.has(picture)) << picture;
    // Only heroes have a skeleton, in a folder named by the fruit's key; other cards pass
    // unexamined.
    for (const auto& [id, card] : Card.baseCards())
        EXPECT_TRUE(!card.isHero || fileExists(concat(art, "Heroes/", card.fruitKey(), "/", card.rigJson))) << id;
    for (const auto& [id, item] : gameData.baseHeroItems())
        EXPECT_TRUE(fileExists(concat(art, "Heroes/Items/", item.image, ".json"))) << id;
}

TEST(GameData, TextsAndRewardsTakeTheirNumbersFromTheConstants)
{
    TestGame game({.language = "fa"});
    // Both constants are changed before this test first looks at a table, so the rows must carry
    // the new values and not the usual ones.
    Constants.ACHIEVEMENTS_REWARDS[2011] = 7;
    Constants.XP_BOOST_TOTAL_TIME = 5430;
    EXPECT_EQ(gameData.baseAchievements().at(2011).rewards.gold, 7);
    EXPECT_EQ(gameData.baseAchievements().at(2007).description, "یه " + Language["Brown Pack"] + " بخر");
    // 5430 seconds are 1 hour, 30 minutes and 30 seconds. The text looked for is "1 hour 30 " in
    // Persian, with Persian digits.
    EXPECT_NE(gameData.fullHelpChunks().at(HelpTopicId::Boosts).description.find("۱ ساعت ۳۰ "), std::string::npos);
    EXPECT_NE(gameData.medals().at(MedalId::FruitEater).description.find("۳۰۰۰"), std::string::npos);
    EXPECT_EQ(gameData.baseShopItems().at(23).multiplier, 10);
    // The spaces on both sides keep a longer number, such as 100, from matching.
    EXPECT_NE(gameData.baseShopItems().at(23).description.find(" ۱۰ "), std::string::npos);
    EXPECT_EQ(gameData.baseShopItems().at(ShopItemId::SixthGoldPack).UID, Constants.App_UID + ".gold6");
    EXPECT_EQ(gameData.tribePositionData().at(0).position, "-");
}

TEST(GameData, BoostsArePricedByLevelAndSurviveAFreeNectar)
{
    TestGame game;
    const auto prices = [] {
        std::vector<double> result;
        // The order of these ids is the order of the prices expected below.
        for (const int id : {1, 18, 19, 20, 21, 22, 23, 24})
            result.push_back(gameData.baseShopItems().at(id).priceNumber);
        return result;
    };
    gameData.priceBoosts(9, 10);
    EXPECT_EQ(prices(), (std::vector<double>{600, 3000, 9000, 30000, 100000, 3000, 30000, 100000}));
    gameData.priceBoosts(10, 10);
    // The second argument is 0 here, and a usable price must still stand afterwards: 7500 for item
    // 18, up from 3000 after the first call.
    gameData.priceBoosts(20, 0);
    EXPECT_EQ(gameData.baseShopItems().at(18).price, "7500");
}

TEST(GameData, TheGoldenHoursAreListedAsASentence)
{
    TestGame game;
    // Starts and ends are paired by position: 6:44 goes with 7:14, and 21:00 with 22:00. The last
    // two pairs are joined by "and", earlier ones by a comma. A leading space adds no empty entry,
    // a start without an end is dropped, and empty lists give an empty text.
    const std::array<const char*, 3> cases[] = {
        {"6:44 21:00", "7:14 22:00", "6:44 to 7:14 and 21:00 to 22:00"},
        {" 1:00 2:00 3:00", " 1:30 2:30 3:30", "1:00 to 1:30 , 2:00 to 2:30 and 3:00 to 3:30"},
        {"1:00 2:00", "1:30", "1:00 to 1:30"},
        {"", "", ""},
    };
    for (const auto& [starts, ends, expected] : cases) {
        Constants.bonus_Time_Begining = starts;
        Constants.bonus_Time_Ending = ends;
        // Called after both constants are set, since it builds the sentence from the two together.
        gameData.updateGoldenTimeContent();
        EXPECT_EQ(gameData.fullHelpChunks().at(HelpTopicId::GoldenHour).description,
                  Language.localizedString("Bonus Time full help", {{"bonusTime", expected}}));
    }
}

TEST(GameData, AnAvatarIsMadeOnceAndBringsItsSet)
{
    TestGame game;
    // Compares addresses: id 0 gives the very object of id 1, not an equal copy.
    EXPECT_EQ(&gameData.getAvatarByID(0), &gameData.getAvatarByID(1));
    // Sets change at each hundred: 99 is still in set 1, 100 is in set 2 and 205 in set 3.
    EXPECT_EQ(gameData.getAvatarByID(99).avatarSet, 1);
    EXPECT_EQ(gameData.getAvatarByID(100).avatarSet, 2);
    // Must come before avatar 205 is asked for, as that request is what adds set 3.
    EXPECT_FALSE(gameData.avatarSets().contains(3));
    EXPECT_EQ(gameData.getAvatarByID(205).image, "Avatars/Avatar205.png");
    EXPECT_TRUE(gameData.avatarSets().contains(3));
}

TEST(GameData, ADownloadReplacesATableThatWasAlreadyRead)
{
    TestGame game;
    // Reads the table first, so the download has to replace one already in use.
    EXPECT_EQ(gameData.baseHeroItems().size(), 9u);
    const Json item{{"id", 2}, {"image", "Paleez"}, {"category", 1}, {"cost", 5}};
    EXPECT_TRUE(download(game, "BaseHeroItems", API_HeroItemsExport, Json::array({item})));
    // The nine rows give way to the single one downloaded; the two are not merged.
    EXPECT_EQ(gameData.baseHeroItems().size(), 1u);
    EXPECT_EQ(gameData.baseHeroItems().at(2).cost, 5);

    // Names come from a module of their own, with the key "Item2" for item 2. It too must reach a
    // table that has already been read.
    EXPECT_TRUE(download(game, "BaseHeroItemsLanguage_en", API_HeroItemsLangEnExport, {{"Item2", "Melon Patch"}}));
    EXPECT_EQ(gameData.baseHeroItems().at(2).name, "Melon Patch");
}

TEST(GameData, EveryModuleTakesItsOwnFormAndNoOther)
{
    TestGame game;
    for (const DataModuleEntry& entry : ModuleList) {
        // An error document must be refused and leave the version alone, so the next line offers
        // the same version number again, this time with a document of the right form.
        EXPECT_FALSE(download(game, entry.name, entry.api, {{"error", Json{{"code", 500}}}})) << entry.name;
        EXPECT_TRUE(download(game, entry.name, entry.api, builtInFile(entry.name))) << entry.name;
    }
}
