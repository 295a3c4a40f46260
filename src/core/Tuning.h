#pragma once

#include "base/Fields.h"
#include "core/BuildingTables.h"

// A bonus hour, as "21:00" and "22:00".
struct GoldenTime {
    std::string startTime{};
    std::string endTime{};

    void fields(auto& f)
    {
        f("startTime", startTime);
        f("endTime", endTime);
    }
};

// The numbers that the game is balanced by. A plain value: the client's is `Constants`, the stand-in server holds its
// own, and the rules take one as an argument. The server may replace whatever is in here. Gold, nectar and power
// are 64 bits wide.
struct Tuning {
    // Of this set of values.
    int version = 137;
    // Whether the card table is downloaded at start.
    bool isNeedToUpdateCards = false;

    // The player level from which a feature is offered.
    int UnlockLevel_Hero = 2;
    int UnlockLevel_Enhance = 2;
    int UnlockLevel_Battle = 3;
    int UnlockLevel_HeroItems = 4;
    int UnlockLevel_Mine = 5; // and the bank
    int UnlockLevel_Tribe = 6;
    int UnlockLevel_Auction = 7;
    int UnlockLevel_League = 8;
    int UnlockLevel_StoreCompetitions = 8;
    int UnlockLevel_LiveBattle = 9;
    int UnlockLevel_Boosts = 12;
    int UnlockLevel_Combos = 15;
    int UnlockLevel_Potions = 15;
    int UnlockLevel_School = 50;
    int MaximumLevelToShowNewSeriesOfCards = 4; // shown only below it
    int Max_Player_level_For_Tasks = 10;        // checked up to it
    int MinPlayerLevelForChangingName = 100;

    // Player, tribe, messages and rankings.
    double Player_LevelMultiplier = 1.3;
    double Player_LevelExpo = 2.7;
    int Player_MaxPlayerNameLength = 16;
    std::int64_t PlayerChangeNameCostNectar = 1000;
    std::int64_t Player_FacebookLikeBonus = 2000;
    std::int64_t Player_InstagramLikeBonus = 2000;
    std::int64_t Player_InviterReward = 5000;
    std::int64_t Player_InviteeReward = 1000;
    std::int64_t Player_TribeCreationCost = 15000;
    int Player_TribeJoinLevelLimit = 6;
    std::int64_t Player_PokeGold = 500;
    std::int64_t Player_MinimumDonationAmount = 100;
    int Tribe_ChiefMessageTitleCharacterLimit = 20;
    int Tribe_ChiefMessageBodyCharacterLimit = 200;
    int FakeTribe_OffenseBuildingLevel = 1;
    int FakeTribe_DefenseBuildingLevel = 1;
    int Maximum_Trainees_Per_Level = 5;
    std::int64_t Coach_base_reward = 100000;
    int Messages_PeriodicalCheckTimer = 60000; // milliseconds
    int Messages_MessageMaxLength = 2048;
    bool Can_Open_Local_Ranking = false;
    int Ranking_NumberOfTopPlayersToFetch = 100;
    int Ranking_NumberOfNearPlayersToFetch = 5;
    int Ranking_NumberOfTopTribesToFetch = 100;
    int Ranking_NumberOfNearTribesToFetch = 5;
    int Ranking_NumberOfLocalTopPlayersToFetch = 100;
    int Ranking_NumberOfLocalNearPlayersToFetch = 5;
    int Opponent_numberOfFetchOpponent = 5;
    int DAILY_REWARD_MAX_DAY = 30;
    int RATING_WINNER_DIVISOR = 10; // every so many wins the player is asked for a rating
    // Gold, by achievement.
    std::map<int, std::int64_t> ACHIEVEMENTS_REWARDS{{2001, 100}, {2002, 200},  {2003, 300}, {2004, 400},
                                                     {2005, 500}, {2006, 600},  {2007, 700}, {2008, 800},
                                                     {2009, 900}, {2010, 1000}, {2011, 1100}};

