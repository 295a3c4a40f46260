#include "core/CookieJar.h"

#include "base/Fields.h"
#include "base/Files.h"
#include "base/Strings.h"
#include "base/Url.h"
#include "core/FileNames.h"
#include "core/ServerTime.h"
#include "platform/HttpDate.h"
#include "platform/Platform.h"

#include <algorithm>
#include <span>

namespace {

// Anything else could break out of the header that carries the cookie back.
bool isPrintable(std::string_view text)
{
    return std::ranges::all_of(text, [](char c) { return c >= ' ' && c <= '~'; });
}

// "Max-Age" holds over "Expires".
bool withdraws(std::span<const std::string> attributes, Seconds now)
{
    std::optional<Seconds> age;
    std::optional<Seconds> end;
    for (const std::string& attribute : attributes) {
        const auto [name, value] = splitPair(attribute);
        if (lowerCase(name) == "max-age")
            age = Json(value).asInteger();
        else if (lowerCase(name) == "expires")
            end = parseHttpDate(value);
    }
    return age ? *age <= 0 : end && *end <= now;
}

} // namespace

CookieJar::CookieJar() : path_(platform.folders.documents + Path_Cookies)
{
    readJsonFile(path_).into(cookies_);
}

std::string CookieJar::header(const std::string& host) const
{
    std::string text;
    if (const auto found = cookies_.find(host); found != cookies_.end())
        for (const auto& [name, value] : found->second)
            text += concat(' ', name, '=', value, "; ");
    return text;
}

void CookieJar::parseResposeHeader(const std::string& host, const HttpHeaders& headers)
{
    const auto before = cookies_;
    // By the sender's own clock if it can be had: before the first load, a device that runs ahead would end good
    // cookies.
    const Seconds now = dateOf(headers).value_or(serverNow());
    for (const std::string& header : headerValues(headers, "Set-Cookie")) {
        // The cookie comes first; the rest are its attributes.
        const auto pieces = split(header, ';');
        const auto [name, value] = splitPair(pieces.front());
        if (name.empty() || !isPrintable(pieces.front()))
            continue;
        if (value.empty() || withdraws(std::span(pieces).subspan(1), now))
            cookies_[host].erase(name);
        else
            cookies_[host][name] = value;
    }
    if (cookies_ != before)
        writeFile(path_, Json::from(cookies_).dump());
}
