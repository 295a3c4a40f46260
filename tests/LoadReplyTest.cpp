/*
 * Feeds replies of the server to the parser that fills the player, his buildings, the settings and
 * the tutorial at the start of the game. A test names only the fields it is about, and apply()
 * lays them over a small valid reply, checks it, sets the server's clock and parses it. Several
 * calls in one test show what a later reply clears, keeps or resets. The last test weighs the
 * achievement statistics on the device against those of the server.
 */
#include "app/LoadReply.h"
#include "base/Codecs.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/ServerTime.h"
#include "features/heroes/HeroEndpoints.h"
#include "features/heroes/HeroSaver.h"
#include "features/payments/PurchaseComponent.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/AchievementManager.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

namespace {

class LoadReply : public testing::Test {
protected:
    // The server is three hours ahead of the device.
    static constexpr Seconds now = TestWorld::beginning + 3 * 3600;

    // Lays the fields over the smallest reply. In them, NOW stands for the server's time.
    void apply(std::string_view fields, bool isRestore = false)
    {
        // Card 2 has no power, so the parser has to find one for it. The levels of 0 stand for
        // buildings that the reply says nothing about.
        Json data{{"now", now},
                  {"latest_constants_version", 137},
                  {"gold_building_level", 0},
                  {"bank_building_level", 0},
                  {"cards", Json::parse(R"([{"id": 1, "base_card_id": 100, "power": 50},
                                            {"id": 2, "base_card_id": 415}])")
                                .value()}};
        // The time is put in before parsing, since a bare NOW isn't valid JSON.
        const Json more = Json::parse(replaceAll(fields, "NOW", toText(now))).value();
        // Replaces whole fields. A test that gives "cards" loses both cards from above.
        for (const auto& [name, value] : more.members())
            data.set(name, value);
        ASSERT_FALSE(checkLoadReply(data));
        // Must come before the parsing, which compares boosts and offers with the server's time.
        // The clock would otherwise be 10,800 seconds behind.
        serverClock.setNow(now);
        parseGameLoadData(data, "", isRestore);
    }

    TestGame game;
};

} // namespace

TEST_F(LoadReply, WhatALaterReplyLacksIsClearedKeptOrGivenItsDefault)
{
    apply(R"({"name": "Pip", "gold": "900", "restore_key": "abc", "invite_key": "xyz", "total_quests": 8, "q": 3,
              "avatar_slots": "3", "league_id": 22, "prev_league_id": 24, "mood_id": 2, "birth_year": 2010,
              "rolling_gold": true, "more_xp": true, "activity_status": 4, "has_email": true, "retouched_tutorial": true,
              "tutorial_id": 90, "tutorial_index": 5, "last_gold_collect_at": 500, "collection": [100],
              "gold_building_level": 2, "gold_building_assigned_cards": [{"id": 1}], "gateway": "web",
              "bank_building_level": 1, "bank_account_balance": -5})");
    // Numbers that arrive as text are read as numbers.
    EXPECT_EQ(std::tuple(mainPlayer.gold, mainPlayer.previousGoldAmount, mainPlayer.avatarnumFreeSlots),
              std::tuple(900, 900, 3));
    EXPECT_EQ(std::pair(TutorialManager2.tutorialId, TutorialManager2.tutorialIndex), std::pair(90, 5));
    // A balance below zero is taken as 0.
    EXPECT_EQ(mainPlayer.bankBuilding->gold, 0);
    EXPECT_EQ(SKComponent.storeType, StoreType::parsian);

    apply(R"({"gold": [], "league_id": null, "prev_league_id": 0, "mood_id": 0, "birth_year": 0, "more_xp": false,
              "activity_status": 1, "last_gold_collect_at": 900, "restore_key": 0})");
    // A list in place of the gold gives 0, and fields that are missing fall back to 0, false or
    // empty.
    EXPECT_EQ(std::tuple(mainPlayer.gold, mainPlayer.q, mainPlayer.rollingGold, mainPlayer.collection.size()),
              std::tuple(0, 0, false, 0U));
    EXPECT_EQ(std::tuple(mainPlayer.name, mainPlayer.inviteKey, mainPlayer.totalQuests, TutorialManager2.tutorialId),
              std::tuple("name not set", "NA", 1, 50));
    // Here null and 0 mean that nothing is known, so the values of the first reply stay.
    EXPECT_EQ(std::tuple(mainPlayer.leagueId, mainPlayer.preLeagueID, mainPlayer.mood->id, mainPlayer.birthYear),
              std::tuple(22, 24, 2, 2010));
    // One was sent as false and the other is missing, but neither takes back what was true before.
    EXPECT_TRUE(mainPlayer.fasterLevelUp && mainPlayer.hasVerifiedEmail);
    // The second reply has the building level 0 from the base. The building then keeps its level
    // 2, its card and its time of 500, although 900 was sent.
    EXPECT_EQ(mainPlayer.lastGoldCollectAt, 500);
    EXPECT_EQ(mainPlayer.goldBuilding->level, 2);
    EXPECT_TRUE(mainPlayer.card(1)->cardUsedForBuilding);

    // The key survives the 0 that was sent. The stored mark for the email is cleared, unlike the
    // player's own above.
    const Json stored = readJsonFile(platform.folders.documents + Path_SettingsFile);
    EXPECT_EQ(std::tuple(stored["restoreKey"], stored["hasEmail"], stored["newTutorial"]),
              std::tuple("abc", false, true));
}

