#pragma once

#include "features/chat/ChatField.h"
#include "features/chat/ChatLines.h"

// The chat of one live battle, centred on its position. All who took part are in it for as long as they look at the
// outcome.
class LiveBattleMessageView final : public BaseView {
public:
    LiveBattleMessageView(Size size, int battleId);

    // Shows the lines, and those that come.
    void enter(const Life& shown);
    // Tells the others.
    void leave() const;
    void showMessageField(bool isVisible) { writer_->field->isVisible = isVisible; }

private:
    void send() const;

    int battleId_;
    Ref<ChatField> writer_;
    Ref<ChatLines> lines_;
};
