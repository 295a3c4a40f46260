/*
 * Fills one tab of the shop with a row of cards and deals with what their purchases bring.
 * generateItems empties the row and builds it again through append, which moves length_ on; that
 * length then sets how far the row scrolls. Each ShopItemView gets callbacks from delegate, which
 * show the result and end or drop a lesson. A lesson lives in tutorialMode_ and tutorialCallback_,
 * and clearTutorialActions resets both. The tab of store products starts empty and is filled by
 * repaint, the others by the constructor.
 */
#include "features/shop/ShopView.h"

#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "data/GameData.h"
#include "features/payments/PurchaseComponent.h"
#include "features/shop/BundleShopItemView.h"
#include "features/shop/PackScenes.h"
#include "features/tutorial/RetiredLessons.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/ScrollView.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/EffectsManager.h"
#include "ui/Wallet.h"
#include "ui/ZNCurrencyHUDView.h"

namespace {

constexpr double rowMargin = 6;
// The cards stand this far above the middle, which leaves room for the chat button.
constexpr double rowLift = 6;
// A divider is a bar 30 high turned on its side, so this leaves 7 on both sides of it.
constexpr double dividerRoom = 44;
constexpr int nectarScrollTime = 800;

bool isOnSale(const BaseShopItem& row)
{
    const PriceEntry* entry = findPriceEntry(row);
    return entry && entry->sale && checkForSale(*entry->sale);
}

bool isForSale(const BaseShopItem& row)
{
    switch (row.itemType) {
    case ShopItemType::CardPack: return row.priceNumber < cardPackPriceCap();
    // Without a price entry a product can't be shown, so this tab has no products until the price
    // list is there.
    case ShopItemType::StoreProduct:
        return findPriceEntry(row) && (!row.isAvatarPack || Constants.Can_Open_Avatar_Pack);
    case ShopItemType::Boost: return row.priceNumber > 0;
    case ShopItemType::None: break;
    }
    return false;
}

// A pack of avatars may have come by another way.
bool isForSale(const Bundle& bundle)
{
    // The bundle's avatar may be missing, so it is tested before its set is looked up.
    const bool isOwned = BundleShopItemView::isAvatarPack(bundle) && bundle.avatar &&
                         mainPlayer.avatars.contains(bundle.avatar->avatarSetId);
    return secondsLeft(bundle.endTime) > 0 && !isOwned;
}

// The smaller comes first.
std::tuple<bool, bool, std::int64_t> placeOfProduct(const BaseShopItem* row)
{
    // Tuples compare from the left, and false comes before true: sales first, then gold before
    // nectar, then the amount. So 5000 gold on sale precedes 1000 without one, and nectar on sale
    // precedes gold without. In descending order only the amount counts, negated so that 5000
    // comes before 1000.
    if (mainPlayer.isGoldPacksDescending)
        return {false, false, -row->baseCurrencyAmount};
    return {!isOnSale(*row), row->isNectar, row->baseCurrencyAmount};
}

// It needs no view, so it works after the tab has gone. A hero pack without heroes to choose from
// opens no scene.
void showContents(const ShopItem& item, const ShopItem::Contents& contents, bool isTutorial)
{
    RetiredLessons::didBuyPack();
    if (item.id == ShopItemId::TwentyCardPack)
        scenes.gotoScene(ReceivedParams{.items = contents.cards, .shopItem = item});
    else if (item.id != ShopItemId::HeroPack)
        scenes.gotoScene(ShopAnimationParams{.items = contents.cards, .shopItem = item, .isTutorial = isTutorial});
    else if (!contents.heroes.empty())
        scenes.gotoScene(
            ShopAnimationParams{.type = ShopAnimationParams::Type::heroes, .items = contents.heroes, .shopItem = item});
}

void showNewAvatars(const std::vector<int>& avatars)
{
    scenes.gotoScene(ShopAnimationParams{.type = ShopAnimationParams::Type::avatar, .items = avatars});
}

} // namespace

ShopView::ShopView(ShopItemType mode, TabBar& tabbar) : mode_(mode), tabbar_(tabbar)
{
    scroller_ = add<ScrollView>(
        {},
        {.size = body.size(), .axis = Axis::Horizontal, .isReversed = Language.isLanguageRightToLeft(), .id = "shelf"});
    if (mode == ShopItemType::StoreProduct)
        scroller_->onScroll = [this](double offset) { followWithCurrency(offset); };
    else
        generateItems();
    // Only a lesson of teachPurchase has a callback, so one begun by pointAtPack stays as it is.
    tutorialHosts.lessonDropped.connect(life, [this] {
        if (tutorialCallback_)
            clearTutorialActions();
    });
}

