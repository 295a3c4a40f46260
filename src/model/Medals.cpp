/*
 * Turns the server's medal counts into the player's medals, and reports squashed rizazos at each
 * step that may bring a new one.
 */
#include "model/Medals.h"

#include "core/Endpoints.h"
#include "core/Network.h"
#include "data/GameData.h"
#include "model/Player.h"

std::vector<Medal> readMedals(const Json& counts)
{
    std::vector<Medal> medals;
    for (const auto& [id, count] : counts.as<std::map<int, int>>()) {
        // An id that the game data doesn't know is skipped.
        if (const Medal* row = findRow(gameData.medals(), id)) {
            Medal& medal = medals.emplace_back(*row);
            medal.count = count;
            medal.isAvailable = true;
        }
    }
    return medals;
}

void addToMedals(const Json& counts)
{
    for (const Medal& medal : readMedals(counts)) {
        // Erasing first keeps one entry per id; the renewed medal moves to the end of the list.
        std::erase_if(mainPlayer.medals, [&](const Medal& old) { return old.id == medal.id; });
        mainPlayer.medals.push_back(medal);
    }
}

void checkForRizazoMedal(int count, FailureCallback onFailure)
{
    constexpr int step = 50;
    // Were the limit 100, a count of 150 would be sent, but 100 and 151 would not.
    if (count <= gameData.baseAchievements().at(AchievementId::LastRizazo).limit || count % step != 0)
        return;
    network.request({.path = API_PROFILE_SET_PLAYER_INFO,
                     .body = {{"rizazo", count}},
                     .onFailure = onFailure,
                     .onReply = [](const Json& data) { addToMedals(data["medals"]); }});
}
