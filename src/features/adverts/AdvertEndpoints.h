/*
 * Names the server path on which a watched advert is claimed.
 */
#pragma once

inline constexpr char API_CLAIM_AD_REWARD[] = "player/claimadvertismentreward";
