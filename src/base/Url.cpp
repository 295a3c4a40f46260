/*
 * Takes addresses, links and forms apart and puts forms together. Parsing works by one pattern:
 * `takeUntil` cuts off the front and leaves the separator in place, then `withoutFirst` drops it.
 * Both accept an empty text, so a missing part comes out empty. Forms are split before their
 * escapes are undone, so that an escaped "&" or "=" stays part of its value.
 */
#include "base/Url.h"

#include "base/Codecs.h"
#include "base/Strings.h"

#include <algorithm>

namespace {

// Takes what stands before the first of the separators off the front of `text`.
std::string_view takeUntil(std::string_view& text, std::string_view separators)
{
    const std::string_view front = text.substr(0, text.find_first_of(separators));
    text.remove_prefix(front.size());
    return front;
}

std::string_view withoutFirst(std::string_view text)
{
    return text.empty() ? text : text.substr(1);
}

} // namespace

Url Url::parse(std::string_view text)
{
    Url url;
    text = takeUntil(text, "#");
    if (const auto schemeEnd = text.find("://"); schemeEnd < text.find_first_of("/?")) {
        text.remove_prefix(schemeEnd + 3);
        std::string_view authority = takeUntil(text, "/?");
        // Drops a user name before the host. Without "@", `npos` + 1 wraps to 0 and nothing is
        // removed.
        authority.remove_prefix(authority.rfind('@') + 1);
        url.host = lowerCase(takeUntil(authority, authority.starts_with('[') ? "]" : ":"));
    }
    // Only in a query does "+" stand for a blank.
    url.path = urlDecode(replaceAll(withoutFirst(takeUntil(text, "?")), "+", "%2B"));
    // The query keeps its escapes, since undoing them here would blur where its fields end.
    url.query = withoutFirst(text);
    return url;
}

bool isWebAddress(std::string_view text)
{
    return text.starts_with("https://") || text.starts_with("http://");
}

bool looksLikeEmail(const std::string& address)
{
    constexpr std::size_t longest = 254;
    // Two halves mean exactly one "@".
    const auto halves = split(address, '@');
    return address.size() <= longest && halves.size() == 2 && !halves[0].empty() &&
           halves[1].find('.') != address.npos && !halves[1].starts_with('.') && !halves[1].ends_with('.') &&
           std::ranges::none_of(address, [](unsigned char letter) { return letter <= ' '; });
}

std::optional<std::string> textAfter(std::string_view link, std::string_view start)
{
    // A link equal to `start` gives an empty text, which differs from no match.
    return link.starts_with(start) ? std::optional<std::string>(link.substr(start.size())) : std::nullopt;
}

std::pair<std::string, std::string> splitPair(std::string_view text)
{
    // Only the first "=" divides: "a=b=c" gives "a" and "b=c". Without one, the value is empty.
    const std::string name(trimmed(takeUntil(text, "=")));
    return {name, std::string(trimmed(withoutFirst(text)))};
}

Json parseForm(std::string_view text)
{
    Json fields = Json::object();
    for (const std::string& piece : split(text, '&'))
        if (const auto [name, value] = splitPair(piece); !name.empty())
            fields.set(urlDecode(name), urlDecode(value));
    return fields;
}

std::string encodeForm(const Json& fields)
{
    std::string text;
    for (const auto& [name, value] : fields.members())
        text += concat(text.empty() ? "" : "&", urlEncode(name), '=', urlEncode(value.text(value.dump())));
    return text;
}

std::string encodeInOrder(const FieldList& fields)
{
    std::string text;
    // Only the values are escaped. Names go out as they stand, so they must need no escaping.
    for (const auto& [name, value] : fields)
        text += concat(text.empty() ? "" : "&", name, '=', percentEncode(value));
    return text;
}
