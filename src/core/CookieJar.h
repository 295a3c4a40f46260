#pragma once

#include "platform/Transport.h"

#include <map>
#include <string>

// The cookies that servers have set, kept between runs. Each goes back only to the host that set it.
class CookieJar {
public:
    CookieJar();

    // The value of the "Cookie" header for this host; empty if it has set none.
    std::string header(const std::string& host) const;
    // Takes what the reply's "Set-Cookie" headers set or withdraw.
    void parseResposeHeader(const std::string& host, const HttpHeaders& headers);

private:
    std::string path_;
    // By host, then by name.
    std::map<std::string, std::map<std::string, std::string>> cookies_;
};
