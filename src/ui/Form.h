#pragma once

#include "core/CommonScenes.h"
#include "scene/TextField.h"
#include "ui/ListBox.h"
#include "ui/RadioButtons.h"
#include "ui/ZNButtonView.h"

// Rows of texts, fields and buttons, which stand in the order in which they were added and are mirrored in Persian. A
// `FormOverlay` has them in a box. A page of tabs has them near its top, where no keyboard covers a field:
//
//     Form& form = add<Form>({0, body.top()}, rowWidth);
//     name_ = form.addField({.caption = Language["Name"]});
//     form.layOut();
class Form : public BaseView {
public:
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

    explicit Form(double rowWidth) : BaseView("form"), rowWidth_(rowWidth) {}

    double rowWidth() const { return rowWidth_; }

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
    // The same with a caption. The origin is where the middle of a field would be.
    Group& addRow(double height, const std::string& caption);

    // Hangs the rows that have something to show below the form's position. For when all have been added, and after
    // changing a text, or hiding or showing a row's content. An overlay's box does it at every `show`.
    virtual void layOut() { stackRows(0); }

protected:
    // Gives the lower edge of the last one.
    double stackRows(double top);
    // In a field of one line. It closes the keyboard.
    virtual void didPressReturn();

    Group& rows = add<Group>();
    Ref<ZNButtonView> firstButton;

private:
    double rowWidth_;
};
