/*
 * Checks the data of a player load and spreads it over `mainPlayer`, the settings and a few other
 * globals. checkLoadReply looks at the few fields without which the load must not be taken over
 * and changes nothing; parseGameLoadData then wraps the data in a Reply and passes it to one
 * reader for each topic. The readers choose, field by field, whether a lacking value keeps what
 * the last load left, falls back to a default or is cleared. They return nothing and meet only in
 * the globals, so later ones build on what earlier ones have stored, and their order matters.
 */
#include "app/LoadReply.h"

#include "app/OutsideServices.h"
#include "base/Log.h"
#include "core/Analytics.h"
#include "core/Constants.h"
#include "core/ServerTime.h"
#include "data/GameData.h"
#include "features/avatars/AvatarSets.h"
#include "features/payments/PurchaseComponent.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/AchievementManager.h"
#include "model/Medals.h"
#include "model/Player.h"
#include "model/Settings.h"

// Every field of the reply stands here once, under the rule for a reply that lacks it.
namespace {

// A field is lacking if it is absent, null or of the wrong type.
class Reply {
public:
    explicit Reply(const Json& data) : data_(data) {}

    const Json& data() const { return data_; }
    // Goes round the rules below: the caller gets the raw value and must itself decide what a
    // lacking one means.
    const Json& operator[](std::string_view key) const { return data_[key]; }

    // The target stays as the last load left it. Says whether the field was there.
    template <class T>
    bool kept(std::string_view key, T& target) const
    {
        // An absent field is ordinary and passes in silence; only one that is there but does not
        // fit is logged.
        if (!data_.has(key))
            return false;
        const bool fits = data_[key].into(target);
        if (!fits)
            errorLog("The player load has a value of the wrong type for", key);
        return fits;
    }

    // The same, where the server also says 0 for "none".
    template <class T>
    void keptAlsoIfZero(std::string_view key, T& target) const
    {
        // A birth_year of 0 leaves a stored 1990 alone, while 1985 replaces it.
        if (data_[key] != Json(0))
            kept(key, target);
    }

    // Once on, the switch stays on.
    void keptAlsoIfFalse(std::string_view key, bool& target) const { target = target || data_[key].boolean(); }

    // The fallback takes no part in deducing T, which comes from the target alone, so that a plain
    // "NA" or 1 is converted to the target's type.
    template <class T>
    void orDefault(std::string_view key, T& target, std::type_identity_t<T> fallback) const
    {
        // `kept` is false for a wrong type as well as for an absent field, so the old value
        // survives neither.
        if (!kept(key, target))
            target = std::move(fallback);
    }

