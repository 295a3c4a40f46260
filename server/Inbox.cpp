/*
 * Stores messages for single players and broadcasts for whole tribes, and lists the newest of
 * either. A broadcast is one row per tribe, found through the reader's present tribe. New messages
 * are counted with two marks on the account: `countNewMessages()` notes how far it counted, and
 * `noteCountWasRead()` later makes that the point from which the next count starts. Broadcasts are
 * not part of the count.
 */
#include "server/Inbox.h"

#include "features/chat/ChatEndpoints.h"
#include "server/Account.h"

namespace standin {

namespace {

constexpr int mostMessages = 50;

struct Broadcast {
    static constexpr Sql table = "broadcasts";
    static constexpr Sql indexes[] = {"tribe_id"};

    int id = 0;
    int tribeId = 0;
    std::string title{};
    std::string text{};
    Seconds createdAt = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("tribe_id", tribeId);
        f("title", title);
        f("text", text);
        f("created_at", createdAt);
    }
};

Answer systemMessages(Call& call)
{
    const auto messages =
        call.database.select<InboxMessage>("WHERE player_id = ? ORDER BY id DESC LIMIT ?", call.playerId, mostMessages);
    return {{"messages", Json::from(messages)}};
}

Answer tribeBroadcasts(Call& call, Account& account)
{
    Json messages = Json::array();
    // A player whose tribe id is 0 gets an empty list, even if a broadcast was stored under 0.
    for (const Broadcast& broadcast : call.database.select<Broadcast>(
             "WHERE tribe_id = ? AND tribe_id != 0 ORDER BY id DESC LIMIT ?", account.tribeId, mostMessages))
        messages.push({{"id", broadcast.id},
                       {"message_type", int(InboxKind::Note)},
                       {"strmetadata", broadcast.title},
                       {"text", broadcast.text},
                       {"text_fa", broadcast.text},
                       {"created_at", broadcast.createdAt}});
    return {{"messages", messages}};
}

} // namespace

int leaveMessage(Call& call, int playerId, InboxMessage message)
{
    const auto player = call.database.find<Account>(playerId);
    if (!player || player->isComputer)
        return 0;
    message.playerId = playerId;
    // A time that the caller has set is kept.
    if (message.createdAt == 0)
        message.createdAt = call.now;
    call.database.save(message);
    // Read after saving, since a new message gets its id there.
    return message.id;
}

int countNewMessages(const Call& call, Account& account)
{
    const auto messages = call.database.select<InboxMessage>("WHERE player_id = ? AND id > ? ORDER BY id", account.id,
                                                             account.lastMessageId);
    // Rows come by rising id, so the last has the highest. With 7 as the last one read and 8, 9
    // and 12 waiting, this notes 12 and the result is 3. With none waiting the mark stays as it
    // was.
    if (!messages.empty())
        account.countedMessageId = messages.back().id;
    return int(messages.size());
}

void noteCountWasRead(Call& call)
{
    auto account = call.database.find<Account>(call.playerId);
    // Nothing has been counted since the last time, so there is nothing to save. This also keeps
    // the mark from ever moving back.
    if (!account || account->countedMessageId <= account->lastMessageId)
        return;
    // Moves to what was counted, not to the newest message: one that came after the count has a
    // higher id and is counted next time.
    account->lastMessageId = account->countedMessageId;
    call.database.save(*account);
}

void leaveBroadcast(Call& call, int tribeId, std::string title, std::string text)
{
    Broadcast broadcast{.tribeId = tribeId, .title = std::move(title), .text = std::move(text), .createdAt = call.now};
    call.database.save(broadcast);
}

Seconds lastBroadcastTo(const Call& call, int tribeId)
{
    const auto broadcasts = call.database.where<Broadcast>("tribe_id", tribeId);
    return broadcasts.empty() ? 0 : broadcasts.back().createdAt;
}

void addInbox(Routes& routes)
{
    routes.post(API_FetchSystemMessages, systemMessages);
    routes.post(API_FetchTribeBroadcastMessages, withAccount(tribeBroadcasts));
}

} // namespace standin
