#include "server/Battles.h"

#include "core/Endpoints.h"
#include "core/Leagues.h"
#include "rules/Amounts.h"
#include "server/Attack.h"
#include "server/Captcha.h"
#include "server/GoldenHour.h"
#include "server/Inbox.h"
#include "server/Presence.h"

namespace standin {

namespace {

constexpr Seconds hour = 3600;

// The first win of a day takes this part of the gold that the loser carries, the second half as much, and so on.
constexpr std::int64_t lootDivisor = 10;
// Of what a computer player has lost, half is back after this time.
constexpr Seconds regrowthHalfLife = 2 * hour;

constexpr int lossesForShield = 3;
constexpr Seconds shieldTime = 4 * hour;
constexpr int shieldStatus = 4;

// All three are for an even match.
constexpr double xpPerLevel = 14;
constexpr double wonSeeds = 20;
constexpr double lostSeeds = 5;

constexpr int lowestLeague = std::end(League_Info)[-1].Server_League_Id_Max;
constexpr int lowestLeagueBonus = 50;

constexpr int mostRaids = 3;
constexpr Seconds timePerRaid = 8 * hour;

// ---- The loser's side.

// The record isn't saved.
void countLostDefence(Call& call, BattleRecord& record)
{
    if (++record.lostDefences < lossesForShield)
        return;
    record.lostDefences = 0;
    record.shieldedUntil = call.now + shieldTime;
    for (const Account& watcher : peopleOnline(call))
        if (std::ranges::count(BattleRecord::of(call, watcher.id).listed, record.id) > 0)
            call.publish(channelOf(watcher.id),
                         {{"push_message_type", "player_status"}, {"player_id", record.id}, {"status", shieldStatus}});
}

// Gives the gold that the defender has lost, and tells him who has it. His account isn't saved.
std::int64_t rob(Call& call, const Account& attacker, Account& defender)
{
    BattleRecord winner = BattleRecord::of(call, attacker.id);
    const std::int64_t loot = defender.gold / lootDivisor / ++winner.winsByOpponent[defender.id];
    call.database.save(winner);

    defender.gold -= loot;
    BattleRecord loser = BattleRecord::of(call, defender.id);
    if (defender.isComputer)
        loser.stolenGold += loot;
    countLostDefence(call, loser);
    call.database.save(loser);
    leaveMessage(call, defender.id, {.kind = InboxKind::Attack, .name = attacker.name, .second = attacker.id});
    return loot;
}

void regrowGold(Call& call, Seconds since)
{
    const double missingShare = std::exp2(-double(call.now - since) / regrowthHalfLife);
    for (BattleRecord& record : call.database.select<BattleRecord>("WHERE stolen_gold > 0")) {
        const std::int64_t missing = wholeAmount(double(record.stolenGold) * missingShare);
        if (auto player = call.database.find<Account>(record.id)) {
            player->gold += record.stolenGold - missing;
            call.database.save(*player);
        }
        record.stolenGold = missing;
        call.database.save(record);
    }
}

// ---- The attacker's side.

// The defence against the best that the attacker has, so that it doesn't pay to send a weak deck.
double challengeOf(const Call& call, const Account& attacker, const Lineup& defence)
{
    return std::clamp(double(defence.power()) / double(std::max<std::int64_t>(bestAttack(call, attacker).power(), 1)),
                      0.25, 1.5);
}

// Powers multiply as the game goes on, so their number of digits holds the reward back.
std::int64_t xpForWin(const Tuning& tuning, int level, const Lineup& defence, double challenge)
{
    const double digits = std::log(double(defence.power())) / std::log(tuning.Battle_XPDividerLogBase);
    return wholeAmount(std::ceil(level * xpPerLevel * challenge * tuning.Battle_XPRewardMultiplier /
                                 (tuning.Battle_XPDividerOffset + digits)));
}

std::int64_t seedsFor(const Call& call, const Account& account, bool isWon, double challenge)
{
    if (!isWon)
        return -std::min<std::int64_t>(std::lround(lostSeeds / challenge), account.weeklyScore);
    return std::lround(wonSeeds * challenge * (goldenHourLeft(call) > 0 ? call.tuning.BONUS_SCORE_MULTIPLIER : 1));
}

std::int64_t leagueBonus(int leagueId)
{
    const int steps = lowestLeague + 1 - leagueId;
    return lowestLeagueBonus * steps * steps;
}

void scoreForLeague(const Call& call, Account& account, bool isWon, double challenge, Json& reply)
{
    if (account.level < call.tuning.UnlockLevel_League)
        return;
    if (account.leagueId == 0)
        account.leagueId = lowestLeague;
    const std::int64_t seeds = seedsFor(call, account, isWon, challenge);
    account.weeklyScore += seeds;
    account.leagueRank = 1 + call.database.count<Account>("WHERE league_id = ? AND weekly_score > ? AND id != ?",
                                                          account.leagueId, account.weeklyScore, account.id);
    reply.set("score_added", seeds).set("weekly_score", account.weeklyScore);
    reply.set("league_id", account.leagueId).set("league_rank", account.leagueRank);
    if (isWon) {
        const std::int64_t bonus = leagueBonus(account.leagueId);
        reply.set("league_bonus", bonus).set("gold", account.gold += bonus);
    }
}

void describeDefence(const Call& call, const Account& defender, const Lineup& defence, Json& reply)
{
    Json cards = Json::array();
    for (const int id : defence.cardIds) {
        const OwnedCard& card = defender.cards.at(id);
        cards.push(defender.describe(card).set("power", defender.powerOf(call, card)));
    }
    reply.set("opponent_cards", cards).set("def_bonus_power", defence.strength.bonusPower);
    reply.set("defender_combo_info", Json::from(defence.strength.combos));
    if (defence.hero)
        reply.set("defender_hero_benefits_info", Json::from(defence.strength.hero));
}

std::optional<Refusal> checkOpponent(const Call& call, const Account& account, const std::optional<Account>& defender)
{
    if (!call.body.has("opponent_id"))
        return Refusal{ErrorCode::NoOpponentChosen};
    if (!defender)
        return Refusal{ErrorCode::OpponentNotFound};
    if (defender->id == account.id)
        return Refusal{ErrorCode::AttackOnOneself};
    if (std::ranges::count(BattleRecord::of(call, account.id).listed, defender->id) == 0)
        return Refusal{ErrorCode::OpponentOutOfRange};
    if (!areRivals(call, account, *defender))
        return Refusal{ErrorCode::BattleNotPossible};
    if (isShielded(call, defender->id))
        return Refusal{ErrorCode::OpponentShielded};
    if (defender->bestFruits().empty())
        return Refusal{ErrorCode::OpponentHasNoDefence};
    return {};
}

Answer battle(Call& call, Account& account)
{
    auto defender = call.database.find<Account>(call.body["opponent_id"].integer());
    if (const auto refusal = checkOpponent(call, account, defender))
        return *refusal;
    Attack attack(call, account);
    if (const auto refusal = attack.muster())
        return *refusal;

    const Lineup defence = defenceOf(call, *defender);
    const double challenge = challengeOf(call, account, defence);
    const bool isWon = attack.power() >= defence.power();
    Fights::Reward reward;
    if (isWon) {
        reward = {.gold = rob(call, account, *defender),
                  .xp = xpForWin(call.tuning, account.level, defence, challenge)};
        call.database.save(*defender);
    }
    ++(isWon ? account.wonBattles : account.lostBattles);

    Json reply = attack.settle(isWon, reward);
    scoreForLeague(call, account, isWon, challenge, reply);
    describeDefence(call, *defender, defence, reply);
    return reply.set("won_battle_num", account.wonBattles).set("lost_battle_num", account.lostBattles);
}

} // namespace

BattleRecord BattleRecord::of(const Call& call, int playerId)
{
    BattleRecord record = call.database.find<BattleRecord>(playerId).value_or(BattleRecord{.id = playerId});
    if (const Seconds today = call.now / (24 * hour); std::exchange(record.day, today) != today) {
        record.winsByOpponent.clear();
        record.lostDefences = 0;
    }
    return record;
}

bool isShielded(const Call& call, int playerId)
{
    return BattleRecord::of(call, playerId).shieldedUntil > call.now;
}

bool areRivals(const Call& call, const Account& one, const Account& other)
{
    return one.id != other.id && (one.tribeId == 0 || one.tribeId != other.tribeId) &&
           std::min(one.level, other.level) >= call.tuning.UnlockLevel_Battle;
}

void raidWhileAway(Call& call, Account& account)
{
    const Seconds absence = call.now - std::max(account.updatedAt, account.lastLoadAt);
    if (absence < timePerRaid || isOnline(call, account.id) || isShielded(call, account.id))
        return;

    const Lineup defence = defenceOf(call, account);
    std::vector<Account> raiders = playersNear(call, defence);
    std::erase_if(raiders,
                  [&](const Account& raider) { return !raider.isComputer || !areRivals(call, raider, account); });
    call.random.shuffle(raiders);
    for (Account& raider : raiders | std::views::take(std::min<Seconds>(absence / timePerRaid, mostRaids))) {
        if (bestAttack(call, raider).power() < defence.power() || isShielded(call, account.id))
            continue;
        raider.gold += rob(call, raider, account);
        call.database.save(raider);
    }
}

void addBattles(Routes& routes)
{
    routes.post(API_Battle, behindCaptcha(withAccount(battle)));
    routes.habit("regrow stolen gold", hour / 6, regrowGold);
}

} // namespace standin