TEST_F(LoadReply, RecordsThatNameWhatIsUnknownAreSkipped)
{
    apply(R"({"cards": [{"id": 1, "base_card_id": 99999}, {"id": 2, "base_card_id": 415}, 7],
              "gold_building_level": 1, "gold_building_assigned_cards": [{"id": 1}, {"id": 2}, {"id": 3}],
              "hero_id_set": [{"id": 1}, {"id": 2, "base_card_id": 415}],
              "heroitems": [{"base_heroitem_id": 99}, {"base_heroitem_id": 4, "base_hero_id": 415},
                            {"base_heroitem_id": 5, "base_hero_id": 0}],
              "achievements": [{"achievement_id": 150}, {"achievement_id": 77777}],
              "medals": {"10002": 3, "5": 1}, "bundles": [{"gold_amount": 5}],
              "pwboost_created_at": NOW, "pwboost_id": "99"})");
    // Of the three entries one has an unknown kind and one is no object at all.
    ASSERT_EQ(mainPlayer.numberOfCards(), 1);
    EXPECT_EQ(mainPlayer.card(2)->power, mainPlayer.card(2)->base().power);
    // Cards 1 and 3 aren't among the player's cards, so the building can't hold them.
    EXPECT_EQ(mainPlayer.goldBuilding->assignedCards, std::vector{2});
    ASSERT_EQ(mainPlayer.heroSet.size(), 1U);
    // Item 6 wasn't in the reply. It is in the table all the same, but not owned.
    EXPECT_EQ(std::tuple(mainPlayer.heroItems.at(4).assignedHeroID, mainPlayer.heroItems.at(5).assignedHeroID,
                         mainPlayer.heroItems.at(6).isOwned()),
              std::tuple(415, 0, false));
    EXPECT_EQ(mainPlayer.achievements, std::set{150});
    ASSERT_EQ(mainPlayer.medals.size(), 1U);
    EXPECT_EQ(mainPlayer.medals[0].count, 3);
    EXPECT_TRUE(mainPlayer.bundles.empty());
    // The boost has only just begun, so it is its unknown id that rules it out.
    EXPECT_FALSE(mainPlayer.powerBoost);
}

TEST_F(LoadReply, WornItemsGoBackAsTheyCameWithWhatThePlayerHasChanged)
{
    // Item 99 is unknown to the game and its number is text. It has to go back in the same form,
    // or saving would take it from the player.
    apply(R"({"base_hero_id": 0, "hero_id_set": [{"id": 2, "base_card_id": 415, "items": [
                 {"base_heroitem_id": "99", "id": 7001}, {"base_heroitem_id": 4, "position": 0, "id": 7002}]}]})");
    auto& items = mainPlayer.heroSet.at(415).items;
    items.at(1).position = -1;
    items.push_back({.itemId = 5});
    setHeroesDetails({}, {});

    const Json sent = game.requests(API_SetHeroItems).at(0);
    EXPECT_EQ(sent["default_hero_id"], 0);
    // Compared as parsed values, so spacing doesn't count. Item 99 gets no position, as it came
    // without one, and the new item 5 has no id yet.
    EXPECT_EQ(Json::parse(sent["hero_details"].text()), Json::parse(R"([{"hero_id": 415, "items": [
        {"base_heroitem_id": "99", "id": 7001}, {"base_heroitem_id": 4, "position": -1, "id": 7002},
        {"base_heroitem_id": 5, "position": 0}]}])"));
}

