/*
 * Shows a notice with a single button back, either as an overlay or as a full screen. Which of the
 * two it is, `isOverlay` asks the scene manager each time: `create` chooses the background by it,
 * and `close` the way out.
 */
#include "core/CommonScenes.h"
#include "core/Language.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/Panel.h"
#include "ui/ParentStandardBaseOverlayClass.h"
#include "ui/ZNButtonView.h"

namespace {

// Stands in for every screen and overlay that can be reached but isn't built.
class NotOpenYet final : public ParentStandardBaseOverlayClass {
    void create(const SceneParams& params) override
    {
        // A full screen brings a picture of its own, added before the base puts its mask and
        // content on top.
        if (!isOverlay())
            add<Image>(stage.centre(), {.name = "GV-bg.png"});
        ParentStandardBaseOverlayClass::create(params);
        // The mask exists only once the base's `create` has run.
        mask->isVisible = isOverlay();

        contentGroup->add<Panel>({}, {.size = {300, 190}, .title = Language["Not open yet"]});
        contentGroup->add<Image>({Language.mirrorX(-85), -3}, {.name = "Tutorial/GV-Olive.png", .size = {0, 100}});
        contentGroup->add<Text>({Language.mirrorX(50), -5}, {.text = Language["Not open yet text"],
                                                             .size = 13,
                                                             .color = Theme::colorsSet::darkBlueColor,
                                                             .width = 170,
                                                             .maxHeight = 100});
        contentGroup->add<ZNButtonView>({0, 66}, {.label = Language["Back"], .onRelease = closer(), .id = "back"});
    }

    bool isOverlay() const { return scenes.overlay() == this; }

    void close() override
    {
        if (isOverlay())
            return hideWithAnimation();
        const SceneRow* previous = scenes.row(scenes.previousPath());
        // Without a row, when not open, or when it is the loading screen, the previous scene is no
        // place to return to, and the way leads home.
        const bool canReturn = previous && previous->isOpen && previous->path != LoadingParams::scenePath;
        scenes.gotoScene(canReturn ? previous->path : HomeParams::scenePath);
    }
};

} // namespace

std::unique_ptr<Scene> makeNotOpenYet()
{
    return std::make_unique<NotOpenYet>();
}
