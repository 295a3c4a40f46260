#pragma once

#include "base/Global.h"
#include "platform/Picture.h"

#include <deque>
#include <functional>
#include <map>
#include <set>
#include <string>

// Several frames in one picture. Frames are numbered from 1.
struct SpriteSheet {
    struct Frame {
        std::string name{};
        // In points of the picture.
        Rect box{};
    };

    const Picture* picture = nullptr;
    std::vector<Frame> frames{};

    // Frames of one size, row by row.
    static SpriteSheet grid(const std::string& pictureName, Size frameSize, int count);

    // A number out of range gives the nearest frame.
    Rect frame(int number) const;
    // 0 if there is none of that name.
    int getFrameIndex(std::string_view name) const;
    // The frames whose names are the stem and a number, in the order of those numbers.
    std::vector<int> framesNamed(std::string_view stem) const;
};

// The files that may hold a picture, the best for this screen first: "Shop/Star@2x.png", "Shop/Star.png" and so on.
// None for a name that leads out of its folder.
std::vector<std::string> pictureFiles(const std::string& name);
// The one whose density is this screen's.
std::string pictureFileForScreen(const std::string& name);

// Finds pictures by name: "Shop/Star.png" in the art folder at the best scale there is, or a file by its whole path.
class Pictures {
public:
    // Gives the path of a file that replaces a picture of the art folder, or nothing. The image cache sets it.
    std::function<std::optional<std::string>(const std::string& name)> sourceResolver;

    // A missing picture is logged once, and drawn as a stand-in.
    const Picture& find(const std::string& name);
    bool exists(const std::string& name);
    // After its file has changed: the next `find` looks again. What is on the stage keeps the old picture.
    void forget(const std::string& name);

    // By the name of its picture, without ".png".
    const SpriteSheet& sheet(const std::string& name);

    // Whether a mask lets this place through, given in shares of its size.
    bool isWhiteAt(const Picture& picture, Point share);

    const std::set<std::string>& missingNames() const { return missing_; }

private:
    const Picture* locate(const std::string& name);

    // Never shrinks: images, draw lists and textures point into it.
    std::deque<Picture> all_;
    std::map<std::string, const Picture*> byName_;
    std::map<std::string, SpriteSheet> sheets_;
    std::map<const Picture*, std::optional<Bitmap>> masks_;
    std::set<std::string> missing_;
};

inline Pictures& pictures = globalPlace<Pictures>.object;
