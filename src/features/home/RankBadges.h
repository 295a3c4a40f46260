#pragma once

#include "ui/ZNButtonView.h"

class Shape;

// One badge, with its figure on a plate at its lower edge.
class RankBadge : public ZNButtonView {
public:
    struct Options {
        std::string picture{};
        std::string figure{};
        Action onRelease{};
        std::string id{};
    };

    explicit RankBadge(const Options& options);

    void setFigure(const std::string& figure);

private:
    Ref<Shape> plate_;
    Ref<Text> figure_;
};

// The player's rank or league, and the tribe's rank, in the bottom left corner. Each leads to its ranking.
class RankBadges : public Group {
public:
    void refresh();
    // An arrow rises from the player's own badge in a glow of light. It is added to the screen, to outlast a refresh.
    void showRankUp(Group& screen) const;

private:
    Ref<RankBadge> ownBadge_;
};
