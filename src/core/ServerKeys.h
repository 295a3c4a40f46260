#pragma once

#include "core/Tuning.h"

// How the server's constants name and shape the tuning values. The stand-in server writes by these tables what the
// client reads by them.

struct ServerKey {
    // The server's spelling, to be matched character for character. This and `name` are plain
    // pointers to text, so `==` between two of them compares addresses; wrap one in
    // `std::string_view` to compare the words. Rows are filled by position: `{"POKE_GOLD",
    // "Player_PokeGold"}` leaves `isKept` at true, and only the four building maximum levels at
    // the end pass false. A new field belongs after `isKept` with a default, or the existing rows
    // change meaning.
    const char* key;
    // The member of `Tuning`.
    const char* name;
    // Whether "constants.txt" carries the value to the next start.
    bool isKept = true;
};

// A value that is not listed goes by its own name.
inline constexpr ServerKey serverKeys[] = {
    {"LATEST_CONSTANTS_VERSION", "version"},
    {"FACEBOOK_LIKE_REWARD_AMOUNT", "Player_FacebookLikeBonus"},
    {"INSTAGRAM_LIKE_REWARD_AMOUNT", "Player_InstagramLikeBonus"},
    {"MESSAGE_MAX_LENGTH", "Messages_MessageMaxLength"},
    {"TRIBE_CREATION_COST", "Player_TribeCreationCost"},
    {"TRIBE_JOIN_LEVEL_LIMIT", "Player_TribeJoinLevelLimit"},
    {"INITIAL_QUEST_GOLD_REWARD", "Quest_InitialQuestGold"},
    {"INITIAL_QUEST_POWER", "Quest_InitialQuestPower"},
    {"COST_PER_POWER_RATIO", "Quest_CostPerPowerRatio"},
    {"COST_PER_POWER_RATIO_EXPONENT", "Quest_CostPerPowerRatioExponent"},
    {"QUEST_DEFENCE_MIN", "Quest_DefenceMin"},
    {"NEW_QUEST_COEF", "Quest_Coef"},
    {"NEW_QUEST_EXPONENT", "Quest_Exponent"},
    {"QUEST_DEFENCE_MULTIPLIER", "Quest_DefenceMultiplier"},
    {"QUEST_STEP", "Quest_BossStep"},
    {"QUEST_BOSS_POWER_MULTIPLIER", "Quest_BossPowerMultiplier"},
    {"OFFENSE_CARDPOWER_BONUS_MODIFIER", "Building_OffensePowerModifier"},
    {"DEFENSE_CARDPOWER_BONUS_MODIFIER", "Building_DefensePowerModifier"},
    {"ENHANCEMENT_COST_MODIFIER", "Card_EnhancementCostModifier"},
    {"ENHANCE_MODIFIER", "Card_EnhancementModifier"},
    {"ENHANCE_RARITY_MODIFIER", "Card_EnhanceRarityModifier"},
    {"VET_ENHANCE_MODIFIER", "Card_Vet_EnhancementModifier"},
    {"VET_ENHANCE_RARITY_MODIFIER", "Card_Vet_EnhanceRarityModifier"},
    {"CARD_PRICE_MODIFIER", "Card_PriceModifier"},
    {"CARD_MAX_ENHANCE_MODIFIER", "Card_MaxEnhanceModifier"},
    {"EVOLUTION_COST_MODIFIER", "Card_EvolutionCostModifier"},
    {"VET_EVOLUTION_COST_MODIFIER", "Card_Vet_EvolutionCostModifier"},
    {"ENHANCEMENT_EVOLUTION_POWER_MODIFIER", "Card_EvolutionEnhancePowerModifier"},
    {"ENHANCE_MAXIMUM_CARD_POWER", "Card_EnhanceMaximumCardPower"},
    {"CARD_COOLDOWN_BUY_MODIFIER", "Card_CooldownCostModifier"},
    {"CARD_COOLDOWN_INCREASE_MODIFIER", "Card_CooldownIncreaseModifier"},
    {"GOLD_MINE_POWER_MODIFIER1", "Building_GoldMinePowerModifier1"},
    {"GOLD_MINE_POWER_MODIFIER2", "Building_GoldMinePowerModifier2"},
    {"LEVEL_MULTIPLIER", "Player_LevelMultiplier"},
    {"POKE_GOLD", "Player_PokeGold"},
    {"MINIMUM_DONATION_AMOUNT", "Player_MinimumDonationAmount"},
    {"INVITATION_INVITER_REWARD", "Player_InviterReward"},
    {"INVITATION_INVITEE_REWARD", "Player_InviteeReward"},
    {"MAX_PLAYER_NAME_LENGTH", "Player_MaxPlayerNameLength"},
    {"ATTACK_XP_MODIFIER", "Battle_XPRewardMultiplier"},
    {"ATTACK_XP_DIVIDER_OFFSET", "Battle_XPDividerOffset"},
    {"ATTACK_XP_DIVIDER_LOG_BASE", "Battle_XPDividerLogBase"},
    {"GOLD_PACK_MULTIPLIER", "GoldPackMultiplier"},
    {"VETERAN_GOLD_PACK_MULTIPLIER", "VeteranGoldPackMultiplier"},
    {"VETERAN_GOLD_PACK_DIVIDER", "VeteranGoldPackDivider"},
    {"SCOUT_COST_MAX", "Scout_CostMax"},
    {"SCOUT_COST_BASE", "Scout_CostBase"},
    {"SCOUT_COST_REL_COEF", "Scout_CostRelCoef"},
    {"CAN_OPEN_AVATAR_PACK", "Can_Open_Avatar_Pack"},
    {"CAN_OPEN_BOOSTS_PACK", "Can_Open_Boosts_Pack"},
    {"UNLOCK_LEVEL_BOOSTS", "UnlockLevel_Boosts"},
    {"BONUS_TIME_BEGINING", "bonus_Time_Begining"},
    {"BONUS_TIME_ENDING", "bonus_Time_Ending"},
    {"VETERAN_COOLDOWN_MODIFIER", "Veteran_Cooldown_Modifier"},
    {"CARD_VET_SACRIFICE_POWER_MODIFIER", "Card_Vet_SacrificePowerModifier"},
    {"RATING_WIN_DIVISOR", "RATING_WINNER_DIVISOR"},
    {"TRIBE_TEMPORARY_BENEFIT_OFFENSE_BUILDING_LEVEL", "FakeTribe_OffenseBuildingLevel"},
    {"TRIBE_TEMPORARY_BENEFIT_DEFENSE_BUILDING_LEVEL", "FakeTribe_DefenseBuildingLevel"},
    {"GOLD_PACKS_SORT_DESC", "Shop_GoldPacksDescendingOrder"},
    {"CARD_COMBO_COST_MODIFIER", "Combo_Cost_Modifier"},
    {"POTION_CAPACITY", "Potion_Capacity"},
    {"TAPSELL_ENABLED", "TapSell_Enabled"},
    {"UNITYADS_ENABLED", "UnityAds_Enabled"},
    {"ADMOB_ENABLED", "Admob_Enabled"},
    {"CHARTBOOST_ENABLED", "Chartboost_Enabled"},
    {"ADIVERY_ENABLED", "Adivery_Enabled"},
    {"COACH_BASE_REWARD", "Coach_base_reward"},
    {"UNLOCK_LEVEL_COACH", "UnlockLevel_School"},
    {"CAN_OPEN_LOCAL_RANKING", "Can_Open_Local_Ranking"},
    {"IS_WINTER", "Is_Winter"},
    {"IS_NOROUZ", "Is_Norouz"},
    {"IS_FALL", "Is_Fall"},
    {"AUCTION_MIN_PRICE_MODIFIER", "Auction_MinPriceModifier"},
    {"AUCTION_MAX_PRICE_MODIFIER", "Auction_MaxPriceModifier"},
    {"AUCTION_BID_MODIFIER", "Auction_BidModifier"},
    {"POWER_TO_GOLD_RATIO", "Auction_PowerToGoldRatio"},
    {"HEROITEM_ATTRIBUTE_MULTIPLIER", "Hero_AttributeMultiplier"},
    {"HERO_CARD_PACK_PRICE_MULTIPLIER", "CardPack_HeroPriceMultiplier"},
    {"HERO_CARD_PACK_BASE_PRICE", "CardPack_HeroBasePrice"},
    {"HERO_EVOLVE_BASE_NECTAR", "Hero_EvolveBaseNectar"},
    {"UPDATE_BASE_CARDS_DATA", "isNeedToUpdateCards"},
    {"HERO_BENEFIT_MODIFIER", "Hero_BenefitModifier"},
    {"HERO_BENEFIT_BLESSING_MAX_MULTIPLIER", "Hero_Benefit_BlessingMaxMultiplier"},
    {"HERO_BENEFIT_WISDOM_MAX_MULTIPLIER", "Hero_Benefit_WisdomMaxMultiplier"},
    {"HERO_BENEFIT_POWER_MAX_MULTIPLIER", "Hero_Benefit_PowerMaxMultiplier"},
    {"HERO_BENEFIT_DECREASE_MODIFIER", "Hero_BenefitDecreaseModifier"},
    {"ENHANCE_NECTARIFY_MODIFIER", "Card_EnhanceWithNectarModifier"},
    {"WHEELOFFORTUNE_GOLD_PRICE_MODIFIER", "WheelOfFortune_GoldPriceModifier"},
    {"EVOLUTION_COST_CORRECTION_MODIFIER", "Card_EvolutionCostCorrectionModifier"},
    {"MONSTER_EVOLUTION_FORMULA_CHANGE_MIN_RARITY", "Card_MonsterEvolutionMinRarity"},
    {"MONSTER_EVOLUTION_FORMULA_CHANGE_MIN_COST", "Card_MonsterEvolutionMinCost"},
    {"MONSTER_EVOLUTION_FORMULA_CHANGE_MAX_POWER", "Card_MonsterEvolutionMaxPower"},
    {"MONSTER_EVOLUTION_FORMULA_CHANGE_POWER_MODIFIER", "Card_MonsterEvolutionPowerModifier"},
    {"MIN_PLAYER_LEVEL_CHANGE_NAME", "MinPlayerLevelForChangingName"},
    {"PLAYER_CHANGE_NAME_COST_NECTAR", "PlayerChangeNameCostNectar"},
    {"BUILDING_BANK_MAX_LEVEL", "Bank_Building_Max_Upgrade_level", false},
    {"BUILDING_MINE_MAX_LEVEL", "Mine_Building_Max_Upgrade_level", false},
    {"BUILDING_OFFENCE_MAX_LEVEL", "Offence_Building_Max_Upgrade_level", false},
    {"BUILDING_DEFENCE_MAX_LEVEL", "Defence_Building_Max_Upgrade_level", false},
};

