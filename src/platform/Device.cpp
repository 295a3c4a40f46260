/*
 * Gathers what the game must know of the machine: a lasting id, the language, the time and the
 * kind of screen. The id is read from a file and made only if there is none, while the layout
 * class and size are derived from the fields at each call.
 */
#include "platform/Device.h"

#include "base/Files.h"
#include "base/Strings.h"

#include <cstdlib>
#include <ctime>
#include <random>

namespace {

std::string makeDeviceId()
{
    std::random_device entropy;
    std::string id(32, '0');
    for (char& digit : id)
        digit = "0123456789abcdef"[entropy() % 16];
    return id;
}

std::string keptDeviceId(const std::string& path)
{
    std::string id(trimmed(readFile(path).value_or("")));
    // Another window may be making it just now.
    if (id.empty())
        changeFile(path, [&id](const std::string& kept) {
            // The content is looked at once more inside changeFile, so an id written since the
            // first read wins over a new one.
            id = trimmed(kept).empty() ? makeDeviceId() : trimmed(kept);
            return id;
        });
    return id;
}

// "en_GB.UTF-8" gives "en-GB".
std::string preferredLanguage()
{
    const char* locale = std::getenv("LANG");
    const std::string language = replaceAll(split(locale ? locale : "", '.').front(), "_", "-");
    // "C.UTF-8" is cut to "C", which is too short for a language and becomes "en".
    return language.size() < 2 || language == "POSIX" ? "en" : language;
}

} // namespace

int minutesEastOfUtc()
{
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return int(local.tm_gmtoff / 60);
}

Seconds steadyTime()
{
    // Unlike the library's steady clock, it goes on while the machine sleeps.
    const auto sinceBoot = [] {
        std::timespec time{};
        clock_gettime(CLOCK_BOOTTIME, &time);
        return Seconds(time.tv_sec);
    };
    // Set once, at the first call. If the clock says 1000 and the machine has run for 400, this is
    // 600; fifty seconds later the result is 1050, wherever the clock was moved.
    static const Seconds boot = std::time(nullptr) - sinceBoot();
    return boot + sinceBoot();
}

Device Device::detect(const std::string& documentsFolder, Size screen)
{
    return {.id = keptDeviceId(documentsFolder + "deviceId.txt"),
            .language = preferredLanguage(),
            .utcOffset = minutesEastOfUtc(),
            .screen = screen};
}

int Device::deviceClass() const
{
    // For the default 1136 by 640 the ratio is 1.775, which gives class 4 and so 568 by 320
    // points.
    const double ratio = screen.width / screen.height;
    const bool isApple = model.starts_with("iP");
    if (model.starts_with("iPad"))
        return 1;
    if (isApple && screen.width > 960)
        return 2;
    if (isApple || ratio == 1.5)
        return 3;
    return ratio > 1.72 ? 4 : 5;
}

Size Device::contentSize() const
{
    constexpr Size byClass[] = {{480, 360}, {568, 320}, {480, 320}, {568, 320}, {512, 320}};
    return byClass[deviceClass() - 1];
}
