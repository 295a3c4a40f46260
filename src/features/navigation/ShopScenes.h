#pragma once

#include "base/Fields.h"

// The shop's own struct is in ui/ShopParams.h.

// What other features ask of the shop, whether it is shown or hidden.
class ShopScreen {
public:
    virtual ~ShopScreen() = default;

    // Shows the bundles that are on sale now.
    virtual void refreshBundles() = 0;
};

struct BundleDetailsParams {
    static constexpr char scenePath[] = "Scenes.BundleDetailsView";

    // Without one, the bundle of the home screen's button.
    std::optional<int> bundleId{};

    void fields(auto& f) { f("bundleId", bundleId); }
};

struct LadderDetailsParams {
    static constexpr char scenePath[] = "Scenes.LadderDetailsView";
};

struct VasSubscriptionParams {
    static constexpr char scenePath[] = "Scenes.VasSubscriptionOverlay";
};
