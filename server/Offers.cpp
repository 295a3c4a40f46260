/*
 * Describes, sells and hands out the offers of a shop week: bundles for money, an avatar bundle
 * for nectar, and a ladder whose steps are taken in order. What costs money becomes a product with
 * a function that delivers it, given the time of the order; free steps and avatars are handled by
 * the two routes directly. One record for each player tells what he has taken, and it counts only
 * in its own week, so a new week needs no reset. Descriptions and purchases read the same record.
 * A paid order from an earlier week still brings its goods, but uses up nothing of the present
 * week.
 */
#include "server/Offers.h"

#include "base/Strings.h"
#include "core/Tuning.h"
#include "features/payments/PaymentEndpoints.h"
#include "rules/Rewards.h"
#include "server/AvatarPacks.h"
#include "server/Catalogue.h"
#include "server/Ledger.h"
#include "server/Packs.h"
#include "server/WeeklySale.h"

namespace standin {

namespace {

// The pack types of their products count on from these.
constexpr int bundleTypes = 100;
// Bundle 3 has type 103, and the third step 203. The two can't meet as long as the bundles' ids
// stay below 100.
constexpr int stepTypes = 200;

// Gold is multiplied by the player's level, as in the shop.
struct Goods {
    std::int64_t gold = 0;
    std::int64_t nectar = 0;
    bool fillsPotion = false;
    // Here and for the pack, 0 means none.
    int boostId = 0;
    int packId = 0;
    // Cards that are certain, unlike what a pack holds.
    std::vector<int> baseCards{};
};

// The id is kept in the players' records and is part of the product's name and type, so it must
// stay with its bundle.
struct BundleOffer {
    int id;
    Bilingual title;
    double dollars;
    double discountRatio;
    Goods goods;
};

// Their pictures show their packs.
const BundleOffer bundles[] = {
    {1, {"Picnic Bundle", "بسته پیک‌نیک"}, 1, 1, {.gold = 2000, .nectar = 25, .packId = 2}},
    {2, {"Explorer Bundle", "بسته ماجراجو"}, 2, 1, {.gold = 4000, .nectar = 50, .boostId = 19, .packId = 3}},
    {3, {"Warrior Bundle", "بسته پهلوون"}, 3, 1.5, {.gold = 8000, .boostId = 23, .baseCards = {103, 110}}},
    {4,
     {"Festival Bundle", "بسته جشن"},
     5,
     1.5,
     {.gold = 15'000, .nectar = 150, .fillsPotion = true, .boostId = 20, .packId = 5}},
    {5, {"Harvest Bundle", "بسته پربرکت"}, 10, 2, {.gold = 60'000, .nectar = 400, .packId = 6}},
};

// Shares the list of taken bundles with the ids above, so it must differ from all of them.
constexpr int avatarBundleId = 6;
// In nectar.
constexpr int avatarBundlePrice = 40;

// A step has one kind of goods, which its picture shows.
struct Step {
    Goods goods;
    // 0 for a free one.
    double dollars = 0;
};

// The order is that of the ladder. A record keeps only how many steps are taken, and the paid
// products are numbered by place, so moving a row changes what both of them mean.
const Step steps[] = {
    {{.gold = 500}},    {{.nectar = 5}},         {{.packId = 4}, 1}, {{.gold = 2000}},     {{.boostId = 18}},
    {{.packId = 6}, 2}, {{.fillsPotion = true}}, {{.gold = 8000}},   {{.nectar = 200}, 3}, {{.packId = 7}},
};

// What a player has taken of one week's offers. Its id is his.
struct Taken {
    static constexpr Sql table = "taken_offers";

    int id = 0;
    int week = 0;
    std::vector<int> bundleIds{};
    int steps = 0;

    // A record of an earlier week counts as none: the player gets an empty one for this week. It
    // is stored only when he takes something, and then replaces the old one, as its id is the
    // same.
    static Taken by(const Call& call, const Account& account)
    {
        const auto kept = call.database.find<Taken>(account.id);
        return kept && kept->week == shopWeek(call) ? *kept : Taken{account.id, shopWeek(call)};
    }

    bool has(int bundleId) const { return std::ranges::count(bundleIds, bundleId) > 0; }

    void fields(auto& f)
    {
        f("id", id);
        f("week", week);
        f("bundle_ids", bundleIds);
        f("steps", steps);
    }
};

// A week before the end of this week is its first moment, which belongs to it. The end isn't
// tested, for the times given here are of things that have already happened.
bool isThisWeek(const Call& call, Seconds time)
{
    return time >= endOfShopWeek(call) - week;
}

// Adds the goods to the account and builds the reply alongside. Gold and nectar are answered as
// the new totals, not as what was added, and the cards of a pack share one list with the certain
// ones.
Json give(Call& call, Account& account, const Goods& goods)
{
    account.gold += Rewards::goldAtLevel(call.tuning, account.level, goods.gold);
    account.nectar += goods.nectar;
    Json reply{{"gold", account.gold}, {"nectar", account.nectar}, {"fill_potion", goods.fillsPotion}};
    if (goods.fillsPotion)
        account.potion = call.tuning.Potion_Capacity;
    if (goods.boostId)
        grantBoost(call, account, goods.boostId, reply);
    Json cards = openCardPack(call, account, goods.packId);
    for (const int baseId : goods.baseCards)
        cards.push(account.describe(account.giveCard(call, catalogue().baseCards.at(baseId))));
    return reply.set("cards", cards);
}

// What the records of a bundle and a step have in common.
Json describe(const Goods& goods)
{
    Json record{{"gold_amount", goods.gold},
                {"nectar_amount", goods.nectar},
                {"fill_potion", goods.fillsPotion},
                {"boost_pack_type", goods.boostId}};
    if (goods.packId)
        record.set("card_info", {{"type", 2}, {"card_pack_type", goods.packId}});
    // A record has a single "card_info", so certain cards would replace a pack in it. No offer has
    // both.
    if (!goods.baseCards.empty()) {
        Json cards = Json::array();
        for (const int id : goods.baseCards)
            cards.push({{"id", id}, {"base_card_id", id}, {"power", catalogue().baseCards.at(id).power}});
        record.set("card_info", {{"type", 1}, {"cards", cards}});
    }
    return record;
}

// ---- Bundles.

Product productOf(const BundleOffer& bundle)
{
    // Keeps a reference to the bundle, which holds because the table lives as long as the program.
    // A bundle made on the stack would be gone when the goods are delivered.
    const auto deliver = [&bundle](Call& call, Account& account, Seconds orderedAt) {
        // An order from before this week isn't noted, or it would use up this week's bundle of the
        // same id. The goods are given either way.
        if (Taken taken = Taken::by(call, account); isThisWeek(call, orderedAt)) {
            taken.bundleIds.push_back(bundle.id);
            call.database.save(taken);
        }
        return give(call, account, bundle.goods);
    };
    return {.packType = bundleTypes + bundle.id,
            .name = concat("bundle", bundle.id),
            .title = bundle.title,
            .dollars = bundle.dollars,
            .bundleId = bundle.id,
            .give = deliver};
}

Json describe(const Call& call, const Account& account, const BundleOffer& bundle)
{
    const Goods& goods = bundle.goods;
    // Counts kinds of goods, not amounts, but each certain card by itself. The Warrior Bundle has
    // gold, a boost and two cards, which makes 4.
    const int rewards = (goods.gold > 0) + (goods.nectar > 0) + goods.fillsPotion + (goods.boostId > 0) +
                        (goods.packId > 0) + int(goods.baseCards.size());
    // The common record has the gold before it is multiplied; it is set again below with the
    // amount for this player's level.
    return describe(goods)
        .set("id", bundle.id)
        .set("package_type", 1)
        .set("gold_amount", Rewards::goldAtLevel(call.tuning, account.level, goods.gold))
        .set("rewards_count", rewards)
        .set("gold_pack_info", describeProduct(call, productOf(bundle)))
        .set("discount_ratio", bundle.discountRatio)
        .set("end_date", endOfShopWeek(call))
        .set("show_on_home", true);
}

// Each week it is of another of the sets that aren't free.
int avatarSetOfWeek(const Call& call)
{
    // Gives 3 to 6: in week 9 the remainder is 1, so it is set 4.
    return 3 + shopWeek(call) % 4;
}

// Nothing once the player has taken this week's, or has the whole set.
std::optional<Json> describeAvatarBundle(const Call& call, const Account& account)
{
    const std::vector<int> missing = missingAvatars(account, avatarSetOfWeek(call));
    if (missing.empty() || Taken::by(call, account).has(avatarBundleId))
        return {};
    // Clients take "avatar_set_id" for the avatar to show.
    return Json{{"id", avatarBundleId},
                {"package_type", 4},
                {"nectar_amount", avatarBundlePrice},
                {"avatar", {{"avatar_set_id", missing.back()}}},
                {"end_date", endOfShopWeek(call)}};
}

// Two of the five take their turn each week.
Json describeBundles(const Call& call, const Account& account)
{
    const Taken taken = Taken::by(call, account);
    Json records = Json::array();
    // In week 7 the places are 7 % 5 = 2 and 9 % 5 = 4, so the bundles 3 and 5. The two can't fall
    // together, as they are two places apart in a circle of five. A taken bundle leaves its place
    // empty.
    for (const int ahead : {0, 2})
        if (const BundleOffer& bundle = bundles[(shopWeek(call) + ahead) % std::ssize(bundles)]; !taken.has(bundle.id))
            records.push(describe(call, account, bundle));
    if (const auto avatars = describeAvatarBundle(call, account))
        records.push(*avatars);
    return records;
}

// Without a bundle's id it is the pack of a free slot.
Answer buyAvatarPack(Call& call, Account& account)
{
    if (!call.body.has("bundle_id"))
        return useFreeAvatarSlot(call, account);
    // The request doesn't tell which week's set the player has seen, so he must have loaded the
    // game in this week. Otherwise he could pay for another set than the one he was shown. No
    // description means that he has taken it already or misses nothing of the set.
    if (call.body["bundle_id"].integer() != avatarBundleId || !isThisWeek(call, account.lastLoadAt) ||
        !describeAvatarBundle(call, account))
        return Refusal{ErrorCode::OfferEnded};
    // Paying comes after the other tests, so a refusal never costs nectar, and before the record,
    // so an unpaid bundle isn't noted as taken.
    if (!account.payNectar(avatarBundlePrice))
        return Refusal{ErrorCode::NotEnoughNectar};
    Taken taken = Taken::by(call, account);
    taken.bundleIds.push_back(avatarBundleId);
    call.database.save(taken);
    return {{"nectar", account.nectar}, {"avatars", Json::from(grantAvatars(call, account, avatarSetOfWeek(call)))}};
}

// ---- The ladder.

// A step of an earlier week, or out of its turn, gives its goods and leaves the player where he stands.
Json takeStep(Call& call, Account& account, int index, Seconds orderedAt)
{
    Taken taken = Taken::by(call, account);
    // The count of taken steps is also the index of the next one: after two steps, index 2 is the
    // third and in turn.
    if (isThisWeek(call, orderedAt) && index == taken.steps) {
        ++taken.steps;
        call.database.save(taken);
    }
    return give(call, account, steps[index].goods).set("step", taken.steps);
}

Product productOfStep(int index)
{
    // Numbered from 1, so index 2 becomes "ladder3".
    const int number = index + 1;
    return {.packType = stepTypes + number,
            .name = concat("ladder", number),
            .title = {"A step of the Reward Ladder", "یه پله از نردبون جایزه"},
            .dollars = steps[index].dollars,
            .give = [index](Call& call, Account& account, Seconds orderedAt) {
                return takeStep(call, account, index, orderedAt);
            }};
}

Json describeLadder(const Call& call, const Account& account)
{
    Json records = Json::array();
    // Taken steps are listed too; the client tells them apart by "step", the count below.
    for (int index = 0; index < std::ssize(steps); ++index) {
        const auto& [goods, dollars] = steps[index];
        // The first kind that is set decides, which is enough as a step has only one. What is left
        // over, 5, is the filled potion.
        const int packageType = goods.gold ? 1 : goods.nectar ? 2 : goods.packId ? 3 : goods.boostId ? 4 : 5;
        Json record = describe(goods).set("package_type", packageType).set("purchase_type", dollars ? 1 : 0);
        if (dollars)
            record.set("gold_pack_info", describeProduct(call, productOfStep(index)));
        records.push(record);
    }
    return {{"start_time", endOfShopWeek(call) - week},
            {"finish_time", endOfShopWeek(call)},
            {"step", Taken::by(call, account).steps},
            {"data", records}};
}

// A free claim doesn't name its step, so it counts only from a player who has been shown this week's ladder.
Answer buyProgressBundle(Call& call, Account& account)
{
    if (call.body.has("receipt")) {
        // It may have paid for something else, and then he stands where he stood.
        Answer answer = redeemReceipt(call, account);
        // Read afresh, since redeeming may just have moved him on.
        answer.data.set("step", Taken::by(call, account).steps);
        return answer;
    }
    const int index = Taken::by(call, account).steps;
    // The end must be tested before the table is read below: after all ten steps the index is 10,
    // just past the last row.
    if (!isThisWeek(call, account.lastLoadAt) || index >= std::ssize(steps))
        return Refusal{ErrorCode::OfferEnded};
    // A paid step also holds up the free ones behind it until its receipt comes.
    if (steps[index].dollars)
        return Refusal{ErrorCode::StepIsNotFree};
    // A free claim has no earlier order, so it counts from now.
    return takeStep(call, account, index, call.now);
}

} // namespace

// Has all the bundles, not only those on show, so an order from another week still finds its
// product. Free steps are left out but keep their numbers, so the paid ones are 3, 6 and 9.
std::vector<Product> offerProducts()
{
    std::vector<Product> products;
    for (const BundleOffer& bundle : bundles)
        products.push_back(productOf(bundle));
    for (int index = 0; index < std::ssize(steps); ++index)
        if (steps[index].dollars)
            products.push_back(productOfStep(index));
    return products;
}

Json describeOffers(const Call& call, const Account& account)
{
    return {{"bundles", describeBundles(call, account)}, {"progress_bundle", describeLadder(call, account)}};
}

void addOffers(Routes& routes)
{
    routes.post(API_Buy_Avatar_Pack, withAccount(buyAvatarPack));
    routes.post(API_BuyProgressBundle, withAccount(buyProgressBundle));
}

} // namespace standin
