/*
 * Shows the ladder as a horizontal row of step cards, of which just the player's current one can
 * be pressed. A press goes through take to a store purchase or a free claim, and both end in the
 * callback from processLadderPackageRewards, which refreshes the screens and celebrates. The steps
 * and the finish time are a copy made in create, while the current step is read from mainPlayer at
 * each use. So the player's step must have moved on before that callback runs, or the row would
 * stay where it was.
 */
#include "features/offers/LadderDetailsView.h"

#include "core/Analytics.h"
#include "core/Constants.h"
#include "core/DesignEvents.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/Network.h"
#include "core/ServerTime.h"
#include "data/GameData.h"
#include "features/payments/PaymentEndpoints.h"
#include "features/payments/PurchaseComponent.h"
#include "features/shop/PackScenes.h"
#include "model/CardUtils.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "rules/Rewards.h"
#include "scene/SceneManager.h"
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
    // A step without cardsInfo is looked up under id 0. Both lookups may find nothing, so the
    // pointers are tested below before use.
    const BaseShopItem* pack = findRow(gameData.baseShopItems(), step.cardsInfo ? step.cardsInfo->cardPackId : 0);
    const BaseShopItem* boost = findRow(gameData.baseShopItems(), step.boostPackType);
    // The amount depends on the player's level, so the card doesn't simply show the step's
    // goldAmount.
    const auto gold = Rewards::goldAtLevel(Constants, mainPlayer.level, step.goldAmount);
    switch (Package(step.packageType)) {
    case Package::gold: return Language.shortAmount(gold) + " " + Language["Gold coins"];
    case Package::nectar: return Language.adjustNumber(step.nectarAmount) + " " + Language["Nectar"];
    case Package::cards: return pack ? pack->name : Language["Unknown Pack"];
    case Package::boost: return boost ? boost->description : Language["Unknown Pack"];
    case Package::potion: return Language["Fill Out Potion"];
    }
    // Reached with a package_type outside 1 to 5, which leaves the card without a description.
    return {};
}

std::string getLadderItemPrice(const LadderStep& step)
{
    // Whatever isn't Paid reads as free. A paid step without goldPackInfo is labelled from a
    // default one, and priceLabel has a text for products without a price.
    const bool isPaid = step.purchaseType == LadderStep::PurchaseType::Paid;
    return isPaid ? priceLabel(step.goldPackInfo.value_or(GoldPackInfo{})) : Language["Free"];
}

// Of the one step that can be taken, from 0.
int currentIndex()
{
    // Without a ladder, or with a negative step, this is the first one. There is no upper limit:
    // once all steps are taken it lies past the end, and callers must allow for that.
    return mainPlayer.ladder ? std::max(mainPlayer.ladder->step, 0) : 0;
}

std::string rewardText(const LadderStep& step, const UserCards& cards)
{
    const std::string received = " " + Language["received"];
    // With three cards the text is made of "3", "Cards" and "received"; with none the number is
    // left out.
    const std::string count = cards.empty() ? "" : Language.adjustNumber(std::ssize(cards)) + " ";
    switch (Package(step.packageType)) {
    case Package::gold: return Language["Gold coins"] + received;
    case Package::nectar: return Language["Nectar"] + received;
    case Package::cards: return count + Language["Cards"] + received;
    case Package::boost: return Language["Boost"] + " " + Language["activated"];
    case Package::potion: return Language["Potion filled"];
    }
    return Language["Reward received"];
}

// Whatever pack the step names, its cards come out of the crystal one.
void showCardRewardsInAnimationScene(const UserCards& cards)
{
    scenes.showOverlay(ShopAnimationParams{
        .items = CardUtils::idsOf(cards), .shopItem = {.id = ShopItemId::CrystalPack}, .isLadder = true});
}

} // namespace

