#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Endpoints.h"
#include "core/ErrorCode.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/battle/FightScenes.h"
#include "features/cards/SelectableCard.h"
#include "features/chat/MessagePipe.h"
#include "features/livebattle/BattleNews.h"
#include "features/livebattle/LiveBattleEndpoints.h"
#include "features/livebattle/LiveBattleManager.h"
#include "features/navigation/CurrencyCheck.h"
#include "features/navigation/LiveBattleScenes.h"
#include "model/CardUtils.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/TableView.h"
#include "server/LiveBattles.h"
#include "tests/Launch.h"
#include "tests/TestGame.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/ZNButtonView.h"

#include <gtest/gtest.h>

namespace {

constexpr int battleId = 7;
constexpr int enemyId = 900'001;

// Remembers the last wish to keep the screen awake. It starts as false, so a true can come from
// the board alone.
struct SleepyDesktop : Desktop {
    void setKeepAwake(bool keepsAwake) override { isAwake = keepsAwake; }

    bool isAwake = false;
};

class LiveBattleBoard : public testing::Test {
protected:
    LiveBattleBoard()
    {
        // Clears the rest of all cards, so that a test decides for itself which one is resting,
        // and sorts the ids by the two kinds that are played by different rules.
        for (auto& [id, card] : mainPlayer.cards) {
            card.setLastUsageDate(0);
            (card.isPlayersHero() ? heroes : fruits).push_back(id);
        }
    }

    // Elapsed seconds put the start into the past: enter(27) opens a battle that has been running
    // for 27 seconds. It may be called again in one test and then goes on with the same battle
    // object.
    void enter(Seconds elapsed = 0)
    {
        LiveBattle& battle = battleManager.battleWithId(battleId);
        battle.ownerTeamId = mainPlayer.id;
        battle.mainEnemyId = enemyId;
        battle.mainEnemyName = "Kiwi77";
        battleManager.begin(battle, serverNow() - elapsed);
        game.open(LiveBattleParams::scenePath);
        game.advance(100);
    }

    // Scrolls until it can be touched.
    SelectableCard& inHand(int cardId) const
    {
        // Leaves the hand as it is if the card is already in reach; otherwise it tries the rows
        // from the top. Checks that call this may therefore scroll the hand as well.
        auto& scroller = game.get<TableView>("hand.scroller");
        const std::string name = concat("card", cardId);
        for (int row = 0; row < scroller.rowCount() && !game.canReach(name); ++row)
            scroller.scrollToRow(row);
        return game.get<SelectableCard>(name);
    }

    // Tapping works as a switch: a second select() of the same card takes the choice back.
    void select(int cardId)
    {
        inHand(cardId);
        game.tap(concat("card", cardId));
    }

    void play(int cardId)
    {
        select(cardId);
        game.tap("chooseButton");
    }

    // Hands the card over as if the news of it had just come in, without any server. The base is
    // borrowed from one of the player's own fruits, so it is one the game knows.
    void enemyPlays(int cardId, int round, std::int64_t power) const
    {
        takeBattleCard(Json{{"id", battleId},
                            {"owner_team_id", enemyId},
                            {"card_owner_name", "Kiwi77"},
                            {"round", round},
                            {"card", Json{{"id", cardId},
                                          {"base_card_id", mainPlayer.card(fruits[0])->baseId},
                                          {"player_id", enemyId},
                                          {"power", power},
                                          {"last_used_at", 0}}}});
    }

    std::string plate() const { return game.text("powerPlate"); }

    // Members are built before the constructor's body runs, so the player's cards are there when
    // it sorts them.
    TestGame game{{.player = TestGame::Who::Rich}};
    std::vector<int> heroes;
    std::vector<int> fruits;
};

} // namespace

