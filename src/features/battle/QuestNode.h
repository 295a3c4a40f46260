#pragma once

#include "scene/Image.h"
#include "ui/BaseView.h"
#include "ui/Pace.h"

// A place on the quest map: a world of the overview, or a station of a world. It begins locked.
class QuestNode : public BaseView {
public:
    static constexpr char fightEmblem[] = "Quest/Fight.png";
    static constexpr Color openColor = Color::bytes(255, 150, 30);

    struct Options {
        double scale = 1;
        // A chest stands beside it, and turns into gold when it is finished.
        bool hasTreasure = false;
        std::string id{};
    };

    explicit QuestNode(const Options& options);

    // The disc, with all that lies on it.
    Group& face() const { return *face_; }

    // Makes it the one that can be tapped, and larger than the others. Its lock stays until `unlock`.
    void open(Action onChosen);
    void hideLock() const { lock_.remove(); }
    // The lock bursts and gives way to the picture, and ripples begin to call for a tap.
    void unlock(Pace pace, const std::string& emblem = fightEmblem, Action done = {});
    // A few words beneath it.
    void addPlate(const std::string& text, Color color, Pace pace = Pace::AtOnce);

    // At once.
    void finishProgress();
    // It swells for so many milliseconds, gets its star, and shrinks back as long.
    void finishProgress(int duration, Action done);

private:
    void showTreasure(Pace pace);
    void beckon(const std::string& emblem, Pace pace);

    Ref<Group> treasure_;
    Ref<Group> face_;
    Ref<Image> lock_;
};
