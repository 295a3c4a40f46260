#pragma once

#include "base/Global.h"
#include "base/Signal.h"
#include "features/chat/QuillhubClient.h"

// Owns the run's line to the hub, and knows which channels the player listens to.
class HubPipe {
public:
    HubPipe();

    // Takes the place of the hub that is there. It listens to nothing until `initHub`.
    void createHub();
    // Subscribes the player's own channel, the tribe's or the newcomers' room, and a trainer's school.
    void initHub();
    void removeHub() { client.reset(); }

    std::unique_ptr<QuillhubClient> client;

    // Chat lines of the tribe or the newcomers' room, up to 20.
    int unreadMessage = 0;
    // Such a line has come, and has been counted.
    Signal<> message;

private:
    Life life_;
};

inline HubPipe& MessagePipe = globalPlace<HubPipe>.object;
// Null until the player has loaded, while the game is put away, and in a build that has no hub.
inline const std::unique_ptr<QuillhubClient>& hub = globalPlace<HubPipe>.object.client;
