/*
 * Turns a restore key, an email address or a first visit into a Visitor or a Refusal, then brings
 * that account up to date and answers with one flat record of it. The arrive functions pick the
 * account, and withKey stores a fresh key where none was typed. They and acceptInvitation leave
 * their changes to the visitor's account in memory, and load saves it once after the last step
 * that alters it. The describe functions run after that save, so the answer shows the settled
 * figures. Devices are remembered so that a lost first answer or a new installation can be told
 * from a true first visit.
 */
#include "server/Load.h"

#include "base/Codecs.h"
#include "base/Strings.h"
#include "core/Endpoints.h"
#include "core/Toolbox.h"
#include "core/Tuning.h"
#include "data/BaseAchievements.h"
#include "features/collection/CollectionEndpoints.h"
#include "rules/Rewards.h"
#include "server/Achievements.h"
#include "server/AvatarPacks.h"
#include "server/Battles.h"
#include "server/DailyGold.h"
#include "server/GoldenHour.h"
#include "server/Inbox.h"
#include "server/Leagues.h"
#include "server/Lineup.h"
#include "server/Membership.h"
#include "server/MissedNews.h"
#include "server/Names.h"
#include "server/NewAccounts.h"
#include "server/Offers.h"
#include "server/Presence.h"
#include "server/Prices.h"
#include "server/Products.h"
#include "server/Profiles.h"
#include "server/School.h"
#include "server/Secret.h"
#include "server/StartUp.h"
#include "server/Tutorial.h"
#include "server/WeeklySale.h"

// "player/load": finds, restores or makes the player, signs him in, and tells all about him.
namespace standin {

namespace {

constexpr int restoreKeyLength = 18;
// describeGame gives this to clients as latest_app_version.
constexpr char oldestAppVersion[] = "1.0";
// New accounts cost nothing, so an inviter is paid for only so many.
constexpr int mostPaidInvitations = 10;

// Who has come, and the key to give him.
struct Visitor {
    Account account;
    std::string key;
    // Id of the stored secret behind the key. load copies it to call.keyId, so that the call is
    // tied to this key as well as to the player.
    int keyId;
};
using Arrival = std::variant<Visitor, Refusal>;

// A device that somebody has played on.
struct KnownDevice {
    static constexpr Sql table = "known_devices";
    static constexpr Sql indexes[] = {"digest"};
    int id = 0;
    // SHA-512 of the udid in hex. The udid itself is not stored, so a device can only be found by
    // hashing what it sends again.
    std::string digest{};
    // The last player whom it has made.
    int newcomerId = 0;

