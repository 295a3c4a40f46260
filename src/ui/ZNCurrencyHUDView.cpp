/*
 * Shows one of two amounts in a pill and switches between them, with the current currency's icon
 * large in front and the other small behind it. Each currency keeps its amount and icon in a
 * purse, and `currentCurrency_` says which purse the one number label shows. A tap on the icons
 * and `setCurrency` both switch through `changeCurrencyTo`, which settles icons, difference and
 * label together. A new amount goes to the purse first, then to the floating difference and the
 * label.
 */
#include "ui/ZNCurrencyHUDView.h"

#include "core/Palette.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/ShopParams.h"

namespace {

constexpr double sideMargin = 12;
constexpr double iconGap = 5;
constexpr double amountRoom = 53;
constexpr double pillHeight = 32;
constexpr double smallIconScale = 0.6;
constexpr int swapTime = 200;
constexpr char swapTag[] = "GoldHUDTransition";

} // namespace

ZNCurrencyHUDView::ZNCurrencyHUDView(const Options& options)
    : BaseView(options.id),
      pill_(Rect::around({}, {2 * sideMargin + options.iconSize.width + iconGap + amountRoom, pillHeight})),
      largeIconX_(pill_.left() + sideMargin + options.iconSize.width / 2), smallIconX_(pill_.left() + sideMargin)
{
    add<Shape>(
        {},
        {.size = pill_.size(), .radius = 15, .fill = Palette::greenColor, .stroke = Theme::ink, .strokeWidth = 1.5});

    // Each side of the pill takes taps as a whole: icons and digits are smaller than a finger.
    const double amountLeft = pill_.right() - sideMargin - amountRoom;
    auto& icons = add<Group>();
    icons.id = id + ".icons";
    icons.touchArea = Rect::spanning({pill_.left(), pill_.top()}, {amountLeft, pill_.bottom()});
    icons.onTap = [this] {
        // The incoming icon moves for 200 ms, and taps in that time are dropped. The outgoing one
        // slides on until 400 ms, but a tap may already cut that short.
        if (!nectar_.icon || incomingMove_.isActive())
            return;
        AudioManager.playEffect(Theme::buttonTouchSoundName);
        changeCurrencyTo(otherCurrency());
    };
    const auto addIcon = [&](const std::string& name) -> Image& {
        return icons.add<Image>({largeIconX_, 0}, {.name = name, .size = {0, options.iconSize.height}});
    };
    gold_ = {options.goldValue, addIcon(options.mainCurrencyImageFile)};
    if (options.nectarValue) {
        nectar_ = {*options.nectarValue, addIcon(options.secondCurrencyImageFile)};
        placeCurrencies(*gold_.icon, *nectar_.icon);
    }

    const Point amountCentre{amountLeft + amountRoom / 2, 0};
    currencyLabel = add<ZNNumberLabelView>(amountCentre, {.value = options.goldValue,
                                                          .font = Theme::goldIndicatorFont,
                                                          .fontSize = 13,
                                                          .labelColor = Palette::whiteColor,
                                                          .maxWidth = amountRoom,
                                                          .scaleIncreaseAmount = 0,
                                                          .id = id + ".amount"});
    // Relative to the label's centre: it begins where the icons' area ends and takes in the right
    // margin, so the two areas meet without overlapping.
    currencyLabel->touchArea = Rect{-amountRoom / 2, pill_.top(), amountRoom + sideMargin, pillHeight};
    currencyLabel->onTap = [this] { openShop(); };
    difference_ = add<DifferenceLabel>(amountCentre);
}

void ZNCurrencyHUDView::changeCurrencyTo(Currency currency, Pace pace)
{
    // Without nectar there is no second icon for the references below.
    if (currency == currentCurrency_ || !nectar_.icon)
        return;
    Image& outgoing = *purse(currentCurrency_).icon;
    Image& incoming = *purse(currency).icon;
    currentCurrency_ = currency;

    // Ends the slides of an earlier swap, which would otherwise go on pulling the icons to their
    // former places.
    swap_.renew();
    if (pace == Pace::Animated)
        animateCurrencies(incoming, outgoing);
    else
        placeCurrencies(incoming, outgoing);

    // Nothing of the other currency may stay beside this icon: neither its counting nor its difference.
    difference_->show(0);
    currencyLabel->cancelAndFinishAnimation();
    currencyLabel->setValue(purse(currency).value, Pace::AtOnce);
}

bool ZNCurrencyHUDView::setCurrency(Currency currency, std::int64_t value, Pace pace)
{
    if (!purse(currency).icon)
        return true;
    // Must come before the new value is stored, so that the label first stands at this purse's old
    // amount. With 20 nectar and a new value of 30, it jumps to 20, then goes on to 30 while the
    // difference shows 10.
    changeCurrencyTo(currency, Pace::AtOnce);
    const std::int64_t difference = value - std::exchange(purse(currency).value, value);
    if (difference == 0)
        return true;

    difference_->show(pace == Pace::Animated ? difference : 0);
    currencyLabel->cancelAndFinishAnimation();
    currencyLabel->setValue(value, pace);
    return false;
}

void ZNCurrencyHUDView::placeCurrencies(Image& incoming, Image& outgoing)
{
    incoming.toFront();
    incoming.x = largeIconX_;
    incoming.setScale(1);
    outgoing.x = smallIconX_;
    outgoing.setScale(smallIconScale);
}

void ZNCurrencyHUDView::animateCurrencies(Image& incoming, Image& outgoing)
{
    incoming.toFront();
    incomingMove_ =
        stage.moveTo(incoming, {.time = swapTime, .x = largeIconX_, .scale = 1, .tag = swapTag, .owner = &swap_});
    // Shrinks in place behind the incoming icon and slides left only after that, so the whole swap
    // takes 400 ms.
    stage.moveTo(outgoing, {.time = swapTime, .scale = smallIconScale, .tag = swapTag, .owner = &swap_});
    stage.moveTo(outgoing, {.time = swapTime, .delay = swapTime, .x = smallIconX_, .tag = swapTag, .owner = &swap_});
}

void ZNCurrencyHUDView::openShop() const
{
    if (scenes.currentPath() == ShopParams::scenePath)
        return;
    AudioManager.playEffect(Theme::buttonTouchSoundName);
    scenes.gotoScene(ShopParams{.selectedTab = ShopParams::currencyTab,
                                .scrollingToNectarPacks = currentCurrency_ == Currency::nectar});
}
