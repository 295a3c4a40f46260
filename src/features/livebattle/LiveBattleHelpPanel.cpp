#include "features/livebattle/LiveBattleHelpPanel.h"

#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/livebattle/LiveBattleManager.h"
#include "model/Player.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"

namespace {

constexpr double barWidth = 5;

} // namespace

LiveBattleHelpPanel::LiveBattleHelpPanel(const Options& options) : BaseView("help"), size_(options.size)
{
    add<Shape>({}, {.size = size_, .radius = 6, .fill = Color(0.910, 0.855, 0.725)});
    timeBar_ = add<Shape>({-size_.width / 2, size_.height / 2}, {.size = {barWidth, size_.height},
                                                                 .fill = Theme::colorsSet::regularRedColor,
                                                                 .anchor = Anchor::bottomLeft,
                                                                 .id = "help.time"});
    requestHelpButton_ = add<ZNButtonView>(
        {0, -14},
        {.imageName = "LiveBattle/HelpB.png", .onRelease = [this] { askForHelp(); }, .id = "requestHelpButton"});
    helpCostLabel_ =
        add<ZNButtonView>({0, size_.height / 2 - 16}, {.imageName = "BattleItems/GV-LiveBattleHelpButton.png",
                                                       .size = {size_.width - 14, 22},
                                                       .label = Language["Help Cost"],
                                                       .onRelease = [this] { askForHelp(); },
                                                       .id = "helpCostLabel"});
}

void LiveBattleHelpPanel::update(const LiveBattle& battle)
{
    helpCost_ = battle.helpCost;
    helpCostLabel_->setLabel(battle.cameForHelp ? "" : Language.shortAmount(helpCost_));
    const Seconds left = secondsLeft(battle.helpEnd);
    const bool mayAsk =
        !battle.cameForHelp && mainPlayer.isInTribe() && left > 0 && !battle.hasCalledForHelp(battle.playerId);
    isOffered_ = mayAsk && !isAsking_;
    showTimeLeft(mayAsk ? left : 0);
    requestHelpButton_->setGreyed(!isOffered_);
    helpCostLabel_->setGreyed(!isOffered_);
}

void LiveBattleHelpPanel::showTimeLeft(Seconds left)
{
    if (std::exchange(shownTime_, left) == left)
        return;
    const double second = size_.height / std::max<double>(Constants.LIVE_BATTLE_HELP_TIMEOUT, 1);
    stage.cancel(*timeBar_);
    timeBar_->setHeight(std::min(left * second, size_.height));
    if (left > 0)
        stage.moveTo(*timeBar_, {.time = 1000, .height = std::min((left - 1) * second, size_.height)});
}

void LiveBattleHelpPanel::askForHelp()
{
    if (!isOffered_ || !mainPlayer.checkPlayerCurrency(helpCost_))
        return;
    isAsking_ = true;
    isOffered_ = false;
    AudioManager.playEffect("Audio/GV-battle.wav");
    battleManager.requestHelp(life.guard([this](const Failure& failure) {
        isAsking_ = false;
        showFailure("Error")(failure);
        if (const LiveBattle* battle = battleManager.current())
            update(*battle);
    }));
}
