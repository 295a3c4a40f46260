/*
 * Plays one account through two kinds of client: the built program as a child process, then
 * TestGame inside this one. Both use the documents folder of one TestWorld, which carries the
 * restore key from the first to the second, and both take their settings from one RealServer. The
 * later visits start from a reset game and compare mainPlayer with the Json snapshot taken at the
 * end of the first. The steps therefore stand in one test and in a fixed order.
 */
#include "core/Constants.h"
#include "features/chat/MessagePipe.h"
#include "model/Settings.h"
#include "rules/Levels.h"
#include "server/Account.h"
#include "tests/Fighting.h"
#include "tests/Launch.h"
#include "tests/RealServer.h"
#include "ui/ActivityIndicatorView.h"

// A new player's first visits, against the server program over HTTPS and TCP, in real time.

namespace {

// All that a player would miss.
Json belongings()
{
    // Sorted by card id, so the text of two snapshots can be compared whatever order
    // mainPlayer.cards is walked in.
    std::map<int, std::int64_t> powers;
    for (const auto& [id, card] : mainPlayer.cards)
        powers[id] = card.power;
    return {{"id", mainPlayer.id},
            {"gold", mainPlayer.gold},
            {"xp", mainPlayer.xp},
            {"potion", mainPlayer.potionAmount},
            {"next quest", mainPlayer.totalQuests},
            {"cards", Json::from(powers)},
            {"mine", mainPlayer.goldBuilding->level},
            {"miners", mainPlayer.goldBuilding->assignedCards.size()},
            {"bank", mainPlayer.bankBuilding->gold}};
}

class EndToEnd : public testing::Test {
protected:
    // The client program itself, without a display, until it has been home.
    void runClientProgram()
    {
        const TemporaryFolder folder;
        const std::string settings = folder.path() + "build-settings.json";
        writeFile(settings, Json::from(server.settings()).dump());
        // env gives the variables to the child alone. The documents path is the shared world's, so
        // the settings it writes are there for deviceSettings() and for the later games.
        Program client({"env", "GROVANTA_SETTINGS=" + settings, "SDL_VIDEODRIVER=offscreen", "SDL_AUDIODRIVER=dummy",
                        "ASAN_OPTIONS=detect_leaks=0", ownProgram("grovanta"), "--size", "568x320", "--documents",
                        world->documents.path()});
        EXPECT_TRUE(eventually([this] { return deviceSettings().has(Setting::lastNotification); }));
        EXPECT_TRUE(client.stop());
        for (const char* trouble : {"crash", "Missing"})
            EXPECT_EQ(client.lastWords().find(trouble), std::string::npos);
    }

    Json deviceSettings() const { return readJsonFile(world->documents.path() + "settings.txt"); }

    void arrive(const char* language)
    {
        // Replaces a game that is still there. A failed ASSERT leaves only this method, hence the
        // ASSERT_NO_FATAL_FAILURE around its calls.
        game.emplace(TestGame::Options{.language = language, .world = world, .realServer = server.settings()});
        game->start();
        ASSERT_TRUE(comesHome(*game));
        ASSERT_TRUE(game->advanceUntil([] { return hub->isConnected(); }));
    }

    // Waits, as a player does, until it is there and nothing covers it; and afterwards for the server.
    void press(const std::string& name)
    {
        const auto canBePressed = [&] {
            const DisplayObject* object = game->find(name);
            if (!object)
                return false;
            const DisplayObject* taker = TestGame::takerAt(object->contentBounds().centre());
            // What takes a touch at the object's centre may be a part of it, such as a label in a
            // button, or something around it, such as the button when its label was named.
            // Anything else covers it.
            return taker && (taker->isWithin(*object) || object->isWithin(*taker));
        };
        if (!game->advanceUntil(canBePressed))
            throw std::runtime_error(name + " can't be pressed:\n" + game->tree());
        game->tap(name);
        game->advanceUntil([] { return !activityIndicator.isShowing(); });
        game->advance(350);
    }

