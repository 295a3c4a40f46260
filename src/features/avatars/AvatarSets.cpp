/*
 * Works out which avatars the player may use: the first few of each set, as many as
 * numberOfFreeAvatars says, and those in his own collection. checkAvatar() and
 * getAvatarListByAvatarSet() both apply this rule, so a change to one has to be made in the other.
 */
#include "features/avatars/AvatarSets.h"

#include "data/GameData.h"
#include "model/Player.h"

namespace {

// The free avatars of a set are the first ones after this id.
int idBeforeSet(int setId)
{
    // Ids run on from set to set. With 10 to a set, set 3 would follow id 20, and id 23 would be
    // its third avatar.
    return (setId - 1) * Avatar::perSet;
}

int numberOfFreeAvatars(int setId)
{
    const int* number = findRow(mainPlayer.numberOfFreeAvatars, setId);
    return number ? *number : 0;
}

} // namespace

void processAvatarsTable(const Json& counts)
{
    int setId = 0;
    // The position in the list gives the set, starting at 1.
    for (const Json& count : counts.items())
        mainPlayer.numberOfFreeAvatars[gameData.getAvatarSetByID(++setId).id] =
            std::clamp(count.integer(), 0, Avatar::perSet);
}

void addAvatar(int id)
{
    mainPlayer.avatars.insert(gameData.getAvatarByID(id).id);
}

bool checkAvatar(const Avatar& avatar)
{
    return mainPlayer.avatars.contains(avatar.id) ||
           avatar.id - idBeforeSet(avatar.avatarSet) <= numberOfFreeAvatars(avatar.avatarSet);
}

const Table<AvatarSet>& getAvatarSetsList()
{
    return gameData.avatarSets();
}

std::set<int> getAvatarListByAvatarSet(int setId)
{
    std::set<int> choice;
    for (int place = numberOfFreeAvatars(setId); place > 0; --place)
        choice.insert(idBeforeSet(setId) + place);
    for (const int id : mainPlayer.avatars)
        if (gameData.getAvatarByID(id).avatarSet == setId)
            choice.insert(id);
    return choice;
}
