#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

// The shortest text that reads back as the same number: "12", "0.5".
std::string numberToText(double number);

template <class Value>
std::string toText(const Value& value)
{
    if constexpr (std::same_as<Value, bool>)
        return value ? "true" : "false";
    else if constexpr (std::same_as<Value, char>)
        return std::string(1, value);
    else if constexpr (std::integral<Value>)
        return std::to_string(value);
    else if constexpr (std::is_enum_v<Value>)
        return std::to_string(std::underlying_type_t<Value>(value));
    else if constexpr (std::floating_point<Value>)
        return numberToText(value);
    else
        return std::string(value);
}

// Texts and numbers, one after the other: `concat("League", 3, ".png")`.
template <class... Values>
std::string concat(const Values&... values)
{
    std::string text;
    ((text += toText(values)), ...);
    return text;
}

std::vector<std::string> split(std::string_view text, char separator);
std::string_view trimmed(std::string_view text);
std::string replaceAll(std::string_view text, std::string_view from, std::string_view to);
// Changes ASCII letters only.
std::string lowerCase(std::string_view text);

namespace utf8 {

// Bytes that are no UTF-8 become U+FFFD.
std::u32string decode(std::string_view text);
std::string encode(std::u32string_view characters);

} // namespace utf8
