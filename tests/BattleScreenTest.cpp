/*
 * Goes through the screen that offers opponents, from the list and the scout to the battle itself.
 * The cases on BattleScreen feed it made-up opponents through game.answer and look at labels,
 * pictures and alerts. FirstBattles prepares no answers: it plays against the server in two
 * languages and compares the scouted power with the server's reply. The list lives in the global
 * opponents and outlasts the screen, so a case chooses between open, which fetches a new one, and
 * reopen, which leaves the cache alone.
 */
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/Palette.h"
#include "features/battle/BattleEndpoints.h"
#include "features/battle/DeckPicker.h"
#include "features/battle/FightScenes.h"
#include "features/battle/ReplayScript.h"
#include "features/livebattle/LiveBattleEndpoints.h"
#include "features/navigation/HomeScenes.h"
#include "model/Settings.h"
#include "scene/Shape.h"
#include "server/Account.h"
#include "tests/Launch.h"
#include "tests/OwnedCards.h"

// The screen of the opponents, and the road from it through a battle.

namespace {

using standin::Fault;

// The name, rank and power follow from the id, so that a check can tell the foes apart: entry(2)
// is Foe2 with rank 42 and a power of 2000. A case changes or adds fields with set.
Json entry(int id)
{
    return {{"id", id},   {"name", concat("Foe", id)}, {"power_ratio", 1}, {"rank", 40 + id},
            {"level", 9}, {"def_power", 1000 * id},    {"gold", 100},      {"status", 0}};
}

struct BattleScreen : testing::Test {
    TestGame game{{.player = TestGame::Who::Rich}};

    void open(Json::Array players = {entry(1), entry(2), entry(3)})
    {
        // The cache goes first, since a list that is still held would be shown without asking the
        // server, and the new answer would lie unused.
        opponents.clearCachedBattleOpponents();
        game.answer(API_FetchBattleOpponenet, Json{{"players", std::move(players)}, {"scout_cost", 500}});
        reopen();
    }

    void reopen()
    {
        game.open(HomeParams::scenePath);
        game.open(OpponentsParams::scenePath);
        game.advance(300);
    }

    void press(const char* button)
    {
        game.tap(button);
        game.advance(300);
    }

