// What follows a fight. How its result looks is in OutcomeSheet.
#include "features/battle/BattleOutComeView2.h"

#include "base/Log.h"
#include "core/Analytics.h"
#include "core/BackKey.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "data/TutorialData.h"
#include "features/battle/OutcomeSheet.h"
#include "features/battle/QuestManager.h"
#include "features/battle/Rating.h"
#include "features/cards/CardOverlay.h"
#include "features/navigation/CardScenes.h"
#include "features/rewards/LevelUpView.h"
#include "features/shop/HeroOffer.h"
#include "features/tutorial/TutorialHosts.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/EffectsManager.h"
#include "ui/Exhibits.h"
#include "ui/NotificationView.h"
#include "ui/Theme.h"
#include "ui/ZNDialogView.h"

namespace {

constexpr Color winBackdrop = Theme::dimBackgroundOfButtonWithBadgeColor.withAlpha(0.8);
constexpr Color lossBackdrop = Color::bytes(28, 20, 38).withAlpha(0.8);
constexpr int fadeTime = 500;
constexpr int tipDelay = 200;
// For the player to see what he has won, after the celebration of a new level.
constexpr int readingTime = 4000;

// In the first levels the tutorial leads the way: it keeps the player where he is, and then on the map, unless the next
// lesson waits at home.
constexpr int mapLevel = 2;
constexpr int lastLevelWithLossTip = 4;
constexpr int firstLevelWithGiftBanner = 4;

// Above level 2, or when the next lesson waits at home, the player goes home. At level 2 without
// such a lesson he goes to the map. At level 1 without one nothing happens: he stays on the
// current screen, where a tap on the arena can call the outcome up again.
void goHome()
{
    const TutorialStep* lesson = TutorialManager2.stepInReach();
    if (mainPlayer.level > mapLevel || (lesson && lesson->scene == HomeParams::scenePath)) {
        scenes.gotoScene(HomeParams{});
    } else if (mainPlayer.level == mapLevel) {
        Analytics::logEvent("HomeButton Pressed On Level 2");
        scenes.gotoScene(WorldMapParams{});
    }
}

void sayFarewellToQuestMap()
{
    ZNDialogView::open(
        {.mentorImage = "Tutorial/GV-Rizizuv.png",
         .mentorWidth = 111,
         .mentorHeight = 115,
         .texts = {Language.localizedString("QuestMapFinishDescription",
                                            {{"gold", Language.amount(Constants.QUEST_MAP_FINISHED_REWARD)}})},
         .id = "End Of Quests Map "});
}

void announceCombos(int count)
{
    const auto showList = [] {
        scenes.gotoScene(ComboListParams{.previousScene = HomeParams::scenePath, .newComboDiscovered = true});
    };
    const std::string combos = Language[count == 1 ? "One Combo" : "Two Combos"];
    notifications.post({.text = Language.localizedString("You Discover New Combo", {{"count", combos}}),
                        .buttonLabel = Language["Combo List"],
                        .action = showList});
}

void announceGift(const UserCard& gift)
{
    const int level = mainPlayer.level;
    if (level < firstLevelWithGiftBanner)
        return;
    NotificationView::Options banner{.text = Language["You've leveled up and have received a bonus card"],
                                     .image = "Cards/" + gift.base().picture()};
    // At these levels the player is about to be taught something, and shouldn't be led away.
    const bool hasLesson = level <= 10 || level == 12 || level == 15;
    if (!hasLesson) {
        banner.buttonLabel = Language["View"];
        // The gift is copied because the button may be pressed long after the result is gone. The
        // outcome is closed first, so that the card isn't shown on top of it.
        banner.action = [gift] {
            BattleOutComeView2::removeOverlay();
            showCardOverlay({.card = gift});
        };
    }
    notifications.post(banner);
}

void showAlertOnLevelRankUp(const Operation& result)
{
    if (result.levelChange <= 0)
        return;
    LevelUpView::show();
    if (result.giftCard)
        announceGift(*result.giftCard);
}

// Once for quests, and once for battles.
void checkAndShowGameLostMessage(const Operation& result)
{
    const char* setting = result.isQuest() ? Setting::questLossTipShown : Setting::battleLossTipShown;
    if (result.outcome || mainPlayer.level < mapLevel || mainPlayer.level > lastLevelWithLossTip ||
        settings[setting].boolean())
        return;
    // Saved before the tip appears, so it isn't offered again even if it never gets onto the
    // screen.
    settings.saveSetting(setting, true);
    const char* text = result.isQuest() ? "Rizizuv gives quest tips" : "Rizizuv gives battle tips";
    const TutorialStep tip{.id = -1, .type = "informative", .balloon{.text{text}, .image = "Rizizuv", .size = "semi"}};
    // Tied to the stage's life, since open() calls this before it has made a view.
    stage.after(stage.life, tipDelay, [tip] { TutorialManager2.processInformativeTutorial(tip, {}); });
}

void checkForChooseDeckPurge()
{
    // With a step of 5 this goes on at 0, 5 and 10 quests, for battles too while the total stays
    // there. The step must not be 0.
    if (mainPlayer.totalQuests % Constants.Quest_PurgeStep != 0)
        return;
    log1("Removing choose deck seen (for degredation reasons)");
    scenes.removeScene(ChooseDeckParams::scenePath);
}

bool asksForRating(const Operation& result)
{
    return result.outcome && canRate() && mainPlayer.wonBattleNum &&
           (*mainPlayer.wonBattleNum + 1) % Constants.RATING_WINNER_DIVISOR == 0;
}

} // namespace

