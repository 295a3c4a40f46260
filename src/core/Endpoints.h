#pragma once

// Paths on the game server, relative to `Constants.API_Path`.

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

// Player, account and rewards.
inline constexpr char API_LoadPath[] = "player/load";
inline constexpr char API_PlayerComeback[] = "player/comeback";
inline constexpr char API_PROFILE_GET_PLAYER_INFO[] = "player/getplayerinfo";
inline constexpr char API_PROFILE_SET_PLAYER_INFO[] = "player/setplayerinfo";
inline constexpr char API_SET_SPLASH[] = "player/prepare";
inline constexpr char API_SetEmail[] = "player/setemail";
inline constexpr char API_SET_MOBILE_NUMBER[] = "player/setmobilenumber";
inline constexpr char API_VERIFY_MOBILE_NUMBER[] = "player/verifymobilenumber";
inline constexpr char API_Captcha[] = "bot/getcaptcha";
inline constexpr char API_SubmitCaptcha[] = "bot/challengeresponse";
inline constexpr char API_CollectGold[] = "cards/collectgold";
inline constexpr char API_CardCollection[] = "cards/collection";
inline constexpr char API_DepositToBank[] = "player/deposittobank";
inline constexpr char API_WithdrawFromBank[] = "player/withdrawfrombank";
inline constexpr char API_PLAYER_FILL_POTION[] = "player/fillpotion";
inline constexpr char API_RedeemGift[] = "player/redeemgift";
inline constexpr char API_ClaimFBReward[] = "player/claimfbreward";
inline constexpr char API_ClaimInstagramReward[] = "player/claiminstagramreward";
inline constexpr char API_TURN_THE_WHEEL[] = "player/turnthewheel";
inline constexpr char API_CLAIM_AD_REWARD[] = "player/claimadvertismentreward";
inline constexpr char API_RegisterAchievements[] = "player/registerachievement";
inline constexpr char API_TutorialStateSet[] = "player/tutorial";

// Cards, heroes and buildings.
inline constexpr char API_CooloffCard[] = "cards/cooloff";
inline constexpr char API_EnhanceCard[] = "cards/enhance";
inline constexpr char API_EnhanceCardWithNectar[] = "cards/nectarify";
inline constexpr char API_EvolveCard[] = "cards/evolve";
inline constexpr char API_Card_AddPotion[] = "cards/potionize";
inline constexpr char API_SetHeroItems[] = "cards/equipheroitems";
inline constexpr char API_BuyHeroItem[] = "store/buyheroitem";
inline constexpr char API_AssignCards[] = "cards/assign";
inline constexpr char API_UpgradeBuilding[] = "tribe/upgrade";

// Battles and live battles.
inline constexpr char API_FetchBattleOpponenet[] = "battle/getopponents";
inline constexpr char API_Scout[] = "battle/scout";
inline constexpr char API_Battle[] = "battle/battle";
inline constexpr char API_Quest[] = "battle/quest";
inline constexpr char API_Live_Battle[] = "live-battle/livebattle";
inline constexpr char API_Live_Battle_help_[] = "live-battle/help";
inline constexpr char API_Live_Battle_SetCard[] = "live-battle/setcardforlivebattle";
inline constexpr char API_LiveBattleAck[] = "live-battle/livebattleack";
inline constexpr char API_LiveBattleChoose[] = "live-battle/livebattlechoose";
inline constexpr char API_LiveBattleHelpJoin[] = "live-battle/livebattlejoin";
inline constexpr char API_LiveBattleTriggerAbility[] = "live-battle/triggerability";

