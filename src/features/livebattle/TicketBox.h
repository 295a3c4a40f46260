#pragma once

#include "features/livebattle/LiveBattleManager.h"

// The two calls of the lesson on the ticket bar. They lead nowhere.
namespace TicketBox {

void addLiveBattleTutorialTickets(BattleTicket::Type type);

}
