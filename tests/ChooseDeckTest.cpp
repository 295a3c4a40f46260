/*
 * Plays the choice of a deck from opening the scene to the fight's answer and the scene that
 * follows. The tests pick cards by their ids, tap the attack button and then compare the labels,
 * the requests sent, the player's values and the current scene. Some fights are really fought by
 * the server; others get a prepared answer, which fixes the outcome whatever the deck. Changing
 * the account on the server needs a reload to reach the client, while writing to mainPlayer
 * changes the client alone.
 */
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/Language.h"
#include "core/Toolbox.h"
#include "features/battle/DeckPicker.h"
#include "features/battle/FightScenes.h"
#include "features/rankings/RankingEndpoints.h"
#include "rules/Quests.h"
#include "server/Account.h"
#include "server/ErrorCodes.h"
#include "tests/Fighting.h"
#include "tests/Launch.h"
#include "tests/OwnedCards.h"

namespace {

using Ids = std::vector<int>;

const std::string deckScene = ChooseDeckParams::scenePath;
const std::string replayScene = BattleAnimationParams::scenePath;
const std::string homeScene = "Scenes.Home";

struct ChooseDeck : testing::Test {
    TestGame game{{.player = TestGame::Who::Rich}};

    // The cards are declared after the game because they are looked up among those of the player
    // it has loaded.
    const int hero = owned("Xakhmi").id;
    const int melon = owned("Watermelon").id;
    const int almond = owned("Almond").id;

    void change(const std::function<void(standin::Account&)>& how)
    {
        // Changes the account on the server first and then loads it, so that both sides agree
        // before the scene opens.
        game.changeAccount([&](standin::Call&, standin::Account& account) { how(account); });
        game.load();
    }

    void openQuest()
    {
        game.open(deckScene, ChooseDeckParams{.mode = OperationType::quest});
        game.advanceUntil([this] { return !game.shows("blackOverlay"); });
    }

    void openBattle(int powerRating = 2)
    {
        Opponent opponent;
        opponent.id = 77;
        opponent.name = "Plum";
        opponent.powerRating = powerRating;
        game.open(deckScene, ChooseDeckParams{.opponent = opponent});
    }

    DeckPicker& picker() const { return game.get<DeckPicker>("cardPicker"); }

    // Scrolls until it is in sight. Null if it isn't listed.
    SelectableCard* listed(int cardId) const { return scrollToCard(*picker().list, cardId); }

    void pick(const Ids& cardIds)
    {
        // Each card is scrolled into sight before it is tapped. An id that is not listed gives
        // null and must not be passed.
        for (const int id : cardIds)
            game.tap(listed(id)->id);
    }

    void attack()
    {
        game.tap("attack");
        game.advance(500);
    }

    Color colorOf(const char* label) const { return game.get<Text>(label).color; }
};

Json replyWith(bool outcome)
{
    // Every prepared answer has the same numbers, so a difference between two cases comes from the
    // outcome alone.
    Json reply = Json::parse(R"({"gold": 7, "level": 12, "rank": 3, "xp": 999, "q": 44, "attack_cards": [],
                                 "xp_added": 5, "gold_added": 6, "opponent_cards": []})")
                     .value();
    return reply.set("outcome", outcome);
}

bool isRed(Color color)
{
    return color.r > 0.7 && color.g < 0.3;
}

bool isGreen(Color color)
{
    // Green must outweigh red and blue together, so neither white, with 1 against 2, nor yellow,
    // with 1 against 1, counts as green.
    return color.g > color.r + color.b;
}

TEST_F(ChooseDeck, WorkersAreNotListedAndARestingCardMustBeCooledOff)
{
    openQuest();
    EXPECT_EQ(listed(owned("Carrot").id), nullptr);

    const int fig = owned("Fig").id;
    const Rect card = listed(fig)->contentBounds();
    // A tap near the bottom edge of a resting card must not choose it.
    game.tapAt({card.centre().x, card.bottom() - 10});
    EXPECT_EQ(picker().chosen(), Ids{});

    pick({melon});
    const std::int64_t gold = mainPlayer.gold;
    // A tap at this place on the same card cools it off for gold. The melon was chosen before that
    // and must still be chosen afterwards, hence the two cards at the end.
    game.tapAt(listed(fig)->localToContent({0, -24}));
    game.advance(1500);
    EXPECT_LT(mainPlayer.gold, gold);
    pick({fig});
    EXPECT_EQ(picker().chosen().size(), 2);
}

