/*
 * Works out who is online and tells tribe mates and rivals when that changes. People count as
 * online through the subscribers of their own channel in the hub, and every second that set is
 * compared with the visits stored in the database. Computer players have no such channel to go by:
 * their presence is computed from the clock and their id, and a slower habit looks for changes in
 * it.
 */
#include "server/Presence.h"

#include "base/Strings.h"
#include "server/Battles.h"
#include "server/Hub.h"
#include "server/School.h"

namespace standin {

namespace {

constexpr std::string_view personalChannel = "user";
constexpr std::string_view tribeChannel = "tribe";

// Computer players play for a while in every hour, each at a time of his own. With this distance between one and the
// next, no tribe is ever deserted.
constexpr Seconds playingTime = 25 * minute;
// In seconds, multiplied by the player's id in isPlaying.
constexpr Seconds distance = 461;
constexpr Seconds pauseBetweenLooks = 10;

// A person who was there when the clock last moved on, by his id.
struct Visit {
    // Rows live in the database between two runs of noticeWhoComesAndGoes, which alone adds and
    // removes them here.
    static constexpr Sql table = "visits";
    int id = 0;

    void fields(Fields& f) { f("id", id); }
};

// Whoever else must hear of it at once is called here.
void announce(Call& call, const Account& person)
{
    // Mates see an invisible person as offline before and after, so there is no news for them.
    // Rivals are told regardless.
    if (!person.isInvisible)
        tellMates(call, person);
    tellRivals(call, person);
}

std::set<int> idsOnline(const Call& call)
{
    std::set<int> ids;
    for (const std::string& channel : call.hub.channels())
        if (const int id = playerWithChannel(channel))
            ids.insert(id);
    return ids;
}

// It runs every second, so it reads no accounts but those of whom there is news.
void noticeWhoComesAndGoes(Call& call)
{
    // Starts as everybody online. Each stored visit that is still online is struck out, so what
    // remains at the end has just arrived, and a visit that is not found belongs to somebody who
    // left.
    std::set<int> newcomers = idsOnline(call);
    for (const Visit& visit : call.database.all<Visit>()) {
        if (newcomers.erase(visit.id) != 0)
            continue;
        call.database.remove(visit);
        if (const auto leaver = call.database.find<Account>(visit.id))
            announce(call, *leaver);
    }
    for (const int id : newcomers) {
        const auto person = call.database.find<Account>(id);
        if (!person || person->isComputer)
            continue;
        Visit visit{id};
        // Without this row the same person would be announced again a second later.
        call.database.save(visit);
        announce(call, *person);
    }
}

void comeAndGo(Call& call, Seconds since)
{
    std::set<int> tribes;
    // Only tribes with a person online are looked at, since elsewhere nobody would hear the news.
    for (const Account& person : peopleOnline(call))
        tribes.insert(person.tribeId);
    // 0 means no tribe.
    tribes.erase(0);
    for (const int tribe : tribes)
        for (const Account& mate : call.database.where<Account>("tribe_id", tribe))
            if (mate.isComputer && isPlaying(mate, call.now) != isPlaying(mate, since))
                tellMates(call, mate);
}

} // namespace

std::string channelOf(int playerId)
{
    return concat(personalChannel, playerId);
}

int playerWithChannel(std::string_view channel)
{
    if (!channel.starts_with(personalChannel))
        return 0;
    return Json(std::string(channel.substr(personalChannel.size()))).integer();
}

std::string channelOfTribe(int tribeId)
{
    return concat(tribeChannel, tribeId);
}

bool isRoom(const Call& call, std::string_view channel)
{
    const int id = Json(channel.substr(tribeChannel.size())).integer();
    return id == newcomersRoom().id || id == schoolRoom || call.database.find<TribeRecord>(id);
}

bool isOnline(const Call& call, int playerId)
{
    return call.hub.hasSubscribers(channelOf(playerId));
}

std::vector<Account> peopleOnline(const Call& call)
{
    std::vector<Account> people;
    for (const int id : idsOnline(call))
        if (const auto player = call.database.find<Account>(id); player && !player->isComputer)
            people.push_back(*player);
    return people;
}

bool isPlaying(const Account& computerPlayer, Seconds when)
{
    // Shifts the hour by 461 seconds per id. On the full hour, ids 1 to 3 play, as 461, 922 and
    // 1383 are below 1500 seconds, while id 4 with 1844 does not.
    return (when + computerPlayer.id * distance) % hour < playingTime;
}

PlayerStatus statusForMates(const Call& call, const Account& account)
{
    const bool isSeen =
        account.isComputer ? isPlaying(account, call.now) : isOnline(call, account.id) && !account.isInvisible;
    return isSeen ? Player_Status_Online : Player_Status_Offline;
}

void tellMates(Call& call, const Account& account)
{
    if (account.tribeId != 0)
        tellMates(call, account, account.tribeId, statusForMates(call, account));
}

void tellMates(Call& call, const Account& account, int tribeId, PlayerStatus status)
{
    // Tribe and status come from the caller, because the account may no longer carry the tribe
    // that has to hear this.
    call.publish(channelOfTribe(tribeId), {{"push_message_type", "tribe_player_status"},
                                           {"player_id", account.id},
                                           {"player_name", account.name},
                                           {"status", int(status)}});
}

void addPresence(Routes& routes)
{
    routes.everySecond(noticeWhoComesAndGoes);
    routes.habit("come and go", pauseBetweenLooks, comeAndGo);
}

} // namespace standin
