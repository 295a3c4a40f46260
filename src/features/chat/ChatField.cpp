/*
 * Lays a text field and a send button side by side and leads both through one check, which wipes a
 * blank text instead of passing it on.
 */
#include "features/chat/ChatField.h"

#include "base/Strings.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "scene/Stage.h"
#include "ui/ZNButtonView.h"

ChatField::ChatField(const Options& options)
{
    constexpr double gap = 5;
    // A width of 300 gives a button of 75 and a field of 220. Their centres are at 112.5 and -40,
    // which leaves the gap of 5 between them.
    const double buttonWidth = std::min(80.0, options.width / 4);
    const double fieldWidth = options.width - buttonWidth - gap;
    const auto send = [this, onSend = options.onSend] {
        if (trimmed(field->text()).empty())
            return field->setText({});
        callIfSet(onSend);
    };
    // The return key also gives up the keyboard focus; the button leaves it alone.
    const auto submit = [send] {
        stage.input.setKeyboardFocus(nullptr);
        send();
    };
    field = add<TextField>({Language.mirrorX((fieldWidth - options.width) / 2), 0},
                           {.size = {fieldWidth, 28},
                            .maxLength = Constants.Messages_MessageMaxLength,
                            .onSubmit = submit,
                            .id = "messageField"});
    add<ZNButtonView>({Language.mirrorX((options.width - buttonWidth) / 2), 0},
                      {.size = {buttonWidth, 28}, .label = Language["Send"], .onRelease = send, .id = "send"});
}