    // To 0, false or empty.
    template <class T>
    void cleared(std::string_view key, T& target) const
    {
        orDefault(key, target, T{});
    }

private:
    // Only a reference: a Reply must not outlive the Json it was made from. Those made for
    // `coach_info` or `daily_reward` point into the larger reply.
    const Json& data_;
};

// What identifies the account is not carried over from an earlier load: a lacking field is reset.
// The two marks of verification are the exception, since a load can only switch them on.
void readAccount(const Reply& reply)
{
    constexpr int linkedToEmail = 4;
    reply.cleared("id", mainPlayer.id);
    reply.orDefault("name", mainPlayer.name, PlayerRecord().name);
    reply.cleared("is_name_temp", mainPlayer.isNameTemp);
    reply.cleared("is_existing_player", mainPlayer.isExistingPlayer);
    reply.orDefault("invite_key", mainPlayer.inviteKey, "NA");
    reply.cleared("updated_at", mainPlayer.updatedAt);
    reply.cleared("last_load_at", mainPlayer.lastLoadAt);
    reply.keptAlsoIfFalse("mobile_number_verified", mainPlayer.mobileNumberVerified);
    // Or-ed in, so that another status does not take back an email that is already known to be
    // verified.
    mainPlayer.hasVerifiedEmail |= reply["activity_status"].integer() == linkedToEmail;
}

// Settles which restore key is stored: a valid one from the reply comes first, then the typed one,
// then the one already in the settings. If there is none of these, the stored key is not touched.
void writeSettings(const Reply& reply, const std::string& typedKey)
{
    // Another window may have put its player's key into the file, and only what differs from what was read is written.
    if (!typedKey.empty())
        settings.loadSettings();
    // The key is the only way back to the account, so nothing but another key replaces it.
    const std::string usedKey = typedKey.empty() ? settings.restoreKey() : typedKey;
    // A sent key must pass isRestoreKey. A missing or malformed one falls through to the key in
    // use, so a poor reply can't wipe it out.
    if (const Json& sentKey = reply["restore_key"]; isRestoreKey(sentKey))
        settings.keepRestoreKey(sentKey.text());
    else if (!usedKey.empty())
        settings.keepRestoreKey(usedKey);
    // Only ever switched on here; a reply without the field leaves the setting alone.
    if (reply["retouched_tutorial"].boolean())
        settings.setSettingForKey(Setting::newTutorial, true);
    settings.saveSetting(Setting::hasEmail, reply["has_email"].boolean());
    // Taken back from the settings and not from the reply, so the record holds the key that was in
    // fact kept, whichever branch ran.
    mainPlayer.restoreKey = settings[Setting::restoreKey].text();
}

// A message that the server no longer sends disappears with the next load, because its field is
// cleared. Only the version for the notice outlasts a reply without it.
void readNotices(const Reply& reply)
{
    reply.cleared("new_messages", mainPlayer.newMessageNumber);
    reply.cleared("has_messages", mainPlayer.hasMessages);
    reply.cleared("emergency_message", mainPlayer.emergencyMessage);
    reply.cleared("update_message", mainPlayer.updateMessage);
    reply.cleared("latest_app_version", mainPlayer.latestAppVersion);
    reply.kept("latest_app_version_for_notice", mainPlayer.latestAppVersionForNotice);
}

void readCurrencies(const Reply& reply)
{
    reply.cleared("gold", mainPlayer.gold);
    reply.cleared("nectar", mainPlayer.nectar);
    reply.cleared("nectar_price", mainPlayer.nectarPrice);
    reply.cleared("potion_number", mainPlayer.potionAmount);
    reply.cleared("potion_price", mainPlayer.potionPrice);
    reply.cleared("cooldowns_bought_today", mainPlayer.cooldownsBoughtToday);
    // Brought level with the new amount, so that the load itself does not count as gold won or
    // spent.
    mainPlayer.previousGoldAmount = mainPlayer.gold;
}

// Level, experience and rank are reset when lacking, while battle counts and league standing stay
// as they were. The level is needed later by readShop and readSwitches.
void readProgress(const Reply& reply)
{
    reply.cleared("level", mainPlayer.level);
    reply.cleared("xp", mainPlayer.xp);
    reply.cleared("rank", mainPlayer.rank);
    reply.cleared("def_power", mainPlayer.power);
    reply.orDefault("total_quests", mainPlayer.totalQuests, 1);
    reply.cleared("q", mainPlayer.q);
    reply.kept("won_battle_num", mainPlayer.wonBattleNum);
    reply.kept("lost_battle_num", mainPlayer.lostBattleNum);
    reply.kept("weekly_score", mainPlayer.weeklyScore);
    reply.kept("league_id", mainPlayer.leagueId);
    // Not taken from the reply: both start from 0 after every load, even if the league itself was
    // kept.
    mainPlayer.currentLeagueBonus = mainPlayer.nextLeagueBonus = 0;
    reply.kept("league_rank", mainPlayer.leagueRank);
    // The server sends the time left, so the end is reckoned from the `now` of the same reply and
    // not from the device's clock: with now = 1000 and 600 left, the league ends at 1600.
    if (Seconds left = 0; reply.kept("league_remaining_time", left))
        mainPlayer.leagueEndTime = reply["now"].int64() + left;
    reply.keptAlsoIfZero("prev_league_id", mainPlayer.preLeagueID);
    reply.keptAlsoIfZero("prev_league_rank", mainPlayer.preLeagueRank);
    // Three outcomes: no field keeps the bonus as it is, 0 or less ends it, and 60 left at now =
    // 1000 sets its end to 1060.
    if (int left = 0; reply.kept("bonus_remaining_time", left))
        mainPlayer.bonusEndTime = left > 0 ? std::optional(reply["now"].int64() + left) : std::nullopt;

    // The index goes over as an optional, so that a reply without one can be told from index 0.
    TutorialManager2.updateTutorialIndexAndId(reply["tutorial_id"].integer(),
                                              reply["tutorial_index"].as<std::optional<int>>());
}

void readProfile(const Reply& reply)
{
    // A mood of 0 means no news and keeps the old one.
    if (int id = 0; reply.kept("mood_id", id) && id != 0)
        mainPlayer.mood = findRow(gameData.moods(), id);
    // Unlike the mood, a gender of 0 is looked up in its table like any other id.
    if (int id = 0; reply.kept("gender", id))
        mainPlayer.gender = findRow(gameData.genderData(), id);
    reply.keptAlsoIfZero("birth_year", mainPlayer.birthYear);
    reply.keptAlsoIfZero("phone", mainPlayer.phone);
    // Asked first, because `kept` would log an error for a value that is not text. Here such a
    // value is passed over quietly, and the old address stays.
    if (reply["address"].isText())
        reply.kept("address", mainPlayer.address);
    if (reply["realname"].isText())
        reply.kept("realname", mainPlayer.realName);
    // Null keeps the medals, but an empty list is not null and so replaces them.
    if (!reply["medals"].isNull())
        mainPlayer.medals = readMedals(reply["medals"]);

    // Expected in every reply, hence the log; the avatar of the last load stays in use.
    if (!reply.kept("avatar_id", mainPlayer.avatarId))
        errorLog("server didnt send avatar id for player");
    reply.cleared("avatar_slots", mainPlayer.avatarnumFreeSlots);
    processAvatarsTable(reply["avatars"]);
    for (const int id : reply["owned_avatars"].as<std::vector<int>>())
        addAvatar(id);
}

// Without a list the achievements stay as they are, whereas an empty list clears them. Ids that
// the game data does not know are left out.
void readAchievements(const Reply& reply)
{
    if (!reply["achievements"].isArray())
        return;
    mainPlayer.achievements.clear();
    for (const Json& record : reply["achievements"].items())
        if (const int id = record["achievement_id"].integer(); gameData.baseAchievements().contains(id))
            mainPlayer.achievements.insert(id);
}

// The cards are built anew, so the marks for those in use have to be set again: here for the
// market and the auction, and in settleCards for the other buildings.
void readCards(const Reply& reply)
{
    mainPlayer.cards = readUserCards(reply["cards"]);
    // Counts the records that were sent, not the entries of `mainPlayer.cards`.
    mainPlayer.loadedCardCount = reply["cards"].size();
    mainPlayer.markCardsAsUsed(reply["market_building_assigned_cards"]);
    mainPlayer.markCardsAsUsed(reply["auction_building_assigned_cards"]);
    reply.cleared("collection", mainPlayer.collection);
    reply.cleared("cards_view", mainPlayer.numberOfviewCards);
    reply.kept("available_combo_id_set", mainPlayer.availableIdsOfComboSet);
}

// The items are read again one by one, in place of whatever the conversion put there, because each
// must also carry the Json it came from in `received`.
Hero heroFrom(const Json& record)
{
    Hero hero = record.as<Hero>();
    hero.items.clear();
    for (const Json& item : record["items"].items())
        hero.items.emplace_back(item.as<WornItem>()).received = item;
    return hero;
}

void readHeroes(const Reply& reply)
{
    reply.kept("base_hero_id", mainPlayer.activeHeroID);
    reply.kept("hero_max_rarity", mainPlayer.heroMaxRarity);
    // Only a reply with a list replaces the heroes. The set is emptied first, so one that is no
    // longer sent is gone.
    if (std::vector<Json> records; reply.kept("hero_id_set", records)) {
        mainPlayer.heroSet.clear();
        for (const Json& record : records) {
            const Hero hero = heroFrom(record);
            // Asks the cards that readCards has just stored; run before it, this would test
            // against the cards of the last load.
            if (mainPlayer.haveCardWithId(hero.id))
                mainPlayer.heroSet[hero.id] = hero;
            else
                log("Skipped a hero without a card:", hero.id);
        }
    }

    // Unlike the heroes, the items are rebuilt at every load: first one for each row of the game
    // data, then the reply adds hero and use to those it names. Without `heroitems` they all stay
    // as first made.
    mainPlayer.heroItems.clear();
    for (const auto& [id, row] : gameData.baseHeroItems())
        mainPlayer.heroItems[id] = {row};
    for (const Json& record : reply["heroitems"].items()) {
        // Looked up and not inserted, so that an id without a row in the game data makes no entry.
        if (ItemModel* item = findRow(mainPlayer.heroItems, record["base_heroitem_id"].integer())) {
            item->assignedHeroID = record["base_hero_id"].integer();
            item->usedCount = record["used_count"].integer();
        } else {
            log("Skipped the unknown hero item", record["base_heroitem_id"].integer());
        }
    }
}

// A level of 0 keeps the building that is there.
void readBuildings(const Reply& reply)
{
    // The whole building is replaced, its assigned cards included, so these are read again at
    // once. Ids among them without a card are dropped later, in settleCards.
    if (const int level = reply["gold_building_level"].integer(); level > 0) {
        mainPlayer.goldBuilding = Building{.buildingType = BuildingType::gold, .level = level};
        mainPlayer.goldBuilding->readAssignedCards(reply["gold_building_assigned_cards"]);
    }
    if (const int level = reply["bank_building_level"].integer(); level > 0) {
        mainPlayer.bankBuilding = Building{.buildingType = BuildingType::bank, .level = level};
        // A negative balance counts as 0.
        mainPlayer.bankBuilding->gold = std::max<std::int64_t>(reply["bank_account_balance"].int64(), 0);
    }
    reply.cleared("purchase_deposits_to_bank", mainPlayer.depositsPurchaseToBank);

    // Taken only while no time is known, so a later load does not overwrite the one the game
    // holds.
    if (!mainPlayer.lastGoldCollectAt)
        reply.kept("last_gold_collect_at", mainPlayer.lastGoldCollectAt);
    reply.cleared("gold_collection_allowed", mainPlayer.goldCollectionAllowed);
    reply.kept("gold_collection_allowed_at", mainPlayer.goldCollectionAllowedAt);
    reply.kept("gold_collection_extraction", mainPlayer.goldCollectionExtraction);
    reply.cleared("is_mine_building_limited", mainPlayer.isMineBuildingLimited);
    reply.cleared("better_mine_building_status", mainPlayer.canShowMineExtractionDetails);
}

void readTribe(const Reply& reply)
{
    reply.cleared("tribe_permission", mainPlayer.positionInTribe);
    // Gets the whole data and not the `tribe` object alone. checkLoadReply has made sure that the
    // object has an id.
    if (reply["tribe"].isObject())
        mainPlayer.tribe = Tribe::ownFromReply(reply.data());
    // Otherwise it is kept, but not for one who was put out of it while away.
    else if (mainPlayer.isInTribe() && reply["tribe_permission"].asInteger() == int(TribePosition::None))
        mainPlayer.tribe.reset();
    // A tribe may be set for a player who is not in it; its id is then noted for the chat.
    if (mainPlayer.tribe && !mainPlayer.isInTribe())
        mainPlayer.firstChatId = mainPlayer.tribe->id;
}

void readSchool(const Reply& reply)
{
    reply.cleared("coach_test", mainPlayer.coachTest);
    // The condition is the coach test, not the info: while the test is off, the trainer's names
    // are not read and the old ones stay.
    if (const Reply info(reply["coach_info"]); mainPlayer.coachTest) {
        info.kept("name", mainPlayer.trainerName);
        info.kept("tribe_name", mainPlayer.trainerTribe);
    }
    // Without a coaching object nothing changes. With one, the mere presence of `tribe_id` makes
    // the player a trainer, so an object with only `trained_players` ends that role and still
    // updates the count.
    if (const Reply coaching(reply["coaching"]); !coaching.data().isNull()) {
        mainPlayer.trainer = coaching.kept("tribe_id", mainPlayer.coachTribeID);
        coaching.kept("trained_players", mainPlayer.numberOfTrainedPlayers);
    }
}

// Kept if the reply has no time for it; gone if it has run out or is of no known kind.
void readBoost(const Reply& reply, const std::string& prefix, Boost::Kind kind, std::optional<Boost>& boost)
{
    // The time decides: for the prefix "xpboost", `xpboost_id` is looked at only if
    // `xpboost_created_at` is there.
    if (Seconds time = 0; reply.kept(prefix + "_created_at", time))
        boost = Boost{.id = reply[prefix + "_id"].integer(), .creationTime = time};
    // Asked of a kept boost too, so that one from an earlier load goes once its time is over by
    // the server's clock. Only whether there is a multiplier counts here, not how large it is.
    if (!Boosts::multiplier(Constants, kind, boost, serverNow()))
        boost.reset();
}

// The cards are new, also where a building or the boost was kept.
void settleCards()
{
    for (const BuildingType type : {BuildingType::gold, BuildingType::offensive, BuildingType::defensive}) {
        if (Building* building = mainPlayer.building(type)) {
            // Must come before the loop below, which uses the result of card() untested. If card 7
            // is gone, the ids 3, 7, 9 become 3, 9.
            std::erase_if(building->assignedCards, [](int id) { return !mainPlayer.card(id); });
            for (const int id : building->assignedCards)
                mainPlayer.card(id)->cardUsedForBuilding = true;
        }
    }
    // Needs the boosts of this load, so readBoost has to run first.
    for (auto& [id, card] : mainPlayer.cards)
        card.applyPowerBoostToCard();
    UserCard::updateCooldownForAllCards();
}

// Replaces all bundles and picks the active one: the first in the server's order that is shown on
// the home screen. If 5 is not shown there but 8 and 9 are, 8 becomes active.
void readBundles(const Json& records)
{
    mainPlayer.bundles.clear();
    mainPlayer.canBuyBundle = true;
    std::optional<int> onHome;
    for (const Json& record : records.items()) {
        if (!record["id"].asInteger()) {
            log("Skipped a bundle without an id");
            continue;
        }
        const auto bundle = record.as<Bundle>();
        mainPlayer.bundles[bundle.id] = bundle;
        if (!onHome && bundle.showOnHome)
            onHome = bundle.id;
    }
    // With none for the home screen the id is 1, whether or not such a bundle was sent.
    mainPlayer.activeBundleId = onHome.value_or(1);
}

void readShop(const Reply& reply)
{
    if (reply["bundles"].isArray())
        readBundles(reply["bundles"]);
    // The access is judged only when a ladder arrives. One that has already finished is still
    // stored, but closed.
    if (Ladder ladder; reply.kept("progress_bundle", ladder)) {
        mainPlayer.canAccessLadder = ladder.finishTime > serverNow();
        mainPlayer.ladder = std::move(ladder);
    }
    if (reply["sale_info"].isArray())
        mainPlayer.saleInfo = Sale::readAll(reply["sale_info"]);
    // Decided afresh at each load: only a gateway of "web" overrides the build's own store, and a
    // missing one falls back to it.
    SKComponent.storeType = reply["gateway"].text() == "web" ? StoreType::parsian : Build::_storeType;
    // Uses the level and the nectar price, so readProgress and readCurrencies must have run.
    gameData.priceBoosts(mainPlayer.level, mainPlayer.nectarPrice);

    // The Apple store tolerates the promotion of another store only in the home country.
    mainPlayer.canUseVitrin =
        reply["can_use_vitrin"].boolean() && (Build::_storeType != StoreType::appstore || Build::_isMyCountry);
    // Both ways are called outright, since an earlier load may have left the other one in force.
    if (mainPlayer.canUseVitrin)
        Constants.useSibcheStore();
    else
        Constants.leaveSibcheStore();
}

void readAdverts(const Reply& reply)
{
    // A lacking list becomes empty, so providers from an earlier load don't linger.
    reply.cleared("advertisment_providers_waterfall", mainPlayer.advertisment_providers_waterfall);
    reply.cleared("advertisment_providers_random", mainPlayer.advertisment_providers_random);
    // Only logged; the two lists decide which providers are shown.
    log3("advertisment_provider", reply["advertisment_provider"].text());

    // One answer for all providers: if the player can't watch, each is off whatever the lists say;
    // otherwise standing in either list is enough.
    const auto isListed = [canWatch = reply["can_watch_advertisment"].boolean()](Advertisement_Provider provider) {
        return canWatch && (std::ranges::count(mainPlayer.advertisment_providers_waterfall, provider) > 0 ||
                            std::ranges::count(mainPlayer.advertisment_providers_random, provider) > 0);
    };
    mainPlayer.canShowTapSell = isListed(Advertisement_Provider::TapSell);
    mainPlayer.canShowUnityAds = isListed(Advertisement_Provider::UnityAds);
    mainPlayer.canShowChartboost = isListed(Advertisement_Provider::Chartboost);
    mainPlayer.canShowAdmob = isListed(Advertisement_Provider::Admob);
    mainPlayer.canShowAdivery = isListed(Advertisement_Provider::Adivery);
}

// A daily reward is announced by the presence of `day_index`, not by its value, so day 0 counts
// too.
void readRewards(const Reply& reply, bool isRestore)
{
    const Reply daily(reply["daily_reward"]);
    // At now = 1000 a next reward at 1600 stays, while one at 900 is dropped below. An empty time
    // compares as earlier than any other and simply stays empty.
    daily.kept("next_reward_at", mainPlayer.nextDailyRewardTime);
    // The server may go on naming the last one, which would bring a load after each load.
    if (mainPlayer.nextDailyRewardTime <= reply["now"].int64())
        mainPlayer.nextDailyRewardTime.reset();
    daily.kept("base_gold", mainPlayer.dailyRewardBaseGold);
    // One that is still waiting belongs to the last account.
    if (isRestore)
        mainPlayer.hasDailyReward = false;
    // It waits until it has been shown: a restore loads twice, and only the first load tells of it.
    mainPlayer.hasDailyReward |= daily.kept("day_index", mainPlayer.currentDayNumber);

    reply.keptAlsoIfFalse("wheel_of_fortune", mainPlayer.mustShowChanceBox);
    reply.kept("wheel_of_fortune_opens_in", mainPlayer.chanceBoxOpenningTime);
}

void readSwitches(const Reply& reply)
{
    reply.kept("ab_tests", mainPlayer.abTests);
    // Without the field the constant decides, not false.
    reply.orDefault("gold_packs_sort_desc", mainPlayer.isGoldPacksDescending, Constants.Shop_GoldPacksDescendingOrder);

    // The switches of this group follow the server at every load, and a reply that lacks one
    // resets it.
    reply.cleared("better_enhance_tutorial", mainPlayer.improveEnhanceTutorial);
    reply.cleared("better_gold_pack_multiplier", mainPlayer.betterGoldPackMultiplier);
    reply.cleared("better_gold_pack_ratio", mainPlayer.betterGoldPackRatio);
    reply.cleared("better_gold_pack_ratio_on_price", mainPlayer.betterGoldPackRatioOnPrice);
    reply.cleared("better_league_tutorial", mainPlayer.betterLeagueTutorial);
    reply.cleared("better_quest_tutorial", mainPlayer.betterQuestTutorial);
    reply.cleared("better_restore_button_label", mainPlayer.restoreButtonName);
    reply.cleared("better_tutorial_background", mainPlayer.betterTutorialBackground);
    reply.cleared("better_vitrin_promotion", mainPlayer.betterVitrinPromotion);
    reply.cleared("durable_buildings_name", mainPlayer.durableBuildingsName);
    reply.cleared("rolling_gold", mainPlayer.rollingGold);
    reply.cleared("send_all_tutorial_steps", mainPlayer.sendAllTutorialSteps);
    reply.cleared("show_task_until_levelup", mainPlayer.showTaskUntilLevelUp);
    reply.cleared("unified_gold_icon", mainPlayer.unifiedGoldIcon);

    // From here on a load can switch on but not off: false, null and absent all leave the switch
    // as it was.
    reply.keptAlsoIfFalse("better_choose_deck", mainPlayer.betterChooseDeck);
    reply.keptAlsoIfFalse("better_quest_map", mainPlayer.improveQuestMap);
    reply.keptAlsoIfFalse("better_tutorial_steps", mainPlayer.forceToClickOnBattleButton);
    reply.keptAlsoIfFalse("fall_background", mainPlayer.fallBackground);
    reply.keptAlsoIfFalse("hero_tutorial_at_first", mainPlayer.heroTutorialAtFirst);
    reply.keptAlsoIfFalse("hero_tutorial_at_first_and_selected", mainPlayer.heroTutorialAtFirstAndSelected);
    reply.keptAlsoIfFalse("hero_tutorial_at_first_and_selected_and_animated",
                          mainPlayer.heroTutorialAtFirstAndSelectedWithAnimation);
    reply.keptAlsoIfFalse("hero_tutorial_at_level_four", mainPlayer.heroTutorialAtLevelFour);
    reply.keptAlsoIfFalse("hero_tutorial_at_second_quest", mainPlayer.heroTutorialAfterSecondQuest);
    reply.keptAlsoIfFalse("more_xp", mainPlayer.fasterLevelUp);

    // The level comes from readProgress. `newCards` is only switched on here, while `showNewCards`
    // is judged anew: true at level 3, false at level 4.
    if (reply["better_card_graphic"].boolean()) {
        constexpr int lastLevelWithNewCards = 3;
        mainPlayer.newCards = true;
        mainPlayer.showNewCards = mainPlayer.level <= lastLevelWithNewCards;
    }
}

// The details matter only for a limited mine; one without a limit is "Regular" whatever the other
// switch says.
void logMineAnalyticsEvent()
{
    Analytics::logEvent(!mainPlayer.isMineBuildingLimited         ? "Regular Mine"
                        : mainPlayer.canShowMineExtractionDetails ? "Limited Mine with details"
                                                                  : "Limited Mine");
}

} // namespace

