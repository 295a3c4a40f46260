#pragma once

struct LiveBattleOutcomeParams {
    static constexpr char scenePath[] = "Scenes.LiveBattleOutcome";
};
