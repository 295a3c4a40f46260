/*
 * Asks for a number, has the server send a code, and then asks for that code. PhoneStep builds the
 * box and hands the typed text to the subclass's confirm; refuse is the shared way back after a
 * bad entry or a failed call. The completion callback travels through the params from the first
 * overlay to the second and runs once the code is accepted. Closing the second overlay returns to
 * the first with the same callback.
 */
#include "core/Language.h"
#include "features/account/AccountCalls.h"
#include "features/account/AccountOverlays.h"
#include "features/account/MobileNumber.h"
#include "features/navigation/AccountScenes.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/FormOverlay.h"

// The two steps that verify a mobile number: the number, then the code that the server has sent to it.
namespace {

// One step: a sentence, and a field for digits. After a complaint it begins afresh.
class PhoneStep : public FormOverlay {
protected:
    void addStep(const char* title, std::string instruction)
    {
        // The untranslated key is kept, since refuse passes it to complain later, while the box
        // gets the translated title.
        title_ = title;
        Form& form = addBox({.title = Language[title]});
        form.addText(std::move(instruction), "instruction");
        mobileField_ = form.addField({.isNumeric = true, .id = "mobileField"});
        form.addButton(
            {.label = Language["OK"], .onRelease = [this] { confirm(mobileField_->text()); }, .id = "confirmButton"});
    }

    virtual void confirm(const std::string& digits) = 0;

    void refuse(std::string reason)
    {
        mobileField_->setText({});
        complain(title_, std::move(reason));
    }

    // The guard ties the failure to this overlay, whose field refuse would otherwise touch after
    // it has gone.
    FailureCallback refuseOnFailure()
    {
        return life.guard([this](const Failure& failure) { refuse(failure.text); });
    }

private:
    std::string title_;
    Ref<TextField> mobileField_;
};

class GetPhoneNumberOverlayClass final : public PhoneStep {
    void create(const SceneParams& params) override
    {
        completionCallback_ = params.as<GetPhoneNumberParams>().completionCallback;
        addStep("Mobile Number", Language["You need a mobile number to chat"] + ' ' + Language["Enter Mobile Number"]);
    }

    void confirm(const std::string& number) override
    {
        // Saves a call to the server for a number of the wrong length: 9 digits are refused here,
        // 10 and 11 go on, 12 are refused.
        if (const char* fault = mobileNumberFault(number))
            return refuse(fault);

        const auto didGetMobileNumberCallback = [this, number, busy = activityIndicator.hold()](const auto& stored) {
            // If the answer carries a number, that one is shown and later stored in the player;
            // otherwise the typed one is used.
            scenes.showOverlay(PhoneNumberVerificationParams{stored.value_or(number), completionCallback_});
        };
        sendMobileNumberToServer(number, life.guard(didGetMobileNumberCallback), refuseOnFailure());
    }

    Action completionCallback_;
};

class PhoneNumberVerificationOverlayClass final : public PhoneStep {
    void create(const SceneParams& params) override
    {
        visit_ = params.as<PhoneNumberVerificationParams>();
        addStep("Verification",
                Language.localizedString("Enter The Verification Code We Sent To Your Phone",
                                         {{"phoneNumber", Language.adjustNumber(visit_.mobileNumber)}}));
    }

    void confirm(const std::string& code) override
    {
        // Only an empty code is caught here. Whether a code is right is for the server to say.
        if (code.empty())
            return refuse("The Verification number must be at least one digit");

        // Only the inner show is guarded by the overlay's life. The outer part uses a copy of the
        // number and no member, so the player's record is updated even if the overlay has been
        // closed before the answer comes.
        const auto takeAnswer = [number = visit_.mobileNumber, show = life.guard([this](bool isVerified) {
            didGetVerificationNumberCallback(isVerified);
        }),
                                 busy = activityIndicator.hold()](bool isVerified) {
            mainPlayer.mobileNumberVerified = isVerified;
            if (isVerified)
                mainPlayer.phone = number;
            show(isVerified);
        };
        // If only the answer is lost, the number is verified, and the same code may be refused.
        sendVerificationCodeToServer(code, takeAnswer, offerReloadOr("Verification", refuseOnFailure()));
    }

    void didGetVerificationNumberCallback(bool isVerified)
    {
        if (!isVerified)
            return refuse("Wrong verification code");
        hideWithAnimation();
        callIfSet(visit_.completionCallback);
    }

    // Going back to the first step lets the player correct a mistyped number without losing what
    // was to happen afterwards.
    void close() override { scenes.showOverlay(GetPhoneNumberParams{visit_.completionCallback}); }

    PhoneNumberVerificationParams visit_;
};

} // namespace

std::unique_ptr<Scene> makeGetPhoneNumberOverlay()
{
    return std::make_unique<GetPhoneNumberOverlayClass>();
}

std::unique_ptr<Scene> makePhoneNumberVerificationOverlay()
{
    return std::make_unique<PhoneNumberVerificationOverlayClass>();
}
