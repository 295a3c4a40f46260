#pragma once

#include "ui/Form.h"

// A form in a box with a heading, centred on its position and as high as its rows need. A `FormOverlay` makes it.
class FormBox final : public Form {
public:
    struct Options {
        std::string title{};
        double width = 280;
        // Whether there is a close button.
        bool isClosable = true;
        // Whether a tap beside the box closes it too.
        bool closesBeside = false;
        // With a topic there is a help button. The help leads back to the screen beneath, unless told otherwise.
        HelpParams help{};
    };

    FormBox(Options options, Action onClose);

    void layOut() override;

private:
    void addFrame(Size size);
    // Presses the first button.
    void didPressReturn() override;

    Options options_;
    Action onClose_;
    Ref<Group> frame_;
};