// Tribes, messages and rankings.
inline constexpr char API_CreateTribe[] = "tribe/create";
inline constexpr char API_RecommendedTribes[] = "tribe/recommended";
inline constexpr char API_FindTribe[] = "tribe/find";
inline constexpr char API_TribeMembers[] = "tribe/members";
inline constexpr char API_EditTribe[] = "tribe/edit";
inline constexpr char API_Donate[] = "tribe/donate";
inline constexpr char API_LeaveTribe[] = "tribe/leave";
inline constexpr char API_JoinRequest[] = "tribe/joinrequest";
inline constexpr char API_SendInviteRequest[] = "tribe/invite";
inline constexpr char API_PromoteUser[] = "tribe/promote";
inline constexpr char API_DemoteUser[] = "tribe/demote";
inline constexpr char API_KickUser[] = "tribe/kick";
inline constexpr char API_PokeUser[] = "tribe/poke";
inline constexpr char API_AcceptJoinRequest[] = "tribe/decidejoin";
inline constexpr char API_RejectJoinRequest[] = "tribe/decidejoin";
inline constexpr char API_AcceptInviteRequest[] = "tribe/decideinvite";
inline constexpr char API_RejectInviteRequest[] = "tribe/decideinvite";
inline constexpr char API_TribeInvisible[] = "tribe/invisible";
inline constexpr char API_BroadcastChiefMassage[] = "tribe/broadcast";
inline constexpr char API_TribeCoach[] = "tribe/coach";
inline constexpr char API_TribeReportChat[] = "tribe/reportchat";
inline constexpr char API_FetchSystemMessages[] = "message/systemmessages";
inline constexpr char API_FetchTribeBroadcastMessages[] = "message/tribebroadcast";
inline constexpr char API_FetchGlobalRankings[] = "ranking/global";
inline constexpr char API_FetchLocalRankings[] = "ranking/local";
inline constexpr char API_FetchRisingRanking[] = "ranking/rising";
inline constexpr char API_FetchTribeRanking[] = "ranking/tribe";
inline constexpr char API_FetchTribeRankingBasedOnSeed[] = "ranking/tribebasedonseed";
inline constexpr char API_FetchLeagueRanking[] = "ranking/league";
inline constexpr char API_FetchLeagueHistory[] = "ranking/leaguehistory";

// Shop, payments and auction.
inline constexpr char API_GetProductList[] = "store/getshopitems";
inline constexpr char API_BuyCardPack[] = "store/buycardpack";
inline constexpr char API_Buy_Boost_Pack[] = "store/buyboostpack";
inline constexpr char API_Buy_Avatar_Pack[] = "store/buyavatarpack";
inline constexpr char API_BuyGoldPack[] = "store/buygoldpack";
inline constexpr char API_BuyProgressBundle[] = "store/buyprogressbundle";
inline constexpr char API_CheckSubscription[] = "store/checksubscription";
inline constexpr char API_CancelSubscription[] = "store/cancelsubscription";
inline constexpr char API_AuctionSearch[] = "auction/search";
inline constexpr char API_AuctionUserSales[] = "auction/loadmyauctions";
inline constexpr char API_AuctionUserInvolved[] = "auction/loadmyparticipatedauctions";
inline constexpr char API_AuctionBid[] = "auction/bid";
inline constexpr char API_AuctionFollow[] = "auction/follow";
inline constexpr char API_AuctionSell[] = "auction/sellnow";
inline constexpr char API_AuctionCreate[] = "auction/setcardforauction";

inline constexpr char API_MyketGetUser[] = "liveops/myketgetuser";
inline constexpr char API_MyketPostScore[] = "liveops/myketpostscore";

// Nothing calls these: the log stays on the device, and what players write to each other goes through the hub.
inline constexpr char API_Send_Log[] = "player/log";
inline constexpr char API_SendLogEvents[] = "statistics/log";
inline constexpr char API_SendMessage[] = "sendmessage.php";

// The Sibche store's web service: relative to `Constants.Sibche_BaseURL`, and sent without the envelope.
inline constexpr char API_GetVCBalance[] = "user/getvcbalance/client/iOS/";
inline constexpr char API_SibcheLogin[] = "user/login/client/iOS/";
inline constexpr char API_SibcheRegister[] = "user/register/client/iOS/";
inline constexpr char API_ForgotPassword[] = "user/iforgot";
inline constexpr char API_PurchaseProduct[] = "payment/purchase";
