/*
 * Shifts a time by the device's UTC offset, splits it into calendar fields and derives the
 * Gregorian or Persian date from them. The Persian date is worked out from the day of the year,
 * counted from 0, and the day on which the Persian year begins.
 */
#include "core/DateConvert.h"

#include "core/Language.h"
#include "core/Toolbox.h"

#include <algorithm>
#include <ctime>

namespace DateConvert {

namespace {

constexpr const char* persianMonths[] = {"فروردين", "ارديبهشت", "خرداد", "تير", "مرداد", "شهريور",
                                         "مهر",     "آبان",     "آذر",   "دی",  "بهمن",  "اسفند"};
constexpr const char* gregorianMonths[] = {"January", "February", "March",     "April",   "May",      "June",
                                           "July",    "August",   "September", "October", "November", "December"};

std::tm localTime(Seconds time)
{
    constexpr Seconds endOfYear9999 = 253'402'300'799;
    // The offset is in minutes: 210 becomes 12,600 seconds. Clamping comes first, so a negative
    // time counts as 0.
    const std::time_t shifted = std::clamp<Seconds>(time, 0, endOfYear9999) + platform.device.utcOffset * 60;
    std::tm local{};
    gmtime_r(&shifted, &local);
    return local;
}

} // namespace

Date localDate(Seconds time)
{
    const std::tm local = localTime(time);
    return {local.tm_year + 1900, local.tm_mon + 1, local.tm_mday};
}

// The Persian year begins on 20 or 21 March with six months of 31 days; the others have 30, the last one 29 or 30.
PersianDate persianDate(Seconds time)
{
    constexpr int firstHalfDays = 6 * 31;

    const std::tm local = localTime(time);
    const int year = local.tm_year + 1900;
    // Day 79 is 21 March in a common year and 20 March in a leap year; leap years before 1996
    // start on day 80, again 21 March.
    const int daysBeforeNewYear = year % 4 == 0 && year < 1996 ? 80 : 79;

    if (local.tm_yday < daysBeforeNewYear) {
        // 1 January falls in the tenth month, on its 11th day or, after a leap year, its 12th: for
        // 2021, 0 + 11 gives day 12 of 1399.
        const int sinceTenthMonth = local.tm_yday + (year > 1996 && year % 4 == 1 ? 11 : 10);
        return {year - 622, persianMonths[9 + sinceTenthMonth / 30], sinceTenthMonth % 30 + 1};
    }
    const int sinceNewYear = local.tm_yday - daysBeforeNewYear;
    if (sinceNewYear < firstHalfDays)
        return {year - 621, persianMonths[sinceNewYear / 31], sinceNewYear % 31 + 1};
    // 23 September 2023 is day 265: 265 - 79 - 186 = 0, the first day of the seventh month of
    // 1402.
    const int sinceSeventhMonth = sinceNewYear - firstHalfDays;
    return {year - 621, persianMonths[6 + sinceSeventhMonth / 30], sinceSeventhMonth % 30 + 1};
}

std::string convertTimeToDate(Seconds time, Calendar calendar)
{
    using Toolbox::twoDigits;
    const std::tm local = localTime(time);
    const std::string clock = twoDigits(local.tm_hour) + ":" + twoDigits(local.tm_min);
    if (calendar == Calendar::gregorian)
        return concat(clock, ", ", gregorianMonths[local.tm_mon], " ", twoDigits(local.tm_mday), ", ",
                      local.tm_year + 1900);
    // Takes the unshifted time, since `persianDate` adds the offset itself.
    const PersianDate date = persianDate(time);
    return concat(Language.adjustNumber(clock), ", ", date.monthName, " ", Language.adjustNumber(date.day), ", ",
                  Language.adjustNumber(date.year));
}

} // namespace DateConvert
