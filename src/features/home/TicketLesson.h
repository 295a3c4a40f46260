#pragma once

#include "features/livebattle/LiveBattleManager.h"
#include "scene/DisplayObject.h"

class ZNDialogView;

// Teaches the ticket bar with two calls that lead nowhere. The mentor goes on whatever the player does with the bar.
class TicketLesson {
public:
    TicketLesson() { running_.end(); }

    // From the beginning. `onEnd` runs after the last word.
    void start(Action onEnd);
    // Leaves nothing behind.
    void stop();

private:
    void teachAttack();
    void teachHelp();
    void sumUp();

    void bringTicket(BattleTicket::Type type);
    void openBar(BattleTicket::Type type);
    void say(const char* text, Action next);

    Life running_;
    Action onEnd_;
    Ref<ZNDialogView> mentor_;
};
