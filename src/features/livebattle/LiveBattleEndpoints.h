/*
 * Holds the server paths for the requests of a live battle, without host or leading slash, as
 * inline constants that share one definition wherever they are included.
 */
#pragma once

inline constexpr char API_Live_Battle[] = "live-battle/livebattle";
inline constexpr char API_Live_Battle_help_[] = "live-battle/help";
inline constexpr char API_Live_Battle_SetCard[] = "live-battle/setcardforlivebattle";
inline constexpr char API_LiveBattleAck[] = "live-battle/livebattleack";
inline constexpr char API_LiveBattleChoose[] = "live-battle/livebattlechoose";
inline constexpr char API_LiveBattleHelpJoin[] = "live-battle/livebattlejoin";
inline constexpr char API_LiveBattleTriggerAbility[] = "live-battle/triggerability";
