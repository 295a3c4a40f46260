#pragma once

#include "features/battle/Opponents.h"
#include "scene/Image.h"
#include "scene/Text.h"
#include "ui/BaseView.h"

// Two pictures that explain what an opponent's village tells: first of his gold, then of his strength. They cover the
// screen until the player has turned both, or the lesson has been given up. Its position is the middle of the screen.
class PlayerComparison : public BaseView {
public:
    explicit PlayerComparison(Action onEnd);

private:
    void turn();

    int page_ = 0;
    Ref<Image> picture_;
    Ref<Text> little_;
    Ref<Text> much_;
    Action onEnd_;
};

// Who is shown in the lesson on live battles. He is made up, and fights on this device alone.
Opponent practiceOpponent(bool isStrong, Opponent::Status status);