// Called once for a result: it makes the announcements that must not be repeated, then leaves the
// view to reopen(). A fight that ends the quest map gets no view; the player is led away with a
// farewell, and the caller receives an empty Ref.
Ref<BattleOutComeView2> BattleOutComeView2::open(const Operation& result, bool hasVerdict)
{
    if (result.newComboDiscovered())
        announceCombos(result.newComboCount);
    showAlertOnLevelRankUp(result);
    // The replay was cut short before its verdict sounded. Like the sheet in the constructor, the
    // sound waits for LevelUpView to make way, so the result is copied for later.
    if (!hasVerdict)
        LevelUpView::makeWay(stage.life, [result] { playVerdict(result); });
    checkAndShowGameLostMessage(result);
    checkForChooseDeckPurge();
    if (!questManager.sequelOf(result).endsQuestMap)
        return reopen(result);

    goHome();
    sayFarewellToQuestMap();
    return {};
}

Ref<BattleOutComeView2> BattleOutComeView2::reopen(const Operation& result)
{
    // Any standing view is closed first, so that at most one stands. The new one goes behind what
    // else is in the overlay layer, and is announced to the tutorial only after its constructor
    // has offered the lessons.
    dismiss();
    auto& view = stage.overlayLayer.add<BattleOutComeView2>(stage.centre(), result);
    view.toBack();
    tutorialHosts.announce("Views.BattleOutComeView2", view);
    return view;
}

// Does what the home button does, including the change of scene; dismiss() merely closes the view.
void BattleOutComeView2::removeOverlay()
{
    if (BattleOutComeView2* view = current())
        view->pressHomeButton(false);
}

void BattleOutComeView2::dismiss()
{
    if (BattleOutComeView2* view = current())
        view->close();
}

void BattleOutComeView2::playVerdict(const Operation& result)
{
    AudioManager.playEffect(result.outcome ? "Audio/GV-win.wav" : "Audio/GV-lose.wav");
}

BattleOutComeView2* BattleOutComeView2::current()
{
    // A view that is fading out is still a child of the layer, though its standing_ has ended, so
    // the type alone isn't enough to find the current one.
    for (int index = 0; index < stage.overlayLayer.childCount(); ++index)
        if (auto* view = dynamic_cast<BattleOutComeView2*>(&stage.overlayLayer.child(index));
            view && view->standing_.isAlive())
            return view;
    return nullptr;
}

