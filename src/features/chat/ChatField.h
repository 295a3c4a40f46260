#pragma once

#include "scene/TextField.h"
#include "ui/BaseView.h"

// Where the player writes to a chat, with the button that sends it. Centred on its position.
class ChatField final : public BaseView {
public:
    struct Options {
        double width = 0;
        // Also for the return key, but not for a line of blanks. Whoever has sent the text empties the field.
        Action onSend{};
    };

    static constexpr double height = 34;

    explicit ChatField(const Options& options);

    Ref<TextField> field;
};
