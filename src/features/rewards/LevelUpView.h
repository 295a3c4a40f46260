#pragma once

#include "ui/BaseView.h"

// Celebrates the player's level above all screens, for about three seconds in which nothing can be touched.
class LevelUpView : public BaseView {
public:
    // Takes the place of one that is still there.
    static void show();
    static void remove();

    LevelUpView();

private:
    void animateStars();

    Ref<Group> contentGroup_;
};
