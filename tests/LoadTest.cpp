/*
 * Checks what a player load does, from the call on playerLoader to the ending its delegate hears.
 * A test begins a game, queues substitutes for the server's replies, starts a load and lets
 * settle() run the clock, then compares the endings with mainPlayer, the settings file and the
 * requests sent. A substitute has to be queued before the load that is to meet it. Player,
 * settings and loader are globals, so a value needed after another load is copied first. The test
 * over a real server waits for conditions instead of a fixed span.
 */
#include "base/Codecs.h"
#include "core/Constants.h"
#include "core/DataManager.h"
#include "core/Endpoints.h"
#include "core/ErrorCode.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/collection/CardCollection.h"
#include "features/collection/CollectionEndpoints.h"
#include "features/home/HomeCalls.h"
#include "features/payments/PurchaseComponent.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "server/Account.h"
#include "server/Catalogue.h"
#include "server/Inbox.h"
#include "tests/Launch.h"
#include "tests/RealServer.h"

// The player load from request to delegate. What the reply's fields mean is in LoadReplyTest.cpp.

using namespace standin;
using enum TestGame::Who;

namespace {

using Endings = std::vector<std::string>;

std::string sampleKey()
{
    return platform.settings.key("samplePlayer");
}

// Enough for a load to be accepted; tests take out or spoil one field to have it refused. Each
// call builds a new value, so a caller may change it without touching another case.
Json smallestReply()
{
    return {{"now", TestWorld::beginning}, {"latest_constants_version", "137"}, {"id", 77},
            {"cards", Json::array()},      {"gold_building_level", 0},          {"bank_building_level", 0}};
}

class Load : public testing::Test {
protected:
    // A second call is a restart on the same device: emplace destroys the old game before it
    // builds the new one, and both use the same world with its settings file.
    void begin(TestGame::Who player)
    {
        game.emplace(TestGame::Options{.player = player, .world = world});
        playerLoader.delegate = {.didFinishLoading = [this] { endings.push_back("loaded"); },
                                 .failedToLoad =
                                     [this](const Failure& failure) {
                                         // A refusal with code 154 is noted as "154", one without
                                         // a code by its text.
                                         endings.push_back(failure.code ? toText(*failure.code) : failure.text);
                                     }};
    }