TEST_F(LiveBattleBoard, ACardTakesItsRoundAndHandsOnTheTime)
{
    // Replies are held back throughout, so what the board shows here it shows before the server
    // has agreed.
    game.hold();
    enter(8);
    // With 8 seconds gone 20 are left, so the first round closes 28 seconds after the start.
    EXPECT_EQ(game.text("ownSlot1.clock"), "20");
    play(fruits[0]);
    // A second tap for the same card must send nothing; the count of two requests below includes
    // the one for the next card.
    game.tap("chooseButton");
    game.advance(1000);
    EXPECT_TRUE(game.shows("ownSlot1.card"));
    EXPECT_TRUE(inHand(fruits[0]).isDisabled());
    EXPECT_FALSE(game.shows("ownSlot1.clock"));
    // About 9 seconds have gone and the second round closes at 38, so it has 29 left: the card has
    // passed the unused time of its round on.
    EXPECT_EQ(game.text("ownSlot2.clock"), "29");

    play(fruits[1]);
    const auto sent = game.requests(API_Live_Battle_SetCard);
    ASSERT_EQ(sent.size(), 2);
    EXPECT_EQ(sent[0]["card"].integer(), fruits[0]);
    EXPECT_EQ(sent[0]["round"].integer(), 1);
    EXPECT_EQ(sent[1]["round"].integer(), 2);
}

TEST_F(LiveBattleBoard, TheHandBringsAPlayedCardBeneathItsRound)
{
    // A card from the middle of the hand has others on both sides, so the hand has to move to
    // bring it under its slot. In a hand of 20 these are the cards at 10 and then 11.
    const auto hand = CardUtils::sortCardKeysWithHeroesFirst(CardUtils::freeCards(mainPlayer.cards));
    int round = 0;
    for (const char* language : {"en", "fa"}) {
        Language.setLanguagePrefrence(language);
        enter();
        const int cardId = hand[hand.size() / 2 + round];
        play(cardId);
        game.advance(1500);
        const auto placeOf = [this](const std::string& id) {
            return game.get<DisplayObject>(id).contentBounds().centre().x;
        };
        // The round is raised here, so the second language checks slot 2, the battle having kept
        // its first card.
        EXPECT_NEAR(placeOf(concat("card", cardId)), placeOf(concat("ownSlot", ++round)), 1) << language;
    }
    // Persian, the last language set, runs from right to left, so the first slot lies to the right
    // of the second.
    EXPECT_GT(game.get<DisplayObject>("ownSlot1").x, game.get<DisplayObject>("ownSlot2").x);
}

// No frame runs while the game is put away, so the clocks can't count by frames.
TEST_F(LiveBattleBoard, TheClocksFollowTheServerAlsoAfterASleep)
{
    // The first round closes at 28: not yet missed just after 27, but missed 1.1 seconds later.
    enter(27);
    EXPECT_FALSE(game.shows("ownSlot1.missed"));
    game.advance(1100);
    EXPECT_TRUE(game.shows("ownSlot1.missed"));
    game.send(SystemEvent{SystemEvent::Type::applicationSuspend});
    game.skip(15);
    game.send(SystemEvent{SystemEvent::Type::applicationResume});
    game.advance(300);
    EXPECT_TRUE(game.shows("ownSlot2.missed"));
    // Some 43 seconds have gone. The second round closed at 38 and the third closes at 48, which
    // leaves 5.
    EXPECT_EQ(game.text("ownSlot3.clock"), "5");
}

TEST_F(LiveBattleBoard, ARefusedCardComesBackAndItsRoundIsLost)
{
    enter();
    // The refusal says that the card is resting, so it must come back to the hand with its
    // cooldown showing and not merely enabled.
    game.answer(API_Live_Battle_SetCard,
                standin::Refusal{.text = concat("card ", fruits[0], " is resting and only 40 seconds is passed")});
    play(fruits[0]);
    game.advance(1500);
    EXPECT_FALSE(game.shows("ownSlot1.card"));
    EXPECT_TRUE(game.shows("ownSlot1.missed"));
    EXPECT_FALSE(inHand(fruits[0]).isDisabled());
    EXPECT_TRUE(inHand(fruits[0]).cooldownGroup);
    EXPECT_EQ(plate(), "+0");

    game.hold();
    // The first round isn't given back, so the next card goes to the second.
    play(fruits[1]);
    EXPECT_EQ(game.requests(API_Live_Battle_SetCard).back()["round"].integer(), 2);
}

