/*
 * Checks what the messages pushed by the server do to the player's tribe, cards, gold, position
 * and battles, and which banner tells of them. Most tests emit a record on MessagePipe.pushed
 * themselves, usually through push(), which gives back the banner's text. The others start the
 * hub, so that the server's own clock or a second scripted player causes the push. In both cases
 * the handlers write to mainPlayer or raise an event, and the tests compare those with the banner,
 * the open scene or the server's account.
 */
#include "core/ClockEvents.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/auction/AuctionEvents.h"
#include "features/battle/FightScenes.h"
#include "features/battle/Opponents.h"
#include "features/chat/MessagePipe.h"
#include "features/livebattle/LiveBattleManager.h"
#include "features/navigation/HomeScenes.h"
#include "features/navigation/TribeScenes.h"
#include "features/payments/PurchaseComponent.h"
#include "features/tribe/TribeCalls.h"
#include "features/tribe/TribeEndpoints.h"
#include "model/GameClock.h"
#include "model/Settings.h"
#include "rules/Buildings.h"
#include "server/Account.h"
#include "tests/Fighting.h"
#include "tests/Launch.h"
#include "tests/OwnedCards.h"
#include "tests/ScriptedBattles.h"
#include "ui/NotificationView.h"
#include "ui/Screen.h"
#include "ui/ShopParams.h"

namespace {

constexpr int rival = 4711;
// Must not be the id of a card that the sample player already has, since the auction tests count
// his cards before and after.
constexpr int lotId = 90'001;
// state() looks at the battle with this id, so the battle records have to use the same one for a
// change to be noticed.
constexpr int battleId = 7;

// The sample player at home, pushed to by the server.
class Pushed : public testing::Test {
protected:
    // While this is off, a push about an opponent's status is ignored, and a test that expects no
    // change would prove nothing.
    Pushed() { settings.saveSetting(Setting::liveBattleIsOn, true); }

    // Gives the banner that tells of it, if there is one, and sends it away.
    std::string push(const Json& record)
    {
        // The handlers run within emit(), so mainPlayer has changed before any time passes. The
        // banner needs the 400 ms to appear. It is then removed, or the next push could be
        // credited with its text.
        MessagePipe.pushed.emit(record);
        game.advance(400);
        const std::string text = game.shows("banner") ? game.text("bannerText") : "";
        dismiss();
        return text;
    }

    void dismiss()
    {
        notifications.removeCurrentNotification(Pace::AtOnce);
        game.advance(100);
    }

    // All that a push may touch.
    static std::string state()
    {
        // Puts everything into one text, so that a single comparison covers it and a failure shows
        // which part differs. A card at work in a building is marked with a "w".
        std::string cards;
        for (const auto& [id, card] : mainPlayer.cards)
            cards += concat(id, card.cardUsedForBuilding ? "w " : " ");
        const LiveBattle& battle = battleManager.battleWithId(battleId);
        const std::string battles =
            concat(battleManager.tickets().size(), ' ', battle.cards().size(), ' ', battle.abilities().size(), ' ',
                   battle.helpers(false).size(), ' ', battle.hasCalledForHelp(rival), battle.isFinished);
        return concat(std::int64_t(mainPlayer.gold), ' ', mainPlayer.tribe ? mainPlayer.tribe->id : 0, ' ',
                      int(mainPlayer.positionInTribe), ' ', mainPlayer.numberOfTrainedPlayers, ' ',
                      mainPlayer.bonusEndTime.value_or(0), ' ', mainPlayer.collection.size(), ' ', scenes.currentPath(),
                      '\n', cards, battles);
    }

