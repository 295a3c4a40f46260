#pragma once

#include "base/Json.h"

#include <string>
#include <string_view>
#include <utility>

// The parts of an address such as "https://host:8443/cards/evolve?t=5".
struct Url {
    // In lower case, without the port. Empty if the address begins with its path.
    std::string host{};
    // Without the leading slash, its escapes undone.
    std::string path{};
    std::string query{};

    static Url parse(std::string_view text);
};

bool isWebAddress(std::string_view text);
// Whether it has the form of one. Nothing checks whose it is.
bool looksLikeEmail(const std::string& address);

// The rest of a link that begins so.
std::optional<std::string> textAfter(std::string_view link, std::string_view start);

// "name=value" as its two sides, without the blanks around them.
std::pair<std::string, std::string> splitPair(std::string_view text);

// A form or a query, "a=1&b=2", from and to an object of texts.
Json parseForm(std::string_view text);
std::string encodeForm(const Json& fields);
// The same for a server that is given its fields in a certain order.
using FieldList = std::vector<std::pair<std::string, std::string>>;
std::string encodeInOrder(const FieldList& fields);
