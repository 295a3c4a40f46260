#pragma once

#include "features/livebattle/LiveBattle.h"
#include "ui/BaseView.h"

// The other main player's hero. He drops onto the board when he is played, and what his abilities are worth rises from
// him.
class EnemyHeroView : public BaseView {
public:
    struct Options {
        Size size{};
    };

    explicit EnemyHeroView(const Options& options);

    void update(const LiveBattle& battle);

private:
    void showBenefit(const LiveBattle::Ability& ability);

    Size size_;
    Ref<Group> hero_;
    std::set<LiveBattle::AbilityType> shownAbilities_;
    bool isFirst_ = true;
};
