/*
 * Checks the built-in tuning, what a build derives from store and time zone, and above all how a
 * server's reply changes the tuning. overridden gives the tuning right after a reply; restarted
 * sends the same reply through the stored form, as text, into a second Tuning. Most tests of the
 * reply loop over both, so a value that works now but is lost or altered on its way to the next
 * start gets noticed. No Tuning is shared between tests.
 */
#include "core/Tuning.h"
#include "core/Identity.h"
#include "core/Leagues.h"
#include "core/ServerKeys.h"
#include "core/TuningOverride.h"
#include "rules/Buildings.h"

#include <gtest/gtest.h>

namespace {

using enum BuildingType;

Json json(std::string_view text)
{
    return Json::parse(text).value();
}

Tuning overridden(std::string_view data)
{
    Tuning tuning;
    applyServerConstants(tuning, json(data));
    return tuning;
}

// The tuning of the start after this reply.
Tuning restarted(std::string_view data)
{
    Tuning first;
    Tuning second;
    // What applyServerConstants returns is what gets stored, not the reply itself. It goes through
    // dump and parse here, so a value that doesn't survive being written as text is missing from
    // second.
    applyStoredConstants(second, json(applyServerConstants(first, json(data)).dump()));
    return second;
}

TEST(Build, FollowsTheTimeZone)
{
    struct Case {
        const char* builtStore;
        int utcOffset;
        const char* outcome;
    };
    // Offsets are minutes: 210 is three and a half hours, hence +0330. A google build becomes
    // parsian at 210 and 270 but not at 240 between them, so the zones don't form a range. -210
    // must give -0330; rounding the hours down would make it -0430.
    for (const Case& each : {Case{"google", 210, "+0330 fa mycountry parsian"},
                             {"google", 270, "+0430 fa mycountry parsian"},
                             {"google", 240, "+0400 en global google"},
                             {"appstore", -210, "-0330 en global appstore"},
                             {"myket", 60, "+0100 en mycountry myket"}}) {
        const BuildConfiguration build({.storeType = each.builtStore}, {.utcOffset = each.utcOffset});
        EXPECT_EQ(build.timezone + " " + build.mainLang + " " + build.serverType + " " +
                      Stores::of(build.storeType).name,
                  each.outcome);
    }
}

TEST(Build, IdentityFollowsStoreAndServer)
{
    const auto identity = [](const char* store, const char* quality) {
        const BuildSettings settings{.storeType = store,
                                     .imageQuality = quality,
                                     .servers = {{"global", {"world.test", 443}}, {"mycountry", {"home.test", 8443}}}};
        return Identity(settings, BuildConfiguration(settings, {}));
    };
    // The store picks the server. Port 443 is left out of the path, being the default of https,
    // while 8443 has to stay.
    EXPECT_EQ(identity("appstore", "HD").API_Path, "https://world.test/");
    EXPECT_EQ(identity("bazar", "HD").API_Path, "https://home.test:8443/");
    EXPECT_EQ(identity("appstore", "HD").App_UID, "com.zarn.grovantaduels");
    EXPECT_EQ(identity("bazar", "HD").App_UID, "com.zarn.grovantahd");
    EXPECT_EQ(identity("samsung", "SD").StoreID, "7");
    EXPECT_EQ(identity("samsung", "SD").marketURL(), identity("google", "SD").Path_AppLinkInStore);
    EXPECT_EQ(identity("unheard of", "SD").StoreID, "");
}

TEST(Tuning, ShopPricesRiseInBands)
{
    // The levels sit on both sides of a step in price: 9 and 10, 99 and 100, 299 and 300. The
    // doubles may be compared exactly, since whole numbers and 2.5 have an exact binary form.
    const Tuning tuning;
    for (const auto& [level, multiplier] :
         std::map<int, double>{{9, 1}, {10, 2.5}, {99, 30}, {100, 33}, {299, 90}, {300, 93}, {319, 93}, {345, 253}})
        EXPECT_EQ(tuning.getShopMultiplier(level), multiplier) << level;
    EXPECT_EQ(tuning.getBoostPackPrice(20, 10, 500), 450);
    EXPECT_FALSE(tuning.getBoostPackPrice(30, 10, 500));
    EXPECT_FALSE(tuning.getBoostPackPrice(20, 10, 0));
}

TEST(Tuning, EveryUpgradeGivesSomething)
{
    const Tuning tuning;
    for (const BuildingType type : {gold, offensive, defensive, cooldown, mainhall, bank}) {
        // The mine stops at its own maximum. For the others 1000 is only a bound; the loop ends at
        // the first level without a cost, as no upgrade leads on from there.
        const int lastLevel = type == gold ? tuning.Mine_Building_Max_Upgrade_level : 1000;
        for (int level = 0; level < lastLevel && buildingGet(tuning.Building_UpgradeCosts, level)[type]; ++level)
            EXPECT_GT(buildingGet(tuning.Building_Benefits, level + 1)[type],
                      buildingGet(tuning.Building_Benefits, level)[type].value())
                << buildingTypeNames[int(type)] << level;
    }
    EXPECT_FALSE(buildingGet(tuning.Building_UpgradeCosts, tuning.Bank_Building_Max_Upgrade_level)[bank]);
}

TEST(Tuning, LeagueIdsNameLeagueAndDivision)
{
    EXPECT_EQ(getLeagueNumber(1), "I");
    EXPECT_EQ(getLeagueNumber(8), "II");
    EXPECT_EQ(getLeagueNumber(26), "V");
    EXPECT_EQ(Get_League_Rank_Icon_Image(26), "League ICON 6.png");
    // Ids run from 1 to 26. Just outside them all three functions have to come back empty, for
    // with the || a single answer is enough to fail.
    for (const int outside : {0, 27})
        EXPECT_FALSE(leagueInfoWithId(outside) || getLeagueNumber(outside) || Get_League_Rank_Icon_Image(outside));
}

TEST(TuningOverride, EveryServerKeyNamesAValue)
{
    const Json values = Json::from(Tuning());
    for (const ServerKey& entry : serverKeys)
        EXPECT_TRUE(values.has(entry.name)) << entry.key;
}

TEST(TuningOverride, ValuesComeByKeyOrByNameAndLastToTheNextStart)
{
    // TRIBE_CREATION_COST is the server's key for Player_TribeCreationCost, while
    // LIVE_BATTLE_ROUND_TIME is the field's own name; both ways work. What no field answers to,
    // such as NEW_FEATURE_COST, is kept in otherValues.
    const char* data = R"({"LATEST_CONSTANTS_VERSION": "150", "TRIBE_CREATION_COST": "20000", "IS_WINTER": true,
        "LIVE_BATTLE_ROUND_TIME": 12, "NEW_FEATURE_COST": 7, "BOOST_MULTIPLIERS": {"18": 2},
        "BONUS_TIMES": [{"start_time": "12:00", "end_time": "13:00"}], "BUILDING_BANK_MAX_LEVEL": 8})";
    for (Tuning tuning : {overridden(data), restarted(data)}) {
        EXPECT_EQ(tuning.version, 150);
        EXPECT_EQ(tuning.Player_TribeCreationCost, 20000);
        EXPECT_TRUE(tuning.Is_Winter);
        EXPECT_EQ(tuning.LIVE_BATTLE_ROUND_TIME, 12);
        EXPECT_EQ(tuning.otherValues, (Json::Object{{"NEW_FEATURE_COST", 7}}));
        EXPECT_EQ(tuning.BOOST_MULTIPLIERS[18], 2);
        // The reply names only 18, so the table is merged and not replaced.
        EXPECT_EQ(tuning.BOOST_MULTIPLIERS[21], 5);
        tuning.setBonusTimeSeries();
        EXPECT_EQ(tuning.bonus_Time_Begining + " /" + tuning.bonus_Time_Ending, " 12:00 21:00 / 13:00 22:00");
    }
    EXPECT_EQ(overridden(data).Bank_Building_Max_Upgrade_level, 8);
    // The bank's maximum holds only in the running game: 8 from the reply, 7 again after the next
    // start.
    EXPECT_EQ(restarted(data).Bank_Building_Max_Upgrade_level, 7);
}

