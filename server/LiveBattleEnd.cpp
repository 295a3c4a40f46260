// What comes of a live battle.
#include "base/Strings.h"
#include "server/Attack.h"
#include "server/Battles.h"
#include "server/LiveBattles.h"
#include "server/Medals.h"

namespace standin {

namespace {

// It takes longer than other battles, and teaches more.
constexpr std::int64_t xpFactor = 2;
// Each helper on the winner's side gets this part of the main player's gold, and of the experience.
constexpr std::int64_t helpersShareOfGold = 4;
// Both shares are divisors of whole numbers, so the rest is dropped: 15 experience leave a helper
// 7.
constexpr std::int64_t helpersShareOfXp = 2;

// What it has brought somebody, or taken from him.
struct Share {
    // Below 0 for a main player who has been looted.
    std::int64_t gold = 0;
    std::int64_t xp = 0;
    std::int64_t seeds = 0;
    std::int64_t blessing = 0;
    // Stays null without a gift, and is then left out of the message.
    Json gift{};
};

// Pays out one finished battle and describes the outcome. `payAll` has to run before `describe`,
// which reads the shares and the saved accounts. In between, loot, wins and league bonus are kept
// here, because one fighter's payment depends on another's.
class Settlement {
public:
    // A tie goes to the attacker: 500 against 500 is a won attack. `isAttackWon_` has to be
    // declared before `winner_` and `loser_`, since members are initialised in the order of their
    // declaration.
    Settlement(Call& call, LiveBattleRecord& battle)
        : call_(call), battle_(battle),
          isAttackWon_(battle.powerOfTeam(battle.attacker().id) >= battle.powerOfTeam(battle.defender().id)),
          winner_(isAttackWon_ ? battle.attacker() : battle.defender()),
          loser_(isAttackWon_ ? battle.defender() : battle.attacker())
    {}

    // The loot is taken before anybody is paid, as the winning side's gold is made of it. The
    // fighters are then paid in the order of the list, so a main player has to stand before his
    // helpers there, or their part would lack his league bonus.
    void payAll()
    {
        // Counts even if one of the two has stayed away. The number goes into both the loot and
        // the league's score.
        wins_ = countWin(call_, winner_.id, loser_.id);
        // Whoever has stayed away neither wins gold nor loses it.
        if (winner_.isHere() && loser_.isHere())
            change(loser_.id, [this](Account& loser) { loot_ = takeLoot(call_, loser, wins_); });
        for (LiveFighter& fighter : battle_.fighters)
            change(fighter.id, [&](Account& account) { pay(fighter, account); });
    }

    Json describe() const
    {
        Json entries = Json::object();
        for (const LiveFighter& fighter : battle_.fighters)
            entries.set(toText(fighter.id), describe(fighter));
        return {{"push_message_type", "battle_finished"},
                {"id", battle_.id},
                {"players_info", entries},
                {"result", describeTeams()}};
    }

private:
    // Loads the account, lets the work change it and saves it at once, so the next step finds the
    // new state in the database. Two calls for the same player therefore add up. Without an
    // account nothing happens.
    void change(int playerId, const std::function<void(Account&)>& work)
    {
        if (auto account = call_.database.find<Account>(playerId)) {
            work(*account);
            call_.database.save(*account);
        }
    }

    // Settles one fighter, and the order matters: `payWinner` assigns the share's gold, and the
    // league's bonus is added to it afterwards. The other way round the bonus would vanish from
    // the message.
    void pay(LiveFighter& fighter, Account& account)
    {
        // This also makes an entry for somebody who gets nothing, which `describe` relies on when
        // it looks him up.
        Share& share = shares_[fighter.id];
        const bool isWinner = fighter.teamId == winner_.id;
        const std::int64_t rivals = battle_.powerOfTeam(isWinner ? loser_.id : winner_.id);
        const double challenge = challengeOf(call_, account, rivals);
        // Here the loss is just noted for the message. The gold itself left the account in
        // `payAll`.
        if (!isWinner && fighter.isMain())
            share.gold = -loot_;
        if (isWinner && fighter.isHere())
            payWinner(fighter, account, xpFactor * xpForWin(call_.tuning, account.level, rivals, challenge), share);
        // A main player who loses is scored even if he stayed away, with 0 wins. One who wins has
        // to be here for it, and helpers have no part in the league's score.
        if (fighter.isMain() && (fighter.isHere() || !isWinner))
            if (const auto gain = scoreForLeague(call_, account, isWinner ? wins_ : 0, challenge)) {
                share.seeds = gain->seeds;
                share.gold += gain->bonus;
                bonus_ += gain->bonus;
            }
        if (!fighter.isHere())
            return;
        // Won and lost battles count for the main players, live battles also for the helpers. The
        // medals come after that, so they see this battle counted.
        if (fighter.isMain())
            ++(isWinner ? account.wonBattles : account.lostBattles);
        ++account.liveBattles;
        fighter.medals = awardMedals(call_, account);
    }

