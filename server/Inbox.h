#pragma once

#include "core/InboxKind.h"
#include "server/Routes.h"

// What the server has to tell a player at his leisure.
namespace standin {

// What the fields hold is told with `InboxKind`.
struct InboxMessage {
    static constexpr Sql table = "inbox";
    static constexpr Sql indexes[] = {"player_id"};

    int id = 0;
    int playerId = 0;
    InboxKind kind = InboxKind::Note;
    std::string text{};
    std::string textFa{};
    std::string name{};
    std::int64_t first = 0;
    std::int64_t second = 0;
    Seconds createdAt = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("player_id", playerId);
        f("message_type", kind);
        f("text", text);
        f("text_fa", textFa);
        f("strmetadata", name);
        f("intmetadata1", first);
        f("intmetadata2", second);
        f("created_at", createdAt);
    }
};

struct Account;

// Gives the message's id. Computer players read nothing, and get none.
int leaveMessage(Call& call, int playerId, InboxMessage message);
// For the load: since he last read such a count. The account isn't saved.
int countNewMessages(const Call& call, Account& account);
// Until this, each load counts them again, for its reply may have been lost.
void noteCountWasRead(Call& call);
// What a chief has to tell his tribe. All its members read it, later ones too.
void leaveBroadcast(Call& call, int tribeId, std::string title, std::string text);
// 0 if there was none.
Seconds lastBroadcastTo(const Call& call, int tribeId);

} // namespace standin