TEST_F(ChooseDeck, ShowsThePowerOfCardsHeroAndTribeAndPromisesNoMore)
{
    // From this level on cards can form combos, which make the fight stronger than the plain sum
    // of its cards.
    change([](standin::Account& account) { account.level = Constants.UnlockLevel_Combos; });
    openQuest();
    EXPECT_EQ(game.text("totalPowerLabel"), "0");
    const Ids deck{almond, ownedCard("Strawberry", 3).id, ownedCard("Strawberry", 3, 1).id, hero};
    pick(deck);
    EXPECT_EQ(colorOf("totalPowerLabel"), Palette::darkBlueColor);

    const Operation result = fight(game, questWith(deck)).value();
    // Adds up the bonus and the power of each attacking card, which is what the label shows. The
    // fight's own power must be higher, so the label promises less than the player gets.
    std::int64_t plain = result.attackBonusPower;
    for (const auto& [id, card] : result.attackingCards)
        plain += card.power;
    EXPECT_GT(result.attackPower(), plain);
    EXPECT_EQ(game.text("totalPowerLabel"), Toolbox::shortenLongNumber(double(plain)));
}

TEST_F(ChooseDeck, NamesTheEnemysPower)
{
    openQuest();
    const auto textFor = [&](std::int64_t low, std::int64_t high) {
        picker().setQuest({.minPower = low, .maxPower = high}, false);
        return game.text("opStat");
    };
    EXPECT_EQ(textFor(1000, 1030), "1000~1030");
    // One step above 1000 the label names a single number. It is the upper end, since the middle
    // of 1001 and 1030 would be 1015.
    EXPECT_EQ(textFor(1001, 1030), "~1,030");
    EXPECT_EQ(textFor(45'000, 45'030), "~45K");
    mainPlayer.betterChooseDeck = true;
    EXPECT_EQ(textFor(20, 45), "20~45");
    mainPlayer.level = 2;
    // At level 2 the middle is named, even with betterChooseDeck set: (20 + 45) / 2 = 32.5 becomes
    // 32.
    EXPECT_EQ(textFor(20, 45), "~32");

    for (const auto& [rating, text] :
         {std::pair{1, "Weak"}, {2, "Average"}, {3, "Strong"}, {4, "Very strong"}, {9, "Average"}}) {
        openBattle(rating);
        EXPECT_EQ(game.text("opStat"), text);
        // Only the weakest rating is green and only the strongest red. An unknown rating such as 9
        // reads as average and has neither colour.
        EXPECT_EQ(isGreen(colorOf("opStat")), rating == 1);
        EXPECT_EQ(isRed(colorOf("opStat")), rating == 4);
    }
}

TEST_F(ChooseDeck, SaysWhyItWontAttack)
{
    // Closes the alert after reading it, so that the next refusal is read from an alert of its
    // own.
    const auto refusal = [&] {
        attack();
        const std::string text = game.text("alertText");
        game.tap("Done Button");
        game.advance(500);
        return text;
    };
    game.open(deckScene, ChooseDeckParams{});
    pick({melon});
    // Without an opponent the attack leads to the choice of one instead of an alert.
    attack();
    EXPECT_EQ(game.text("pickerTitle"), Language["No opponent chosen"]);

    openQuest();
    EXPECT_EQ(refusal(), Language["Not enough cards selected message"]);
    // A hero alone is no deck: he needs at least one card beside him.
    pick({hero});
    EXPECT_EQ(refusal(), Language["No card selected with hero message"]);
    EXPECT_TRUE(game.requests(API_Quest).empty());
    EXPECT_TRUE(game.requests(API_Battle).empty());
}

TEST_F(ChooseDeck, AHeroJoinsOnlyFromHisLevelOn)
{
    // Tries the last level without heroes and the first one with them.
    for (const int level : {Constants.UnlockLevel_Hero - 1, Constants.UnlockLevel_Hero}) {
        const bool joins = level == Constants.UnlockLevel_Hero;
        mainPlayer.level = level;
        openQuest();
        pick({hero});
        // Below his level the hero can still be selected, but he adds no power and is left out of
        // the request.
        EXPECT_TRUE(listed(hero)->selected());
        EXPECT_EQ(game.text("totalPowerLabel") != "0", joins);

        pick({melon});
        // The request is recorded even though it fails, so it can be checked without a fight.
        game.answer(API_Quest, standin::Fault::NoConnection);
        attack();
        game.advanceUntil([&] { return game.shows("alertText"); });
        const Json sent = game.requests(API_Quest).back();
        EXPECT_EQ(sent["hero_id"], joins ? Json(hero) : Json());
        // The cards are sent as a text that holds a JSON array, in the order in which they were
        // picked.
        EXPECT_EQ(sent["cards"].text(), Json::from(joins ? Ids{hero, melon} : Ids{melon}).dump());
    }
}