    // Battles, quests and live battles.
    std::int64_t Quest_InitialQuestPower = 35;
    std::int64_t Quest_InitialQuestGold = 40;
    double Quest_CostPerPowerRatio = 230;
    double Quest_CostPerPowerRatioExponent = 0.002;
    double Quest_DefenceMultiplier = 14;
    int Quest_BossStep = 10;
    double Quest_BossPowerMultiplier = 2;
    int Quest_PurgeStep = 30;
    double Quest_Coef = 0.4761;
    double Quest_Exponent = 1.0786;
    std::int64_t Quest_DefenceMin = 40;
    std::int64_t QUEST_MAP_FINISHED_REWARD = 10000; // gold
    double Scout_CostRelCoef = 0.05;
    std::int64_t Scout_CostMax = 20000;
    std::int64_t Scout_CostBase = 80;
    double Battle_XPRewardMultiplier = 1.3;
    double Battle_XPDividerOffset = 5;
    double Battle_XPDividerLogBase = 10;
    double BONUS_XP_MULTIPLIER = 2;
    double BONUS_GOLD_MULTIPLIER = 2;
    double BONUS_SCORE_MULTIPLIER = 2;
    int LIVE_BATTLE_CHOOSE_TIMEOUT = 27;   // seconds in which a ticket can be taken
    int LIVE_BATTLE_FIRST_ROUND_TIME = 28; // seconds
    int LIVE_BATTLE_ROUND_TIME = 10;       // seconds
    int LIVE_BATTLE_HELP_TIMEOUT = 37;     // seconds in which help can be asked
    int LIVE_BATTLE_GAME_TIMEOUT = 67;     // seconds
    int LIVE_BATTLE_LORD_COUNT = 3000;     // for a medal
    int WAR_MASTER_WON_RATIO = 90;         // percent, for a medal
    int COMMANDER_WON_RATIO = 70;          // percent, for a medal
    int LEAGUE_WON_COUNT = 5;              // for a medal

    // Cards, heroes and potions.
    double Card_PriceModifier = 100;
    double Card_EnhancementCostModifier = 0.1;
    double Card_EnhancementModifier = 0.2;
    double Card_MaxEnhanceModifier = 45;
    double Card_EnhanceRarityModifier = 0.7;
    double Card_Vet_EnhancementModifier = 0.02;
    double Card_Vet_SacrificePowerModifier = 1.5;
    double Card_Vet_EnhanceRarityModifier = 0.4;
    std::int64_t Card_EnhanceMaximumCardPower = 1450000000;
    double Card_EnhanceNectarModifier = 1;
    std::int64_t MinimumNectarCostForEnhancement = 100;
    double Card_EnhanceWithNectarModifier = 0;
    double Card_EvolutionCostModifier = 1;
    double Card_Vet_EvolutionCostModifier = 2;
    double Card_EvolutionEnhancePowerModifier = 1;
    double Card_EvolutionCostCorrectionModifier = -2;
    int Card_MonsterEvolutionMinRarity = 5;
    std::int64_t Card_MonsterEvolutionMinCost = 400000000;
    std::int64_t Card_MonsterEvolutionMaxPower = 300000000;
    double Card_MonsterEvolutionPowerModifier = 100000000;
    double Card_CooldownCostModifier = 0.25;
    double Card_CooldownIncreaseModifier = 0.2;
    double Veteran_Cooldown_Modifier = 0.1;
    double Combo_Cost_Modifier = 1;
    double Hero_AttributeMultiplier = 2;
    double Hero_EvolveBaseNectar = 0.08;
    double Hero_FakePowerModifier = 0.016666667;
    int Potion_Capacity = 50;

    // Buildings.
    double Building_GoldMinePowerModifier1 = 0.7;
    double Building_GoldMinePowerModifier2 = 3;
    double Building_OffensePowerModifier = 0.1;
    double Building_DefensePowerModifier = 0.1;
    double Hero_BenefitModifier = 0.01;
    double Hero_Benefit_BlessingMaxMultiplier = 4;
    double Hero_Benefit_WisdomMaxMultiplier = 1.1;
    double Hero_Benefit_PowerMaxMultiplier = 5;
    double Hero_BenefitDecreaseModifier = 3;
    int Bank_Building_Max_Upgrade_level = 7;
    int Mine_Building_Max_Upgrade_level = 8;
    int Offence_Building_Max_Upgrade_level = 44;
    int Defence_Building_Max_Upgrade_level = 44;
    int Wage_Percent = 9; // the bank's wage
    double WheelOfFortune_GoldPriceModifier = 3000;

