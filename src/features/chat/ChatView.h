#pragma once

#include "features/chat/ChatRoom.h"
#include "ui/TabBar.h"

// The page of the tribe's chat, or of the newcomers' for a player without a tribe.
class ChatView final : public TabContentView {
public:
    ChatView() : room_(add<ChatRoom>(body.centre(), body.size(), ChatRoom::Kind::tribe)) {}

    void show() override { room_.follow(shown); }

private:
    ChatRoom& room_;
};
