#include "core/Toolbox.h"

#include "base/Json.h"
#include "core/Build.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "platform/Phone.h"
#include "scene/SceneManager.h"

#include <algorithm>
#include <cmath>

namespace Toolbox {

namespace {

constexpr std::string_view digits = "0123456789";

constexpr std::u32string_view westernSigns = U"0123456789,?";
constexpr std::u32string_view persianSigns =
    U"\u06F0\u06F1\u06F2\u06F3\u06F4\u06F5\u06F6\u06F7\u06F8\u06F9\u060C\u061F";

constexpr Seconds minute = 60;
constexpr Seconds hour = 60 * minute;
constexpr Seconds day = 24 * hour;

std::string translated(std::string_view text, std::u32string_view from, std::u32string_view to)
{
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

std::string counted(Seconds count, const char* oneKey, const char* manyKey)
{
    return Language.localizedString(count > 1 ? manyKey : oneKey, {{"num", count}});
}

} // namespace

std::string stringThousandCommaSeperated(std::string_view text)
{
    std::string grouped(text);
    const std::size_t start = text.find_first_of(digits);
    if (start == text.npos)
        return grouped;
    for (std::size_t end = std::min(text.find_first_not_of(digits, start), text.size()); end > start + 3; end -= 3)
        grouped.insert(end - 3, ",");
    return grouped;
}

std::string shortenLongNumber(double number)
{
    const std::int64_t whole = Json(std::floor(number)).int64();
    const std::int64_t size = std::abs(whole);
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
    return concat(groupedNumber.substr(0, groupedNumber.size() - 4), " K");
}

std::optional<double> convertShortenNumbers(std::string_view text)
{
    constexpr std::string_view units = "KMB";
    std::string plain = replaceAll(convertPersianNumberToEnglish(text), ",", "");
    const std::size_t unit = plain.empty() ? units.npos : units.find(plain.back());
    if (unit != units.npos)
        plain.pop_back();
    const auto number = Json(trimmed(plain)).asNumber();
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
    const std::size_t start = std::min<std::size_t>(std::max(first, 1) - 1, characters.size());
    return utf8::encode(characters.substr(start, std::max(count, 0)));
}

std::vector<std::string> splitString(std::string_view text, std::string_view separators)
{
    std::vector<std::string> pieces;
    for (std::size_t start = text.find_first_not_of(separators); start != text.npos;) {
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
    const char32_t first = utf8::decode(text).front();
    // The block from U+2000 holds the right-to-left mark.
    return isInArabicBlock(first) || (first >= 0x2000 && first <= 0x2FFF) ||
           std::u32string_view(U" ()[]").find(first) != std::u32string_view::npos;
}

bool isStringPersianInAndroid(std::string_view text)
{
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
    installedParts.resize(requiredParts.size(), "0");
    const auto value = [](const std::string& part) { return Json(part).number(); };
    return !std::ranges::lexicographical_compare(installedParts, requiredParts, {}, value, value);
}

std::string getAppVersion()
{
    return Build::appVersion;
}

std::string getTimeStringFromNumberOfSeconds(Seconds seconds)
{
    if (seconds < 2 * minute)
        return Language.adjustNumber(seconds) + " s";
    if (seconds < hour)
        return Language.adjustNumber(seconds / minute) + " m";
    return Language.adjustNumber(concat(seconds / hour, " : ", twoDigits(seconds % hour / minute)));
}

std::string getRemainingTime(Seconds seconds, TimeStyle style)
{
    seconds = std::max<Seconds>(seconds, 0);
    const Seconds days = seconds / day;
    const Seconds hours = seconds % day / hour;
    const Seconds minutes = seconds % hour / minute;
    if (style == TimeStyle::small)
        return (hours > 0 ? twoDigits(hours) + ":" : "") + twoDigits(minutes) + ":" + twoDigits(seconds % minute);
    if (style == TimeStyle::normal)
        return days > 0 ? concat(days, " d ", hours, "h") : concat(hours, " h ", minutes, "m");
    if (days > 0)
        return counted(days, "day", "days") + " " + counted(hours, "hour", "hours");
    return counted(hours, "hour", "hours") + " " + counted(minutes, "min", "mins");
}

RemainingTime remainTimeFromNow(Seconds end)
{
    const Seconds left = secondsLeft(end);
    if (left < 0)
        return {left};
    return {left, twoDigits(left / hour), twoDigits(left % hour / minute), twoDigits(left % minute)};
}

std::string twoDigits(std::int64_t number)
{
    return concat(number >= 0 && number < 10 ? "0" : "", number);
}

void fitImage(DisplayObject& object, Size room, bool mayEnlarge)
{
    if (object.size().isEmpty())
        return;
    const double factor = std::min(room.height / object.height(), room.width / object.width());
    if (factor <= 1 || mayEnlarge) {
        object.xScale *= factor;
        object.yScale *= factor;
    }
}

bool checkContactsPermission(Action onGranted, const std::string& overlayOnRefusal)
{
    constexpr char permission[] = "android.permission.GET_ACCOUNTS";
    constexpr int firstApiLevelThatAsks = 23;

    const auto apiLevel = platform.device.androidApiLevel;
    if (!apiLevel)
        return false;
    const auto goOn = [=](bool isGranted) {
        if (isGranted)
            return callIfSet(onGranted);
        showSimpleDialog({.title = "Settings Redirect Title", .text = "Permission Alert", .action = [=] {
                              scenes.showOverlay(overlayOnRefusal);
                          }});
    };
    if (*apiLevel < firstApiLevelThatAsks || phone.grantedPermissions.contains(permission))
        goOn(true);
    else
        phone.requestAppPermission({.permission = permission,
                                    .urgency = "Critical",
                                    .rationaleTitle = Language["Rationale Title"],
                                    .rationaleDescription = Language["Rationale Description"],
                                    .settingsRedirectTitle = Language["Settings Redirect Title"],
                                    .settingsRedirectDescription = Language["Settings Redirect Description"]},
                                   goOn);
    return true;
}

} // namespace Toolbox
