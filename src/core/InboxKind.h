#pragma once

// The kinds of message in a player's inbox. The client words each in its own language, from what the server puts into
// the record's fields: "text", "text_fa", "strmetadata" (here: name), "intmetadata1" (first) and "intmetadata2"
// (second).
enum class InboxKind {
    Plain,           // text
    Announcement,    // text, text_fa, name: an address to open
    JoinRequest,     // text: rank, text_fa: level, name: who asks, first: the tribe, second: who asks
    Admission,       // name: the tribe's, first: the tribe
    Invitation,      // text: the elder's rank, name: the elder's, first: the tribe, second: the elder
    Attack,          // name: the attacker's, second: the attacker
    Poke,            // name: the mate's, first: the tribe, second: the mate
    Note,            // text, text_fa
    OtherPlain,      // text
    Kick,            // name: the elder's, first: the tribe
    Promotion,       // text: the member's name, name: the elder's, first: the member
    Demotion,        // the same
    InvitationTaken, // name: the new member's
    NewMember,       // text: the tribe's name, name: the member's
    Donation,        // name: the giver's, second: the gold
    KickReport,      // text: the member's name, name: the elder's, first: the tribe
    LeaguePrize,     // name: a JSON list of base cards, first: the league, second: the round
};