void LadderDetailsView::create(const SceneParams& params)
{
    OfferOverlay::create(params);
    // A copy, so the indices held by the step cards stay valid whatever becomes of
    // mainPlayer.ladder. Without a ladder it is empty and the row has no cards.
    ladder_ = mainPlayer.ladder.value_or(Ladder{});
    const double width = 3 * cardPitch;
    // With both parts centred on their points, the row spans -223 to 107 and the heading 107 to
    // 223, so they meet without overlapping. A change to headingWidth or cardPitch moves both.
    heading_ = addHeading({Language.mirrorX(width / 2), 0}, {.picture = "Ladder/ladder-icon.png",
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

void LadderDetailsView::show(Phase phase, const SceneParams& params)
{
    OfferOverlay::show(phase, params);
    // Done at each showing and not in create, so the row starts from the step that the player has
    // reached by then.
    if (phase == Phase::Will)
        refreshLadderItems();
}

void LadderDetailsView::animateElements() const
{
    // Both have to be invisible beforehand, since the motions name just the final alpha. The
    // heading fades in from 200 to 700 ms, the row from 400 to 900.
    heading_->alpha = scroller_->alpha = 0;
    stage.moveTo(*heading_, {.time = 500, .delay = 200, .alpha = 1});
    stage.moveTo(*scroller_, {.time = 500, .delay = 400, .alpha = 1});
}

void LadderDetailsView::showRewardPopup(const LadderStep& step, const UserCards& cards)
{
    showSimpleDialog("Success", rewardText(step, cards) + "!");
}

void LadderDetailsView::addLadderItem(int index)
{
    const LadderStep& step = ladder_.data[index];
    // The middle of the card's slot: index 0 lies at 55 and index 1 at 165. Pictures and ids count
    // from 1 instead.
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

void LadderDetailsView::refreshLadderItems()
{
    const int current = currentIndex();
    for (int index = 0; index < std::ssize(itemsView_); ++index)
        itemsView_[index]->setEnabled(index == current);
    // All steps are taken: every card is disabled by now, and the row stays where it is.
    if (current >= std::ssize(itemsView_))
        return;
    // Brings the current step to the start of the row, as far as that can scroll. Index 2 asks for
    // 220 and gets less if maxOffset is smaller.
    const double offset = std::min(current * cardPitch, scroller_->maxOffset());
    stage.after(life, 100, [this, offset] { scroller_->scrollTo(offset, 800); });
}

void LadderDetailsView::take(int index)
{
    // A payment from before may have come through since the row was drawn.
    if (index != currentIndex())
        return refreshLadderItems();
    // Checked at the press, because the overlay can stay open beyond the finish time.
    if (secondsLeft(ladder_.finishTime) <= 0)
        return showSimpleDialog("Ladder Title", "Bundle Time Alert");
    const LadderStep& step = ladder_.data[index];
    if (step.purchaseType == LadderStep::PurchaseType::Paid)
        handleLadderPurchase(step, index);
    else if (step.purchaseType == LadderStep::PurchaseType::Free)
        handleFreePackageClaim(step, index);
}

void LadderDetailsView::handleLadderPurchase(const LadderStep& step, int index)
{
    // The answer may come when the overlay is gone, so the view is tested before it is used. A
    // payment that is merely pending gets the ladder's title and not that of a failure.
    const auto fail = [view = Ref(*this)](const Failure& failure) {
        showPurchaseFailure(failure.text == paymentPending ? "Ladder Title" : "Purchase Failed")(failure);
        // A web payment follows up with a dialog of its own, and one is enough.
        if (failure.text.empty() && view && view->isShowing())
            stage.after(view->shown, 0, [] { showSimpleDialog("Purchase Failed", "Failed to complete purchase"); });
    };
    SKComponent.buy(Purchase::ofLadderStep(step.goldPackInfo.value_or(GoldPackInfo{})),
                    {.display = life.watch(),
                     .didPurchaseItemWithId = processLadderPackageRewards(index),
                     .failedToBuyItem = fail});
}

// A claim doesn't name its step, so a second one would take the next: the busy indicator keeps a double tap off, and a
// lost reply leads to a reload.
void LadderDetailsView::handleFreePackageClaim(const LadderStep& step, int index)
{
    const Json event{{"item_index", index + 1}, {"package_type", step.packageType}};
    // The hold lies in the reply's handler, so the indicator stays busy for as long as the request
    // keeps that handler.
    const auto succeed = [event, process = processLadderPackageRewards(index),
                          busy = activityIndicator.hold()](const Json& data) {
        // takeGrants has to come first: it writes the reply's step to the player, and process then
        // reads it through currentIndex to move the row on.
        process(takeGrants(data));
        Analytics::logEvent("Free Ladder Package Claimed", event);
    };
    const auto fail = [event](Failure failure) {
        // Filled in before the dialog and the log, since both use this text.
        if (failure.text.empty())
            failure.text = failure.isUnanswered ? "Network error occurred" : "Failed to claim free package";
        showFailureOrOfferReload("Error")(failure);
        // A claim that was answered with a refusal isn't logged as failed.
        if (failure.isUnanswered)
            Analytics::logEvent("Free Ladder Package Claim Failed", Json(event).set("error", failure.text));
    };
    network.request({.path = API_BuyProgressBundle, .onFailure = fail, .onReply = succeed});
}

// What follows once the player has the rewards of that step.
std::function<void(const Grants&)> LadderDetailsView::processLadderPackageRewards(int index)
{
    return [view = Ref(*this), index](const Grants& grants) {
        // Counts from 0, while the claim's item_index counts from 1: the first step is "ladder_0"
        // here and item_index 1 there.
        sendDesignEvent(concat("ladder_", index), "index", index);
        updateUIAfterRewards();
        // The event and the refresh above don't depend on the overlay, as the player has the
        // rewards even if it was closed in the meantime. The celebration does.
        if (view)
            view->celebrate(index, grants.cards);
    };
}

void LadderDetailsView::celebrate(int index, const UserCards& cards)
{
    // Comes before the branch for cards, which returns early, so the row moves on for every kind
    // of reward.
    refreshLadderItems();
    if (!cards.empty())
        return showCardRewardsInAnimationScene(cards);
    AudioManager.playEffect(Theme::goldCollectSoundEffectName);
    // itemsView_ has one entry for each step, in the same order, and nothing removes any, so the
    // step's index fits here too.
    EffectsManager.sparkle(*itemsView_[index], 400, Rect::around({}, cardSize), 20);
}

std::unique_ptr<Scene> makeLadderDetailsView()
{
    return std::make_unique<LadderDetailsView>();
}
