#pragma once

#include "features/cards/CardView.h"

// A card in the replay, with all the moves that it knows. Its position is its place in the row, which its moves leave
// alone. It shows the powers that it is given and reckons nothing.
class ReplayCard : public BaseView {
public:
    struct Options {
        CardFace face{};
        // Towards the other row: -1 is up, 1 is down.
        int forward = -1;
        // The tutorial points out the power.
        bool isCircled = false;
        std::string id{};
    };

    static constexpr Size cardSize{88, 120};

    explicit ReplayCard(const Options& options);

    Rect localBounds() const override { return card_.localBounds(); }

    void riseForCombo();
    // Glows from now on, and floats until `returnToRow`.
    void gainByCombo(std::int64_t power, int benefit);
    void returnToRow();

    void riseAsHero();
    void gainByHero(std::int64_t power);
    // Stands for the rest that the hero saves it.
    void showClock();

    void lungeAt(const ReplayCard& target);
    void takeHit(std::int64_t power);
    // At 0 it is knocked out, and sways until it falls.
    void dropTo(std::int64_t power);
    void fall();
    bool isOut() const { return power_ <= 0; }
    // Hops for joy.
    void cheer(int delay);

private:
    void countTo(std::int64_t power);
    void floatDifference(std::int64_t difference);
    void addGlow();
    void addSeal(int benefit);
    void addScar(int kind);
    void floatAbout(Point centre);

    int forward_;
    std::int64_t power_;
    // Lunges and tumbles. The card within it shakes and rises by itself, so moves that overlap don't fight.
    Group& body_ = add<Group>();
    CardView& card_;
    Ref<DisplayObject> glow_;
    Ref<Label> difference_;
    Life floating_{life};
};
