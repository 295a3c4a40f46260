/*
 * Paths of the reward requests, handed to `network.request` as its `path`.
 */
#pragma once

inline constexpr char API_RedeemGift[] = "player/redeemgift";
inline constexpr char API_ClaimFBReward[] = "player/claimfbreward";
inline constexpr char API_ClaimInstagramReward[] = "player/claiminstagramreward";
inline constexpr char API_TURN_THE_WHEEL[] = "player/turnthewheel";
