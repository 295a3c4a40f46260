#pragma once

#include "base/Fields.h"
#include "platform/Platform.h"

// One line of a chat, as it travels through the hub.
struct ChatMessage {
    std::string kind = "chat";
    int messageType = 1;
    std::string text{};
    std::string sender{};
    // When it was sent: by the server's clock, by the device's, and in milliseconds since the game began.
    Seconds creationDate = 0;
    Seconds id = 0;
    double timestamp = 0;
    std::optional<bool> isLiveBattle{};

    // Tells the chat of a live battle what the player has done: `System "Kiwi77" left chat`.
    static ChatMessage systemLine(std::string_view deed);

    void fields(auto& f)
    {
        f("push_message_type", kind);
        f("messageType", messageType);
        f("text", text);
        f("sender", sender);
        f("creationDate", creationDate);
        f("id", id);
        f("timestamp", timestamp);
        f("isLiveBattle", isLiveBattle);
    }
};
