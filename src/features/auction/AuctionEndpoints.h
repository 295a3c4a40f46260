/*
 * Names the server paths of the auction: three that list lots, and three that act on a single lot.
 */
#pragma once

inline constexpr char API_AuctionSearch[] = "auction/search";
inline constexpr char API_AuctionUserSales[] = "auction/loadmyauctions";
inline constexpr char API_AuctionUserInvolved[] = "auction/loadmyparticipatedauctions";
inline constexpr char API_AuctionBid[] = "auction/bid";
inline constexpr char API_AuctionFollow[] = "auction/follow";
inline constexpr char API_AuctionSell[] = "auction/sellnow";
