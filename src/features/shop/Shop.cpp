/*
 * Builds the shop's tab bar, with a ShopView for each kind of item beside the auction, and decides
 * on each visit which tab opens and what is pointed out. create() makes the tabs, and show() makes
 * them again in its Will phase when the player's level has changed, before the Did phase uses
 * them. Store prices come from SKComponent, so the views are repainted in the callbacks of
 * loadPrices(). The tutorial works on the same bar and views through actions offered by name.
 */
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "data/TutorialData.h"
#include "features/auction/AuctionView.h"
#include "features/navigation/ShopScenes.h"
#include "features/payments/PurchaseComponent.h"
#include "features/shop/ShopView.h"
#include "features/tutorial/TutorialHosts.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "platform/Platform.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/Screen.h"
#include "ui/ShopParams.h"
#include "ui/ZNDialogView.h"

namespace {

constexpr int helpId = 8;
constexpr int boostsHelpId = 35;
// Where the pack isn't pointed at, its card is disabled at level 3 and enabled from level 4 on.
constexpr int heroPackLevel = 4;
constexpr int heroScrollTime = 2000;

// Gold and nectar, card packs, the auction and boosts, each under its tab.
class Shop final : public Screen, public ShopScreen {
    void create(const SceneParams&) override
    {
        tutorialHosts.host(*this);
        offerTutorialActions();
        addChatButton([this] { return !isTutorial_; });
        addTabs();
    }

    void show(Phase phase, const SceneParams& params) override
    {
        if (phase == Phase::Will) {
            // The level decides on tabs, packs and prices.
            const bool hasNewLevel = mainPlayer.level != level_;
            // A level gained since the last visit makes even a return count as new, because
            // addTabs() replaces the views that the player left.
            isNewVisit_ = hasNewLevel || !isReturn();
            if (hasNewLevel) {
                // Prices loaded for the old level are dropped, so that refreshBundles() loads them
                // again instead of painting them.
                SKComponent.productList.reset();
                addTabs();
            }
        }
        if (phase != Phase::Did)
            return;
        if (!isNewVisit_) {
            // Without a list findPriceEntry() finds no price, so a return tries the load again.
            // Otherwise the tab and its scrolling stay as they were left.
            if (!SKComponent.productList)
                loadPrices();
            return;
        }
        const auto visit = params.as<ShopParams>();
        if (platform.device.isIOS())
            zarnNative.initSwizzle();
        bar->setEnableButtons(true);
        bar->selectButtonWithId(visit.selectedTab);
        // The visit is captured by value, because the load may end after show() has returned.
        loadPrices([this, visit] {
            visit.scrollingToNectarPacks ? goldShop_->scrollToNectarPacks() : goldShop_->scrollToStart();
        });
        packShop_->updatePrices();
        // It has to come before checkForPurchaseHint(), which reads isTutorial_ and stays silent
        // during the tutorial.
        setTutorial(visit.isTutorial);
        checkForPurchaseHint();
        checkForHeroPack();
    }

    void hide(Phase) override { purchaseHint_.remove(); }

    void refreshBundles() override
    {
        // A repaint is enough when the prices are there. If they are missing while the shop isn't
        // shown, nothing is done, as the next show() loads them.
        if (SKComponent.productList)
            goldShop_->repaint();
        else if (shown.isAlive())
            loadPrices();
    }

    // Sets the views anew, so code that runs later must read the members and not keep a view
    // across a change of level. Below the unlock level boostShop_ isn't set, which is why
    // loadPrices() tests it.
    void addTabs()
    {
        level_ = mainPlayer.level;
        addTabBar({.showsPlayerGold = true});
        goldShop_ = bar->addTab<ShopView>({Language["Shop"], helpId}, ShopItemType::StoreProduct, *bar);
        packShop_ = bar->addTab<ShopView>({Language["Card Packs"], helpId}, ShopItemType::CardPack, *bar);
        bar->addTab<AuctionView>({Language["Auction House"], helpId});
        if (level_ >= Constants.UnlockLevel_Boosts)
            boostShop_ = bar->addTab<ShopView>({Language["Boosts Packs"], boostsHelpId}, ShopItemType::Boost, *bar);
    }

