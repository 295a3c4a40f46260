/*
 * Builds the trainer's card: a glow behind a panel with his picture, name, tribe and an OK button.
 * The constructor does the whole work, from layout to sound and entrance, and pressing OK reports
 * to the caller without closing the view.
 */
#include "features/story/ZNLookUpView.h"

#include "core/Language.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/Label.h"
#include "ui/Panel.h"
#include "ui/ZNButtonView.h"

namespace {

constexpr Size boxSize{250, 226};
constexpr int popTime = 900;

} // namespace

ZNLookUpView::ZNLookUpView(const Options& options) : BaseView("lookUpView")
{
    auto& light = add<Sunbeam>({}, {.radius = 230, .color = Color::hex(0xffe680).withAlpha(0.35)});
    auto& box = add<Panel>({}, {.size = boxSize, .title = Language["Your Trainer"]});
    const Rect body = box.body();
    box.add<Image>({0, body.top() + 34}, {.name = "Tutorial/GV-Trainer.png", .size = {0, 112}});
    // The text may be 16 narrower than the panel's body, which keeps a long name off its edges.
    box.add<Text>({0, body.top() + 103}, {.text = options.trainerName,
                                          .size = 18,
                                          .font = Font::Title,
                                          .color = Palette::darkBlueColor,
                                          .maxWidth = body.width - 16,
                                          .id = "trainerName"});
    box.add<Text>({0, body.top() + 122}, {.text = options.trainerTribeName,
                                          .size = 12,
                                          .color = Palette::middleBlueColor,
                                          .maxWidth = body.width - 16,
                                          .id = "trainerTribe"});
    auto& button = box.add<ZNButtonView>({0, body.bottom() - 22}, {.label = Language["OK"], .id = "metTrainer"});
    // The callback is copied, because `options` is a reference that need not outlive the
    // constructor.
    button.onRelease = [&button, done = options.tutorialCallback] {
        // Greyed before the callback runs, as that may lead to the step that removes this view and
        // the button with it.
        button.setGreyed(true);
        callIfSet(done);
    };

    AudioManager.playEffect("Audio/GV-win.wav");
    stage.moveFrom(light, {.time = popTime, .alpha = 0});
    stage.moveFrom(box, {.time = popTime, .scale = 0.3, .easing = Easing::outElastic});
}