    void collectGold()
    {
        // Read before the press, which itself waits for the server and may already see the gold
        // arrive.
        const std::int64_t before = mainPlayer.gold;
        press("goldBubble");
        EXPECT_TRUE(game->advanceUntil([&] { return mainPlayer.gold > before; }));
    }

    void staffAndUpgradeTheMine()
    {
        press("mine");
        press("slot2");
        press(concat("card", owned("Kiwi").id));
        for (const char* step : {"accept", "upgrade", "Done Button"})
            press(step);
        EXPECT_EQ(mainPlayer.goldBuilding->assignedCards.size(), 2u);
        EXPECT_EQ(mainPlayer.goldBuilding->level, 2);
    }

    void useTheBank()
    {
        press("tab2");
        press("Deposit");
        const std::int64_t balance = mainPlayer.bankBuilding->gold;
        press("Withdrawal");
        press("amount");
        // Control and A select whatever amount is in the field, so that 1000 replaces it.
        game->press({.name = "a", .control = true});
        game->type("1000");
        press("withdrawButton");
        EXPECT_EQ(mainPlayer.bankBuilding->gold, balance - 1000);
        press("back");
    }

    void winAQuest()
    {
        const std::int64_t before = mainPlayer.gold;
        for (const char* step : {"quest", "world1", "station1"})
            press(step);
        for (const char* fruit : {"Apple", "Strawberry"})
            press(concat("card", owned(fruit).id));
        press("attack");
        ASSERT_TRUE(game->advanceUntil([this] { return game->shows("continueLabel"); }));
        game->tapAt(stage.centre());
        // Worked out once the fight is over and the gold is booked: with 500 before and 620 now,
        // the label must read +120.
        const std::string reward = concat('+', mainPlayer.gold - before);
        EXPECT_TRUE(game->advanceUntil([&] { return game->shows("verdict") && game->shows(reward); }));
        EXPECT_EQ(mainPlayer.totalQuests, 2);
        press("homeButton");
    }

    // Stands in for the half hour of quests that the potion lab takes.
    void promote(int playerId)
    {
        standin::Server offline({.clock = [] { return 0; }, .databasePath = server.folder() + "server.sqlite"});
        offline.perform([&](standin::Call& call) {
            auto account = call.database.find<standin::Account>(playerId).value();
            // Enough experience to climb from the level below the unlocking one: if potions
            // unlocked at 10, the sum would be asked for level 9.
            account.addExperience(call.tuning,
                                  Levels::xpForNextLevel(call.tuning, call.tuning.UnlockLevel_Potions - 1));
            call.database.save(account);
        });
    }

    // First of the members and so destroyed last, after the game that talks to it.
    RealServer server;
    std::shared_ptr<TestWorld> world = std::make_shared<TestWorld>();
    std::optional<TestGame> game;
};

} // namespace

TEST_F(EndToEnd, ANewPlayerWorksHisVillageWinsAQuestAndFindsItAllAgain)
{
    runClientProgram();
    const std::string keyOfFirstStart = deviceSettings()[Setting::restoreKey].text();

    ASSERT_NO_FATAL_FAILURE(arrive("en"));
    EXPECT_EQ(mainPlayer.restoreKey, keyOfFirstStart);
    collectGold();
    staffAndUpgradeTheMine();
    useTheBank();
    winAQuest();
    const Json earned = belongings();

    game.reset();
    // The game goes first. The restarted server program can know the player only from what it has
    // stored.
    ASSERT_TRUE(server.stop() && server.start());
    ASSERT_NO_FATAL_FAILURE(arrive("fa"));
    EXPECT_EQ(belongings().dump(), earned.dump());

    game.reset();
    // The id comes from the snapshot, and no game is running while the account is changed in the
    // database.
    promote(earned["id"].integer());
    ASSERT_NO_FATAL_FAILURE(arrive("fa"));
    for (const char* step : {"mine", "tab3", "Increase potion by one"})
        press(step);
    EXPECT_EQ(mainPlayer.potionAmount, earned["potion"].integer() + 1);
}
