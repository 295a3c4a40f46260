#pragma once

// Paths on the game server, relative to `Constants.API_Path`. Those that only features call are named in a feature's
// own header, such as `TribeEndpoints.h`, which few files include.

// Start-up, data and pictures.
inline constexpr char API_Constants[] = "device/constants";
inline constexpr char API_LanguageUpdate[] = "player/languagepatch";
inline constexpr char API_Get_Error_Messages[] = "error/messages";
inline constexpr char API_FruitsExport[] = "cards/fruitsjsonexport";
inline constexpr char API_CardsExport[] = "cards/cardsjsonexport";
inline constexpr char API_TutorialExport[] = "metadata/TutorialData.json";
inline constexpr char API_TutorialLangEnExport[] = "i18n/en-US/Tutorial.json";
inline constexpr char API_TutorialLangFaExport[] = "i18n/fa-IR/Tutorial.json";
inline constexpr char API_ComboExport[] = "metadata/CardComboData.json";
inline constexpr char API_ComboLangEnExport[] = "i18n/en-US/CardComboLanguage.json";
inline constexpr char API_ComboLangFaExport[] = "i18n/fa-IR/CardComboLanguage.json";
inline constexpr char API_HeroItemsExport[] = "cards/heroitemsjsonexport";
inline constexpr char API_HeroItemsLangEnExport[] = "i18n/en-US/BaseHeroItemsLanguage.json";
inline constexpr char API_HeroItemsLangFaExport[] = "i18n/fa-IR/BaseHeroItemsLanguage.json";
inline constexpr char API_FruitLangEnExport[] = "i18n/en-US/BaseFruitLanguage.json";
inline constexpr char API_FruitLangFaExport[] = "i18n/fa-IR/BaseFruitLanguage.json";
inline constexpr char API_ImageStorage[] = "cardpool/";
inline constexpr char API_ImageConfig[] = "config.json";

// Player and account.
inline constexpr char API_LoadPath[] = "player/load";
inline constexpr char API_PlayerComeback[] = "player/comeback";
inline constexpr char API_PROFILE_GET_PLAYER_INFO[] = "player/getplayerinfo";
inline constexpr char API_PROFILE_SET_PLAYER_INFO[] = "player/setplayerinfo";
inline constexpr char API_SET_SPLASH[] = "player/prepare";
inline constexpr char API_RegisterAchievements[] = "player/registerachievement";

// Cards, items and buildings.
inline constexpr char API_CooloffCard[] = "cards/cooloff";
inline constexpr char API_EnhanceCard[] = "cards/enhance";
inline constexpr char API_EnhanceCardWithNectar[] = "cards/nectarify";
inline constexpr char API_EvolveCard[] = "cards/evolve";
inline constexpr char API_Card_AddPotion[] = "cards/potionize";
inline constexpr char API_AuctionCreate[] = "auction/setcardforauction";
inline constexpr char API_BuyHeroItem[] = "store/buyheroitem";
inline constexpr char API_AssignCards[] = "cards/assign";
inline constexpr char API_UpgradeBuilding[] = "tribe/upgrade";

// Here because the request layer lets them wait behind the captcha.
inline constexpr char API_Battle[] = "battle/battle";
inline constexpr char API_Quest[] = "battle/quest";
inline constexpr char API_CollectGold[] = "cards/collectgold";

// Nothing calls these: the log stays on the device, and what players write to each other goes through the hub.
inline constexpr char API_Send_Log[] = "player/log";
inline constexpr char API_SendLogEvents[] = "statistics/log";
inline constexpr char API_SendMessage[] = "sendmessage.php";
