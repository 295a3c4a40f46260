/*
 * The server paths to which ShopItem.cpp sends its purchases.
 */
#pragma once

inline constexpr char API_BuyCardPack[] = "store/buycardpack";
inline constexpr char API_Buy_Boost_Pack[] = "store/buyboostpack";
