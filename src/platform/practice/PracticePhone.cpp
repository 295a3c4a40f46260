/*
 * Plays what a phone shows outside the game: permission questions, sign-in, store, adverts,
 * browser and text messages. Each becomes a `PhoneSheet` given to `screen`, with the caller's
 * callbacks behind its buttons. Web pages and store content are first fetched over the antenna's
 * line as JSON. Sheets are shown under a `Life`, and renewing `browsing_` or `advert_` ends what
 * hangs on it, be it a sheet or a page still awaited. `step` has to run each frame, as it counts
 * the advert down and polls the line behind an open browser.
 */
#include "platform/practice/PracticePhone.h"

#include "base/Strings.h"
#include "base/Url.h"
#include "platform/Digest.h"
#include "platform/Platform.h"
#include "platform/practice/StoreContent.h"

namespace {

using LinkHandler = std::function<void(const std::string& url)>;

constexpr int advertFrames = 5 * 60;

Antenna& putUpAntenna()
{
    auto antenna = std::make_unique<Antenna>(std::move(platform.transport));
    // Taken before the move, which empties the pointer. It holds for as long as
    // `platform.transport` keeps this antenna.
    Antenna& raised = *antenna;
    platform.transport = std::move(antenna);
    return raised;
}

// Where the path and the query of a web address begin.
std::size_t endOfHost(const std::string& url)
{
    return std::min(url.find_first_of("/?#", url.find("://") + 3), url.size());
}

WebPage loadingPage()
{
    return {.text = {"Loading…", "در حال بارگذاری…"}};
}

WebPage missingPage(const std::string& url)
{
    return {.title = {"This page can't be shown", "این صفحه باز نشد"},
            .text = {"The stand-in server doesn't answer, or has no such page.",
                     "سرور تمرینی پاسخ نمی‌دهد یا چنین صفحه‌ای ندارد."},
            .links = {{{"Try again", "تلاش دوباره"}, url}}};
}

PhoneSheet sheetOf(const WebPage& page, const std::string& url, const LinkHandler& onLink)
{
    PhoneSheet sheet{.title = page.title, .text = page.text};
    for (const WebPage::Link& link : page.links) {
        const std::string target = link.url.starts_with('/') ? url.substr(0, endOfHost(url)) + link.url : link.url;
        sheet.buttons.push_back({link.label, [=] { onLink(target); }});
    }
    return sheet;
}

} // namespace

PracticePhone::PracticePhone() : antenna_(putUpAntenna())
{
    antenna_.textMessage.connect(life_, [this](const TextMessage& message) { showMessage(message); });
}

void PracticePhone::step()
{
    // The phone polls for itself here, so that a page can arrive while the game behind the browser
    // is suspended.
    if (screen.shows(PhoneSheet::Kind::browser))
        antenna_.line().poll();
    if (screen.shows(PhoneSheet::Kind::advert) && --advertFramesLeft_ == 0)
        closeAdvert(true);
}

void PracticePhone::askPermission(const std::string& title, const std::string& reason,
                                  std::function<void(bool)> onAnswer)
{
    // The back key presses `leave`, so backing out counts as a refusal and the caller still gets
    // an answer.
    screen.show(life_, {.title = Bilingual::both(title),
                        .text = Bilingual::both(reason),
                        .buttons = {{{"Allow", "اجازه می‌دهم"}, [=] { onAnswer(true); }}},
                        .leave = {{"Don't allow", "اجازه نمی‌دهم"}, [=] { onAnswer(false); }}});
}

void PracticePhone::signIn(std::function<void(Json)> onSignedIn, Action onCancel)
{
    const auto describeAccount = [onSignedIn](const std::string& address) {
        constexpr int idLength = 20;
        onSignedIn({{"playerName", split(address, '@').front()},
                    {"playerGoogleID", sha512Hex(lowerCase(address)).substr(0, idLength)},
                    {"playerEmail", address}});
    };
    screen.show(life_, {.title = {"Sign in to an account", "ورود به حساب"},
                        .text = {"Make up any address. It needs no password, and never leaves this machine.",
                                 "یک نشانی دلخواه بنویسید. "
                                 "گذرواژه ندارد و از این رایانه بیرون نمی\u200Cرود."},
                        .field = PhoneSheet::Field{.hint = "kiwi@example.com",
                                                   .fits = looksLikeEmail,
                                                   .submitLabel = {"Sign in", "ورود"},
                                                   .onSubmit = describeAccount},
                        .leave = {{"Cancel", "لغو"}, std::move(onCancel)}});
}

void PracticePhone::sell(const std::string& productId, std::function<void(const Checkout&)> onEnd)
{
    const auto fail = [this, onEnd](const Bilingual& reason) {
        onEnd({.error = screen.speaksPersian() ? reason.fa : reason.en});
    };
    const Action decline = [fail] { fail({"The payment was declined.", "پرداخت پذیرفته نشد."}); };
    const std::string query = encodeForm({{"product", productId}, {"store", platform.settings.storeType}});
    fetchJson(concat('/', StoreContent::orderPath, '?', query), [=, this](const Json& content) {
        StoreContent::Order order;
        if (!content.into(order))
            return fail({"The store can't sell this right now.", "فروشگاه الان نمی\u200Cتواند این را بفروشد."});
        const Action pay = [=] { onEnd({.receipt = order.receipt}); };
        // Nothing is shown until the order has arrived. The receipt leaves this function only
        // through `pay`, and backing out gives a `Checkout` with neither receipt nor error.
        screen.show(life_, {.title = order.title,
                            .text = order.text,
                            .buttons = {{StoreContent::pay, pay}, {StoreContent::fail, decline}},
                            .leave = {StoreContent::cancel, [=] { onEnd({}); }}});
    });
}

