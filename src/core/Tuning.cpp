/*
 * Holds the shop's price arithmetic, the rebuilding of the two bonus-hour texts, and the list that
 * ties tuning values to their names. getBoostPackPrice builds on getShopMultiplier, which reads
 * its factors from the tuning at each call, so a value laid over the tuning counts from the next
 * price on. `fields` is how such values get in and out: setByName turns the tuning into Json to
 * learn names and types, then writes the accepted values back. The bonus texts are derived from
 * Golden_Times but stored apart, so they follow a change of the rows only when setBonusTimeSeries
 * runs.
 */
#include "core/Tuning.h"

#include <cmath>

// Has to run again after Golden_Times changes: the functions that lay server or stored values over
// the tuning change the rows but leave this call to their caller.
void Tuning::setBonusTimeSeries()
{
    // The loop only appends, so without clearing both texts a second call would list the hours
    // twice.
    bonus_Time_Begining.clear();
    bonus_Time_Ending.clear();
    // Rows are read from 0 upwards, and the first missing row or empty start ends the series: with
    // rows 0, 1 and 3, row 3 is not reached. `contains` has to come first, as `at` throws for a
    // row that isn't there.
    for (int row = 0; Golden_Times.contains(row) && !Golden_Times.at(row).startTime.empty(); ++row) {
        const GoldenTime& time = Golden_Times.at(row);
        // The blank goes before each time, so a text that isn't empty starts with one. The
        // built-in rows give " 06:44 21:00" and " 07:14 22:00".
        bonus_Time_Begining += " " + time.startTime;
        // A row without an end adds nothing here, not even a blank, so this text may hold fewer
        // times than the other.
        if (!time.endTime.empty())
            bonus_Time_Ending += " " + time.endTime;
    }
}

// The result moves in steps: every ten levels below 300, then every VeteranGoldPackDivider levels.
// With the built-in factors it is 30 at level 99, 33 at 100, 90 at 299 and 93 at 300.
double Tuning::getShopMultiplier(int playerLevel) const
{
    // One entry for each ten levels below 100, so the indices 0 to 9 cover the whole branch. The
    // numbers are fixed here; goldPack_Multiplier in the tuning isn't read.
    constexpr double byTenLevels[] = {1, 2.5, 4.5, 7, 10, 12.5, 16, 20, 25, 30};
    // A negative level counts as 0, or -10 would give the index -1. Level 47 gives index 4 and so
    // 10.
    if (playerLevel < 100)
        return byTenLevels[std::max(playerLevel, 0) / 10];
    // Both sides of the division are integers, so the remainder is dropped before the factor
    // applies: level 157 gives 67 / 10 = 6, then 6 * 3 = 18, and 48 in all. `floor` matters only
    // for a factor with a fraction: 2.5 at level 100 gives 32.
    if (playerLevel < 300)
        return 30 + std::floor((playerLevel - 90) / 10 * GoldPackMultiplier);
    // The divider is a double, so here the inner `floor` makes the steps: level 350 gives 50 / 20
    // = 2.5, cut to 2, then 2 * 80 = 160, and 253 in all. The 93 is what the branch above would
    // reach at level 300 with a factor of 3 (30 + 21 * 3); it stays the same when
    // GoldPackMultiplier changes.
    return 93 + std::floor(std::floor((playerLevel - 300) / VeteranGoldPackDivider) * VeteranGoldPackMultiplier);
}

