/*
 * Holds the request paths of the shop and of the Sibche service as compile-time strings, `inline`
 * so that all sources including them share one definition.
 */
#pragma once

inline constexpr char API_GetProductList[] = "store/getshopitems";
inline constexpr char API_Buy_Avatar_Pack[] = "store/buyavatarpack";
inline constexpr char API_BuyGoldPack[] = "store/buygoldpack";
inline constexpr char API_BuyProgressBundle[] = "store/buyprogressbundle";
inline constexpr char API_CheckSubscription[] = "store/checksubscription";
inline constexpr char API_CancelSubscription[] = "store/cancelsubscription";

// The Sibche store's web service: relative to `Constants.Sibche_BaseURL`, and sent without the envelope.
inline constexpr char API_GetVCBalance[] = "user/getvcbalance/client/iOS/";
inline constexpr char API_SibcheLogin[] = "user/login/client/iOS/";
inline constexpr char API_SibcheRegister[] = "user/register/client/iOS/";
// Unlike the three paths above, this one has no closing slash, so nothing can be appended to it
// directly.
inline constexpr char API_ForgotPassword[] = "user/iforgot";
inline constexpr char API_PurchaseProduct[] = "payment/purchase";
