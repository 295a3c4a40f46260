#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/Network.h"
#include "core/ServerTime.h"
#include "features/account/AccountCalls.h"
#include "features/account/AccountEndpoints.h"
#include "features/collection/CardCollection.h"
#include "features/heroes/HeroSaver.h"
#include "features/home/HomeCalls.h"
#include "features/home/HomeEndpoints.h"
#include "features/rewards/RewardCalls.h"
#include "features/rewards/RewardEndpoints.h"
#include "features/tribe/TribeCalls.h"
#include "model/AchievementManager.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Digest.h"
#include "server/Account.h"
#include "tests/Launch.h"
#include "tests/OwnedCards.h"

// The player's calls against the stand-in server's side of them.

using namespace standin;
using namespace ErrorCode;
using enum BuildingType;

namespace {

constexpr int success = 0;
// Stands for a failure without an error code, as when the client can't use an answer.
constexpr int noCode = -1;

class PlayerCalls : public testing::Test {
protected:
    // Runs a call to its end, and gives its error code. Exactly one of its callbacks must run.
    int outcome(const std::function<void(Action, FailureCallback)>& call)
    {
        // Both callbacks write to one list, so the size check catches a call that runs both, or
        // one of them twice. If neither ran, at(0) throws. The callbacks refer to this local list,
        // so the answer has to come within the 100 that the game advances.
        std::vector<int> codes;
        call([&] { codes.push_back(success); },
             [&](const Failure& why) { codes.push_back(why.code.value_or(noCode)); });
        game.advance(100);
        EXPECT_EQ(codes.size(), 1U);
        return codes.at(0);
    }

    // For what the client's own calls would never send. A success leaves its data in `reply`.
    int post(const char* path, const Json& body = {})
    {
        // done is copied, because the reply comes after this lambda has returned. After a failure,
        // reply still holds the data of the last success.
        return outcome([&](Action done, FailureCallback fail) {
            network.request({.path = path, .body = body, .onFailure = fail, .onReply = [=, this](const Json& data) {
                                 reply = data;
                                 done();
                             }});
        });
    }

    // A success callback that keeps its argument.
    template <class T>
    static auto into(T& result, Action done)
    {
        // result is kept by reference and has to outlive the call. It is set before done runs, so
        // whoever is told of the success can already read it.
        return [&result, done](const T& value) {
            result = value;
            done();
        };
    }

    std::int64_t collect()
    {
        // A callback that never ran leaves -1, which can't be mistaken for a yield of 0.
        std::int64_t collected = -1;
        EXPECT_EQ(outcome([&](auto done, auto fail) { collectGold(into(collected, done), fail); }), success);
        return collected;
    }

    int assign(int type, const std::vector<int>& ids)
    {
        // The ids travel as text: a string that holds a JSON list, inside the JSON body.
        return post(API_AssignCards, {{"type", type}, {"cards", Json::from(ids).dump()}});
    }

    int upgrade(BuildingType type)
    {
        return outcome([&](auto done, auto fail) { mainPlayer.building(type)->upgrade(done, fail); });
    }

    int rename(const std::string& name)
    {
        return outcome([&](auto done, auto fail) { sendUserNameToServer(name, into(named, done), fail); });
    }

    void becomeNewPlayer()
    {
        // The device must be forgotten first, or load would bring back the player it already has.
        becomeUnknownDevice();
        game.load();
    }

    TestGame game{{.player = TestGame::Who::Rich}};
    Json reply;
    NameResult named;
};

} // namespace

TEST_F(PlayerCalls, TheMineYieldsByTheHourUpToItsStorage)
{
    const std::int64_t before = mainPlayer.gold;
    const std::int64_t first = collect();
    EXPECT_EQ(std::tuple(mainPlayer.previousGoldAmount, mainPlayer.gold, mainPlayer.lastGoldCollectAt),
              std::tuple(before, before + first, serverNow()));
    EXPECT_EQ(collect(), 0);
    game.skip(7 * hour);
    // Seven hours yield half of the first collection, so that one was worth about 14 hours of
    // digging. The 2 allows for rounding.
    EXPECT_NEAR(collect(), first / 2, 2);
    game.skip(1000 * hour);
    // 1000 hours are far more than the storage holds, so the yield stops at the level's limit.
    EXPECT_EQ(collect(), mainPlayer.goldBuilding->benefitFromLevel());
}

