/*
 * Keeps published news for players who are offline and hands it over when they listen again.
 * keepForAbsent stores it, takeMissedNews delivers and deletes it, and forgetMissedNews drops what
 * a load has made needless. A player's own auction deals outlast both the time limit and a load,
 * and go only when they are delivered.
 */
#include "server/MissedNews.h"

#include "server/Presence.h"

namespace standin {

namespace {

// After a longer absence the game loads.
constexpr Seconds memory = 600;

struct MissedNews {
    static constexpr Sql table = "missed_news";
    static constexpr Sql indexes[] = {"player_id", "at"};
    int id = 0;
    int playerId = 0;
    Seconds at = 0;
    Json record{};

    void fields(auto& f)
    {
        f("id", id);
        f("player_id", playerId);
        f("at", at);
        f("record", record);
    }
};

// These records aren't kept here, as recallLiveBattles brings back a battle's news from the battle
// itself.
bool isOfLiveBattle(const Json& record)
{
    return record["push_message_type"].text().starts_with("battle_");
}

// A load shows the card or the gold, but not where it has come from. So that waits until he hears it.
bool isOwnDeal(const MissedNews& news)
{
    return news.record["push_message_type"] == "auction_sold" &&
           (news.record["owner_id"] == news.playerId || news.record["max_bidder_id"] == news.playerId);
}

void forgetAllButDeals(Call& call, const std::vector<MissedNews>& missed)
{
    for (const MissedNews& news : missed)
        if (!isOwnDeal(news))
            call.database.remove(news);
}

} // namespace

void keepForAbsent(Call& call)
{
    for (const auto& [channel, record] : call.published) {
        const int playerId = playerWithChannel(channel);
        // A channel that belongs to no player gives 0.
        if (playerId == 0 || isOnline(call, playerId) || isOfLiveBattle(record))
            continue;
        const auto player = call.database.find<Account>(playerId);
        if (!player || player->isComputer)
            continue;
        // Old news of all players is cleared here, and only when something new is about to be
        // stored.
        forgetAllButDeals(call, call.database.select<MissedNews>("WHERE at < ?", call.now - memory));
        MissedNews news{.playerId = playerId, .at = call.now, .record = record};
        call.database.save(news);
    }
}

std::vector<Json> takeMissedNews(Call& call, const std::string& channel)
{
    std::vector<Json> records;
    const auto player = call.database.find<Account>(playerWithChannel(channel));
    if (!player)
        return records;
    // Gold totals are replaced by the present one: if the record says 500 and he has spent 200
    // since, he is told 300. For the last bidder that is last_bidder_gold, otherwise player_gold.
    for (const MissedNews& news : call.database.where<MissedNews>("player_id", player->id)) {
        // He may have spent some of it since.
        if (news.record["last_bidder_id"].integer() == player->id)
            records.push_back(Json(news.record).set("last_bidder_gold", player->gold));
        else if (news.record.has("player_gold"))
            records.push_back(Json(news.record).set("player_gold", player->gold));
        else
            records.push_back(news.record);
        // Each record is delivered once, so a second call finds nothing.
        call.database.remove(news);
    }
    return records;
}

void forgetMissedNews(Call& call, int playerId)
{
    forgetAllButDeals(call, call.database.where<MissedNews>("player_id", playerId));
}

} // namespace standin
