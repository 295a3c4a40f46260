/*
 * Brings the counts of server replies into the main player's medals and the avatar sets of the
 * shared `gameData`.
 */
#include "player/ProfileManager.h"

#include "data/GameData.h"
#include "player/Player.h"

std::vector<Medal> ProfileManager::readMedals(const Json& counts)
{
    std::vector<Medal> medals;
    for (const auto& [id, count] : counts.as<std::map<int, int>>()) {
        // An id that the table doesn't know is left out.
        if (const Medal* row = findRow(gameData.medals(), id)) {
            Medal& medal = medals.emplace_back(*row);
            medal.count = count;
            medal.isAvailable = true;
        }
    }
    return medals;
}

void ProfileManager::addToMedals(const Json& counts)
{
    for (const Medal& medal : readMedals(counts)) {
        // The old medal goes first, so that no id stands there twice.
        std::erase_if(mainPlayer.medals, [&](const Medal& old) { return old.id == medal.id; });
        mainPlayer.medals.push_back(medal);
    }
}

void ProfileManager::processAvatarsTable(const Json& counts)
{
    int setId = 0;
    for (const Json& count : counts.items())
        gameData.getAvatarSetByID(++setId).numberOfFreeAvatars = count.integer();
}
