#pragma once

#include "base/Seconds.h"
#include "core/InboxKind.h"
#include "features/tribe/TribeCalls.h"

// What the server keeps for the player to read, in his language: a message of his inbox, or one that his tribe's chief
// has written to all members.
struct Message {
    int id = 0;
    InboxKind messageType = InboxKind::Plain;
    // Only the chief's have one.
    std::string title{};
    std::string text{};
    Seconds creationDate = 0;
    // A web page that an announcement leads to.
    std::string link{};
    // What a join request or an invitation asks for.
    TribeRequest request{};
    std::string requesterName{};
    // The player has answered it.
    bool isDecide = false;
};

// The newest first, as the server sends them. Kinds that this version doesn't know are left out.
using OnMessages = std::function<void(const std::vector<Message>& messages)>;

void fetchSystemMessages(OnMessages onSuccess, FailureCallback onFailure);
void fetchTribeBroadcastMessages(OnMessages onSuccess, FailureCallback onFailure);