TEST_F(ChooseDeck, LeadsToTheReplayOrHome)
{
    // The cases lie around the limits. A win leads to the replay at 28 but home at 29, while a
    // loss still leads to the replay at 29 and no longer at 31. Quest 40 has a boss and leads to
    // the replay either way.
    const struct {
        int quest;
        bool wins;
        std::string next;
    } cases[] = {{28, true, replayScene}, {29, true, homeScene},    {29, false, replayScene}, {31, false, homeScene},
                 {39, true, homeScene},   {40, false, replayScene}, {40, true, replayScene}};
    for (const auto& [quest, wins, next] : cases) {
        SCOPED_TRACE(concat(quest, wins ? " won" : " lost"));
        // Gives the cards of the case before time to rest, or they could not be picked again.
        game.skip(100'000);
        change([&](standin::Account& account) {
            account.totalQuests = quest;
            // The counter has to fit the number of quests, so both are set together.
            account.q = Quests::counterAt(quest);
            account.tribeId = 0;
        });
        openQuest();
        EXPECT_EQ(game.shows("bossBattleAlert"), quest == 40);
        EXPECT_EQ(isRed(colorOf("opStat")), quest == 40);
        // Read before the attack, because the scene has changed afterwards. In cases without a
        // boss it stays empty, which turns the last check off.
        const std::string boss = quest == 40 ? game.text("rightText") : "";
        // The outcome is not prepared: the server fights, and the strong deck wins where the lone
        // almond loses.
        pick(wins ? Ids{melon, hero} : Ids{almond});
        attack();
        EXPECT_EQ(mainPlayer.totalQuests > quest, wins);
        EXPECT_EQ(scenes.currentPath(), next);
        EXPECT_TRUE(boss.empty() || game.text("rightText") == boss) << "the replay names another boss";
    }
}

TEST_F(ChooseDeck, KeepsItsFightWhenThePlayerComesBack)
{
    openQuest();
    const std::string range = game.text("opStat");
    pick({melon});
    for (const char* reading : {"help", "chatButton"}) {
        game.tap(reading);
        game.tap("back");
        EXPECT_EQ(picker().chosen(), Ids{melon}) << reading;
    }
    // Going by way of another scene keeps the fight, so the range is the same, but drops the
    // chosen cards. Reading the help or the chat keeps both.
    game.open("Scenes.Cards");
    game.open(deckScene);
    EXPECT_EQ(game.text("opStat"), range);
    EXPECT_EQ(picker().chosen(), Ids{});

    openBattle(4);
    openQuest();
    // These parameters name neither a quest nor an opponent, so the scene goes back to the last
    // opponent, number 77 with rating 4, although a quest was opened in between.
    game.open(deckScene, ChooseDeckParams{.previousScene = homeScene});
    EXPECT_EQ(game.text("opStat"), "Very strong");
    pick({melon});
    game.answer(API_Battle, replyWith(true));
    attack();
    EXPECT_EQ(game.requests(API_Battle).at(0)["opponent_id"], Json(77));
    EXPECT_EQ(scenes.currentPath(), replayScene);

    game.open(deckScene);
    game.pressBack();
    // After the fight the scene leads back to the battles and no longer to the home scene that was
    // named before.
    EXPECT_EQ(scenes.currentPath(), "Scenes.Battle");
}

TEST_F(ChooseDeck, PointsOutTheChatToABeginnerWithATrainer)
{
    // Tells whether the chat button grows by more than 5 percent within 8 seconds of opening the
    // scene.
    const auto pulses = [this] {
        openQuest();
        return game.advanceUntil([&] { return game.get("chatButton").xScale > 1.05; }, 8000);
    };
    EXPECT_FALSE(pulses());
    mainPlayer.coachTest = true;
    // Level 6 is the last at which the button is pointed out, and having a trainer is a condition
    // too.
    mainPlayer.level = 6;
    EXPECT_TRUE(pulses());
    mainPlayer.level = 7;
    EXPECT_FALSE(pulses());
}

TEST_F(ChooseDeck, TellsTheStoreLeagueAfterThePlayerHasLeft)
{
    const struct {
        const char* store;
        bool isQuest;
        bool wins;
        std::string report;
    } cases[] = {{"myket", false, true, "5 Win"},
                 {"myket", false, false, "3 Lost"},
                 {"myket", true, true, "3 Win"},
                 {"bazar", false, true, ""}};
    // The list of requests grows over all cases, so this remembers how many have been looked at
    // already.
    std::size_t seen = 0;
    for (const auto& [store, isQuest, wins, report] : cases) {
        globalPlace<BuildConfiguration>.object.storeType = Stores::named(store).type;
        isQuest ? openQuest() : openBattle();
        pick({melon});
        game.answer(isQuest ? API_Quest : API_Battle, replyWith(wins));
        attack();
        scenes.gotoScene("Scenes.Cards");
        // Removes the scene altogether, so the report must not depend on anything that belongs to
        // it.
        scenes.removeScene(deckScene);
        game.advance(2800);
        // The report is sent between 2.8 and 3.3 seconds after the player has left, so nothing may
        // be there yet.
        EXPECT_EQ(game.requests(API_MyketPostScore).size(), seen);
        game.advance(500);

        std::string reported;
        // Joins all new reports into one text. A second report would make it longer and fail the
        // comparison, and a store without a league must leave it empty.
        for (const auto posts = game.requests(API_MyketPostScore); seen < posts.size(); ++seen)
            reported += concat(posts[seen]["Duration"].integer(), " ", posts[seen]["Status"].text());
        EXPECT_EQ(reported, report);
        EXPECT_FALSE(game.shows("alertText"));
    }
}

TEST_F(ChooseDeck, SendsOnceAndStaysForTheAnswer)
{
    openQuest();
    pick({melon});
    game.hold();
    game.tap("attack");
    game.tap("attack");
    // The indicator might be what stopped the second tap. With it gone, the scene itself has to
    // refuse the third one and the way back.
    activityIndicator.hideAll();
    game.tap("attack");
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), deckScene);
    game.release();
    game.advance(500);
    EXPECT_EQ(game.requests(API_Quest).size(), 1);
    EXPECT_EQ(scenes.currentPath(), replayScene);
}

