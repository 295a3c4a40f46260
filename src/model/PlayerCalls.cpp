/*
 * Sends the player's requests and enters the replies in his state. Each call builds a body and
 * passes it on through `post`, `postSetting` or straight to `network`. The player's fields change
 * only when a reply arrives, never when a request is sent, and they are written before the
 * caller's callback runs, so that it sees the new state. The reply handlers outlive the call that
 * made them and therefore capture its arguments by value.
 */
#include "model/Player.h"

#include "core/Analytics.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/Language.h"
#include "core/Network.h"
#include "core/ServerTime.h"
#include "rules/Rewards.h"

namespace {

// Leaves `isRepeatable` unset, since gold and rewards go through here and must not be moved twice.
// `required` names the fields that a reply has to carry.
void post(std::string_view path, Json body, FailureCallback onFailure, std::function<void(const Json&)> onReply,
          std::vector<std::string> required = {})
{
    network.request({.path = path,
                     .body = std::move(body),
                     .onFailure = onFailure,
                     .onReply = std::move(onReply),
                     .required = std::move(required)});
}

// For what does no harm if it is set twice.
void postSetting(std::string_view path, Json body, FailureCallback onFailure, std::function<void(const Json&)> onReply)
{
    network.request({.path = path,
                     .body = std::move(body),
                     .onFailure = std::move(onFailure),
                     .onReply = std::move(onReply),
                     .isRepeatable = true});
}

void claimSocialReward(std::string_view path, Action onSuccess, FailureCallback onFailure)
{
    post(path, {}, onFailure, [=](const Json& data) {
        data["player_gold"].into(mainPlayer.gold);
        callIfSet(onSuccess);
    });
}

// Deposits and withdrawals share this, as both replies bring the two new balances.
std::function<void(const Json&)> takeBankStatement(Action then)
{
    return [then](const Json& data) {
        data["player_gold"].into(mainPlayer.gold);
        // Without a bank building there is nowhere to put the balance, but the player's gold is
        // still taken over.
        if (mainPlayer.bankBuilding)
            data["bank_account_balance"].into(mainPlayer.bankBuilding->gold);
        callIfSet(then);
    };
}

void takeCurrencies(const Json& data)
{
    data["gold"].into(mainPlayer.gold);
    data["nectar"].into(mainPlayer.nectar);
}

// As the server sent it, but for a side that it has been given since.
Json recordOf(const WornItem& worn)
{
    // An item that never came from the server has no record, so one is made from its fields.
    Json record = worn.received.isNull() ? Json::from(worn) : worn.received;
    // The record is read back only to compare the sides. Its other fields go out just as they
    // came.
    if (record.as<WornItem>().position != worn.position)
        record.set("position", worn.position);
    return record;
}

} // namespace

void Player::sendUserNameToServer(const std::string& newName, std::function<void(const NameResult&)> onSuccess,
                                  FailureCallback onFailure)
{
    const auto take = [=, this](const Json& data) {
        NameResult result{.changed = data["name_changed"].boolean(true)};
        // Taken before the branch, so the balance is right whether or not the name was accepted.
        data["nectar"].into(nectar);
        if (result.changed) {
            // The server's form of the name wins; the typed one only fills in for a reply without
            // it.
            name = data["name"].text(newName);
            isNameTemp = false;
        } else {
            // A refused name is no failure: `onSuccess` runs with `changed` false and the
            // suggestions, so the caller has to look at the result.
            data["available_names"].into(result.suggestions);
        }
        callIfSet(onSuccess, result);
    };
    post(API_PROFILE_SET_PLAYER_INFO, {{"name", newName}, {"lang", Language.lang}}, onFailure, take, {"name_changed"});
}

void Player::sendMobileNumberToServer(const std::string& number,
                                      std::function<void(const std::optional<std::string>&)> onSuccess,
                                      FailureCallback onFailure)
{
    // The caller gets the number as the server returns it, or nothing if the reply has none. It
    // isn't kept here.
    post(API_SET_MOBILE_NUMBER, {{"mobile_number", number}}, onFailure,
         [=](const Json& data) { callIfSet(onSuccess, data["mobile_number"].asText()); });
}