// Sets up the backdrop and all the waiting, but not the sheet, which comes when LevelUpView makes
// way or a tap asks for it. Whatever should stop at closing is bound to standing_, not to life.
BattleOutComeView2::BattleOutComeView2(Operation result) : BaseView("outcome"), operation_(std::move(result))
{
    auto& dimBackground = add<Shape>(
        {},
        {.size = Stage::fullScreen, .fill = operation_.outcome ? winBackdrop : lossBackdrop, .id = "dimBackground"});
    dimBackground.onTap = [this] { tap(); };
    // A tap on the backdrop may have built the sheet already; a second one would start the
    // animation over.
    LevelUpView::makeWay(standing_, [this] {
        if (!sheet_)
            createAllElements(Pace::Animated);
    });

    stage.await(
        standing_, [] { return !mentorDialogs.areHeldBack(); },
        [this] { stage.after(standing_, readingTime, [this] { isRead_ = true; }); });
    // Renewing reading_ cancels the waits from whenRead(). If letLeave() had already taken over
    // the home button, its action is dropped and the button it hid comes back.
    tutorialHosts.lessonDropped.connect(standing_, [this] {
        reading_.renew();
        if (std::exchange(onLeave_, {}))
            sheet_->againButton->isVisible = true;
    });
    offerLessons();
    // The back key acts as the home button, and is ignored while the buttons are hidden.
    backKey.claim(*this, standing_.guard([this] {
        if (!shouldHideButtons_)
            removeOverlay();
    }));
    scenes.willChange.connect(standing_, [this](const std::string&) { close(); });
}

// ---- What the tutorial does here.

void BattleOutComeView2::offerLessons()
{
    const auto offer = [this](const char* key, TutorialHosts::Operation operation) {
        tutorialHosts.offer(*this, key, std::move(operation));
    };
    tutorialHosts.offer(*this, "hideButtons", [this] { hideButtons(); });
    offer("hideBattleOutcomeOnDialogComplete",
          [this](const TutorialStep& step, const Action& done) { hideOnDialogComplete(step, done); });
    offer("hideBattleOutcomeAndGoHome", [this](const TutorialStep&, const Action& done) { hideAndGoHome(done); });
    offer("hideBattleOutcomeAndGoHomeForCoachTutorial", [this](const TutorialStep&, const Action& done) {
        // The way leads to the school, which is the tribe's. Whoever has none comes here again after another fight.
        if (!mainPlayer.coachTest || !mainPlayer.tribe)
            return TutorialManager2.resetTutorialState();
        hideAndGoHome(done);
    });
    offer("pointAtMoreButton", [this](const TutorialStep&, const Action& done) { pointAtMoreButton(done); });
    offer("performTutorialStepBasedOnOutcome",
          [this](const TutorialStep& step, const Action& done) { performStepBasedOnOutcome(step, done); });
    offer("performHeroPurchaseStep", [this](const TutorialStep&, const Action& done) {
        if (!mainPlayer.heroSet.empty())
            return done();
        whenRead([done] { HeroOffer::performHeroPurchaseStep(done); });
    });
}

// Nobody speaks, points or leads away before.
void BattleOutComeView2::whenRead(Action next)
{
    hideButtons();
    // Waits on reading_ rather than standing_, so a dropped lesson cancels the step while the view
    // stays open.
    stage.await(
        reading_, [this] { return isRead_; }, std::move(next));
}

// Leaves the home button as the sheet's one way out and stores the action in onLeave_, which the
// next press runs instead of pressHomeButton().
void BattleOutComeView2::letLeave(Action leave)
{
    whenRead([this, leave = std::move(leave)] {
        // Comes first because it may replace the sheet, and the new one would lack the changes
        // made below.
        tap();
        setButtonsHidden(false);
        sheet_->againButton->isVisible = false;
        EffectsManager.pointAtObjectInView(*sheet_->homeButton, *this);
        onLeave_ = leave;
    });
}

void BattleOutComeView2::hideButtons()
{
    setButtonsHidden(true);
    TutorialManager2.whenAtRest(standing_, [this] { setButtonsHidden(false); });
}

void BattleOutComeView2::setButtonsHidden(bool areHidden)
{
    // Remembered as well as applied, since the sheet may not exist yet or may be rebuilt;
    // createAllElements() reads it.
    shouldHideButtons_ = areHidden;
    if (sheet_)
        sheet_->buttons->isVisible = !areHidden;
}

void BattleOutComeView2::hideOnDialogComplete(TutorialStep step, const Action& done)
{
    constexpr int lateHeroLevel = 4;
    if (mainPlayer.heroTutorialAtLevelFour && mainPlayer.level == lateHeroLevel && !step.heroTutorialTestText.empty())
        step.balloon.text = step.heroTutorialTestText;
    whenRead([this, step, done] {
        // The view may be gone by the time the dialog ends, hence the Ref. The step is completed
        // either way.
        TutorialManager2.processInformativeTutorial(step, [view = Ref(*this), done] {
            if (view)
                view->close(true);
            done();
        });
    });
}