TEST_F(PlayerCalls, NewWorkersDigFromWhenTheyComeAndThoseWhoLeaveRest)
{
    collect();
    game.skip(hour);
    const std::int64_t oneHour = collect();
    game.skip(hour);
    const std::vector<int> old = mainPlayer.goldBuilding->assignedCards;
    // The crew changes when an hour has passed uncollected. That hour still counts at the old
    // crew's rate, so the next collection gives oneHour again, and the new card shows only in the
    // hour after it.
    ASSERT_EQ(assign(1001, {old[0], ownedCard("Watermelon", 7).id}), success);
    // The card that leaves comes back with the present time as its last use, so its rest begins
    // now.
    EXPECT_EQ(reply["removed_cards"], Json::array({{{"id", old[1]}, {"last_used_at", serverNow()}}}));
    EXPECT_NEAR(collect(), oneHour, 2);
    game.skip(hour);
    EXPECT_GT(collect(), 2 * oneHour);
}

TEST_F(PlayerCalls, OnlyFreeAndRestedCardsOfOnesOwnCanBePutToWork)
{
    const int free = ownedCard("Almond", 1).id;
    // Each row holds a building type, the cards and the expected code. The rows run in order on
    // one account: free can still go to 1002 only because the rows before it were refused whole.
    // An empty list is a valid assignment.
    const std::tuple<int, std::vector<int>, int> cases[] = {
        {1001, {99999}, CardNotFound},
        {1001, {ownedCard("Garlic", 4).id}, CardInBuilding},
        {1001, {ownedCard("Fig", 6).id}, CardResting},
        {1001, {free, free}, Inconsistency},
        {1001, {free, free + 1, free + 2, free + 3}, NoRoomForCards},
        {1004, {free}, NoRoomForCards},
        {0, {free}, Inconsistency},
        {1002, {free}, success},
        {1003, {}, success},
    };
    for (const auto& [type, ids, code] : cases)
        EXPECT_EQ(assign(type, ids), code) << type << Json::from(ids).dump();
    // Loaded anew, to see that the refused rows left the mine's two cards where they were on the
    // server too.
    game.load();
    EXPECT_EQ(mainPlayer.building(gold)->assignedCards.size(), 2U);
    EXPECT_EQ(mainPlayer.building(offensive)->assignedCards, std::vector{free});

    becomeNewPlayer();
    EXPECT_EQ(assign(1002, {}), NotInTribe);
    // Leaves the new player no more free cards than a deck needs, so putting two of them to work
    // would break up the deck.
    game.changeAccount([](Call&, Account& account) {
        while (account.freeCardCount() > Account::deckSize)
            account.cards.erase(account.cards.begin());
    });
    EXPECT_EQ(assign(1001, {ownedCard("Carrot", 3).id, ownedCard("Kiwi", 1).id}), TooFewCardsLeft);
}

TEST_F(PlayerCalls, AnUpgradeIsPaidByWhoeverOwnsTheBuilding)
{
    const std::int64_t own = mainPlayer.gold;
    EXPECT_EQ(upgrade(bank), success);
    // The level sent is the one to reach, not the present one: the bank stands at 4 afterwards.
    EXPECT_EQ(game.requests(API_UpgradeBuilding)[0],
              (Json{{"type", 1007}, {"level", 4}, {"tribe_id", mainPlayer.tribe->id}}));
    EXPECT_EQ(upgrade(defensive), success);
    // Each purse pays for its own: the bank costs the player 30'000, and the tribe's upgrade
    // leaves the player's gold alone. The 90'000 left in the chest don't cover the next level.
    EXPECT_EQ(std::tuple(mainPlayer.gold, mainPlayer.tribe->gold), std::tuple(own - 30'000, 90'000));
    EXPECT_EQ(upgrade(defensive), TribeLacksGold);
    EXPECT_EQ(post(API_UpgradeBuilding, {{"type", 1004}, {"tribe_id", 999}}), NotInTribe);

    game.changeAccount([](Call&, Account& account) {
        account.gold = 99'999;
        account.mine.level = 8;
    });
    EXPECT_EQ(upgrade(bank), NotEnoughGold);
    EXPECT_EQ(post(API_UpgradeBuilding, {{"type", 1001}}), BuildingAtTopLevel);
    // The first pass looks at what the client holds after the refusals, the second at what the
    // server sends on loading.
    for (int pass = 0; pass < 2; ++pass, game.load())
        EXPECT_EQ(std::pair(mainPlayer.building(bank)->level, mainPlayer.building(defensive)->level), std::pair(4, 4));
}

