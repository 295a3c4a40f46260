/*
 * Shows the credits as a logo above a text, in a scroll view of fixed height, so that a long text
 * scrolls instead of stretching the box. Opening it is logged, and closing it brings up the
 * settings.
 */
#include "core/Analytics.h"
#include "core/Language.h"
#include "features/account/AccountOverlays.h"
#include "features/navigation/AccountScenes.h"
#include "scene/SceneManager.h"
#include "ui/FormOverlay.h"

namespace {

constexpr double pageHeight = 206;
constexpr double logoSide = 72;

// Who has made the game. It leads back to the settings.
class CreditsOverlayClass final : public FormOverlay {
    void create(const SceneParams&) override
    {
        Form& form = addBox({.title = Language["Credits"], .width = 320});
        const double width = form.rowWidth();
        // What follows is added to `content`, the part that scrolls, and not to the view itself.
        Group& page =
            form.addRow(pageHeight).add<ScrollView>({}, {.size = {width, pageHeight}, .hasScrollBar = true}).content;
        // The logo is placed by its centre: at y = 72 / 2 = 36 it spans 0 to 72. The text is
        // anchored by its top and begins 8 lower, at 80.
        page.add<Image>({width / 2, logoSide / 2}, {.name = "General/YellowZARN.png", .size = {logoSide, logoSide}});
        page.add<Text>({width / 2, logoSide + 8}, {.text = Language["Credits description"],
                                                   .size = 11,
                                                   .color = Palette::darkBlueColor,
                                                   .width = width,
                                                   .anchor = Anchor::top});
        Analytics::logEvent("Credits Shown");
    }

    void close() override { scenes.showOverlay(SettingsParams{}); }
};

} // namespace

std::unique_ptr<Scene> makeCreditsOverlay()
{
    return std::make_unique<CreditsOverlayClass>();
}