void PracticePhone::askPrices(const std::vector<std::string>& productIds, std::function<void(const Json&)> onPrices)
{
    std::string list;
    for (const std::string& id : productIds)
        list += concat(list.empty() ? "" : ",", id);
    fetchJson(concat('/', StoreContent::pricesPath, '?', encodeForm({{"products", list}})), std::move(onPrices));
}

std::string PracticePhone::storePlayerId()
{
    constexpr int idLength = 12;
    return sha512Hex("store" + platform.device.id).substr(0, idLength);
}

void PracticePhone::playAdvert(std::function<void(bool)> onClose)
{
    // An earlier advert that is still open must get its answer before its callback is overwritten.
    closeAdvert(false);
    onAdvertClose_ = std::move(onClose);
    // `progress` is reckoned from this: 0 with all 300 frames left, 0.75 with 75 left.
    advertFramesLeft_ = advertFrames;
    screen.show(advert_, {.kind = PhoneSheet::Kind::advert,
                          .title = {"Sunny Squeeze: summer in a glass!", "لیموناد آفتابی: یک لیوان تابستان!"},
                          .text = {"Watch this advert to its end for your reward.",
                                   "برای گرفتن جایزه، این تبلیغ را تا آخر ببینید."},
                          .leave = {{"Close", "بستن"}, [this] { closeAdvert(false); }},
                          .picture = findPicture("Practice/advert.jpg"),
                          .progress = [this] { return 1 - double(advertFramesLeft_) / advertFrames; }});
}

void PracticePhone::closeAdvert(bool isWatched)
{
    // The sheet goes first, and the callback is taken out before it is called. So it is called
    // once at most, and may itself start the next advert.
    advert_.renew();
    callIfSet(std::exchange(onAdvertClose_, {}), isWatched);
}

bool PracticePhone::hasPage(const std::string& url)
{
    return isWebAddress(url) && platform.settings.standIn.plays(Url::parse(url).host);
}

void PracticePhone::browse(const std::string& url)
{
    // What isn't a web address is taken for the game's own and only reported. The browser is left
    // as it is here.
    if (!isWebAddress(url))
        return returnLink.emit(url);
    if (!hasPage(url))
        return showInBrowser(url, missingPage(url));
    showInBrowser(url, loadingPage());
    // The guard must be made after the loading page is shown, because `showInBrowser` renews
    // `browsing_` and would void an earlier one. Closing the browser or opening another page drops
    // this reply in the same way.
    fetch(url, browsing_.guard([this, url](const std::optional<WebPage>& page) {
        showInBrowser(url, page.value_or(missingPage(url)));
    }));
}

void PracticePhone::showPopup(const Life& owner, const Rect& frame, const std::string& url, LinkHandler onLink,
                              Action onError)
{
    // `owner` is captured by reference. The guard keeps the reply from running once the owner has
    // ended, when that reference would no longer hold.
    fetch(url, owner.guard([=, this, &owner](const std::optional<WebPage>& page) {
        if (!page)
            return onError();
        PhoneSheet sheet = sheetOf(*page, url, onLink);
        sheet.kind = PhoneSheet::Kind::popup;
        sheet.frame = frame;
        screen.show(owner, std::move(sheet));
    }));
}

void PracticePhone::fetch(const std::string& url, PageHandler onPage)
{
    fetchJson(url.substr(endOfHost(url)), [onPage](const Json& page) { onPage(page.as<std::optional<WebPage>>()); });
}

// The stand-in knows its pages by their paths alone. So all are asked of the game server's own host and port, and no
// other host needs a place in the certificate.
void PracticePhone::fetchJson(const std::string& pathAndQuery, std::function<void(const Json&)> onContent)
{
    const ServerAddresses& server = platform.settings.servers[platform.settings.serverType];
    const std::string address = concat("https://", server.apiHost, ':', server.apiPort, pathAndQuery);
    antenna_.line().request({.url = address}, [onContent](const HttpReply& reply) {
        onContent(reply.isOk() ? Json::parse(reply.response).value_or(Json()) : Json());
    });
}

void PracticePhone::showInBrowser(const std::string& url, const WebPage& page)
{
    const Url parts = Url::parse(url);
    PhoneSheet sheet = sheetOf(page, url, [this](const std::string& link) { browse(link); });
    sheet.kind = PhoneSheet::Kind::browser;
    // The bar shows host and path, without the query.
    sheet.address = parts.host + (parts.path.empty() ? "" : "/") + parts.path;
    // A page that is still on its way must not open the browser again.
    sheet.leave.onPress = [this] { browsing_.renew(); };
    // Drops the page before and any reply still awaited. The new sheet has to be shown after this,
    // or it would go with them.
    browsing_.renew();
    screen.show(browsing_, std::move(sheet));
}

void PracticePhone::showMessage(const TextMessage& message)
{
    // The code is copied, as the button may be pressed long after `message` is gone.
    const auto copy = [code = message.code] { platform.desktop->setClipboard(code); };
    screen.show(
        life_,
        {.title = {"Text message", "پیامک"}, .text = message.text, .buttons = {{{"Copy the code", "کپی کد"}, copy}}});
}
