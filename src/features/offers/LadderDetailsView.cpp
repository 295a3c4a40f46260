#include "core/Analytics.h"
#include "core/Constants.h"
#include "core/DesignEvents.h"
#include "core/Dialogs.h"
#include "core/Endpoints.h"
#include "core/Language.h"
#include "core/Network.h"
#include "data/GameData.h"
#include "features/offers/OfferOverlay.h"
#include "features/payments/PurchaseComponent.h"
#include "features/shop/PackScenes.h"
#include "features/shop/ShopCard.h"
#include "model/Player.h"
#include "rules/Amounts.h"
#include "scene/SceneManager.h"
#include "scene/ScrollView.h"
#include "scene/Stage.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/AudioManager.h"
#include "ui/EffectsManager.h"

namespace {

constexpr Size cardSize{100, 140};
constexpr double cardPitch = 110;
constexpr double headingWidth = 116;

// A step's "package_type".
enum class Package { gold = 1, nectar, cards, boost, potion };

std::string getLadderItemDescription(const LadderStep& step)
{
    const BaseShopItem* pack = findRow(gameData.baseShopItems(), step.cardsInfo ? step.cardsInfo->cardPackId : 0);
    const BaseShopItem* boost = findRow(gameData.baseShopItems(), step.boostPackType);
    const auto gold = wholeAmount(double(step.goldAmount) * Constants.getShopMultiplier(mainPlayer.level));
    switch (Package(step.packageType)) {
    case Package::gold: return Language.shortAmount(gold) + " " + Language["Gold coins"];
    case Package::nectar: return Language.adjustNumber(step.nectarAmount) + " " + Language["Nectar"];
    case Package::cards: return pack ? pack->name : Language["Unknown Pack"];
    case Package::boost: return boost ? boost->description : Language["Unknown Pack"];
    case Package::potion: return Language["Fill Out Potion"];
    }
    return {};
}

std::string getLadderItemPrice(const LadderStep& step)
{
    const bool isPaid = step.purchaseType == LadderStep::PurchaseType::Paid;
    return isPaid ? priceLabel(step.goldPackInfo.value_or(GoldPackInfo{})) : Language["Free"];
}

// Of the one step that can be taken, from 0.
int currentIndex()
{
    return mainPlayer.ladder ? std::max(mainPlayer.ladder->step, 0) : 0;
}

// The row of the ladder's steps. It moves on by itself as they are taken.
class LadderDetailsView final : public OfferOverlay {
    void create(const SceneParams& params) override
    {
        OfferOverlay::create(params);
        ladder_ = mainPlayer.ladder.value_or(Ladder{});
        const double width = std::min(360.0, stage.width() - headingWidth - 8);
        addHeading({Language.mirrorX(width / 2), 0}, {.picture = "Ladder/ladder-icon.png",
                                                      .pictureSize = 60,
                                                      .title = Language["Ladder Title"],
                                                      .width = headingWidth - 12,
                                                      .endTime = ladder_.finishTime});
        scroller_ = contentGroup->add<ScrollView>({Language.mirrorX(-headingWidth / 2), 0},
                                                  {.size = {width, 180},
                                                   .axis = Axis::Horizontal,
                                                   .isReversed = Language.isLanguageRightToLeft(),
                                                   .id = "steps"});
        scroller_->isLocked = true;
        scroller_->setScrollLength(double(ladder_.data.size()) * cardPitch);
        for (int index = 0; index < std::ssize(ladder_.data); ++index)
            addLadderItem(index);
    }

    void show(Phase phase, const SceneParams& params) override
    {
        OfferOverlay::show(phase, params);
        if (phase == Phase::Will)
            refreshLadderItems();
    }

