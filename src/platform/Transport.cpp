/*
 * Compares names in lower case on both sides; a name that doesn't occur gives an empty list.
 */
#include "platform/Transport.h"

#include "base/Strings.h"

std::vector<std::string> headerValues(const HttpHeaders& headers, std::string_view name)
{
    std::vector<std::string> values;
    for (const auto& [headerName, value] : headers)
        if (lowerCase(headerName) == lowerCase(name))
            values.push_back(value);
    return values;
}