void Player::sendVerificationCodeToServer(const std::string& code, std::function<void(bool)> onSuccess,
                                          FailureCallback onFailure)
{
    // A code that doesn't verify the number comes to `onSuccess` as false, not to `onFailure`.
    post(API_VERIFY_MOBILE_NUMBER, {{"code", code}}, onFailure,
         [=](const Json& data) { callIfSet(onSuccess, data["mobile_number_verified"].boolean()); });
}

void Player::captureUserEmail(const std::string& email, Action onSuccess, FailureCallback onFailure)
{
    postSetting(API_SetEmail, {{"new_email", email}}, onFailure, [=](const Json&) { callIfSet(onSuccess); });
}

void Player::getCardCollection(std::function<void(const std::vector<int>&)> onSuccess, FailureCallback onFailure)
{
    Analytics::logEvent("Collection Called");
    // The list goes only to the caller; the player's own `collection` stays as it is.
    const auto take = [=](const Json& data) { callIfSet(onSuccess, data["collection"].as<std::vector<int>>()); };
    // Goes straight to `network` because it needs both `required` and `isRepeatable`, which
    // neither helper offers together. It only reads, so repeating it does no harm.
    network.request({.path = API_CardCollection,
                     .onFailure = onFailure,
                     .onReply = take,
                     .required = {"collection"},
                     .isRepeatable = true});
}

void Player::collectGold(std::function<void(std::int64_t)> onSuccess, FailureCallback onFailure)
{
    Analytics::logEvent("Collect Mine Gold Called");
    const auto take = [=, this](const Json& data) {
        // Has to come before the new amount is read. With 500 gold and a reply of 620, the
        // previous amount is 500 and `gold` is 620.
        previousGoldAmount = gold;
        data["player_gold"].into(gold);
        data["last_gold_collect_at"].into(lastGoldCollectAt);
        goldCollectionAllowed = data["gold_collection_allowed"].boolean();
        // `updateGoldCollection` ends the stop by this time. A reply without one leaves the
        // earlier time standing.
        if (const auto time = data["gold_collection_allowed_at"].asInteger())
            goldCollectionAllowedAt = time;
        data["gold_collection_extraction"].into(goldCollectionExtraction);
        callIfSet(onSuccess, data["collected_gold"].int64());
    };
    post(API_CollectGold, {}, onFailure, take, {"player_gold", "last_gold_collect_at", "collected_gold"});
}

void Player::depositToBank(Action onSuccess, FailureCallback onFailure)
{
    // The request names no amount. What was moved shows only in the two balances, so both are
    // required.
    post(API_DepositToBank, {}, onFailure, takeBankStatement(onSuccess), {"player_gold", "bank_account_balance"});
}

void Player::withdrawFromBank(std::int64_t amount, Action onSuccess, FailureCallback onFailure)
{
    post(API_WithdrawFromBank, {{"amount", amount}}, onFailure, takeBankStatement(onSuccess));
}

void Player::fillPotion(std::optional<int> amount, Action onSuccess, FailureCallback onFailure)
{
    // Without an amount the body stays empty and doesn't name a 0.
    post(API_PLAYER_FILL_POTION, amount ? Json{{"amount", *amount}} : Json(), onFailure, [=, this](const Json& data) {
        // Both fields are checked before either is written, so gold and potion can't change by
        // halves. The caller hears of a failure instead.
        if (!data.has("gold") || !data.has("potion_number"))
            return callIfSet(onFailure, incompleteReply());
        data["gold"].into(gold);
        data["potion_number"].into(potionAmount);
        callIfSet(onSuccess);
    });
}

void Player::submitCaptchaResult(const std::string& answer, Action onSuccess, FailureCallback onFailure)
{
    Analytics::logEvent("Captcha entered");
    post(API_SubmitCaptcha, {{"resp", answer}}, onFailure, [=](const Json&) { callIfSet(onSuccess); });
}

