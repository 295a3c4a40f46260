#include "features/rankings/MyketGameHub.h"

#include "base/Log.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/Network.h"
#include "core/ServerTime.h"

bool StoreLeague::isActive() const
{
    const std::string& store = Build::_storeType;
    return Constants.StoreCompeition_Myket_Active && (store == "google" || store == "parsian" || store == "myket");
}

Seconds StoreLeague::getRemainingTimeInSeconds() const
{
    if (secondsLeft(Constants.StoreCompeition_Myket_StartTimestamp) > 0)
        return 0;
    return std::max<Seconds>(secondsLeft(Constants.StoreCompeition_Myket_EndTimestamp), 0);
}

void StoreLeague::postScore(int score, const std::string& status) const
{
    const auto take = [](const Json& data) {
        if (!data["status"].boolean())
            log("The store league did not take the score");
    };
    network.request({.path = API_MyketPostScore,
                     .body = Json{{"UserGameId", UserGameId}, {"Duration", score}, {"Status", status}},
                     .onReply = take});
}
