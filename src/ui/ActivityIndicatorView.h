#pragma once

#include "base/Global.h"
#include "scene/Group.h"

class Sprite;
class Text;

// The one busy indicator: it dims the screen and takes all touches and keys for as long as anybody holds it.
//
//     const auto busy = activityIndicator.hold(Language["Withdrawal"]);
//     withdrawFromBank(amount, life.guard([this, busy] { showBalance(); }), showFailure("Bank"));
class ActivityIndicatorView {
public:
    // The indicator goes when the last copy of the last hold goes.
    using Hold = std::shared_ptr<const void>;

    // Without a text it says "Loading...".
    [[nodiscard]] Hold hold(std::string text = {});
    // Hides it whoever holds it. Those holds then count for nothing.
    void hideAll();
    bool isShowing() const { return holdCount_ > 0; }

private:
    void build();

    int holdCount_ = 0;
    Life holds_;
    Ref<Group> view_;
    Ref<Group> box_;
    Ref<Text> text_;
};

inline ActivityIndicatorView& activityIndicator = globalPlace<ActivityIndicatorView>.object;