    std::string picture(const char* id) const { return game.get<Image>(id).pictureName(); }
    Color nameBox() const { return game.get<Shape>("nameBox").fill; }
};

TEST_F(BattleScreen, TheArrowsWrapRoundAndOnlyANewListBeginsAtTheFirst)
{
    open();
    // Back from Foe1 wraps round to Foe3; two steps on pass Foe1 again and end at Foe2.
    press("Previous Button");
    EXPECT_EQ(game.text("name"), "Foe3");
    press("Next Button");
    press("Next Button");
    EXPECT_EQ(game.text("name"), "Foe2");

    reopen();
    EXPECT_EQ(game.text("name"), "Foe2");
    // The help keeps the opponent even if the list has been dropped meanwhile.
    press("help");
    opponents.clearCachedBattleOpponents();
    game.pressBack();
    game.advance(300);
    EXPECT_EQ(game.text("name"), "Foe2");
    // One request in all: neither the second opening nor the return from the help has fetched
    // again.
    EXPECT_EQ(game.requests(API_FetchBattleOpponenet).size(), 1U);

    open();
    EXPECT_EQ(game.text("name"), "Foe1");
}

TEST_F(BattleScreen, TheHeapShowsTheGoldThatAWinWouldReach)
{
    mainPlayer.level = 10;
    const struct {
        int gold, wins, heap;
    } cases[] = {{4000, 0, 2}, {4000, 4, 2}, {4000, 5, 1}, {9999, 1, 3}, {10000, 0, 4}};
    // Today's attacks are counted by opponent, so each row gets an id of its own and does not
    // inherit the wins of the row before. At 4000 gold the heap is 2 with no win and with four,
    // and 1 with five.
    int id = 0;
    for (const auto& [gold, wins, heap] : cases) {
        ++id;
        for (int win = 0; win < wins; ++win)
            Opponents::setAttacksInTodayForOpponent(id);
        open({entry(id).set("gold", gold)});
        EXPECT_TRUE(picture("wealth").ends_with(concat("money-", heap, ".png"))) << gold << " " << wins;
    }
}

TEST_F(BattleScreen, RankAndLeagueAreTheOpponentsOwn)
{
    open({entry(1).set("league_id", 1).set("league_rank", 3).set("name", "پهلوان انار از باغ بالا"), entry(2)});
    EXPECT_EQ(picture("rankIcon"), "League/" + *Get_League_Rank_Icon_Image(1));
    EXPECT_EQ(game.text("rank"), "3");
    // Cut after sixteen characters. They are counted as characters, not bytes, since a Persian
    // letter takes two bytes in UTF-8.
    EXPECT_EQ(game.text("name"), "پهلوان انار از ب");
    // The rank in the league is shown in place of his own, which the cache keeps at 41.
    EXPECT_EQ(opponents.cachedOpponent(1)->rank, 41);
    press("Next Button");
    EXPECT_EQ(picture("rankIcon"), "BattleItems/rank.png");
    EXPECT_EQ(game.text("rank"), "42");
}

TEST_F(BattleScreen, TheStatusColoursTheBoxAndDecidesWhatAttackDoes)
{
    open({entry(1).set("status", 2), entry(2).set("status", 9)});
    EXPECT_EQ(nameBox(), Palette::blueColor) << "live battles are off";

    settings.setSettingForKey(Setting::liveBattleIsOn, true);
    reopen();
    EXPECT_EQ(nameBox(), Color::bytes(255, 147, 204));
    game.answer(API_Live_Battle, standin::Refusal{.text = "Opponent is BUSY"});
    press("Attack Button");
    ASSERT_TRUE(showsAlert(game, "Busy"));
    closeAlert(game);

    opponents.changeStatus(1, 4);
    EXPECT_EQ(nameBox(), Theme::playerShieldedStatusColor);
    press("Attack Button");
    ASSERT_TRUE(showsAlert(game, "Shield"));
    closeAlert(game);

    press("Next Button");
    EXPECT_EQ(nameBox(), Palette::blueColor);
    press("Attack Button");
    EXPECT_EQ(scenes.currentPath(), ChooseDeckParams::scenePath);
}

TEST_F(BattleScreen, AScoutIsPaidOnceAndLastsAsLongAsTheList)
{
    open();
    const std::int64_t gold = mainPlayer.gold;
    game.answer(API_Scout, standin::Refusal{ErrorCode::Unexpected});
    press("Scout");
    ASSERT_TRUE(showsAlert(game, "Scout"));
    closeAlert(game);
    EXPECT_EQ(mainPlayer.gold, gold);

    // He is called away before the answer comes.
    game.hold();
    press("Scout");
    game.open(HomeParams::scenePath);
    // The scout's answer comes when the screen has already been left. It must still be booked: 500
    // gold less, and the power known when the player returns.
    game.release();
    game.advance(300);
    EXPECT_EQ(mainPlayer.gold, gold - 500);
    reopen();
    EXPECT_EQ(game.text("opponentPower"), "1,000");
    EXPECT_FALSE(game.shows("Scout"));

    press("Next Button");
    mainPlayer.gold = 1;
    press("Scout");
    EXPECT_TRUE(scenes.overlay());
    // The two requests are the refused one and the paid one. The last press is stopped within the
    // game, since 1 gold cannot pay 500.
    EXPECT_EQ(game.requests(API_Scout).size(), 2U);
    EXPECT_FALSE(game.shows("opponentPower"));
}

TEST_F(BattleScreen, WithoutAListNobodyCanBeAttackedAndTheWayLeadsHome)
{
    for (const standin::Substitute& answer :
         {standin::Substitute(Fault::NoConnection), {Json{{"players", Json::array()}}}}) {
        open();
        opponents.clearCachedBattleOpponents();
        game.answer(API_FetchBattleOpponenet, answer);
        reopen();
        ASSERT_TRUE(showsAlert(game, "Fetch Opponents"));
        EXPECT_FALSE(game.shows("Foe1"));
        for (const char* button : {"Attack Button", "Scout", "Next Button", "Previous Button"})
            EXPECT_FALSE(game.get<ZNButtonView>(button).isEnabled()) << button;
        game.pressBack();
        game.advance(500);
        EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
    }
}

TEST_F(BattleScreen, ALateFailureLeavesThePlayerWhereHeIs)
{
    game.hold();
    // The failure arrives when the player has gone on to another screen, so no alert may come up
    // there.
    game.answer(API_FetchBattleOpponenet, standin::Refusal{ErrorCode::Unexpected});
    game.open(OpponentsParams::scenePath);
    game.open(LaborParams::scenePath);
    game.release();
    game.advance(500);
    EXPECT_FALSE(scenes.overlay());
}

TEST_F(BattleScreen, ThePotionButtonLeadsToTheLabAndBackEvenAfterItsHelp)
{
    open();
    EXPECT_FALSE(game.shows("potionButton"));
    game.setLevel(Constants.UnlockLevel_Combos);
    open();
    press("potionButton");
    press("help");
    ASSERT_EQ(scenes.currentPath(), HelpParams::scenePath);
    game.pressBack();
    EXPECT_TRUE(game.shows("Fill out potion"));
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), OpponentsParams::scenePath);
}