    // The main player's reward isn't lessened by his helpers. With a loot of 100, a league bonus
    // of 60 and 30 experience he is paid 100 and 30 here, and a helper of the same experience 40
    // and 15. The main player's own 60 are noted in `pay`.
    void payWinner(const LiveFighter& fighter, Account& account, std::int64_t xp, Share& share)
    {
        const Fights::Reward reward = fighter.isMain() ? Fights::Reward{.gold = loot_, .xp = xp}
                                                       : Fights::Reward{.gold = (loot_ + bonus_) / helpersShareOfGold,
                                                                        .xp = xp / helpersShareOfXp};
        // The qualified name is needed, as the member `pay` hides the free function. The share is
        // filled from what it returns, not from the reward that went in.
        const Gain gain = standin::pay(call_, account, reward, blessingOf(fighter, account));
        share.gold = gain.gold;
        share.xp = gain.xp;
        share.blessing = gain.goldBenefit;
        if (gain.gift)
            share.gift = account.describe(*gain.gift);
    }

    // The hero's attributes count towards the gold if his card was played in the hero round, the
    // account still has it and the blessing was used. Otherwise they are the default ones.
    HeroAttributes blessingOf(const LiveFighter& fighter, const Account& account) const
    {
        const auto* hero = fighter.cardOfRound(LiveBattles::heroRound);
        const OwnedCard* card = hero ? findRow(account.cards, hero->id()) : nullptr;
        const bool isBlessed = card && fighter.ability(LiveFighter::Ability::Type::blessing);
        return isBlessed ? heroAttributes(call_, account, *card).value_or(HeroAttributes()) : HeroAttributes();
    }

    Json describe(const LiveFighter& fighter) const
    {
        const Share& share = shares_.at(fighter.id);
        // Loaded anew, so the standing includes all payments, also those made after this fighter's
        // own. Without an account the figures of an empty one are shown.
        Json entry = describeStanding(call_, call_.database.find<Account>(fighter.id).value_or(Account()));
        entry.set("id", fighter.id).set("name", fighter.name).set("owner_team_id", fighter.teamId);
        entry.set("is_ignored", !fighter.isHere()).set("power", fighter.power());
        entry.set("added_gold", share.gold).set("added_xp", share.xp);
        if (!share.gift.isNull())
            entry.set("gift_card", share.gift);
        if (!fighter.abilities.empty())
            entry.set("hero_benefits_info", {{"power_benefit", fighter.benefit("power_benefit")},
                                             {"cooldown_benefit", fighter.benefit("cooldown_benefit")},
                                             {"gold_benefit", share.blessing}});
        return entry;
    }

    // The scores are the two main players' seeds. A side without a tribe gets an empty name and no
    // rank.
    Json describeTeams() const
    {
        Json result{{"winner_id", winner_.id},
                    {"loser_id", loser_.id},
                    {"winner_added_score", shares_.at(winner_.id).seeds},
                    {"loser_added_score", shares_.at(loser_.id).seeds}};
        for (const LiveFighter* leader : {&winner_, &loser_}) {
            const std::string side = leader == &winner_ ? "winner" : "loser";
            const auto tribe = call_.database.find<TribeRecord>(leader->tribeId);
            result.set(side + "_tribe_name", tribe ? tribe->name : "");
            if (tribe)
                result.set(side + "_tribe_rank", tribe->rank(call_.database));
        }
        return result;
    }

    Call& call_;
    LiveBattleRecord& battle_;
    const bool isAttackWon_;
    // Both refer to fighters within the battle, so its list must not grow or shrink while this
    // object is in use.
    const LiveFighter& winner_;
    const LiveFighter& loser_;
    // The winner's over the loser on this day.
    int wins_ = 0;
    // Stays 0 if one of the main players was away, and then the loser's share shows no loss
    // either.
    std::int64_t loot_ = 0;
    // The league's, which the main player has got before his helpers are paid.
    std::int64_t bonus_ = 0;
    std::map<int, Share> shares_;
};

} // namespace

// The figures of an account as they stand now. They go into the stored result and once more into
// each message that carries it. Without a league the rank is an empty text, not 0.
Json describeStanding(const Call& call, const Account& account)
{
    Json standing{{"gold", account.gold},
                  {"xp", account.xp},
                  {"level", account.level},
                  {"rank", account.rank(call)},
                  {"league_rank", account.leagueId == 0 ? Json("") : Json(account.leagueRank(call))},
                  {"won_battle_num", account.wonBattles},
                  {"lost_battle_num", account.lostBattles}};
    if (const auto tribe = account.tribe(call))
        standing.set("tribe_rank", tribe->rank(call.database));
    return standing;
}

// The result has to be in the battle before `tellResult` sends it. Saving comes after that,
// because payment has set the fighters' medals and sending marks who knows the result; an earlier
// save would lose those marks.
void settle(Call& call, LiveBattleRecord& battle)
{
    Settlement settlement(call, battle);
    settlement.payAll();
    battle.result = settlement.describe();
    planFarewells(call, battle);
    tellResult(call, battle);
    call.database.save(battle);
    for (const LiveFighter& fighter : battle.fighters)
        if (const auto account = call.database.find<Account>(fighter.id); account && fighter.isHere())
            tellRivals(call, *account);
}

} // namespace standin
