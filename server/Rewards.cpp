#include "rules/Rewards.h"
#include "base/Strings.h"
#include "core/Tuning.h"
#include "data/BaseAchievements.h"
#include "features/rewards/RewardEndpoints.h"
#include "server/Achievements.h"
#include "server/Membership.h"

// Reward codes, the thanks for visiting the game's pages, and the chance box.
namespace standin {

namespace {

struct Gift {
    // In lower case. These are handed out in public.
    const char* code;
    int gold;
    int nectar;
    int potion;
};

constexpr Gift gifts[] = {{"welcome", 5'000, 10, 0}, {"smoothie", 0, 25, 10}};

Answer redeemGift(Call& call, Account& account)
{
    const std::string code = lowerCase(trimmed(call.body["code"].text()));
    const auto gift = std::ranges::find(gifts, code, &Gift::code);
    if (gift == std::end(gifts))
        return Refusal{ErrorCode::WrongCode};
    if (!account.claimOnce("gift " + code))
        return Refusal{ErrorCode::CodeAlreadyUsed};

    const int potion = std::min(gift->potion, Rewards::potionRoom(call.tuning, account.potion));
    Json data{{"gold", account.gold += gift->gold},
              {"nectar", account.nectar += gift->nectar},
              {"potion", account.potion += potion}};
    // The player is told of every amount that is named, even of a 0.
    for (const auto& [name, added] :
         {std::pair{"added_gold", gift->gold}, {"added_nectar", gift->nectar}, {"added_potion", potion}})
        if (added > 0)
            data.set(name, added);
    return data;
}

Answer thankForVisit(Account& account, const std::string& page, std::int64_t gold)
{
    if (!account.claimOnce(page))
        return Refusal{ErrorCode::AlreadyCollected};
    return {{"player_gold", account.gold += gold}};
}

Answer claimFacebookReward(Call& call, Account& account)
{
    return thankForVisit(account, "facebook", call.tuning.Player_FacebookLikeBonus);
}

Answer claimInstagramReward(Call& call, Account& account)
{
    grantAchievement(call, account, AchievementId::Instagram);
    return thankForVisit(account, "instagram", call.tuning.Player_InstagramLikeBonus);
}

// One box gives half the price back with a little nectar, one doubles it, and one holds more nectar.
Answer turnTheWheel(Call& call, Account& account)
{
    if (!account.passesCheck(call))
        return Refusal{ErrorCode::Inconsistency};
    // The second refusal leads to the offer of the membership.
    if (call.now < nextChanceBox(call, account))
        return Refusal{isMember(call, account.id) ? ErrorCode::TooOften : ErrorCode::ChanceBoxNotReady};
    const std::int64_t price = Rewards::chanceBoxPrice(call.tuning, account.level);
    if (!account.payGold(price))
        return Refusal{ErrorCode::NotEnoughGold};

    std::vector<Json> boxes{{{"gold", price / 2}, {"nectar", call.random.between(2, 5)}},
                            {{"gold", price * 2}},
                            {{"nectar", call.random.between(10, 20)}}};
    call.random.shuffle(boxes);
    const int won = call.random.between(0, 2);
    account.chanceBoxOpensAt = call.now + Rewards::chanceBoxRest;
    return {{"gold", account.gold += boxes[won]["gold"].int64()},
            {"nectar", account.nectar += boxes[won]["nectar"].int64()},
            {"won_prize_number", won + 1},
            {"prizes", {{"1", boxes[0]}, {"2", boxes[1]}, {"3", boxes[2]}}},
            {"wheel_of_fortune_opens_in", nextChanceBox(call, account)}};
}

} // namespace

void addRewards(Routes& routes)
{
    routes.post(API_RedeemGift, withAccount(redeemGift));
    routes.post(API_ClaimFBReward, withAccount(claimFacebookReward));
    routes.post(API_ClaimInstagramReward, withAccount(claimInstagramReward));
    routes.post(API_TURN_THE_WHEEL, withAccount(turnTheWheel));
}

} // namespace standin
