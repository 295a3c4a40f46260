/*
 * Shows the daily reward in a panel with a strip of up to four days, while a row of rizazos cheers
 * beneath it. `create` builds the panel and takes the back key without an action. Once the overlay
 * has come on, `show` clears the reward's flag, logs the event and starts the timers. Only after
 * the last of them do the close button and a working back key appear.
 */
#include "core/Analytics.h"
#include "core/BackKey.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "features/rewards/DailyRewardItemView.h"
#include "features/rewards/RizazoModel.h"
#include "model/Player.h"
#include "rules/Rewards.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/Panel.h"
#include "ui/ParentStandardBaseOverlayClass.h"
#include "ui/ZNButtonView.h"

namespace {

constexpr Size boxSize{280, 256};
// Above the middle, so that the rizazos have room beneath it.
constexpr Point boxPlace{0, -16};
constexpr int rowCount = 4;
constexpr Size rowSize{250, 40};

constexpr int rizazoCount = 5;
constexpr int paradeTime = 6800;
// A little after `paradeTime`, so the rizazos are told to leave before the overlay can be closed.
constexpr int closeDelay = 7000;

// Yesterday, today and the two days after, as far as the series has them. None for a day beyond its end.
std::vector<DailyRewardItemView::Options> rowsAround(int today)
{
    using enum DailyRewardItemView::Status;
    const int lastDay = Constants.DAILY_REWARD_MAX_DAY;
    if (today > lastDay)
        return {};

    std::vector<DailyRewardItemView::Options> rows;
    // The window slides with the day but stops at both ends. If the last day were 7, day 1 would
    // give 1 to 4, day 3 would give 2 to 5, and day 7 would give 4 to 7. A series shorter than
    // `rowCount` gives fewer rows.
    const int first = std::max(std::min(today - 1, lastDay - rowCount + 1), 1);
    for (int day = first; day <= lastDay && day < first + rowCount; ++day)
        rows.push_back({.size = rowSize,
                        .dayNumber = day,
                        .rewardAmount = Rewards::calculateRewardsWithDayNumber(day, mainPlayer.dailyRewardBaseGold),
                        .status = day < today    ? Rewarded
                                  : day == today ? Today
                                                 : Coming});
    return rows;
}

// Celebrates the gold that the load has already paid. It can be closed only when that is over.
class DailyRewardsOverlayClass final : public ParentStandardBaseOverlayClass {
    void create(const SceneParams& params) override
    {
        ParentStandardBaseOverlayClass::create(params);
        // Claimed without an action, so the key can't close the overlay during the celebration.
        backKey.claim(*this);
        mask->alpha = 0.8;
        if (Build::_isFillterSupport)
            contentGroup->add<Sunbeam>(boxPlace, {.radius = 380, .color = Palette::sunshineColor});

        box_ = contentGroup->add<Panel>(boxPlace, {.size = boxSize, .title = Language["Daily Rewards Overlay Title"]});
        const Rect body = box_->body();
        // The strip takes 4 * 40 = 160 at the bottom of the body, and the description is centred
        // in what is left above it.
        const double stripTop = body.bottom() - rowCount * rowSize.height;
        box_->add<Text>({0, (body.top() + stripTop) / 2}, {.text = Language["Daily Rewards Desc"],
                                                           .size = 11,
                                                           .color = Palette::darkBlueColor,
                                                           .width = rowSize.width - 20,
                                                           .maxHeight = stripTop - body.top()});
        // Rows are placed by their centres, so the group's origin is the middle of the first row,
        // half a row below the strip's top.
        auto& strip = box_->add<Group>({0, stripTop + rowSize.height / 2});
        strip.id = "Rewards Table";
        // The number of children already there gives the offset: 0, 40, 80, 120. A day number
        // below 1 is treated as the first day.
        for (const DailyRewardItemView::Options& row : rowsAround(std::max(mainPlayer.currentDayNumber, 1)))
            strip.add<DailyRewardItemView>({0, strip.childCount() * rowSize.height}, row);
    }

    void show(Phase phase, const SceneParams& params) override
    {
        ParentStandardBaseOverlayClass::show(phase, params);
        // What follows must happen once, after the overlay has come on, and not in the phase
        // before.
        if (phase == Phase::Will)
            return;
        mainPlayer.hasDailyReward = false;
        Analytics::logEvent("Daily Rewarded",
                            {{"continuousDay", mainPlayer.currentDayNumber}, {"level", mainPlayer.level}});
        AudioManager.playEffect(Theme::rizazoCheersSound);
        setupRizazos();
        // Tied to `shown` and not to the life of the scene, as the button belongs to this showing.
        stage.after(shown, closeDelay, [this] { showBackButton(); });
    }

    void setupRizazos()
    {
        // The places are symmetrical about the middle. On a stage 320 wide the step is 160 / 4 =
        // 40, which gives 80, 120, 160, 200 and 240.
        for (int number = 1; number <= rizazoCount; ++number) {
            const Ref<RizazoModel> rizazo = add<RizazoModel>({stage.centre().x / 4 * (number + 1), stage.height() - 25},
                                                             {.isLoading = true, .scale = 0.5});
            // They start one after another, from 250 to 1250, but leave together, since
            // `paradeTime` is the same for all five. Both timers hang on the rizazo's own life.
            stage.after(rizazo->life, 250 * number, [rizazo] { rizazo->play(); });
            stage.after(rizazo->life, paradeTime, [rizazo] { rizazo->removeAndCancel(true); });
        }
    }

    void showBackButton()
    {
        auto& button =
            contentGroup->add<ZNButtonView>(boxPlace + box_->corner(-1), {.imageName = "BattleItems/close.png",
                                                                          .size = Panel::cornerButtonSize,
                                                                          .onRelease = closer(),
                                                                          .id = "close"});
        stage.moveFrom(button, {.time = 450, .alpha = 0});
        // Replaces the empty claim made in `create`, so from now on the key does the same as the
        // button.
        backKey.claim(*this, closer());
    }

    Ref<Panel> box_;
};

} // namespace

std::unique_ptr<Scene> makeDailyRewardsOverlay()
{
    return std::make_unique<DailyRewardsOverlayClass>();
}