TEST_F(BattleScreen, ARefusedBattleDropsTheList)
{
    open();
    press("Attack Button");
    game.tap(scrollToCard(*game.get<DeckPicker>("cardPicker").list, ownedCard("Almond", 1).id)->id);
    press("attack");
    // No answer is prepared for the battle, so the made-up foe is left to the server, which
    // refuses. With that the list is dropped from the cache.
    ASSERT_TRUE(showsAlert(game, "Operation"));
    EXPECT_FALSE(opponents.cachedOpponent(1));
}

class FirstBattles : public testing::TestWithParam<const char*> {
protected:
    // Leafs to the weakest or the strongest, scouts him, and sends the best four cards.
    void attack(bool isStrongest)
    {
        game->advance(300);
        // Expects a loaded list, so that at least one opponent is found. Comparing with
        // isStrongest makes one search do for both: true keeps the greater power, false the
        // smaller.
        const auto showsHim = [&] {
            const Opponent* best = nullptr;
            for (int id = 1; id < 100; ++id)
                if (const Opponent* each = opponents.cachedOpponent(id))
                    if (!best || (each->power > best->power) == isStrongest)
                        best = each;
            return game->text("name") == best->name;
        };
        for (int steps = 0; steps < 8 && !showsHim(); ++steps)
            game->tap("Next Button");
        game->tap("Scout");
        game->advance(300);
        const std::string scouted = game->text("opponentPower");

        game->tap("Attack Button");
        game->advance(300);
        const std::vector<int> ids = CardUtils::sortCardsWithPower(mainPlayer.cards);
        for (const int id : ids | std::views::take(4))
            game->tap(scrollToCard(*game->get<DeckPicker>("cardPicker").list, id)->id);
        Json reply;
        // Copies the battle's reply as it passes and changes nothing in it. The lambda refers to
        // the local variable reply, so it has to be taken out again before this method returns.
        game->transport().tamper = [&reply](const std::string& path, Json& data) {
            if (path == API_Battle)
                reply = data;
        };
        game->tap("attack");
        const auto skipsToTheOutcome = [this] {
            if (game->canReach("arena"))
                game->tap("arena");
            return game->canReach("gotoButton");
        };
        ASSERT_TRUE(game->advanceUntil(skipsToTheOutcome));
        game->transport().tamper = {};

        // Keyed by card id, so a card that stands in both lists counts once, with the power from
        // the hero's list, which is read last.
        std::map<int, std::int64_t> powers;
        for (const Json& cards : {reply["opponent_cards"], reply["defender_hero_benefits_info"]["cards"]})
            for (const Json& card : cards.items())
                powers[card["id"].integer()] = card["power"].int64();
        std::int64_t total = 0;
        for (const auto& [id, power] : powers)
            total += power;
        EXPECT_EQ(Language.mediumAmount(total), scouted);
        EXPECT_EQ(reply["outcome"].boolean(), !isStrongest);
    }

    // Kept beside the game so that a second one can be started with the same options. It must be
    // declared before game, which is built from it.
    TestGame::Options options{.player = TestGame::Who::Fresh, .language = GetParam()};
    std::optional<TestGame> game{options};
};

TEST_P(FirstBattles, ANewPlayerOnAnEmptyServerWinsOneAndLosesOne)
{
    game->open(HomeParams::scenePath);
    game->advance(500);
    const std::int64_t xp = mainPlayer.xp;
    game->tap("battle");
    attack(false);
    EXPECT_GT(mainPlayer.xp, xp);

    game->skip(3600);
    game->tap("gotoButton");
    attack(true);

    const auto state = [] {
        return std::tuple(mainPlayer.gold, mainPlayer.xp, mainPlayer.wonBattleNum, mainPlayer.lostBattleNum);
    };
    const auto shown = state();
    EXPECT_EQ(mainPlayer.wonBattleNum, 1);
    EXPECT_EQ(mainPlayer.lostBattleNum, 1);
    // Ends the old game and starts a new one, whose player must match what the old one had after
    // two battles.
    game.emplace(options);
    EXPECT_EQ(state(), shown);
}

INSTANTIATE_TEST_SUITE_P(Language, FirstBattles, testing::Values("en", "fa"));

} // namespace