    // Shop, auction and boosts.
    double Auction_MinPriceModifier = 0.75;
    double Auction_MaxPriceModifier = 1.5;
    double Auction_BidModifier = 0.05;
    double Auction_PowerToGoldRatio = 8;
    bool Shop_GoldPacksDescendingOrder = false;
    std::int64_t CardPack_HeroBasePrice = 150;
    double CardPack_HeroPriceMultiplier = 50;
    bool Can_Open_Avatar_Pack = true;
    bool Can_Open_Boosts_Pack = true;
    double GoldPackMultiplier = 3;
    double VeteranGoldPackMultiplier = 80;
    double VeteranGoldPackDivider = 20;
    int XP_BOOST_TOTAL_TIME = 18000;    // seconds
    int POWER_BOOST_TOTAL_TIME = 18000; // seconds
    // By shop item: four experience boosts, then three power boosts.
    std::map<int, double> BOOST_MULTIPLIERS{{18, 1.5}, {19, 2}, {20, 3}, {21, 5}, {22, 1.05}, {23, 1.1}, {24, 1.2}};
    std::vector<double> goldPack_Multiplier{2.5, 4.5, 7, 10, 12.5, 16, 20, 25, 30};
    std::vector<int> PackUnlocks{4, 10, 20, 50};

    // Tournaments that the stores run.
    bool StoreCompeition_Bazaar_Active = true;
    double StoreCompeition_Bazaar_LostScore = 0.1;
    double StoreCompeition_Bazaar_QuestScore = 0.3;
    double StoreCompeition_Bazaar_OfflineBattleScore = 0.6;
    double StoreCompeition_Bazaar_LiveBattleScore = 1;
    std::int64_t StoreCompeition_Bazaar_StartTimestamp = 1637962615;
    std::int64_t StoreCompeition_Bazaar_EndTimestamp = 1638063415;
    bool StoreCompeition_Myket_Active = true;
    std::int64_t StoreCompeition_Myket_StartTimestamp = 1637962615;
    std::int64_t StoreCompeition_Myket_EndTimestamp = 1638063415;

    // Advertising and seasons.
    bool TapSell_Enabled = true;
    bool UnityAds_Enabled = false;
    bool Chartboost_Enabled = true;
    bool Admob_Enabled = false;
    bool Adivery_Enabled = true;
    bool Is_Winter = false;
    bool Is_Norouz = false;
    bool Is_Fall = false;

    // The gold that leads from a level to the next. Where there is none, the level is the last.
    BuildingTable<std::int64_t> Building_UpgradeCosts = builtInUpgradeCosts();
    // Gold that the mine and the bank hold, members of the main hall, and percent for the other three.
    BuildingTable<double> Building_Benefits = builtInBenefits();
    // Card slots of the mine and the two military buildings.
    BuildingTable<int> Building_MaxAssign = builtInMaxAssign();

    // Bonus hours, by row from 0.
    std::map<int, GoldenTime> Golden_Times{{0, {"06:44", "07:14"}}, {1, {"21:00", "22:00"}}};
    // Their starts and their ends, separated by blanks.
    std::string bonus_Time_Begining = "6:44 21:00";
    std::string bonus_Time_Ending = "7:14 22:00";

    // Numbers and flags that the server has sent under names that this build doesn't know.
    Json::Object otherValues{};

    // Rebuilds the two texts from `Golden_Times`.
    void setBonusTimeSeries();

    // What the shop's prices and gold packs are multiplied by for a player of this level.
    double getShopMultiplier(int playerLevel) const;
    // In nectar, not rounded. Packs come in the sizes 10, 20, 50 and 100.
    std::optional<double> getBoostPackPrice(int size, int playerLevel, double nectarPrice) const;

    // The named values, but for the four tables of rows: those are merged cell by cell and never replaced whole.
    void fields(Fields& f);
};
