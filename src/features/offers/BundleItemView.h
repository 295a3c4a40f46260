#pragma once

#include "model/Offers.h"
#include "scene/Group.h"

// The tile of one reward of a bundle. It is mostly seen at half its size, so all on it is large.
class BundleItemView : public Group {
public:
    static constexpr Size fullSize{110, 149};

    // One for each reward, in the order in which they are presented.
    static std::vector<Ref<BundleItemView>> addAll(Group& group, const Bundle& bundle);

    explicit BundleItemView(const std::string& caption);

private:
    void showIcon(const std::string& picture);
    void showBoost(int boostId);
    void showCard(const UserCard& card);
};
