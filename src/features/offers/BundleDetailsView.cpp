/*
 * Shows one bundle: its rewards fly from the chest to their places, and then the price and the
 * buttons fade in. `create` copies the bundle, so the view doesn't depend on the player's list
 * afterwards. After a purchase the tiles fly off to a corner, the view closes, and a dialog tells
 * of the success, preceded by the pack's own scene if it brought cards. A failed purchase closes
 * the view and shows why. The answer to a payment can come after the view has gone, so its
 * callbacks hold a `Ref` and test it.
 */
#include "core/Analytics.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/navigation/ShopScenes.h"
#include "features/offers/BundleItemView.h"
#include "features/offers/OfferOverlay.h"
#include "features/payments/PurchaseComponent.h"
#include "features/shop/PackScenes.h"
#include "model/CardUtils.h"
#include "model/Player.h"
#include "platform/Phone.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/EffectsManager.h"
#include "ui/Label.h"
#include "ui/Wallet.h"
#include "ui/ZNButtonView.h"

namespace {

constexpr double pictureSize = 120;
// From one tile's flight to the next, and for each flight.
constexpr int tileGap = 600;
constexpr int flightTime = 900;

double tileScale(int count)
{
    return count == 1 ? 1 : count == 2 ? 0.8 : 0.5;
}

// From the middle of the tiles' half of the screen.
Point findPosition(int count, int index)
{
    // Five lie like the pips on a die, with the last in the middle: index 0 is at (-65, -65), 1 at
    // (65, -65), 2 at (-65, 65).
    if (count == 5)
        return index == 4 ? Point{} : Point{index % 2 ? 65 : -65, index < 2 ? -65 : 65};
    // One or three tiles stand in a single column, two or four in two columns, six or more in
    // three. The rows are rounded up: 7 tiles in 3 columns give (7 + 2) / 3 = 3.
    const int columns = count == 1 || count == 3 ? 1 : count <= 4 ? 2 : 3;
    const int rows = (count + columns - 1) / columns;
    const Size tile = BundleItemView::fullSize * tileScale(count);
    // This makes the gaps above, between and below the rows equal. Two rows of tiles 80 high on a
    // stage of 320 have a pitch of 400 / 3 = 133, which leaves 53 for each of the three gaps.
    const double rowPitch = (stage.height() + tile.height) / (rows + 1);
    // The division by 2.0 must not be an integer one: two columns lie at -0.5 and 0.5, three at
    // -1, 0 and 1. A last row that isn't full begins at the left.
    return {(index % columns - (columns - 1) / 2.0) * (tile.width + 20),
            (index / columns - (rows - 1) / 2.0) * rowPitch};
}

std::string titleKey(int bundleId)
{
    return concat("bundle_title_", bundleId);
}

void announcePurchaseDone(int bundleId)
{
    // Tied to the life of the stage, because the view may be gone before the player closes the
    // dialog.
    showDialogThen(stage.life, {.title = titleKey(bundleId), .text = "Bundle Success Purchased"}, [] {
        if (wallet.bgMusicEnabled())
            AudioManager.playEffect("Audio/GV-buyGold.wav");
        updateUIAfterRewards();
    });
}

// Both scenes lead home, where the announcement follows.
void showCardPackAnimation(const Bundle& bundle, const UserCards& cards)
{
    // Needs a bundle with `cardsInfo`, which `finish` has checked.
    const ShopItem pack{.id = bundle.cardsInfo->cardPackId};
    const std::vector<int> ids = CardUtils::idsOf(cards);
    // Takes only the id, since the callback runs when the bundle referred to here may no longer
    // exist.
    const Action announce = [id = bundle.id] { announcePurchaseDone(id); };
    if (pack.id == ShopItemId::TwentyCardPack)
        scenes.gotoScene(
            ReceivedParams{.items = ids, .shopItem = pack, .isBundle = true, .callbackFunction = announce});
    else
        scenes.gotoScene(
            ShopAnimationParams{.items = ids, .shopItem = pack, .isBundle = true, .callbackFunction = announce});
}

void reportPurchase()
{
    if (platform.device.isAndroid())
        zarnNative.metrixSDK(
            {{"operation", "NewEvent"}, {"eventSlug", platform.settings.service("attributionBundleEvent")}});
}

// A bundle's rewards fly out of its chest, one after the other; then it can be bought.
class BundleDetailsView final : public OfferOverlay {
    void create(const SceneParams& params) override
    {
        OfferOverlay::create(params);
        const std::optional<int> chosen = params.as<BundleDetailsParams>().bundleId;
        // The bundle asked for comes first, then the active one. If neither is found, the view
        // closes before anything is built.
        const Bundle* bundle = findRow(mainPlayer.bundles, chosen.value_or(mainPlayer.activeBundleId.value_or(0)));
        if (!bundle)
            return removeView();
        bundle_ = *bundle;

        // The shop's white page would show through.
        if (chosen)
            mask->alpha = 0.96;
        contentGroup->add<Sunbeam>(chest(), {.radius = 120, .color = Color::hex(0xffe680).withAlpha(0.6)});
        addHeading(chest() + Point{0, pictureSize / 2},
                   {.picture = chosen ? concat("Shop/bundle_", *chosen, ".png") : "Bundle/magic-box.png",
                    .pictureSize = pictureSize,
                    .title = Language[concat("bundle_description_", bundle_.id)],
                    .width = 200,
                    .endTime = bundle_.endTime});
        addButtons();
        // `chest()` counts from the middle of the screen, hence the centre is added for the
        // effect.
        EffectsManager.showFireworkEffect(stage.centre() + chest());
        stage.after(life, 300, [this] { animateRewardsToThePlaceHolder(); });
    }

