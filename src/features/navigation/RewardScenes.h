/*
 * Holds the path of the daily-rewards overlay, which takes no values.
 */
#pragma once

struct DailyRewardsParams {
    static constexpr char scenePath[] = "Scenes.DailyRewardsOverlay";
};
