#pragma once

#include "base/Geometry.h"
#include "base/Signal.h"
#include "platform/Picture.h"
#include "platform/practice/Content.h"

// One thing that the practice phone shows. Each of its buttons closes it, and then acts.
struct PhoneSheet {
    // From back to front. A pop-up takes only the touches in its frame, the others take all input.
    enum class Kind { popup, browser, advert, dialog };

    struct Button {
        Bilingual label{};
        Action onPress{};
    };

    // A line to type into. It brings a button of its own, which works once the text fits.
    struct Field {
        std::string hint{};
        std::function<bool(const std::string&)> fits{};
        Bilingual submitLabel{};
        std::function<void(const std::string&)> onSubmit{};
        std::string text{};
    };

    Kind kind = Kind::dialog;
    Bilingual title{};
    Bilingual text{};
    std::optional<Field> field{};
    std::vector<Button> buttons{};
    // What the back key presses. It is the last button of a dialog, and stands in the bar of the others that have one.
    Button leave{{"Close", "بستن"}};
    // In the browser's bar.
    std::string address{};
    // Of a pop-up.
    Rect frame{};
    // Of an advert: what fills the screen, and the share of its time that has passed.
    const Picture* picture = nullptr;
    std::function<double()> progress{};

    // The field's button. It has no action while the text doesn't fit.
    Button submit() const
    {
        const Action submitText = [field = *field] { field.onSubmit(field.text); };
        return {field->submitLabel, field->fits(field->text) ? submitText : nullptr};
    }
};