TEST_F(PlayerCalls, ATribePaysOnceForALevelThatTwoOfItsMembersAskFor)
{
    // A copy, because the cost of the old level is needed after the building has moved on to the
    // next.
    const Building before = *mainPlayer.building(defensive);
    const std::int64_t chest = mainPlayer.tribe->gold;
    // A mate's, of which this player hears nothing.
    ASSERT_EQ(post(API_UpgradeBuilding, {{"type", 1003}, {"tribe_id", mainPlayer.tribe->id}}), success);
    // The client still knows the old level and asks for the one that is already bought. The server
    // answers with success and takes no more gold, so the chest falls by one upgrade and not by
    // two.
    EXPECT_EQ(upgrade(defensive), success);
    EXPECT_EQ(std::tuple(mainPlayer.building(defensive)->level, mainPlayer.tribe->gold),
              std::tuple(before.level + 1, chest - *before.upgradeCost()));
}

TEST_F(PlayerCalls, TheAnswerToAnUpgradeFindsNoHarmInATribeThatHasGone)
{
    const auto leaveMeanwhile = [](auto done, auto fail) {
        // The request is on its way when the tribe is replaced, so the answer finds neither the
        // tribe nor the building that it is about. It must not write to the new tribe, whose level
        // and gold stay 0.
        mainPlayer.building(cooldown)->upgrade(done, fail);
        mainPlayer.tribe = Tribe{.id = 999};
    };
    EXPECT_EQ(outcome(leaveMeanwhile), success);
    EXPECT_EQ(std::tuple(mainPlayer.building(cooldown)->level, mainPlayer.tribe->gold), std::tuple(0, 0L));
}

