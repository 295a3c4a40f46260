#pragma once

#include "base/Global.h"
#include "base/Signal.h"
#include "features/chat/ChatMessage.h"
#include "features/chat/QuillhubClient.h"

// Owns the run's line to the hub, knows which channels the player listens to, and keeps the newest lines of each chat.
class HubPipe {
public:
    HubPipe();

    // Takes the place of the hub that is there. It listens to nothing until `initHub`.
    void createHub();
    // Subscribes the player's own channel, the tribe's or the newcomers' room, and a trainer's school. Their chats
    // begin empty. A change of tribe moves the player to his new room by itself, and touches no other channel.
    void initHub();
    // What couldn't be sent yet goes out through the next one, if the player is still the same.
    void removeHub();

    // The chat of one live battle. What has been said in it before is there already.
    void subscribeForBattleChat(int battleId);
    void unsubscribeForBattleChat(int battleId);
    // Tells that chat that the player leaves it. He may be in the next battle when it comes back, so he doesn't hear
    // it.
    void sayGoodbye();
    // The school's room, which trainers have.
    void subscribeForCoachChat(int roomId);
    void unsubscribeForCoachChat(int roomId);

    std::unique_ptr<QuillhubClient> client;

    // Where a line goes that the player writes to his tribe or to the newcomers. Empty without such a room.
    std::string room() const;
    std::string schoolRoom() const;

    // Of the tribe or the newcomers' room, of the school, and of the player's last live battle, who empties it when he
    // enters the next.
    ChatLog messages;
    ChatLog coachMessages;
    ChatLog battleMessages;

    // Lines of the first two that the player has not seen, up to 20.
    int unreadMessage = 0;
    Signal<> unreadChanged;
    // The player sees those two now.
    void markAsRead();

    // What the player writes to that room. False, and it isn't sent, without a room or a hub. A line that can't go out
    // at once does so later.
    bool say(const std::string& text, const std::string& room);

    // A line has come, and has been counted: to the tribe or the newcomers' room, to the school, to the live battle.
    Signal<> message;
    Signal<> coachMessage;
    Signal<> battleMessage;
    // Anything else that the server pushes. app/PushedMessages.cpp knows what it means.
    Signal<const Json&> pushed;

private:
    void listenTo(const std::string& channel);
    void moveToRoom();
    void enterRoom();
    void sayHello();
    void messageCallback(const Json& record);
    void takeLine(ChatMessage line);
    void setUnread(int count);

    Life life_;
    // The room and the battle that are subscribed.
    std::string room_;
    std::optional<int> battleId_;
    Json goodbye_{};
    std::vector<Json> unsent_;
    int unsentBy_ = 0;
};

inline HubPipe& MessagePipe = globalPlace<HubPipe>.object;
// Null until the player has loaded, while the game is put away, and in a build that has no hub.
inline const std::unique_ptr<QuillhubClient>& hub = globalPlace<HubPipe>.object.client;