void ShopView::repaint()
{
    // The price list may come late.
    if (scroller_->content.childCount() == 0)
        stage.moveFrom(scroller_->content, {.time = 150, .alpha = 0.1, .isBrisk = true});
    // The test for an empty row has to come before this, which fills it. The label comes after,
    // because it is sized by the length_ that this leaves.
    generateItems();
    if (mode_ == ShopItemType::StoreProduct && !SKComponent.productList)
        addEmptyListLabel();
}

void ShopView::updatePrices() const
{
    for (const auto& card : itemsView_)
        card->updatePrice();
}

ShopItemView* ShopView::cardOf(int itemId) const
{
    const auto found = std::ranges::find(itemsView_, itemId, [](const auto& card) { return card->shopItem.id; });
    return found == itemsView_.end() ? nullptr : found->get();
}

void ShopView::scrollToStart() const
{
    scroller_->scrollTo(0);
}

void ShopView::scrollToNectarPacks() const
{
    const auto first = std::ranges::find_if(itemsView_, [](const auto& card) { return card->shopItem.row().isNectar; });
    if (first != itemsView_.end())
        scrollTo((*first)->shopItem.id, nectarScrollTime);
}

void ShopView::scrollTo(int itemId, int time) const
{
    // append has mirrored the card's centre, and mirroring it again gives its distance from the
    // start of the row. Half a pitch less is the card's near edge: 6 for a card that opens the
    // row.
    if (const ShopItemView* card = cardOf(itemId))
        scroller_->scrollTo(Language.mirrorX(card->x) - ShopCard::pitch / 2, time);
}

void ShopView::pointAtPack(int packId)
{
    // No callback is set, so a failed purchase leaves this lesson in force; a bought pack ends it
    // through endLesson.
    tutorialMode_ = true;
    for (const auto& card : itemsView_)
        card->setEnabled(card->shopItem.id == packId);
    if (ShopItemView* card = cardOf(packId))
        card->pointAtBuyButton();
}

void ShopView::teachPurchase(int packId, Action onBought)
{
    // An earlier lesson may have left cards disabled or a callback waiting, and neither may leak
    // into this one.
    clearTutorialActions();
    const ShopItemView* card = cardOf(packId);
    if (!card || !card->canBeBought())
        return TutorialManager2.passOverSequence();
    tutorialMode_ = true;
    tutorialCallback_ = std::move(onBought);
    // The scroll takes no time, so the button is in its place before the light falls on it.
    scrollTo(packId, 0);
    spotlight.shineOn(*card->buyButton, [] {});
}

void ShopView::clearTutorialActions()
{
    EffectsManager.removePoint();
    tutorialMode_ = false;
    tutorialCallback_ = {};
    for (const auto& card : itemsView_)
        card->setEnabled(true);
}

void ShopView::show()
{
    if (mode_ == ShopItemType::Boost)
        RetiredLessons::visitBoosts(*this);
    // This is a place in the row and not an id, hence the check against the number of cards. 0
    // means the first card.
    const auto pack = RetiredLessons::packToBuy();
    if (mode_ == ShopItemType::CardPack && pack && *pack < itemsView_.size()) {
        scrollToStart();
        itemsView_[*pack]->pointAtBuyButton();
    }
}

// ---- The row.

std::vector<const BaseShopItem*> ShopView::shownRows() const
{
    std::vector<const BaseShopItem*> rows;
    for (const auto& [id, row] : gameData.baseShopItems())
        if (row.itemType == mode_ && isForSale(row))
            rows.push_back(&row);
    // Only products are sorted; the other tabs keep the order of the table. Equal products keep it
    // too, as the sort is stable.
    if (mode_ == ShopItemType::StoreProduct)
        std::ranges::stable_sort(rows, {}, placeOfProduct);
    return rows;
}

void ShopView::generateItems()
{
    scroller_->content.removeChildren();
    itemsView_.clear();
    length_ = rowMargin;
    if (mode_ == ShopItemType::StoreProduct) {
        addBundles("Special Pack", false);
        addBundles("Avatars Pack", true);
    }

    // Empty at first, so it differs from either currency and the first product gets a divider.
    // After that one comes at each change: gold, gold, nectar gives two. A sale can mix the order,
    // and then a title may come more than once.
    std::optional<bool> wasNectar;
    for (const BaseShopItem* row : shownRows()) {
        if (mode_ == ShopItemType::StoreProduct && std::exchange(wasNectar, row->isNectar) != row->isNectar)
            addSectionDivider(Language[row->isNectar ? "Nectar" : "Gold"]);
        // Packs and boosts may have no entry and then get an empty one, which means no sale.
        const PriceEntry* entry = findPriceEntry(*row);
        auto& card =
            scroller_->content.add<ShopItemView>({}, ShopItem{row->id, delegate()}, entry ? *entry : PriceEntry{});
        append(card, ShopCard::pitch);
        itemsView_.emplace_back(card);
    }
    scroller_->setScrollLength(length_ + rowMargin);
}

