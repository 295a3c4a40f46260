#pragma once

#include "core/CommonScenes.h"
#include "scene/TextField.h"
#include "ui/ListBox.h"
#include "ui/RadioButtons.h"
#include "ui/ZNButtonView.h"

// A box with a heading and rows, centred on its position. Rows stand in the order in which they were added, mirrored in
// Persian, and the box is as high as the visible ones need. A `FormOverlay` makes it.
class Form : public BaseView {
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
        // How opaque the mask around the box is.
        double dimming = 0.5;
    };

    struct Field {
        // Before the field.
        std::string caption{};
        std::string icon{};
        std::string text{};
        std::string placeholder{};
        int lines = 1;
        bool isNumeric = false;
        bool isSecure = false;
        int maxLength = TextField::Options().maxLength;
        Action onEdit{};
        // The return key. Without it, that presses the form's first button, or breaks the line where there are several.
        Action onReturn{};
        std::string id{};
    };

    struct Button {
        std::string label{};
        Action onRelease{};
        // Orange in place of green, for what isn't the box's purpose.
        bool isSecondary = false;
        std::string id{};
    };

    Form(Options options, Action onClose);

    // What a row has between the borders.
    double rowWidth() const;

    Text& addText(std::string text, std::string id = {});
    TextField& addField(const Field& field);
    // Both are as wide as a row.
    RadioButtons& addChoice(RadioButtons::Options options);
    ListBox& addList(ListBox::Options options);
    ZNButtonView& addButton(Button button);
    // Side by side, in the direction of reading.
    std::vector<Ref<ZNButtonView>> addButtons(const std::vector<Button>& buttons);
    // A thin line between two groups of rows.
    DisplayObject& addDivider();
    // For anything else. Its origin is its middle.
    Group& addRow(double height);

    // Its overlay calls it, at every `show` and in `fitBox`.
    void layOut();

private:
    void addFrame(Size size);
    void pressFirstButton() const;

    Options options_;
    Action onClose_;
    Ref<Group> frame_;
    Ref<Group> rows_ = add<Group>();
    Ref<ZNButtonView> firstButton_;
};
