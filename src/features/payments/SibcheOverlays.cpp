/*
 * Shows three overlays that lead the player to a paid product: login, registration and the store's
 * payment page. The product's id travels with him as `context`, so a login that succeeds opens the
 * payment for what he first wanted. Login and registration share their account fields, check them
 * on the phone and leave the request to the Sibche functions. The payment page runs in the phone's
 * web pop-up, and each address it wants to open is examined first. An address that carries a
 * receipt closes the page and hands the receipt to SKComponent.
 */
#include "base/Codecs.h"
#include "base/Url.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/Stores.h"
#include "core/Toolbox.h"
#include "features/payments/PaymentEndpoints.h"
#include "features/payments/PaymentScenes.h"
#include "features/payments/PurchaseComponent.h"
#include "features/payments/Sibche.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/FormOverlay.h"

// Logging in to a Sibche account, registering one, and paying with it.
namespace {

// The Persian texts are also the keys for Language, so a changed text is looked up as a different
// entry.
constexpr char logInTitle[] = "ورود";
constexpr char registerTitle[] = "ثبت نام";
constexpr char pleaseWait[] = "لطفا کمی صبر کنید";
constexpr char lacksEmail[] = "پست الکترونیک را وارد نمایید";
constexpr char lacksPassword[] = "رمز عبور را وارد نمایید";

// What the login and the registration share.
class SibcheForm : public FormOverlay {
protected:
    // Has to be the first call in `create`: addField works on the form that is made here.
    void addForm(const SibcheParams& params, const char* title)
    {
        context = params;
        form = addBox({.title = Language[title], .width = 340});
    }

    TextField& addField(const char* caption, const char* id, bool isSecure = false)
    {
        return form->addField({.caption = Language[caption], .isSecure = isSecure, .id = id});
    }

    // `user()` reads both fields, so it may be called only after this.
    void addAccountFields()
    {
        emailField = addField("پست الکترونیک :", "email");
        passwordField = addField("رمز عبور :", "password", true);
    }

    Sibche::User user() const { return {emailField->text(), passwordField->text()}; }

    // Handed on whenever one overlay opens another. Without it the payment page wouldn't know the
    // product.
    SibcheParams context;
    Ref<Form> form;
    Ref<TextField> emailField;
    Ref<TextField> passwordField;
};

class SibcheLoginOverlay final : public SibcheForm {
    void create(const SceneParams& params) override
    {
        addForm(params.as<SibcheLoginParams>(), "ورود سیبچه");
        addAccountFields();
        // After a registration this is the new account, so the player finds the fields already
        // filled in.
        const Sibche::User remembered = Sibche::sibcheUser();
        emailField->setText(remembered.email);
        passwordField->setText(remembered.password);

        form->addButtons({{Language[logInTitle], [this] { logIn(); }, false, "logIn"},
                          {Language["یادم رفته"], [this] { recoverPassword(); }, true, "forgot"}});
        form->addText(Language["ثبت نام رایگان در سیبچه :"]);
        const auto openRegistration = [this] { scenes.showOverlay(SibcheRegisterParams{context}); };
        form->addButton({Language[registerTitle], openRegistration, true, "register"});
    }

    void logIn()
    {
        // With both fields empty, only the email is complained of.
        if (user().email.empty() || user().password.empty())
            return complain(logInTitle, user().email.empty() ? lacksEmail : lacksPassword);
        // The hold on the indicator lives in the callback, so it also goes after a failure, once
        // the request lets go of its callbacks.
        const auto userLogedIn = [this, busy = activityIndicator.hold(Language[pleaseWait])] {
            scenes.showOverlay(SibchePurchaseParams{context});
        };
        // The guard covers only the step to the payment page. If the overlay is gone by the time
        // of the answer, the user is remembered all the same.
        Sibche::logIn(user(), life.guard(userLogedIn), complainOfFailure(logInTitle));
    }

    void recoverPassword()
    {
        // The password isn't needed here, as the store answers by email.
        if (user().email.empty())
            return complain(logInTitle, lacksEmail);
        const auto confirm = [this, busy = activityIndicator.hold(Language[pleaseWait])] {
            complain(logInTitle, "یک ایمیل به شما ارسال شد");
        };
        Sibche::recoverPassword(user().email, life.guard(confirm), complainOfFailure(logInTitle));
    }
};

class SibcheRegisterOverlay final : public SibcheForm {
    void create(const SceneParams& params) override
    {
        addForm(params.as<SibcheRegisterParams>(), logInTitle);
        nameField_ = addField("نام کاربری :", "name");
        addAccountFields();
        repeatPasswordField_ = addField("تکرار رمز عبور :", "repeatedPassword", true);

        const auto& button = form->addButton({Language[registerTitle], [this] { submit(); }, false, "register"});
        // 16 is half the button's width, so that it starts at the left edge of the row. For a row
        // of 300 its middle is at 16 - 150 = -134, and its edge at -150.
        button.parent()->add<ZNButtonView>({16 - form->rowWidth() / 2, 0},
                                           {.imageName = "General/GV-backBotton.png",
                                            .size = {32, 32},
                                            .onRelease = [this] { scenes.showOverlay(SibcheLoginParams{context}); },
                                            .id = "back"});
    }

