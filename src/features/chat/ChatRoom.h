#pragma once

#include "features/chat/ChatField.h"
#include "features/chat/ChatLines.h"

// A chat that the player's own page shows: the field to write in, and what has been said. Centred on its position.
class ChatRoom final : public BaseView {
public:
    // The tribe's, or that of the newcomers; and the school's, for trainers.
    enum class Kind { tribe, school };

    ChatRoom(Size size, Kind kind);

    // Shows the lines, and those that come, for as long as its page is there.
    void follow(const Life& shown);

private:
    void refresh() const;
    void send();
    void publish() const;

    Kind kind_;
    Ref<ChatField> writer_;
    Ref<ChatLines> lines_;
    Life refreshing_{life};
};
