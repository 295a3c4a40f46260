#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/account/MobileNumber.h"
#include "features/payments/PaymentScenes.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "ui/FormOverlay.h"

namespace {

// Asks for the player's mobile number before a web payment.
class PaymentGetPhoneNumberOverlayClass final : public FormOverlay {
    void create(const SceneParams& params) override
    {
        params_ = params.as<PaymentPhoneParams>();
        Form& form = addBox({.title = Language["Mobile Number"]});
        form.addText(Language["Enter Mobile Number"]);
        mobileField_ = form.addField({.text = params_.typed.value_or(settings[Setting::purchaseMobileNumber].text()),
                                      .isNumeric = true,
                                      .id = "mobileField"});
        form.addButton({.label = Language["Continue"], .onRelease = [this] { submit(); }});
    }

    void submit()
    {
        const std::string number = mobileField_->text();
        if (const char* fault = mobileNumberFault(number))
            return askAgain(fault);

        settings.saveSetting(Setting::purchaseMobileNumber, number);
        const auto goOn = [start = params_.startWebPayment, number] {
            // At once, for the game stands still behind the browser.
            scenes.hideOverlay();
            callIfSet(start, number);
        };
        showSimpleDialog({.title = "ادامه فرآیند پرداخت",
                          .text = "فرآیند پرداخت این بسته در مرورگر ادامه پیدا خواهد کرد و سپس به بازی بازخواهید گشت.",
                          .action = goOn});
    }

    // Only one overlay can step aside, and that may be the offer that is being paid for. So this one is made anew.
    void askAgain(const char* complaint)
    {
        const PaymentPhoneParams again{params_.startWebPayment, mobileField_->text()};
        showSimpleDialog(
            {.title = "Mobile Number", .text = complaint, .action = [again] { scenes.showOverlay(again); }});
    }

    PaymentPhoneParams params_;
    Ref<TextField> mobileField_;
};

} // namespace

std::unique_ptr<Scene> makePaymentGetPhoneNumberOverlay()
{
    return std::make_unique<PaymentGetPhoneNumberOverlayClass>();
}