TEST(TuningOverride, GoldAndPowerMayPassWhatAnIntHolds)
{
    // 5000000000 lies above 2147483647, the most a 32-bit int holds. It comes as a number, as
    // text, in a list and in an object, so that each form is tried.
    const char* data = R"({"ENHANCE_MAXIMUM_CARD_POWER": 5000000000, "TRIBE_CREATION_COST": "5000000000",
        "offense_building_upgrade_cost": [5000000000], "ACHIEVEMENTS_REWARDS": {"2001": 5000000000}})";
    for (Tuning tuning : {overridden(data), restarted(data)})
        for (const std::int64_t amount :
             {tuning.Card_EnhanceMaximumCardPower, tuning.Player_TribeCreationCost,
              Buildings::upgradeCost(tuning, offensive, 0).value(), tuning.ACHIEVEMENTS_REWARDS[2001]})
            EXPECT_EQ(amount, 5'000'000'000);
}

TEST(TuningOverride, ListsFillTheBuildingTables)
{
    // A list begins with row 0, and null leaves a row as it was, so gold keeps 20000 in row 1. The
    // keys of an object count differently by table: the bank's 61 fills row 60, the cooldown's 2
    // fills row 2. A bonus of 0.07 becomes 7 percent.
    const char* data = R"({"gold_building_upgrade_cost": [10, null, 30], "bank_building_upgrade_cost": {"61": 5},
        "cooldown_modifiers": {"1": 0.75, "2": 0.5}, "offense_building_bonus": [0.25, 0.07],
        "card_capacity_per_level": [1, null, 1], "gold_building_card_capacity_per_level": {"2": 9}})";
    Tuning builtIn;
    for (Tuning tuning : {overridden(data), restarted(data)}) {
        EXPECT_EQ(tuning.Building_UpgradeCosts[0][gold], 10);
        EXPECT_EQ(tuning.Building_UpgradeCosts[1][gold], 20000);
        EXPECT_EQ(tuning.Building_UpgradeCosts[2][gold], 30);
        EXPECT_EQ(tuning.Building_UpgradeCosts[60][bank], 5);
        EXPECT_EQ(tuning.Building_Benefits[0][cooldown], 0);
        EXPECT_EQ(tuning.Building_Benefits[2][cooldown], 50);
        EXPECT_EQ(tuning.Building_Benefits[1][offensive], 7);
        EXPECT_EQ(tuning.Building_MaxAssign[0][offensive], 1);
        EXPECT_EQ(tuning.Building_MaxAssign[0][defensive], 1);
        // The lists of slots end at a gap, and are never objects.
        EXPECT_EQ(tuning.Building_MaxAssign[2][offensive], builtIn.Building_MaxAssign[2][offensive]);
        EXPECT_EQ(tuning.Building_MaxAssign[1][gold], builtIn.Building_MaxAssign[1][gold]);
    }
}

