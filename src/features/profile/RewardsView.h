#pragma once

#include "ui/TabBar.h"

// The player's invite code, the box for a friend's code or a gift code, and the game's pages.
class RewardsView final : public TabContentView {
public:
    RewardsView();

    // Reads the player anew. For every visit of its screen.
    void repaint();

private:
    void addInviteKey(const Rect& room);
    void addButtons(const Rect& room);
    void shareCode() const;

    Ref<Text> inviteKey_;
    Ref<ZNButtonView> shareButton_;
    // These two have the same place.
    Ref<ZNButtonView> inviteButton_;
    Ref<ZNButtonView> rewardCodeButton_;
};
