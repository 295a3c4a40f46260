#pragma once

#include "core/Queue.h"
#include "features/livebattle/LiveBattleManager.h"
#include "scene/Image.h"
#include "ui/Pace.h"

class AttackerRequestTicketView;

// The ticket bar, at the right edge above all screens. While somebody calls the player to a live battle, its tab peeks
// out and glows. A tap or a drag opens the bar, and a tap on a ticket follows that call.
class LiveBattleNotificationBarView {
public:
    enum class State { close, open };

    LiveBattleNotificationBarView();

    State state() const { return state_; }
    // For what shouldn't lie beneath the open bar.
    Signal<State> changeState;
    // As the player would. Without tickets there is nothing to open.
    void openNotificationBarView() { settle(State::open); }

private:
    void refresh();
    void refreshTickets(const std::vector<BattleTicket>& tickets);
    void build();
    void settle(State state);
    void hide(Pace pace);
    bool drag(const Touch& touch);
    void accept(const BattleTicket& ticket);

    Life life_;
    bool isAllowed_ = false;
    State state_ = State::close;
    // While there are tickets and the screen allows it.
    Ref<Group> bar_;
    // The last one, on its way out.
    Ref<Group> leaving_;
    Ref<Group> list_;
    Ref<Image> tab_;
    Ref<Image> glow_;
    // From the top down.
    std::vector<Ref<AttackerRequestTicketView>> views_;
    // An attack has been among the tickets since the bar came.
    bool isAttack_ = false;

    // The touch that is on the bar: from the finger to the bar, and where the bar has been of late, the newest first.
    double grip_ = 0;
    Queue<double> trail_{4};
    bool isTouched_ = false;
};

inline LiveBattleNotificationBarView& liveBattleNotificationBarView = globalPlace<LiveBattleNotificationBarView>.object;
