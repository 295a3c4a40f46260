/*
 * Turns each message into one stamped line on the standard error stream, and in debug mode also
 * keeps it in memory for readLog. writeLine tames the opening words and each value before joining
 * them, then picks the label and ink by level. The kept lines are shared between threads, so
 * adding, reading and clearing them all take the mutex.
 */
#include "base/Log.h"

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <mutex>
#include <ranges>
#include <unistd.h>
#include <vector>

namespace {

// The values are terminal colour codes, which print() puts straight into the escape sequence.
enum class Ink { Plain = 0, Red = 31, Yellow = 33, Blue = 34 };

// The stand-in server logs from several threads.
struct Memory {
    std::mutex mutex;
    std::vector<std::string> lines;
};

Memory& memory()
{
    static Memory instance;
    return instance;
}

std::string timeStamp()
{
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    char text[64];
    // strftime returns the length it wrote, or 0 if the buffer is too small, which gives an empty
    // stamp.
    return {text, std::strftime(text, sizeof text, "%c", &local)};
}

// "void Player::load(int)" gives "Player::load".
std::string_view functionName(std::string_view signature)
{
    signature = signature.substr(0, signature.find('('));
    // Without a space, rfind gives npos, and npos + 1 wraps to 0, so nothing is removed. The file
    // name in prefix() relies on the same.
    signature.remove_prefix(signature.rfind(' ') + 1);
    return signature.empty() ? "?" : signature;
}

std::string prefix(const std::source_location& place)
{
    std::string_view file = place.file_name();
    file.remove_prefix(file.rfind('/') + 1);
    return concat("[", file, "][", functionName(place.function_name()), "]:", place.line(), "-->");
}

// What comes from outside could fill the disk, add lines of its own or steer the terminal.
std::string tamed(std::string_view text)
{
    constexpr std::size_t longest = 4096;
    const bool isTooLong = text.size() > longest && !Log::_debugMode;
    std::u32string letters = utf8::decode(isTooLong ? text.substr(0, longest) : text);
    const auto isControl = [](char32_t letter) { return letter < U' ' || (letter >= 0x7F && letter < 0xA0); };
    // Tabs go too, so a value can't be mistaken for two in the tab-separated line.
    std::ranges::replace_if(letters, isControl, U' ');
    return utf8::encode(letters) + (isTooLong ? "..." : "");
}

void print(const std::string& line, Ink ink)
{
    if (!Log::printsToConsole)
        return;
    // Colour is left out when the stream is redirected, so no escape codes end up in a file.
    if (ink != Ink::Plain && isatty(STDERR_FILENO))
        std::fprintf(stderr, "\033[0m\033[%dm%s\033[0m\n", int(ink), line.c_str());
    else
        std::fprintf(stderr, "%s\n", line.c_str());
}

} // namespace

void Log::setDebugMode(bool isDebug)
{
    _debugMode = isDebug;
    _verbosity = isDebug ? 4 : 0;
}

void Log::writeLine(double level, const Opening& opening, std::initializer_list<std::string> values)
{
    const char* separator = _debugMode ? " " : "\t";
    std::string line = concat(_debugMode ? prefix(opening.place) : "", separator, tamed(opening.words));
    for (const std::string& value : values)
        line += separator + tamed(value);

    const std::string stamp = timeStamp();
    if (level == errorLevel)
        print(concat(stamp, "error\t", line), Ink::Red);
    else if (level == warningLevel)
        print(concat(stamp, "warning\t", line), Ink::Yellow);
    else
        print(stamp + line, Ink::Plain);

    if (_debugMode) {
        const std::lock_guard lock(memory().mutex);
        memory().lines.push_back(stamp + line);
    }
}

void blueLog(std::string_view text)
{
    print(std::string(text), Ink::Blue);
}

std::string readLog()
{
    const std::lock_guard lock(memory().mutex);
    std::string text;
    // The newest line comes first.
    for (const std::string& line : memory().lines | std::views::reverse)
        text += line + '\n';
    return text;
}

void clearLog()
{
    const std::lock_guard lock(memory().mutex);
    memory().lines.clear();
}
