#pragma once

#include "features/livebattle/LiveBattleManager.h"
#include "ui/BaseView.h"
#include "ui/Pace.h"

class Shape;

// One ticket: who calls, beneath a veil that narrows as the time runs out.
class AttackerRequestTicketView : public BaseView {
public:
    static constexpr Size size{110, 56};

    explicit AttackerRequestTicketView(BattleTicket ticket);

    const BattleTicket ticket;

    // The share of its time that is left.
    void showTime(double share, Pace pace);

private:
    Ref<Shape> loadBar_;
};