    // Runs ten simulated seconds, then hands over the endings and leaves the list empty. A load
    // that reports twice shows as two entries, one that still waits as none.
    Endings settle()
    {
        game->advance(10'000);
        return std::exchange(endings, {});
    }

    // Reads the file and not the settings object, so a key that changed only in memory does not
    // pass for a saved one.
    Json storedSettings() const { return readJsonFile(world->documents.path() + Path_SettingsFile); }

    std::shared_ptr<TestWorld> world = std::make_shared<TestWorld>();
    std::optional<TestGame> game;
    Endings endings;
};

} // namespace

TEST_F(Load, MakesANewPlayerAndFindsHimAgainAtTheNextStart)
{
    begin(None);
    std::vector<double> progress;
    playerLoader.loadingProgress.connect(stage.life, [&](double value) { progress.push_back(value); });
    playerLoader.loadPlayer();
    EXPECT_EQ(settle(), Endings{"loaded"});
    // The loader's own share of the bar. A whole start goes on from here to 0.8, 0.9 and 1.0, as
    // LoadingTest.cpp expects.
    EXPECT_EQ(progress, (std::vector{0.2, 0.4, 0.5, 0.65}));
    EXPECT_FALSE(game->requests(API_LoadPath)[0].has("restore_key"));
    EXPECT_TRUE(settings.isFirstOppening && mainPlayer.isNameTemp && mainPlayer.name.starts_with("NEWBIE"));
    EXPECT_GE(mainPlayer.numberOfAvailableCards(), 4);
    const int id = mainPlayer.id;
    const std::string key = mainPlayer.restoreKey;
    EXPECT_EQ(storedSettings()["restoreKey"], key);

    // The settings file is still in the world, so this start has to send the stored key and get
    // the same player back.
    begin(Fresh);
    EXPECT_EQ(std::pair(mainPlayer.id, mainPlayer.restoreKey), std::pair(id, key));
    EXPECT_FALSE(settings.isFirstOppening);
}

TEST_F(Load, TheSamplePlayerHasSomeOfEverything)
{
    begin(Rich);
    std::set<FruitCategory> categories;
    for (const auto& [id, card] : mainPlayer.cards)
        categories.insert(catalogue().categoryOf(card.base()));
    EXPECT_EQ(categories.size(), 5U);
    EXPECT_EQ(mainPlayer.level, 12);
    EXPECT_TRUE(mainPlayer.isInTribe());
    EXPECT_EQ(mainPlayer.heroSet.at(mainPlayer.activeHeroID).items.size(), 3U);
    EXPECT_EQ(mainPlayer.heroItems.at(2).assignedHeroID, mainPlayer.activeHeroID);
    EXPECT_GT(UserCard::calculateMaximumCooldownTime(), 3600);
    // Each building needs at least one card, or at(0) throws, and at least one place left free.
    for (const BuildingType type : {BuildingType::gold, BuildingType::offensive, BuildingType::defensive}) {
        const Building& building = *mainPlayer.building(type);
        EXPECT_TRUE(mainPlayer.card(building.assignedCards.at(0))->cardUsedForBuilding);
        EXPECT_LT(std::ssize(building.assignedCards), building.avilableAssignCard());
    }
}

TEST_F(Load, EachFailureIsReportedOnceAndLeavesPlayerAndKeyAlone)
{
    begin(Rich);
    const auto without = [](const char* key) {
        Json reply = smallestReply();
        reply.erase(key);
        return reply;
    };
    constexpr char incomplete[] = "Response did not contain required fields";
    // A plain Json stands for the data of a reply, while WholeReply replaces the wrapper around it
    // too. A field left out, one of the wrong type, a bank level of 2 with nothing more about the
    // bank, and a tribe with only a name all end in the same text.
    const std::pair<Substitute, const char*> cases[] = {
        {Fault::NoConnection, "Network error"},
        {Refusal{154}, "154"},
        {Refusal{.text = "Closed for the night"}, "Closed for the night"},
        {WholeReply{{{"status", true}}}, "Response did not contain data field"},
        {without("now"), incomplete},
        {without("latest_constants_version"), incomplete},
        {without("gold_building_level"), incomplete},
        {smallestReply().set("cards", "many"), incomplete},
        {smallestReply().set("bank_building_level", 2), incomplete},
        {smallestReply().set("tribe", {{"name", "Nameless"}}), incomplete},
    };
    for (const auto& [answer, ending] : cases) {
        game->answer(API_LoadPath, answer);
        // The typed key differs from the stored one, so a loader that saved it before the reply
        // was accepted would show in the file.
        playerLoader.restorePlayer("someotherkey");
        EXPECT_EQ(settle(), Endings{ending});
        EXPECT_EQ(mainPlayer.level, 12);
        EXPECT_EQ(storedSettings()["restoreKey"], sampleKey());
        // The loader shows no alert of its own here; telling the player is left to the delegate.
        EXPECT_FALSE(scenes.overlay());
    }
}

TEST_F(Load, ARestoreThatIsRefusedForItsFormLeavesTheSessionWithTheOldPlayer)
{
    begin(Rich);
    const int other = mainPlayer.id;
    becomeUnknownDevice();
    game->load();
    // The session passes to the other player although the reply's form will be refused, so the
    // loader has to win the session back.
    world->server.routes().postForAnyone(API_LoadPath, [other](Call& call) -> Answer {
        call.playerId = other;
        return smallestReply().set("cards", "many");
    });
    // Returns the session's player as a card number, which lets the test read whom the server
    // takes the device for.
    world->server.routes().post(API_CardCollection, [](Call& call) -> Answer {
        return {{"collection", Json::array({call.playerId})}};
    });

    playerLoader.restorePlayer(sampleKey());
    EXPECT_EQ(settle(), Endings{incompleteReply().text});
    getCardCollection([&](const std::vector<int>& ids) { endings.push_back(toText(ids.at(0))); }, {});
    EXPECT_EQ(settle(), Endings{toText(mainPlayer.id)});
    // Without this the check above could pass with both sides naming the other player.
    EXPECT_NE(mainPlayer.id, other);
}

TEST_F(Load, AfterALostReplyItAsksAgainUnlessThatCouldMakeAPlayerOrPay)
{
    begin(None);
    // The order matters. Without a key a second request could make a second player, so the first
    // case ends in failure. The key of the second case is kept, which makes the third, though
    // empty, harmless to repeat. A ticket may pay, so the last is not repeated even with a key
    // known.
    const std::pair<LoadRequest, const char*> cases[] = {
        {{}, "Network error"},
        {{.restoreKey = sampleKey()}, "loaded"},
        {{}, "loaded"},
        {{.invitationTicket = "friend"}, "Network error"},
    };
    for (const auto& [request, ending] : cases) {
        game->answer(API_LoadPath, Fault::Lost);
        playerLoader.loadPlayer(request);
        EXPECT_EQ(settle(), Endings{ending});
    }
}

TEST_F(Load, TheServerNamesWhyItCannotRestore)
{
    begin(Fresh);
    playerLoader.restorePlayer("nosuchkey");
    EXPECT_EQ(settle(), Endings{"154"});
    playerLoader.restorePlayer("", "nobody@example.com");
    EXPECT_EQ(settle(), Endings{"159"});

    // The device keeps its key while the account is gone, which the server tells apart from a key
    // it never knew: 155 instead of 154.
    game->server().perform([&](Call& call) { call.database.remove(game->account()); });
    playerLoader.loadPlayer();
    EXPECT_EQ(settle(), Endings{"155"});

    forgetRestoreKeys();
    playerLoader.createNewPlayerWithUsername(" ");
    EXPECT_EQ(settle(), Endings{"156"});
    playerLoader.createNewPlayerWithUsername("Pip");
    EXPECT_EQ(settle(), Endings{"loaded"});
    EXPECT_EQ(std::pair(mainPlayer.name, mainPlayer.isNameTemp), std::pair(std::string("Pip"), false));
}

TEST_F(Load, ARestoreByKeyKeepsTheDevicesSettingsAndNothingOfTheOldAccount)
{
    begin(Fresh);
    const std::string key = mainPlayer.restoreKey;
    settings.saveSetting(Setting::rated, true);
    // With neither key nor address the call is turned down at once and restoreMode stays off.
    EXPECT_FALSE(playerLoader.restorePlayer("", ""));
    EXPECT_FALSE(playerLoader.restoreMode);

    // The key decides when both are given, and the spaces around it must not reach the stored one.
    playerLoader.restorePlayer(" SampleFruitBasket1 ", "ignored@example.com");
    EXPECT_EQ(settle(), Endings{"loaded"});
    EXPECT_TRUE(playerLoader.restoreMode);
    EXPECT_EQ(storedSettings()["restoreKey"], sampleKey());

    // Put in by hand and unknown to the server, so it can only vanish if the load replaces the
    // whole set.
    mainPlayer.avatars.insert(305);
    playerLoader.restorePlayer(key);
    EXPECT_EQ(settle(), Endings{"loaded"});
    EXPECT_FALSE(mainPlayer.avatars.contains(305));
    // Each key is added when its player is left: first the fresh one, then the sample one. The
    // fresh key stays listed although it is in use again.
    EXPECT_EQ(storedSettings()[Setting::formerRestoreKeys], Json::array({key, sampleKey()}));
    EXPECT_FALSE(mainPlayer.isInTribe());
    EXPECT_TRUE(mainPlayer.heroSet.empty());
    EXPECT_EQ(mainPlayer.lastGoldCollectAt, game->account().mine.since);
    EXPECT_EQ(storedSettings()["rated"], true);
}

TEST_F(Load, ARestoreByAddressBringsAnotherAccountWithAKeyThatWorks)
{
    begin(Fresh);
    const int id = mainPlayer.id;
    const std::string firstKey = mainPlayer.restoreKey;
    game->changeAccount([](Call&, Account& account) { account.linkedEmail = "pip@example.com"; });
    // The device moves on to the sample player, so the address has to lead back to somebody else.
    game->load({.restoreKey = sampleKey()});
    mainPlayer.xpBoost = Boost{19, serverNow()};

    // The capital letter differs from the linked address, which must be found all the same.
    playerLoader.restorePlayer("", "Pip@example.com");
    EXPECT_EQ(settle(), Endings{"loaded"});
    const Json sent = game->requests(API_LoadPath).back();
    EXPECT_EQ(sent["restore_key"], sampleKey());
    // Undoing the base64 must not yet reveal the address.
    EXPECT_EQ(base64::decode(sent["email"].text())->find("example"), std::string::npos);
    EXPECT_EQ(mainPlayer.id, id);
    EXPECT_TRUE(mainPlayer.hasVerifiedEmail);
    EXPECT_FALSE(mainPlayer.xpBoost);

    // A false result means that the load succeeded. The empty key falls back on the stored one, so
    // both that and the player's first key must open the account.
    for (const std::string& key : {std::string(), firstKey}) {
        EXPECT_FALSE(game->load({.restoreKey = key}));
        EXPECT_EQ(mainPlayer.id, id);
    }
}

TEST_F(Load, AFailedDownloadIsRetriedHoweverItsAlertIsClosedWhileTheOldPlayerStands)
{
    begin(Rich);
    game->open("Scenes.Home");
    // Version 9 of the module has to be downloaded before the new player may take over. Two
    // downloads are spoilt, one for each way of closing the alert, and the third is real.
    game->answer(API_LoadPath, smallestReply().set("modules_version", {{"BaseHeroItems", 9}}));
    game->answer(API_HeroItemsExport, Fault::Garbage);
    game->answer(API_HeroItemsExport, Fault::Empty);
    playerLoader.restorePlayer("typedkey");

    for (const Action& close : {Action([&] { game->pressBack(); }), Action([&] { game->tap("Done Button"); })}) {
        EXPECT_EQ(settle(), Endings{});
        EXPECT_EQ(game->text("alertText"), Language["Internal update failed"]);
        EXPECT_FALSE(activityIndicator.isShowing());
        // Still the old player's level: nothing of the reply is applied while the download is
        // open.
        EXPECT_EQ(mainPlayer.level, 12);
        close();
    }
    EXPECT_EQ(settle(), Endings{"loaded"});
    EXPECT_EQ(DataManager.moduleVersion("BaseHeroItems"), 9);
    EXPECT_FALSE(activityIndicator.isShowing());
    // The reply named no key, so the one that opened the account is kept.
    EXPECT_EQ(storedSettings()["restoreKey"], "typedkey");
}

TEST_F(Load, GoesOnWithoutWhatTheGameCanDoWithoutButInsistsOnNewerErrorTexts)
{
    begin(None);
    game->answer(API_ImageConfig, Fault::Garbage);
    for (const char* path : {API_Get_Error_Messages, API_Constants})
        game->answerEachTry(path, Fault::Garbage);
    playerLoader.loadPlayer();
    EXPECT_EQ(settle(), Endings{"loaded"});

    // With a version this far above 137 announced, unreadable error texts stop the load at an
    // alert, whereas the first load went on without them.
    game->answer(API_LoadPath, smallestReply().set("latest_constants_version", 500));
    game->answerEachTry(API_Get_Error_Messages, Fault::Garbage);
    game->answerEachTry(API_Get_Error_Messages, Fault::Garbage);
    playerLoader.loadPlayer();
    EXPECT_EQ(settle(), Endings{});
    game->tap("Done Button");
    EXPECT_EQ(settle(), Endings{"loaded"});
}

TEST_F(Load, ALaterLoadTakesThePlaceOfAnEarlierOneAtEveryMoment)
{
    begin(None);
    // Starts the second load after 0, 125 and so on up to 1000 milliseconds, to catch the first in
    // its various stages. A single ending shows that the overtaken load stays silent.
    for (int head = 0; head <= 1000; head += 125) {
        becomeUnknownDevice();
        playerLoader.loadPlayer();
        game->advance(head);
        playerLoader.restorePlayer(sampleKey());
        EXPECT_EQ(settle(), Endings{"loaded"}) << head;

        // The cookie is that player's too.
        collectGold();
        settle();
        EXPECT_EQ(mainPlayer.level, 12);
        EXPECT_EQ(mainPlayer.gold, game->account().gold);
    }
}

TEST_F(Load, AnInvitationPaysBothPlayersOnceAndIsReportedToWhoeverSentIt)
{
    begin(Fresh);
    // A copy from before the payment, to measure the inviter's gain by.
    const Account inviter = game->account();
    game->load({.restoreKey = sampleKey()});
    game->setLevel(5);
    const std::int64_t gold = mainPlayer.gold;
    // Another window plays somebody else.
    Settings().saveSetting(Setting::restoreKey, platform.settings.key("secondSamplePlayer"));

    std::vector<int> heard;
    // In turn a code nobody has, the player's own, a good one and the same again. Success is noted
    // as 0, a refusal by its code.
    for (const std::string& code : {std::string("wrong"), mainPlayer.inviteKey, inviter.inviteKey, inviter.inviteKey}) {
        playerLoader.validateInviteToken(
            code, {[&] { heard.push_back(0); }, [&](const Failure& failure) { heard.push_back(*failure.code); }});
        EXPECT_EQ(settle(), Endings{});
    }
    EXPECT_EQ(heard, (std::vector{ErrorCode::WrongCode, ErrorCode::OwnInvitation, 0, ErrorCode::AlreadyCollected}));
    EXPECT_EQ(mainPlayer.gold, gold + 1000);
    EXPECT_EQ(game->server().database().find<Account>(inviter.id)->gold, inviter.gold + 5000);
    // One message although the code was sent twice.
    EXPECT_EQ(game->server().database().where<InboxMessage>("player_id", inviter.id).size(), 1U);
}

TEST(LoadOverHttps, APlayerOutlivesARestartOfBothProgramsAndFollowsHisKeyToAnotherDevice)
{
    RealServer server;
    const TemporaryFolder device;
    std::string key;
    std::int64_t gold = 0;
    {
        // The block ends this game before the server stops, so the next one knows only what the
        // folder and the server have kept.
        TestGame game({.player = Fresh, .documents = device.path(), .realServer = server.settings()});
        bool hasCollected = false;
        collectGold([&](std::int64_t collected) { hasCollected = collected >= 100; });
        ASSERT_TRUE(game.advanceUntil([&] { return hasCollected; }));
        key = mainPlayer.restoreKey;
        gold = mainPlayer.gold;
    }
    ASSERT_TRUE(server.stop());
    ASSERT_TRUE(server.start());
    {
        const TestGame game({.player = Fresh, .documents = device.path(), .realServer = server.settings()});
        EXPECT_EQ(std::tuple(mainPlayer.restoreKey, mainPlayer.gold), std::tuple(key, gold));
    }
    // No folder is given, so nothing but the key links this device to the player.
    TestGame game({.realServer = server.settings()});
    EXPECT_FALSE(game.load({.restoreKey = key}));
    EXPECT_EQ(mainPlayer.gold, gold);
}

TEST_F(Load, TheStoreToWhichOnePlayerWasSentIsNotTheNextOnes)
{
    begin(Rich);
    // The store is spread over three globals, so they are read and compared together.
    const auto storeNow = [] {
        return std::tuple(SKComponent.storeType, Constants.StoreID, Constants.Path_AppLinkInStore);
    };
    const auto own = storeNow();
    // Changes the server's own reply on its way, and only that of the load.
    game->transport().tamper = [](const std::string& path, Json& data) {
        if (path == API_LoadPath)
            data.set("gateway", "web").set("can_use_vitrin", true);
    };
    game->load();
    EXPECT_EQ(std::get<1>(storeNow()), "2");
    EXPECT_NE(storeNow(), own);
    // Taken off before the next load, which then has to put back all three values.
    game->transport().tamper = {};
    game->load();
    EXPECT_EQ(storeNow(), own);
}
