/*
 * Words times and percentages for the player, fits display objects into a given room and asks for
 * the accounts permission. Durations are whole seconds split by integer division, so what is left
 * below the smallest unit shown is dropped. `getAge` and `remainTimeFromNow` take server times and
 * go through `secondsLeft`, so they are only as right as the last `serverClock.setNow`.
 */
#include "core/Toolbox.h"

#include "core/Build.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "platform/Phone.h"
#include "scene/SceneManager.h"

#include <algorithm>

namespace Toolbox {

namespace {

// Zero and negative counts take `oneKey`, just as 1 does.
std::string counted(Seconds count, const char* oneKey, const char* manyKey)
{
    return Language.localizedString(count > 1 ? manyKey : oneKey, {{"num", count}});
}

} // namespace

std::string getAppVersion()
{
    return Build::appVersion;
}

std::string getTimeStringFromNumberOfSeconds(Seconds seconds)
{
    // Seconds last until two minutes: 119 gives "119 s", 120 gives "2 m".
    if (seconds < 2 * minute)
        return Language.adjustNumber(seconds) + " s";
    if (seconds < hour)
        return Language.adjustNumber(seconds / minute) + " m";
    return Language.adjustNumber(concat(seconds / hour, " : ", twoDigits(seconds % hour / minute)));
}

std::string getRemainingTime(Seconds seconds, TimeStyle style)
{
    // An overdue time shows as zero instead of with minus signs.
    seconds = std::max<Seconds>(seconds, 0);
    const Seconds days = seconds / day;
    const Seconds hours = seconds % day / hour;
    const Seconds minutes = seconds % hour / minute;
    // Days are left out, not turned into hours: 90000 seconds, a day and an hour, give "01:00:00".
    // This style and the next keep Western digits.
    if (style == TimeStyle::small)
        return (hours > 0 ? twoDigits(hours) + ":" : "") + twoDigits(minutes) + ":" + twoDigits(seconds % minute);
    if (style == TimeStyle::normal)
        return days > 0 ? concat(days, " d ", hours, "h") : concat(hours, " h ", minutes, "m");
    if (days > 0)
        return counted(days, "day", "days") + " " + counted(hours, "hour", "hours");
    return counted(hours, "hour", "hours") + " " + counted(minutes, "min", "mins");
}

std::string percentage(double number)
{
    const std::string digits = Language.adjustNumber(number);
    return Language.isLanguageRightToLeft() ? Language["%"] + digits : digits + Language["%"];
}

std::string getLength(Seconds seconds)
{
    const Seconds minutes = seconds % hour / minute;
    if (seconds < hour)
        return counted(minutes, "length min", "length mins");
    const std::string hours = counted(seconds / hour, "length hour", "length hours");
    return minutes > 0 ? hours + " " + counted(minutes, "length min", "length mins") : hours;
}

std::string getAge(Seconds start)
{
    constexpr Seconds month = 30 * day;
    // `secondsLeft` is negative for a past time, so the minus sign makes the age positive. An age
    // of 45 days then gives 45 / 30 = 1 month.
    const Seconds age = -secondsLeft(start);
    if (age >= month)
        return counted(age / month, "month ago", "months ago");
    if (age >= day)
        return counted(age / day, "day ago", "days ago");
    if (age >= hour)
        return counted(age / hour, "hour ago", "hours ago");
    return counted(age / minute, "min ago", "mins ago");
}

RemainingTime remainTimeFromNow(Seconds end)
{
    // The clock is read once, so that all four fields describe the same moment. Hours aren't cut
    // at a day: 90000 seconds left give "25", "00", "00".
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
    // An empty object would make the divisions below divide by zero.
    if (object.size().isEmpty())
        return;
    // The smaller ratio lets both sides fit: 200 by 100 in a room of 100 by 100 gives min(1, 0.5)
    // = 0.5.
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
    // Captures copies, since the answer to the request may come after this function has returned.
    const auto goOn = [=](bool isGranted) {
        if (isGranted)
            return callIfSet(onGranted);
        showSimpleDialog({.title = "Settings Redirect Title", .text = "Permission Alert", .action = [=] {
                              scenes.showOverlay(overlayOnRefusal);
                          }});
    };
    // With the permission already there, `onGranted` runs before this function returns.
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
    // Means that the matter was taken up, not that access was granted.
    return true;
}

} // namespace Toolbox
