#pragma once

#include "features/navigation/LiveBattleScenes.h"
#include "ui/BaseView.h"

// What one participant of a live battle has played and got, centred on its position.
class LiveBattleFinishInfoView final : public BaseView {
public:
    static constexpr double height = 96;

    LiveBattleFinishInfoView(double width, const LiveBattleOutcomeParams::Participant& participant, bool hasWon);

private:
    void addFigure(Point place, double room, const char* picture, std::int64_t value, bool isShort);
};
