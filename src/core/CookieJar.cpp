#include "core/CookieJar.h"

#include "base/Fields.h"
#include "base/Files.h"
#include "base/Strings.h"
#include "base/Url.h"
#include "core/FileNames.h"
#include "platform/Platform.h"

#include <algorithm>

namespace {

// Anything else could break out of the header that carries the cookie back.
bool isPrintable(std::string_view text)
{
    return std::ranges::all_of(text, [](char c) { return c >= ' ' && c <= '~'; });
}

bool withdraws(const std::string& attribute)
{
    const auto [name, value] = splitPair(attribute);
    return lowerCase(name) == "max-age" && Json(value).integer(1) <= 0;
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
    for (const std::string& header : headerValues(headers, "Set-Cookie")) {
        // The cookie comes first; the rest are its attributes.
        const auto pieces = split(header, ';');
        const auto [name, value] = splitPair(pieces.front());
        if (name.empty() || !isPrintable(pieces.front()))
            continue;
        if (value.empty() || std::any_of(pieces.begin() + 1, pieces.end(), withdraws))
            cookies_[host].erase(name);
        else
            cookies_[host][name] = value;
    }
    if (cookies_ != before)
        writeFile(path_, Json::from(cookies_).dump());
}
