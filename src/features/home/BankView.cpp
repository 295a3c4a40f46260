/*
 * Shows the gold in the player's bank against its capacity, and starts deposits and withdrawals.
 * The constructor adds figures, bar, upgrade and buttons once; after that each refresh reads the
 * building anew and sets picture, amounts and greying from it. Neither button changes the figures
 * directly: each hands on a callback, tied to the page's life, that repaints the page. Until the
 * player has a bank, the lock notice takes the place of the content.
 */
#include "features/home/BankView.h"

#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/home/HomeCalls.h"
#include "features/home/WithdrawOverlay.h"
#include "features/tutorial/RetiredLessons.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "rules/Amounts.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/ZNProgressBarView.h"

namespace {

// 1 for an empty account, then 2 to 4 by thirds.
int fillState(std::int64_t balance, std::int64_t capacity)
{
    if (balance <= 0)
        return 1;
    // Multiplied out to keep to whole numbers. With a capacity of 900, a balance of 299 gives 2,
    // 300 gives 3, and 600 or more gives 4.
    return 3 * balance < capacity ? 2 : 3 * balance < 2 * capacity ? 3 : 4;
}

std::string pictureOfState(int state)
{
    return concat("Bank/Bank Account", state, ".png");
}

} // namespace

// The fields are set up in the order of their declaration, so the balance row is registered before
// the capacity row.
BankView::BankView()
    : BuildingPage(pictureOfState(1),
                   Language.localizedString("Bank Description", {{"percent", Constants.Wage_Percent}})),
      balance_(addFigure(Language["Account Balance"], Theme::goldIconImage, "balance")),
      capacity_(addFigure(Language["Storage Limit"], capacityIcon, "capacity")),
      fillBar_(addBar(100, Palette::orangeColor, "bank bar"))
{
    addUpgrade(BuildingType::bank);
    depositButton_ = content.add<ZNButtonView>(buttonPlace(0), {.size = actionButtonSize,
                                                                .label = Language["Deposit"],
                                                                .fontSize = 15,
                                                                .onRelease = [this] { deposit(); },
                                                                .id = "Deposit"});
    withdrawalButton_ = content.add<ZNButtonView>(buttonPlace(1), {.imageName = "BattleItems/next.png",
                                                                   .size = actionButtonSize,
                                                                   .label = Language["Withdrawal"],
                                                                   .fontSize = 15,
                                                                   .onRelease = [this] { withdraw(); },
                                                                   .id = "Withdrawal"});
}

std::optional<std::string> BankView::lockNotice() const
{
    if (mainPlayer.bankBuilding)
        return {};
    return Language.localizedString("Bank Is Not Available", {{"level", Constants.UnlockLevel_Mine}});
}

void BankView::refresh(Pace pace)
{
    // Needs the bank to exist. `BuildingPage::repaint` sees to that by asking `lockNotice` first
    // and stopping at a notice.
    const Building& bank = *mainPlayer.bankBuilding;
    const std::int64_t capacity = wholeAmount(bank.benefitFromLevel());
    const int state = fillState(bank.gold, capacity);
    setPicture(pictureOfState(state), Language[concat("bank_customer_state", state)]);
    showBuilding(bank);
    balance_.setAmount(bank.gold);
    capacity_.setAmount(capacity);
    // A capacity below 1 counts as 1, which avoids a division by zero. Gold of 250 in 1000 gives
    // 25, on the bar's scale of 100.
    const double percent = 100 * double(bank.gold) / double(std::max<std::int64_t>(capacity, 1));
    fillBar_.setValue(percent, pace);
    fillBar_.label->setText(Language.localizedString("Percent full", {{"percent", wholeAmount(percent)}}));
    depositButton_->setGreyed(mainPlayer.gold <= 0 || bank.gold >= capacity);
    withdrawalButton_->setGreyed(bank.gold <= 0);
}

void BankView::show()
{
    BuildingPage::show();
    if (mainPlayer.bankBuilding)
        RetiredLessons::visitBank(*this);
}

void BankView::deposit()
{
    const auto busy = activityIndicator.hold(Language["Deposit Value To Bank"]);
    const auto tell = [](const Failure& failure) {
        showSimpleDialog("Deposit", failure.isUnanswered ? "Network error" : failure.text);
    };
    // The repaint callback holds a copy of `busy`, so the indicator can outlast this function
    // while the call is under way.
    depositToBank(life.guard([this, busy] { repaint(Pace::Animated); }), offerReloadOr("Deposit", tell));
}

void BankView::withdraw()
{
    scenes.showOverlay(WithdrawParams{life.guard([this] { repaint(Pace::Animated); })});
}
