/*
 * Judges a text letter by letter once it is decoded from UTF-8, and builds the rules for names on
 * that. A free name has to pass the test of its form first, then the one for the mark of temporary
 * names, and only then is the database asked. Nothing here changes or reserves a name, so a caller
 * who has found one free must still save it.
 */
#include "server/Names.h"

#include "base/Strings.h"
#include "core/Tuning.h"
#include "server/NewAccounts.h"

namespace standin {

namespace {

// Control characters, blanks other than the plain one, and all that shows nothing or turns the text round.
constexpr std::pair<char32_t, char32_t> unseenRanges[] = {
    {0x0000, 0x001F}, {0x007F, 0x00A0},   {0x00AD, 0x00AD},   {0x034F, 0x034F},   {0x061C, 0x061C}, {0x115F, 0x1160},
    {0x1680, 0x1680}, {0x17B4, 0x17B5},   {0x180B, 0x180F},   {0x2000, 0x200F},   {0x2028, 0x202F}, {0x205F, 0x206F},
    {0x2800, 0x2800}, {0x3000, 0x3000},   {0x3164, 0x3164},   {0xFE00, 0xFE0F},   {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0},
    {0xFFF0, 0xFFFF}, {0x1BCA0, 0x1BCA3}, {0x1D173, 0x1D17A}, {0xE0000, 0xE0FFF},
};

bool isUnseen(char32_t letter)
{
    // Both ends belong to a range, so a single letter is written as a range from itself to itself.
    return std::ranges::any_of(unseenRanges,
                               [letter](auto range) { return letter >= range.first && letter <= range.second; });
}

// The Latin and Arabic accents, which need a letter to stand on.
bool isAccent(char32_t letter)
{
    return (letter >= 0x0300 && letter <= 0x036F) || (letter >= 0x064B && letter <= 0x065F);
}

// Persian spelling needs it between two of its letters.
bool isHalfSpace(const std::u32string& letters, std::size_t place)
{
    const auto isPersian = [](char32_t letter) { return letter >= 0x0621 && letter <= 0x06D3; };
    // At the last place this reads the null character that a string holds at its own size. That
    // isn't Persian, so a half space at the end is refused.
    return letters[place] == 0x200C && place > 0 && isPersian(letters[place - 1]) && isPersian(letters[place + 1]);
}

} // namespace

bool isFitLine(const std::string& text, int mostLetters)
{
    // Counts code points, not bytes: a Persian letter takes two bytes but is one letter here.
    const std::u32string letters = utf8::decode(text);
    for (std::size_t place = 0; place < letters.size(); ++place)
        if (isUnseen(letters[place]) && !isHalfSpace(letters, place))
            return false;
    // The plain blank isn't among the unseen ranges, so only the comparison with the trimmed text
    // keeps it from the ends.
    return !letters.empty() && !isAccent(letters[0]) && std::ssize(letters) <= mostLetters && trimmed(text) == text;
}

bool isFitName(const Tuning& tuning, const std::string& name)
{
    // Both sides are lowered, so "Newbie7" is refused too.
    return isFitLine(name, tuning.Player_MaxPlayerNameLength) &&
           lowerCase(name).find(lowerCase(temporaryNameMark)) == name.npos;
}

bool isNameTaken(const Call& call, const std::string& name, int playerId)
{
    return call.database.count<Account>("WHERE name = ? AND id != ?", name, playerId) > 0;
}

bool isFreeName(const Call& call, const std::string& name)
{
    // With 0 for the player no account is excepted, so his own present name isn't free to him
    // either.
    return isFitName(call.tuning, name) && !isNameTaken(call, name, 0);
}

} // namespace standin
