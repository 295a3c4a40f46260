#include "server/Inbox.h"

#include "core/Endpoints.h"
#include "server/Account.h"

namespace standin {

namespace {

constexpr int mostMessages = 50;

Answer systemMessages(Call& call)
{
    const auto messages =
        call.database.select<InboxMessage>("WHERE player_id = ? ORDER BY id DESC LIMIT ?", call.playerId, mostMessages);
    return {{"messages", Json::from(messages)}};
}

} // namespace

int leaveMessage(Call& call, int playerId, InboxMessage message)
{
    const auto player = call.database.find<Account>(playerId);
    if (!player || player->isComputer)
        return 0;
    message.playerId = playerId;
    message.createdAt = call.now;
    call.database.save(message);
    return message.id;
}

void addInbox(Routes& routes)
{
    routes.post(API_FetchSystemMessages, systemMessages);
}

} // namespace standin