    static Json joining()
    {
        // The second card is one that the player doesn't have. It must be left out of the
        // building's cards, not added to them.
        return {{"push_message_type", "tribe_join"},
                {"tribe_permission", 1},
                {"offense_building_assigned_cards", Json::array({{{"id", owned("Apple").id}}, {{"id", 99'999}}})},
                {"tribe", Json{{"id", 77}, {"name", "Peelers"}, {"offense_building_level", 3}}}};
    }

    // The player has sold a card, has bought one, or was outbid.
    static Json deal(const char* kind, int ownerId, int bidderId, int payeeId)
    {
        // The gold is the payee's new balance and not an amount to add: whoever is paid ends up
        // with exactly 777. The payee may be the seller or a bidder who was outbid.
        return {{"push_message_type", kind},
                {"id", 5},
                {"owner_id", ownerId},
                {"max_bidder_id", bidderId},
                {"max_bidder_name", "Plum"},
                {"max_bid", 12'345},
                {"card_id", lotId},
                {"power", 222},
                {"last_bidder_id", payeeId},
                {"last_bidder_gold", 777},
                {"base_card_id", kindOf("Apple", 2).id}};
    }

    void putUpForSale()
    {
        // Has the id that deal() names, and is marked as in use while it is on sale. If a faulty
        // record were carried out halfway, state() would show the card gone or its mark lost.
        mainPlayer.addCard({.id = lotId, .baseId = kindOf("Apple", 2).id, .power = 222});
        mainPlayer.card(lotId)->cardUsedForBuilding = true;
    }

    TestGame game{HomeParams::scenePath};
    // Read after the game above has been built, because that is what loads the player.
    const int own = mainPlayer.id;
};

} // namespace

TEST_F(Pushed, ARecordThatLacksSomethingChangesNothing)
{
    // Pairs a complete record with the keys that it can't do without. A key that is in a record
    // but not in its list, such as text_fa or the tribe of a tribe_join, isn't tried here.
    const struct {
        Json record;
        std::vector<const char*> required;
    } kinds[] = {
        {{{"push_message_type", "tribe_player_status"}, {"player_id", rival}, {"player_name", "Plum"}, {"status", 1}},
         {"player_id", "player_name", "status"}},
        {joining(), {"tribe_permission"}},
        {deal("auction_bid", own, rival, 0), {"owner_id", "max_bidder_id", "max_bidder_name", "base_card_id"}},
        {deal("auction_bid", rival, rival + 1, own), {"last_bidder_gold", "base_card_id"}},
        {deal("auction_sold", rival, own, 0), {"owner_id", "max_bidder_id", "card_id", "power", "base_card_id"}},
        {deal("auction_sold", own, rival, own), {"owner_id", "max_bidder_id", "card_id", "last_bidder_gold"}},
        {{{"push_message_type", "system_message"}, {"text_en", "Hi"}, {"text_fa", "Salam"}}, {"text_en"}},
        {{{"push_message_type", "debug_mode"}, {"enabled", false}}, {"enabled"}},
        {{{"push_message_type", "bonus_time"}, {"status", 1}, {"time_length", 1800}}, {"status", "time_length"}},
        {{{"push_message_type", "trainee_trained"}, {"trainee_name", "Plum"}, {"time_length", 7200}},
         {"trainee_name", "time_length"}},
        {{{"push_message_type", "player_status"}, {"player_id", rival}, {"status", 2}}, {"player_id", "status"}},
        {{{"push_message_type", "battle_request"},
          {"battle_id", battleId},
          {"attacker_id", rival},
          {"attacker_name", "Plum"}},
         {"battle_id", "attacker_id", "attacker_name"}},
        {{{"push_message_type", "battle_help"},
          {"id", battleId},
          {"help_owner_id", rival},
          {"help_owner_tribe_id", mainPlayer.tribe->id},
          {"attacker_id", rival},
          {"attacker_name", "Plum"},
          {"defender_id", rival + 1},
          {"defender_name", "Fig"}},
         {"id", "help_owner_id", "attacker_id", "attacker_name", "defender_id", "defender_name"}},
        {{{"push_message_type", "battle_join"},
          {"id", battleId},
          {"player_id", rival},
          {"player_name", "Plum"},
          {"owner_team_id", rival}},
         {"id", "player_id", "player_name", "owner_team_id"}},
        {{{"push_message_type", "battle_update"},
          {"id", battleId},
          {"card", Json{{"id", 5}, {"player_id", rival}, {"base_card_id", kindOf("Apple", 2).id}}},
          {"card_owner_name", "Plum"},
          {"owner_team_id", rival},
          {"round", 1}},
         {"id", "card", "card_owner_name", "owner_team_id", "round"}},
        {{{"push_message_type", "battle_hero_ability"},
          {"id", battleId},
          {"hero_owner_id", rival},
          {"owner_team_id", rival},
          {"ability_type", 1},
          {"hero_benefits_info", Json{{"power_benefit", 40}}}},
         {"id", "hero_owner_id", "owner_team_id", "ability_type", "hero_benefits_info"}},
        {{{"push_message_type", "battle_finished"},
          {"id", battleId},
          {"players_info", Json{{concat(own), Json{{"owner_team_id", own}, {"gold", 5}}}}},
          {"result", Json{{"winner_id", own}, {"loser_id", rival}}}},
         {"id", "players_info", "result"}},
        {{{"push_message_type", "nonsense"}}, {"push_message_type"}},
    };
    putUpForSale();
    // Taken once, after the card has been added. Every later push is compared with this same
    // state, so changes can't add up unnoticed.
    const std::string before = state();
    for (const auto& [record, required] : kinds) {
        const std::string kind = record["push_message_type"].text();
        for (const char* key : required) {
            // An empty value, a list and an object stand in turn for the key's real value. With
            // its three keys, tribe_player_status alone gives nine pushes.
            for (const Json& value : {Json(), Json::array({"?"}), Json::object()}) {
                // Works on a copy, so the other keys are intact for the next try. A handler has to
                // read everything before it changes anything: a bid without a usable base_card_id
                // must not have set the gold to 777 already.
                EXPECT_EQ(push(Json(record).set(key, value)), "") << kind << ' ' << key;
                EXPECT_EQ(state(), before) << kind << ' ' << key;
            }
        }
        // A number of the right type can still name no kind of card, and that must change nothing
        // either.
        if (record.has("base_card_id")) {
            EXPECT_EQ(push(Json(record).set("base_card_id", 99'999)), "") << kind;
            EXPECT_EQ(state(), before) << kind;
        }
    }
}

TEST_F(Pushed, WhatIsToldDuringALoadOutlastsItsReply)
{
    // Keeps the reply back, so that the three pushes arrive between the request and its answer.
    // The server's account knows nothing of them, so the reply still has the player in his tribe
    // and without the card he won.
    game.hold();
    launcher.reload();
    game.advance(1000);
    ASSERT_TRUE(launcher.isAtWork());
    push(deal("auction_sold", rival, own, 0));
    push(deal("auction_bid", rival, rival + 1, own));
    push({{"push_message_type", "tribe_kick"}});
    game.release();
    ASSERT_TRUE(comesHome(game));
    // The won card and the kick have to survive the reply, which would otherwise undo both. The
    // refund of 777 must not, and the gold is the one in the reply.
    EXPECT_TRUE(mainPlayer.card(lotId));
    EXPECT_FALSE(mainPlayer.isInTribe());
    EXPECT_EQ(mainPlayer.gold, game.account().gold) << "the reply is dated, and the refund isn't";
}

TEST_F(Pushed, ATribeTakesThePlayerInAndPutsHimOut)
{
    const std::string formerRoom = MessagePipe.room();
    UserCard& formerWorker = owned("Watermelon");
    // Gives the former tribe a card at work, to show that a change of tribe sets it free.
    mainPlayer.tribe->buildings.defense.assignedCards = {formerWorker.id};
    formerWorker.cardUsedForBuilding = true;

    EXPECT_EQ(push(joining()), "You're in! Welcome to Peelers.");
    EXPECT_EQ(mainPlayer.positionInTribe, TribePosition::Member);
    EXPECT_EQ(mainPlayer.tribe->buildings.offense.level, 3);
    EXPECT_EQ(mainPlayer.tribe->buildings.offense.assignedCards, std::vector{owned("Apple").id});
    EXPECT_TRUE(owned("Apple").cardUsedForBuilding);
    EXPECT_FALSE(formerWorker.cardUsedForBuilding);
    // Being out of the building doesn't make the card ready at once: it still has to rest.
    EXPECT_TRUE(formerWorker.isUnavailable());
    EXPECT_NE(MessagePipe.room(), formerRoom);
    // A second join for the same tribe only changes the position, without a banner. Permission 1
    // makes a member, 2 an elder and 3 the chief.
    EXPECT_EQ(push(joining().set("tribe_permission", 3)), "") << "he is there already";
    EXPECT_EQ(mainPlayer.positionInTribe, TribePosition::Chief);
    // Without a tribe in the record, the present one is kept.
    push({{"push_message_type", "tribe_join"}, {"tribe_permission", 2}});
    EXPECT_EQ(mainPlayer.positionInTribe, TribePosition::Elder);

    const Json kick{{"push_message_type", "tribe_kick"}};
    EXPECT_EQ(push(kick), Language["You have been kicked form the tribe!"]);
    EXPECT_FALSE(mainPlayer.tribe);
    EXPECT_FALSE(owned("Apple").cardUsedForBuilding);
    // The second kick finds no tribe to leave, so it shows nothing.
    EXPECT_EQ(push(kick), "");
}

namespace {

// The player is a member, and his mate the chief.
struct TribeNews : Pushed {
    TribeNews()
    {
        // Plays a second account on the same server, which is moved into the player's tribe as its
        // chief.
        mate.load(game.server().settings().key("secondSamplePlayer"));
        mate.changeAccount([this](standin::Call&, standin::Account& account) {
            account.tribeId = game.account().tribeId;
            account.position = TribePosition::Chief;
        });
        game.changeAccount([](standin::Call& call, standin::Account& account) {
            // As a member the player can be promoted and can inherit the lead. Having just used
            // all his cards, he has rests running that an upgrade can shorten.
            account.position = TribePosition::Member;
            for (auto& [id, card] : account.cards)
                card.lastUsedAt = call.now;
        });
        // The changes above were made on the server, and the game learns of them by loading again.
        game.load();
        gameClock.startCooldownTimer();
        MessagePipe.createHub();
        MessagePipe.initHub();
        game.advance(1000);
        // Keeps the last record, so that a test can send it again once it no longer applies.
        MessagePipe.pushed.connect(stage.life, [this](const Json& record) { latest = record; });
    }

    void mateSends(const char* path, const Json& body = Json::object())
    {
        // A failed ASSERT leaves this helper but not the test that called it, and the wait below
        // is then skipped.
        ASSERT_TRUE(mate.post(path, body)["status"].boolean()) << path;
        game.advance(1500);
    }

    standin::ScriptedPlayer mate{game.server()};
    Json latest;
};

} // namespace

TEST_F(TribeNews, CardsRestForLessOnceAMateHasUpgradedTheBuilding)
{
    // The donation comes before the upgrade, which is paid from the tribe's gold.
    mateSends(API_Donate, {{"gold", 500'000}});
    mateSends(API_UpgradeBuilding,
              {{"type", Buildings::typeCode(BuildingType::cooldown)}, {"tribe_id", mainPlayer.tribe->id}});
    // Changes nothing, but gives access to the server's own figures. The game works out each
    // card's rest by itself and may differ from them by 2 seconds.
    game.changeAccount([](standin::Call& call, standin::Account& account) {
        EXPECT_EQ(mainPlayer.tribe->gold, account.tribe(call)->gold);
        for (const auto& [id, card] : account.cards)
            EXPECT_NEAR(mainPlayer.card(id)->cooldownRemaining(), account.cooldownOf(call, card), 2);
    });

    // He leaves the tribe in the game alone, and then its last news arrives late. That must not
    // bring the tribe back.
    mainPlayer.changeTribe({}, TribePosition::None);
    push(latest);
    EXPECT_FALSE(mainPlayer.tribe) << "he had just left";
}

TEST_F(TribeNews, TheNextVisitToTheTribeOffersWhatANewPositionAllows)
{
    // Goes home first so that the tribe's screen is opened anew, since the tabs follow the
    // position held at that moment. They are numbered from 1, and the first number without a
    // button ends the count.
    const auto countTabs = [this] {
        game.open(HomeParams::scenePath);
        game.open(TribeManagerParams::scenePath);
        game.advance(500);
        int tabs = 0;
        while (Screen::current()->bar->button(tabs + 1))
            ++tabs;
        return tabs;
    };
    // An elder has 3 tabs, a member 2 and the chief 4.
    mateSends(API_PromoteUser, {{"member_id", own}});
    EXPECT_EQ(countTabs(), 3);
    mateSends(API_DemoteUser, {{"member_id", own}});
    EXPECT_EQ(countTabs(), 2);
    mateSends(API_LeaveTribe);
    EXPECT_EQ(countTabs(), 4) << "he has inherited the lead";

    // He is now in tribe 77 as a plain member. The record sent again tells of his lead in the
    // former tribe and must not make him chief here.
    push(joining());
    push(latest);
    EXPECT_EQ(mainPlayer.positionInTribe, TribePosition::Member) << "that was in his former tribe";
}

TEST_F(Pushed, MatesAndOpponentsComeAndGo)
{
    std::string heard;
    tribeEvents.changePlayerStatus.connect(stage.life,
                                           [&](int id, int status) { heard += concat(id, ':', status, ' '); });
    const auto tell = [this](const char* kind, int id, int status) {
        return push({{"push_message_type", kind}, {"player_id", id}, {"player_name", "Plum"}, {"status", status}});
    };
    EXPECT_EQ(tell("tribe_player_status", rival, 1), "Plum");
    EXPECT_EQ(tell("tribe_player_status", rival, 0), "");
    // News about the player himself is dropped entirely: it shows no banner and isn't in the list
    // of events below.
    EXPECT_EQ(tell("tribe_player_status", own, 1), "");
    EXPECT_EQ(heard, concat(rival, ":1 ", rival, ":0 "));

    std::vector<Opponent::Status> statuses;
    opponents.statusChanged.connect(stage.life, [&](int, Opponent::Status status) { statuses.push_back(status); });
    opponents.fetchBattleOpponent({}, {});
    game.advance(100);
    tell("player_status", rival, 2);
    // From here on the status is ignored, so the list holds the one entry from before.
    settings.saveSetting(Setting::liveBattleIsOn, false);
    tell("player_status", rival, 1);
    EXPECT_EQ(statuses, std::vector{Opponent::Status::busy});
}

TEST_F(Pushed, ABidBringsBackTheGoldOfWhoeverIsOutbid)
{
    int lots = 0;
    // Adds up ids instead of counting. Each record has id 5, so 5 means that one lot was passed
    // on, and 10 that two were.
    auctionEvents.auctionBid.connect(stage.life, [&](const Json& lot) { lots += lot["id"].integer(); });
    const auto gold = mainPlayer.gold;
    EXPECT_EQ(push(deal("auction_bid", own, rival, rival + 1)), "Plum has bid on one of your cards!");
    // The player's own bid needs no banner. Someone else is paid here, so his gold stays as it
    // was.
    EXPECT_EQ(push(deal("auction_bid", rival, own, rival + 1)), "");
    EXPECT_EQ(mainPlayer.gold, gold);
    EXPECT_EQ(lots, 5);

    // Sent without push(), which would have removed the banner that is tapped below. The gold is
    // right at once, before any time has passed.
    MessagePipe.pushed.emit(deal("auction_bid", rival, rival + 1, own));
    EXPECT_EQ(mainPlayer.gold, 777);
    game.advance(400);
    EXPECT_EQ(lots, 10);
    game.tap("bannerButton");
    EXPECT_EQ(scenes.currentPath(), ShopParams::scenePath);
    EXPECT_EQ(Screen::current()->bar->selectedTab(), ShopParams::auctionTab);
}

TEST_F(Pushed, AClosedLotChangesHandsOnce)
{
    const auto cards = mainPlayer.cards.size();
    // With a boost running, the 222 in the record has to be kept as the plain power, and the power
    // in use must be higher.
    mainPlayer.powerBoost = Boost{24, serverNow()};
    const Json won = deal("auction_sold", rival, own, rival);
    EXPECT_TRUE(push(won).starts_with("You won the auction!"));
    EXPECT_EQ(mainPlayer.cards.size(), cards + 1);
    EXPECT_EQ(mainPlayer.card(lotId)->unboostedPower(), 222);
    EXPECT_GT(mainPlayer.card(lotId)->power, 222);
    EXPECT_TRUE(mainPlayer.isSeenCardWithId(kindOf("Apple", 2).id));
    // Marks the card as just used. If the same message were to add it again, the fresh card would
    // be ready and the use forgotten.
    mainPlayer.card(lotId)->setLastUsageDate(serverNow());
    push(won);
    EXPECT_TRUE(mainPlayer.card(lotId)->isUnavailable()) << "it was added again";

    mainPlayer.card(lotId)->cardUsedForBuilding = true;
    // A bidder with id 0 means that there was none. The card stays with its owner and is no longer
    // held back for the sale.
    EXPECT_TRUE(push(deal("auction_sold", own, 0, 0)).starts_with("Nobody bid"));
    EXPECT_FALSE(mainPlayer.card(lotId)->cardUsedForBuilding);

    // This time there is a buyer: the card goes, which brings the count back to where it began,
    // and the gold becomes the 777 of the record.
    const Json sold = deal("auction_sold", own, rival, own);
    EXPECT_EQ(push(sold), concat("Sold! Plum bought your ", kindOf("Apple", 2).name, " for 12,345 gold."));
    EXPECT_EQ(mainPlayer.gold, 777);
    EXPECT_EQ(mainPlayer.cards.size(), cards);

    // Set to 0 because it is 777 already, and the next check would pass even if the push did
    // nothing.
    mainPlayer.gold = 0;
    EXPECT_TRUE(push(deal("auction_sold", rival, rival + 1, own)).starts_with("The auction is over"));
    EXPECT_EQ(mainPlayer.gold, 777);
}

// He hears of it at a start, while the daily reward still lies above the loading screen.
TEST_F(Pushed, ACardThatWasWonMeanwhileShowsAboveTheHomeScreen)
{
    // A day later the next daily reward is due, and its overlay opens during the reload.
    game.skip(day);
    launcher.reload();
    ASSERT_TRUE(game.advanceUntil([] { return scenes.overlayPath() == "Scenes.DailyRewardsOverlay"; }));
    // Sent without push(), so that the banner stays and can be tapped.
    MessagePipe.pushed.emit(deal("auction_sold", rival, own, rival));
    game.advance(400);
    game.tap("bannerButton");
    // The card has to open above the home screen, not above the loading screen that was there when
    // the message came.
    EXPECT_EQ(scenes.overlayPath(), "Scenes.CardOverlay");
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
}

TEST_F(Pushed, TheServerTellsAllWhenTheGoldenHourBeginsAndEnds)
{
    MessagePipe.createHub();
    MessagePipe.initHub();
    game.advance(1000);
    const auto hearNext = [this](Seconds pause) {
        // Jumps to two seconds before the moment and plays the next three, so the banner is read
        // about a second after it was sent.
        game.skip(pause - 2);
        game.advance(3000);
        return std::string(game.text("bannerText"));
    };
    // It is nine in the morning.
    EXPECT_EQ(hearNext(12 * 3600), "Golden Hour! Double rewards for 1 hour.");
    // Some of the hour has passed by the time it is read, hence the margin of 3 seconds.
    EXPECT_NEAR(mainPlayer.bonusRemainingTime(), 3600, 3);
    // Clears the first banner, so that the text read next belongs to the second one.
    dismiss();
    EXPECT_EQ(hearNext(3600), Language["End Bonus Time"]);
    EXPECT_EQ(mainPlayer.bonusRemainingTime(), 0);
}

TEST_F(Pushed, ATraineeFinishesAndTheServerHasNews)
{
    const int trained = mainPlayer.numberOfTrainedPlayers;
    EXPECT_NE(push({{"push_message_type", "trainee_trained"}, {"trainee_name", "Plum"}, {"time_length", 7200}}), "");
    EXPECT_EQ(mainPlayer.numberOfTrainedPlayers, trained + 1);

    // Carries both languages, and the banner shows the one that the game is set to.
    const Json notice{{"push_message_type", "system_message"}, {"text_en", "Hi"}, {"text_fa", "Salam"}};
    EXPECT_EQ(push(notice), "Hi");
}

// Otherwise the shop calls him poor, or shows gold that he can't spend.
TEST_F(Pushed, HisGoldIsRightAfterAThiefAndAFriendAlsoIfHeWasAwayForAMoment)
{
    MessagePipe.createHub();
    MessagePipe.initHub();
    game.advance(1000);
    standin::ScriptedPlayer thief(game.server()), guest(game.server());
    thief.load(game.server().settings().key("secondSamplePlayer"));
    thief.changeAccount([](standin::Call&, standin::Account& account) {
        // Makes the thief strong enough to win, as an attack without loot would leave nothing to
        // check.
        for (auto& [id, card] : account.cards)
            card.power *= 50;
    });
    standin::listOf(thief);
    const std::int64_t loot = standin::attack(thief, own)["gold_added"].int64();
    // The attack is over on the server, but the game hasn't been advanced since. This is therefore
    // still the gold from before the loss.
    const std::int64_t gold = mainPlayer.gold;
    game.advance(500);
    EXPECT_GT(loot, 0);
    EXPECT_EQ(mainPlayer.gold, gold - loot);
    EXPECT_FALSE(game.shows("banner")) << "the inbox tells of it";

    // What happens from here on reaches the game only when it resumes.
    game.send(SystemEvent{SystemEvent::Type::applicationSuspend});
    // The first load, without a key, makes a new account. The second one returns to it with the
    // key it was given and hands in the player's invitation.
    const Json key = guest.load()["restore_key"];
    guest.post(API_LoadPath, {{"restore_key", key}, {"invitation_ticket", mainPlayer.inviteKey}});
    // He spends some of it on another device.
    game.changeAccount([](standin::Call&, standin::Account& account) { account.gold -= 300; });
    game.skip(20);
    game.send(SystemEvent{SystemEvent::Type::applicationResume});
    game.advance(1000);
    EXPECT_TRUE(game.text("bannerText").starts_with("A friend has used your invite code"));
    // Both changes made while he was away have to be caught up with: 5,000 for the invitation,
    // less the 300 spent elsewhere.
    EXPECT_EQ(mainPlayer.gold, gold - loot + 5'000 - 300);
}

TEST_F(Pushed, NoBannerLeadsOffAReplayOrBackToOne)
{
    game.open(BattleAnimationParams::scenePath, scenes.row(BattleAnimationParams::scenePath)->sampleParams());
    // This banner normally leads to the help screen, but during a replay it comes without its
    // button.
    MessagePipe.pushed.emit({{"push_message_type", "bonus_time"}, {"status", 1}, {"time_length", 1800}});
    game.advance(500);
    EXPECT_TRUE(game.shows("banner"));
    EXPECT_FALSE(game.shows("bannerButton"));

    // Once the outcome is there, the way is free.
    game.tap("arena");
    game.advance(500);
    game.tap("bannerButton");
    ASSERT_EQ(scenes.currentPath(), HelpParams::scenePath);
    // Back must lead home and not into the replay, which is over.
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
}

TEST_F(Pushed, TheEndOfALeagueWaitsForWhatThePlayerIsDoing)
{
    gameClock.startCooldownTimer();
    // Waits up to 2500 ms and stops as soon as a load begins.
    const auto reloads = [this] { return game.advanceUntil([] { return playerLoader.isLoading(); }, 2500); };
    const Json end{{"push_message_type", "league_ended"}};
    {
        // Holds off the reload as a running payment would, until the end of this block.
        const auto payment = SKComponent.holdNotLoading();
        // Sent just once. The wish to reload has to outlast each of the hindrances that follow:
        // the payment, the choice of a deck, an overlay and a call to battle.
        MessagePipe.pushed.emit(end);
        EXPECT_FALSE(reloads());
    }
    game.open(ChooseDeckParams::scenePath, ChooseDeckParams{.mode = OperationType::quest});
    EXPECT_FALSE(reloads());
    scenes.gotoScene(HomeParams{});
    scenes.showOverlay("Scenes.SettingsOverlay");
    EXPECT_FALSE(reloads());
    scenes.hideOverlay();
    // An open call to battle also keeps the reload waiting. Skipping the time allowed for
    // answering lets it lapse, and nothing is in the way any more.
    battleManager.addTicket({.battleId = battleId, .callerId = rival, .callerName = "Plum"});
    EXPECT_FALSE(reloads());
    game.skip(Constants.LIVE_BATTLE_CHOOSE_TIMEOUT);
    EXPECT_TRUE(reloads());
    EXPECT_TRUE(comesHome(game));
    // One message gives one reload. Were the wish not cleared, the game would load again and
    // again.
    EXPECT_FALSE(reloads());
}
