/*
 * Settles what a fight costs the player who starts it and what it brings him. A request's deck
 * goes through muster, which refuses it or lines it up; settle then works on that same lineup, so
 * muster must have succeeded first. It spends potion, rests the cards, pays the reward and gathers
 * the reply on the way, and each step relies on what the earlier ones have left in the account.
 */
#include "server/Attack.h"

#include "core/Tuning.h"
#include "rules/Amounts.h"
#include "rules/Rewards.h"
#include "server/Catalogue.h"
#include "server/GoldenHour.h"
#include "server/Leagues.h"
#include "server/Medals.h"
#include "server/Tutorial.h"

namespace standin {

namespace {

// A client's clock may be this far ahead of ours.
constexpr Seconds restGrace = 2;
// The tribe gets so much of the gold as well, and of the experience as its score.
constexpr double tribeShare = 0.2;
constexpr double tribeScoreShare = 0.1;

// Some regular fruit, of a level that keeps up with the quests.
const BaseCard& levelUpGift(Call& call, int playerLevel)
{
    // A kind that can't reach the wanted level counts at its own highest: if 5 is wanted, a kind
    // whose maxLevel is 3 qualifies with its card of rarity 3.
    std::vector<const BaseCard*> kinds;
    for (const auto& [id, kind] : catalogue().baseCards)
        if (catalogue().categoryOf(kind) == FruitCategory::Regular &&
            kind.rarity == std::min(Fights::giftRarity(playerLevel), kind.maxLevel))
            kinds.push_back(&kind);
    return *call.random.pick(kinds);
}

} // namespace

Seconds restBeforeFight(const Call& call, const Account& account, const OwnedCard& card)
{
    // The grace only decides whether there is a rest at all and is never subtracted: 2 seconds
    // left give 0, but 3 give 3.
    const Seconds rest = account.cooldownOf(call, card);
    return rest > restGrace ? rest : 0;
}

Account rested(const Call& call, const Account& account)
{
    // Cards are struck from a copy, while their rest is measured on the untouched account.
    Account ready = account;
    std::erase_if(ready.cards, [&](const auto& entry) { return restBeforeFight(call, account, entry.second) > 0; });
    return ready;
}

Lineup readyAttack(const Call& call, const Account& account)
{
    // One rested fruit is enough for all resting cards to be left out, a hero among them. With
    // none, the lineup is drawn from the whole account, so it may hold cards that can't be sent
    // yet.
    const Account ready = rested(call, account);
    return bestAttack(call, ready.bestFruits().empty() ? account : ready);
}

Seconds shortenRest(const Call& call, const Account& account, OwnedCard& card, const HeroAttributes& hero)
{
    // A shorter rest is one that began earlier.
    const Seconds saved = Fights::cooldownBenefit(call.tuning, hero, account.cooldownOf(call, card));
    // If the card was last used at 1000 and 60 seconds are saved, it now counts as used at 940.
    card.lastUsedAt -= saved;
    return saved;
}

Gain pay(Call& call, Account& account, Fights::Reward reward, const HeroAttributes& hero)
{
    const Tuning& tuning = call.tuning;
    // The order matters, as each step works on the result of the one before: first the group's
    // effect on experience, then the golden hour, then the player's own boost and the hero's share
    // of the gold.
    reward.xp = experienceInGroup(account, reward.xp);
    if (goldenHourLeft(call) > 0) {
        reward.gold = timesRoundedUp(double(reward.gold), tuning.BONUS_GOLD_MULTIPLIER);
        reward.xp = timesRoundedUp(double(reward.xp), tuning.BONUS_XP_MULTIPLIER);
    }
    const auto boost = Boosts::multiplier(tuning, Boost::Kind::Experience, account.xpBoost, call.now);
    // Potion is cut to the room that is left: a reward of 5 with room for 3 brings 3, and the
    // reply names 3 as well.
    Gain gain{.goldBenefit = Fights::goldBenefit(tuning, hero, reward.gold),
              .xp = timesRoundedUp(double(reward.xp), boost.value_or(1)),
              .nectar = reward.nectar,
              .potion = std::min(reward.potion, Rewards::potionRoom(tuning, account.potion))};
    gain.gold = reward.gold + gain.goldBenefit;

    // Kept because addExperience changes the level. The nectar depends on both levels, but there
    // is one gift card, chosen for the new level, however many levels were gained at once.
    const int levelBefore = account.level;
    if (account.addExperience(tuning, gain.xp)) {
        gain.gift = account.giveCard(call, levelUpGift(call, account.level));
        gain.nectar += nectarForLevelUp(call, levelBefore, account.level);
    }
    account.gold += gain.gold;
    account.nectar += gain.nectar;
    account.potion += gain.potion;
    // This must follow the experience, since a new level can open the leagues to him.
    settleLeague(call, account);
    // The tribe's share is added on top and not taken from the player: of a gain of 220 gold he
    // keeps all 220, and the tribe gets 44.
    if (auto tribe = account.tribe(call)) {
        tribe->gold += wholeAmount(double(gain.gold) * tribeShare);
        tribe->score += timesRoundedUp(double(gain.xp), tribeScoreShare);
        call.database.save(*tribe);
    }
    return gain;
}

std::optional<Refusal> Attack::muster()
{
    const auto ids = readIdList(call_.body["cards"]);
    if (!ids || !account_.passesCheck(call_))
        return Refusal{ErrorCode::Inconsistency};
    if (const auto refusal = checkCards(*ids))
        return refusal;

    lineup_ = lineUp(call_, account_, *ids, BuildingType::offensive);
    return {};
}

std::optional<Refusal> Attack::checkCards(const std::vector<int>& ids) const
{
    // This has to come first, because the loop below uses each card without testing that the
    // player has it.
    if (const auto refusal = account_.checkFree(ids))
        return refusal;
    std::vector<int> heroIds;
    for (const int id : ids) {
        const OwnedCard* card = account_.card(id);
        if (restBeforeFight(call_, account_, *card) > 0)
            return Refusal{ErrorCode::CardResting};
        if (card->base().isHero)
            heroIds.push_back(id);
    }

    // The hero takes no place in the deck: five ids with one hero among them count as four fruits.
    const auto fruits = std::ssize(ids) - std::ssize(heroIds);
    if (fruits == 0)
        return Refusal{ErrorCode::NoCardChosen};
    if (fruits > Account::deckSize)
        return Refusal{ErrorCode::NoRoomForCards};
    const Json& named = call_.body["hero_id"];
    // The heroes among the cards must be exactly the one named. With hero_id 7 the list has to be
    // {7}, without a hero_id it has to be empty, and two heroes never match.
    if (heroIds != (named.isNull() ? std::vector<int>() : std::vector{named.integer()}))
        return Refusal{ErrorCode::HeroNotFound};
    if (!heroIds.empty() && !mayFightWithHero(call_, account_))
        return Refusal{ErrorCode::LevelTooLow, {call_.tuning.UnlockLevel_Hero}};
    return {};
}

Json Attack::settle(bool isWon, const Fights::Reward& reward)
{
    Json reply{{"outcome", isWon},
               {"attack_bonus_power", lineup_.strength.bonusPower},
               {"attacker_combo_info", Json::from(lineup_.strength.combos)}};
    // Spent before the reward is paid, so that the potion used makes room for the potion won.
    account_.potion -= lineup_.strength.potionUsed;
    for (const Fights::PlayedCombo& combo : lineup_.strength.combos)
        if (std::ranges::count(account_.combos, combo.id) == 0)
            account_.combos.push_back(combo.id);

    // Both calls write the hero's benefits into the lineup, the seconds saved and the gold added,
    // so they must run before these are put into the reply.
    rest(reply);
    takeReward(reward, reply);
    if (lineup_.hero)
        reply.set("attacker_hero_benefits_info", Json::from(lineup_.strength.hero));
    if (const auto medals = awardMedals(call_, account_); !medals.empty())
        reply.set("medals", Json::from(medals));
    provideTwins(call_, account_, reply);
    return reply.set("q", ++account_.q);
}

void Attack::rest(Json& reply)
{
    Json records = Json::array();
    for (const int id : lineup_.cardIds) {
        OwnedCard* card = account_.card(id);
        // Set before the rest is shortened, since shortenRest measures what is left from this
        // moment and then moves it back. The hero himself rests in full.
        card->lastUsedAt = call_.now;
        if (lineup_.hero && !card->base().isHero)
            lineup_.strength.hero.cooldownBenefit += shortenRest(call_, account_, *card, *lineup_.hero);
        records.push(account_.describe(*card));
    }
    reply.set("attack_cards", records);
}

void Attack::takeReward(const Fights::Reward& reward, Json& reply)
{
    const Gain gain = pay(call_, account_, reward, lineup_.hero.value_or(HeroAttributes()));
    lineup_.strength.hero.goldBenefit = gain.goldBenefit;
    if (gain.gift)
        reply.set("gift_card", account_.describe(*gain.gift));
    // Read again after pay has saved the tribe, so the gold and the rank include this fight.
    if (const auto tribe = account_.tribe(call_))
        reply.set("tribe_gold", tribe->gold).set("tribe_rank", tribe->rank(call_.database));

    reply.set("gold_added", gain.gold).set("gold", account_.gold);
    reply.set("gift_nectar", gain.nectar).set("nectar", account_.nectar);
    reply.set("gift_potion", gain.potion).set("potion_number", account_.potion);
    reply.set("xp_added", gain.xp)
        .set("xp", account_.xp)
        .set("level", account_.level)
        .set("rank", account_.rank(call_));
    // He may have reached the leagues' level.
    if (account_.leagueId != 0)
        reply.set("league_id", account_.leagueId).set("league_rank", account_.leagueRank(call_));
}

} // namespace standin
