#pragma once

#include "features/rewards/RizazoModel.h"
#include "platform/Platform.h"
#include "ui/ZNButtonView.h"

// The chance box on the home screen: three mascots take turns above the time until it opens.
class WheelOfFortuneButton final : public ZNButtonView {
public:
    WheelOfFortuneButton(Seconds endTime, Action onRelease);

private:
    void giveTurnTo(size_t index);

    std::vector<Ref<RizazoModel>> mascots_;
};