void BattleOutComeView2::hideAndGoHome(const Action& done)
{
    letLeave([this, done] {
        pressHomeButton(true);
        done();
    });
    // Completes the step when the view closes by another way, such as a change of scene. It is
    // bound to life because close() ends standing_ before it emits closed. A press of the home
    // button comes through here too, so done must bear a second call.
    closed.connect(life, [done] { stage.after(stage.life, 0, done); });
}

void BattleOutComeView2::pointAtMoreButton(const Action& done)
{
    whenRead([this, done] {
        tap();
        setButtonsHidden(false);
        // The button is looked up when asked for, not kept, as the sheet can be replaced.
        spotlight.shineOn(
            *this, [this] { return sheet_->againButton.get(); }, done);
    });
    // A banner's button may lead away too.
    closed.connect(life, [done] { stage.after(stage.life, 0, done); });
}

void BattleOutComeView2::performStepBasedOnOutcome(TutorialStep step, const Action& done)
{
    if (step.outcome != operation_.outcome) {
        // Whoever gets his hero later can't win the second quest without him, however often he tries. The next lesson
        // brings the hero. `done` is only kept, for a step that drops it begins again.
        if (mainPlayer.heroTutorialAfterSecondQuest && mainPlayer.heroSet.empty())
            whenRead([done] { TutorialManager2.passOverSequence(); });
        else
            TutorialManager2.resetTutorialState();
        return;
    }
    // The step is a wrapper: once the outcome matches, its inner type and key take over and it is
    // processed as an ordinary step.
    step.type = step.innerType;
    step.key = step.innerKey;
    if (step.type == "task" && !step.testText.empty() && mainPlayer.fasterLevelUp)
        step.balloon.text = {step.testText};
    // With `done` in it, the step isn't lost meanwhile.
    const auto run = [this, step, done] { TutorialManager2.processTutorial(step, "Views.BattleOutComeView2", this); };
    // A task starts at once, a scene waits for the home button, and anything else for the reading
    // time.
    if (step.type == "task")
        run();
    else
        step.type == "scene" ? letLeave(run) : whenRead(run);
}

// ---- The view.

void BattleOutComeView2::createAllElements(Pace pace)
{
    sheet_.remove();
    // onLeave_ is emptied before it is called, so a stored action runs once.
    sheet_ = add<OutcomeSheet>(
        {}, {.result = operation_,
             .pace = pace,
             .onAgain = standing_.guard([this] { pressAgainButton(); }),
             .onHome = standing_.guard([this] { onLeave_ ? std::exchange(onLeave_, {})() : pressHomeButton(true); })});
    sheet_->buttons->isVisible = !shouldHideButtons_;
}

void BattleOutComeView2::tap()
{
    // The first tap swaps the animated sheet for a finished one; later taps change nothing.
    if (std::exchange(isAnimate_, false))
        createAllElements(Pace::AtOnce);
}

void BattleOutComeView2::pressAgainButton()
{
    close();
    if (!operation_.isQuest())
        return asksForRating(operation_) ? showRateOverlay(OpponentsParams::scenePath)
                                         : scenes.gotoScene(OpponentsParams{});
    // A quest leads on to its map if the sequel names one, and otherwise to choosing a deck.
    if (const auto map = questManager.sequelOf(operation_).map)
        return scenes.gotoScene(*map);
    scenes.gotoScene(ChooseDeckParams{.mode = OperationType::quest, .previousScene = HomeParams::scenePath});
}

void BattleOutComeView2::pressHomeButton(bool fade)
{
    // Closing first ends standing_, so the change of scene in goHome() doesn't close the view a
    // second time and a fade can run on.
    close(fade);
    goHome();
}

void BattleOutComeView2::close(bool fade)
{
    if (!standing_.isAlive())
        return;
    // Ended before anything else, so that timers and guarded callbacks fall silent, and a listener
    // to closed that calls close() again returns at the check above.
    standing_.end();
    EffectsManager.removePoint();
    closed.emit();
    if (!fade)
        return removeSelf();
    // Completes a sheet still being animated, so that the finished one fades.
    tap();
    exhibits.dropWithin(*this);
    stage.fadeAway(*this, {.time = fadeTime});
}
