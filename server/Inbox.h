#pragma once

#include "server/Routes.h"

// What the server has to tell a player at his leisure.
namespace standin {

// Clients word each kind in their own language. What `text`, `name` and the numbers hold is theirs to say.
enum class InboxKind {
    Announcement = 1, // text, name: an address to open
    JoinRequest,      // text: rank, textFa: level, name: who asks, first: the tribe, second: who asks
    Admission,        // name: the tribe's, first: the tribe
    Invitation,       // text: the elder's rank, name: the elder's, first: the tribe, second: the elder
    Attack,           // name: the attacker's, second: the attacker
    Poke,             // name: the mate's, first: the tribe, second: the mate
    Note,             // text
    Kick = 9,         // name: the elder's, first: the tribe
    Promotion,        // text: the member's name, name: the elder's, first: the member
    Demotion,         // the same
    InvitationTaken,  // name: the new member's
    NewMember,        // text: the tribe's name, name: the member's
    Donation,         // name: the giver's, second: the gold
    KickReport,       // text: the member's name, name: the elder's, first: the tribe
    LeaguePrize,      // name: a JSON list of base cards, first: the league, second: the round
};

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

// Gives the message's id. Computer players read nothing, and get none.
int leaveMessage(Call& call, int playerId, InboxMessage message);
// What a chief has to tell his tribe. All its members read it, later ones too.
void leaveBroadcast(Call& call, int tribeId, std::string title, std::string text);

} // namespace standin
