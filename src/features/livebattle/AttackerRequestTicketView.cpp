/*
 * Draws a ticket once from its data and afterwards changes only the veil that shows the time left.
 * An attack names the caller and his tribe, a call for help just the caller on a lower frame.
 */
#include "features/livebattle/AttackerRequestTicketView.h"

#include "scene/Image.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/Label.h"

// `called` is moved from here, so the body must read `ticket`.
AttackerRequestTicketView::AttackerRequestTicketView(BattleTicket called)
    : BaseView("ticket"), ticket(std::move(called))
{
    constexpr double helpHeight = 41;
    constexpr double margin = 7;
    const bool isAttack = ticket.ticketType == BattleTicket::Type::attack;
    const Size frame{size.width, isAttack ? size.height : helpHeight};
    add<Image>({}, {.name = isAttack ? "LiveBattle/frame.png" : "LiveBattle/frame2.png", .size = frame});
    // Held at its right edge, so it shrinks from the left. In a frame 110 wide it reaches from -52
    // to 52.
    loadBar_ = add<Shape>({frame.width / 2 - 3, 0}, {.size = {frame.width - 6, frame.height - 6},
                                                     .radius = 5,
                                                     .fill = Color::white(0.35),
                                                     .anchor = Anchor::right});
    add<Label>({0, isAttack ? -9 : 0},
               {.text = ticket.callerName, .size = 13, .maxWidth = frame.width - 2 * margin, .id = "callerName"});
    if (isAttack)
        add<Label>({0, 12},
                   {.text = ticket.callerTribe, .size = 10, .maxWidth = frame.width - 2 * margin, .id = "callerTribe"});
}

void AttackerRequestTicketView::showTime(double share, Pace pace)
{
    // The share runs from 0 to 1: a half gives 104 / 2 = 52.
    const double width = (size.width - 6) * share;
    if (pace == Pace::Animated)
        stage.moveTo(*loadBar_, {.time = 1000, .width = width});
    else
        loadBar_->setWidth(width);
}
