/*
 * Joins the practice phone, the desktop and the game. The services post their answers for a later
 * `deliver()`, with the practice phone's result or, without it, a refusal. Input passes through
 * `takes` before the game sees it. `step`, and `takes` for all but system events, then compare how
 * things stand with what the game was last told, and send focus, suspend or resume events for the
 * differences. Links leave through `openURL`, after which `outing_` follows the window's focus to
 * learn when the player is away and when he is back.
 */
#include "platform/Phone.h"

#include "base/Codecs.h"
#include "base/Url.h"
#include "platform/practice/PracticePhone.h"
#include "platform/practice/StoreContent.h"

StoreService::StoreService(LateAnswers& answers, PracticePhone* practice)
    : isAvailable(practice), canLoadProducts(practice), canMakePurchases(practice), answers_(answers),
      practice_(practice)
{}

void StoreService::loadProducts(const std::vector<std::string>& ids,
                                std::function<void(const std::vector<Product>&)> onLoaded)
{
    // The list is built from the prices that came back, not from `ids`. Without the practice phone
    // there are none, and the handler still runs, with an empty list.
    const auto report = [onLoaded](const Json& prices) {
        std::vector<Product> products;
        for (const auto& [id, price] : prices.members())
            products.push_back({id, price.text()});
        callIfSet(onLoaded, products);
    };
    answers_.post([=, this] { practice_ ? practice_->askPrices(ids, report) : report({}); });
}

void StoreService::purchase(const std::string& productId)
{
    const auto report = [=, this](const PracticePhone::Checkout& end) {
        using enum Transaction::State;
        // Without a receipt the error text decides: empty means that the player backed out,
        // anything else that the purchase failed.
        const Transaction::State unpaid = end.error.empty() ? cancelled : failed;
        transactionEvent.emit({.state = end.receipt ? purchased : unpaid,
                               .productId = productId,
                               .receipt = end.receipt.value_or(""),
                               .errorText = end.error});
    };
    answers_.post([=, this] {
        practice_ ? practice_->sell(productId, report) : report({.error = "Purchases disabled on device"});
    });
}

const std::string_view WebPopup::closeAddress = StoreContent::closeAddress;

void WebPopup::show(Options options)
{
    // Comes first, so that an answer still waiting for an earlier pop-up is dropped and can't load
    // its page into this one.
    showing_.renew();
    shown_ = std::move(options);
    answers_.post(showing_.guard([this, url = shown_->url] { navigate(url); }));
}

void WebPopup::close()
{
    // Ends whatever is guarded by this showing, such as a first page that is still waiting to
    // load.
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
    // Without `shouldLoad` every address is wanted. The closing address is put to it as well,
    // before it takes effect.
    const bool isWanted = !options.shouldLoad || options.shouldLoad(url);
    if (!showing.isAlive())
        return;
    // A refused address closes the pop-up without calling `onError`.
    if (isWanted && !url.starts_with(closeAddress))
        load(url);
    else
        close();
}

// Needs `shown_` to be set. `navigate` makes sure of it: had a handler closed the pop-up, its
// watch would have ended.
void WebPopup::load(const std::string& url)
{
    // Holds its own copy of the handler, as `shown_` may be empty or belong to another pop-up when
    // a failure is reported.
    const auto fail = [onError = shown_->onError] { callIfSet(onError, "The page can't be shown"); };
    const auto follow = [this](const std::string& link) { navigate(link); };
    page_.renew();
    if (practice_ && PracticePhone::hasPage(url))
        practice_->showPopup(page_, shown_->frame, url, follow, fail);
    else if (practice_ && !isWebAddress(url))
        practice_->returnLink.emit(url);
    else
        fail();
}

void AdmobService::init(Start options)
{
    started = options;
    answers_.post([this] { event.emit("init"); });
}

void AdmobService::load(Request request)
{
    requested.push_back(std::move(request));
    // Each request fails, so a caller waiting for an advert is never left without an answer.
    answers_.post([this] { event.emit("failed"); });
}

// The services take `answers` and `practice` in their initialisers, so these two must stay
// declared before them in the class.
Phone::Phone() : practice(platform.settings.standIn.domain.empty() ? nullptr : std::make_unique<PracticePhone>())
{
    // A frame later, so that the game has been resumed by then.
    if (practice)
        practice->returnLink.connect(life_, [this](const std::string& url) {
            answers.post([this, url] { events.emit(SystemEvent{SystemEvent::Type::applicationOpen, url}); });
        });
}

