#pragma once

#include "features/cards/HeroView.h"
#include "features/livebattle/LiveBattle.h"
#include "ui/Pace.h"
#include "ui/ZNHeroAbilityButtonView.h"

// The player's hero on the board, and above him the three abilities that he can use there. He flies in when the player
// plays him, and is gone if the server refuses him.
class PlayerHeroView : public BaseView {
public:
    struct Options {
        // The room for both. The abilities need a width of 90.
        Size size{};
        // Where the card lies that he comes from, in content coordinates. Without it, he comes from below.
        std::function<std::optional<Point>(int cardId)> originOf{};
    };

    explicit PlayerHeroView(Options options);

    // What the first call finds is there without a flight.
    void update(const LiveBattle& battle);

    // For the lesson's light: the ring of that ability, or null until he has landed.
    DisplayObject* ring(LiveBattle::AbilityType type) const;

private:
    void enter(const UserCard& card, Pace pace);
    void flyIn(Point origin);
    void addAbilities();
    void trigger(LiveBattle::AbilityType type);

    Options options_;
    // 0 while he isn't there.
    int cardId_ = 0;
    Ref<HeroView> hero_;
    Ref<ZNHeroAbilityButtonView> heroAbilities_;
    bool isFirst_ = true;
};