    void fields(Fields& f)
    {
        f("id", id);
        f("digest", digest);
        f("newcomer_id", newcomerId);
    }
};

// Finds nothing for a request without a udid, because rememberDevice stores no record for an empty
// one. Without that rule all such devices would share one record and one newcomer.
std::optional<KnownDevice> knownDevice(Call& call)
{
    return call.database.findBy<KnownDevice>("digest", sha512Hex(call.body["udid"].text()));
}

// Notes that somebody has played here. Only a player on his first load becomes the device's
// newcomer: if A was made here and B is restored later, newcomerId stays A. It stays 0 while the
// device has seen none but players who had loaded before.
void rememberDevice(Call& call, const Account& player)
{
    const std::string udid = call.body["udid"].text();
    if (udid.empty())
        return;
    KnownDevice device = knownDevice(call).value_or(KnownDevice{.digest = sha512Hex(udid)});
    // Zero means that this is his first load. It holds only as long as load calls this before it
    // sets lastLoadAt.
    if (player.lastLoadAt == 0)
        device.newcomerId = player.id;
    call.database.save(device);
}

// The newcomer of this device, if nobody has ever played him: his key may have been lost on the way.
std::optional<Account> untouchedNewcomer(Call& call)
{
    // Three things must hold: the device is known, its newcomer still exists, and he is still
    // marked untouched. Otherwise there is nobody to hand over again, and arriveAnew has to refuse
    // or make a new player.
    const auto device = knownDevice(call);
    auto newcomer = device ? call.database.find<Account>(device->newcomerId) : std::nullopt;
    return newcomer && newcomer->isUntouched ? newcomer : std::nullopt;
}

// Keys and codes are typed by hand.
std::string tidied(const Json& typed)
{
    return lowerCase(trimmed(typed.text()));
}

// Stores the key for this account and bundles both for load. arriveByKey searches for the trimmed,
// lower-cased form, so a key with capitals or outer spaces put in here would not match what it
// searches for. The account's id is read before the account is moved into the result.
Visitor withKey(Call& call, Account account, std::string key = secureRandomText(restoreKeyLength))
{
    const int keyId = keepSecret(call.database, key, RestoreKey{{.playerId = account.id}});
    return {std::move(account), std::move(key), keyId};
}

// Stored keys are tried first and the sample players' keys from the settings after them. A key
// that was stored but whose account is gone gives RestoreFailed, while one that matches nothing
// gives UnknownRestoreKey. A stored key is handed back as it is, and no new one is made.
Arrival arriveByKey(Call& call, const Json& typed)
{
    const std::string key = tidied(typed);
    if (const auto known = findSecret<RestoreKey>(call.database, key)) {
        if (auto account = call.database.find<Account>(known->playerId))
            return Visitor{std::move(*account), key, known->id};
        return Refusal{ErrorCode::RestoreFailed};
    }
    // withKey stores the sample's key in its tidied form, so the next load with it is answered by
    // the branch above and makes no second player. The test for an empty key keeps a blank entry
    // from matching a sample whose setting is blank.
    for (const SamplePlayer& sample : samplePlayers)
        if (!key.empty() && key == tidied(call.settings.key(sample.keyName)))
            return withKey(call, makeSamplePlayer(call, sample), key);
    return Refusal{ErrorCode::UnknownRestoreKey};
}

// The account's earlier keys are not known here, so this device gets one more.
Arrival arriveByEmail(Call& call)
{
    // The address comes encrypted with the hex digest of the configured key, and the client has to
    // derive the same one. A text that can't be decrypted ends in the same refusal as an address
    // that nobody has linked. The address is lower-cased for the search, so linked_email has to be
    // kept in lower case to match.
    const auto address = xorDecrypt(call.body["email"].text(), sha512Hex(call.settings.key("email")));
    auto account = address ? call.database.findBy<Account>("linked_email", lowerCase(*address)) : std::nullopt;
    if (!account)
        return Refusal{ErrorCode::UnknownEmail};
    return withKey(call, std::move(*account));
}

// Gives the device's untouched newcomer again if there is one, or else makes a player. With an
// invitation ticket or a blank name it refuses. Without a name it also refuses a known device that
// has no untouched newcomer, while an unknown device gets a player at once. A fit name lets a
// known device have a new player too.
Arrival arriveAnew(Call& call)
{
    const std::string name(trimmed(call.body["name"].text()));
    const bool isNamed = call.body.has("name");
    const auto newcomer = untouchedNewcomer(call);
    // A known device without its key has had the game installed anew, and its player may want his account back.
    if (call.body.has("invitation_ticket") || (isNamed ? name.empty() : !newcomer && knownDevice(call)))
        return Refusal{ErrorCode::NameOrRestoreKeyRequired};
    if (isNamed && !isFitName(call.tuning, name))
        return Refusal{ErrorCode::BadName};

    // If the name is taken he keeps a temporary one, and is offered others when he asks for it again.
    Account account = newcomer ? *newcomer : makeNewPlayer(call);
    account.isUntouched = true;
    // Should anybody hold an earlier key, he must not share the player.
    withdrawKeys(call.database, account.id, [](int) { return false; });
    if (isNamed && !isNameTaken(call, name, account.id)) {
        account.name = name;
        account.isNameTemp = false;
    }
    // The new key is stored only after the earlier ones are withdrawn, as the withdrawal would
    // otherwise take it too. The name and the flag set above are still only in memory, and load
    // saves them.
    return withKey(call, std::move(account));
}

// Tells him in his inbox, and at once if he is playing.
void rewardInviter(Call& call, Account& inviter)
{
    const std::int64_t gold = call.tuning.Player_InviterReward;
    inviter.gold += gold;
    const std::string amount = Toolbox::stringThousandCommaSeperated(gold);
    const std::string text = concat("A friend has used your invite code. ", amount, " gold for you!");
    const std::string textFa = Toolbox::convertEnglishNumberToPersian(
        concat("یکی از دوست\u200Cهات کد دعوتت رو وارد کرد. ", amount, " طلا مال تو!"));
    leaveMessage(call, inviter.id, {.kind = InboxKind::Note, .text = text, .textFa = textFa});
    call.publish(channelOf(inviter.id), {{"push_message_type", "system_message"},
                                         {"text_en", text},
                                         {"text_fa", textFa},
                                         {"player_gold", inviter.gold}});
}

// Rewards both sides of an invitation, or says why not. The inviter is saved here, but the invited
// account isn't: its gold, claim and achievement reach the database with the save in load.
std::optional<Refusal> acceptInvitation(Call& call, Account& account)
{
    auto inviter = call.database.findBy<Account>("invite_key", tidied(call.body["invitation_ticket"]));
    if (!inviter)
        return Refusal{ErrorCode::WrongCode};
    if (inviter->id == account.id)
        return Refusal{ErrorCode::OwnInvitation};
    if (account.level >= Rewards::rewardCodeLevel)
        return Refusal{ErrorCode::TooLateForInvitation, {Rewards::rewardCodeLevel}};
    // Asked last, after the checks of the code and the level, so that an entry refused by those
    // does not reach the claim.
    if (!account.claimOnce("invitation"))
        return Refusal{ErrorCode::AlreadyCollected};
    account.gold += call.tuning.Player_InviteeReward;
    grantAchievement(call, account, AchievementId::Invitation);
    // The count goes up for every accepted invitation, but the gold stops: the tenth friend brings
    // it from 9 to 10 and still pays, the eleventh brings it to 11 and doesn't. The invited player
    // gets his own reward either way.
    if (++inviter->invitedFriends <= mostPaidInvitations)
        rewardInviter(call, *inviter);
    call.database.save(*inviter);
    return {};
}

Json describeGame(const Call& call)
{
    return {{"now", call.now},
            {"latest_constants_version", call.tuning.version},
            {"modules_version", modulesVersion()},
            {"latest_app_version", oldestAppVersion},
            {"bonus_remaining_time", goldenHourLeft(call)},
            {"potion_price", Prices::potion},
            {"nectar_price", Prices::nectar},
            {"avatars", Json::from(freeAvatars)},
            // Clients use the storefront only in the home country.
            {"can_use_vitrin", call.body["store_type"] == "appstore"},
            {"better_card_graphic", true},
            {"better_quest_map", true},
            {"rolling_gold", true},
            {"unified_gold_icon", true},
            {"durable_buildings_name", true}};
}

Json describeAccount(const Call& call, const Account& account)
{
    constexpr int linkedToEmail = 4;
    // The two email fields differ: has_email is true for a contact address or a linked one, but
    // activity_status becomes 4 only for a linked one and is 1 otherwise.
    return {{"id", account.id},
            {"name", account.name},
            {"is_name_temp", account.isNameTemp},
            {"is_existing_player", !isAtStartOfTutorial(account)},
            {"invite_key", account.inviteKey},
            {"has_email", !account.contactEmail.empty() || !account.linkedEmail.empty()},
            {"activity_status", account.linkedEmail.empty() ? 1 : linkedToEmail},
            {"mobile_number_verified", !account.verifiedPhone.empty()},
            {"updated_at", account.updatedAt},
            {"last_load_at", account.lastLoadAt},
            {"gold", account.gold},
            {"nectar", account.nectar},
            {"potion_number", account.potion},
            {"wheel_of_fortune", account.level >= call.tuning.UnlockLevel_Mine},
            {"wheel_of_fortune_opens_in", nextChanceBox(call, account)}};
}

Json describeProgress(const Call& call, const Account& account)
{
    Json achievements = Json::array();
    for (const int id : account.achievements)
        achievements.push({{"achievement_id", id}});
    Json data{{"level", account.level},
              {"xp", account.xp},
              {"rank", account.rank(call)},
              {"def_power", defenceOf(call, account).power()},
              {"total_quests", account.totalQuests},
              {"q", account.q},
              {"won_battle_num", account.wonBattles},
              {"lost_battle_num", account.lostBattles},
              {"league_id", account.leagueId},
              {"league_rank", account.leagueRank(call)},
              {"weekly_score", account.weeklyScore},
              {"league_remaining_time", endOfLeagueWeek(call) - call.now},
              {"prev_league_id", account.previousLeagueId},
              {"prev_league_rank", account.previousLeagueRank},
              {"achievements", achievements}};
    // The field is left out altogether when there is no blob, so clients get no empty text.
    if (!account.achievementsBlob.empty())
        data.set("achievements_blob", account.achievementsBlob);
    return data;
}

Json describeCards(const Call& call, const Account& account)
{
    Json cards = Json::array();
    Json cardsOnSale = Json::array();
    // A card on sale goes into both lists: in full among the cards, and by id alone among those on
    // sale.
    for (const auto& [id, card] : account.cards) {
        cards.push(account.describe(card));
        if (card.isOnSale)
            cardsOnSale.push({{"id", id}});
    }
    Json data{{"cards", cards},
              {"auction_building_assigned_cards", cardsOnSale},
              {"cooldowns_bought_today", account.coolOffs.today(call.now)},
              {"collection", Json::from(account.collection)},
              {"cards_view", account.collection.size()},
              {"available_combo_id_set", Json::from(account.combos)}};
    // The boost fields are sent only while the account holds such a boost. Their absence is what
    // tells the client that there is none.
    if (account.xpBoost)
        data.set("xpboost_id", toText(account.xpBoost->id)).set("xpboost_created_at", account.xpBoost->creationTime);
    if (account.powerBoost)
        data.set("pwboost_id", toText(account.powerBoost->id))
            .set("pwboost_created_at", account.powerBoost->creationTime);
    return data;
}

Json describeHeroes(const Account& account)
{
    Json heroes = Json::array();
    // Maps each worn item to its hero, so it must be filled from all heroes before the items are
    // listed. If item 7 is worn by hero 3, it is sent with base_hero_id 3 and used_count 1.
    // Looking up an item that nobody wears adds a 0 to the map, which gives base_hero_id 0 and
    // used_count 0.
    std::map<int, int> wearers;
    for (const auto& [id, hero] : account.heroes) {
        heroes.push(Json::from(hero));
        for (const WornItem& worn : hero.items)
            wearers[worn.itemId] = id;
    }
    Json items = Json::array();
    for (const int id : account.heroItems)
        items.push({{"base_heroitem_id", id}, {"base_hero_id", wearers[id]}, {"used_count", wearers[id] ? 1 : 0}});
    return {{"hero_id_set", heroes},
            {"heroitems", items},
            {"base_hero_id", account.activeHeroId},
            {"hero_max_rarity", account.heroMaxRarity()}};
}

// Clients reckon the mine's gold from one time and the present yield, so gold that is booked moves that time back.
Seconds lastCollection(const Call& call, const Account& account)
{
    const std::int64_t goldPerHour = account.benefitOfWorkers(call, BuildingType::gold);
    // Turns the booked gold into the time it would take at the present yield. With 500 in stock
    // and 1000 an hour, 500 * 3600 / 1000 puts the time 1800 seconds earlier. Without a yield the
    // time stays as it is, which also avoids a division by zero.
    return account.mine.since - (goldPerHour > 0 ? account.mine.stock * hour / goldPerHour : 0);
}

Json describeBuildings(const Call& call, const Account& account)
{
    // Gives only the ids of the cards at work in a building. The cards themselves are in the list
    // that describeCards makes.
    const auto workers = [&account](BuildingType type) {
        Json records = Json::array();
        for (const OwnedCard* card : account.workersIn(type))
            records.push({{"id", card->id}});
        return records;
    };
    // A player without a tribe is shown the newcomers' room in its place, so the tribe field is
    // always filled.
    const auto tribe = account.tribe(call);
    return {{"gold_building_level", account.mine.level},
            {"gold_building_assigned_cards", workers(BuildingType::gold)},
            {"last_gold_collect_at", lastCollection(call, account)},
            {"gold_collection_allowed", true},
            {"bank_building_level", account.bank.level},
            {"bank_account_balance", account.bank.balance},
            {"tribe", tribe ? tribe->describe(call.database) : Json::from(newcomersRoom())},
            {"tribe_permission", Json::from(account.position)},
            {"defense_building_assigned_cards", workers(BuildingType::defensive)},
            {"offense_building_assigned_cards", workers(BuildingType::offensive)},
            {"coaching", describeCoaching(account)},
            {"coach_test", seesSchool(account)}};
}

Json describeShop(const Call& call, const Account& account)
{
    return {{"avatar_slots", freeAvatarSlots(call, account)},
            {"sale_info", Json::Array{weeklySale(call).toRow()}},
            {"purchase_deposits_to_bank", depositsPurchaseToBank(account)},
            {"better_gold_pack_multiplier", true},
            {"better_gold_pack_ratio_on_price", true}};
}

Answer load(Call& call)
{
    // A restore by address comes with the key of whoever played on that device before.
    Arrival arrival = call.body.has("email")         ? arriveByEmail(call)
                      : call.body.has("restore_key") ? arriveByKey(call, call.body["restore_key"])
                                                     : arriveAnew(call);
    if (const auto* refusal = std::get_if<Refusal>(&arrival))
        return *refusal;
    auto& [account, key, keyId] = std::get<Visitor>(arrival);
    // Only a restored player can get here with a ticket, since arriveAnew refuses tickets. A
    // refused ticket ends the whole load before the player is signed in.
    if (call.body.has("invitation_ticket"))
        if (const auto refusal = acceptInvitation(call, account))
            return *refusal;

    // Must stay ahead of the line that sets lastLoadAt, or no player would ever be noted as the
    // device's newcomer.
    rememberDevice(call, account);
    account.freeStrandedWorkers(call.tuning);
    account.forgetFuture(call.now);
    // Raids, the league and the daily reward are dealt with before the save and the descriptions,
    // so that the answer already shows what they leave.
    raidWhileAway(call, account);
    settleLeague(call, account);
    const Json dailyReward = payDailyReward(call, account);
    const int newMessages = countNewMessages(call, account);
    // The answer below shows his present state, so most of the news kept for him has become
    // needless. His own auction deals are spared.
    forgetMissedNews(call, account.id);
    account.lastLoadAt = call.now;
    call.database.save(account);
    // Signs him in. Setting these after every refusal has been ruled out means that a failed load
    // leaves the call without a player.
    call.playerId = account.id;
    call.keyId = keyId;

    Json data{{"restore_key", key}, {"daily_reward", dailyReward}, {"new_messages", newMessages}};
    // All parts are merged into one flat object, so their field names share a single space. A new
    // field must not take a name that another part uses already.
    for (const Json& part : {describeGame(call), describeAccount(call, account), Json::from(account.profile),
                             describeProgress(call, account), describeCards(call, account), describeHeroes(account),
                             describeBuildings(call, account), describeShop(call, account), describeAdverts(account),
                             describeOffers(call, account), describeTutorial(call, account)})
        for (const auto& [name, value] : part.members())
            data.set(name, value);
    return data;
}

// Answers with an empty success. Whatever happens for the player happens in withAccount, before
// this is called.
Answer comeBack(Call&, Account&)
{
    return {};
}

Answer collection(Call&, Account& account)
{
    return {{"collection", Json::from(account.collection)}};
}

} // namespace

// Goes the same way as a load by key, but signs nobody in, and doesn't touch lastLoadAt or the
// device. Either refusal becomes an empty result, so the caller can't tell an unknown key from a
// lost account.
std::optional<Account> accountOfRestoreKey(Call& call, const std::string& key)
{
    const Arrival arrival = arriveByKey(call, key);
    const auto* visitor = std::get_if<Visitor>(&arrival);
    return visitor ? std::optional(visitor->account) : std::nullopt;
}

void addLoad(Routes& routes)
{
    // Open to callers who are not signed in, because this is the call that signs them in.
    routes.postForAnyone(API_LoadPath, load);
    routes.post(API_PlayerComeback, withAccount(comeBack));
    routes.post(API_CardCollection, withAccount(collection));
}

} // namespace standin
