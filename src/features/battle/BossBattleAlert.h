#pragma once

#include "scene/Image.h"
#include "scene/Text.h"
#include "ui/BaseView.h"

// The banner that sets the player against an opponent, centred on its position: two bars with their names meet under
// the versus emblem. Nothing of it shows until `animationEffect`.
//
//     add<BossBattleAlert>(stage.centre(), {.opponentName = name}).animationEffect();
class BossBattleAlert : public BaseView {
public:
    struct Options {
        // One of the bosses' if empty.
        std::string opponentName{};
        Size vsImageSize{150, 150};
        Size barSize{200, 65};
        double fontSize = 18;
    };

    explicit BossBattleAlert(const Options& options);

    // The player's name, and the opponent's.
    Ref<Text> leftText;
    Ref<Text> rightText;

    // The bars slide in, and a flash of light leaves the emblem behind.
    void animationEffect(bool withLight = true);
    // Darkens the screen behind the banner for a moment, in which nothing can be touched. The banner then withdraws
    // to that place on the screen.
    void showBlackOverlay(Point restingPlace, double restingScale);
    void removeBlackOverlay() const { blackOverlay_.remove(); }

private:
    // `side` is -1 for the left, 1 for the right.
    Text& addBar(Group& bar, int side, const std::string& name, const Options& options);
    void slideIn(Group& bar, int side) const;
    void flash();

    double barWidth_;
    // All but the dark layer.
    Group& banner_ = add<Group>();
    Group& leftBar_ = banner_.add<Group>();
    Group& rightBar_ = banner_.add<Group>();
    Ref<Image> circle_;
    Ref<Image> light_;
    Ref<DisplayObject> blackOverlay_;
};
