#pragma once

#include "features/livebattle/LiveBattle.h"
#include "ui/Pace.h"
#include "ui/ZNNumberLabelView.h"

// The strip of one who has come to help: his name, a mark for each round that he has played and for his hero, and what
// all that is worth. When his hero uses an ability, the hero's mark flashes in its colour.
class LiveBattleInfoView : public BaseView {
public:
    struct Options {
        LiveBattle::Participant participant{};
        double width = 0;
    };

    static double heightFor(double width) { return 0.64 * width; }

    explicit LiveBattleInfoView(const Options& options);

    int participantId() const { return participantId_; }
    // What the first call finds is there without animation.
    void update(const LiveBattle& battle);

private:
    void setCard(int round, Pace pace);
    void applyHeroAbility(LiveBattle::AbilityType type);

    int participantId_;
    // Of the four rounds and the hero.
    std::vector<Ref<Image>> cards_;
    std::set<int> playedRounds_;
    std::set<LiveBattle::AbilityType> shownAbilities_;
    Ref<ZNNumberLabelView> power_;
    bool isFirst_ = true;
};
