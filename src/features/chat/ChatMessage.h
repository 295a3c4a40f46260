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
    std::optional<int> avatarId{};
    // Of the tribe, the newcomers' room or the school; absent in the chat of a live battle.
    std::optional<std::string> channel{};
    std::optional<bool> isLiveBattle{};

    // What the player says now.
    static ChatMessage fromPlayer(std::string text);
    // Tells the chat of a live battle what the player has done: `System "Kiwi77" left chat`.
    static ChatMessage systemLine(std::string_view deed);
    // Nothing if the record is no chat line. What its sender may have overdone is put right: a time to come, an endless
    // text and bad words.
    static std::optional<ChatMessage> fromRecord(const Json& record);

    // The same line, perhaps sent again by the hub.
    bool isSameAs(const ChatMessage& other) const
    {
        return id == other.id && sender == other.sender && timestamp == other.timestamp;
    }

    void fields(auto& f)
    {
        f("push_message_type", kind);
        f("messageType", messageType);
        f("text", text);
        f("sender", sender);
        f("creationDate", creationDate);
        f("id", id);
        f("timestamp", timestamp);
        f("avatar_id", avatarId);
        f("channel", channel);
        f("isLiveBattle", isLiveBattle);
    }
};

// The newest lines of one room.
class ChatLog {
public:
    static constexpr int capacity = 40;

    // False if the line is there already, or older than all of a full room.
    bool add(ChatMessage line);
    // The newest first.
    const std::vector<ChatMessage>& lines() const { return lines_; }

private:
    std::vector<ChatMessage> lines_;
};
