#pragma once

#include "features/livebattle/LiveBattleInfoView.h"
#include "scene/ScrollView.h"

// Who has come to help one side. Until somebody has, or has at least been called, it shows the player's league.
class LiveBattleColumn : public BaseView {
public:
    struct Options {
        Size size{};
        bool isOwn = false;
    };

    explicit LiveBattleColumn(const Options& options);

    // What the first call finds is there without animation.
    void update(const LiveBattle& battle);

private:
    void open(Pace pace);
    void playerJoinedTheBattle(const LiveBattle::Participant& participant, Pace pace);
    // Its outer corner is that of the board.
    double outwards(double distance) const { return options_.isOwn ? -distance : distance; }

    Options options_;
    Ref<Image> league_;
    Ref<ScrollView> scroller_;
    std::vector<Ref<LiveBattleInfoView>> rows_;
    bool isOpen_ = false;
    bool isFirst_ = true;
};
