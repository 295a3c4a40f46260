#pragma once

#include "platform/Digest.h"
#include "server/Database.h"

namespace standin {

// A text that opens a player's account to whoever shows it. Only its digest is kept, so the database opens nothing to
// one who reads it. Each kind derives from this and names its table.
struct Secret {
    static constexpr Sql indexes[] = {"digest", "player_id"};

    int id = 0;
    std::string digest{};
    int playerId = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("digest", digest);
        f("player_id", playerId);
    }
};

// A player's first comes with the account. Each restore by his Google address brings one more.
struct RestoreKey : Secret {
    static constexpr Sql table = "restore_keys";
};

// Named by a cookie.
struct Session : Secret {
    static constexpr Sql table = "sessions";
    // Of the restore key that began it.
    int keyId = 0;

    void fields(auto& f)
    {
        Secret::fields(f);
        f("key_id", keyId);
    }
};

// Saves the record as that text's, and gives its id.
int keepSecret(Database& database, std::string_view text, std::derived_from<Secret> auto record)
{
    record.digest = sha512Hex(text);
    database.save(record);
    return record.id;
}

template <std::derived_from<Secret> Kind>
std::optional<Kind> findSecret(Database& database, std::string_view text)
{
    return database.findBy<Kind>("digest", sha512Hex(text));
}

// Ends the player's restore keys but for those that stay, by their ids, and the sessions that they have begun.
void withdrawKeys(Database& database, int playerId, const auto& stays)
{
    for (const RestoreKey& key : database.where<RestoreKey>("player_id", playerId))
        if (!stays(key.id))
            database.remove(key);
    for (const Session& session : database.where<Session>("player_id", playerId))
        if (!stays(session.keyId))
            database.remove(session);
}

} // namespace standin
