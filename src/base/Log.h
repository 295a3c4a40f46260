#pragma once

#include "base/Strings.h"

#include <initializer_list>
#include <source_location>
#include <string>
#include <string_view>

// The levelled log. `log` always prints; the others only in debug builds, which also keep their lines for `readLog`.
// Each takes a text and then any further texts, numbers and booleans. Never log a key, a cookie or an address.
namespace Log {

inline constinit bool _debugMode = false;
inline constinit double _verbosity = 0;
// Tests turn the console off.
inline constinit bool printsToConsole = true;

inline constexpr double errorLevel = 0.5;
inline constexpr double warningLevel = 3.5;

void setDebugMode(bool isDebug);

// The first words of a line, with the place in the code that wrote them.
struct Opening {
    template <std::convertible_to<std::string_view> Words>
    Opening(const Words& words, std::source_location place = std::source_location::current())
        : words(words), place(place)
    {}

    std::string_view words;
    std::source_location place;
};

void writeLine(double level, const Opening& opening, std::initializer_list<std::string> values);

template <class... Values>
void write(double level, const Opening& opening, const Values&... values)
{
    if (level == 0 || (_debugMode && level <= _verbosity))
        writeLine(level, opening, {toText(values)...});
}

} // namespace Log

void log(Log::Opening opening, const auto&... values)
{
    Log::write(0, opening, values...);
}

void errorLog(Log::Opening opening, const auto&... values)
{
    Log::write(Log::errorLevel, opening, values...);
}

void log1(Log::Opening opening, const auto&... values)
{
    Log::write(1, opening, values...);
}

void log2(Log::Opening opening, const auto&... values)
{
    Log::write(2, opening, values...);
}

void log3(Log::Opening opening, const auto&... values)
{
    Log::write(3, opening, values...);
}

void log4(Log::Opening opening, const auto&... values)
{
    Log::write(3, opening, values...);
}

void warningLog(Log::Opening opening, const auto&... values)
{
    Log::write(Log::warningLevel, opening, values...);
}

// Prints in every build, without prefix, and is not kept. Nothing in the game calls it.
void blueLog(std::string_view text);

// The kept lines, newest first.
std::string readLog();
void clearLog();
