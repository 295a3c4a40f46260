#pragma once

#include <optional>
#include <string>

// A league id of the server names a league and a division within it.
struct LeagueInfo {
    // From 1, the highest, to 6.
    int row;
    // A text key.
    const char* League_Name;
    // In the folder "League/".
    const char* League_Image;
    int League_logoWidth;
    int League_logoHeight;
    int Server_League_Id_Min;
    int Server_League_Id_Max;
};

inline constexpr LeagueInfo League_Info[] = {
    {1, "League Legend", "League1.png", 76, 80, 1, 1},   {2, "League Platinium", "League2.png", 76, 80, 2, 6},
    {3, "League Crystal", "League3.png", 61, 80, 7, 11}, {4, "League Gold", "League4.png", 62, 80, 12, 16},
    {5, "League Silver", "League5.png", 64, 80, 17, 21}, {6, "League Bronze", "League6.png", 56, 80, 22, 26},
};

// The size of the picture that explains the leagues.
inline constexpr int League_Info_Image_Width = 1200;
inline constexpr int League_Info_Image_Height = 706;

// Each gives nothing for an id that no league holds.
std::optional<LeagueInfo> leagueInfoWithId(int leagueId);
// The division, from "I" to "V".
std::optional<std::string> getLeagueNumber(int leagueId);
std::optional<std::string> Get_League_Rank_Icon_Image(int leagueId);
