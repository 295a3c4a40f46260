/*
 * Makes the back button, the help button and the display of money that the bars share, and
 * measures the area beneath for their content. The constructor settles which display there is: a
 * currency display, a pill or none. `updateGold` later brings whichever exists up to date from the
 * wallet, and has the bar laid out again when a pill's amount has changed, because `moneyLeft`
 * tells a bar how far its own parts may reach.
 */
#include "ui/TopBar.h"

#include "base/Log.h"
#include "core/CommonScenes.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/EffectsManager.h"
#include "ui/Label.h"
#include "ui/Wallet.h"
#include "ui/ZNCurrencyHUDView.h"

namespace {

constexpr double sideMargin = 5;
// From the screen's edge to the inside of the panel's border, and from the bar to the same.
constexpr double contentMargin = 10;
constexpr double contentTop = TopBar::barHeight + 5;

} // namespace

// An amount of gold on a pill that is as wide as it needs. Its position is its right end.
class GoldPill : public BaseView {
public:
    GoldPill(const std::string& iconName, std::int64_t amount)
        : BaseView("goldPill"), icon_(add<Image>({}, {.name = iconName, .size = {0, 24}}))
    {
        show(amount);
    }

    // Says whether it is new.
    bool setAmount(std::int64_t amount, Pace pace)
    {
        // The answer tells the bar whether the pill may have a new width, and so whether to lay
        // itself out again.
        if (amount == amount_)
            return false;
        show(amount);
        if (pace == Pace::Animated)
            EffectsManager.sparkle(*this, 1000, label_.bounds(), 20);
        return true;
    }

    // The pill alone counts, so the icon and the label don't shift the edge that `moneyLeft`
    // reads.
    Rect localBounds() const override { return pill_.bounds(); }

private:
    void show(std::int64_t amount)
    {
        amount_ = amount;
        label_.setText(Language.mediumAmount(amount));
        // A label 40.3 wide gives a pill of 41 + 48 = 89. The right end stays at 0, so the icon
        // goes to 18 - 89 = -71, which is 18 from the left end.
        pill_.setWidth(std::ceil(label_.width()) + 48);
        icon_.x = 18 - pill_.width();
    }

    Shape& pill_ = add<Shape>({}, {.size = {0, 32},
                                   .radius = 15,
                                   .fill = Palette::greenColor,
                                   .stroke = Theme::ink,
                                   .strokeWidth = 1.5,
                                   .anchor = Anchor::right});
    Label& label_ =
        add<Label>({-12, 0}, {.size = 13, .isLeftToRight = true, .anchor = Anchor::right, .id = "goldLabel"});
    // Members are initialised in the order of their declaration, so the icon is added after the
    // pill and lies above it.
    Image& icon_;
    std::int64_t amount_ = 0;
};

TopBar::TopBar(std::string id, std::string previousScene, Money money)
    : BaseView(std::move(id)), previousScene(std::move(previousScene)), money_(money)
{
    backButton = controls.add<ZNButtonView>(
        {sideMargin + 19, centreY},
        {.imageName = "Navbar/GV-navbar-close.png", .size = {40, 40}, .onRelease = [this] { goBack(); }, .id = "back"});
    helpButton = helpGroup.add<ZNButtonView>(
        {},
        {.imageName = "Navbar/GV-navbar-help.png", .size = {34, 34}, .onRelease = [this] { goHelp(); }, .id = "help"});
    // Hidden until `setHelpId` gets a topic other than 0.
    helpButton->isVisible = false;
    if (money == Money::none)
        return;

    const Point end{stage.width() - sideMargin, centreY};
    // This is asked before the kind of money, so with rolling gold a tribe's bar gets the currency
    // display too.
    if (wallet.rollingGold()) {
        hudGold = moneyGroup.add<ZNCurrencyHUDView>(end, {.goldValue = wallet.gold(), .nectarValue = wallet.nectar()});
        // The display is placed by its middle, so half its width brings its right side to `end`.
        hudGold->x -= hudGold->width() / 2;
    } else if (money == Money::tribe) {
        pill_ = moneyGroup.add<GoldPill>(end, "Tabbar/GV-tabbar-tribegold.png", wallet.tribeGold());
    } else {
        pill_ = moneyGroup.add<GoldPill>(end, Theme::goldIconImage, wallet.gold());
    }
}

Rect TopBar::contentArea()
{
    // The rectangle is centred on the origin, for content whose own origin is placed at
    // `contentCentre`. A stage 480 wide gives a width of 460.
    return Rect::around({}, {stage.width() - 2 * contentMargin, stage.height() - contentTop - contentMargin});
}

Point TopBar::contentCentre()
{
    return {stage.centre().x, contentTop + contentArea().height / 2};
}

void TopBar::goBack()
{
    // An action takes precedence over the scene. With neither, a press does nothing.
    if (backButtonAction) {
        callIfSet(backButtonAction);
    } else if (!previousScene.empty()) {
        log3("Going back to scene:", previousScene);
        scenes.gotoScene(previousScene, backParams);
    }
}

void TopBar::goHelp() const
{
    if (helpId_ != 0)
        openHelp({helpId_, currentScene});
}

void TopBar::setHelpId(int helpId)
{
    helpId_ = helpId;
    helpButton->isVisible = helpId != 0;
}

void TopBar::updateGold(Pace pace)
{
    // `fakeGold` stands in for the player's gold while it is set; the tribe's gold and the nectar
    // still come from the wallet.
    const std::int64_t playersGold = fakeGold.value_or(wallet.gold());
    if (pill_ && pill_->setAmount(money_ == Money::tribe ? wallet.tribeGold() : playersGold, pace))
        layOut();
    if (!hudGold)
        return;
    using enum ZNCurrencyHUDView::Currency;
    // An animated update passes over a currency that already has its amount, while one at once
    // sets it regardless.
    for (const auto& [currency, amount] : {std::pair(nectar, wallet.nectar()), std::pair(gold, playersGold)})
        if (pace == Pace::AtOnce || hudGold->amount(currency) != amount)
            hudGold->setCurrency(currency, amount, pace);
}

double TopBar::moneyLeft() const
{
    // Without any money the room reaches to the side margin.
    return hudGold ? hudGold->bounds().left() : pill_ ? pill_->bounds().left() : stage.width() - sideMargin;
}
