/*
 * Runs what follows the player's load, from the error messages through the data modules and
 * picture settings to the constants, and checks what the client holds when replies are good,
 * spoilt or stale. The steps are wrapped as functions of a success and a failure action, which
 * succeeds() can drive. Replies are spoilt one by one with the game's answer(), or on a real HTTPS
 * line by a relay. Where two games share a TestWorld, the second shows what the first has stored.
 */
#include "server/StartUp.h"
#include "core/Constants.h"
#include "core/DataManager.h"
#include "core/Endpoints.h"
#include "core/ErrorController.h"
#include "core/Language.h"
#include "core/ResourceManager.h"
#include "core/TuningOverride.h"
#include "platform/SystemTransport.h"
#include "server/Calendar.h"
#include "server/HttpsPort.h"
#include "tests/Outcome.h"
#include "tests/RealServer.h"
#include "tests/Relay.h"

namespace {

using standin::Fault;
using standin::Page;

void updateConstants(Action onSuccess, FailureCallback onFailure)
{
    Constants.checkForUpdates(onSuccess, onFailure);
}

// The versions are copied into the returned function, so a temporary may be passed in.
auto updateModules(const Json& versions)
{
    return std::bind_front(&DataModules::checkForUpdates, &DataManager, versions);
}

// Newer than the built-in ones, all of them.
Json newerModules()
{
    Json versions;
    for (const DataModuleEntry& entry : ModuleList)
        versions.set(entry.name, entry.version + 1);
    return versions;
}

// What follows the player's load, in its order.
void startUp(Action onSuccess, FailureCallback onFailure)
{
    // Built from the last step back to the first, each taking the next one as its success action.
    // The copies keep the chain whole when replies come in after this function has returned.
    const Action constants = [=] { updateConstants(onSuccess, onFailure); };
    const Action images = [=] { ResourceManager.loadConfig(constants, onFailure); };
    const Action modules = [=] { DataManager.checkForUpdates(newerModules(), images, onFailure); };
    ErrorController.getErrorMessagesFilesFromServer(Constants.version, modules, [=] { onFailure({}); });
}

std::vector<std::string> sentPaths(TestGame& game)
{
    std::vector<std::string> paths;
    for (const auto& sent : game.transport().sent())
        paths.push_back(sent.path);
    return paths;
}

TEST(StartUp, TheClientEndsUpWithTheServersTuning)
{
    const auto world = std::make_shared<TestWorld>();
    Tuning& served = world->server.tuning();
    served.version = 150;
    served.Player_TribeCreationCost = 1;
    served.UnlockLevel_Mine = 2;
    served.Golden_Times[2] = {"12:00", "12:30"};
    served.Building_Benefits[3][BuildingType::cooldown] = 17;
    served.Building_Benefits[3][BuildingType::offensive] = 29;
    served.Building_MaxAssign[1][BuildingType::gold] = 4;
    served.Building_UpgradeCosts[7][BuildingType::bank] = 5;

    Tuning sent;
    // Taken inside perform(), since tuningOfTheDay() needs a call. The whole of Constants is
    // compared with this, and its tables also with what was set above.
    world->server.perform([&sent](standin::Call& call) { sent = standin::tuningOfTheDay(call); });
    // The first game starts from the built-in 137; the second finds the stored 150 in the shared
    // world and reports that.
    for (const char* knownVersion : {"137", "150"}) {
        TestGame game({.world = world});
        ASSERT_TRUE(succeeds(game, updateConstants));
        EXPECT_EQ(game.requests(API_Constants).at(0)["constant_version"], Json(knownVersion));
        EXPECT_EQ(Json::from<Tuning>(Constants).dump(), Json::from(sent).dump());
        EXPECT_EQ(tuningTables(Constants).dump(), tuningTables(served).dump());
        EXPECT_TRUE(Constants.otherValues.empty());
    }
}

TEST(StartUp, TheServerMaySetTheHubTheRetriesAndSecureLinksAndNoOtherAddress)
{
    const auto addresses = [] {
        return concat(Constants.API_Chat_Host, ' ', Constants.Chat_Port, ' ', Constants.API_RetryCount, ' ',
                      Constants.Path_AppLinkInStore, ' ', Constants.APP_FacebookPage, ' ', Constants.API_Host, ' ',
                      Constants.API_Path, ' ', Constants.Path_Assets, ' ', Constants.Sibche_BaseURL);
    };
    const auto world = std::make_shared<TestWorld>();
    std::optional<TestGame> game(TestGame::Options{.world = world});
    const auto receive = [&](const char* data) {
        game->answer(API_Constants, Json::parse(data).value());
        EXPECT_TRUE(succeeds(*game, updateConstants));
        return addresses();
    };

    const std::string builtIn = addresses();
    // Each of these replies counts as received, yet none of its values is taken: ports 0 and 65536
    // and retries of -1 and 1000 are out of range, links need https and a host and hold no space,
    // and the chat host is a bare name.
    for (const char* data : {
             R"({"API_Host": "evil.test", "API_Path": "https://evil.test/", "Path_Assets": "../",
                 "Sibche_BaseURL": "https://evil.test/"})",
             R"({"API_Chat_Host": "", "Chat_Port": 0, "API_RetryCount": -1, "Path_AppLinkInStore": "file:///etc"})",
             R"({"API_Chat_Host": 7, "Chat_Port": 65536, "API_RetryCount": 1000, "APP_FacebookPage": "http://a.test"})",
             R"({"API_Chat_Host": "a.test/x", "Chat_Port": "any", "Path_AppLinkInStore": "https://",
                 "APP_FacebookPage": "https://a.test/ --run"})",
         })
        EXPECT_EQ(receive(data), builtIn) << data;

    // The port is taken as text too, and 0 is a valid number of retries.
    const std::string moved = receive(R"({"API_Chat_Host": "hub-2.test", "Chat_Port": "4000", "API_RetryCount": 0,
        "Path_AppLinkInStore": "https://a.test/get?id=7", "APP_FacebookPage": "https://b.test"})");
    EXPECT_TRUE(moved.starts_with("hub-2.test 4000 0 https://a.test/get?id=7 https://b.test ")) << moved;
    // No update is run in the new game, so it has to find the moved addresses among the stored
    // files.
    game.emplace(TestGame::Options{.world = world});
    EXPECT_EQ(addresses(), moved);
}