void ShopView::addBundles(const char* title, bool ofAvatars)
{
    bool isFirst = true;
    for (const auto& [id, bundle] : mainPlayer.bundles) {
        if (BundleShopItemView::isAvatarPack(bundle) != ofAvatars || !isForSale(bundle))
            continue;
        // The title waits for the first bundle that is shown, so a section without any has none.
        // Bundles aren't put into itemsView_, so cardOf, updatePrices and the lessons pass them
        // by.
        if (std::exchange(isFirst, false))
            addSectionDivider(Language[title]);
        append(scroller_->content.add<BundleShopItemView>({}, bundle), ShopCard::pitch);
    }
}

void ShopView::append(DisplayObject& view, double room)
{
    // The view is placed by its centre. At a length of 6, a divider with room 44 is centred at 28,
    // and the next view begins at 50.
    view.setPosition({Language.mirrorX(length_ + room / 2), body.height / 2 - rowLift});
    length_ += room;
}

void ShopView::addSectionDivider(const std::string& title)
{
    const Size size{ShopCard::fullSize.height, 30};
    auto& divider = scroller_->content.add<Group>();
    divider.id = "divider";
    divider.rotation = -90;
    divider.add<Image>({}, {.name = "BattleItems/GV-VS-own.png", .size = size});
    divider.add<Label>({}, {.text = title, .size = 15, .maxWidth = size.width - 20});
    append(divider, dividerRoom);
}

// It takes what the row leaves of the page.
void ShopView::addEmptyListLabel()
{
    constexpr double width = 260;
    // If there are prices but no product list, it is the store that can't be reached.
    const char* text = SKComponent.hasPrices() ? "Failed to connect to In-App-Purchases store" : notForSale;
    // In an otherwise empty row on a page 480 wide it takes 468, which with both margins fills the
    // page. After a long row it still gets its own width.
    append(scroller_->content.add<Text>({}, {.text = Language[text],
                                             .size = 14,
                                             .color = Palette::darkBlueColor,
                                             .width = width,
                                             .id = "emptyListLabel"}),
           std::max(width, body.width - length_ - rowMargin));
    // generateItems set the length before the label was there, so it is set again.
    scroller_->setScrollLength(length_ + rowMargin);
}

// Nectar is sold at the far end of the row.
void ShopView::followWithCurrency(double offset) const
{
    using enum ZNCurrencyHUDView::Currency;
    // Between the two ends the display keeps the currency it had. If the row is too short to
    // scroll, the first test wins and it shows gold.
    if (tabbar_.hudGold && (offset <= 0 || offset >= scroller_->maxOffset()))
        tabbar_.hudGold->changeCurrencyTo(offset <= 0 ? gold : nectar);
}

// ---- What comes of a purchase.

// The tabs are made anew for each new level, and then a purchase of the old ones must still show what it has brought.
ShopItem::Delegate ShopView::delegate()
{
    const auto didPurchase = [](const ShopItem&) {
        if (wallet.bgMusicEnabled())
            AudioManager.playEffect("Audio/GV-buyGold.wav");
    };
    const auto didBuyPack = [view = Ref(*this)](const ShopItem& item, const ShopItem::Contents& contents) {
        // Read before endLesson, which clears it. The Ref is tested first, as the tab may be gone
        // by now; the contents are shown even then.
        const bool isTutorial = view && view->tutorialMode_;
        const Action goOn = isTutorial ? view->endLesson() : Action();
        showContents(item, contents, isTutorial);
        // The tutorial goes on only after the scene has been asked for.
        callIfSet(goOn);
    };
    const auto dropLesson = [this](const Failure& failure) {
        if (tutorialCallback_)
            failure.isUnanswered ? TutorialManager2.resetTutorialState() : TutorialManager2.passOverSequence();
    };
    // Only the lesson is tied to this tab's life. The message about the failure appears even if
    // the tab has gone.
    const auto failedToBuyItem = [dropLesson = life.guard(dropLesson),
                                  show = showPurchaseFailure("Purchase", "Shop")](const Failure& failure) {
        dropLesson(failure);
        show(failure);
    };
    return {.successToBuyItem = didBuyPack,
            .successToBuyBoost = life.guard([this](const ShopItem& item) { didBuyBoost(item); }),
            .successToBuyAvatar = showNewAvatars,
            .didPurchaseItemWithId = didPurchase,
            .failedToBuyItem = failedToBuyItem};
}

void ShopView::didBuyBoost(const ShopItem& item) const
{
    AudioManager.playEffect("Audio/GV-reveal.wav");
    if (ShopItemView* card = cardOf(item.id))
        EffectsManager.rewardEffect(card->image->position(), *card);
    // A boost's purchase can change its price, so the cards read their rows again.
    updatePrices();
}

Action ShopView::endLesson()
{
    // Copied first, because clearTutorialActions empties it. The caller decides when to run it,
    // and it is empty if no lesson was waiting.
    const Action goOn = tutorialCallback_;
    clearTutorialActions();
    return goOn;
}
