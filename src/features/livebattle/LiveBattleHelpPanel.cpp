/*
 * Lets the player call for help and shows as a sinking bar how long he still can. `update` works
 * out the seconds left, and at 0 both buttons turn grey. A press on either checks the price, marks
 * the request as under way and starts the swing. Success isn't handled here: the next `update`
 * learns of it from the battle, while a failure clears the mark.
 */
#include "features/livebattle/LiveBattleHelpPanel.h"

#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/livebattle/BoardLook.h"
#include "features/livebattle/LiveBattleManager.h"
#include "features/navigation/CurrencyCheck.h"
#include "model/Player.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"

namespace {

constexpr double margin = 6;
constexpr double barWidth = 6;
constexpr int swingTime = 400;
constexpr int callTime = 2000;

} // namespace

LiveBattleHelpPanel::LiveBattleHelpPanel(const Options& options)
    : BaseView("helpPanel"), barHeight_(options.size.height - 2 * margin)
{
    const auto press = [this] { requestHelpButtonPressed(); };
    // The bar's lower left corner. Both shapes are anchored there, so a change of height moves
    // just the upper end.
    const Point barFoot{margin - options.size.width / 2, barHeight_ / 2};
    const Size barSize{barWidth, barHeight_};
    add<Shape>({}, BoardLook::panel(options.size));
    add<Shape>(barFoot, {.size = barSize, .radius = 3, .fill = Color::black(0.4), .anchor = Anchor::bottomLeft});
    helpTimeRect_ = add<Shape>(barFoot, {.size = barSize,
                                         .radius = 3,
                                         .fill = Color::hex(0xff5a4a),
                                         .anchor = Anchor::bottomLeft,
                                         .id = "helpTimeRect"});

    // The centre of the room beside the bar. In a panel 100 wide the bar ends at -38, and the 76
    // points left for the buttons run from -32 to 44, around 6.
    const double middle = (margin + barWidth) / 2;
    const double room = options.size.width - 3 * margin - barWidth;
    requestHelpButton_ = add<ZNButtonView>(
        {middle, -13}, {.imageName = "LiveBattle/HelpB.png", .onRelease = press, .id = "requestHelpButton"});
    helpCostLabel_ =
        add<ZNMultilineButtonView>({middle, 25}, {.button = {.imageName = "BattleItems/GV-LiveBattleHelpButton.png",
                                                             .size = {room, 24},
                                                             .onRelease = press,
                                                             .id = "helpCostLabel"}});
}

void LiveBattleHelpPanel::update(const LiveBattle& battle)
{
    const bool hasMates = mainPlayer.isInTribe() || battle.isPractice();
    // Any one of these rules it out: being a helper himself, having nobody to call, a call already
    // made, or a request still unanswered. The time then counts as 0, which empties the bar and
    // greys the buttons.
    const bool mayAsk = !battle.cameForHelp && hasMates && !battle.hasCalledForHelp(battle.playerId) && !isAsking_;
    const Seconds left = mayAsk ? std::max<Seconds>(secondsLeft(battle.helpEnd), 0) : 0;
    showTimeLeft(left);
    // What a press will check. In practice that is nothing, although the label still shows the
    // battle's price.
    helpCost_ = battle.isPractice() ? 0 : battle.helpCost;
    // A helper was told no price, for he has nobody to call.
    if (battle.cameForHelp)
        helpCostLabel_->subLabel->setText(Language["Help Cost"]);
    else
        helpCostLabel_->setSubText(battle.helpCost);
    helpCostLabel_->setGreyed(left == 0);
    // Left alone during the swing. The first update after it sets the right look.
    if (!isSwinging_)
        requestHelpButton_->setGreyed(left == 0);
}

// It glides on until the next second.
void LiveBattleHelpPanel::showTimeLeft(Seconds left)
{
    // Several updates may fall within one second, and a restart would make the bar jump back each
    // time.
    if (std::exchange(shownTime_, left) == left)
        return;
    const auto heightAt = [this](Seconds time) {
        // With 60 seconds in all and a bar of 88, 30 left give 44, and the glide leads to 42.5 for
        // 29. The limits guard against a timeout of 0 and a time longer than the timeout.
        return barHeight_ * std::clamp(double(time) / std::max(Constants.LIVE_BATTLE_HELP_TIMEOUT, 1), 0.0, 1.0);
    };
    // A glide still running would go on changing the height set next.
    stage.cancel(*helpTimeRect_);
    helpTimeRect_->setHeight(heightAt(left));
    if (left > 0)
        stage.moveTo(*helpTimeRect_, {.time = 1000, .height = heightAt(left - 1)});
}

void LiveBattleHelpPanel::requestHelpButtonPressed()
{
    // A second press before the answer is ignored, and a price he can't pay ends it before
    // anything has changed.
    if (isAsking_ || !checkPlayerCurrency(helpCost_))
        return;
    isAsking_ = true;
    requestHelpButton_->setEnabled(false);
    helpCostLabel_->setGreyed(true);
    swing();
    // Once it is granted, the battle knows. Otherwise the next second offers it again.
    battleManager.requestHelp(life.guard([this](const Failure& failure) {
        // Guarded by the panel's life, so an answer that comes after it is gone doesn't touch it.
        isAsking_ = false;
        showFailure("Error")(failure);
    }));
}

void LiveBattleHelpPanel::swing()
{
    isSwinging_ = true;
    stage.moveTo(*requestHelpButton_, {.time = swingTime, .scale = 1.1, .rotation = 10, .onComplete = [] {
                                           AudioManager.playEffect("Audio/GV-battle.wav");
                                       }});
    // Both moves start now, so the delay counts from the press: out until 400, back from 2000 to
    // 2400.
    stage.moveTo(*requestHelpButton_,
                 {.time = swingTime, .delay = callTime, .scale = 1, .rotation = 0, .onComplete = [this] {
                      isSwinging_ = false;
                  }});
}
