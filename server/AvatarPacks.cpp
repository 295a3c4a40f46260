/*
 * Finds the avatars that a player still lacks and gives him up to three at a time. Both the random
 * pack and the bundle of one set go through grantAvatars(), which draws on missingAvatars() and
 * changes the account without saving it. The weekly free pack is kept apart, in a table that notes
 * the week in which a player last used it.
 */
#include "server/AvatarPacks.h"

#include "data/ProfileTables.h"
#include "server/Profiles.h"
#include "server/WeeklySale.h"

namespace standin {

namespace {

constexpr int avatarsInSet = 10;
constexpr std::size_t avatarsInPack = 3;

// Its id is the player's.
struct UsedSlot {
    static constexpr Sql table = "avatar_slots";

    int id = 0;
    int week = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("week", week);
    }
};

} // namespace

std::vector<int> missingAvatars(const Account& account, std::optional<int> set)
{
    std::vector<int> ids;
    for (int index = 0; index < std::ssize(freeAvatars); ++index) {
        for (int place = freeAvatars[index] + 1; place <= avatarsInSet; ++place) {
            // Sets count from 0 here but from 1 in `set`. Place 4 of the second set has index 1
            // and so the id perSet + 4.
            const int id = index * Avatar::perSet + place;
            if ((!set || set == index + 1) && std::ranges::count(account.profile.ownedAvatars, id) == 0)
                ids.push_back(id);
        }
    }
    return ids;
}

std::vector<int> grantAvatars(Call& call, Account& account, std::optional<int> set)
{
    std::vector<int> ids = missingAvatars(account, set);
    // The bundle of a set shows its last one. That comes first, for it is the one that the player will wear.
    if (set)
        std::ranges::reverse(ids);
    else
        call.random.shuffle(ids);
    ids.resize(std::min(ids.size(), avatarsInPack));
    std::ranges::copy(ids, std::back_inserter(account.profile.ownedAvatars));
    return ids;
}

int freeAvatarSlots(const Call& call, const Account& account)
{
    const auto used = call.database.find<UsedSlot>(account.id);
    // A record of an earlier week counts like none, so nothing has to be reset.
    return used && used->week == shopWeek(call) ? 0 : 1;
}

Answer useFreeAvatarSlot(Call& call, Account& account)
{
    if (freeAvatarSlots(call, account) == 0)
        return Refusal{ErrorCode::AlreadyCollected};
    const std::vector<int> avatars = grantAvatars(call, account);
    if (avatars.empty())
        return Refusal{ErrorCode::NotForSale};
    // Written only after avatars were found, so a refusal leaves the week's slot unused.
    UsedSlot used{account.id, shopWeek(call)};
    call.database.save(used);
    return {{"avatars", Json::from(avatars)}};
}

} // namespace standin
