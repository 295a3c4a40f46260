/*
 * Sends the player to the payment page in the browser and handles the links that lead back. A
 * start may ask for a phone number first, then keeps the payment and opens the page. A link should
 * go to takeReceipt() first and to takeError() only if that says no. The hold in outside_ spans
 * both the question and the stay in the browser, and leavePage() drops it.
 */
#include "features/payments/WebPayments.h"

#include "base/Codecs.h"
#include "base/Url.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Stores.h"
#include "core/Toolbox.h"
#include "features/payments/PaymentScenes.h"
#include "features/payments/PurchaseComponent.h"
#include "model/Player.h"
#include "platform/Phone.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/ParentStandardBaseOverlayClass.h"

namespace {

constexpr char purchaseFailed[] = "خطا در خرید";

std::string pageAddress(const Payment& payment, const std::string& phoneNumber)
{
    // The fields are encoded in the order given here, with the device ids of Android at the end.
    FieldList query{{"playerId", toText(payment.playerId)},
                    {"packType", toText(payment.purchase.packType)},
                    {"sku", payment.productId()},
                    {"mobileNo", phoneNumber},
                    {"market", Stores::of(SKComponent.storeType).name},
                    {"version", Toolbox::getAppVersion()},
                    {"timezone", Build::_timezone},
                    {"orderId", "0"},
                    {"pg", "13"}};
    if (platform.device.isAndroid())
        query.insert(query.end(), {{"afUID", phone.attribution.deviceId()},
                                   {"mxUID", DeviceIds::metrix()},
                                   {"tenjID", DeviceIds::tenjin()},
                                   {"apmUID", DeviceIds::appMetrica()},
                                   {"firebaseAppInstanceID", DeviceIds::firebase()}});
    return concat(Constants.API_Path_Secure, PaymentPage::path, '?', encodeInOrder(query));
}

// The game's links have the key for their scheme.
std::optional<std::string> after(const std::string& url, const char* start)
{
    return textAfter(url, Constants.Sibche_APIKey + start);
}

bool isOwnPage(const Payment& payment)
{
    // Leaves out payments that another player began on the same device.
    return payment.road == Payment::Road::web && payment.playerId == mainPlayer.id;
}

// The offer that is open comes back afterwards, unless it is closing.
template <class Params>
void showInBetween(Params params)
{
    // The cast gives null if no overlay is open or it is of another type, and those cases
    // interrupt as well.
    const auto* open = dynamic_cast<ParentStandardBaseOverlayClass*>(scenes.overlay());
    if (open && open->isLeaving())
        scenes.showOverlay(std::move(params));
    else
        scenes.interruptOverlay(Params::scenePath, std::move(params));
}

} // namespace

void WebPayments::startWebPurchaseFlow(const Payment& payment)
{
    if (!askForPhoneNumber)
        return startWebPayment(payment, "");
    showInBetween(PaymentPhoneParams{[=, this](const std::string& number) { startWebPayment(payment, number); }});

    outside_ = SKComponent.holdNotLoading();
    // Ends the watch of an earlier question, so that only one runs.
    asking_.renew();
    stage.enterFrame.connect(asking_, [this] {
        // An alert counts as part of the question. Once neither is on screen the player has given
        // up or gone on, and the watch ends itself through leavePage().
        if (scenes.overlayPath() != PaymentPhoneParams::scenePath && scenes.overlayPath() != AlertParams::scenePath)
            leavePage();
    });
}

void WebPayments::leavePage()
{
    asking_.renew();
    outside_.reset();
}

void WebPayments::startWebPayment(const Payment& payment, const std::string& phoneNumber)
{
    // The frame watch must stop first, or it would drop the hold taken below as soon as the phone
    // overlay is gone.
    leavePage();
    // Written before the browser opens, because the game may be closed while the player is away.
    const int id = file_.keep(payment);
    if (phone.openURL(pageAddress(payment, phoneNumber))) {
        outside_ = SKComponent.holdNotLoading();
    } else {
        file_.remove(id);
        callIfSet(payment.delegate.failedToBuyItem, Failure{purchaseFailed});
    }
}

bool WebPayments::takeReceipt(const std::string& url)
{
    const auto receipt = after(url, PaymentPage::receiptLink);
    // A link that matches the error form is refused here even if it matches the receipt form too.
    if (!receipt || after(url, PaymentPage::errorLink))
        return false;
    leavePage();
    // Needs no open payment, as the receipt in the link is enough to make one.
    receipts_.sendReceipt(Payment::byLink(*receipt));
    return true;
}

void WebPayments::takeError(const std::string& url)
{
    auto open = file_.findOpen(isOwnPage);
    const auto message = after(url, PaymentPage::errorLink);
    // Ignored without an open page payment of this player, after a failure already marked, or if
    // the link neither has the error form nor contains "error".
    if (!open || open->hasFailed || (!message && url.find("error") == url.npos))
        return;

    leavePage();
    if (message) {
        // Marked rather than removed: further error links are ignored, while the payment stays in
        // the file. A link that merely contains "error" sets no mark and only brings the alert.
        open->hasFailed = true;
        file_.keep(*open);
        callIfSet(open->delegate.failedToBuyItem, Failure{});
    }
    // A message that is missing, empty or not valid base64 falls back to the general text below.
    const std::string text = base64::decode(message.value_or("")).value_or("");
    showInBetween(AlertParams{.title = "خطا", .text = text.empty() ? purchaseFailed : text});
}
