/*
 * Shows the player's potion stock and its price, and sells potions for gold. refresh() paints the
 * figures from mainPlayer and shows the two buttons only while there is room for more. Both
 * purchases first pass canAfford() and end in buy(), the fill-up after a confirmation. buy() sends
 * the request and, once it has succeeded, repaints the page with animation.
 */
#include "features/home/PotionView.h"

#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/home/HomeCalls.h"
#include "features/navigation/CurrencyCheck.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "rules/Rewards.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/ZNMultilineButtonView.h"
#include "ui/ZNProgressBarView.h"

namespace {

constexpr char potionIcon[] = "Potion/potionLogo.png";
constexpr char dialogTitle[] = "Fill Out Potion";

// Worked out anew at each use, because the stock can change between painting the page and a tap.
int missingPotions()
{
    return Rewards::potionRoom(Constants, mainPlayer.potionAmount);
}

// More than a test: if gold is short it also tells the player by how much. A cost of 500 with 350
// gold reports 150; exactly enough gold passes.
bool canAfford(std::int64_t cost)
{
    if (mainPlayer.gold < cost)
        showShortfall(dialogTitle, Language.amount(cost - mainPlayer.gold));
    return mainPlayer.gold >= cost;
}

} // namespace

// Members are initialised in the order the header declares them, so that is also the order in
// which rows, bar and buttons join the page.
PotionView::PotionView()
    : BuildingPage("Potion/GV-lab.png", Language["Potion Lab Desc"]),
      stock_(addFigure(Language["Current Potion Amount"], potionIcon, "potionStock")),
      price_(addFigure(Language["Cost of One Potion"], Theme::goldIconImage, "potionPrice")),
      potionBar_(addBar(Constants.Potion_Capacity, Theme::potionBarColor, "potion bar")),
      increasePotionByOne_(addButton(
          0, Language["Add One Potion  Label"], [this] { buyOne(); }, "Increase potion by one")),
      fillOutPotions_(addButton(
          1, Language["Filling Out Potion Label"], [this] { offerFillUp(); }, "Fill out potion"))
{
    // This button buys one at a time, so its figure is set once here, while that of the fill-up
    // follows the room left in refresh().
    increasePotionByOne_.setSubText(1);
}

ZNMultilineButtonView& PotionView::addButton(int index, const std::string& label, Action onRelease,
                                             const std::string& id)
{
    return content.add<ZNMultilineButtonView>(
        buttonPlace(index),
        {.button = {.size = actionButtonSize, .label = label, .onRelease = std::move(onRelease), .id = id},
         .subImage = potionIcon});
}

std::optional<std::string> PotionView::lockNotice() const
{
    // The unlock level itself already opens the lab.
    if (mainPlayer.level >= Constants.UnlockLevel_Potions)
        return {};
    return Language.localizedString("Lab Is Not Available", {{"level", Constants.UnlockLevel_Potions}});
}

void PotionView::refresh(Pace pace)
{
    const std::int64_t stock = mainPlayer.potionAmount;
    stock_.setAmount(stock);
    price_.value->setText(
        Language.localizedString("Potion Price Label", {{"price", Language.amount(mainPlayer.potionPrice)}}));
    potionBar_.setValue(stock);
    potionBar_.label->setText(Language.adjustNumber(concat(stock, "/", Constants.Potion_Capacity)));
    fillOutPotions_.setSubText(missingPotions(), pace);
    // With a full stock there is nothing to sell, and both buttons go.
    increasePotionByOne_.isVisible = fillOutPotions_.isVisible = missingPotions() > 0;
}

void PotionView::buyOne()
{
    if (canAfford(mainPlayer.potionPrice))
        buy(1, Language["Increase the Potion"]);
}

void PotionView::offerFillUp()
{
    // Room for 7 potions at a price of 20 costs 140. The same sum serves the check and the dialog.
    const std::int64_t cost = missingPotions() * mainPlayer.potionPrice;
    if (!canAfford(cost))
        return;
    // The player may take a while to answer, so the action is guarded in case the page is gone by
    // then.
    showSimpleDialog({.title = dialogTitle,
                      .text = Language.localizedString("Fill Out Confirmation", {{"cost", Language.amount(cost)}}),
                      .buttonText = "Fill Out Confirmed",
                      .action = life.guard([this] { buy({}, Language[dialogTitle]); }),
                      .buttonText2 = "Fill Out Cancelled"});
}

void PotionView::buy(std::optional<int> amount, const std::string& busyText)
{
    // The success callback holds a copy of this handle without otherwise using it, so that the
    // indicator outlasts the return from this method.
    const auto busy = activityIndicator.hold(busyText);
    fillPotion(amount, life.guard([this, busy] { repaint(Pace::Animated); }), showFailureOrOfferReload(dialogTitle));
}