TEST_F(LiveBattleBoard, OneHeroFightsUnlessHeIsRefused)
{
    ASSERT_GE(heroes.size(), 2);
    enter();
    game.answer(API_Live_Battle_SetCard, standin::Refusal{.text = "no"});
    // Held before the hero is played, so the refusal waits until release() and the state before it
    // can be looked at.
    game.hold();
    play(heroes[0]);
    game.advance(100);
    EXPECT_TRUE(inHand(heroes[1]).isDisabled());
    // A hero goes to round 5 even though the first four are still empty.
    EXPECT_EQ(game.requests(API_Live_Battle_SetCard).back()["round"].integer(), 5);
    game.release();
    game.advance(500);
    EXPECT_FALSE(inHand(heroes[1]).isDisabled());
    EXPECT_TRUE(inHand(heroes[0]).selectable());
}

TEST_F(LiveBattleBoard, ThePlateComparesTheSidesAndTheCardThatIsConsidered)
{
    enter();
    const std::int64_t power = mainPlayer.card(fruits[0])->power;
    select(fruits[0]);
    EXPECT_EQ(plate(), "+" + Language.shortAmount(power));
    select(fruits[0]);
    EXPECT_EQ(plate(), "+0");
    // The same card told twice counts once: -1,500, not -3,000.
    for (int times = 0; times < 2; ++times)
        enemyPlays(5000, 3, 1500);
    game.advance(1000);
    EXPECT_EQ(plate(), "-1,500");
    EXPECT_TRUE(game.shows("enemySlot3.card"));
}

