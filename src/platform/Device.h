#pragma once

#include "base/Geometry.h"
#include "base/Seconds.h"

#include <optional>
#include <string>

// The one place that says what device this is. A Linux machine answers as a current Android phone does, so that
// cookies, the back key and all the rest take the phone's road.
struct Device {
    std::string platformName = "Android";
    std::string platformVersion = "14";
    std::optional<int> androidApiLevel = 34;
    std::string model = "Desktop";
    std::string name = "Desktop";
    std::string id = "0000000000000000";
    std::string language = "en";
    // Minutes east of UTC.
    int utcOffset = 0;
    // The screen in pixels, held in landscape.
    Size screen{1136, 640};
    bool supportsHighPrecisionShaders = true;

    // This machine. Its id is made at the first start and kept in the documents folder.
    static Device detect(const std::string& documentsFolder, Size screen);

    bool isAndroid() const { return platformName == "Android"; }
    bool isIOS() const { return platformName == "iPhone OS"; }

    // 1 for an iPad, 2 and 3 for long and short iPhones, 4 for other long screens, 5 for the rest.
    int deviceClass() const;
    // The area that screens are laid out in, in points, by the device class.
    Size contentSize() const;
};

// This machine's time zone.
int minutesEastOfUtc();
// Its time. Where its clock is set while the program runs, this goes on evenly, or all that counts down would jump.
Seconds steadyTime();
