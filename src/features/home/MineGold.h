#pragma once

#include "scene/Group.h"
#include "scene/Image.h"

// What the mine holds, on the village's picture: heaps that grow around it, and the bubble that collects them.
class MineGold : public Group {
public:
    MineGold();

    // After a collection, when the player's gold has risen.
    std::function<void(std::int64_t collected)> onCollected;

    // Shows what the mine holds by the server's clock. It also does so by itself, every second.
    void checkCollectedGold();

private:
    void showGoldBubble();
    void hideGoldBubble();
    void collect();
    void didCollectGold(std::int64_t collected);
    void showGoldAnimation(std::int64_t amount);

    std::vector<Ref<Image>> heaps_;
    Ref<Image> bubble_;
    bool isOffered_ = false;
    // From the tap until its gold has been seen to arrive, or has failed to.
    bool isCollecting_ = false;
};
