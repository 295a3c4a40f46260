/*
 * Sends a fight to the server and turns the reply into a result for the screens and a new state
 * for the player. `newOperation` posts the deck, checks that the reply is complete and lets
 * `apply` fill a copy of the operation, which goes to the success callback. The order within
 * `apply` matters: whatever is measured against the player's old level, quest count or `q` has to
 * be taken before `updatePlayer` overwrites them. The power range shown before a quest is worked
 * out here too.
 */
#include "features/battle/Operation.h"

#include "base/Log.h"
#include "core/Analytics.h"
#include "core/Constants.h"
#include "core/DataManager.h"
#include "core/DesignEvents.h"
#include "core/Endpoints.h"
#include "core/Network.h"
#include "features/battle/QuestManager.h"
#include "features/tutorial/TutorialManager.h"
#include "model/AchievementManager.h"
#include "model/CardUtils.h"
#include "model/Medals.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "rules/Amounts.h"

namespace {

// How far each end of the shown range lies from the true power.
constexpr int narrowestMargin = 10;
constexpr int widestMargin = 20;

// The tutorial's second quest is there to be lost without a hero, and its cards look the part.
constexpr int heroLessonQuest = 2;
constexpr int heroLessonFactor = 5;

constexpr int firstUnreportedLevel = 17;

Json bodyOf(const Operation& operation)
{
    Json body{{"cards", Json::from(operation.cardIds()).dump()}, {"check", mainPlayer.check()}};
    // The id of a hero picked in `DeckPicker` is already among the cards; this field tells which
    // of them he is.
    if (operation.heroId)
        body.set("hero_id", *operation.heroId);
    if (!operation.isQuest()) {
        body.set("opponent_id", operation.defender.id);
        if (operation.defender.attacksInToday)
            body.set("attacks_in_today", *operation.defender.attacksInToday);
    }
    return body;
}

// Asked before anything is changed, so a reply that fails here leaves the player as he was. A
// quest has no opposing player, hence no demand for his cards.
bool isComplete(const Operation& operation, const Json& data)
{
    return data.hasAll({"gold", "outcome", "level", "rank", "xp", "attack_cards", "xp_added", "gold_added"}) &&
           (operation.isQuest() || data.has("opponent_cards"));
}

void readResult(Operation& operation, const Json& data)
{
    Fields read = Fields::reading(data);
    read("outcome", operation.outcome);
    read("gold_added", operation.goldGain);
    read("xp_added", operation.xpGain);
    read("score_added", operation.scoreAdded);
    read("league_bonus", operation.leagueBonus);
    read("gift_potion", operation.giftPotion);
    read("gift_nectar", operation.giftNectar);
    read("boss_mode", operation.isBoss);
    read("attacker_combo_info", operation.attackerComboCardData);
    read("defender_combo_info", operation.defenderComboCardData);
    read("attacker_hero_benefits_info", operation.attackerHeroData);
    read("defender_hero_benefits_info", operation.defenderHeroData);
    operation.attackBonusPower = wholeAmount(data["attack_bonus_power"].number());
    operation.defenceBonusPower = wholeAmount(data["def_bonus_power"].number());
    // On a quest this field may be absent, since `isComplete` asks for it in battles only.
    operation.defendingCards = readUserCards(data["opponent_cards"]);
    // Has to be read before `updatePlayer` raises the level: a reply of 6 for a player still at 5
    // gives 1, but afterwards the difference would be 0.
    operation.levelChange = data["level"].integer(mainPlayer.level) - mainPlayer.level;
    if (data.has("won_by_chance"))
        log1("Won by chance:", data["won_by_chance"].dump());
}

void updatePlayer(const Json& data)
{
    Fields read = Fields::reading(data);
    read("gold", mainPlayer.gold);
    read("nectar", mainPlayer.nectar);
    read("potion_number", mainPlayer.potionAmount);
    read("xp", mainPlayer.xp);
    mainPlayer.reachLevel(data["level"].integer(mainPlayer.level));
    read("rank", mainPlayer.rank);
    read("weekly_score", mainPlayer.weeklyScore);
    read("league_rank", mainPlayer.leagueRank);
    read("total_quests", mainPlayer.totalQuests);
    read("won_battle_num", mainPlayer.wonBattleNum);
    read("lost_battle_num", mainPlayer.lostBattleNum);
    read("potion_price", mainPlayer.potionPrice);
    read("nectar_price", mainPlayer.nectarPrice);
    read("purchase_deposits_to_bank", mainPlayer.depositsPurchaseToBank);
    // An id of 0 keeps the league that the player is in.
    if (const int leagueId = data["league_id"].integer())
        mainPlayer.leagueId = leagueId;
    if (mainPlayer.tribe) {
        read("tribe_rank", mainPlayer.tribe->rank);
        read("tribe_gold", mainPlayer.tribe->gold);
    }
    addToMedals(data["medals"]);

    if (!data.has("q"))
        errorLog("Operation response did not include q, main player q set to zero");
    // `q` and `totalQuests` both feed `getQuestPower()`, so from here on it answers for the state
    // after the fight.
    mainPlayer.q = data["q"].int64();
}

// Says whether the player didn't know it.
bool learnCombo(int id)
{
    std::vector<int>& known = mainPlayer.availableIdsOfComboSet;
    const bool isNew = std::ranges::count(known, id) == 0;
    if (isNew)
        known.push_back(id);
    return isNew;
}

// Gives back the card as `addCard` returns it, not as it was parsed, and nothing if the record
// isn't an object or can't be read as a card.
std::optional<UserCard> receiveCard(const Json& record)
{
    const auto card = record.isObject() ? UserCard::fromRecord(record) : std::nullopt;
    return card ? std::optional(mainPlayer.addCard(*card)) : std::nullopt;
}

void updateCards(Operation& operation, const Json& data)
{
    mainPlayer.restCards(data["attack_cards"]);

    // The played combos go before the full list, because `learnCombo` says true only the first
    // time. With 1 and 2 known, 2 and 3 played and a list of 1, 2 and 3, the count is 1; with the
    // list first it would be 0.
    for (const Fights::PlayedCombo& combo : operation.attackerComboCardData)
        operation.newComboCount += learnCombo(combo.id) ? 1 : 0;
    for (const int id : data["available_combo_id_set"].as<std::vector<int>>())
        learnCombo(id);

    operation.giftCard = receiveCard(data["gift_card"]);
    // Stays empty if no required card arrives, and then replaces an id stored earlier. If several
    // arrive, the last one received counts.
    Json tutorialCardId;
    for (const Json& record : data["tutorial_required_cards"].items())
        if (const auto card = receiveCard(record))
            tutorialCardId = card->id;
    if (tutorialCardId != settings[Setting::tutorialRequiredCardID])
        settings.saveSetting(Setting::tutorialRequiredCardID, tutorialCardId);
}

// Needs the level already updated, and reports only the one reached: a jump from 4 to 6 sends
// "lvl_6" but nothing for 5. The analytics event ends with level 16.
void reportLevel()
{
    const int level = mainPlayer.level;
    sendDesignEvent(concat("lvl_", level), "level", level);
    if (level == 5 || level == 10)
        sendDesignEvent(concat("reached_level_", level), "level", level);
    if (level < firstUnreportedLevel)
        Analytics::logEvent(concat("Reached level ", level),
                            {{"TutorialVersion", DataManager.moduleVersion("TutorialData")}});
}

// Here and not in the outcome, which a player who is called away never sees.
void countAchievements(const Operation& operation)
{
    constexpr int tribeShare = 5;
    if (operation.levelChange > 0) {
        AchievementManager.checkColletionAchievements();
        AchievementManager.checkSecretAchievements();
        AchievementManager.checkLevelAchievement();
    }
    // A lost fight can still raise the level, so the checks above come before this exit.
    if (!operation.outcome)
        return;
    AchievementManager.goldCollectedForTribe(operation.goldGain / tribeShare);
    operation.isQuest() ? AchievementManager.wonQuest() : AchievementManager.wonBattle();
}

// The server may have reasons of its own, such as luck, that the cards don't show.
std::int64_t powerToReplay(const Operation& operation)
{
    // The quest power that this attack would exactly meet once the defender's bonus is taken off.
    // An attack of 500 against a bonus of 50 gives 450.
    const std::int64_t evenMatch = std::max<std::int64_t>(operation.attackPower() - operation.defenceBonusPower, 0);
    // A win must look like one, so the quest's power is lowered if need be: with an even match of
    // 450, 600 becomes 450 and 400 stays.
    if (operation.outcome)
        return std::min(operation.questPower, evenMatch);
    // Relies on `nextQuest`, which `apply` sets just before the call.
    const bool isHeroLesson = mainPlayer.heroTutorialAfterSecondQuest &&
                              mainPlayer.level < Constants.UnlockLevel_Hero && operation.nextQuest == heroLessonQuest;
    // A defeat needs at least one point more than the even match: at 450, a quest of 400 is shown
    // as 451. In the hero lesson a quest of 300 is first raised to 1500.
    return std::max(operation.questPower * (isHeroLesson ? heroLessonFactor : 1), evenMatch + 1);
}

void apply(Operation& operation, const Json& data)
{
    // What the reply is about to replace.
    if (operation.isQuest()) {
        operation.quest = mainPlayer.totalQuests;
        operation.isBoss = Operation::isBossQuest();
        // Only the ends of the range are rolled, so `realPower` doesn't depend on the margins the
        // player has been shown.
        operation.questPower = Operation::getQuestPower().realPower;
    }
    readResult(operation, data);
    updatePlayer(data);
    updateCards(operation, data);
    if (operation.levelChange > 0) {
        reportLevel();
        TutorialManager::unlockLiveBattles();
    }
    // Comes after the level and the cards are updated, so that the checks see the new state.
    countAchievements(operation);

    if (operation.isQuest()) {
        operation.nextQuest = mainPlayer.totalQuests;
        operation.questPower = powerToReplay(operation);
        questManager.updateQuestMap(operation);
    } else {
        operation.opponentName = operation.defender.name;
        if (operation.outcome)
            Opponents::setAttacksInTodayForOpponent(operation.defender.id);
    }
}

} // namespace