    void loadPrices(const Action& scroll = {})
    {
        // The success callback takes a copy, so the hold outlasts this method and lasts as long as
        // that callback is kept.
        const auto busy = activityIndicator.hold(Language["Get Shop Items"]);
        const auto didFinishGoldPackLoading = [this, busy, scroll] {
            goldShop_->repaint();
            if (boostShop_)
                boostShop_->repaint();
            // After the repaint, so that it scrolls the page as it is with its prices.
            callIfSet(scroll);
        };
        const auto failedToGoldPackLoad = [this](const Failure& failure) {
            goldShop_->repaint();
            showSimpleDialog("Get Shop Items", failure.text);
        };
        // Both callbacks are bound to the present showing, so that a late answer doesn't touch the
        // views of a shop already left.
        SKComponent.loadProductData(shown.guard(didFinishGoldPackLoading), shown.guard(failedToGoldPackLoad));
    }

    // Until it has been heard to its end.
    void checkForPurchaseHint()
    {
        // The setting's presence counts and not its value, so the false saved by the callback
        // below is enough to silence the hint for good.
        if (!mainPlayer.depositsPurchaseToBank || settings.has(Setting::isFirstSafePurchase) || isTutorial_)
            return;
        bar->selectButtonWithId(ShopParams::currencyTab);
        purchaseHint_ =
            ZNDialogView::open({.mentorImage = "Tutorial/GV-Richie Fig.png",
                                .mentorWidth = 111,
                                .mentorHeight = 92,
                                .texts = {Language["Fig says the advantage of gold purchase"]},
                                .mentorAlignment = ZNDialogView::Side::left,
                                .mode = ZNDialogView::Mode::semi,
                                .callBackFunction = [] { settings.saveSetting(Setting::isFirstSafePurchase, false); }});
        purchaseHint_->dimBackground(Color::black(0.8));
    }

    void checkForHeroPack()
    {
        // A pointer left from an earlier visit is cleared before the choice below, so that it is
        // either set afresh or gone.
        if (std::exchange(pointsAtHeroPack_, false))
            packShop_->clearTutorialActions();
        if (awaitsFirstHero() && !mainPlayer.heroTutorialAtLevelFour)
            pointAtHeroPack();
        else if (const ShopItemView* card = packShop_->cardOf(ShopItemId::HeroPack))
            card->setEnabled(mainPlayer.level >= heroPackLevel);
    }

    void pointAtHeroPack()
    {
        // Tells the next checkForHeroPack() that there is a pointer to take away.
        pointsAtHeroPack_ = true;
        packShop_->scrollTo(ShopItemId::HeroPack, heroScrollTime);
        packShop_->pointAtPack(ShopItemId::HeroPack);
    }

    // The tutorial leaves the player nothing but the page and his money.
    void setTutorial(bool isTutorial)
    {
        isTutorial_ = isTutorial;
        bar->setBarButtonsVisibility(!isTutorial, true);
        // Not by hiding it, which the next choice of a tab would undo.
        bar->helpButton->setEnabled(!isTutorial);
        bar->helpButton->alpha = isTutorial ? 0 : 1;
        if (isTutorial)
            chatButton.remove();
    }

    void offerTutorialActions()
    {
        tutorialHosts.offer(*this, "setupForTutorial", [this] { setTutorial(true); });
        tutorialHosts.offer(*this, "cleanUpTutorialChanges", [this] { setTutorial(false); });
        tutorialHosts.offer(*this, "clearUpAfterTutorial", [this] { bar->setBarButtonsVisibility(true, true); });
        tutorialHosts.offer(*this, "pointAtHeroPack", [this] { pointAtHeroPack(); });
        tutorialHosts.offer(*this, "pointAtPack", [this](const TutorialStep& step, Action done) {
            // The lesson now does the pointing. With the flag still set, checkForHeroPack() would
            // clear the lesson's pointer as its own.
            pointsAtHeroPack_ = false;
            if (bar->selectedTab() != ShopParams::cardPacksTab)
                bar->selectButtonWithId(ShopParams::cardPacksTab);
            packShop_->teachPurchase(step.packId, std::move(done));
        });
        tutorialHosts.lessonDropped.connect(life, [this] { setTutorial(false); });
    }

    // For which the tabs were made.
    int level_ = 0;
    // Worked out in the Will phase and read in the Did phase of the same showing.
    bool isNewVisit_ = true;
    bool isTutorial_ = false;
    bool pointsAtHeroPack_ = false;
    Ref<ShopView> goldShop_;
    Ref<ShopView> packShop_;
    Ref<ShopView> boostShop_;
    Ref<ZNDialogView> purchaseHint_;
};

} // namespace

std::unique_ptr<Scene> makeShop()
{
    return std::make_unique<Shop>();
}
