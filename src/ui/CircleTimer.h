#pragma once

#include "core/Constants.h"
#include "scene/Image.h"
#include "scene/Text.h"
#include "scene/Timers.h"
#include "ui/BaseView.h"
#include "ui/Pace.h"

// A small round display that shows nothing until it is started: as the coin that counts down the seconds of a live
// battle's round, or as the pie that tells how much of a quest station is done.
class CircleTimer : public BaseView {
public:
    enum class State { Created, Running, Paused, Ended };

    struct Options {
        int counter = Constants.LIVE_BATTLE_ROUND_TIME;
        // Called when the coin reaches 0.
        Action nextRoundFunction{};
        std::string id{};
    };

    explicit CircleTimer(const Options& options);

    // The seconds that are left. It may be changed at any time; the coin shows that at its next flip.
    int counter;
    Action nextRoundFunction;

    State state() const { return state_; }
    void startCoinTimer();
    void stopCoinTimer(bool callsNextRound = false);
    void pauseCoinTimer();
    // Nothing in the game calls it.
    void resumeCoinTimer();
    // For an owner who keeps the time himself: the coin stands still, and turns to each new number.
    void turnCoinTo(int seconds);

    // Sweeps from nothing to that share of a full turn. Cancelling the tag stops it where it stands.
    void startPieTimer(double fraction, Pace pace = Pace::Animated, const std::string& tag = "pieTimer");
    // Sweeps from that share back to nothing.
    void resetPieTimer(double fraction, const std::string& tag = "pieTimer");

private:
    void addCoin();
    void turnCoin();
    void tick();
    void showCounter();

    void showPie(double fraction);
    void sweepPie(double to, const std::string& tag);

    State state_ = State::Created;
    Timer ticks_;
    Ref<Group> coin_;
    Ref<Text> number_;
    Ref<Group> pie_;
    Ref<Image> slice_;
};
