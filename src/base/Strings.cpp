/*
 * Turns numbers into text, cuts and replaces text, and converts between UTF-8 and code points. The
 * helpers keep no state. Those that scan shorten their own view of the text from the front, so the
 * caller's text stays as it was. Decoding never fails: a bad byte becomes a replacement character
 * and reading goes on behind it.
 */
#include "base/Strings.h"

#include <charconv>

std::string numberToText(double number)
{
    // Fixed notation writes out every digit, so 1e308 alone needs 309 characters.
    char text[400];
    return {text, std::to_chars(text, std::end(text), number, std::chars_format::fixed).ptr};
}

std::vector<std::string> split(std::string_view text, char separator)
{
    std::vector<std::string> pieces;
    while (true) {
        const size_t end = text.find(separator);
        // Without a further separator this takes the whole rest. "a,,b" gives "a", "" and "b", and
        // an empty text gives one empty piece.
        pieces.emplace_back(text.substr(0, end));
        if (end == text.npos)
            return pieces;
        text.remove_prefix(end + 1);
    }
}

std::string_view trimmed(std::string_view text)
{
    constexpr std::string_view blanks = " \t\r\n";
    const size_t first = text.find_first_not_of(blanks);
    if (first == text.npos)
        return {};
    return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

std::string replaceAll(std::string_view text, std::string_view from, std::string_view to)
{
    std::string result;
    // An empty `from` would be found at the front forever, so it leaves the text unchanged. What
    // was put in is not searched again.
    for (size_t found; !from.empty() && (found = text.find(from)) != text.npos;) {
        result.append(text.substr(0, found)).append(to);
        text.remove_prefix(found + from.size());
    }
    return result.append(text);
}

std::string lowerCase(std::string_view text)
{
    std::string result(text);
    for (char& letter : result)
        if (letter >= 'A' && letter <= 'Z')
            letter += 'a' - 'A';
    return result;
}

namespace utf8 {

namespace {

constexpr char32_t replacement = 0xFFFD;

// Takes one character off the front of `text`, or one byte if no character begins there.
char32_t takeCharacter(std::string_view& text)
{
    const auto first = static_cast<unsigned char>(text.front());
    text.remove_prefix(1);
    if (first < 0x80)
        return first;
    const size_t following = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    // On failure only the first byte has been taken, so the next call starts at the byte after it
    // and can still find a good character there.
    if (first < 0xC2 || first > 0xF4 || text.size() < following)
        return replacement;

    // The mask keeps the payload of the leading byte. E2 82 AC has two bytes following: 2, then 2
    // * 64 + 2 = 130, then 130 * 64 + 44 = 8364, which is U+20AC.
    char32_t character = first & (0x3F >> following);
    for (const char byte : text.substr(0, following)) {
        if ((byte & 0xC0) != 0x80)
            return replacement;
        character = character << 6 | (byte & 0x3F);
    }
    // The smallest character that needs so many following bytes. A lower one was written longer
    // than necessary and is refused.
    constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};
    const bool isSurrogate = character >= 0xD800 && character <= 0xDFFF;
    if (character < smallest[following] || character > 0x10FFFF || isSurrogate)
        return replacement;
    text.remove_prefix(following);
    return character;
}

} // namespace

std::u32string decode(std::string_view text)
{
    std::u32string characters;
    while (!text.empty())
        characters += takeCharacter(text);
    return characters;
}

std::string encode(std::u32string_view characters)
{
    constexpr unsigned char leadingBits[] = {0, 0xC0, 0xE0, 0xF0};
    std::string text;
    for (const char32_t character : characters) {
        // U+20AC passes two of the three limits, so two bytes follow, and the first is 0xE0 | 2 =
        // 0xE2.
        int following = (character >= 0x80) + (character >= 0x800) + (character >= 0x10000);
        text += char(leadingBits[following] | character >> 6 * following);
        while (following-- > 0)
            text += char(0x80 | (character >> 6 * following & 0x3F));
    }
    return text;
}

} // namespace utf8
