#pragma once

#include "features/shop/PackScenes.h"
#include "ui/BaseView.h"

// The heroes of a hero pack side by side, of whom the player buys one. Its position is the middle of the screen.
class HeroOffer : public BaseView {
public:
    explicit HeroOffer(const ShopAnimationParams& params);

    // The tutorial's way to a first hero: asks for the offer and shows it. `done` runs once the player has a hero, or
    // if there is none for him. If neither that nor the tutorial's next step leads away from the offer, he comes home.
    static void performHeroPurchaseStep(Action done);

private:
    void addHero(int index, int count, int baseId);
    void choose(int baseId);
    void didBuy();
    void goOnWithLesson();
    void failedToBuy(const Failure& failure);

    ShopItem pack_;
    Action heroTutorialCallback_;
    // A choice is on its way to the server.
    bool isBuying_ = false;
};
