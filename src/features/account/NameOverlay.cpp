/*
 * Builds the name field with its hidden help line, and checks a typed name before it goes on to
 * the subclass. addNameBox has to run first, because submit and warn use the field and the label
 * that it creates.
 */
#include "features/account/NameOverlay.h"

#include "core/BackKey.h"
#include "core/Constants.h"
#include "core/KeyboardAvoider.h"
#include "core/Language.h"
#include "core/Toolbox.h"

Form& NameOverlay::addNameBox(bool isClosable)
{
    Form& form = addBox({.title = Language[title], .width = 300, .isClosable = isClosable});
    nameField = form.addField({.id = "name"});
    helpLabel_ = form.addText({}, "helpLabel");
    helpLabel_->color = Palette::sharpRedColor;
    helpLabel_->isVisible = false;
    backKey.claim(*this);
    return form;
}

void NameOverlay::submit()
{
    const std::string name = nameField->text();
    const int longest = Constants.Player_MaxPlayerNameLength;
    if (name.empty())
        return warn(Language["The name you choose must be at least one character"]);
    // The limit goes by stringUTFLength and not by the size of the string, which counts bytes.
    if (Toolbox::stringUTFLength(name) > longest)
        return warn(Language.localizedString("Player name is too long. You can enter names up to 16 characters",
                                             {{"count", longest}}));
    KeyboardAvoider.dismiss();
    warn({});
    send(name);
}

// An empty text hides the line, which is how submit clears an earlier complaint.
void NameOverlay::warn(std::string text)
{
    helpLabel_->isVisible = !text.empty();
    helpLabel_->setText(std::move(text));
    fitBox();
}