TEST_F(ChooseDeck, APlayerWhoIsCalledAwayKeepsTheRewardAndIsLeftThere)
{
    openQuest();
    pick({melon, hero});
    const std::int64_t gold = mainPlayer.gold;
    game.hold();
    game.tap("attack");
    // The player leaves while the answer is held back. The reward must still reach him, but the
    // answer must not pull him into the replay.
    scenes.gotoScene("Scenes.Cards");
    game.release();
    game.advance(500);
    EXPECT_EQ(scenes.currentPath(), "Scenes.Cards");
    EXPECT_GT(mainPlayer.gold, gold);
    EXPECT_FALSE(activityIndicator.isShowing());

    openQuest();
    // A newly opened quest is not waiting for anything, so the way back must be open again.
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), homeScene);
}

TEST_F(ChooseDeck, AfterAFailureReloadingFindsWhatTheServerHasDone)
{
    const struct {
        standin::Substitute answer;
        // A refused fight has changed nothing on the server, so reloading finds no more quests
        // than before. With garbage the quest was fought and won and only the answer was
        // unreadable, so reloading finds one more.
        int questsWon;
    } cases[] = {{standin::Refusal{ErrorCode::CardResting}, 0}, {standin::Fault::Garbage, 1}};
    for (const auto& [answer, questsWon] : cases) {
        const int quest = mainPlayer.totalQuests;
        openQuest();
        pick({melon, hero});
        game.answer(API_Quest, answer);
        attack();
        // Until the reload the client keeps its old count in both cases, even where the server has
        // already counted the win.
        EXPECT_EQ(mainPlayer.totalQuests, quest);
        EXPECT_EQ(picker().chosen(), Ids{melon});

        game.tap("Reload");
        EXPECT_TRUE(comesHome(game));
        EXPECT_EQ(mainPlayer.totalQuests, quest + questsWon);
        // The home screen's banners would lie over the next round's cards.
        game.advance(10'000);
    }
}

} // namespace
