#pragma once

#include "model/Balance.h"
#include "model/ItemModel.h"
#include "model/Offers.h"
#include "model/PlayerRecord.h"
#include "model/Tribe.h"
#include "rules/Boosts.h"
#include "rules/Heroes.h"

#include <set>

// Variants of the game that the server turns on for some players.
struct ServerSwitches {
    // The player's groups: "new_shop_test".
    Json abTests{};

    // Tutorial.
    bool betterQuestTutorial = false;
    bool forceToClickOnBattleButton = false;
    bool fasterLevelUp = false;
    bool betterLeagueTutorial = false;
    bool improveEnhanceTutorial = false;
    bool betterTutorialBackground = false;
    bool sendAllTutorialSteps = false;
    bool showTaskUntilLevelUp = false;
    bool restoreButtonName = false;
    bool heroTutorialAtFirst = false;
    bool heroTutorialAfterSecondQuest = false;
    bool heroTutorialAtFirstAndSelected = false;
    bool heroTutorialAtFirstAndSelectedWithAnimation = false;
    bool heroTutorialAtLevelFour = false;

    // Shop.
    bool isGoldPacksDescending = false;
    bool betterGoldPackMultiplier = false;
    bool betterGoldPackRatio = false;
    bool betterGoldPackRatioOnPrice = false;
    bool canUseVitrin = false;
    bool betterVitrinPromotion = false;

    // Looks.
    bool improveQuestMap = false;
    bool betterChooseDeck = false;
    bool rollingGold = false;
    bool durableBuildingsName = false;
    bool unifiedGoldIcon = false;
    bool fallBackground = false;
    // The new card art is on; and it is shown, which it is only in the first levels.
    bool newCards = false;
    bool showNewCards = false;
};

// The player's place in this week's league and in the last one's, as the profile names them. League 0 is none.
struct LeagueStanding {
    int leagueID = 0;
    int leagueRank = 0;
    int preLeagueID = 0;
    int preLeagueRank = 0;

    void fields(auto& f)
    {
        f("league_id", leagueID);
        f("league_rank", leagueRank);
        f("prev_league_id", preLeagueID);
        f("prev_league_rank", preLeagueRank);
    }
};

// All that belongs to the account of the one who plays. LoadReply.cpp says how each field is filled.
//
// A field is optional only where "none" means something else than 0, false or an empty text. All times are the
// server's.
struct PlayerState : PlayerRecord, ServerSwitches {
    // Account.
    bool isNameTemp = false;
    // The only way back to the account. Never logged.
    std::string restoreKey{};
    std::string inviteKey{};
    // False for one who has the tutorial before him.
    bool isExistingPlayer = false;
    bool hasVerifiedEmail = false;
    bool mobileNumberVerified = false;
    Seconds updatedAt = 0;
    Seconds lastLoadAt = 0;

    // Profile. Mood and gender are rows of `gameData`, or null.
    const Mood* mood = nullptr;
    const GenderLabel* gender = nullptr;
    std::optional<int> birthYear{};
    std::optional<std::string> realName{};
    std::optional<std::string> address{};
    std::optional<std::string> phone{};
    // Each with the player's own count.
    std::vector<Medal> medals{};
    // Those that he has got. Besides, every player may use so many of the first ones of each set.
    std::set<int> avatars{};
    Table<int> numberOfFreeAvatars{};
    std::set<int> achievements{};

    // The Google account, as the phone last described it. Gender and birth date are passed on in whatever form.
    std::string googleId{};
    std::optional<std::string> googleName{};
    std::optional<std::string> googleEmail{};
    Json googleGender{};
    Json googleBirthDate{};

