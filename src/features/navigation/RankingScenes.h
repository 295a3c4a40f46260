/*
 * Opens the rankings and the league; `selectedTab` starts at 0, which is neither `globalTab` nor
 * `tribesTab`, so whoever wants one sets it.
 */
#pragma once

struct RankingsParams {
    static constexpr char scenePath[] = "Scenes.RankingsScene";
    static constexpr int globalTab = 1;
    static constexpr int tribesTab = 2;

    int selectedTab = 0;

    void fields(auto& f) { f("selectedTab", selectedTab); }
};

struct LeagueParams {
    static constexpr char scenePath[] = "Scenes.LeagueScene";

    int selectedTab = 0;

    void fields(auto& f) { f("selectedTab", selectedTab); }
};
