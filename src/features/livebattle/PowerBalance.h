#pragma once

#include <cstdint>

// How far the bar of a live battle leans: from -1, all the enemy's, to 1. A growing lead moves it at most halfway to
// the end at a time, so that there is always room for more. What the player only considers moves it on trial.
class PowerBalance {
public:
    struct Totals {
        std::int64_t own = 0;
        std::int64_t enemy = 0;
        // The cards that the player has placed, heroes aside.
        int placedCards = 0;
        // The card that he considers, whose power is in `own`; 0 for none.
        int selectedCard = 0;
        // Since the last time somebody else has played, or the player's hero has done something.
        bool hasOtherMove = false;

        bool operator==(const Totals&) const = default;
    };

    double update(const Totals& totals);
    double value() const { return scale_; }

private:
    std::int64_t lead() const { return committed_.own - committed_.enemy; }
    void adjust(const Totals& totals, bool commits);
    void commit(const Totals& totals);

    double scale_ = 0;
    double committedScale_ = 0;
    Totals committed_{};
    int previousSelection_ = 0;
    bool hadOtherMove_ = false;
    bool isFirst_ = true;
};