    // Progress and league.
    int totalQuests = 0;
    std::optional<int> wonBattleNum{};
    std::optional<int> lostBattleNum{};
    // The server's counter behind `check()`.
    std::int64_t q = 0;
    std::int64_t weeklyScore = 0;
    // 0 is no league; nothing is not known.
    std::optional<int> leagueId{};
    int leagueRank = 0;
    // When this week's round ends.
    Seconds leagueEndTime = 0;
    // What a won battle pays in this league and in the next one. 0 until the league has been looked at.
    std::int64_t currentLeagueBonus = 0;
    std::int64_t nextLeagueBonus = 0;
    // Of the cards that this league gives as prizes, on average.
    std::int64_t rewardAVGPower = 0;
    // Where the player lives, and his rank there. Only rankings tell.
    std::string region{};
    int localRank = 0;
    int preLeagueID = 0;
    int preLeagueRank = 0;
    // Nothing until it has been asked for.
    std::optional<LeagueStanding> leagueInfo{};

    // Currencies and prices.
    Balance gold{};
    // The gold that the home screen has last told the player of.
    std::int64_t previousGoldAmount = 0;
    Balance nectar{};
    Balance potionAmount{};
    std::int64_t potionPrice = 0;
    double nectarPrice = 0;
    int cooldownsBoughtToday = 0;

    // Cards and heroes.
    UserCards cards{};
    int loadedCardCount = 0;
    // The base cards that the player has seen.
    std::vector<int> collection{};
    int numberOfviewCards = 0;
    std::vector<int> availableIdsOfComboSet{};
    // The base card of the hero who goes into battle, or 0.
    int activeHeroID = 0;
    // By base card.
    Table<Hero> heroSet{};
    // Every item of the game, owned or not.
    Table<ItemModel> heroItems{};
    int heroMaxRarity = 0;

    // Mine, bank and boosts.
    std::optional<Building> goldBuilding{};
    std::optional<Building> bankBuilding{};
    std::optional<Seconds> lastGoldCollectAt{};
    bool goldCollectionAllowed = false;
    std::optional<Seconds> goldCollectionAllowedAt{};
    // In percent.
    double goldCollectionExtraction = 0;
    bool isMineBuildingLimited = false;
    bool canShowMineExtractionDetails = false;
    bool depositsPurchaseToBank = false;
    std::optional<Boost> xpBoost{};
    std::optional<Boost> powerBoost{};
    // When the golden hour ends.
    std::optional<Seconds> bonusEndTime{};

    // Tribe and school.
    std::optional<Tribe> tribe{};
    // The newcomers' chat room, for a player without a tribe.
    std::optional<int> firstChatId{};
    bool coachTest = false;
    std::string trainerName{};
    std::string trainerTribe{};
    bool trainer = false;
    std::optional<int> coachTribeID{};
    int numberOfTrainedPlayers = 0;

    // Offers.
    Table<Bundle> bundles{};
    // The one that the home screen shows.
    std::optional<int> activeBundleId{};
    bool canBuyBundle = false;
    std::optional<Ladder> ladder{};
    bool canAccessLadder = false;
    std::vector<Sale> saleInfo{};
    int avatarnumFreeSlots = 0;

    // Adverts: the providers to try in order, those to pick from at random, and which of them may be used.
    std::vector<Advertisement_Provider> advertisment_providers_waterfall{};
    std::vector<Advertisement_Provider> advertisment_providers_random{};
    bool canShowTapSell = false;
    bool canShowUnityAds = false;
    bool canShowChartboost = false;
    bool canShowAdmob = false;
    bool canShowAdivery = false;

    // Daily reward and chance box.
    bool hasDailyReward = false;
    int currentDayNumber = 0;
    std::optional<Seconds> nextDailyRewardTime{};
    std::int64_t dailyRewardBaseGold = 0;
    bool mustShowChanceBox = false;
    Seconds chanceBoxOpenningTime = 0;
    // He has bought the special membership in this run. No load tells of it.
    bool isSubscribedToCharkhoneh = false;

    // Messages and versions.
    int newMessageNumber = 0;
    bool hasMessages = false;
    std::string emergencyMessage{};
    std::string updateMessage{};
    // The lowest version that may play, and the one below which an update is advised. Empty if there is none.
    std::string latestAppVersion{};
    std::string latestAppVersionForNotice{};
};
