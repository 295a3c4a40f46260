/*
 * Records purchases for money and builds the request that the game server gets for each. A payment
 * starts open through `open`, or arrives already paid from a link through `byLink`; `paidWith`
 * adds a store's proof to a copy. `PaymentFile` keeps them under rising ids, and `forLoadedPlayer`
 * matches a link's receipt with an earlier payment page. Later changes to the list run inside
 * `change`, which normally rereads the file first, so pointers into the list don't outlast it.
 */
#include "features/payments/Payment.h"

#include "base/Codecs.h"
#include "base/Files.h"
#include "base/Strings.h"
#include "core/Constants.h"
#include "core/FileNames.h"
#include "features/payments/PurchaseComponent.h"
#include "model/Player.h"
#include "platform/Phone.h"
#include "scene/SceneManager.h"

#include <ranges>

namespace {

// No store answers later than this. A receipt is kept for good, unless the server has refused it.
constexpr Seconds openLifetime = 30 * day;
// The web gateway's number in receipts, which is not its `StoreID`.
constexpr int gatewayStore = 14;

std::string path()
{
    return platform.folders.documents + Path_PaymentsFile;
}

// The bundle is the fifth field between the bars: a decoded "a|b|c|d|17" gives 17. With fewer than
// five fields, or a receipt that isn't base64, there is none.
std::optional<int> bundleIdIn(const std::string& receipt)
{
    const auto fields = split(base64::decode(receipt).value_or(""), '|');
    return fields.size() < 5 ? std::nullopt : Json(fields[4]).as<std::optional<int>>();
}

Json requestFor(const Purchase& purchase, Payment::Road road)
{
    if (!mainPlayer.isLoaded())
        return Json::object();
    const bool isGateway = SKComponent.storeType == StoreType::parsian;
    Json body{{"type", purchase.packType}, {"store", isGateway ? gatewayStore : Json(Constants.StoreID).integer()}};
    if (road == Payment::Road::bridgeSubscription)
        return body;

    if (purchase.bundleId)
        body.set("bundle_id", *purchase.bundleId);
    // The payload is widened before it is multiplied: 100,000 quests times id 50,000 is
    // 5,000,000,000, more than 32 bits hold.
    if (Stores::of(SKComponent.storeType).wantsPayload)
        body.set("payload", std::int64_t(mainPlayer.totalQuests) * mainPlayer.id);
    if (platform.device.isAndroid())
        body.set("metrix_id", DeviceIds::metrix());
    if (platform.device.isAndroid() || platform.device.isIOS())
        body.set("tenjin_installation_id", DeviceIds::tenjin())
            .set("appmetrica_id", DeviceIds::appMetrica())
            .set("firebase_app_instance_id", DeviceIds::firebase());
    return body;
}

} // namespace

Payment Payment::open(Road road, const Purchase& purchase, PurchaseDelegate delegate)
{
    return {.playerId = mainPlayer.id,
            .startedAt = platform.wallClock(),
            .road = road,
            .purchase = purchase,
            .body = requestFor(purchase, road),
            .delegate = std::move(delegate),
            .screenPath = scenes.currentPath()};
}

Payment Payment::byLink(const std::string& receipt)
{
    return {.startedAt = platform.wallClock(),
            .road = Road::web,
            .purchase = {.bundleId = bundleIdIn(receipt)},
            .body = {{"receipt", receipt}}};
}

// The copy keeps its id, so handing it to `keep` replaces the open entry instead of adding a
// second.
Payment Payment::paidWith(const Proof& proof) const
{
    Payment paid = *this;
    paid.body.set("receipt", proof.receipt);
    if (!proof.token.empty())
        paid.body.set("token", proof.token);
    if (!proof.signature.empty())
        paid.body.set("signature", proof.signature);
    return paid;
}

const std::string& Payment::productId() const
{
    return road == Road::samsung && !purchase.samsungId.empty() ? purchase.samsungId : purchase.productId;
}

// What isn't listed here is not saved: `forLoadedPlayer` works out `pageId` and `isAwaited` anew,
// and `read` carries the listener and the screen over in memory.
void Payment::fields(Fields& f)
{
    f("id", id);
    f("playerId", playerId);
    f("startedAt", startedAt);
    f("road", road);
    f("purchase", purchase);
    f("body", body);
    f("hasFailed", hasFailed);
    f("isSettled", isSettled);
    f("refusedPages", refusedPages);
}

PaymentFile::PaymentFile()
{
    read(readJsonFile(path()));
    // After 31 days an open payment goes, and so does a receipt with a refusal; an unrefused
    // receipt stays at any age.
    std::erase_if(payments_, [](const Payment& payment) {
        return (!payment.isPaid() || !payment.refusedPages.empty()) &&
               platform.wallClock() - payment.startedAt > openLifetime;
    });
}

std::optional<Payment> PaymentFile::findOpen(const std::function<bool(const Payment&)>& fits) const
{
    for (const Payment& payment : payments_ | std::views::reverse)
        if (!payment.isPaid() && !payment.isSettled && fits(payment))
            return payment;
    return {};
}

