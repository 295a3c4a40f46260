#include "server/Presence.h"

#include "base/Strings.h"
#include "server/Hub.h"

namespace standin {

std::string channelOf(int playerId)
{
    return concat("user", playerId);
}

bool isOnline(const Call& call, int playerId)
{
    return call.hub.hasSubscribers(channelOf(playerId));
}

std::vector<Account> peopleOnline(const Call& call)
{
    std::vector<Account> people = call.database.where<Account>("is_computer", false);
    std::erase_if(people, [&call](const Account& person) { return !isOnline(call, person.id); });
    return people;
}

PlayerStatus statusForMates(const Call& call, const Account& account)
{
    return isOnline(call, account.id) && !account.isInvisible ? Player_Status_Online : Player_Status_Offline;
}

void tellMates(Call& call, const Account& account)
{
    if (account.tribeId != 0)
        call.publish(channelOfTribe(account.tribeId), {{"push_message_type", "tribe_player_status"},
                                                       {"player_id", account.id},
                                                       {"player_name", account.name},
                                                       {"status", int(statusForMates(call, account))}});
}

std::string channelOfTribe(int tribeId)
{
    return concat("tribe", tribeId);
}

} // namespace standin