TEST_F(LoadReply, AnAdvertListThatIsMissingIsEmpty)
{
    // The waterfall list is left out. The provider in the random list must count nevertheless.
    apply(R"({"can_watch_advertisment": true, "advertisment_providers_random": [2]})");
    EXPECT_TRUE(mainPlayer.canShowUnityAds);
}

TEST_F(LoadReply, TimesGoByTheServersClockAndDurationsByNone)
{
    // The power boost is 17,990 seconds old and still works, the xp boost is 18,001 seconds old
    // and over. By the device's clock the latter would seem 7,201 seconds old and still run. The
    // bundle ended a second ago, so there is no ladder.
    apply(concat(R"({"bonus_remaining_time": 3600, "pwboost_id": "23", "pwboost_created_at": )", now - 17'990,
                 R"(, "xpboost_id": 19, "xpboost_created_at": )", now - 18'001,
                 R"(, "progress_bundle": {"finish_time": )", now - 1, "}}"));
    EXPECT_EQ(mainPlayer.bonusRemainingTime(), 3600);
    EXPECT_FALSE(mainPlayer.xpBoost);
    EXPECT_FALSE(mainPlayer.canAccessLadder);
    EXPECT_EQ(std::pair(mainPlayer.card(1)->power, mainPlayer.card(1)->unboostedPower()), std::pair(55L, 50L));

    apply("{}");
    // The card came again with a power of 50 and the reply names no boost. The running one is kept
    // and raises it once more from 50 to 55.
    EXPECT_EQ(mainPlayer.card(1)->power, 55);
    game.skip(600);
    EXPECT_EQ(mainPlayer.bonusRemainingTime(), 3000);
    // The skip has carried the boost beyond its end, to 18,590 seconds. The card's power follows
    // when this is called.
    mainPlayer.card(1)->applyPowerBoostToCard();
    EXPECT_EQ(mainPlayer.card(1)->power, 50);
    apply(R"({"bonus_remaining_time": 0})");
    EXPECT_EQ(mainPlayer.bonusRemainingTime(), 0);
}

TEST_F(LoadReply, TheTribeShortensCooldownsAtOnceAndStaysUntilThePlayerIsOut)
{
    apply(R"({"cards": [{"id": 1, "base_card_id": 100, "last_used_at": NOW}], "tribe_permission": 2,
              "tribe": {"id": 4, "status": "2", "cooldown_building_level": 2},
              "offense_building_assigned_cards": [{"id": 1}]})");
    // The card has been used this very second, so this is its whole cooldown as shortened by the
    // tribe from the same reply.
    EXPECT_EQ(mainPlayer.card(1)->cooldownRemaining(), 14);
    EXPECT_EQ(mainPlayer.tribe->status, Tribe_Status_Invite_Only);
    EXPECT_EQ(mainPlayer.building(BuildingType::offensive)->assignedCards, std::vector{1});

    apply("{}");
    EXPECT_TRUE(mainPlayer.isInTribe());
    // A missing tribe changes nothing, but a permission of 0 puts the player out. His card in the
    // tribe's building is then free again.
    apply(R"({"tribe_permission": 0})");
    EXPECT_FALSE(mainPlayer.tribe || mainPlayer.card(1)->cardUsedForBuilding);
    apply(R"({"tribe": {"id": -3}})");
    // A negative id is no membership. It is kept as the first chat's id instead.
    EXPECT_EQ(std::pair(mainPlayer.firstChatId, mainPlayer.isInTribe()), std::pair(std::optional(-3), false));
}

