// A new player's first two days of rewards, from the start of the game and by its buttons alone.
#include "core/Endpoints.h"
#include "data/GameData.h"
#include "model/GameLoad.h"
#include "scene/Image.h"
#include "server/Account.h"
#include "tests/Questing.h"
#include "ui/ZNButtonView.h"

namespace {

// Runs each test once per language. The world belongs to the fixture and not to a game, so the
// accounts outlive the several games that one test starts.
class RewardsJourney : public testing::TestWithParam<std::string> {
protected:
    void start(const std::string& documents = "")
    {
        // emplace destroys the former game before it builds the next, so two games never exist
        // side by side. Passing another documents folder makes the new game a different device in
        // the same world.
        game.emplace(TestGame::Options{.language = GetParam(), .world = world, .documents = documents});
        game->start();
    }

    void press(const std::vector<std::string>& names)
    {
        // The leading :: below is needed, because this member would otherwise hide the free
        // function of the same name.
        for (const std::string& name : names) {
            ::press(*game, name);
            game->advance(400);
        }
    }

    // Gives the gold that the quests themselves have brought.
    std::int64_t winTenQuests()
    {
        std::int64_t loot = 0;
        // Only listens: the data is read and left as it is, and replies from other paths add 0.
        game->transport().tamper = [&loot](const std::string& path, Json& data) {
            loot += path == API_Quest ? data["gold_added"].int64() : 0;
        };
        press({"quest", "world1", "station1"});
        for (int quest = 1; quest <= 10; ++quest) {
            const std::vector<int> cards = freeCardsByPower();
            fightWith(*game, {cards[0], cards[1]}, quest == 10);
            // The first nine rounds go on to the next quest, and the tenth leaves for home, where
            // the tests carry on.
            press({quest < 10 ? "gotoButton" : "homeButton"});
        }
        // Must be taken off before returning, since the lambda holds a reference to the local
        // loot.
        game->transport().tamper = {};
        return loot;
    }

    // Those of the sets in sight. He stays on the quests' set.
    std::vector<std::string> readPercentages()
    {
        press({"openButton", "social", "tab3"});
        std::vector<std::string> percentages;
        for (int row = 0; row < 6; ++row)
            percentages.push_back(game->text(concat("sets.row", row, ".note")));
        // Comes after the texts are read and picks the row whose percentage the caller checks as
        // percentages[2]. The picture checked after it is looked up in the set opened here.
        game->tap("sets.row2");
        return percentages;
    }

    // Loads again within the same game, whereas start builds a new one.
    void reload()
    {
        gameLoad.reload();
        game->advanceUntil([] { return !launcher.isAtWork(); });
    }

    // Gives what he is then told.
    std::string watchAdvert()
    {
        press({"freeGold", "Done Button"});
        // An EXPECT and not an ASSERT, because a fatal assertion can only stand in a function that
        // returns void.
        EXPECT_TRUE(showsAlert(*game, "Free Gold"));
        return readAlert(*game);
    }

    const std::shared_ptr<TestWorld> world = std::make_shared<TestWorld>();
    std::optional<TestGame> game;
};

} // namespace

TEST_P(RewardsJourney, TenQuestsEarnAPictureAndTheTasksGoldOnceAndAnotherDeviceKnowsOfIt)
{
    start();
    ASSERT_TRUE(game->advanceUntil([] { return mainPlayer.isLoaded(); }));
    const std::int64_t firstGold = mainPlayer.gold;
    // Loses three registrations in a row on the way home, so the gold of the tasks can only come
    // from a later attempt.
    for (int task = 0; task < 3; ++task)
        game->answer(API_RegisterAchievements, standin::Fault::Lost);
    ASSERT_TRUE(comesHome(*game));
    EXPECT_EQ(goldFromTasks(), 0);

    const std::int64_t loot = winTenQuests();
    EXPECT_GE(goldFromTasks(), 100 + 200 + 300 + 400);
    // The balance is fully accounted for by the start, the quests and the tasks, so a task paid
    // twice would break the equality.
    EXPECT_EQ(mainPlayer.gold, firstGold + loot + goldFromTasks());
    EXPECT_EQ(game->account().gold, mainPlayer.gold);

    const std::vector<std::string> percentages = readPercentages();
    // In Persian the sign stands before the number and the digits are Persian too.
    EXPECT_EQ(percentages[2], Language.lang == "fa" ? "٪۲۰" : "20 %");
    EXPECT_EQ(game->get<Image>("achievement9.picture").pictureName(), gameData.baseAchievements().at(9).image);

    const std::string key = mainPlayer.restoreKey;
    // The empty folder makes the next game begin without a saved player, so what it shows after
    // the restore must have come from the server.
    const TemporaryFolder otherDevice;
    start(otherDevice.path());
    ASSERT_TRUE(comesHome(*game));
    gameLoad.restorePlayer(key, "");
    ASSERT_TRUE(comesHome(*game));
    EXPECT_EQ(readPercentages(), percentages);
    EXPECT_EQ(Language.missingKeys(), std::set<std::string>{});
    // The game is a member and would outlive the local folder that it works in, so it is ended
    // first.
    game.reset();
}

TEST_P(RewardsJourney, TheNextDayPaysOnceAndSoDoFiveWholeAdverts)
{
    start();
    ASSERT_TRUE(comesHome(*game));
    std::int64_t gold = game->account().gold;

    game->skip(86'400);
    start();
    ASSERT_TRUE(game->advanceUntil([this] { return game->canReach("close"); }));
    EXPECT_EQ(game->get<Image>("day2.box").pictureName(), "Rewards/GV-SignedOpenCheckBox.png");
    // The gold before the night is subtracted from the loaded balance, which leaves the day's
    // reward to compare with the text.
    EXPECT_EQ(game->text("day2.gold"), "+" + Language.shortAmount(mainPlayer.gold - gold));
    ASSERT_TRUE(comesHome(*game));
    gold = mainPlayer.gold;
    reload();
    // Neither the page of daily rewards nor another overlay may come up on a second load of the
    // same day.
    EXPECT_EQ(std::pair(scenes.currentPath(), scenes.overlayPath()),
              (std::pair<std::string, std::string>("Scenes.Home", "")));

    // An advert closed before its end pays nothing. The wait that follows leaves time for a late
    // payment to show itself.
    press({"freeGold", "Done Button", "Close"});
    game->advance(6000);
    EXPECT_EQ(game->account().gold, gold);
    for (int advert = 1; advert <= 5; ++advert) {
        const std::string text = watchAdvert();
        // exchange hands back the old balance and stores the new one, so gold is ready for the
        // next round and the difference is this advert's reward.
        const std::int64_t reward = mainPlayer.gold - std::exchange(gold, mainPlayer.gold);
        EXPECT_GT(reward, 0);
        EXPECT_EQ(text,
                  Language.localizedString(advert < 5 ? "Free Gold Rewarded" : "Free Gold And Special Offer Rewarded",
                                           {{"reward", reward}}));
    }
    EXPECT_TRUE(game->get<ZNButtonView>("shop").badge);
    // The sixth advert of the day gets the refusal, and the balance stays where the fifth left it.
    EXPECT_EQ(watchAdvert(), Language["Reached To Maximum Ads"]);
    EXPECT_EQ(game->account().gold, gold);
    EXPECT_EQ(Language.missingKeys(), std::set<std::string>{});
}

INSTANTIATE_TEST_SUITE_P(Language, RewardsJourney, testing::Values("en", "fa"),
                         [](const auto& language) { return language.param; });
