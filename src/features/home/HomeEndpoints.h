/*
 * Holds the server paths for bank transfers and potion refills.
 */
#pragma once

inline constexpr char API_DepositToBank[] = "player/deposittobank";
inline constexpr char API_WithdrawFromBank[] = "player/withdrawfrombank";
inline constexpr char API_PLAYER_FILL_POTION[] = "player/fillpotion";
