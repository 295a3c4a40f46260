#pragma once

// Numbers with a meaning that the client and the game server agree on.

// A player's presence in the tribe.
enum PlayerStatus : int { Player_Status_Offline, Player_Status_Online, Player_Status_Busy, Player_Status_Invisible };

enum class TribePosition { None, Member, Elder, Chief };

// Whom a tribe admits.
enum TribeStatus : int { Tribe_Status_Open = 1, Tribe_Status_Invite_Only, Tribe_Status_Closed };

enum class Advertisement_Provider { TapSell = 1, UnityAds, Chartboost, Admob, Adivery };

enum class shopPacks_PopularityStatus { REGULAR, MOST_POPULAR };

// The kinds of hero item.
struct ItemType {
    int id;
    const char* name;
};

inline constexpr ItemType ItemTypes[] = {{1, "Minions"}, {2, "Weapons"}};
