/*
 * Asks the player for one text and hands it to the caller's onSelect, without storing or sending
 * it. The title given in the parameters also decides the rules: it selects the longest length
 * allowed, and for the birth year it demands digits. A text that breaks a rule brings a complaint
 * and leaves the box open for another try.
 */
#include "core/Language.h"
#include "core/Toolbox.h"
#include "features/profile/PickerScenes.h"
#include "ui/FormOverlay.h"

namespace {

// In characters.
int capOf(std::string_view title)
{
    constexpr std::pair<std::string_view, int> caps[] = {{SetTextParams::realName, 20},
                                                         {SetTextParams::phone, 12},
                                                         {SetTextParams::address, 37},
                                                         {SetTextParams::birthYear, 4}};
    for (const auto& [name, cap] : caps)
        if (name == title)
            return cap;
    // A title that isn't in the table gets a cap of 0, so that nothing but an empty text would
    // pass. A new kind of detail needs its own entry above.
    return 0;
}

bool isAllDigits(std::string_view text)
{
    // Persian digits are converted for the test alone; the caller receives them as they were
    // typed. An empty text passes.
    return Toolbox::convertPersianNumberToEnglish(text).find_first_not_of("0123456789") == std::string::npos;
}

// Asks for one private detail, and only hands it back.
class SetTextOverlayClass final : public FormOverlay {
    void create(const SceneParams& params) override
    {
        params_ = params.as<SetTextParams>();
        Form& form = addBox({.title = Language[params_.titleText], .help = {params_.helpId, HomeParams::scenePath}});
        field_ = form.addField({.text = params_.defualtText, .id = "text"});
        form.addButton({.label = Language[params_.buttonText], .onRelease = [this] { confirm(); }, .id = "confirm"});
        form.addText(params_.descriptionText.empty() ? Language["textFieldDescription"] : params_.descriptionText);
    }

    void confirm()
    {
        const std::string text = field_->text();
        // The length is counted in characters, so a Persian text isn't charged for its extra
        // bytes. A text exactly as long as the cap is accepted.
        if (const int cap = capOf(params_.titleText); Toolbox::stringUTFLength(text) > cap)
            return complain("wrong data",
                            Language.localizedString("You cannot use more than charNum charachters for titletext",
                                                     {{"charNum", cap}, {"titleText", Language[params_.titleText]}}));
        if (params_.titleText == SetTextParams::birthYear && !isAllDigits(text))
            return complain("wrong data", "Birth Year Input Description");
        // The text is a copy of the field's, so it stays good for onSelect while the box is
        // already on its way out.
        hideWithAnimation();
        callIfSet(params_.onSelect, text);
    }

    SetTextParams params_;
    Ref<TextField> field_;
};

} // namespace

std::unique_ptr<Scene> makeSetTextOverlay()
{
    return std::make_unique<SetTextOverlayClass>();
}
