#pragma once

#include "features/cards/HeroView.h"
#include "features/livebattle/LiveBattle.h"
#include "ui/Pace.h"

class ZNHeroAbilityButtonView;

// The player's hero on the board, with the three abilities that he can use there. He flies in when the player plays
// him, and is gone if the server refuses him.
class PlayerHeroView : public BaseView {
public:
    struct Options {
        // The room for him and his abilities. They need a width of about 90.
        Size size{};
        // Where the card lies that he comes from, in content coordinates. Without it, he comes from below.
        std::function<std::optional<Point>(int cardId)> originOf{};
    };

    explicit PlayerHeroView(Options options);

    // What the first call finds is there without a flight.
    void update(const LiveBattle& battle);

private:
    void enter(const UserCard& card, Pace pace);
    void addAbilities();
    void trigger(LiveBattle::AbilityType type);

    Options options_;
    int cardId_ = 0;
    Ref<HeroView> hero_;
    Ref<ZNHeroAbilityButtonView> heroAbilities_;
    bool isFirst_ = true;
};
