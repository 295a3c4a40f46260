/*
 * Names the request paths for finding battle opponents and for scouting.
 */
#pragma once

inline constexpr char API_FetchBattleOpponenet[] = "battle/getopponents";
inline constexpr char API_Scout[] = "battle/scout";
