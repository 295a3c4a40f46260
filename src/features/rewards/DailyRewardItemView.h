#pragma once

#include "scene/Image.h"
#include "ui/BaseView.h"

// One row of the daily rewards' strip. Today's celebrates by itself after a moment, and ticks its box.
class DailyRewardItemView final : public BaseView {
public:
    enum class Status { Coming, Today, Rewarded };

    struct Options {
        Size size{};
        int dayNumber = 1;
        std::int64_t rewardAmount = 0;
        Status status = Status::Coming;
    };

    explicit DailyRewardItemView(const Options& options);

private:
    void animateCurrentRewardView(Point iconPlace);
    void dropTick();

    Ref<Image> checkBox_;
};
