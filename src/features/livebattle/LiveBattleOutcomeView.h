#pragma once

#include "features/navigation/LiveBattleScenes.h"
#include "ui/TabBar.h"

class ScrollView;

// The page of one side: its banner, and a row for each who took part.
class LiveBattleOutcomeView final : public TabContentView {
public:
    enum class Side { owner, opponent };

    LiveBattleOutcomeView(const LiveBattleOutcomeParams& outcome, Side side);

    // What a page leaves to the chat beside it.
    static Rect chatArea(const Rect& body);

private:
    void addVerdict(bool hasWon);
    void addTribe(const std::string& name);

    Ref<Group> list_;
    double width_ = 0;
};
