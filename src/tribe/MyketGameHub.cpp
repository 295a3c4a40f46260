/*
 * Tells whether the build's store and the constants allow the league, and how long it still runs;
 * neither answer takes account of the other.
 */
#include "tribe/MyketGameHub.h"

#include "core/Constants.h"
#include "core/ServerTime.h"

bool StoreLeague::isActive() const
{
    const std::string& store = Build::_storeType;
    return Constants.StoreCompeition_Myket_Active && (store == "google" || store == "parsian" || store == "myket");
}

Seconds StoreLeague::getRemainingTimeInSeconds() const
{
    // Before the start nothing remains, however far off the end is.
    if (secondsLeft(Constants.StoreCompeition_Myket_StartTimestamp) > 0)
        return 0;
    return std::max<Seconds>(secondsLeft(Constants.StoreCompeition_Myket_EndTimestamp), 0);
}
