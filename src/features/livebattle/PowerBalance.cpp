#include "features/livebattle/PowerBalance.h"

double PowerBalance::update(const Totals& totals)
{
    hadOtherMove_ |= totals.hasOtherMove;
    // Who comes late finds both sides at work, and the balance as it is.
    const bool isLate = totals.own != 0 && totals.enemy != 0;
    if (std::exchange(isFirst_, false) && !isLate) {
        const bool isOwnMove = totals.enemy == 0;
        scale_ = isOwnMove ? 0.5 : -0.5;
        committedScale_ = isOwnMove ? 0 : scale_;
        committed_.enemy = totals.enemy;
    } else if (totals.placedCards != committed_.placedCards || totals.enemy != committed_.enemy) {
        commit(totals);
    } else if (totals.selectedCard != 0) {
        adjust(totals, false);
    } else if (hadOtherMove_) {
        hadOtherMove_ = false;
        commit(totals);
    } else {
        scale_ = committedScale_;
    }
    previousSelection_ = totals.selectedCard;
    return scale_;
}

void PowerBalance::commit(const Totals& totals)
{
    scale_ = committedScale_;
    adjust(totals, true);
    committedScale_ = scale_;
    committed_ = totals;
}

void PowerBalance::adjust(const Totals& totals, bool commits)
{
    const double gap = double(totals.own - totals.enemy);
    const double before = std::abs(double(lead()));
    const double now = std::abs(gap);
    const double size = std::abs(committedScale_);
    const double sign = gap > 0 ? 1 : gap < 0 ? -1 : 0;
    // Looking from one card to the next isn't to drive it step by step to the end.
    const bool maySteps = commits || previousSelection_ == 0 || previousSelection_ == totals.selectedCard;

    // In proportion to the lead, but at most halfway to the end, or half of the way back, at a time.
    if (now == before) {
        scale_ = gap == double(lead()) ? committedScale_ : -committedScale_;
    } else if (now > before && before > 0 && size == 0) {
        return;
    } else if (now > before ? before > 0 && now < (1 + size) * before / (2 * size) : now > before / 2) {
        scale_ = size * gap / before;
    } else if (maySteps) {
        scale_ = sign * (now > before ? (size + 1) / 2 : size / 2);
    }
}