std::optional<Failure> checkLoadReply(const Json& data)
{
    // Tells a missing number from a 0, which integer() alone would not: a gold building of level 0
    // passes, an absent level does not.
    const auto isNumber = [&data](const char* key) { return data[key].asInteger().has_value(); };
    // Nothing can be reckoned from a clock that is before 1970 or thousands of years ahead.
    constexpr Seconds endOfTime = 100'000'000'000;
    // Some fields are needed only because of others. A bank of level 0 passes without a balance,
    // one of level 2 does not; a tribe may be absent, but one that is sent needs its id.
    const bool isWhole = data["now"].int64() > 0 && data["now"].int64() < endOfTime &&
                         isNumber("latest_constants_version") && data["cards"].isArray() &&
                         isNumber("gold_building_level") && isNumber("bank_building_level") &&
                         (data["bank_building_level"].integer() <= 0 || isNumber("bank_account_balance")) &&
                         (!data["tribe"].isObject() || data["tribe"].has("id"));
    return isWhole ? std::nullopt : std::optional(incompleteReply());
}

void parseGameLoadData(const Json& data, const std::string& typedKey, bool isRestore)
{
    const Reply reply(data);
    writeSettings(reply, typedKey);
    readAccount(reply);
    AchievementManager.adoptServerCopy(reply["achievements_blob"], isRestore);

    readNotices(reply);
    readCurrencies(reply);
    readProgress(reply);
    readProfile(reply);
    readAchievements(reply);

    // From here to settleCards the order is fixed: heroes are checked against the new cards, and
    // settling needs cards, buildings and both boosts in place.
    readCards(reply);
    readHeroes(reply);
    readBuildings(reply);
    readTribe(reply);
    readBoost(reply, "xpboost", Boost::Kind::Experience, mainPlayer.xpBoost);
    readBoost(reply, "pwboost", Boost::Kind::Power, mainPlayer.powerBoost);
    settleCards();

    readSchool(reply);
    readShop(reply);
    readAdverts(reply);
    readRewards(reply, isRestore);
    readSwitches(reply);

    // Takes no arguments, so it comes after the readers, when the record is filled.
    startOutsideServices();
    logMineAnalyticsEvent();
}
