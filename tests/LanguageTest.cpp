/*
 * Checks how the game chooses its language, fills and patches its texts, and looks up error
 * messages. Server replies are set on the TestGame first, and then the real update is run through
 * succeeds. Where tests share a TestWorld, a second TestGame acts as a restart on the same device:
 * files written by the first are still there, while what was held in memory is loaded anew.
 */
#include "core/Language.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/ErrorController.h"
#include "tests/Outcome.h"

namespace {

bool patchTexts(TestGame& game, const Json& patches)
{
    // The reply has to be in place before the update asks for it.
    game.answer(API_LanguageUpdate, patches);
    return succeeds(game, std::bind_front(&LanguageRuntime::updateLangeuages, &Language));
}

bool downloadErrors(TestGame& game, int version, standin::Substitute reply)
{
    game.answer(API_Get_Error_Messages, std::move(reply));
    return succeeds(game, [=](Action onSuccess, FailureCallback onFailure) {
        // This download reports failure without arguments, while succeeds passes a callback that
        // takes one, hence the wrapper.
        ErrorController.getErrorMessagesFilesFromServer(version, onSuccess, [=] { onFailure({}); });
    });
}

std::string errorText(Json code, Json::Array arguments = {})
{
    // "none" stands for a code without a text, so that tests can compare plain strings.
    return ErrorController.getErrorMessage({{"code", code}, {"arguments", arguments}}).value_or("none");
}

TEST(Language, FollowsTheTimeZoneUntilThePlayerChooses)
{
    const auto world = std::make_shared<TestWorld>();
    const TestGame::Options atHome{.language = "", .device = {.language = "en", .utcOffset = 210}, .world = world};
    // Each round starts anew and then leaves a choice for the next. The first has none, and the
    // offset of 210 minutes gives Persian although the device says English. "en-GB" then gives
    // "en", and after "ar" the next start is Persian again.
    for (const auto& [expected, choice] : {std::pair{"fa", "en-GB"}, {"en", "ar"}, {"fa", "fa"}}) {
        TestGame game(atHome);
        EXPECT_EQ(Language.lang, expected);
        EXPECT_EQ(stage.isRightToLeft, Language.lang == "fa");
        EXPECT_EQ(Language.adjustX(100, -5), Language.lang == "fa" ? 463 : 100);
        Language.setLanguagePrefrence(choice);
    }
    // The settings are cut off in mid-text and can't be parsed. The start must survive that, and
    // without the time zone it gives English, although the device says Persian.
    writeFile(world->documents.path() + Path_LanguageSettingsFile, R"({"langPref": "f)");
    TestGame abroad({.language = "", .device = {.language = "fa"}, .world = world});
    EXPECT_EQ(Language.lang, "en");
}

TEST(Language, NotesMissingKeysButNotFreeTexts)
{
    TestGame game;
    // Looking a key up with [] notes it as missing, while textOrKey takes an unknown key for a
    // finished text and notes nothing.
    EXPECT_EQ(Language["No such key"], "No such key");
    EXPECT_EQ(Language.textOrKey("Said by the server"), "Said by the server");
    EXPECT_EQ(Language.textOrKey("Network error"), Language["Network error"]);
    EXPECT_EQ(Language.missingKeys(), std::set<std::string>{"No such key"});
}

TEST(Language, FillsPlaceholdersOnce)
{
    // A value is not searched again, so the "$$gold" inside the name stays. A Latin letter after
    // the name makes it another one, as in "$$golden", but a Persian letter or an underscore ends
    // it. Numbers get Persian digits, while the 7 inside a text stays.
    TestGame game({.language = "fa"});
    for (const auto& [text, filled] : std::map<std::string, std::string>{{"$$gold, $$name?", "۱۲۰, $$gold 7?"},
                                                                         {"$$goldها $$gold_x", "۱۲۰ها ۱۲۰_x"},
                                                                         {"$$golden $$ $", "$$golden $$ $"},
                                                                         {"$$$gold$$", "$۱۲۰$$"}})
        EXPECT_EQ(Language.fillPlaceholders(text, {{"gold", 120}, {"name", "$$gold 7"}}), filled);
    EXPECT_EQ(Language.adjustNumber("3,5?"), "۳،۵؟");
}

TEST(Language, KeepsTheLatestPatchAndThePlayersChoice)
{
    const auto world = std::make_shared<TestWorld>();
    std::string builtIn;
    {
        TestGame game({.language = "fa", .world = world});
        builtIn = Language["Error"];
        EXPECT_TRUE(patchTexts(game, {{"fa", {{"Error", "وای"}}}, {"en-GB", {{"OK", "Righto"}}}}));
        EXPECT_EQ(Language["Error"], "وای");
        // A patch replaces the former one of the same language as a whole: "Error" is built in
        // again, while the English "Righto" stays. The array is no text and is ignored, and
        // "langPref" in a patch doesn't change the player's choice.
        EXPECT_TRUE(patchTexts(game, {{"fa", {{"OK", "چشم"}, {"Cancel", Json::array()}}}, {"langPref", "en"}}));
    }
    TestGame game({.language = "", .world = world});
    EXPECT_EQ(Language["OK"], "چشم");
    EXPECT_EQ(Language["Error"], builtIn);
    EXPECT_NE(Language["Cancel"], "Cancel");
    Language.setLanguagePrefrence("en");
    EXPECT_EQ(Language["OK"], "Righto");

    // In another window.
    const std::string file = world->documents.path() + Path_LanguageSettingsFile;
    // The file now differs from this game's own choice. Saving a patch must neither take the
    // choice over nor overwrite it.
    writeFile(file, R"({"langPref": "fa"})");
    EXPECT_TRUE(patchTexts(game, Json::object()));
    EXPECT_EQ(Language.lang, "en");
    EXPECT_EQ(readJsonFile(file)["langPref"], "fa");
}

TEST(ErrorTexts, FillsArgumentsWithoutTrustingTheMessage)
{
    TestGame game;
    EXPECT_EQ(errorText(101), "Your account is blocked.");
    EXPECT_EQ(errorText("101"), "Your account is blocked.");
    EXPECT_EQ(errorText(99999, {1}), "none");

    Language.setLanguagePrefrence("fa");
    // In the first text a missing argument becomes a space. In the second "%%" becomes "%", "%n"
    // and "%d" stay, the argument "%s" isn't filled again, and the surplus one is dropped.
    ASSERT_TRUE(downloadErrors(game, 140, Json{{"1", "%s|%s|%s|"}, {"2", "%n%d 5%% %%s %s%"}}));
    EXPECT_EQ(game.requests(API_Get_Error_Messages).at(0)["lang_id"].text(), "fa-IR");
    EXPECT_EQ(errorText(1, {5, "Kiwi7"}), "۵|Kiwi7| |");
    EXPECT_EQ(errorText(2, {"%s", "surplus"}), "%n%d 5% %s %s%");
}

TEST(ErrorTexts, AStoredTableHidesNoTextOfANewerBuildAndServesUntilTheNextLoad)
{
    const auto world = std::make_shared<TestWorld>();
    {
        TestGame game({.world = world});
        // The entry for 102 holds no text and 603 has none at all, so both fall back on the
        // built-in messages after the restart.
        ASSERT_TRUE(downloadErrors(game, 1000, Json{{"101", "Blocked."}, {"102", {}}}));
        EXPECT_FALSE(ErrorController.checkErrorMessagesFilesVersion(1000));
    }
    TestGame game({.world = world});
    ErrorController.readErrorMessagesFiles();
    EXPECT_EQ(errorText(101), "Blocked.");
    EXPECT_EQ(errorText(102), "Card not found.");
    EXPECT_EQ(errorText(603, {5}), "This opens when you reach level 5.");
    // After a restart the stored table doesn't count as up to date: even 137, below the 1000 it
    // came with, gives true.
    EXPECT_TRUE(ErrorController.checkErrorMessagesFilesVersion(137));

    ErrorController.loadDefaultErrorMessagesFile();
    EXPECT_EQ(errorText(101), "Your account is blocked.");
    EXPECT_FALSE(ErrorController.checkErrorMessagesFilesVersion(Constants.version));
    EXPECT_TRUE(ErrorController.checkErrorMessagesFilesVersion(Constants.version + 1));
}

TEST(ErrorTexts, AFailedDownloadChangesNothing)
{
    TestGame game;
    // The replies fail in different ways: no connection, a refusal, an empty table, something that
    // is no table, and a version without texts. Reading the files after each shows that nothing of
    // it was stored either.
    for (const auto& reply : std::vector<standin::Substitute>{standin::Fault::NoConnection, standin::Refusal{100},
                                                              Json::object(), Json("text"), Json{{"version", 500}}}) {
        EXPECT_FALSE(downloadErrors(game, 140, reply));
        ErrorController.readErrorMessagesFiles();
        EXPECT_EQ(errorText(101), "Your account is blocked.");
        EXPECT_TRUE(ErrorController.checkErrorMessagesFilesVersion(140));
    }
}

} // namespace
