/*
 * Runs a lesson as a chain: an attack ticket, a help ticket and a summary, where the end of the
 * mentor's words starts the next step. The timer, the bar's handler and the mentor's answers all
 * hang on `running_`, so ending it breaks the chain at whatever step it has reached.
 */
#include "features/home/TicketLesson.h"

#include "core/Language.h"
#include "features/livebattle/LiveBattleNotificationBarView.h"
#include "features/livebattle/TicketBox.h"
#include "features/tutorial/TutorialOverlays.h"
#include "scene/Stage.h"
#include "ui/ZNDialogView.h"

namespace {

// The player sees the bar's tab come out before the bar opens.
constexpr int tabTime = 1000;

} // namespace

void TicketLesson::start(Action onEnd)
{
    // An earlier run must end before `onEnd_` is replaced, or its pending steps would go on beside
    // the new ones.
    stop();
    running_.renew();
    onEnd_ = std::move(onEnd);
    // The mentor speaks of the open bar, and a touch beside it closes it.
    liveBattleNotificationBarView.changeState.connect(running_, [](LiveBattleNotificationBarView::State state) {
        if (state == LiveBattleNotificationBarView::State::close)
            liveBattleNotificationBarView.openNotificationBarView();
    });
    teachAttack();
}

void TicketLesson::stop()
{
    // The constructor ends `running_`, so a stop without a start leaves the battle manager's
    // tickets alone.
    if (!running_.isAlive())
        return;
    // Ended before the removals, so that nothing they set off can lead to a further step.
    running_.end();
    mentor_.remove();
    battleManager.removeTickets();
}

void TicketLesson::teachAttack()
{
    bringTicket(BattleTicket::Type::attack);
    say("LiveBattleTutState4Step2", [this] {
        openBar(BattleTicket::Type::attack);
        say("LiveBattleTutState4Step3", [this] { teachHelp(); });
    });
}

void TicketLesson::teachHelp()
{
    battleManager.removeTickets();
    bringTicket(BattleTicket::Type::help);
    stage.after(running_, tabTime, [this] {
        openBar(BattleTicket::Type::help);
        say("LiveBattleTutState4Step5", [this] { sumUp(); });
    });
}

void TicketLesson::sumUp()
{
    battleManager.removeTickets();
    say("LiveBattleTutState4Step6", [this] {
        // `onEnd_` runs when the mentor and the tickets are already gone.
        stop();
        callIfSet(onEnd_);
    });
}

void TicketLesson::bringTicket(BattleTicket::Type type)
{
    TicketBox::addLiveBattleTutorialTickets(type);
    battleManager.pauseTickets();
}

// The player may have thrown the ticket away meanwhile.
void TicketLesson::openBar(BattleTicket::Type type)
{
    bringTicket(type);
    liveBattleNotificationBarView.openNotificationBarView();
}

void TicketLesson::say(const char* text, Action next)
{
    // The next step runs only if the lesson is still going when the mentor is done.
    mentor_ = openLessonMentor({Language[text]}, ZNDialogView::Side::left, running_.guard(std::move(next)));
}
