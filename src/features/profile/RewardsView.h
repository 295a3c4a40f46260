#pragma once

#include "ui/TabBar.h"

// The player's invite code, the box for a friend's code or a gift code, and the game's pages.
class RewardsView final : public TabContentView {
public:
    RewardsView();

    // Reads the player and the rewards anew. For every visit of its screen.
    void repaint();

    // These have no button. The first opens the game's page, which earns a reward; the second Facebook's front page.
    static void visitFacebook();
    static void didPressFBButton();

private:
    void addInviteKey(const Rect& room);
    void addButtons(const Rect& room);
    void shareCode() const;

    Ref<Text> help_;
    Ref<Text> inviteKey_;
    Ref<ZNButtonView> shareButton_;
    // These two have the same place.
    Ref<ZNButtonView> inviteButton_;
    Ref<ZNButtonView> rewardCodeButton_;
};
