#pragma once

#include "features/livebattle/LiveBattle.h"
#include "ui/BaseView.h"
#include "ui/Pace.h"

class CardView;
class CircleTimer;
class Shape;

// The place of one round in a row: empty, lost, or with the card that was played in it.
class BattleCardSlot : public BaseView {
public:
    struct Options {
        double cardHeight = 0;
        std::string id{};
    };

    explicit BattleCardSlot(const Options& options);

    // 0 for none.
    int cardId() const { return cardId_; }
    // It flies in from that place, in this view's coordinates, or is simply there.
    void setCard(const UserCard& card, std::optional<Point> from);
    void removeCard();
    void setPower(std::int64_t power, Pace pace);
    // The clock of the round that runs; without seconds there is none.
    void setClock(std::optional<Seconds> secondsLeft);
    void setMissed(bool isMissed, Pace pace);

    Rect localBounds() const override;

private:
    void land();

    double cardHeight_;
    CardView& empty_;
    int cardId_ = 0;
    std::int64_t power_ = 0;
    Ref<CardView> card_;
    Ref<Shape> missed_;
    Ref<Shape> ring_;
    Ref<CircleTimer> clock_;
};

// The four places of one of the two opponents. They make room for his hero.
class BattleCardSlots : public BaseView {
public:
    struct Options {
        Size size{};
        // The player's own, whose rounds have clocks and can be missed.
        bool isOwn = false;
        double heroWidth = 0;
        // Where a card comes from, in content coordinates. Without it, it comes from beyond its corner.
        std::function<std::optional<Point>(int cardId)> originOf{};
    };

    explicit BattleCardSlots(Options options);

    // What the first call finds is there without a flight.
    void update(const LiveBattle& battle);

    BattleCardSlot& slot(int round) const { return *slots_.at(round - 1); }

private:
    void updateSlot(const LiveBattle& battle, int round, Pace pace);
    Point originOf(const UserCard& card, int round) const;
    void makeRoom(bool isForHero, Pace pace);

    Options options_;
    Group& row_ = add<Group>();
    std::vector<Ref<BattleCardSlot>> slots_;
    bool hasHero_ = false;
    bool isFirst_ = true;
};