// Empty when the size is not one of the four or when `nectarPrice` is zero, negative or not a
// number, so the division never meets a zero. Size 20 at level 25 with a nectar price of 1000
// costs 90,000 * 4.5 / 1000 = 405.
std::optional<double> Tuning::getBoostPackPrice(int size, int playerLevel, double nectarPrice) const
{
    // Sizes have to match exactly; 15 is not taken up to 20. The gold per unit rises with the
    // size: 3,000, 4,500, 6,000 and 10,000.
    constexpr std::pair<int, double> goldBySize[] = {{10, 30'000}, {20, 90'000}, {50, 300'000}, {100, 1'000'000}};
    for (const auto& [packSize, gold] : goldBySize)
        if (packSize == size && nectarPrice > 0)
            return gold * (getShopMultiplier(playerLevel) / nectarPrice);
    return {};
}

// The names are also the keys of the stored record, and `divisors` repeats some of them. After
// renaming one, a number stored under the old name would land in `otherValues` instead of its
// member. A new member must be listed here for setByName to reach it. `otherValues` is left out
// too, so its entries count as unknown names at each load and return to it.
void Tuning::fields(Fields& f)
{
    // applyStoredConstants compares this with the version in the record before it takes anything
    // from there.
    f("version", version);
    f("isNeedToUpdateCards", isNeedToUpdateCards);
    f("UnlockLevel_Hero", UnlockLevel_Hero);
    f("UnlockLevel_Enhance", UnlockLevel_Enhance);
    f("UnlockLevel_Battle", UnlockLevel_Battle);
    f("UnlockLevel_HeroItems", UnlockLevel_HeroItems);
    f("UnlockLevel_Mine", UnlockLevel_Mine);
    f("UnlockLevel_Tribe", UnlockLevel_Tribe);
    f("UnlockLevel_Auction", UnlockLevel_Auction);
    f("UnlockLevel_League", UnlockLevel_League);
    f("UnlockLevel_StoreCompetitions", UnlockLevel_StoreCompetitions);
    f("UnlockLevel_LiveBattle", UnlockLevel_LiveBattle);
    f("UnlockLevel_Boosts", UnlockLevel_Boosts);
    f("UnlockLevel_Combos", UnlockLevel_Combos);
    f("UnlockLevel_Potions", UnlockLevel_Potions);
    f("UnlockLevel_School", UnlockLevel_School);
    f("MaximumLevelToShowNewSeriesOfCards", MaximumLevelToShowNewSeriesOfCards);
    f("Max_Player_level_For_Tasks", Max_Player_level_For_Tasks);
    f("MinPlayerLevelForChangingName", MinPlayerLevelForChangingName);
    f("Player_LevelMultiplier", Player_LevelMultiplier);
    f("Player_LevelExpo", Player_LevelExpo);
    f("Player_MaxPlayerNameLength", Player_MaxPlayerNameLength);
    f("PlayerChangeNameCostNectar", PlayerChangeNameCostNectar);
    f("Player_FacebookLikeBonus", Player_FacebookLikeBonus);
    f("Player_InstagramLikeBonus", Player_InstagramLikeBonus);
    f("Player_InviterReward", Player_InviterReward);
    f("Player_InviteeReward", Player_InviteeReward);
    f("Player_TribeCreationCost", Player_TribeCreationCost);
    f("Player_TribeJoinLevelLimit", Player_TribeJoinLevelLimit);
    f("Player_PokeGold", Player_PokeGold);
    f("Player_MinimumDonationAmount", Player_MinimumDonationAmount);
    f("Tribe_ChiefMessageTitleCharacterLimit", Tribe_ChiefMessageTitleCharacterLimit);
    f("Tribe_ChiefMessageBodyCharacterLimit", Tribe_ChiefMessageBodyCharacterLimit);
    f("FakeTribe_OffenseBuildingLevel", FakeTribe_OffenseBuildingLevel);
    f("FakeTribe_DefenseBuildingLevel", FakeTribe_DefenseBuildingLevel);
    // One of the `divisors`, for which setByName refuses a number below 1; a new value that the
    // game divides by belongs in that list as well.
    f("Maximum_Trainees_Per_Level", Maximum_Trainees_Per_Level);
    f("Coach_base_reward", Coach_base_reward);
    f("Messages_PeriodicalCheckTimer", Messages_PeriodicalCheckTimer);
    f("Messages_MessageMaxLength", Messages_MessageMaxLength);
    f("Can_Open_Local_Ranking", Can_Open_Local_Ranking);
    f("Ranking_NumberOfTopPlayersToFetch", Ranking_NumberOfTopPlayersToFetch);
    f("Ranking_NumberOfNearPlayersToFetch", Ranking_NumberOfNearPlayersToFetch);
    f("Ranking_NumberOfTopTribesToFetch", Ranking_NumberOfTopTribesToFetch);
    f("Ranking_NumberOfNearTribesToFetch", Ranking_NumberOfNearTribesToFetch);
    f("Ranking_NumberOfLocalTopPlayersToFetch", Ranking_NumberOfLocalTopPlayersToFetch);
    f("Ranking_NumberOfLocalNearPlayersToFetch", Ranking_NumberOfLocalNearPlayersToFetch);
    f("Opponent_numberOfFetchOpponent", Opponent_numberOfFetchOpponent);
    f("DAILY_REWARD_MAX_DAY", DAILY_REWARD_MAX_DAY);
    f("RATING_WINNER_DIVISOR", RATING_WINNER_DIVISOR);
    // A map, so setByName takes it only from a Json object.
    f("ACHIEVEMENTS_REWARDS", ACHIEVEMENTS_REWARDS);
    f("Quest_InitialQuestPower", Quest_InitialQuestPower);
    f("Quest_InitialQuestGold", Quest_InitialQuestGold);
    f("Quest_CostPerPowerRatio", Quest_CostPerPowerRatio);
    f("Quest_CostPerPowerRatioExponent", Quest_CostPerPowerRatioExponent);
    f("Quest_DefenceMultiplier", Quest_DefenceMultiplier);
    f("Quest_BossStep", Quest_BossStep);
    f("Quest_BossPowerMultiplier", Quest_BossPowerMultiplier);
    f("Quest_PurgeStep", Quest_PurgeStep);
    f("Quest_Coef", Quest_Coef);
    f("Quest_Exponent", Quest_Exponent);
    f("Quest_DefenceMin", Quest_DefenceMin);
    f("QUEST_MAP_FINISHED_REWARD", QUEST_MAP_FINISHED_REWARD);
    f("Scout_CostRelCoef", Scout_CostRelCoef);
    f("Scout_CostMax", Scout_CostMax);
    f("Scout_CostBase", Scout_CostBase);
    f("Battle_XPRewardMultiplier", Battle_XPRewardMultiplier);
    f("Battle_XPDividerOffset", Battle_XPDividerOffset);
    f("Battle_XPDividerLogBase", Battle_XPDividerLogBase);
    f("BONUS_XP_MULTIPLIER", BONUS_XP_MULTIPLIER);
    f("BONUS_GOLD_MULTIPLIER", BONUS_GOLD_MULTIPLIER);
    f("BONUS_SCORE_MULTIPLIER", BONUS_SCORE_MULTIPLIER);
    f("LIVE_BATTLE_CHOOSE_TIMEOUT", LIVE_BATTLE_CHOOSE_TIMEOUT);
    f("LIVE_BATTLE_FIRST_ROUND_TIME", LIVE_BATTLE_FIRST_ROUND_TIME);
    f("LIVE_BATTLE_ROUND_TIME", LIVE_BATTLE_ROUND_TIME);
    f("LIVE_BATTLE_HELP_TIMEOUT", LIVE_BATTLE_HELP_TIMEOUT);
    f("LIVE_BATTLE_GAME_TIMEOUT", LIVE_BATTLE_GAME_TIMEOUT);
    f("LIVE_BATTLE_LORD_COUNT", LIVE_BATTLE_LORD_COUNT);
    f("WAR_MASTER_WON_RATIO", WAR_MASTER_WON_RATIO);
    f("COMMANDER_WON_RATIO", COMMANDER_WON_RATIO);
    f("LEAGUE_WON_COUNT", LEAGUE_WON_COUNT);
    f("Card_PriceModifier", Card_PriceModifier);
    f("Card_EnhancementCostModifier", Card_EnhancementCostModifier);
    f("Card_EnhancementModifier", Card_EnhancementModifier);
    f("Card_MaxEnhanceModifier", Card_MaxEnhanceModifier);
    f("Card_EnhanceRarityModifier", Card_EnhanceRarityModifier);
    f("Card_Vet_EnhancementModifier", Card_Vet_EnhancementModifier);
    f("Card_Vet_SacrificePowerModifier", Card_Vet_SacrificePowerModifier);
    f("Card_Vet_EnhanceRarityModifier", Card_Vet_EnhanceRarityModifier);
    f("Card_EnhanceMaximumCardPower", Card_EnhanceMaximumCardPower);
    f("Card_EnhanceNectarModifier", Card_EnhanceNectarModifier);
    f("MinimumNectarCostForEnhancement", MinimumNectarCostForEnhancement);
    f("Card_EnhanceWithNectarModifier", Card_EnhanceWithNectarModifier);
    f("Card_EvolutionCostModifier", Card_EvolutionCostModifier);
    f("Card_Vet_EvolutionCostModifier", Card_Vet_EvolutionCostModifier);
    f("Card_EvolutionEnhancePowerModifier", Card_EvolutionEnhancePowerModifier);
    // Negative by default. setByName sets a lower bound only for the divisors, so this one may
    // have either sign.
    f("Card_EvolutionCostCorrectionModifier", Card_EvolutionCostCorrectionModifier);
    f("Card_MonsterEvolutionMinRarity", Card_MonsterEvolutionMinRarity);
    f("Card_MonsterEvolutionMinCost", Card_MonsterEvolutionMinCost);
    f("Card_MonsterEvolutionMaxPower", Card_MonsterEvolutionMaxPower);
    f("Card_MonsterEvolutionPowerModifier", Card_MonsterEvolutionPowerModifier);
    f("Card_CooldownCostModifier", Card_CooldownCostModifier);
    f("Card_CooldownIncreaseModifier", Card_CooldownIncreaseModifier);
    f("Veteran_Cooldown_Modifier", Veteran_Cooldown_Modifier);
    f("Combo_Cost_Modifier", Combo_Cost_Modifier);
    f("Hero_AttributeMultiplier", Hero_AttributeMultiplier);
    f("Hero_EvolveBaseNectar", Hero_EvolveBaseNectar);
    f("Hero_FakePowerModifier", Hero_FakePowerModifier);
    f("Potion_Capacity", Potion_Capacity);
    f("Building_GoldMinePowerModifier1", Building_GoldMinePowerModifier1);
    f("Building_GoldMinePowerModifier2", Building_GoldMinePowerModifier2);
    f("Building_OffensePowerModifier", Building_OffensePowerModifier);
    f("Building_DefensePowerModifier", Building_DefensePowerModifier);
    f("Hero_BenefitModifier", Hero_BenefitModifier);
    f("Hero_Benefit_BlessingMaxMultiplier", Hero_Benefit_BlessingMaxMultiplier);
    f("Hero_Benefit_WisdomMaxMultiplier", Hero_Benefit_WisdomMaxMultiplier);
    f("Hero_Benefit_PowerMaxMultiplier", Hero_Benefit_PowerMaxMultiplier);
    f("Hero_BenefitDecreaseModifier", Hero_BenefitDecreaseModifier);
    f("Bank_Building_Max_Upgrade_level", Bank_Building_Max_Upgrade_level);
    f("Mine_Building_Max_Upgrade_level", Mine_Building_Max_Upgrade_level);
    f("Offence_Building_Max_Upgrade_level", Offence_Building_Max_Upgrade_level);
    f("Defence_Building_Max_Upgrade_level", Defence_Building_Max_Upgrade_level);
    f("Wage_Percent", Wage_Percent);
    f("WheelOfFortune_GoldPriceModifier", WheelOfFortune_GoldPriceModifier);
    f("Auction_MinPriceModifier", Auction_MinPriceModifier);
    f("Auction_MaxPriceModifier", Auction_MaxPriceModifier);
    f("Auction_BidModifier", Auction_BidModifier);
    f("Auction_PowerToGoldRatio", Auction_PowerToGoldRatio);
    f("Shop_GoldPacksDescendingOrder", Shop_GoldPacksDescendingOrder);
    f("CardPack_HeroBasePrice", CardPack_HeroBasePrice);
    f("CardPack_HeroPriceMultiplier", CardPack_HeroPriceMultiplier);
    f("Can_Open_Avatar_Pack", Can_Open_Avatar_Pack);
    f("Can_Open_Boosts_Pack", Can_Open_Boosts_Pack);
    // getShopMultiplier reads this and the next two: this one from level 100 to 299, the veteran
    // pair from 300 on.
    f("GoldPackMultiplier", GoldPackMultiplier);
    f("VeteranGoldPackMultiplier", VeteranGoldPackMultiplier);
    f("VeteranGoldPackDivider", VeteranGoldPackDivider);
    f("XP_BOOST_TOTAL_TIME", XP_BOOST_TOTAL_TIME);
    f("POWER_BOOST_TOTAL_TIME", POWER_BOOST_TOTAL_TIME);
    // Unlike the four tables of rows, this map is listed, so the stored record brings it back
    // through here. From the server's data applyServerConstants merges it item by item instead.
    f("BOOST_MULTIPLIERS", BOOST_MULTIPLIERS);
    // Setting this leaves getShopMultiplier as it is, since that has its own array.
    f("goldPack_Multiplier", goldPack_Multiplier);
    f("PackUnlocks", PackUnlocks);
    f("StoreCompeition_Bazaar_Active", StoreCompeition_Bazaar_Active);
    f("StoreCompeition_Bazaar_LostScore", StoreCompeition_Bazaar_LostScore);
    f("StoreCompeition_Bazaar_QuestScore", StoreCompeition_Bazaar_QuestScore);
    f("StoreCompeition_Bazaar_OfflineBattleScore", StoreCompeition_Bazaar_OfflineBattleScore);
    f("StoreCompeition_Bazaar_LiveBattleScore", StoreCompeition_Bazaar_LiveBattleScore);
    f("StoreCompeition_Bazaar_StartTimestamp", StoreCompeition_Bazaar_StartTimestamp);
    f("StoreCompeition_Bazaar_EndTimestamp", StoreCompeition_Bazaar_EndTimestamp);
    f("StoreCompeition_Myket_Active", StoreCompeition_Myket_Active);
    f("StoreCompeition_Myket_StartTimestamp", StoreCompeition_Myket_StartTimestamp);
    f("StoreCompeition_Myket_EndTimestamp", StoreCompeition_Myket_EndTimestamp);
    f("TapSell_Enabled", TapSell_Enabled);
    f("UnityAds_Enabled", UnityAds_Enabled);
    f("Chartboost_Enabled", Chartboost_Enabled);
    f("Admob_Enabled", Admob_Enabled);
    f("Adivery_Enabled", Adivery_Enabled);
    f("Is_Winter", Is_Winter);
    f("Is_Norouz", Is_Norouz);
    f("Is_Fall", Is_Fall);
    // Being listed, the two texts can also be set by name, without regard to Golden_Times; the
    // next setBonusTimeSeries overwrites them.
    f("bonus_Time_Begining", bonus_Time_Begining);
    f("bonus_Time_Ending", bonus_Time_Ending);
}