// Defined here, where PracticePhone is complete, because the unique_ptr has to be able to delete
// it.
Phone::~Phone() = default;

bool Phone::takes(const InputEvent& event)
{
    using enum SystemEvent::Type;
    if (const auto* system = std::get_if<SystemEvent>(&event)) {
        if (system->type == applicationSuspend || system->type == applicationResume)
            isMinimised_ = system->type == applicationSuspend;
        // A window that comes back while the browser is still in front must not wake the game.
        // `tellOfChanges` sends the resume once the browser has gone.
        return system->type == applicationResume && isBehindBrowser_;
    }
    if (const auto* focus = std::get_if<Focus>(&event))
        noteFocus(*focus);
    // The player has played on, so what the link has opened did not take him away.
    if (const auto* touch = std::get_if<Touch>(&event);
        touch && touch->phase == TouchPhase::Began && outing_ == Outing::expected)
        outing_ = Outing::none;
    const bool isTaken = practice && practice->screen.takes(event);
    // Comes after the screen has had the event, which may have opened or closed a sheet.
    tellOfChanges();
    return isTaken;
}

void Phone::step()
{
    if (practice)
        practice->step();
    tellOfChanges();
}

void Phone::noteFocus(const Focus& focus)
{
    // Losing focus turns `expected` into `underWay`, and gaining it turns `underWay` into `none`.
    // Any other change of focus has nothing to do with a link and leaves the state alone.
    if (outing_ == (focus.isGained ? Outing::underWay : Outing::expected))
        outing_ = focus.isGained ? Outing::none : Outing::underWay;
}

// Never from inside a call of the game.
void Phone::tellOfChanges()
{
    using enum SystemEvent::Type;
    // Stores the new value and says whether it differs from the old, so each change is told once.
    // It stands on the left of each `&&` below, to be stored even when nothing is sent.
    const auto changes = [](bool& state, bool now) { return std::exchange(state, now) != now; };
    const PhoneScreen* screen = practice ? &practice->screen : nullptr;

    if (changes(isBehindSheet_, screen && screen->holdsInput()))
        events.emit(Focus{!isBehindSheet_});
    if (changes(isTyping_, screen && screen->wantsTyping()) && isBehindSheet_)
        platform.desktop->setTyping(isTyping_);
    const bool isBrowsing = outing_ == Outing::underWay || (screen && screen->shows(PhoneSheet::Kind::browser));
    // While the window is minimised the change is only remembered. If the browser goes in that
    // time, the window's own resume later passes `takes` and wakes the game.
    if (changes(isBehindBrowser_, isBrowsing) && !isMinimised_)
        events.emit(SystemEvent{isBrowsing ? applicationSuspend : applicationResume});
}

bool Phone::canOpenURL(std::string_view url) const
{
    return isWebAddress(url) || url.starts_with("mailto:");
}

bool Phone::openURL(const std::string& url)
{
    if (!canOpenURL(url))
        return false;
    // Kept before the attempt, so the list also holds addresses that the desktop then fails to
    // open.
    openedURLs.push_back(url);
    // Opening a practice page leaves `outing_` alone, as `tellOfChanges` sees that browser on the
    // phone's screen. A link given to the desktop shows only through the window's focus.
    if (practice && PracticePhone::hasPage(url))
        practice->browse(url);
    else if (platform.desktop->openURL(url))
        outing_ = Outing::expected;
    else
        return false;
    return true;
}

bool Phone::showPopup(const PopupRequest& request)
{
    requestedPopups.push_back(request);
    // Encoding keeps an "&" in the subject or message from being read as the start of another
    // field. The other kinds are kept in the list and return false.
    return request.kind == Popup::mail &&
           openURL("mailto:?subject=" + percentEncode(request.subject) + "&body=" + percentEncode(request.message));
}

void Phone::requestAppPermission(PermissionRequest request, std::function<void(bool)> onResult)
{
    const auto answer = [this, onResult, permission = request.permission](bool isAllowed) {
        if (isAllowed)
            grantedPermissions.insert(permission);
        // Reports what is held, not the latest answer: a refusal of a permission granted earlier
        // still gives true.
        callIfSet(onResult, grantedPermissions.contains(permission));
    };
    answers.post([=, this] {
        practice ? practice->askPermission(request.rationaleTitle, request.rationaleDescription, answer)
                 : answer(false);
    });
    // Must stay last. The posted answer has copied the request by now; moved any earlier, its
    // texts would be lost to the question.
    requestedPermissions.push_back(std::move(request));
}