TEST_F(LoadReply, OffersAdvertsAndRewardsArrive)
{
    apply(R"({"bundles": [{"id": 5, "card_info": {"type": 1, "cards": [{"id": 9, "base_card_id": 100}]}},
                          {"id": 6, "show_on_home": true, "gold_pack_info": {"id": 2, "price": {"8": 4.5}}},
                          {"id": 7, "show_on_home": true, "card_info": {"type": 2, "card_pack_type": 3}}],
              "progress_bundle": {"finish_time": 99999999999, "data": [{"purchase_type": 1, "gold_amount": 40}]},
              "sale_info": [[1, 2, 30]], "daily_reward": {"day_index": 3, "base_gold": 100},
              "can_watch_advertisment": true, "advertisment_providers_waterfall": [1, 4, 9],
              "advertisment_providers_random": [2, 0], "can_use_vitrin": true, "ab_tests": {"new_shop_test": "b"},
              "coaching": {"tribe_id": -1}, "avatars": [4, "2"], "owned_avatars": [305]})");
    // Bundle 5 isn't marked for the home screen. Of the two that are, the first is chosen.
    EXPECT_EQ(mainPlayer.activeBundleId, 6);
    EXPECT_EQ(mainPlayer.bundles.at(5).cardsInfo->cards.at(9).baseId, 100);
    EXPECT_EQ(mainPlayer.bundles.at(6).goldPackInfo->price.at("8"), 4.5);
    EXPECT_EQ(mainPlayer.bundles.at(7).cardsInfo->cardPackId, 3);
    EXPECT_TRUE(mainPlayer.canAccessLadder && mainPlayer.ladder->data.at(0).goldAmount == 40);
    EXPECT_EQ(mainPlayer.saleInfo.at(0).percent, 30);
    EXPECT_TRUE(mainPlayer.hasDailyReward && mainPlayer.currentDayNumber == 3);
    // The providers of both lists are put together: 1 and 4 from one, 2 from the other.
    EXPECT_TRUE(mainPlayer.canShowTapSell && mainPlayer.canShowAdmob && mainPlayer.canShowUnityAds);
    EXPECT_FALSE(mainPlayer.canShowChartboost || mainPlayer.canShowAdivery);
    EXPECT_EQ(Constants.StoreID, "2");
    EXPECT_EQ(phone.gameAnalytics.customDimension1, "b");
    EXPECT_TRUE(mainPlayer.trainer);
    // The place in the list, counted from 1, becomes the key, so [4, "2"] gives 4 for 1 and 2 for
    // 2.
    EXPECT_EQ(mainPlayer.numberOfFreeAvatars, (Table<int>{{1, 4}, {2, 2}}));
    EXPECT_TRUE(mainPlayer.avatars.contains(305));
}

TEST_F(LoadReply, TheNewerAchievementStatisticsWinIfTheyAreThePlayers)
{
    // The replies below are for player 7, so these statistics are his and the next ones somebody
    // else's. The server's name no player.
    constexpr char own[] = R"({"version": 6, "playerId": 7, "wins": 1})";
    constexpr char another[] = R"({"version": 6, "playerId": 8, "wins": 1})";
    constexpr char servers[] = R"({"version": 5, "updateTime": 1, "wins": 2})";
    // On equal versions, 5 and 5, the server's win, and a restore prefers them even to newer ones.
    // Statistics without a player count as his own. A blob that can't be read leaves his own in
    // place, but if they are another's or it is a restore, he starts from 0 and that is uploaded.
    const struct {
        const char* file;
        const char* blob;
        int ownVersion;
        bool isRestore;
        int wins;
        bool uploads;
    } cases[] = {
        {own, servers, 5, false, 2, false},
        {own, servers, 6, false, 1, false},
        {own, servers, 6, true, 2, false},
        {R"({"version": 6, "wins": 1})", servers, 6, false, 1, false},
        {R"({"version": 4, "playerId": 7, "wins": 1})", servers, 6, false, 2, false},
        {R"({"version": 6, "play)", servers, 6, false, 2, false},
        {another, servers, 6, false, 2, false},
        {own, R"({"wins": 2})", 6, false, 2, true},
        {own, "", 6, false, 0, true},
        {own, "no JSON", 6, false, 1, false},
        {own, "no JSON", 6, true, 0, true},
        {another, "no JSON", 6, false, 0, true},
    };
    // By reference, as the trace gets the number of the case from the address.
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        // Written anew each time, since the case before has left its own statistics in the file.
        writeFile(platform.folders.documents + Path_AchievementsFile, each.file);
        settings.saveSetting(Setting::achievementsVersion, each.ownVersion);
        const auto uploads = game.requests(API_RegisterAchievements).size();
        apply(Json{{"id", 7}, {"achievements_blob", base64::encode(each.blob)}}.dump(), each.isRestore);
        EXPECT_EQ(AchievementManager.statistics()["wins"].integer(), each.wins);
        // Whichever side has won must also be on the device, or the next start would weigh old
        // statistics again.
        EXPECT_EQ(readJsonFile(platform.folders.documents + Path_AchievementsFile), AchievementManager.statistics());
        // The requests of earlier cases are still counted, so only the difference matters. The
        // bool adds 1 or 0.
        EXPECT_EQ(game.requests(API_RegisterAchievements).size(), uploads + each.uploads);
    }
}
