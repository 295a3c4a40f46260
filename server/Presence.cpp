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

} // namespace standin