    // Null if all is well.
    const char* fault() const
    {
        constexpr int shortestPassword = 6;
        const auto [email, password] = user();
        const std::string repeated = repeatPasswordField_->text();
        // Worked out even for an empty email. Its size less one then wraps round to the largest
        // value, which substr takes as "up to the end", so the search runs on an empty text.
        const bool isWebSite = email.substr(0, email.size() - 1).find("www") != email.npos;
        // All rules are evaluated, but only the first broken one is told, so their order decides
        // the message. Empty fields come first: "abc" repeated as "" is told as a missing
        // repetition, and "abc" repeated as "abd" as a mismatch, not as too short.
        const std::pair<bool, const char*> rules[] = {
            {nameField_->text().empty(), "نام کاربری را وارد نمایید"},
            {email.empty(), lacksEmail},
            {password.empty(), lacksPassword},
            {repeated.empty(), "رمز عبور مجدد را وارد نمایید"},
            {repeated != password, "رمز عبور مجدد را اشتباه وارد کرده اید"},
            {email.find('@') == email.npos || isWebSite, "لطفان پست الکترونیک صحیح را وارد کنید"},
            {Toolbox::stringUTFLength(password) < shortestPassword, "رمز عبور حداقل ۶ حرف است"}};
        for (const auto& [isBroken, text] : rules)
            if (isBroken)
                return text;
        return nullptr;
    }

    void submit()
    {
        // The text is a literal from the table and not part of a field, so it outlives the
        // clearing below. Name and email stay for the next try.
        if (const char* text = fault()) {
            passwordField->setText("");
            repeatPasswordField_->setText("");
            return complain(registerTitle, text);
        }
        // Success only shows the dialog, and the form stays open. The back button then leads to a
        // login with the new account filled in.
        const auto confirm = [busy = activityIndicator.hold(Language[registerTitle])] {
            showSimpleDialog(registerTitle, "ثبت نام انجام شد. تاییدیه به ایمیل شما ارسال شد");
        };
        Sibche::registerUser(user(), nameField_->text(), life.guard(confirm), complainOfFailure(registerTitle));
    }

    Ref<TextField> nameField_;
    Ref<TextField> repeatPasswordField_;
};

// The store's payment page, in a pop-up that fills the box.
class SibchePurchaseOverlay final : public FormOverlay {
    void create(const SceneParams& params) override
    {
        constexpr Size pageSize{340, 235};
        const std::string productId = params.as<SibchePurchaseParams>().UID;
        // Without a product id the page sells the app's "gold1" product.
        purchase_ = Purchase::ofProduct(productId.empty() ? Constants.App_UID + ".gold1" : productId);
        Form& form = addBox({.title = Language["خرید"], .width = pageSize.width + 32});
        // An empty shape that keeps room in the box. Its bounds become the frame of the pop-up, so
        // the box has to be wider than the page.
        page_ = form.addRow(pageSize.height).add<Shape>({}, {.size = pageSize});
    }

    void show(Phase phase, const SceneParams& params) override
    {
        // The pop-up can't move with the box.
        constexpr int settleTime = 280;
        FormOverlay::show(phase, params);
        // Waits for the end of the showing and a little longer, because the frame is measured only
        // once, when the pop-up opens.
        if (phase == Phase::Did)
            stage.after(shown, settleTime, [this] { showPage(); });
    }

    // The pop-up belongs to the phone and not to the box, so it doesn't vanish with the overlay.
    // Both ways out have to close it, and it may thus be closed more than once.
    void hide(Phase) override { phone.webPopup.close(); }

    void close() override
    {
        phone.webPopup.close();
        FormOverlay::close();
    }

    void showPage()
    {
        // The player may have begun to leave during the wait, and the pop-up would then open over
        // another screen.
        if (isLeaving())
            return;
        const std::string query = encodeInOrder({{"package_uid", purchase_.productId}});
        // shouldLoad holds a bare `this`, so the pop-up mustn't outlive the overlay. `hide` and
        // `close` see to that.
        phone.webPopup.show({.frame = page_->contentBounds(),
                             .url = concat(Constants.Sibche_BaseURL, API_PurchaseProduct, '?', query),
                             .shouldLoad = [this](const std::string& url) { return examine(url); },
                             .onError = [](const std::string&) { showSimpleDialog("خطا", "Network error"); }});
    }

    // Says whether the address is to be loaded.
    bool examine(const std::string& url)
    {
        // The addresses with a receipt, an error or the closing mark are signals for the game and
        // are never loaded. An error leaves the page open, so the player can go on there. The
        // delegate hears only of failure; with no listener for success, Receipts refreshes the UI
        // itself.
        if (const auto receipt = textAfter(url, SibchePage::receiptLink)) {
            close();
            SKComponent.purchaseCallback(purchase_, *receipt, {.failedToBuyItem = showPurchaseFailure("خرید")});
        } else if (const auto error = textAfter(url, SibchePage::errorLink)) {
            showSimpleDialog("خطا", urlDecode(*error));
        } else if (url.starts_with(WebPopup::closeAddress)) {
            close();
        } else {
            return true;
        }
        return false;
    }

    Purchase purchase_;
    Ref<Shape> page_;
};

} // namespace

// The overlay classes are local to this source, so other code can create them only through these
// three functions.
std::unique_ptr<Scene> makeSibcheLoginOverlay()
{
    return std::make_unique<SibcheLoginOverlay>();
}

std::unique_ptr<Scene> makeSibcheRegisterOverlay()
{
    return std::make_unique<SibcheRegisterOverlay>();
}

std::unique_ptr<Scene> makeSibchePurchaseOverlay()
{
    return std::make_unique<SibchePurchaseOverlay>();
}
