#pragma once

#include "server/Account.h"

// A game that is put away for a moment has no line to the hub, and doesn't load when it comes back. What is pushed to
// its player meanwhile waits here. Live battles keep their own news.
namespace standin {

// Of all that the call is about to publish.
void keepForAbsent(Call& call);
// For a line that begins to listen to that channel. He hears it once.
std::vector<Json> takeMissedNews(Call& call, const std::string& channel);
// A load tells him all of it, but for what he has sold or won by auction.
void forgetMissedNews(Call& call, int playerId);

} // namespace standin
