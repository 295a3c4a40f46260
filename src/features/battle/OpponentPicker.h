#pragma once

#include "features/battle/OpponentView.h"
#include "ui/ZNMultilineButtonView.h"

// A caption above a power, in a box of its own.
class PowerBox : public Group {
public:
    PowerBox(Size size, const char* captionKey, std::string valueId);

    Ref<Group> figure;

    void setPower(std::int64_t power);

private:
    Ref<Text> value_;
};

// Where the player leafs through his opponents, scouts them, and picks one to attack. It is centred on its position.
class OpponentPicker : public BaseView {
public:
    struct Options {
        Size size{};
        Action onScout{};
        Action onAttack{};
    };

    explicit OpponentPicker(const Options& options);

    Ref<OpponentPicture> picture;
    Ref<Group> lowerInfoGroup;
    Ref<PowerBox> ownPower;
    Ref<PowerBox> opponentPower;
    Ref<ZNMultilineButtonView> scoutButton;
    Ref<Group> column;
    Ref<ZNButtonView> attackButton;

    // A list is on its way.
    bool isFetching = false;
    void takeList(const Opponents::List& list);
    std::int64_t scoutCost() const { return scoutCost_; }

    // Null if the list is empty.
    const Opponent* shownOpponent() const { return shownList_.empty() ? nullptr : &shownList_[shownIndex_]; }
    void didScout(int playerId);
    // For the tutorial: the opponent in sight can be scouted, whether or not he has been.
    void forceScout(bool isForced);
    // Also for the tutorial, whose player is sure to win.
    void showWeakest();

private:
    void addLowerBoxes(Point centre, double width, const Action& onScout);
    void addColumn(const Rect& room, const Action& onAttack);
    void leaf(int step);
    void adjustUIForSelectionChange(int step);
    void change(int playerId, const std::function<void(Opponent&)>& edit);

    // A copy, which outlasts the list that `opponents` keeps.
    std::vector<Opponent> shownList_;
    int shownIndex_ = 0;
    std::int64_t scoutCost_ = 0;
    bool isScoutForced_ = false;

    Ref<OpponentPortrait> portrait_;
    std::vector<Ref<ZNButtonView>> arrows_;
};
