#pragma once

#include "platform/Digest.h"
#include "server/Database.h"

namespace standin {

// A text that opens a player's account to whoever shows it. Only its digest is kept, so the database opens nothing to
// one who reads it. Each kind derives from this and names its table.
struct Secret {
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

template <std::derived_from<Secret> Kind>
void keepSecret(Database& database, std::string_view text, int playerId)
{
    Kind record{{.digest = sha512Hex(text), .playerId = playerId}};
    database.save(record);
}

// 0 if it is nobody's.
template <std::derived_from<Secret> Kind>
int ownerOfSecret(Database& database, std::string_view text)
{
    return database.findBy<Kind>("digest", sha512Hex(text)).value_or(Kind{}).playerId;
}

} // namespace standin
