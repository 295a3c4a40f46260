#include "server/Attack.h"

#include "rules/Amounts.h"
#include "rules/Buildings.h"
#include "rules/Rewards.h"
#include "server/Catalogue.h"
#include "server/GoldenHour.h"

namespace standin {

namespace {

// A client's clock may be this far ahead of ours.
constexpr Seconds restGrace = 2;
// The tribe gets so much of the gold as well.
constexpr double tribeShare = 0.2;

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

    for (const int id : *ids) {
        const OwnedCard* card = cards_.emplace_back(account_.card(id));
        if (const Hero* hero = findRow(account_.heroes, card->baseId))
            hero_ = Heroes::attributes(call_.tuning, card->base(), hero->items, heroItemTable());
    }
    strength_ = Fights::strength(call_.tuning, catalogue(), comboTable(), deck());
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

Fights::Deck Attack::deck() const
{
    Fights::Deck deck{.hero = hero_.value_or(HeroAttributes{}),
                      .potion = account_.level >= call_.tuning.UnlockLevel_Combos ? account_.potion : 0};
    std::int64_t plain = 0;
    for (const OwnedCard* card : cards_) {
        deck.cards.push_back({card->id, card->baseId, account_.powerOf(call_, *card), card->power});
        plain += deck.cards.back().power;
    }
    if (const auto tribe = account_.fortOwner(call_)) {
        const std::int64_t workers = account_.benefitOfWorkers(call_, BuildingType::offensive);
        deck.bonusPower =
            Buildings::supportedPower(call_.tuning, BuildingType::offensive, tribe->offenseLevel, plain, workers) -
            plain;
    }
    return deck;
}

Json Attack::settle(bool isWon, const Fights::Reward& reward)
{
    Json reply{{"outcome", isWon},
               {"attack_bonus_power", strength_.bonusPower},
               {"attacker_combo_info", Json::from(strength_.combos)}};
    account_.potion -= strength_.potionUsed;
    for (const Fights::PlayedCombo& combo : strength_.combos)
        if (std::ranges::count(account_.combos, combo.id) == 0)
            account_.combos.push_back(combo.id);

    rest(reply);
    pay(reward, reply);
    if (hero_)
        reply.set("attacker_hero_benefits_info", Json::from(strength_.hero));
    return reply.set("q", ++account_.q);
}

void Attack::rest(Json& reply)
{
    Json records = Json::array();
    for (OwnedCard* card : cards_) {
        card->lastUsedAt = call_.now;
        // A shorter rest is one that began earlier.
        if (hero_ && !card->base().isHero) {
            const Seconds saved = Fights::cooldownBenefit(call_.tuning, *hero_, account_.cooldownOf(call_, *card));
            card->lastUsedAt -= saved;
            strength_.hero.cooldownBenefit += saved;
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
    if (hero_)
        strength_.hero.goldBenefit = Fights::goldBenefit(tuning, *hero_, reward.gold);
    const std::int64_t gold = reward.gold + strength_.hero.goldBenefit;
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
        call_.database.save(*tribe);
        reply.set("tribe_gold", tribe->gold);
    }

    reply.set("gold_added", gold).set("gold", account_.gold);
    reply.set("gift_nectar", reward.nectar).set("nectar", account_.nectar);
    reply.set("gift_potion", potion).set("potion_number", account_.potion);
    reply.set("xp_added", xp).set("xp", account_.xp).set("level", account_.level).set("rank", account_.rank(call_));
}

} // namespace standin
