#pragma once

#include "ui/BaseView.h"

// Celebrates the player's level above all screens, for about three seconds in which nothing can be touched.
class LevelUpView : public BaseView {
public:
    // Takes the place of one that is still there.
    static void show();
    static void remove();
    // For what is to be seen or heard next: as the badge begins to fade, or at once if there is none.
    static void makeWay(const Life& owner, Action next);

    LevelUpView();

private:
    static LevelUpView* current();

    void animateStars();

    bool isFading_ = false;
    Signal<> fading_;
    Ref<Group> contentGroup_;
};
