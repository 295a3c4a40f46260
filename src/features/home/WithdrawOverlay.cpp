#include "features/home/WithdrawOverlay.h"

#include "core/Dialogs.h"
#include "core/KeyboardAvoider.h"
#include "core/Language.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/TextField.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/Panel.h"
#include "ui/ParentStandardBaseOverlayClass.h"
#include "ui/ZNButtonView.h"

namespace {

constexpr Size boxSize{270, 180};
// Whatever can be typed fits a 64-bit number.
constexpr int mostDigits = 15;

std::int64_t balance()
{
    return mainPlayer.bankBuilding ? mainPlayer.bankBuilding->gold : 0;
}

// Asks how much gold to take out of the bank.
class WithdrawOverlayClass final : public ParentStandardBaseOverlayClass {
    void create(const SceneParams& params) override
    {
        ParentStandardBaseOverlayClass::create(params);
        // The back key must not take the screen away from under a half-typed amount.
        setBackAction({});
        params_ = params.as<WithdrawParams>();

        auto& box = contentGroup->add<Panel>({}, {.size = boxSize,
                                                  .title = Language["Withdraw Title"],
                                                  .fill = Theme::overlayBackGroundColor,
                                                  .border = Theme::overlayStrokeColor});
        contentGroup->add<ZNButtonView>({8 - boxSize.width / 2, 8 - boxSize.height / 2},
                                        {.imageName = "BattleItems/close.png",
                                         .size = {30, 30},
                                         .onRelease = [this] { hideWithAnimation(); },
                                         .id = "close"});
        const Rect body = box.body();
        contentGroup->add<Text>({0, body.top() + 19}, {.text = Language["Withdraw Overlay Desc"],
                                                       .size = 13,
                                                       .color = Theme::colorsSet::darkBlueColor,
                                                       .width = body.width - 12,
                                                       .maxHeight = 40});
        addAmountField(body.top() + 63);
        const auto& button =
            contentGroup->add<ZNButtonView>({0, body.bottom() - 22}, {.size = {120, 36},
                                                                      .label = Language["Withdrawal"],
                                                                      .fontSize = 14,
                                                                      .onRelease = [this] { didPressWithdrawButton(); },
                                                                      .id = "withdrawButton"});
        // The close button reaches out of the box, and must stay in sight.
        KeyboardAvoider.track(*contentGroup, boxSize.height + 36, button);
    }

    void addAmountField(double y)
    {
        contentGroup->add<Image>({Language.mirrorX(-76), y}, {.name = Theme::goldIconImage, .size = {28, 28}});
        amountField_ =
            contentGroup->add<TextField>({Language.mirrorX(17), y}, {.size = {146, 32},
                                                                     .text = toText(balance()),
                                                                     .fontSize = 16,
                                                                     .isNumeric = true,
                                                                     .maxLength = mostDigits,
                                                                     .onBegan = [] { KeyboardAvoider.lift(); },
                                                                     .onSubmit = [this] { didPressWithdrawButton(); },
                                                                     .onEnded = [] { KeyboardAvoider.drop(); },
                                                                     .id = "amount"});
    }

    void didPressWithdrawButton()
    {
        KeyboardAvoider.dismiss();
        const std::string typed = amountField_->text();
        if (typed.empty())
            return askAgain("Withdraw Empty Text Field Error");
        const std::int64_t amount = Json(typed).int64();
        if (amount < 1)
            return askAgain("Withdraw Minimum Amount Error");
        if (amount > balance())
            return askAgain("Withdraw More Than Balance Error");

        const auto didWithdraw = [close = life.guard([] { scenes.hideOverlay(); }), then = params_.onWithdrawn,
                                  busy = activityIndicator.hold(Language["Withdrawal"])] {
            close();
            callIfSet(then);
        };
        mainPlayer.withdrawFromBank(amount, didWithdraw, showFailure("Withdrawal"));
    }

    void askAgain(const char* complaint) const
    {
        showSimpleDialog(
            {.title = "Withdrawal", .text = complaint, .action = [params = params_] { scenes.showOverlay(params); }});
    }

    WithdrawParams params_;
    Ref<TextField> amountField_;
};

} // namespace

std::unique_ptr<Scene> makeWithdrawOverlay()
{
    return std::make_unique<WithdrawOverlayClass>();
}