std::optional<Payment> PaymentFile::forLoadedPlayer(const Payment& paid) const
{
    if (paid.playerId != 0)
        return paid.playerId == mainPlayer.id ? std::optional(paid) : std::nullopt;
    const Payment* page = findPage(paid);
    const bool isOwnPage = page && page->playerId == mainPlayer.id;
    // Once refused, a receipt is tried further only for a page of the loaded player's own, not for
    // whoever happens to be loaded.
    if (!isOwnPage && !paid.refusedPages.empty())
        return {};

    // A store may have handed it over before the load has brought the bundles.
    Purchase purchase = page ? page->purchase : Purchase::ofProduct(paid.purchase.productId);
    // `findPage` prefers a page of the same bundle but accepts another, so the receipt's own
    // bundle must win.
    if (paid.road == Payment::Road::web)
        purchase.bundleId = paid.purchase.bundleId;
    Payment due = Payment::open(paid.road, purchase);
    due.id = paid.id;
    for (const auto& [name, value] : paid.body.members())
        due.body.set(name, value);
    due.isAwaited = paid.road != Payment::Road::web || (isOwnPage && !page->isSettled);
    if (isOwnPage) {
        due.pageId = page->id;
        due.isSettled = page->isSettled;
        due.delegate = page->delegate;
        due.screenPath = page->screenPath;
    }
    return due;
}

// A receipt tells only its bundle, or that it has none. So it is taken for the page that fits best: the loaded player's
// before another's, and the latest.
const Payment* PaymentFile::findPage(const Payment& link) const
{
    // Tuples compare from the left: the loaded player's settled page 7 of the right bundle, (true,
    // true, false, 7), beats his open page 9 of another bundle, (true, false, true, 9). The id
    // only breaks ties.
    const auto fitness = [&link](const Payment& page) {
        return std::tuple(page.playerId == mainPlayer.id, page.purchase.bundleId == link.purchase.bundleId,
                          !page.isSettled, page.id);
    };
    const Payment* best = nullptr;
    // Ids rise, so a page opened before the link has a lower one. A link without an id finds no
    // page, so it has to go through `keep` first.
    for (const Payment& page : payments_)
        if (link.road == Payment::Road::web && page.road == link.road && !page.isPaid() && page.id < link.id &&
            !hasRefused(link, page) && (!best || fitness(*best) < fitness(page)))
            best = &page;
    return best;
}

// A second page of the same purchase would send the same again.
bool PaymentFile::hasRefused(const Payment& link, const Payment& page) const
{
    return std::ranges::any_of(payments_, [&](const Payment& other) {
        return std::ranges::count(link.refusedPages, other.id) > 0 && other.playerId == page.playerId &&
               other.purchase == page.purchase;
    });
}

int PaymentFile::keep(Payment payment)
{
    int id = payment.id;
    change([&] {
        // The number is drawn after the reread, so it follows what another window has added: if
        // `lastId_` is 41 by then, the new payment gets 42. A payment whose id is no longer listed
        // is appended again.
        id = payment.id = payment.id != 0 ? payment.id : ++lastId_;
        const auto kept = std::ranges::find(payments_, id, &Payment::id);
        (kept == payments_.end() ? payments_.emplace_back() : *kept) = std::move(payment);
    });
    return id;
}

void PaymentFile::remove(int id)
{
    change([&] { erase(id); });
}

void PaymentFile::erase(int id)
{
    std::erase_if(payments_, [id](const Payment& payment) { return payment.id == id; });
}

void PaymentFile::settle(int pageId)
{
    change([&] {
        if (const auto page = std::ranges::find(payments_, pageId, &Payment::id); page != payments_.end()) {
            page->isSettled = true;
            // A receipt that is later taken for this page then finds no listener to call.
            page->delegate = {};
        }
    });
}

std::optional<Payment> PaymentFile::passOn(const Payment& refused)
{
    std::optional<Payment> waiting;
    change([&] {
        const auto kept = std::ranges::find(payments_, refused.id, &Payment::id);
        if (kept != payments_.end() && kept->playerId == 0) {
            // A `pageId` of 0 matches no stored payment, yet it makes the list non-empty, which
            // `forLoadedPlayer` checks.
            kept->refusedPages.push_back(refused.pageId);
            if (findPage(*kept))
                waiting = *kept;
        }
        // `findPage` serves links alone, so a refused receipt from any other road is dropped at
        // once.
        if (!waiting)
            erase(refused.id);
    });
    return waiting;
}

// Whoever listens to a payment isn't in the file.
void PaymentFile::read(const Json& file)
{
    const std::vector<Payment> before = std::exchange(payments_, file["payments"].as<std::vector<Payment>>());
    for (Payment& payment : payments_)
        if (const auto known = std::ranges::find(before, payment.id, &Payment::id); known != before.end()) {
            payment.delegate = known->delegate;
            payment.screenPath = known->screenPath;
        }
    file["lastId"].into(lastId_);
}

void PaymentFile::change(const Action& step)
{
    isUnsaved_ = !changeFile(path(), [&](const std::string& contents) {
        // After a failed write the list in memory is ahead of the file, and reading would lose
        // that change. The flag still has its previous value here, since it is assigned only when
        // `changeFile` returns.
        if (const auto file = Json::parse(contents); file && !isUnsaved_)
            read(*file);
        step();
        return Json{{"payments", Json::from(payments_)}, {"lastId", lastId_}}.dump();
    });
}

std::string DeviceIds::metrix()
{
    return zarnNative.metrixSDK({{"operation", "GetMetrixUserId"}});
}

std::string DeviceIds::tenjin()
{
    return zarnNative.tenjingSDK({{"operation", "GetAnalyticsInstallationId"}});
}

std::string DeviceIds::appMetrica()
{
    return zarnNative.appMetricaSDK({{"operation", "GetDeviceId"}});
}

std::string DeviceIds::firebase()
{
    return zarnNative.firebaseSDK({{"operation", "GetAppInstanceId"}});
}
