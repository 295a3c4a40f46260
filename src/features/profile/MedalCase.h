#pragma once

#include "data/ProfileTables.h"
#include "ui/BaseView.h"

// A cabinet with a place for each of the six medals, and the avatar on top. Centred on its position.
class MedalCase : public BaseView {
public:
    static constexpr Size caseSize{86, 247};

    // Without an action the avatar takes no taps.
    explicit MedalCase(Action onAvatarTap);

    // Null leaves the frame empty.
    void showAvatar(const Avatar* avatar);
    void showMedals(const std::vector<Medal>& medals);

private:
    void addMedal(Point place, const Medal& medal);

    Action onAvatarTap_;
    Ref<Group> avatar_;
    Ref<Group> medals_;
};
