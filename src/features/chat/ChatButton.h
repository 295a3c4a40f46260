#pragma once

#include "ui/Screen.h"

// The small floating button that counts the unread chat lines and leads to the chat. A screen asks for it with
// `addChatButton`.
class ChatButton final : public ZNButtonView {
public:
    // For the visit that has just begun, if the player has a tribe or the newcomers' room.
    static void newOnScene(Screen& screen);

    ChatButton();

private:
    static void openChat();
    void updateText();
};
