#pragma once

#include "features/offers/OfferOverlay.h"
#include "features/payments/Grants.h"
#include "features/shop/ShopCard.h"
#include "scene/ScrollView.h"

// The row of the ladder's steps. It moves on by itself as they are taken.
class LadderDetailsView final : public OfferOverlay {
public:
    // ---- Nothing in the game calls these.

    // Fades the heading in, and then the row.
    void animateElements() const;
    // Says in a dialog what the step has given.
    static void showRewardPopup(const LadderStep& step, const UserCards& cards);

private:
    void create(const SceneParams& params) override;
    void show(Phase phase, const SceneParams& params) override;
    void addLadderItem(int index);
    void refreshLadderItems();

    void take(int index);
    void handleLadderPurchase(const LadderStep& step, int index);
    void handleFreePackageClaim(const LadderStep& step, int index);
    std::function<void(const Grants&)> processLadderPackageRewards(int index);
    void celebrate(int index, const UserCards& cards);

    Ladder ladder_;
    Ref<Group> heading_;
    Ref<ScrollView> scroller_;
    std::vector<Ref<ShopCard>> itemsView_;
};
