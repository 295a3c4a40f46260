#pragma once

#include "ui/ZNButtonView.h"

// A button that leads to another screen from a certain level on. Until then it wears a tag that names the level, and
// the mentor answers a press.
class ZNButtonWithBadge : public ZNButtonView {
public:
    struct Options {
        ZNButtonView::Options button{};
        int unlockLevel = 1;
        // It is told the screen that the player came from, as "previousScene".
        std::string sceneNameOnPressButton{};
        // Text keys, for the mentor and for the tag. "$$level" stands for the unlock level.
        std::string dialogText = "Mentor Dialog About Level";
        std::string badgeText = "Combos List Open At Level";
        // The event that is logged for a press while it is locked.
        std::string analyticsLog{};
        // A player without an active hero is told so and stays.
        bool needsHero = false;
    };

    explicit ZNButtonWithBadge(const Options& options);

    // Takes the look for the player's level. Its screen calls it whenever it shows.
    void changeVisualProperty();

protected:
    void release() override;

private:
    bool isLocked() const;
    void explainLock() const;
    std::string withLevel(const std::string& key) const;

    Options options_;
    Ref<Group> levelTag_;
};
