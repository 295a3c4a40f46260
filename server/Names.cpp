#include "server/Names.h"

#include "base/Strings.h"
#include "server/NewAccounts.h"

namespace standin {

bool isFitName(const Tuning& tuning, const std::string& name)
{
    const std::u32string letters = utf8::decode(name);
    const auto isControl = [](char32_t letter) { return letter < U' ' || (letter >= 0x7F && letter < 0xA0); };
    return !letters.empty() && std::ssize(letters) <= tuning.Player_MaxPlayerNameLength && trimmed(name) == name &&
           std::ranges::none_of(letters, isControl) && lowerCase(name).find(lowerCase(temporaryNameMark)) == name.npos;
}

bool isNameTaken(const Call& call, const std::string& name, int playerId)
{
    return call.database.count<Account>("WHERE lower(json_extract(data, '$.name')) = lower(?) AND id != ?", name,
                                        playerId) > 0;
}

} // namespace standin