TEST(StartUp, TheFirstFailureEndsTheChain)
{
    TestGame game;
    int cardUpdates = 0;
    // Takes the place of the step after the language, so the count shows whether the chain got
    // that far.
    Constants.updateCharacters = [&](Action onSuccess, FailureCallback) {
        ++cardUpdates;
        onSuccess();
    };
    // No connection, a reply that is no object, one without data, and one with data but a false
    // status: each has to end the update before the language request and before the file is
    // written.
    for (const auto& reply : std::vector<standin::Substitute>{
             Fault::NoConnection, Json("no object"), standin::WholeReply{{{"status", true}}},
             standin::WholeReply{{{"status", false}, {"data", {{"POKE_GOLD", 1}}}}}}) {
        game.answer(API_Constants, reply);
        EXPECT_FALSE(succeeds(game, updateConstants));
    }
    EXPECT_TRUE(game.requests(API_LanguageUpdate).empty());
    EXPECT_FALSE(fileExists(platform.folders.documents + Path_ConstantsFile));

    // Now the constants arrive and the language reply lacks its data, so the cards still mustn't
    // be updated.
    game.answer(API_LanguageUpdate, standin::WholeReply{{{"status", true}}});
    EXPECT_FALSE(succeeds(game, updateConstants));
    EXPECT_EQ(cardUpdates, 0);
    EXPECT_TRUE(succeeds(game, updateConstants));
    EXPECT_EQ(cardUpdates, 1);
}

TEST(StartUp, AnyStepMayBeSpoiledAndIsThenTriedAgain)
{
    for (const Fault fault : {Fault::Garbage, Fault::CutInHalf}) {
        TestGame game;
        for (const std::string_view path :
             {API_Get_Error_Messages, API_ComboExport, API_ImageConfig, API_Constants, API_LanguageUpdate}) {
            // A download is tried once in a run, so one bad reply is enough. The other requests
            // are repeated, and each try has to be spoilt or a later one would succeed.
            const bool isDownload = path == API_ComboExport || path == API_ImageConfig;
            isDownload ? game.answer(path, fault) : game.answerEachTry(path, fault);
            EXPECT_FALSE(succeeds(game, startUp)) << path;
            // The spoilt path is the last one sent, so no later step was begun. The next run gets
            // past it and fails at the next path.
            EXPECT_EQ(sentPaths(game).back(), path);
        }
        EXPECT_TRUE(succeeds(game, startUp));
    }
}

TEST(StartUp, OverRealHttpsItOutlastsTheServerSpoiledRepliesAndUnwritableFiles)
{
    RealServer server;
    Relay relay(server.port());
    const TemporaryFolder documents;
    // A folder stands where each of these files belongs.
    for (const char* name : {Path_ConstantsFile, Path_LanguageSettingsFile, "Errors_en_US.txt", "BaseHeroItems.data"})
        makeFolder(documents.path() + name);
    TestGame game({.documents = documents.path(), .realServer = server.settings(relay.port(), server.hubPort())});
    relay.run();

    // Longer than all of the handshake.
    Life spoilt;
    stage.enterFrame.connect(spoilt, [&relay] { relay.cutInHalf(4000); });
    EXPECT_FALSE(succeeds(game, startUp));
    // Ends the cutting, which would otherwise go on each frame and spoil the runs below too.
    spoilt.end();

    Life untilStopped;
    // Stops the server in the middle of the chain, once the first new module is in.
    DataManager.moduleReplaced.connect(untilStopped, [&](const std::string&) { EXPECT_TRUE(server.stop()); });
    EXPECT_FALSE(succeeds(game, startUp));
    untilStopped.end();

    {
        const StandInSettings& standIn = platform.settings.standIn;
        // Takes over the port of the stopped server and answers with something that is no JSON.
        // The end of the block gives the port up before the server starts again.
        const standin::HttpsPort babbler({standIn.address, server.port(), standInCertificate(standIn),
                                          standIn.folder + "key.pem",
                                          [](const HttpRequest&) { return Page{"<h1>Bad gateway"}.toHttp(); }});
        ASSERT_TRUE(babbler.port());
        EXPECT_FALSE(succeeds(game, startUp));
        EXPECT_FALSE(succeeds(game, updateModules(newerModules())));
    }

    // The server comes back between two tries of the first request.
    stage.after(stage.life, 500, [&] { EXPECT_TRUE(server.start()); });
    // Wiped first, so that the right value afterwards must have come with the reply.
    Constants.Player_PokeGold = 0;
    EXPECT_TRUE(succeeds(game, startUp));
    EXPECT_EQ(Constants.Player_PokeGold, Tuning().Player_PokeGold);
    // Even BaseHeroItems, whose file can't be written, has to be at its new version in memory.
    for (const DataModuleEntry& entry : ModuleList)
        EXPECT_EQ(DataManager.moduleVersion(entry.name), entry.version + 1) << entry.name;
}

