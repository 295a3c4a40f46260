#pragma once

// The shop's own struct is in ui/ShopParams.h.

struct BundleDetailsParams {
    static constexpr char scenePath[] = "Scenes.BundleDetailsView";
};

struct LadderDetailsParams {
    static constexpr char scenePath[] = "Scenes.LadderDetailsView";
};

struct VasSubscriptionParams {
    static constexpr char scenePath[] = "Scenes.VasSubscriptionOverlay";
};
