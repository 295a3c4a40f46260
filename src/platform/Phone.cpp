#include "platform/Phone.h"

#include "base/Codecs.h"

void StoreService::loadProducts(const std::vector<std::string>& ids,
                                std::function<void(const std::vector<Product>&)> onLoaded)
{
    std::vector<Product> products = productsOnSale;
    std::erase_if(products, [&](const Product& product) { return std::ranges::count(ids, product.id) == 0; });
    answers_.post([=] { callIfSet(onLoaded, products); });
}

void StoreService::purchase(const std::string& productId)
{
    answers_.post(
        [=, this] { transactionEvent.emit({.productId = productId, .errorText = "Purchases disabled on device"}); });
}

void WebPopup::show(Options options)
{
    showing_.renew();
    shown_ = std::move(options);
    answers_.post(showing_.guard([this, url = shown_->url] { navigate(url); }));
}

void WebPopup::close()
{
    showing_.end();
    shown_.reset();
}

void WebPopup::navigate(const std::string& url)
{
    if (!shown_)
        return;
    // Its handlers may close this pop-up, or show another.
    const Options options = *shown_;
    const Life::Watch showing = showing_.watch();
    const bool isWanted = !options.shouldLoad || options.shouldLoad(url);
    if (!showing.isAlive())
        return;
    if (isWanted)
        callIfSet(options.onError, "This device can't show web pages");
    else
        close();
}

bool Phone::canOpenURL(std::string_view url) const
{
    return url.starts_with("https://") || url.starts_with("http://") || url.starts_with("mailto:");
}

bool Phone::openURL(const std::string& url)
{
    if (!canOpenURL(url))
        return false;
    openedURLs.push_back(url);
    return platform.desktop->openURL(url);
}

bool Phone::showPopup(const PopupRequest& request)
{
    requestedPopups.push_back(request);
    return canShowPopup(request.kind) &&
           openURL("mailto:?subject=" + percentEncode(request.subject) + "&body=" + percentEncode(request.message));
}

void Phone::requestAppPermission(PermissionRequest request, std::function<void(bool)> onResult)
{
    answers.post([this, onResult, permission = request.permission] {
        callIfSet(onResult, grantedPermissions.contains(permission));
    });
    requestedPermissions.push_back(std::move(request));
}
