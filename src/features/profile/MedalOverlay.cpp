/*
 * Shows one medal's large picture beside the text on what it is awarded for. The parameters bring
 * the medal and an optional action, which is kept until close() runs it.
 */
#include "core/Language.h"
#include "data/GameData.h"
#include "features/profile/PickerScenes.h"
#include "ui/EffectsManager.h"
#include "ui/FormOverlay.h"

namespace {

constexpr Size pictureSize{105, 200};
constexpr double textWidth = 170;

// One medal, large, and what it is awarded for.
class MedalOverlayClass final : public FormOverlay {
    void create(const SceneParams& params) override
    {
        const auto [medal, onCancel] = params.as<MedalParams>();
        onCancel_ = onCancel;
        Form& form = addBox({.title = Language["Medal Details"], .width = 320});
        // A tap outside the box only hides the overlay. The caller's action runs from close()
        // alone.
        mask->onTap = [this] { hideWithAnimation(); };

        // The row is as high as the picture, and the text is limited to the same height.
        const Rect room = Rect::around({}, {form.rowWidth(), pictureSize.height});
        Group& row = form.addRow(room.height);
        // Without an image name the picture is left out, and the text keeps its place at the
        // trailing edge.
        if (!medal.image.empty())
            row.add<Image>(Language.leadingEdge(room),
                           {.name = medal.image + ".png", .size = pictureSize, .anchor = Language.leadingAnchor()});
        row.add<Text>(Language.trailingEdge(room), {.text = medal.description,
                                                    .size = 13,
                                                    .color = Palette::darkBlueColor,
                                                    .width = textWidth,
                                                    .align = Language.languageAlignment(),
                                                    .maxHeight = room.height,
                                                    .anchor = Language.trailingAnchor(),
                                                    .id = "description"});
    }

    void hide(Phase phase) override
    {
        // Limited to one phase, so that the point is not removed again in another phase of the
        // same hiding.
        if (phase == Phase::Will)
            EffectsManager.removePoint();
    }

    void close() override
    {
        hideWithAnimation();
        callIfSet(onCancel_);
    }

    Action onCancel_;
};

} // namespace

std::unique_ptr<Scene> makeMedalOverlay()
{
    return std::make_unique<MedalOverlayClass>();
}

SceneParams sampleMedal()
{
    // Brings no action, so closing a sample only hides it.
    return MedalParams{.medal = gameData.medals().at(MedalId::Legend)};
}
