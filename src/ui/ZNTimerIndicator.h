#pragma once

#include "platform/Platform.h"
#include "ui/ZNButtonView.h"

// A pill that counts hours, minutes and seconds down to a time of the server.
class ZNTimerIndicator : public BaseView {
public:
    struct Options {
        // Without one it is hidden until `addTimer`.
        std::optional<Seconds> endTime{};
        // The text key of what it says once the time is past. If empty, it hides.
        std::string endText = "Chance Box";
        // In place of that, it goes on showing zero.
        bool stopsAtZero = false;
        // In place of the dark pill.
        std::string imageName{};
        // The digits grow with its height.
        Size size{60, 16};
        std::string id{};
    };

    explicit ZNTimerIndicator(const Options& options);

    // With the first tick of the game's clock that finds the time past.
    Action onEnded;

    // Negative once the time is past.
    Seconds rem() const;
    // Counts down to this time from now on.
    void addTimer(Seconds endTime);
    // Stops and hides it, without `onEnded`.
    void removeListener();

private:
    void click();
    void showTime();

    Seconds endTime_ = 0;
    std::string endText_;
    bool stopsAtZero_;
    Ref<Text> timerLabel_;
    Life counting_{life};
};

// A button of an offer that runs out. At the end it loses its countdown and its badge.
class ZNTimeIndicatorButton : public ZNButtonView {
public:
    struct Options {
        ZNButtonView::Options button{};
        // Without one the countdown is hidden until `timerGroup->addTimer`.
        std::optional<Seconds> endTime{};
        // At the end the whole button goes.
        bool removable = false;
        // In place of the dark pill.
        std::string countdownImageName{};
        // On the button's lower edge if absent.
        std::optional<Point> countdownPosition{};
    };

    explicit ZNTimeIndicatorButton(const Options& options);

    Ref<ZNTimerIndicator> timerGroup;
    // Just before the button is removed, if it is.
    Action onEnded;
};
