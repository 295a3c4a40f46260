#include "platform/HttpDate.h"

#include <curl/curl.h>

std::optional<Seconds> parseHttpDate(const std::string& text)
{
    const Seconds time = curl_getdate(text.c_str(), nullptr);
    return time != -1 ? std::optional(time) : std::nullopt;
}
