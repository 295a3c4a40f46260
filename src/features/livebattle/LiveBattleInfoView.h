#pragma once

#include "features/livebattle/LiveBattle.h"
#include "scene/Image.h"
#include "scene/Text.h"
#include "ui/BaseView.h"
#include "ui/Pace.h"

// The strip of one who has come to help: his name, a mark for each round that he has played and for his hero, and what
// all that is worth. When his hero uses an ability, the hero's mark flashes.
class LiveBattleInfoView : public BaseView {
public:
    struct Options {
        LiveBattle::Participant participant{};
        double width = 0;
    };

    static double heightFor(double width) { return 0.56 * width; }

    explicit LiveBattleInfoView(const Options& options);

    int participantId() const { return participantId_; }
    void update(const LiveBattle& battle);

private:
    void mark(int round);
    void flash(LiveBattle::AbilityType type);

    int participantId_;
    std::vector<Ref<Image>> marks_;
    std::set<int> playedRounds_;
    std::set<LiveBattle::AbilityType> shownAbilities_;
    Ref<Text> power_;
    bool isFirst_ = true;
};
