#pragma once

#include "features/cards/SelectableCard.h"
#include "scene/Timers.h"

// Parts for the board of a live battle that no screen uses so far.

// The cards of one participant, fanned out between his name and their total power.
class LiveBattleCardPackView : public BaseView {
public:
    struct Options {
        std::vector<CardFace> cards{};
        Size size{};
        std::string name{};
        std::string id{};
    };

    explicit LiveBattleCardPackView(Options options);

    void liveBattleAddCard(const CardFace& card);

private:
    void showCards();

    Options options_;
    Ref<BaseView> pack_;
    Ref<Text> power_;
};

// A card in the look of the board, at any height, with or without its name and its stars.
class LiveBattleCardView : public BaseView {
public:
    struct Options {
        double height = 0;
        // One of the player's, which can rest, or else any card.
        int cardId = 0;
        CardFace card{};
        SelectableCard::Handler cardSelected{};
        SelectableCard::Handler cardDeselected{};
        bool hasName = false;
        bool hasStars = false;
        std::string id{};
    };

    explicit LiveBattleCardView(const Options& options);

    Ref<SelectableCard> card;
};

// A clock with which help is asked for once, while its hand makes one turn.
class LiveBattleHelpRequestButton : public BaseView {
public:
    struct Options {
        Size size{60, 60};
        Action onTouch{};
        std::string id{};
    };

    explicit LiveBattleHelpRequestButton(const Options& options);

    // One turn in so many seconds. The button can then be pressed once.
    void startClock(int ticks);
    void stopClock() { ticking_.cancel(); }
    void shakeClock();

private:
    void press();

    Action onTouch_;
    Ref<Group> clock_;
    Ref<Image> hand_;
    Timer ticking_;
    bool isEnabled_ = false;
};

// Counts a round's seconds down beside the round's number.
class LiveBattleTimer : public BaseView {
public:
    struct Options {
        Size size{70, 30};
        std::string text{};
        Action nextRoundFunction{};
        std::string id{};
    };

    explicit LiveBattleTimer(const Options& options);

    void setTimer(int seconds) { secondsLeft_ = seconds; }
    // `endText` stands in place of the 0.
    void startTimer(const std::string& endText);
    void stopTimer() { ticking_.cancel(); }
    void setRoundText(const std::string& text) { round_->setText(text); }
    // At the battle's end the verdict takes the round's place.
    void setWinLoseText(const std::string& text) { round_->setText(text); }

private:
    Action nextRoundFunction_;
    int secondsLeft_ = 0;
    Ref<Text> time_;
    Ref<Text> round_;
    Timer ticking_;
};
