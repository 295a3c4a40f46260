// The helpers that need no running game. The stand-in server links them too.
#include "core/Toolbox.h"

#include "base/Json.h"

#include <algorithm>
#include <cmath>

namespace Toolbox {

namespace {

constexpr std::string_view digits = "0123456789";

// The two strings pair up by position, so they must keep the same length and order: `translated`
// uses an index found in one to read the other.
constexpr std::u32string_view westernSigns = U"0123456789,?";
constexpr std::u32string_view persianSigns =
    U"\u06F0\u06F1\u06F2\u06F3\u06F4\u06F5\u06F6\u06F7\u06F8\u06F9\u060C\u061F";

std::string translated(std::string_view text, std::u32string_view from, std::u32string_view to)
{
    // Decoded first because a Persian digit takes two bytes in UTF-8. Here each sign is one
    // element and can be swapped in place.
    std::u32string characters = utf8::decode(text);
    for (char32_t& character : characters)
        if (const std::size_t place = from.find(character); place != from.npos)
            character = to[place];
    return utf8::encode(characters);
}

bool isInArabicBlock(char32_t character)
{
    return character >= 0x600 && character <= 0x6FF;
}

} // namespace

std::string stringThousandCommaSeperated(std::string_view text)
{
    std::string grouped(text);
    const std::size_t start = text.find_first_of(digits);
    if (start == text.npos)
        return grouped;
    // Works from the right, so an insertion never shifts the places still to come. "1234567" gets
    // a comma at 4, then at 1, and stops as `end` reaches 1. `min` replaces `npos` when the digits
    // run to the end of the text.
    for (std::size_t end = std::min(text.find_first_not_of(digits, start), text.size()); end > start + 3; end -= 3)
        grouped.insert(end - 3, 1, ',');
    return grouped;
}

std::string shortenLongNumber(double number)
{
    // Rounds down even below zero: -1.5 becomes -2.
    const std::int64_t whole = Json(std::floor(number)).int64();
    const std::int64_t size = std::abs(whole);
    // Each limit is ten times its unit, so at least two digits stand before the letter: 9,999,999
    // is still "9,999K", and 10,000,000 becomes "10M". `size` has no sign, so negative numbers
    // shorten at the same limits.
    if (size >= 10'000'000'000)
        return stringThousandCommaSeperated(whole / 1'000'000'000) + "B";
    if (size >= 10'000'000)
        return stringThousandCommaSeperated(whole / 1'000'000) + "M";
    if (size >= 10'000)
        return stringThousandCommaSeperated(whole / 1'000) + "K";
    return stringThousandCommaSeperated(whole);
}

std::string addKForLargeNumber(std::string_view groupedNumber)
{
    if (groupedNumber.size() <= 7)
        return std::string(groupedNumber);
    // The four characters cut off are the last comma and its three digits, so the text must end in
    // a full group.
    return concat(groupedNumber.substr(0, groupedNumber.size() - 4), " K");
}

std::optional<double> convertShortenNumbers(std::string_view text)
{
    constexpr std::string_view units = "KMB";
    // The digits are converted first, because that also turns Persian commas into the Western ones
    // removed here.
    std::string plain = replaceAll(convertPersianNumberToEnglish(text), ",", "");
    const std::size_t unit = plain.empty() ? units.npos : units.find(plain.back());
    if (unit != units.npos)
        plain.pop_back();
    const auto number = Json(trimmed(plain)).asNumber();
    // The place in `units` gives the power: K is 0 and means 1000 to the 1st, M is 1 and means
    // 1000 to the 2nd, so "1.5M" gives 1500000. If the rest isn't a number, the result stays
    // empty.
    return number && unit != units.npos ? *number * std::pow(1000, unit + 1) : number;
}

std::string convertEnglishNumberToPersian(std::string_view text)
{
    return translated(text, westernSigns, persianSigns);
}

std::string convertPersianNumberToEnglish(std::string_view text)
{
    return translated(text, persianSigns, westernSigns);
}

int stringUTFLength(std::string_view text)
{
    return int(utf8::decode(text).size());
}

std::string utf8sub(std::string_view text, int first, int count)
{
    const std::u32string characters = utf8::decode(text);
    // A `first` below 1 counts as 1. One beyond the text is held at its end, where `substr` gives
    // an empty text instead of throwing.
    const std::size_t start = std::min<std::size_t>(std::max(first, 1) - 1, characters.size());
    return utf8::encode(characters.substr(start, std::max(count, 0)));
}

std::string shortened(const std::string& text, int longest)
{
    return stringUTFLength(text) > longest ? utf8sub(text, 1, longest) + "..." : text;
}

std::vector<std::string> splitString(std::string_view text, std::string_view separators)
{
    std::vector<std::string> pieces;
    for (std::size_t start = text.find_first_not_of(separators); start != text.npos;) {
        // For the last piece this can be `npos`. `substr` then takes all that is left, and the
        // next search finds nothing, which ends the loop.
        const std::size_t end = text.find_first_of(separators, start);
        pieces.emplace_back(text.substr(start, end - start));
        start = text.find_first_not_of(separators, end);
    }
    return pieces;
}

bool isFirstCharachterInPersian(std::string_view text)
{
    if (text.empty())
        return false;
    // Only the first character decides. A leading space or bracket counts as right-to-left too,
    // unlike in `isStringPersianInAndroid`, which looks past them.
    const char32_t first = utf8::decode(text).front();
    // The block from U+2000 holds the right-to-left mark.
    return isInArabicBlock(first) || (first >= 0x2000 && first <= 0x2FFF) ||
           std::u32string_view(U" ()[]").find(first) != std::u32string_view::npos;
}

bool isStringPersianInAndroid(std::string_view text)
{
    // Digits, spaces and signs outside the Arabic block decide nothing, so "12 abc" is judged by
    // its "a". A text without a deciding character gives false.
    for (const char32_t character : utf8::decode(text)) {
        if (isInArabicBlock(character))
            return true;
        if ((character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z'))
            return false;
    }
    return false;
}

bool checkVersionIsCorrect(std::string_view required, std::string_view installed)
{
    if (required.empty() || installed.empty())
        return false;
    const auto requiredParts = splitString(required, ".");
    auto installedParts = splitString(installed, ".");
    // Makes both lists equally long: missing parts count as 0 and extra ones are dropped. An
    // installed "1.2.5" thus satisfies a required "1.2", and so does "1" a required "1.0".
    installedParts.resize(requiredParts.size(), "0");
    // Parts compare as numbers, since as text "10" would come before "9". With "1.10" required, an
    // installed "1.9" is older and gives false.
    const auto value = [](const std::string& part) { return Json(part).number(); };
    return !std::ranges::lexicographical_compare(installedParts, requiredParts, {}, value, value);
}

} // namespace Toolbox