// One column of a building table, sent as a list.
struct BuildingList {
    // How the numbers of a list are to be read: which level the first one belongs to, and whether
    // it is a plain amount, a share or a multiplier. The start matters when indexing: entry 2,
    // counted from 0, is level 2 in the lists that start at level 0, but level 3 in `factors`.
    enum Kind {
        // From level 0, as they are.
        costs,
        // Read like `costs`: {500, 800} means 500 at level 0 and 800 at level 1, with no scaling.
        capacities,
        // Also plain amounts from level 0, kept apart from `capacities` because the gold building
        // has both: `gold_building_capacity_list` and `gold_building_card_capacity_per_level`.
        slots,
        // From level 0: 0.25 for a bonus of 25 percent.
        fractions,
        // From level 1: 0.75 for a reduction of 25 percent.
        factors,
    };

    // The server's name for the list. It does not identify a row by itself:
    // `card_capacity_per_level` stands in two rows, so one list serves the offensive and the
    // defensive building. Code that stops at the first match would miss the defensive one.
    const char* key;
    // Together with `type` this names one column, and no two rows share the pair.
    Kind kind;
    BuildingType type;
};

// Not every building has every kind: the cooldown building, for instance, has costs and `factors`
// but no capacities or slots. Fractions and factors point opposite ways. A bonus of 25 percent is
// sent as 0.25 and grows with the number, while a reduction of 25 percent is sent as 0.75, since 1
// - 0.25 = 0.75, and grows as the number falls. A row with the wrong kind would therefore turn a
// 25 percent reduction into a 75 percent bonus.
inline constexpr BuildingList buildingLists[] = {
    {"gold_building_upgrade_cost", BuildingList::costs, BuildingType::gold},
    {"cooldown_building_upgrade_cost", BuildingList::costs, BuildingType::cooldown},
    {"mainhall_building_upgrade_cost", BuildingList::costs, BuildingType::mainhall},
    {"defense_building_upgrade_cost", BuildingList::costs, BuildingType::defensive},
    {"offense_building_upgrade_cost", BuildingList::costs, BuildingType::offensive},
    {"bank_building_upgrade_cost", BuildingList::costs, BuildingType::bank},
    {"gold_building_capacity_list", BuildingList::capacities, BuildingType::gold},
    {"mainhall_building_capacity_list", BuildingList::capacities, BuildingType::mainhall},
    {"bank_building_capacity_list", BuildingList::capacities, BuildingType::bank},
    {"offense_building_bonus", BuildingList::fractions, BuildingType::offensive},
    {"defense_building_bonus", BuildingList::fractions, BuildingType::defensive},
    {"cooldown_modifiers", BuildingList::factors, BuildingType::cooldown},
    {"card_capacity_per_level", BuildingList::slots, BuildingType::offensive},
    {"card_capacity_per_level", BuildingList::slots, BuildingType::defensive},
    {"gold_building_card_capacity_per_level", BuildingList::slots, BuildingType::gold},
};