TEST(DataModules, OnlyNewerVersionsAreFetched)
{
    TestGame game;
    for (const Json& versions : {Json(), standin::modulesVersion(), Json{{"TutorialData", 1}, {"Unknown", 9}}})
        EXPECT_TRUE(succeeds(game, updateModules(versions)));
    EXPECT_TRUE(game.transport().sent().empty());
    EXPECT_TRUE(DataManager.dataWithName("Unknown").isNull());
    EXPECT_EQ(DataManager.moduleVersion("Unknown"), -1);
}

TEST(DataModules, ARetryGoesOnAtTheModuleThatFailed)
{
    TestGame game;
    const Json versions{{"TutorialData", 3}, {"CardComboData", "2"}, {"BaseHeroItems", 2}};
    for (const Fault fault : {Fault::Lost, Fault::CutInHalf, Fault::Garbage}) {
        game.answer(API_ComboExport, fault);
        EXPECT_FALSE(succeeds(game, updateModules(versions)));
        EXPECT_EQ(DataManager.moduleVersion("CardComboData"), 1);
    }
    EXPECT_TRUE(succeeds(game, updateModules(versions)));
    // The tutorial is fetched once and keeps its version over the failures. The combos take three
    // failed tries and a good one, and the heroes come only after that.
    EXPECT_EQ(sentPaths(game), (std::vector<std::string>{API_TutorialExport, API_ComboExport, API_ComboExport,
                                                         API_ComboExport, API_ComboExport, API_HeroItemsExport}));
}

TEST(DataModules, JsonThatIsNotTheModuleIsPassedOver)
{
    TestGame game;
    const Json combos = DataManager.dataWithName("CardComboData");
    int version = 1;
    // Unlike a broken transfer, a reply that is readable but not the module is skipped and the run
    // goes on. The 503 carries the right combos and is skipped all the same.
    for (const auto& reply : std::vector<standin::Substitute>{
             Page{combos.dump(), "application/json", 503}, Json{{"status", false}}, Json{{"not", "combos"}}, Json()}) {
        game.answer(API_ComboExport, reply);
        // BaseHeroItems rises from 2 to 5 over the rounds, so it is fetched each time and shows
        // that the run went on.
        EXPECT_TRUE(succeeds(game, updateModules({{"CardComboData", 2}, {"BaseHeroItems", ++version}})));
        EXPECT_EQ(DataManager.moduleVersion("CardComboData"), 1);
        EXPECT_TRUE(DataManager.dataWithName("CardComboData") == combos);
        EXPECT_EQ(DataManager.moduleVersion("BaseHeroItems"), version);
    }
}

TEST(DataModules, AStoredModuleHoldsWhileItIsNewerAndSound)
{
    const auto world = std::make_shared<TestWorld>();
    const std::string name = "BaseFruitLanguage_en";
    {
        TestGame game({.world = world});
        Json names = DataManager.dataWithName(name);
        game.answer(API_FruitLangEnExport, names.set("Almond", "Nutty"));
        ASSERT_TRUE(succeeds(game, updateModules({{name, 2}})));
    }
    const std::string path = world->documents.path() + name + ".data";
    const Json stored = readJsonFile(path);
    // Stored as version 2, the file is used as it stands, but not as version 0, which is older
    // than the built-in 1, nor with a list for its names, nor cut off after 99 characters.
    for (const auto& [contents, holds] : {std::pair{stored.dump(), true},
                                          {Json(stored).set("version", 0).dump(), false},
                                          {Json(stored).set("data", Json::array({1})).dump(), false},
                                          {stored.dump().substr(0, 99), false}}) {
        writeFile(path, contents);
        TestGame game({.world = world});
        EXPECT_EQ(DataManager.dataWithName(name)["Almond"].text(), holds ? "Nutty" : "Almond");
        EXPECT_EQ(DataManager.moduleVersion(name), holds ? 2 : 1);
    }
}

} // namespace
