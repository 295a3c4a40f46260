#pragma once

#include <algorithm>
#include <string_view>

// The stores that the game is built for, by store type.
namespace Stores {

inline constexpr char applePage[] = "https://get.grovanta.test/appstore";
inline constexpr char googlePage[] = "https://get.grovanta.test/google";
inline constexpr char sharingLink[] = "https://get.grovanta.test/";

struct Store {
    const char* type;
    const char* id;
    const char* link;
    const char* sharingLink;
};

inline constexpr Store all[] = {
    {"appstore", "1", applePage, sharingLink},
    {"sibche", "2", applePage, sharingLink},
    {"google", "3", googlePage, sharingLink},
    {"bazar", "4", "https://get.grovanta.test/bazar", sharingLink},
    {"samsung", "7", "", sharingLink},
    {"myket", "8", "https://get.grovanta.test/myket", "https://get.grovanta.test/myket/share"},
    {"zarn", "9", "https://get.grovanta.test/zarn", sharingLink},
    {"iraqapps", "10", "https://get.grovanta.test/iraqapps", sharingLink},
    {"parsian", "12", googlePage, sharingLink},
    {"zarinpal", "13", sharingLink, sharingLink},
    {"test", "0", "", ""},
};

// Null if there is none of that type.
inline const Store* find(std::string_view type)
{
    const Store* found = std::ranges::find(all, type, &Store::type);
    return found == std::end(all) ? nullptr : found;
}

inline bool sellsToIPhones(std::string_view type)
{
    return type == "sibche" || type == "appstore";
}

} // namespace Stores