    void addLadderItem(int index)
    {
        const LadderStep& step = ladder_.data[index];
        const Point place{Language.mirrorX((index + 0.5) * cardPitch), 86};
        auto& card = scroller_->content.add<ShopCard>(place, {.size = cardSize,
                                                              .image = concat("Ladder/shop_ladder_", index + 1, ".png"),
                                                              .description = getLadderItemDescription(step),
                                                              .label = getLadderItemPrice(step),
                                                              .onRelease = [this, index] { take(index); },
                                                              .id = concat("step", index + 1)});
        card.blockTouches();
        itemsView_.emplace_back(card);
    }

    void refreshLadderItems()
    {
        const int current = currentIndex();
        for (int index = 0; index < std::ssize(itemsView_); ++index)
            itemsView_[index]->setEnabled(index == current);
        const double offset = std::min(current * cardPitch, scroller_->maxOffset());
        stage.after(life, 100, [this, offset] { scroller_->scrollTo(offset, 800); });
    }

    void take(int index)
    {
        // A payment from before may have come through since the row was drawn.
        if (index != currentIndex())
            return refreshLadderItems();
        const LadderStep& step = ladder_.data[index];
        if (step.purchaseType == LadderStep::PurchaseType::Paid)
            handleLadderPurchase(step, index);
        else if (step.purchaseType == LadderStep::PurchaseType::Free)
            handleFreePackageClaim(step, index);
    }

    void handleLadderPurchase(const LadderStep& step, int index)
    {
        const auto fail = [view = Ref(*this)](Failure failure) {
            if (failure.text.empty() && view && view->isShowing())
                failure.text = "Failed to complete purchase";
            showPurchaseFailure("Purchase Failed")(failure);
        };
        SKComponent.buy(Purchase::ofLadderStep(step.goldPackInfo.value_or(GoldPackInfo{})),
                        {.didPurchaseItemWithId = processLadderPackageRewards(index), .failedToBuyItem = fail});
    }

    // The busy indicator keeps a second tap from claiming the next step.
    void handleFreePackageClaim(const LadderStep& step, int index)
    {
        const Json event{{"item_index", index + 1}, {"package_type", step.packageType}};
        const auto succeed = [event, process = processLadderPackageRewards(index),
                              busy = activityIndicator.hold()](const Json& data) {
            process(takeGrants(data));
            Analytics::logEvent("Free Ladder Package Claimed", event);
        };
        const auto fail = [event](const Failure& failure) {
            showSimpleDialog("Error", failure.text.empty() ? "Failed to claim free package" : failure.text);
            if (failure.isUnanswered)
                Analytics::logEvent("Free Ladder Package Claim Failed", Json(event).set("error", failure.text));
        };
        network.request({.path = API_BuyProgressBundle, .onFailure = fail, .onReply = succeed});
    }

    // What follows once the player has the rewards of that step.
    std::function<void(const Grants&)> processLadderPackageRewards(int index)
    {
        return [view = Ref(*this), index](const Grants& grants) {
            sendDesignEvent(concat("ladder_", index), "index", index);
            updateUIAfterRewards();
            if (view)
                view->celebrate(index, grants.cards);
        };
    }

    void celebrate(int index, const UserCards& cards)
    {
        refreshLadderItems();
        if (!cards.empty())
            return showCardRewardsInAnimationScene(cards);
        AudioManager.playEffect(Theme::goldCollectSoundEffectName);
        EffectsManager.sparkle(*itemsView_[index], 400, Rect::around({}, cardSize), 20);
    }

    // Whatever pack the step names, its cards come out of the crystal one.
    static void showCardRewardsInAnimationScene(const UserCards& cards)
    {
        scenes.showOverlay(
            ShopAnimationParams{.items = idsOf(cards), .shopItem = {.id = ShopItemId::CrystalPack}, .isLadder = true});
    }

    Ladder ladder_;
    Ref<ScrollView> scroller_;
    std::vector<Ref<ShopCard>> itemsView_;
};

} // namespace

std::unique_ptr<Scene> makeLadderDetailsView()
{
    return std::make_unique<LadderDetailsView>();
}