void Player::claimFBReward(Action onSuccess, FailureCallback onFailure)
{
    Analytics::logEvent("Collect FB Reward Called");
    claimSocialReward(API_ClaimFBReward, onSuccess, onFailure);
}

void Player::claimInstagramReward(Action onSuccess, FailureCallback onFailure)
{
    Analytics::logEvent("Collect Instagram Reward Called");
    claimSocialReward(API_ClaimInstagramReward, onSuccess, onFailure);
}

void Player::playerComeback()
{
    // Passes no callbacks, so nobody is told how it ends.
    post(API_PlayerComeback, {}, {}, {});
}

void Player::coach(bool makeMeCoach, Action onSuccess, FailureCallback onFailure)
{
    // Sends the wanted state, not a switch of the present one, so a repeated request ends in the
    // same place.
    postSetting(API_TribeCoach, {{"make_me_coach", makeMeCoach}}, onFailure, [=, this](const Json& data) {
        // A reply that names no tribe leaves the earlier id in place.
        if (data["coaching"].has("tribe_id"))
            data["coaching"]["tribe_id"].into(coachTribeID);
        data["coaching"]["trained_players"].into(numberOfTrainedPlayers);
        // Follows the server's answer and not `makeMeCoach`, so a refusal shows here.
        trainer = data["coach_status"].boolean();
        callIfSet(onSuccess);
    });
}

void Player::setHeroesDetails(Action onSuccess, FailureCallback onFailure)
{
    // All heroes go out with all their items each time, not just what changed. That makes the
    // request complete in itself, so it can be repeated.
    Json heroes = Json::array();
    for (const auto& [baseId, hero] : heroSet) {
        Json items = Json::array();
        for (const WornItem& worn : hero.items)
            items.push(recordOf(worn));
        heroes.push({{"hero_id", baseId}, {"items", items}});
    }
    // The list travels as a text inside the body.
    const Json body{{"hero_details", heroes.dump()}, {"default_hero_id", activeHeroID}};
    // The reply brings only the balances; the heroes and their items stay as they are here.
    postSetting(API_SetHeroItems, body, onFailure, [=](const Json& data) {
        takeCurrencies(data);
        callIfSet(onSuccess);
    });
}

void Player::redeemRewardCode(const std::string& code, std::function<void(const Gift&)> onSuccess,
                              FailureCallback onFailure)
{
    post(API_RedeemGift, {{"code", code}}, onFailure, [=, this](const Json& data) {
        takeCurrencies(data);
        data["potion"].into(potionAmount);
        // The reply has new totals and, beside them, what the code added. Only the totals are
        // written to the player, and the added amounts go to the caller, so nothing is counted
        // twice.
        Gift gift{data["added_gold"].asInteger(), data["added_nectar"].asInteger()};
        data["added_potion"].into(gift.addedPotion);
        callIfSet(onSuccess, gift);
    });
}

void Player::turnTheWheel(std::function<void(const WheelResult&)> onSuccess, FailureCallback onFailure)
{
    const auto take = [=, this](const Json& data) {
        takeCurrencies(data);
        WheelResult result;
        data["won_prize_number"].into(result.wonPrizeIndex);
        data["prizes"].into(result.prizes);
        // A server that names no time opens the box again after a day.
        chanceBoxOpenningTime = serverNow() + Rewards::chanceBoxRest;
        // Written into the same field as the line before, so the value is kept as a point in time
        // and not as a wait. The order matters: the other way round, the fallback would overwrite
        // the server's time.
        data["wheel_of_fortune_opens_in"].into(chanceBoxOpenningTime);
        callIfSet(onSuccess, result);
    };
    // `check()` is worked out here, as the body is built, from the player's state at that moment.
    post(API_TURN_THE_WHEEL, {{"store", Constants.StoreID}, {"check", check()}}, onFailure, take);
}
