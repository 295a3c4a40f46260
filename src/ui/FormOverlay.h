#pragma once

#include "core/Failure.h"
#include "ui/FormBox.h"
#include "ui/ParentStandardBaseOverlayClass.h"

// The base of an overlay that is one box of rows. The overlay says what the box holds; places, close button, back key,
// keyboard and the way back after a complaint are taken care of.
//
//     void create(const SceneParams&) override
//     {
//         Form& form = addBox({.title = Language["Withdraw Title"]});
//         amount_ = form.addField({.icon = Theme::goldIconImage, .isNumeric = true});
//         form.addButton({Language["Withdrawal"], [this] { withdraw(); }});
//     }
class FormOverlay : public ParentStandardBaseOverlayClass {
protected:
    // In place of the base's `create`. The close button, the back key and a tap beside the box call `close`. Where
    // there is no close button, the key does nothing.
    Form& addBox(FormBox::Options options);
    // After changing a text, or hiding or showing a row's content.
    void fitBox();

    // Shows an alert. However that is closed, the box comes back as it was.
    void complain(std::string title, std::string text);
    // A failure callback that complains, if the overlay is still there.
    FailureCallback complainOfFailure(std::string title);

private:
    Ref<FormBox> box_;
};
