#include "server/Attack.h"

#include "rules/Amounts.h"
#include "rules/Rewards.h"
#include "server/Catalogue.h"
#include "server/GoldenHour.h"
#include "server/Medals.h"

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
    std::vector<const BaseCard*> kinds;
    for (const auto& [id, kind] : catalogue().baseCards)
        if (catalogue().categoryOf(kind) == FruitCategory::Regular &&
            kind.rarity == std::min(Fights::giftRarity(playerLevel), kind.maxLevel))
            kinds.push_back(&kind);
    return *call.random.pick(kinds);
}

} // namespace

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
    if (const auto refusal = account_.checkFree(ids))
        return refusal;
    std::vector<int> heroIds;
    for (const int id : ids) {
        const OwnedCard* card = account_.card(id);
        if (account_.cooldownOf(call_, *card) > restGrace)
            return Refusal{ErrorCode::CardResting};
        if (card->base().isHero)
            heroIds.push_back(id);
    }

    const auto fruits = std::ssize(ids) - std::ssize(heroIds);
    if (fruits == 0)
        return Refusal{ErrorCode::NoCardChosen};
    if (fruits > Account::deckSize)
        return Refusal{ErrorCode::NoRoomForCards};
    const Json& named = call_.body["hero_id"];
    if (heroIds != (named.isNull() ? std::vector<int>() : std::vector{named.integer()}))
        return Refusal{ErrorCode::HeroNotFound};
    if (!heroIds.empty() && account_.level < call_.tuning.UnlockLevel_Hero)
        return Refusal{ErrorCode::LevelTooLow, {call_.tuning.UnlockLevel_Hero}};
    return {};
}

Json Attack::settle(bool isWon, const Fights::Reward& reward)
{
    Json reply{{"outcome", isWon},
               {"attack_bonus_power", lineup_.strength.bonusPower},
               {"attacker_combo_info", Json::from(lineup_.strength.combos)}};
    account_.potion -= lineup_.strength.potionUsed;
    for (const Fights::PlayedCombo& combo : lineup_.strength.combos)
        if (std::ranges::count(account_.combos, combo.id) == 0)
            account_.combos.push_back(combo.id);

    rest(reply);
    pay(reward, reply);
    if (lineup_.hero)
        reply.set("attacker_hero_benefits_info", Json::from(lineup_.strength.hero));
    if (const auto medals = awardMedals(call_, account_); !medals.empty())
        reply.set("medals", Json::from(medals));
    return reply.set("q", ++account_.q);
}

void Attack::rest(Json& reply)
{
    Json records = Json::array();
    for (const int id : lineup_.cardIds) {
        OwnedCard* card = account_.card(id);
        card->lastUsedAt = call_.now;
        // A shorter rest is one that began earlier.
        if (lineup_.hero && !card->base().isHero) {
            const Seconds saved =
                Fights::cooldownBenefit(call_.tuning, *lineup_.hero, account_.cooldownOf(call_, *card));
            card->lastUsedAt -= saved;
            lineup_.strength.hero.cooldownBenefit += saved;
        }
        records.push(account_.describe(*card));
    }
    reply.set("attack_cards", records);
}

void Attack::pay(Fights::Reward reward, Json& reply)
{
    const Tuning& tuning = call_.tuning;
    if (goldenHourLeft(call_) > 0) {
        reward.gold = timesRoundedUp(double(reward.gold), tuning.BONUS_GOLD_MULTIPLIER);
        reward.xp = timesRoundedUp(double(reward.xp), tuning.BONUS_XP_MULTIPLIER);
    }
    if (lineup_.hero)
        lineup_.strength.hero.goldBenefit = Fights::goldBenefit(tuning, *lineup_.hero, reward.gold);
    const std::int64_t gold = reward.gold + lineup_.strength.hero.goldBenefit;
    const auto boost = Boosts::multiplier(tuning, Boost::Kind::Experience, account_.xpBoost, call_.now);
    const std::int64_t xp = timesRoundedUp(double(reward.xp), boost.value_or(1));
    const int potion = std::min(reward.potion, Rewards::potionRoom(tuning, account_.potion));

    account_.gold += gold;
    account_.nectar += reward.nectar;
    account_.potion += potion;
    if (account_.addExperience(tuning, xp))
        reply.set("gift_card", account_.describe(account_.giveCard(call_, levelUpGift(call_, account_.level))));
    if (auto tribe = account_.tribe(call_)) {
        tribe->gold += wholeAmount(double(gold) * tribeShare);
        tribe->score += timesRoundedUp(double(xp), tribeScoreShare);
        call_.database.save(*tribe);
        reply.set("tribe_gold", tribe->gold).set("tribe_rank", tribe->rank(call_.database));
    }

    reply.set("gold_added", gold).set("gold", account_.gold);
    reply.set("gift_nectar", reward.nectar).set("nectar", account_.nectar);
    reply.set("gift_potion", potion).set("potion_number", account_.potion);
    reply.set("xp_added", xp).set("xp", account_.xp).set("level", account_.level).set("rank", account_.rank(call_));
}

} // namespace standin
