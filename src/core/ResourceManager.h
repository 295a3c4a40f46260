#pragma once

#include "base/Global.h"
#include "base/Json.h"
#include "base/Signal.h"
#include "core/Failure.h"

#include <set>

// Keeps the image cache: the pictures and skeletons that the server has replaced or added since this build was made.
//
// A file has one name everywhere, the one relative to the art folder. A picture, "Shop/Star.png", is any of the files
// that differ from its name by a density suffix, such as "Shop/Star@2x.png".
class ImageCache {
public:
    // From now on every picture with a cached copy is drawn from that.
    ImageCache();

    // Fetches the server's list of files and starts to download those that differ here. Doesn't wait for them.
    void loadConfig(Action onStarted, FailureCallback onFailure);

    // Whether the picture is here and, as far as the server's list tells, up to date.
    bool hasPicture(const std::string& picture) const;
    // Downloads a picture that `hasPicture` denies. `onArrived` doesn't run if that fails.
    void fetchPicture(const std::string& picture, Action onArrived);

    // The path of a skeleton file, built in or else cached.
    std::optional<std::string> findSkeleton(const std::string& file) const;
    // Downloads one that isn't found. `onArrived` doesn't run if that fails.
    void fetchSkeleton(const std::string& file, Action onArrived);

private:
    struct ListedFile {
        // As the server writes it, with or without its own name for the art folder in front.
        std::string name;
        std::string digest;
    };

    void takeList(const Json& files);
    void checkAndUpdateAllFiles();
    std::optional<std::string> outdatedFileOf(const std::string& picture) const;
    void downloadFile(const std::string& file, Action onArrived);
    bool take(const std::string& file, const std::string& contents);

    std::map<std::string, ListedFile> serverMD5Hashes_;
    // Listed files whose copy here is missing or differs.
    std::set<std::string> outdated_;
    // Who waits for each file that is on its way.
    std::map<std::string, std::vector<Action>> downloads_;
};

inline ImageCache& ResourceManager = globalPlace<ImageCache>.object;