std::vector<int> Operation::cardIds() const
{
    return CardUtils::idsOf(attackingCards);
}

std::int64_t Operation::attackPower() const
{
    // Holds final powers, not increases, and the hero's entries overwrite those of the combos.
    // Take cards of 100 and 200 and a bonus of 20: if a combo raises the first to 150 and the hero
    // to 180, the total is 20 + 180 + 200 = 400.
    std::map<int, std::int64_t> raised;
    for (const Fights::PlayedCombo& combo : attackerComboCardData)
        for (const Fights::RaisedCard& card : combo.cards)
            raised[card.id] = card.power;
    if (attackerHeroData)
        for (const Fights::RaisedCard& card : attackerHeroData->affectedCardsInfo)
            raised[card.id] = card.power;

    double total = double(attackBonusPower);
    for (const auto& [id, card] : attackingCards)
        total += double(raised.contains(id) ? raised[id] : card.power);
    return wholeAmount(total);
}

void Operation::newOperation(std::function<void(const Operation&)> onSuccess, FailureCallback onFailure) const
{
    Analytics::logEvent("Operation Initiated", {{"type", isQuest() ? "quest" : "battle"}});
    // Captures a copy, as the reply comes later and the operation that was sent may be gone by
    // then.
    const auto take = [sent = *this, onSuccess, onFailure](const Json& data) {
        if (!isComplete(sent, data)) {
            log("Network error! The response did not contain proper values:", data.dump());
            return callIfSet(onFailure, incompleteReply());
        }
        Operation result = sent;
        apply(result, data);
        callIfSet(onSuccess, result);
    };
    // The list that has offered this opponent would offer him again.
    const auto fail = [isBattle = !isQuest(), onFailure](const Failure& failure) {
        if (isBattle)
            opponents.clearCachedBattleOpponents();
        callIfSet(onFailure, failure);
    };
    network.request(
        {.path = isQuest() ? API_Quest : API_Battle, .body = bodyOf(*this), .onFailure = fail, .onReply = take});
}

bool Operation::isBossQuest()
{
    return Quests::isBoss(Constants, mainPlayer.totalQuests);
}

QuestPower Operation::getQuestPower()
{
    // The margins are absolute amounts taken off and added before scaling, and each end has its
    // own roll, so the true power is seldom the exact middle. A base of 100 with rolls of 12 and
    // 18 gives 88 to 118; a base of 5 gives a lower end of 0. Another call rolls again, so a range
    // that should stay on screen must be kept.
    const std::int64_t base = Quests::basePower(Constants, mainPlayer.level, mainPlayer.q);
    const auto scaled = [](std::int64_t power) { return Quests::scaledFor(Constants, mainPlayer.totalQuests, power); };
    const auto margin = [] { return dice.between(narrowestMargin, widestMargin); };
    return {.realPower = scaled(base),
            .minPower = scaled(std::max<std::int64_t>(base - margin(), 0)),
            .maxPower = scaled(base + margin())};
}
