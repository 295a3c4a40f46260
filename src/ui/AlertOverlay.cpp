/*
 * Builds a message box from its parameters and sees to it that it is left only once. Both buttons
 * and the back key end in `goBack`, which hides the box and runs the action that belongs to the
 * way out. In a tutorial the first button is pointed at, the second is greyed and the back key
 * gets no action.
 */
#include "core/BackKey.h"
#include "core/Checks.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "ui/EffectsManager.h"
#include "ui/Panel.h"
#include "ui/ParentStandardBaseOverlayClass.h"
#include "ui/ZNButtonView.h"

namespace {

// The game's message box: a title, a text or a picture, and one or two buttons.
class AlertOverlayClass final : public ParentStandardBaseOverlayClass {
    void create(const SceneParams& params) override
    {
        ParentStandardBaseOverlayClass::create(params);
        checkAssert(!params.isAbsent(),
                    "Params needs to supplied, it should include title, text, (optional) buttonText", "AlertOverlay");
        const auto alert = params.as<AlertParams>();

        const auto& panel = contentGroup->add<Panel>(
            {}, {.size = {alert.bgWidth, alert.bgHeight}, .title = Language.textOrKey(alert.title)});
        Rect body = panel.body();
        // Taken before the height shrinks, as the bottom moves with it. The 40 cut off below leave
        // room for buttons 30 high.
        const double buttonY = body.bottom() - 20;
        body.height -= 40;
        addBody(alert, body);

        const bool hasTwo = !alert.buttonText2.empty();
        // A single button stands in the middle. Two stand 120 apart and are 100 wide, which leaves
        // 20 between them.
        const auto& first = addButton({hasTwo ? 60 : 0, buttonY}, Theme::battleOutcomeButtonImage, alert.buttonText,
                                      alert.action, "Done Button");
        if (hasTwo)
            addButton({-60, buttonY}, "BattleItems/next.png", alert.buttonText2, alert.action2, "Other Button")
                .setGreyed(alert.isTutorial);
        if (alert.isTutorial)
            EffectsManager.pointAtObjectInView(first, *contentGroup);
        backKey.claim(*this, backActionOf(alert));
    }

    // With one button and no `onBack`, the back key does what the button does. With two it can't
    // choose, so without an `onBack` it only closes the box. The action is copied, because `alert`
    // is gone once `create` returns.
    BackAction backActionOf(const AlertParams& alert)
    {
        if (alert.isTutorial)
            return {};
        const bool pressesButton = !alert.onBack && alert.buttonText2.empty();
        return [this, action = pressesButton ? alert.action : alert.onBack] { goBack(action); };
    }

    void addBody(const AlertParams& alert, const Rect& room)
    {
        // A picture takes the whole room, and any text is then left out.
        if (!alert.imageName.empty()) {
            contentGroup->add<Image>(room.centre(), {.name = alert.imageName}).shrinkToFit(room.size());
            return;
        }
        // A store or an advert may fail without a word.
        const std::string text = alert.text.empty() ? "showSimpleDialogError" : alert.text;
        contentGroup->add<Text>(room.centre(), {.text = Language.textOrKey(text),
                                                .size = 13,
                                                .color = Palette::darkBlueColor,
                                                .width = room.width - 8,
                                                .maxHeight = room.height,
                                                .id = "alertText"});
    }

    ZNButtonView& addButton(Point position, const char* imageName, const std::string& label, const Action& action,
                            const char* id)
    {
        return contentGroup->add<ZNButtonView>(position, {.imageName = imageName,
                                                          .size = {100, 30},
                                                          .label = Language.textOrKey(label),
                                                          .onRelease = [this, action] { goBack(action); },
                                                          .id = id});
    }

    void goBack(const Action& action)
    {
        // A second press, or the back key while the box is on its way out, must not run an action
        // again.
        if (isLeaving())
            return;
        // Hiding begins first, so the box is already leaving when the action runs.
        hideWithAnimation();
        callIfSet(action);
    }
};

} // namespace

std::unique_ptr<Scene> makeAlertOverlay()
{
    return std::make_unique<AlertOverlayClass>();
}
