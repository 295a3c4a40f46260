#include "server/DailyGold.h"

#include "core/Enumerations.h"
#include "core/Tuning.h"
#include "features/adverts/AdvertEndpoints.h"
#include "rules/Rewards.h"
#include "server/WeeklySale.h"

namespace standin {

namespace {

constexpr int lowestLevel = 3;
constexpr int advertsADay = 5;

// At the first levels. They grow as the shop's prices do.
constexpr int dailyGold = 500;
constexpr int advertGold = 300;

// A count that belongs to one day.
struct DayCount {
    // Since 1970.
    std::int64_t date = 0;
    int count = 0;

    int on(std::int64_t when) const { return when == date ? count : 0; }

    void fields(auto& f)
    {
        f("date", date);
        f("count", count);
    }
};

// What a player has last been paid. It has his id.
struct Paydays {
    static constexpr Sql table = "paydays";

    int id = 0;
    DayCount daysInARow{};
    // The reply that tells of the last of them may have been lost.
    bool isUnheard = false;
    DayCount adverts{};

    void fields(auto& f)
    {
        f("id", id);
        f("days_in_a_row", daysInARow);
        f("is_unheard", isUnheard);
        f("adverts", adverts);
    }
};

Paydays paydaysOf(const Call& call, const Account& account)
{
    return call.database.find<Paydays>(account.id).value_or(Paydays{.id = account.id});
}

// The check doesn't change from one claim to the next, so nothing but the day's limit stops a replay.
Answer claimAdReward(Call& call, Account& account)
{
    if (!account.passesCheck(call))
        return Refusal{ErrorCode::Inconsistency};
    if (account.level < lowestLevel)
        return Refusal{ErrorCode::LevelTooLow, {lowestLevel}};

    const std::int64_t today = call.now / day;
    Paydays paid = paydaysOf(call, account);
    if (paid.adverts.on(today) >= advertsADay)
        return {{"gold", account.gold}, {"added_gold", 0}};
    paid.adverts = {today, paid.adverts.on(today) + 1};
    call.database.save(paid);

    const std::int64_t gold = Rewards::goldAtLevel(call.tuning, account.level, advertGold);
    Json data{{"gold", account.gold += gold}, {"added_gold", gold}};
    if (paid.adverts.count == advertsADay) {
        grantSaleHour(call);
        data.set("has_special_offer", true).set("sale_info", Json::Array{weeklySale(call).toRow()});
    }
    return data;
}

} // namespace

Json payDailyReward(Call& call, Account& account)
{
    const std::int64_t today = call.now / day;
    const std::int64_t baseGold = Rewards::goldAtLevel(call.tuning, account.level, dailyGold);
    Json data{{"next_reward_at", (today + 1) * day}, {"base_gold", baseGold}};

    Paydays paid = paydaysOf(call, account);
    if (account.level < lowestLevel)
        return data;
    if (paid.daysInARow.date >= today)
        return paid.isUnheard ? data.set("day_index", paid.daysInARow.count) : data;

    // The day on which an account is made counts, and its gold is that with which the player begins.
    const bool isFirst = account.lastLoadAt == 0;
    const int number = paid.daysInARow.on(today - 1) % call.tuning.DAILY_REWARD_MAX_DAY + 1;
    paid.daysInARow = {today, number};
    paid.isUnheard = !isFirst;
    call.database.save(paid);
    if (isFirst)
        return data;
    account.gold += Rewards::calculateRewardsWithDayNumber(number, baseGold);
    return data.set("day_index", number);
}

void noteLoadWasRead(Call& call)
{
    auto paid = call.database.find<Paydays>(call.playerId);
    if (paid && std::exchange(paid->isUnheard, false))
        call.database.save(*paid);
}

Json describeAdverts(const Account& account)
{
    using enum Advertisement_Provider;
    if (account.level < lowestLevel)
        return {{"can_watch_advertisment", false}};
    return {{"can_watch_advertisment", true},
            {"advertisment_providers_waterfall", Json::from(std::vector{TapSell})},
            {"advertisment_providers_random", Json::from(std::vector{Chartboost, Adivery})}};
}

void addDailyGold(Routes& routes)
{
    routes.post(API_CLAIM_AD_REWARD, withAccount(claimAdReward));
}

} // namespace standin
