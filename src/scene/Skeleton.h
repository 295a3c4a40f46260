#pragma once

#include "base/Fields.h"
#include "scene/DisplayObject.h"

struct Picture;

// Bones, the pictures on them and their animations, as art/FORMATS.md describes them.
struct SkeletonData {
    struct Bone {
        std::string name{};
        std::string parent{};
        double x = 0;
        double y = 0;

        void fields(Fields& f);
    };

    struct Slot {
        std::string attachment{};
        std::string bone{};
        double x = 0;
        double y = 0;
        double width = 0;
        double height = 0;

        void fields(Fields& f);
    };

    // Each key is a time in seconds followed by its values.
    struct Timeline {
        using Keys = std::vector<std::vector<double>>;
        Keys rotate{}, translate{}, scale{};

        void fields(Fields& f);
    };

    struct Animation {
        double duration = 0;
        std::map<std::string, Timeline> bones{};

        void fields(Fields& f);
    };

    std::vector<Bone> bones{};
    std::vector<Slot> slots{};
    std::map<std::string, Animation> animations{};

    // By its name in the art folder, or by a whole path. Empty, and a line in the log, if it can't be read.
    static SkeletonData load(const std::string& file);

    void fields(Fields& f);
    // Whether there is something to see: slots, each with a picture, a size and a bone. Another layout has none.
    bool isSound() const;
};

// A jointed figure. Its pose follows from the clock, so one that isn't drawn costs nothing. A negative xScale mirrors
// it.
class Skeleton : public DisplayObject {
public:
    struct Options {
        SkeletonData data{};
        // The name of the picture for an attachment; empty leaves its slot empty.
        std::function<std::string(const std::string& attachment)> pictureFor{};
        double scale = 1;
        std::string id{};
    };

    explicit Skeleton(Options options);

    Color tint = Color::white();
    bool isMonotone = false;

    // Replaces what plays on that track. A higher track overrides a lower one for the bones that it moves.
    // `from` is the second at which it begins.
    void setAnimation(int track, const std::string& name, bool loops, double from = 0);
    // Freezes it as it stands, and lets it go on.
    void pause();
    void resume();
    void setToSetupPose() { tracks_.clear(); }
    // Asks for the pictures again, after some have arrived.
    void refreshPictures();
    // Those for which there was no picture.
    std::vector<std::string> missingAttachments() const;

    // Where a bone is now, in the skeleton's own coordinates.
    Point bonePosition(const std::string& name) const;

    // Of the pose without animation.
    Rect localBounds() const override { return bounds_; }
    void paint(Painter& painter) const override;

private:
    struct Track {
        const SkeletonData::Animation* animation;
        double startedAt;
        bool loops;
    };

    double clock() const;
    // One matrix for each bone, by its name.
    std::map<std::string_view, Matrix> pose() const;

    Options options_;
    std::vector<const Picture*> pictures_;
    std::map<int, Track> tracks_;
    Rect bounds_;
    double timePaused_ = 0;
    std::optional<double> pausedAt_;
};