    void show(Phase phase, const SceneParams& params) override
    {
        OfferOverlay::show(phase, params);
        // The other half of `removeView`, which only leaves the flag behind if the view isn't
        // shown at that time.
        if (phase == Phase::Did && isOver_)
            scenes.hideOverlay();
    }

    // At once; or, if it has stepped aside, as soon as it comes back.
    void removeView()
    {
        isOver_ = true;
        if (shown.isAlive())
            scenes.hideOverlay();
    }

    // What has been paid for is shown to its end.
    void close() override
    {
        if (!isBought_)
            OfferOverlay::close();
    }

    static Point chest() { return {Language.mirrorX(112), -66}; }

    void addButtons()
    {
        // Without a product, an empty one serves for the layout. The purchase button is then
        // hidden, and so `purchase` can rely on `goldPackInfo`.
        const GoldPackInfo product = bundle_.goldPackInfo.value_or(GoldPackInfo{});
        const Point row{chest().x, 80};
        const Point aside{Language.mirrorX(53), 0};
        purchaseButton_ = contentGroup->add<ZNButtonView>(
            row + aside,
            {.size = {100, 30}, .label = priceLabel(product), .onRelease = [this] { purchase(); }, .id = "purchase"});
        laterButton_ = contentGroup->add<ZNButtonView>(row - aside, {.imageName = "BattleItems/next.png",
                                                                     .size = {100, 30},
                                                                     .label = Language["Bundle Later Purchase Label"],
                                                                     .onRelease = closer(),
                                                                     .id = "later"});
        purchaseButton_->isVisible = bundle_.goldPackInfo.has_value();

        realPrice_ = contentGroup->add<Group>(row + aside + Point{0, 28});
        realPrice_->isVisible = bundle_.discountRatio > 0 && priceOf(product);
        // The ratio is a markup on today's price, not a share taken off the old one: with 0.5, the
        // factor is 1.5.
        const double width = realPrice_
                                 ->add<Label>({}, {.text = priceLabel(product, 1 + bundle_.discountRatio),
                                                   .size = 13,
                                                   .maxWidth = 100,
                                                   .id = "realPrice"})
                                 .width();
        redLine_ = realPrice_->add<Shape>({}, {.size = {width + 4, 2}, .fill = Palette::sharpRedColor});
        // Aslant, it leaves the digits readable.
        redLine_->rotation = -7;
        // All start unseen; `revealButtons` brings them up in turn after the flights.
        purchaseButton_->alpha = laterButton_->alpha = realPrice_->alpha = redLine_->alpha = 0;
    }

    void animateRewardsToThePlaceHolder()
    {
        tiles_ = BundleItemView::addAll(*contentGroup, bundle_);
        const int count = int(tiles_.size());
        for (int index = 0; index < count; ++index) {
            BundleItemView& tile = *tiles_[index];
            tile.setPosition(chest());
            tile.setScale(0.1);
            tile.alpha = 0;
            // This ends after 200 ms, well before the first flight at 600, so the two don't pull
            // at the same tile.
            stage.moveTo(tile, {.time = 200, .y = chest().y - 30, .scale = 0.2, .alpha = 1});
            const Point slot = findPosition(count, index);
            // A slot counts from the middle of the tiles' half. On a stage 480 wide, x = 0 becomes
            // -120, and mirroring then puts the tiles opposite the chest in either direction of
            // reading.
            fly(index, {Language.mirrorX(slot.x - stage.width() / 4), slot.y}, tileScale(count), 1);
        }
        stage.after(life, timeOfFlights(), [this] { revealButtons(); });
    }

