// The computer players at the auction. They keep it stocked, bid for people's cards, and make people fight for theirs.
#include "core/Tuning.h"
#include "rules/Amounts.h"
#include "rules/Levels.h"
#include "server/Auction.h"
#include "server/Catalogue.h"
#include "server/ComputerPlayers.h"
#include "server/Presence.h"

namespace standin {

namespace {

constexpr Seconds pauseBetweenLooks = 5;
// From a bid, or from the opening of a lot, to the next bid of a computer player.
constexpr Seconds reactionTime = 20;
constexpr Seconds timeUntilSale = 2 * minute;

// They bid up to so many times the card's power. The bidding begins at 6, and each bid adds 0.4. For a person's card
// they make a single bid: whoever bids for one of theirs at the last moment gets it at that price, and must not grow
// rich by selling it on.
constexpr double worthOfPeoplesCard = 6.5;
constexpr double worthOfOwnCard[] = {7.3, 7.7};

// One of those who could use such a card, and has nothing to do with the lot.
std::optional<Account> findTrader(Call& call, std::int64_t cardPower, const Lot& lot = {})
{
    // Below it nobody has the level for the auction.
    constexpr double weakestTrader = 1'500;
    constexpr double spread = 4;
    const double deckPower =
        std::max(double(cardPower * Account::deckSize), weakestTrader) * call.random.real(1, spread);
    // The plus signs keep SQLite to the index of the power, by which the first one or two rows will do.
    const auto traders = call.database.select<Account>(
        "WHERE fruit_power >= ? AND +is_computer = 1 AND +xp >= ? AND id NOT IN (?, ?) ORDER BY fruit_power LIMIT 1",
        wholeAmount(deckPower), Levels::xpForNextLevel(call.tuning, call.tuning.UnlockLevel_Auction - 1), lot.ownerId,
        lot.bidderId);
    return traders.empty() ? std::nullopt : std::optional(traders.front());
}

// ---- Their lots.

bool bidOnce(Call& call, const Lot& lot)
{
    const auto bidder = findTrader(call, lot.power, lot);
    return bidder && !actAs(call, bidder->id, bidForLot, {{"auction_id", lot.id}}).refusal;
}

void offerCard(Call& call, const BaseCard& kind, Seconds timeLeft)
{
    constexpr double mostEnhanced = 0.3;
    constexpr double shareWithBid = 0.4;
    auto seller = findTrader(call, kind.power);
    if (!seller)
        return;
    dropSpareCards(*seller);
    OwnedCard& card = seller->giveCard(call, kind);
    card.power += std::int64_t(call.random.real(0, mostEnhanced) * double(kind.powerLimit - kind.power));
    const Lot lot = openLot(call, *seller, card, timeLeft);
    call.database.save(*seller);
    if (call.random.chance(shareWithBid))
        bidOnce(call, lot);
}

bool isSold(const BaseCard& kind)
{
    return catalogue().categoryOf(kind) <= FruitCategory::Monster;
}

// Whoever looks again a little later finds one.
void offerWantedKinds(Call& call, Seconds)
{
    for (const WantedKind& wanted : call.database.all<WantedKind>()) {
        if (const BaseCard& kind = catalogue().baseCards.at(wanted.id); isSold(kind))
            offerCard(call, kind, call.random.between(10 * minute, Auctions::openTime));
        call.database.remove(wanted);
    }
}

// What is on sale at one level of one category, with the kinds that aren't.
struct Shelf {
    int lots = 0;
    std::vector<const BaseCard*> missing;
};

Shelf& emptiestShelf(std::map<std::pair<FruitCategory, int>, Shelf>& shelves)
{
    const auto fill = [](const auto& entry) { return std::pair(entry.second.missing.empty(), entry.second.lots); };
    return std::ranges::min_element(shelves, {}, fill)->second;
}

void stockAuction(Call& call, Seconds)
{
    constexpr int lotCount = 60;
    constexpr int endingSoonCount = 6;
    constexpr Seconds soon = 10 * minute;

    const std::vector<Lot> lots = call.database.select<Lot>(
        "WHERE activity_status = 1 AND owner_id IN (SELECT id FROM accounts WHERE is_computer = 1)");
    if (std::ssize(lots) >= lotCount)
        return;
    std::map<std::pair<FruitCategory, int>, Shelf> shelves;
    for (const auto& [id, kind] : catalogue().baseCards) {
        if (!isSold(kind))
            continue;
        Shelf& shelf = shelves[{catalogue().categoryOf(kind), kind.rarity}];
        if (const auto onSale = std::ranges::count(lots, id, &Lot::baseId))
            shelf.lots += int(onSale);
        else
            shelf.missing.push_back(&kind);
    }
    for (auto& [place, shelf] : shelves)
        call.random.shuffle(shelf.missing);

    auto endingSoon = std::ranges::count_if(lots, [&](const Lot& lot) { return lot.closesAt < call.now + soon; });
    for (auto count = std::ssize(lots); count < lotCount; ++count) {
        Shelf& shelf = emptiestShelf(shelves);
        const bool endsSoon = endingSoon++ < endingSoonCount;
        offerCard(call, *shelf.missing.back(),
                  endsSoon ? call.random.between(2 * minute, soon) : call.random.between(soon, Auctions::openTime));
        shelf.missing.pop_back();
        ++shelf.lots;
    }
}

// ---- People's lots.

// They come while nobody plays, too: each bid is made at the time at which it was due.
void bidForPeoplesCards(Call& call, Seconds)
{
    for (Lot lot : call.database.select<Lot>(
             "WHERE activity_status = 1 AND owner_id NOT IN (SELECT id FROM accounts WHERE is_computer = 1)")) {
        Call then = call;
        while (double(lot.nextPrice(call)) <= worthOfPeoplesCard * double(lot.power)) {
            then.now = std::max(lot.createdAt, lot.lastBidAt) + reactionTime;
            if (then.now > call.now || !bidOnce(then, lot))
                break;
            lot = call.database.find<Lot>(lot.id).value();
        }
        call.published = std::move(then.published);
    }
}

// ---- People's bids.

// Whoever is there is outbid once or twice. If he still leads after two minutes, the card is his.
void answerPeoplesBids(Call& call, Seconds)
{
    for (const Lot& lot : call.database.select<Lot>(
             "WHERE activity_status = 1 AND owner_id IN (SELECT id FROM accounts WHERE is_computer = 1) AND "
             "max_bidder_id != 0 AND max_bidder_id NOT IN (SELECT id FROM accounts WHERE is_computer = 1)")) {
        const double worth = worthOfOwnCard[lot.id % std::size(worthOfOwnCard)] * double(lot.power);
        if (call.now >= lot.lastBidAt + timeUntilSale)
            actAs(call, lot.ownerId, sellLotNow, {{"auction_id", lot.id}});
        else if (call.now >= lot.lastBidAt + reactionTime && double(lot.nextPrice(call)) <= worth &&
                 isOnline(call, lot.bidderId))
            bidOnce(call, lot);
    }
}

} // namespace

void addTraders(Routes& routes)
{
    routes.habit("stock the auction", pauseBetweenLooks, stockAuction);
    routes.habit("offer wanted cards", pauseBetweenLooks, offerWantedKinds);
    routes.habit("bid for people's cards", pauseBetweenLooks, bidForPeoplesCards);
    routes.habit("answer people's bids", pauseBetweenLooks, answerPeoplesBids);
}

} // namespace standin