TEST_F(PlayerCalls, TheBankTakesItsWageOnTheWayInAndGivesOnlyWhatIsThere)
{
    const std::int64_t before = mainPlayer.gold;
    ASSERT_EQ(post(API_DepositToBank), success);
    // The balance is higher than what the player paid, so the bank held some gold before. At
    // 75'000 it is full, and a second deposit is refused.
    EXPECT_EQ(reply, (Json{{"player_gold", before - 47'253}, {"bank_account_balance", 75'000}}));
    EXPECT_EQ(post(API_DepositToBank), BankFull);

    // Nothing, less than nothing, a fraction, a word and no value at all are bad amounts. 75'001
    // is a proper amount, but one more than there is.
    for (const Json& amount : {Json(0), Json(-5), Json(1.5), Json("lots"), Json()})
        EXPECT_EQ(post(API_WithdrawFromBank, {{"amount", amount}}), BadAmount) << amount.dump();
    EXPECT_EQ(post(API_WithdrawFromBank, {{"amount", 75'001}}), NotEnoughInBank);
    EXPECT_EQ(outcome([](auto done, auto fail) { withdrawFromBank(75'000, done, fail); }), success);
    // The way out costs nothing: the full 75'000 arrive, which leaves the player 27'747 above the
    // start.
    EXPECT_EQ(std::tuple(mainPlayer.gold, mainPlayer.bankBuilding->gold), std::tuple(before - 47'253 + 75'000, 0L));
}

TEST_F(PlayerCalls, AnOlderAnswerThatComesLateLeavesTheGoldAsItIs)
{
    // The upgrade's answer is held back, so the deposit, sent 1000 later, is answered first. When
    // the late one arrives, its gold is out of date and must be passed over, but its level is
    // still news and must be taken.
    game.transport().delay(API_UpgradeBuilding, 3000);
    mainPlayer.goldBuilding->upgrade({}, {});
    game.advance(1000);
    depositToBank({}, {});
    game.advance(1000);
    // Told by a pushed record in between.
    Json(mainPlayer.gold).into(mainPlayer.gold);
    game.advance(3000);
    EXPECT_EQ(mainPlayer.gold, game.account().gold);
    EXPECT_EQ(mainPlayer.goldBuilding->level, game.account().mine.level);
}

TEST_F(PlayerCalls, PotionIsBoughtByTheUnitOrUpToTheBrim)
{
    const auto fill = [&](std::optional<int> amount) {
        return outcome([=](auto done, auto fail) { fillPotion(amount, done, fail); });
    };
    EXPECT_EQ(fill(1), LevelTooLow);
    game.setLevel(Constants.UnlockLevel_Potions);
    const std::int64_t before = mainPlayer.gold;
    // A braced list is evaluated from left to right, so the calls run in this order. The one unit
    // bought brings the potion to 19, so there were 18 and room for 32 up to the brim of 50: 33 is
    // one too many.
    EXPECT_EQ(std::vector({fill(-1), fill(33), fill(1)}), std::vector<int>({BadAmount, NoRoomForPotion, success}));
    EXPECT_EQ(mainPlayer.potionAmount, 19);

    // This prepared answer lacks the potion, so the first fill fails without a code and its gold
    // of 1 is not taken over. The second reaches the server and buys 31 units, from 19 to 50. With
    // the single one before, 32 are paid for.
    game.answer(API_PLAYER_FILL_POTION, Json{{"gold", 1}});
    EXPECT_EQ(std::vector({fill({}), fill({}), fill({})}), std::vector<int>({noCode, success, NoRoomForPotion}));
    EXPECT_EQ(std::tuple(mainPlayer.gold, mainPlayer.potionAmount),
              std::tuple(before - 32 * mainPlayer.potionPrice, 50));
}

TEST_F(PlayerCalls, AnIncompleteAnswerChangesNothingAndNobodyNeedListen)
{
    const std::int64_t before = mainPlayer.gold;
    // collected_gold is left out, so the whole answer is dropped, even the two fields that did
    // come. The call has no callbacks, and its failure must not open an overlay either.
    game.answer(API_CollectGold, Json{{"player_gold", 1}, {"last_gold_collect_at", 2}});
    collectGold();
    game.advance(100);
    EXPECT_EQ(mainPlayer.gold, before);
    EXPECT_FALSE(scenes.overlay());

    // The same answer with its third field is accepted.
    game.answer(API_CollectGold, Json{{"player_gold", 1}, {"last_gold_collect_at", 2}, {"collected_gold", 3}});
    EXPECT_EQ(collect(), 3);
    EXPECT_FALSE(mainPlayer.goldCollectionAllowed);
}

TEST_F(PlayerCalls, TheFirstNameIsFreeAndATakenOneBringsSuggestions)
{
    becomeNewPlayer();
    // Refused are blank, broken and overlong names, one of the newbie kind, and those with
    // characters that can't be seen. U+200C, which Persian writes inside words, is refused between
    // Latin letters and at the end of a name, but accepted within the Persian name further down.
    for (const char* name : {"", "   ", "two\nlines", "seventeen letters", "newbie9", "\u200B", "Pip\u200B",
                             "\u202EpiP", "\u3164", "Pi\u200Cp", "کیوی\u200C"})
        EXPECT_EQ(rename(name), BadName) << name;

    EXPECT_EQ(rename("captain KIWI"), success);
    // A taken name is no failure of the call: it succeeds, changes nothing and brings four
    // suggestions.
    EXPECT_TRUE(!named.changed && mainPlayer.isNameTemp);
    ASSERT_EQ(named.suggestions.size(), 4U);
    const std::string suggestion = named.suggestions[0];
    // Blanks around a name are cut off, so the player gets the suggestion itself.
    EXPECT_EQ(rename(" " + suggestion + " "), success);
    EXPECT_TRUE(named.changed && !mainPlayer.isNameTemp && mainPlayer.name == suggestion);

    const std::string persian = "هندوانه خوش\u200Cمزه";
    // The free change is used up. Another needs the level first and then the nectar, so each
    // refusal shows the next condition. It costs 1000, which leaves 5 of the 1005.
    EXPECT_EQ(rename(persian), LevelTooLow);
    game.changeAccount([](Call&, Account& account) { account.level = 100; });
    EXPECT_EQ(rename(persian), NotEnoughNectar);
    game.changeAccount([](Call&, Account& account) { account.nectar = 1005; });
    EXPECT_EQ(rename(persian), success);
    EXPECT_EQ(std::tuple(mainPlayer.nectar, game.account().name), std::tuple(5L, persian));
}

TEST_F(PlayerCalls, OnlyAnAddressThatLooksLikeOneIsTakenAndItRestoresNothing)
{
    const auto capture = [&](const char* address) {
        return outcome([=](auto done, auto fail) { captureUserEmail(address, done, fail); });
    };
    for (const char* address : {"", "pip", "@example.com", "pip@example", "p p@example.com", "a@b@example.com"})
        EXPECT_EQ(capture(address), BadEmail) << address;
    EXPECT_EQ(capture("pip@example.com"), success);
    // The address is stored but is no way into the account: loading by it fails. The plain load
    // after it gets the player back, with the setting that tells of the address.
    EXPECT_EQ(game.load({.email = "pip@example.com"})->code, UnknownEmail);
    game.load();
    EXPECT_EQ(settings[Setting::hasEmail], true);
}

TEST_F(PlayerCalls, ANumberIsVerifiedByItsCodeWithinAFewTries)
{
    std::optional<std::string> stored;
    bool verified = false;
    const auto verify = [&](const std::string& code) {
        return outcome([&](auto done, auto fail) { sendVerificationCodeToServer(code, into(verified, done), fail); });
    };
    // Gives the code, as the phone shows it.
    const auto send = [&] {
        outcome([&](auto done, auto fail) { sendMobileNumberToServer("۰۹۱۲3456789", into(stored, done), fail); });
        // Takes the code the way a player would, by copying it from the message on the screen. The
        // message must end with just what was copied.
        const std::string message = game.text("phoneText");
        game.tap("Copy the code");
        EXPECT_TRUE(message.ends_with(platform.desktop->clipboard()));
        return platform.desktop->clipboard();
    };
    EXPECT_EQ(post(API_SET_MOBILE_NUMBER, {{"mobile_number", "call me now"}}), BadMobileNumber);
    // No number has been sent yet, so no code can be right.
    EXPECT_EQ(verify("12345"), WrongCode);

    const std::string code = send();
    // The number was typed partly in Persian digits and is stored in Latin ones.
    EXPECT_EQ(stored, "09123456789");
    // A wrong guess is a successful call that leaves verified false. Five of them use up the
    // tries, so then even the right code is refused, until a new one is sent.
    for (int guess = 0; guess < 5; ++guess)
        EXPECT_TRUE(verify(toText(guess)) == success && !verified);
    EXPECT_EQ(verify(code), TooOften);

    EXPECT_TRUE(verify(send()) == success && verified);
    game.load();
    EXPECT_TRUE(mainPlayer.mobileNumberVerified && mainPlayer.phone == stored);
}

TEST_F(PlayerCalls, CodesAndVisitsPayOnce)
{
    Gift gift;
    const auto redeem = [&](const char* code) {
        return outcome([&](auto done, auto fail) { redeemRewardCode(code, into(gift, done), fail); });
    };
    const PlayerState before = mainPlayer;
    // Blanks and capitals make no difference to a code, so the third try is the second one over
    // again.
    EXPECT_EQ(std::vector({redeem("nope"), redeem(" Smoothie"), redeem("SMOOTHIE")}),
              std::vector<int>({WrongCode, success, CodeAlreadyUsed}));
    EXPECT_EQ(std::tuple(mainPlayer.nectar, mainPlayer.potionAmount),
              std::tuple(before.nectar + *gift.addedNectar, before.potionAmount + *gift.addedPotion));

    // The first round expects both rewards to be paid, the second both to be refused. The 4000
    // gold below is their sum, paid once.
    for (const int code : {success, AlreadyCollected}) {
        EXPECT_EQ(outcome([](auto done, auto fail) { claimFBReward(done, fail); }), code);
        EXPECT_EQ(outcome([](auto done, auto fail) { claimInstagramReward(done, fail); }), code);
    }
    EXPECT_EQ(mainPlayer.gold, before.gold + 4000);
}

TEST_F(PlayerCalls, TheChanceBoxOpensEveryThirdDayForTheRightCheck)
{
    WheelResult result;
    const auto turn = [&] { return outcome([&](auto done, auto fail) { turnTheWheel(into(result, done), fail); }); };
    const PlayerState before = mainPlayer;
    // The check sent is the MD5 of q as text. With q changed on the client alone it no longer
    // matches what the server expects.
    mainPlayer.q = 7;
    EXPECT_EQ(turn(), Inconsistency);
    EXPECT_EQ(game.requests(API_TURN_THE_WHEEL)[0], (Json{{"store", Constants.StoreID}, {"check", md5Hex("7")}}));

    mainPlayer.q = before.q;
    ASSERT_EQ(turn(), success);
    ASSERT_EQ(result.prizes.size(), 3U);
    // The turn costs 7500 gold whatever it brings, and the prize comes on top.
    const auto prize = result.prizes.at(*result.wonPrizeIndex);
    EXPECT_EQ(std::tuple(mainPlayer.gold, mainPlayer.nectar),
              std::tuple(before.gold - 7500 + prize.gold, before.nectar + prize.nectar));
    EXPECT_NEAR(secondsLeft(mainPlayer.chanceBoxOpenningTime), 72 * hour, 5);
    EXPECT_EQ(turn(), ChanceBoxNotReady);
    // 71 hours are one too few. The hour skipped after the next refusal completes the 72, and the
    // refused turns in between haven't moved the time.
    game.skip(71 * hour);
    EXPECT_EQ(turn(), ChanceBoxNotReady);
    game.skip(hour);
    EXPECT_EQ(turn(), success);
}

TEST_F(PlayerCalls, HeroesWearOnlyWhatThePlayerOwnsAndWhatFits)
{
    const int first = mainPlayer.activeHeroID;
    const int other = ownedCard("Zadovavo", 3).baseId;
    // The items are set on the client before the server is asked, and each call replaces the whole
    // list, so nothing of a refused try is left for the next.
    const auto wear = [&](std::vector<WornItem> items) {
        mainPlayer.heroSet.at(other).items = std::move(items);
        return outcome([](auto done, auto fail) { setHeroesDetails(done, fail); });
    };
    // Not owned; on the first hero; on no side; a third weapon.
    EXPECT_EQ(wear({{9}}), ItemNotUsable);
    EXPECT_EQ(wear({{2}}), ItemNotUsable);
    EXPECT_EQ(wear({{7, 5}}), ItemNotUsable);
    // The first hero lays everything down, so that the refusal below can come only from the number
    // of weapons and not from one already in use.
    mainPlayer.heroSet.at(first).items.clear();
    EXPECT_EQ(wear({{4}, {7}, {8}}), ItemNotUsable);
    mainPlayer.activeHeroID = 100;
    EXPECT_EQ(wear({}), HeroNotFound);
    // Unlike 100, which is no hero of this player's, 0 is accepted.
    mainPlayer.activeHeroID = 0;
    EXPECT_EQ(wear({}), success);

    mainPlayer.activeHeroID = other;
    // Item 2, refused above, can be worn now that the first hero has laid it down. The sides are 1
    // and -1.
    EXPECT_EQ(wear({{2, 1}, {4, -1}}), success);
    // Wipes the client's own copy, so what is compared below has come from the server. Item 8 is
    // worn by nobody, hence its 0.
    mainPlayer.reset();
    game.load();
    EXPECT_EQ(std::tuple(mainPlayer.activeHeroID, mainPlayer.heroItems.at(2).assignedHeroID,
                         mainPlayer.heroItems.at(8).assignedHeroID, mainPlayer.heroSet.at(other).items.at(1).position),
              std::tuple(other, other, 0, -1));
}

TEST_F(PlayerCalls, CoachingNeedsItsLevel)
{
    // The :: is needed because the lambda has the same name as the function that it calls.
    const auto coach = [&](bool wanted) { return outcome([=](auto done, auto fail) { ::coach(wanted, done, fail); }); };
    EXPECT_EQ(coach(true), LevelTooLow);
    // The experience is added to the server's account, and 60'000 is enough for the level that
    // coaching needs.
    game.changeAccount([](Call& call, Account& account) { EXPECT_TRUE(account.addExperience(call.tuning, 60'000)); });
    EXPECT_TRUE(coach(true) == success && mainPlayer.trainer && mainPlayer.coachTribeID < 0);
    EXPECT_TRUE(coach(false) == success && !mainPlayer.trainer);
}

TEST_F(PlayerCalls, TheCollectionAndTheAchievementsOutliveTheDevice)
{
    std::vector<int> seen;
    EXPECT_EQ(outcome([&](auto done, auto fail) { getCardCollection(into(seen, done), fail); }), success);
    EXPECT_EQ(seen, mainPlayer.collection);

    AchievementManager.setAchievementForKey("numberOfWonBattle", 200);
    AchievementManager.registerAchievementsWithId(7);
    game.advance(100);
    // The file goes only after the game has had time to send the achievements. With it gone,
    // loading has to get them from the server.
    removeFile(platform.folders.documents + Path_AchievementsFile);
    game.load();
    EXPECT_TRUE(mainPlayer.achievements.contains(7));
    EXPECT_EQ(AchievementManager.statistics()["numberOfWonBattle"], 200);
}
