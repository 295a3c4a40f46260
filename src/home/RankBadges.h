#pragma once

#include "ui/ZNButtonView.h"

// The player's rank or league, and the tribe's rank, in the bottom left corner. Each leads to its ranking.
class RankBadges : public Group {
public:
    void refresh();
    void setEnabled(bool isEnabled);

private:
    std::vector<Ref<ZNButtonView>> badges_;
    bool isEnabled_ = true;
};

// One badge, with its figure on a plate at its lower edge.
ZNButtonView& addRankBadge(Group& group, Point place, const std::string& picture, const std::string& figure,
                           Action onRelease, const std::string& id);

// An arrow rises from the badges in a glow of light. The group's origin is the screen's.
void showRankUp(Group& group);
