/*
 * Shows what a product costs and opens an order for it, whose receipt goes back to the client. The
 * practice store gets title, bill and receipt as JSON, while a web payment gets a page whose links
 * lead back into the app. Both write their bill through the same functions, so the price and the
 * notice read alike in either.
 */
#include "server/Checkout.h"

#include "core/Stores.h"
#include "core/Toolbox.h"
#include "platform/practice/StoreContent.h"
#include "server/Ledger.h"

// Where the player pays: what the practice phone's store asks, and the payment page. Each opens an order.
namespace standin {

namespace {

// The digits are grouped by commas first and then turned into Persian ones, so both texts show the
// same amount. The store decides between Toman and dollars.
Bilingual priceText(const Product& product, const std::string& storeId)
{
    const std::string digits = Toolbox::stringThousandCommaSeperated(priceIn(product, storeId));
    const std::string persian = Toolbox::convertEnglishNumberToPersian(digits);
    return takesToman(storeId) ? Bilingual{digits + " Toman", persian + " تومان"}
                               : Bilingual{"$" + digits, persian + " دلار"};
}

Bilingual bill(const Product& product, const std::string& storeId)
{
    const Bilingual price = priceText(product, storeId);
    return {concat(price.en, '\n', StoreContent::notice.en), concat(price.fa, '\n', StoreContent::notice.fa)};
}

Page storeOrder(Call& call)
{
    const Product* product = findProduct(call.body["product"].text());
    // Checked before openOrder runs, so an unknown product leaves no order behind.
    if (!product)
        return Page::notFound();
    return Page::json(
        Json::from(StoreContent::Order{.title = product->title,
                                       .text = bill(*product, Stores::named(call.body["store"].text()).id),
                                       .receipt = openOrder(call, *product)}));
}

Page applePrices(Call& call)
{
    Json prices = Json::object();
    // Ids that aren't known are left out of the reply instead of failing all of it.
    for (const std::string& id : split(call.body["products"].text(), ','))
        if (const Product* product = findProduct(id))
            prices.set(id, priceText(*product, Stores::of(StoreType::appstore).id).en);
    return Page::json(prices);
}

Page startWebPayment(Call& call)
{
    const Product* product = findProduct(call.body["sku"].text());
    const auto account = call.database.find<Account>(call.body["playerId"].integer());
    // The pack type has to agree with the product, or the page isn't shown.
    if (!product || !account || product->packType != call.body["packType"].integer())
        return Page::notFound();

    const std::string scheme = call.settings.service("sibcheApiKey");
    const auto error = [&](const char* textKey) { return scheme + PaymentPage::errorLink + base64::encode(textKey); };
    // Nothing to sell here: the page only offers to cancel, and no order is opened.
    if (isUseless(*product, *account))
        return Page::web({.title = product->title,
                          .text = {"You have all avatars already.", "همه آواتارها را داری."},
                          .links = {{StoreContent::cancel, error("Payment cancelled")}}});
    // The order is opened as the page is made, before the player chooses, and only the link for
    // paying carries its receipt. It goes to the account that the request names.
    return paymentPage(*product, {.paid = scheme + PaymentPage::receiptLink + openOrder(call, *product, account->id),
                                  .cancelled = error("Payment cancelled"),
                                  .failed = error("خطا در خرید")});
}

} // namespace

// Opens no order itself: the caller has to put the receipt into exits.paid.
Page paymentPage(const Product& product, const Exits& exits)
{
    return Page::web({.title = product.title,
                      .text = bill(product, Stores::of(StoreType::sibche).id),
                      .links = {{StoreContent::pay, exits.paid},
                                {StoreContent::fail, exits.failed},
                                {StoreContent::cancel, exits.cancelled}}});
}

void addCheckout(Routes& routes)
{
    routes.get(StoreContent::orderPath, storeOrder);
    routes.get(StoreContent::pricesPath, applePrices);
    routes.get(PaymentPage::path, startWebPayment);
}

} // namespace standin
