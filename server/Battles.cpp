/*
 * Settles attacks of one player on another by comparing the power of two lineups, and moves gold,
 * experience and league seeds accordingly. A win is counted before the loser is robbed, because
 * loot and league bonus are divided by that count. Daily counts, shields and stolen gold lie in
 * BattleRecord, which the steps load and save on their own, so a copy must not be held across a
 * step that saves the same record. Computer players who raid somebody in his absence use the same
 * steps, and a repeated task gives them back what they have lost themselves.
 */
#include "server/Battles.h"

#include "core/Endpoints.h"
#include "core/Tuning.h"
#include "rules/Amounts.h"
#include "server/Attack.h"
#include "server/Captcha.h"
#include "server/GoldenHour.h"
#include "server/Inbox.h"
#include "server/Leagues.h"
#include "server/Presence.h"

namespace standin {

namespace {

// The first win of a day takes this part of the gold that the loser carries, the second half as much, and so on.
constexpr std::int64_t lootDivisor = 10;
// But never more than this times the square of his level. So whoever saves for something dear keeps most of it, and two
// people who rob each other in turn don't multiply a fortune by their blessings and the golden hour.
constexpr std::int64_t mostLoot = 40;
// Of what a computer player has lost, half is back after this time.
constexpr Seconds regrowthHalfLife = 2 * hour;

constexpr int lossesForShield = 3;
constexpr Seconds shieldTime = 4 * hour;

// All three are for an even match.
constexpr double xpPerLevel = 14;
constexpr double wonSeeds = 20;
constexpr double lostSeeds = 5;

constexpr int mostRaids = 3;
constexpr Seconds timePerRaid = 8 * hour;

// ---- The loser's side.

// The record isn't saved.
void countLostDefence(Call& call, BattleRecord& record)
{
    // The third lost defence of a day brings the shield and starts the count again, so three more
    // are needed for the next one.
    if (++record.lostDefences < lossesForShield)
        return;
    record.lostDefences = 0;
    record.shieldedUntil = call.now + shieldTime;
    // The status is handed over outright, for the record with the new shield isn't in the database
    // yet.
    tellRivals(call, record.id, shieldStatus);
}

// Gives the gold that the defender has lost, and tells him who has it. His account isn't saved.
std::int64_t rob(Call& call, const Account& attacker, Account& defender, int wins)
{
    // This has to come before the record is loaded below. For a computer player takeLoot() saves
    // the stolen gold in that same record, and an older copy would wipe it out again.
    const std::int64_t loot = takeLoot(call, defender, wins);
    BattleRecord loser = BattleRecord::of(call, defender.id);
    countLostDefence(call, loser);
    call.database.save(loser);
    leaveMessage(call, defender.id, {.kind = InboxKind::Attack, .name = attacker.name, .second = attacker.id});
    return loot;
}

void regrowGold(Call& call, Seconds since)
{
    // The share depends on the time that has passed. After ten minutes, a twelfth of the
    // half-life, about 94% is still missing: of 1000 stolen, some 56 come back. Two runs an hour
    // apart do the same as one after two hours, but for rounding.
    const double missingShare = std::exp2(-double(call.now - since) / regrowthHalfLife);
    for (BattleRecord& record : call.database.select<BattleRecord>("WHERE stolen_gold > 0")) {
        const std::int64_t missing = wholeAmount(double(record.stolenGold) * missingShare);
        if (auto player = call.database.find<Account>(record.id)) {
            player->gold += record.stolenGold - missing;
            call.database.save(*player);
        }
        // This happens even if the account is gone, so that the record shrinks instead of being
        // picked up unchanged in each run.
        record.stolenGold = missing;
        call.database.save(record);
    }
}

// ---- The attacker's side.

std::int64_t seedsFor(const Call& call, const Account& account, bool isWon, double challenge)
{
    // A defeat by a weak rival costs more: 20 seeds at a challenge of 0.25, but 3 at 1.5. The
    // weekly score limits the loss, so it can't fall below 0.
    if (!isWon)
        return -std::min<std::int64_t>(std::lround(lostSeeds / challenge), account.weeklyScore);
    // Outside the golden hour a win brings from 5 seeds, at a challenge of 0.25, to 30 at 1.5.
    return std::lround(wonSeeds * challenge * (goldenHourLeft(call) > 0 ? call.tuning.BONUS_SCORE_MULTIPLIER : 1));
}

void describeLeague(const Call& call, const Account& account, const LeagueGain& gain, Json& reply)
{
    reply.set("score_added", gain.seeds).set("weekly_score", account.weeklyScore);
    reply.set("league_id", account.leagueId).set("league_rank", account.leagueRank(call));
    // The bonus is paid after attack.settle() has made the reply, so the gold is set here once
    // more.
    if (gain.bonus > 0)
        reply.set("league_bonus", gain.bonus).set("gold", account.gold);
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

Answer battle(Call& call, Account& account)
{
    auto defender = call.database.find<Account>(call.body["opponent_id"].integer());
    // The code below uses `defender` without a test of its own, because this check refuses when
    // there is none.
    if (const auto refusal = checkOpponent(call, account, defender))
        return *refusal;
    Attack attack(call, account);
    if (const auto refusal = attack.muster())
        return *refusal;

    const Lineup defence = defenceOf(call, *defender);
    const double challenge = challengeOf(call, account, defence.power());
    // A tie goes to the attacker.
    const bool isWon = attack.power() >= defence.power();
    // 0 stands for a defeat, and scoreForLeague() reads it that way. rob() divides by the count
    // and is therefore called for a win only.
    const int wins = isWon ? countWin(call, account.id, defender->id) : 0;
    Fights::Reward reward;
    if (isWon) {
        reward = {.gold = rob(call, account, *defender, wins),
                  .xp = xpForWin(call.tuning, account.level, defence.power(), challenge)};
        // rob() has only changed this copy. After a failed attack there is nothing to save, since
        // the defender then gains and loses nothing.
        call.database.save(*defender);
        // The inbox tells who it was. This only keeps his game's figure true.
        call.publish(channelOf(defender->id),
                     {{"push_message_type", "system_message"}, {"player_gold", defender->gold}});
    }
    ++(isWon ? account.wonBattles : account.lostBattles);

    Json reply = attack.settle(isWon, reward);
    if (const auto gain = scoreForLeague(call, account, wins, challenge))
        describeLeague(call, account, *gain, reply);
    describeDefence(call, *defender, defence, reply);
    return reply.set("won_battle_num", account.wonBattles).set("lost_battle_num", account.lostBattles);
}

} // namespace

BattleRecord BattleRecord::of(const Call& call, int playerId)
{
    // Somebody without a record gets an empty one. On a new day the two counts are cleared, while
    // list, shield and stolen gold stay. Nothing is saved here, so mere questions can use it too.
    // The constant needs its `::`, because the member `day` hides it.
    BattleRecord record = call.database.find<BattleRecord>(playerId).value_or(BattleRecord{.id = playerId});
    if (const Seconds today = call.now / ::day; std::exchange(record.day, today) != today) {
        record.winsByOpponent.clear();
        record.lostDefences = 0;
    }
    return record;
}

void tellRivals(Call& call, int playerId, int status)
{
    for (const Account& watcher : peopleOnline(call))
        if (std::ranges::count(BattleRecord::of(call, watcher.id).listed, playerId) > 0)
            call.publish(channelOf(watcher.id),
                         {{"push_message_type", "player_status"}, {"player_id", playerId}, {"status", status}});
}

void tellRivals(Call& call, const Account& account)
{
    tellRivals(call, account.id, statusForRivals(call, account));
}

std::optional<Refusal> checkOpponent(const Call& call, const Account& attacker, const std::optional<Account>& defender)
{
    // The order matters: the account may be looked at only once it is known to exist. Somebody who
    // has no list yet can attack nobody.
    if (!call.body.has("opponent_id"))
        return Refusal{ErrorCode::NoOpponentChosen};
    if (!defender)
        return Refusal{ErrorCode::OpponentNotFound};
    if (defender->id == attacker.id)
        return Refusal{ErrorCode::AttackOnOneself};
    if (std::ranges::count(BattleRecord::of(call, attacker.id).listed, defender->id) == 0)
        return Refusal{ErrorCode::OpponentOutOfRange};
    if (!areRivals(call, attacker, *defender))
        return Refusal{ErrorCode::BattleNotPossible};
    if (isShielded(call, defender->id))
        return Refusal{ErrorCode::OpponentShielded};
    if (defender->bestFruits().empty())
        return Refusal{ErrorCode::OpponentHasNoDefence};
    return {};
}

int countWin(Call& call, int winnerId, int loserId)
{
    BattleRecord winner = BattleRecord::of(call, winnerId);
    // A new opponent starts at 0 in the map, so the result is at least 1 and can be divided by.
    const int wins = ++winner.winsByOpponent[loserId];
    call.database.save(winner);
    return wins;
}

std::int64_t takeLoot(Call& call, Account& loser, int wins)
{
    // At level 10 with 100000 gold, a tenth would be 10000, but the limit is 40 * 100 = 4000. The
    // first win takes 4000, the second 2000, the third 1333. `wins` must be at least 1.
    const std::int64_t loot = std::min(loser.gold / lootDivisor, mostLoot * loser.level * loser.level) / wins;
    loser.gold -= loot;
    // Only computer players have their loss noted, and regrowGold() pays it back from there. A
    // person's gold is gone.
    if (loser.isComputer) {
        BattleRecord record = BattleRecord::of(call, loser.id);
        record.stolenGold += loot;
        call.database.save(record);
    }
    return loot;
}

double challengeOf(const Call& call, const Account& account, std::int64_t rivalPower)
{
    // Against a best attack of 1000, a rival of 500 gives 0.5, and one of 3000 stops at 1.5. The
    // lower bound of 1 keeps a player without any power from causing a division by zero.
    return std::clamp(double(rivalPower) / double(std::max<std::int64_t>(bestAttack(call, account).power(), 1)), 0.25,
                      1.5);
}

std::int64_t xpForWin(const Tuning& tuning, int level, std::int64_t rivalPower, double challenge)
{
    // Powers multiply as the game goes on, so their number of digits holds the reward back.
    const double digits =
        std::log(double(std::max<std::int64_t>(rivalPower, 1))) / std::log(tuning.Battle_XPDividerLogBase);
    return wholeAmount(std::ceil(Fights::experienceLevel(level) * xpPerLevel * challenge *
                                 tuning.Battle_XPRewardMultiplier / (tuning.Battle_XPDividerOffset + digits)));
}

std::optional<LeagueGain> scoreForLeague(const Call& call, Account& account, int wins, double challenge)
{
    if (account.leagueId == 0)
        return {};
    // The seeds are reckoned before the score changes, since a loss is limited by the old score.
    // The bonus shrinks with repeated wins over the same player, like the loot.
    const LeagueGain gain{.seeds = seedsFor(call, account, wins > 0, challenge),
                          .bonus = wins > 0 ? leagueBonus(account.leagueId) / wins : 0};
    account.gold += gain.bonus;
    account.weeklyScore += gain.seeds;
    // The tribe's seeds move by the same number, so a member's defeat costs it seeds too.
    addTribeSeeds(call, account.tribeId, gain.seeds);
    return gain;
}

bool isShielded(const Call& call, int playerId)
{
    return BattleRecord::of(call, playerId).shieldedUntil > call.now;
}

bool areRivals(const Call& call, const Account& one, const Account& other)
{
    // A tribe id of 0 means no tribe, so two players without one aren't taken for mates. The lower
    // of the two levels has to reach the one that unlocks battles.
    return one.id != other.id && (one.tribeId == 0 || one.tribeId != other.tribeId) &&
           std::min(one.level, other.level) >= call.tuning.UnlockLevel_Battle;
}

void raidWhileAway(Call& call, Account& account)
{
    // Counts from the later of his last change and his last load. 20 hours allow two raids, and
    // anything from a day on allows three.
    const Seconds absence = call.now - std::max(account.updatedAt, account.lastLoadAt);
    if (absence < timePerRaid || isOnline(call, account.id) || isShielded(call, account.id))
        return;

    const Lineup defence = defenceOf(call, account);
    std::vector<Account> raiders = playersNear(call, defence);
    std::erase_if(raiders,
                  [&](const Account& raider) { return !raider.isComputer || !areRivals(call, raider, account); });
    call.random.shuffle(raiders);
    for (Account& raider : raiders | std::views::take(std::min<Seconds>(absence / timePerRaid, mostRaids))) {
        // The shield is asked for in each round, because a raid just before may have raised it. A
        // raider who is too weak or comes too late still uses up one of the raids.
        if (bestAttack(call, raider).power() < defence.power() || isShielded(call, account.id))
            continue;
        // Wins are counted for each raider apart, so a second raider takes a full share again, of
        // what the first has left.
        raider.gold += rob(call, raider, account, countWin(call, raider.id, account.id));
        call.database.save(raider);
    }
}

void addBattles(Routes& routes)
{
    routes.post(API_Battle, behindCaptcha(withAccount(battle)));
    routes.habit("regrow stolen gold", hour / 6, regrowGold);
}

} // namespace standin
