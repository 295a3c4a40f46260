/*
 * Holds the paths that Rank.cpp and MyketGameHub.cpp hand to network.request(); they last as long
 * as the program, so a reply can still compare a path that was kept as a view.
 */
#pragma once

inline constexpr char API_FetchGlobalRankings[] = "ranking/global";
inline constexpr char API_FetchLocalRankings[] = "ranking/local";
inline constexpr char API_FetchRisingRanking[] = "ranking/rising";
inline constexpr char API_FetchTribeRanking[] = "ranking/tribe";
inline constexpr char API_FetchTribeRankingBasedOnSeed[] = "ranking/tribebasedonseed";
inline constexpr char API_FetchLeagueRanking[] = "ranking/league";
inline constexpr char API_FetchLeagueHistory[] = "ranking/leaguehistory";

// The store's own league.
inline constexpr char API_MyketGetUser[] = "liveops/myketgetuser";
inline constexpr char API_MyketPostScore[] = "liveops/myketpostscore";
