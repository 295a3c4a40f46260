/*
 * Reads HTTP dates through curl and gives nothing where a date is missing or unreadable.
 */
#include "platform/HttpDate.h"

#include <curl/curl.h>

std::optional<Seconds> parseHttpDate(const std::string& text)
{
    const Seconds time = curl_getdate(text.c_str(), nullptr);
    return time != -1 ? std::optional(time) : std::nullopt;
}

std::optional<Seconds> dateOf(const HttpHeaders& headers)
{
    // If the header was sent more than once, the first counts.
    const auto dates = headerValues(headers, "Date");
    return dates.empty() ? std::nullopt : parseHttpDate(dates.front());
}
