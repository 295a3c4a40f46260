#pragma once

#include "features/chat/ChatMessage.h"
#include "scene/TableView.h"

// What has been said in a chat, the newest on top, in bubbles as high as their texts.
class ChatLines final : public TableView {
public:
    struct Options {
        Size size{};
        // The player's own lines stand on the right and all others on the left, each beside the avatar of who said it.
        // Without sides all look alike.
        bool hasSides = true;
        std::function<void(const ChatMessage& line)> onLineTap{};
    };

    explicit ChatLines(Options options);

    // In place of what was there, from the top.
    void show(const ChatLog& chat);

private:
    double widestBubble() const;
    void render(Group& row, int index) const;

    Options options_;
    // The chat may change before this list hears of it.
    std::vector<ChatMessage> lines_;
};
