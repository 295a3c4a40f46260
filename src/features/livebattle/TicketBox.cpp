/*
 * Gives the live-battle manager a made-up ticket: an attack names an enemy and his tribe, another
 * type only a friend.
 */
#include "features/livebattle/TicketBox.h"

#include "core/Language.h"

void TicketBox::addLiveBattleTutorialTickets(BattleTicket::Type type)
{
    if (type == BattleTicket::Type::attack)
        battleManager.addTicket(
            {.ticketType = type, .callerName = Language["Enemy"], .callerTribe = Language["Enemies"]});
    else
        battleManager.addTicket({.ticketType = type, .callerName = Language["Friend"]});
}
