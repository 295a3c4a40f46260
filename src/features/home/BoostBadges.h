#pragma once

#include "rules/Boosts.h"
#include "scene/Group.h"

// The badges of the player's running boosts, beside the level button. They follow the clock also while the home screen
// is hidden, because it is they that end a boost.
class BoostBadges : public Group {
public:
    BoostBadges();

    void refresh();

private:
    class Badge;

    void follow(Boost::Kind kind, std::optional<Boost>& boost, Ref<Badge>& badge);

    Ref<Badge> xpBadge_;
    Ref<Badge> powerBadge_;
};
