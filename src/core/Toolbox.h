#pragma once

#include "base/Geometry.h"
#include "base/Seconds.h"
#include "base/Signal.h"
#include "base/Strings.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

class DisplayObject;

// Small stateless helpers for numbers, texts, times and the device.
namespace Toolbox {

// These give Western digits: pass the result through `Language.adjustNumber`.

// Groups the first run of digits: "1,234,567".
std::string stringThousandCommaSeperated(std::string_view text);
std::string stringThousandCommaSeperated(Arithmetic auto number)
{
    return stringThousandCommaSeperated(toText(number));
}
// The whole part in at most four digits: "9,999", "10K", "1,234K", "12M".
std::string shortenLongNumber(double number);
// "12,345,678" gives "12,345 K". Up to seven characters stay as they are.
std::string addKForLargeNumber(std::string_view groupedNumber);
// "1,234K" gives 1234000, in Western or Persian digits.
std::optional<double> convertShortenNumbers(std::string_view text);

// Digits, the comma and the question mark.
std::string convertEnglishNumberToPersian(std::string_view text);
std::string convertPersianNumberToEnglish(std::string_view text);

int stringUTFLength(std::string_view text);
// `first` counts characters from 1.
std::string utf8sub(std::string_view text, int first, int count);
// At most so many characters, and three dots if there were more.
std::string shortened(const std::string& text, int longest);
// Each character of `separators` separates. No piece is empty.
std::vector<std::string> splitString(std::string_view text, std::string_view separators = " \t\n\r\f\v");

// Whether what a player typed should be aligned right: by its first character, and by its first letter.
bool isFirstCharachterInPersian(std::string_view text);
bool isStringPersianInAndroid(std::string_view text);

// Whether the dotted version `required` is no newer than `installed`. False if either is empty.
bool checkVersionIsCorrect(std::string_view required, std::string_view installed);
std::string getAppVersion();

// "90 s", "45 m" or "1 : 02", in the digits of the language.
std::string getTimeStringFromNumberOfSeconds(Seconds seconds);

enum class TimeStyle {
    large,  // "2 days 3 hours", in the words and digits of the language
    normal, // "2 d 3h"
    small,  // "03:15:09" or "15:09", without the days
};
std::string getRemainingTime(Seconds seconds, TimeStyle style = TimeStyle::large);

// "20%", in the digits of the language. In Persian the sign stands on the left, so what shows this is `isLeftToRight`.
std::string percentage(double number);

// How long something lasts, for a sentence: "5 hours", "45 minutes" or "1 hour 30 minutes".
std::string getLength(Seconds seconds);

// How long ago a time of the server was: "5 min ago".
std::string getAge(Seconds start);

struct RemainingTime {
    // Negative once the time has passed.
    Seconds remaining = 0;
    // Two Western digits each, or more for the hours. All "0" once the time has passed.
    std::string hours = "0";
    std::string minutes = "0";
    std::string seconds = "0";
};
// `end` is a time of the server.
RemainingTime remainTimeFromNow(Seconds end);

// 7 gives "07".
std::string twoDigits(std::int64_t number);

// Scales it evenly so that it fits the room.
void fitImage(DisplayObject& object, Size room, bool mayEnlarge = false);

// Runs `onGranted` once the game may see the device's accounts. After a refusal an alert leads back to the overlay of
// that path. False, and nothing happens, on a device that knows no such permission.
bool checkContactsPermission(Action onGranted, const std::string& overlayOnRefusal);

} // namespace Toolbox
