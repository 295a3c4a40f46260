#include "features/avatars/AvatarSets.h"

#include "data/GameData.h"

namespace {

// The free avatars of a set are the first ones after this id.
int idBeforeSet(int setId)
{
    return (setId - 1) * Avatar::perSet;
}

} // namespace

void processAvatarsTable(const Json& counts)
{
    int setId = 0;
    for (const Json& count : counts.items())
        gameData.getAvatarSetByID(++setId).numberOfFreeAvatars = std::clamp(count.integer(), 0, Avatar::perSet);
}

Avatar& checkAvatar(Avatar& avatar)
{
    if (avatar.id - idBeforeSet(avatar.avatarSet) <= gameData.getAvatarSetByID(avatar.avatarSet).numberOfFreeAvatars)
        avatar.isAvailable = true;
    return avatar;
}

const Table<AvatarSet>& getAvatarSetsList()
{
    return gameData.avatarSets();
}

Table<Avatar> getAvatarListByAvatarSet(int setId)
{
    Table<Avatar> choice;
    for (int place = gameData.getAvatarSetByID(setId).numberOfFreeAvatars; place > 0; --place) {
        const Avatar& free = checkAvatar(gameData.getAvatarByID(idBeforeSet(setId) + place));
        choice[free.id] = free;
    }
    for (const auto& [id, avatar] : gameData.avatars())
        if (avatar.avatarSet == setId && avatar.isAvailable)
            choice[id] = avatar;
    return choice;
}
