#pragma once

#include "platform/Platform.h"

#include <string>

// Times as dates, in the device's time zone.
namespace DateConvert {

enum class Calendar { persian, gregorian };

struct PersianDate {
    int year = 0;
    std::string monthName{};
    int day = 0;

    bool operator==(const PersianDate&) const = default;
};

// By the Gregorian calendar.
struct Date {
    int year = 0;
    int month = 0;
    int day = 0;
};

Date localDate(Seconds time);
PersianDate persianDate(Seconds time);

// "09:05, September 23, 2023". The Persian form has the digits of the language.
std::string convertTimeToDate(Seconds time, Calendar calendar);

} // namespace DateConvert