    // Towards the end of its way it takes that scale and alpha.
    void fly(int index, Point goal, double scale, double alpha) const
    {
        const int delay = tileGap * (index + 1);
        BundleItemView& tile = *tiles_[index];
        // Two moves share the tile but not its properties. The first tile leaves at 600 ms, starts
        // to change scale and alpha at 1200, and ends both at 1500.
        stage.moveTo(tile, {.time = flightTime, .delay = delay, .x = goal.x, .y = goal.y, .easing = Easing::outSine});
        stage.moveTo(tile, {.time = 300, .delay = delay + flightTime - 300, .scale = scale, .alpha = alpha});
    }

    // The last tile's arrival: three tiles take 3 * 600 + 900 = 2700 ms. Without tiles there is
    // nothing to wait for.
    int timeOfFlights() const { return tiles_.empty() ? 0 : tileGap * int(tiles_.size()) + flightTime; }

    void revealButtons() const
    {
        stage.moveTo(*realPrice_, {.time = 200, .alpha = 1});
        stage.moveTo(*redLine_, {.time = 300, .delay = 200, .alpha = 1});
        stage.moveTo(*purchaseButton_, {.time = 100, .delay = 450, .alpha = 1});
        stage.moveTo(*laterButton_, {.time = 100, .delay = 550, .alpha = 1});
    }

    void purchase()
    {
        Analytics::logEvent("Bundle Purchase Button Touched");
        // A payment from before may have come through since this was opened.
        if (secondsLeft(bundle_.endTime) < 0 || !mainPlayer.bundles.contains(bundle_.id)) {
            removeView();
            return showSimpleDialog(titleKey(bundle_.id), "Bundle Time Alert");
        }
        const Ref view(*this);
        // The player can close the view while the payment is under way. The purchase is then still
        // reported and announced, only without the flight; for this the id is copied.
        const auto succeed = [view, id = bundle_.id](const Grants& grants) {
            reportPurchase();
            if (view)
                view->animateRewardsToHUD(grants.cards);
            else
                announcePurchaseDone(id);
        };
        const auto fail = [view](const Failure& failure) {
            if (view)
                view->removeView();
            showPurchaseFailure("Bundle Title")(failure);
        };
        SKComponent.buy(Purchase::ofBundle(bundle_.id, *bundle_.goldPackInfo),
                        {.didPurchaseItemWithId = succeed, .failedToBuyItem = fail});
    }

    void animateRewardsToHUD(const UserCards& cards)
    {
        // From here on `close` does nothing, so that `finish` gets its turn.
        isBought_ = true;
        for (const auto& button : {purchaseButton_, laterButton_}) {
            // A fade-in that is still running would otherwise overwrite the alpha set below.
            stage.cancel(*button);
            button->setEnabled(false);
            button->alpha = 0.5;
        }
        // The goal is given from the stage's corner and turned into a distance from the middle.
        // The tiles shrink and fade out on arrival.
        for (int index = 0; index < std::ssize(tiles_); ++index)
            fly(index, Point{37.5, 37.5} - stage.centre(), 0.2, 0);
        // The cards are copied, as the grants they belong to needn't last until the tiles have
        // landed.
        stage.after(life, timeOfFlights(), [this, cards] { finish(cards); });
    }

    void finish(const UserCards& cards)
    {
        removeView();
        // A pack that has brought no cards gets the dialog alone, like a bundle without a pack.
        if (!cards.empty() && bundle_.cardsInfo && bundle_.cardsInfo->type == CardsInfo::Type::Pack)
            showCardPackAnimation(bundle_, cards);
        else
            announcePurchaseDone(bundle_.id);
    }

    Bundle bundle_;
    bool isBought_ = false;
    bool isOver_ = false;
    // Empty until the flight out of the chest begins. The index of a tile decides both its place
    // and its turn.
    std::vector<Ref<BundleItemView>> tiles_;
    Ref<ZNButtonView> purchaseButton_;
    Ref<ZNButtonView> laterButton_;
    // What it would cost without the discount.
    Ref<Group> realPrice_;
    Ref<Shape> redLine_;
};

} // namespace

std::unique_ptr<Scene> makeBundleDetailsView()
{
    return std::make_unique<BundleDetailsView>();
}