TEST_F(LiveBattleBoard, WithoutAResultThePlayerWaitsAndThenGoesHome)
{
    // The fourth round closes at 58, so nothing more can be played.
    enter(58);
    for (int round = 1; round <= 4; ++round)
        EXPECT_TRUE(game.shows(concat("ownSlot", round, ".missed"))) << round;
    EXPECT_FALSE(game.get<ZNButtonView>("chooseButton").isEnabled());
    EXPECT_FALSE(activityIndicator.isShowing());
    // For some three seconds the board just stands there, and then it shows that it is waiting for
    // the result.
    game.advance(3100);
    EXPECT_TRUE(activityIndicator.isShowing());
    // The player is still in the battle about 87 seconds after the start and has been sent home,
    // with an alert, by about 89.
    game.advance(26'000);
    EXPECT_EQ(scenes.currentPath(), LiveBattleParams::scenePath);
    game.advance(2000);
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
    EXPECT_EQ(scenes.overlayPath(), AlertParams::scenePath);
    EXPECT_FALSE(activityIndicator.isShowing());
}

TEST_F(LiveBattleBoard, ARestingCardIsCooledOffIfThereIsGold)
{
    mainPlayer.card(heroes[0])->setLastUsageDate(serverNow());
    enter();
    const SelectableCard& hero = inHand(heroes[0]);
    select(heroes[0]);
    // A resting card can't be considered, so it adds nothing to the plate.
    EXPECT_EQ(plate(), "+0");
    game.answer(API_CooloffCard, standin::Refusal{ErrorCode::NotEnoughGold});
    game.tap("cooldownViewButton");
    game.advance(1000);
    EXPECT_EQ(scenes.overlayPath(), AlertParams::scenePath);
    // The usual way to more gold would lead out of the battle, so the alert doesn't offer it.
    EXPECT_FALSE(game.shows("Get Gold"));
    game.tap("Done Button");
    game.advance(1000);
    EXPECT_TRUE(hero.cooldownGroup);

    // This refusal counts as good news: the card is cool, so it can be selected afterwards.
    game.answer(API_CooloffCard, standin::Refusal{ErrorCode::CardAlreadyCool});
    game.tap("cooldownViewButton");
    game.advance(1500);
    select(heroes[0]);
    EXPECT_TRUE(hero.selected());
}

TEST_F(LiveBattleBoard, ACoolOffWithoutAnAnswerIsToldAfterTheBattleUnlessALoadComesFirst)
{
    // Loses the answer to a cool-off, so the client can't know whether it was done. Nothing may
    // cover the board while the battle runs.
    const auto coolInVain = [this] {
        mainPlayer.card(heroes[0])->setLastUsageDate(serverNow());
        enter();
        game.answer(API_CooloffCard, standin::Fault::Lost);
        game.tap("cooldownViewButton");
        game.advance(2000);
        EXPECT_FALSE(scenes.overlay());
    };
    coolInVain();
    // Leaving the battle brings out the message that was held back, with the offer to reload.
    scenes.gotoScene(HomeParams{});
    game.advance(500);
    EXPECT_TRUE(game.shows("Reload"));

    coolInVain();
    // A load fetches the true state, so there is nothing left to tell.
    gameLoad.reload();
    ASSERT_TRUE(comesHome(game));
    game.advance(500);
    EXPECT_FALSE(scenes.overlay());
}

TEST_F(LiveBattleBoard, NothingLeadsThePlayerAway)
{
    // The platform owns the object; this pointer is just for looking at it and holds as long as
    // the desktop isn't replaced.
    auto* desktop = new SleepyDesktop;
    platform.desktop.reset(desktop);
    enter();
    EXPECT_TRUE(desktop->isAwake);
    game.pressBack();
    // One more than the player has, so the check must fail, yet with a plain alert and no way to
    // the shop.
    EXPECT_FALSE(checkPlayerCurrency(mainPlayer.gold + 1));
    game.advance(500);
    EXPECT_TRUE(game.shows("OK"));
    EXPECT_FALSE(game.shows("Get Gold"));
    EXPECT_EQ(scenes.currentPath(), LiveBattleParams::scenePath);
    scenes.gotoScene(HomeParams{});
    EXPECT_FALSE(desktop->isAwake);
}

// Against the stand-in server: an opponent who is online defends himself, and a result ends it.
TEST_F(LiveBattleBoard, APlayerFightsFromTheAttackToTheResult)
{
    // The server judges by its own record of the cards, so clearing their rest in the client, as
    // the fixture does, isn't enough here.
    game.changeAccount([](standin::Call&, standin::Account& account) {
        for (auto& [id, card] : account.cards)
            card.lastUsedAt = 0;
    });
    game.server().populate(standin::Others::Active);
    MessagePipe.createHub();
    MessagePipe.initHub();
    game.open(OpponentsParams::scenePath);
    settings.setSettingForKey(Setting::liveBattleIsOn, true);
    game.advance(1000);
    game.tap("Attack Button");
    ASSERT_TRUE(game.advanceUntil([] { return scenes.currentPath() == LiveBattleParams::scenePath; }));

    const LiveBattle& battle = *battleManager.current();
    game.tap("requestHelpButton");
    // The hero goes to the fifth round whenever he is played, so the fruits around him fill the
    // first four and all five are taken.
    for (const int id : {fruits[0], fruits[1], heroes[0], fruits[2], fruits[3]}) {
        play(id);
        game.advance(4000);
    }
    EXPECT_EQ(battle.cardsOf(mainPlayer.id).size(), 5) << "the server has taken them all";
    const std::int64_t power = battle.powerOfSide(true);
    game.tap("Power Attribute");
    game.advance(1000);
    EXPECT_GT(battle.powerOfSide(true), power);

    EXPECT_TRUE(game.advanceUntil([&] { return battle.isFinished; }, 90'000));
    // Stops the test here if nobody came, since the next line reads the first helper.
    ASSERT_FALSE(battle.helpers(true).empty()) << "no mate has come";
    EXPECT_NE(game.text(concat("helper", battle.helpers(true)[0].id, ".power")), "0");
    EXPECT_GT(battle.powerOfSide(false), 0);
    // A negative amount brings its own minus, so just the plus is added: 500 against 2000 gives
    // -1,500, and a draw gives +0.
    EXPECT_EQ(game.text("powerPlate"), (battle.powerOfSide(true) < battle.powerOfSide(false) ? "" : "+") +
                                           Language.shortAmount(battle.powerOfSide(true) - battle.powerOfSide(false)));
    EXPECT_TRUE(game.advanceUntil([] { return scenes.currentPath() == LiveBattleOutcomeParams::scenePath; }, 5000));
}

// ---- A battle goes on while the game is put away, and the server tells its news when it comes back.

namespace {

// Reaches its battle by a real attack, so client and server each have their own record of it to
// compare.
class AwayFromBattle : public testing::Test {
protected:
    AwayFromBattle()
    {
        settings.setSettingForKey(Setting::liveBattleIsOn, true);
        game.server().populate(standin::Others::Active);
        MessagePipe.createHub();
        MessagePipe.initHub();
        game.open(OpponentsParams::scenePath);
        game.advance(1000);
        game.tap("Attack Button");
        game.advanceUntil([] { return scenes.currentPath() == LiveBattleParams::scenePath; });
        game.advance(1000);
    }

    // A copy as the server has it at this moment. Changes to it count after a save().
    standin::LiveBattleRecord record()
    {
        return game.server().database().find<standin::LiveBattleRecord>(battleManager.current()->id).value();
    }

    // Puts the game to sleep, lets the second fighter call for help in the middle of it and wakes
    // the game up. No news reaches the board while it sleeps, so it has to catch up within the
    // last 1.5 seconds.
    void stayAway(Seconds beforeCall, Seconds afterCall)
    {
        game.send(SystemEvent{SystemEvent::Type::applicationSuspend});
        game.skip(beforeCall);
        game.changeAccount([this](standin::Call& call, standin::Account&) {
            auto battle = record();
            standin::callForHelp(call, battle, battle.fighters[1]);
            call.database.save(battle);
        });
        game.skip(afterCall);
        game.send(SystemEvent{SystemEvent::Type::applicationResume});
        game.advance(1500);
    }

    TestGame game{{.player = TestGame::Who::Rich}};
};

} // namespace

TEST_F(AwayFromBattle, FindsTheClockAsTheEnemysCallHasSetIt)
{
    stayAway(5, 30);
    const Seconds end = record().end(Constants);
    // The client's end may lie up to 4 seconds before the server's but not after it, or it would
    // take cards too late.
    EXPECT_LE(battleManager.current()->end(), end);
    EXPECT_GE(battleManager.current()->end(), end - 4);
}

TEST_F(AwayFromBattle, PlaysOnIfThereIsTimeAgain)
{
    game.advance(20'000);
    // At least 65 seconds have gone by the end, more than the 61 after which a battle without a
    // call shows that it is waiting. It is the call that has made time again.
    stayAway(10, 33);
    EXPECT_FALSE(activityIndicator.isShowing());
    EXPECT_TRUE(game.canReach("chooseButton"));
}

TEST_F(AwayFromBattle, SeesTheOutcomeThoughItIsLongOver)
{
    stayAway(20, 200);
    EXPECT_TRUE(game.advanceUntil([] { return scenes.currentPath() == LiveBattleOutcomeParams::scenePath; }));
    // The gold shown must be the server's, with whatever the battle brought or cost.
    EXPECT_EQ(mainPlayer.gold, game.account().gold);
}