TEST(TuningOverride, WhatIsNoTuningChangesNothing)
{
    // Bank keys count from 1, so 0 has no row, and taking 1 from -2147483648 would overflow an
    // int.
    const char* data = R"({"API_Host": "evil.test", "Path_SettingsFile": "../../x", "TRIBE_CREATION_COST": "much",
        "UNLOCK_LEVEL_BOOSTS": 1e300, "Chat_Port": 80, "IS_FALL": [], "QUEST_STEP": 0, "RATING_WIN_DIVISOR": 0.5, "BOOST_MULTIPLIERS": 3,
        "BONUS_TIMES": [7], "bank_building_upgrade_cost": {"0": 1, "-2147483648": 1, "x": 1, "2": "dear"},
        "Building_Benefits": "none", "PackUnlocks": {}})";
    for (const Tuning& tuning : {overridden(data), restarted(data)}) {
        // Whole dumps are compared, which catches a change in a field that the reply didn't even
        // name.
        EXPECT_EQ(Json::from(tuning).dump(), Json::from(Tuning()).dump());
        EXPECT_EQ(tuningTables(tuning).dump(), tuningTables(Tuning()).dump());
        EXPECT_TRUE(tuning.otherValues.empty());
    }
}

TEST(TuningOverride, StoredVersionsCompareAsNumbers)
{
    // As text, 99 would come after 137 and 1000 before it, so these cases tell a comparison of
    // numbers from one of letters. A version that is no number leaves the tuning as it was.
    for (const auto& [version, holds] : std::initializer_list<std::pair<Json, bool>>{
             {"99", false}, {137, true}, {"1000", true}, {"newest", false}, {nullptr, false}}) {
        Tuning tuning;
        applyStoredConstants(tuning, {{"version", version}, {"Player_PokeGold", 1}});
        EXPECT_EQ(tuning.Player_PokeGold == 1, holds) << version.dump();
    }
}

} // namespace
