/*
 * Puts together the screen on which a deck is picked and sent to a quest or a battle. `show` sets
 * it up for the visit's mode, then prepares the lesson and at last offers the cards. The attack
 * button builds an operation from the picker, lets the lesson finish, and `send` passes it on; the
 * result leads to the replay or the outcome, a failure to the offer of a reload. The visit and the
 * opponent are kept between showings, because the player may come back without parameters.
 */
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/battle/BossBattleAlert.h"
#include "features/battle/DeckLessons.h"
#include "features/battle/QuestManager.h"
#include "features/navigation/CardScenes.h"
#include "features/rankings/MyketGameHub.h"
#include "features/tutorial/TutorialHosts.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/EffectsManager.h"
#include "ui/Screen.h"
#include "ui/ZNButtonWithBadge.h"

namespace {

constexpr int battleHelpId = 16;
constexpr int questHelpId = 17;

constexpr Point comboButtonPlace{70, TopBar::centreY};
// As the screen's title the banner is as high as the bar, and its names can still be read.
constexpr double bossTitleScale = 0.35;

void reportToStoreLeague(const Operation& result)
{
    constexpr int delay = 3500;
    constexpr int wonBattleScore = 5;
    constexpr int otherScore = 3;
    // Only a won battle brings 5. A lost battle and a quest, won or lost, bring 3.
    const int score = result.outcome && !result.isQuest() ? wonBattleScore : otherScore;
    // The wait hangs on the stage's life and not on a screen's, so the score is still posted when
    // the player has moved on. Whether the hub is active is asked only then.
    stage.after(stage.life, delay, [score, isWon = result.outcome] {
        if (MyketGameHub.isActive())
            MyketGameHub.postScore(score, isWon ? "Win" : "Lost");
    });
}

// Where the player picks the cards for a quest or a battle, and sends them off.
class ChooseDeck final : public Screen {
    void create(const SceneParams&) override
    {
        tutorialHosts.host(*this);
        const Rect body = addNavigationBar({});
        comboButton_ = navBar->add<ZNButtonWithBadge>(
            comboButtonPlace,
            {.button = {.imageName = "CardScene/GV-combo-botton.png", .size = {35, 35}, .id = "comboButton"},
             .unlockLevel = Constants.UnlockLevel_Combos,
             .sceneNameOnPressButton = ComboListParams::scenePath,
             .analyticsLog = "ComboButton Pressed under Level 15th"});
        picker_ = content->add<DeckPicker>({}, {.size = body.size(), .onAttack = [this] { didPressAttackButton(); }});
        // The lessons work on the picker, the bar and the combo button, so these have to exist
        // first.
        lessons_ = add<DeckLessons>({}, {*picker_, *navBar, *comboButton_});
        // Given as a function, since a lesson begins only in `show` and may end during the visit.
        addChatButton([this] { return !lessons_->isOn(); });
    }

    bool holdsPlayer() const override { return lessons_->isOn(); }

    void show(Phase phase, const SceneParams& params) override
    {
        // The setting up belongs to the earlier phase; once the screen has appeared only the hint
        // at the chat is left to do.
        if (phase == Phase::Did)
            return pointOutTrainer();
        if (isReturn())
            return;
        // Shop and combo list come back without parameters, to the same fight. A lesson isn't given twice.
        if (!params.isAbsent() || !visit_)
            setupScene(params.as<ChooseDeckParams>());
        else
            visit_->tutorial.clear();
        comboButton_->changeVisualProperty();
        // Has to come before the cards are offered, for the lesson presets the hero and dresses
        // each card as it comes into sight. With an empty mode this only clears away an earlier
        // lesson.
        lessons_->setupForTutorialMode(visit_->tutorial);
        picker_->offerCards();
    }

    void hide(Phase phase) override
    {
        if (phase == Phase::Did)
            lessons_->wakeUp();
    }

    // A beginner's trainer answers in the chat.
    void pointOutTrainer()
    {
        constexpr int delay = 6000;
        // Bound to `shown`, so that a player who leaves within the six seconds gets no pulse.
        if (mainPlayer.coachTest && mainPlayer.level >= 2 && mainPlayer.level <= 6)
            stage.after(shown, delay, [this] {
                if (chatButton)
                    EffectsManager.pulse(*chatButton, shown);
            });
    }

    void setupScene(const ChooseDeckParams& params)
    {
        // Stored first, since the set-up for either mode reads the visit from here.
        visit_ = params;
        // The banner of an earlier boss would otherwise stay in the place of the new title.
        bossBanner_.remove();
        navBar->setTitle(Language["Choose Deck"]);
        if (params.mode == OperationType::quest)
            setupSceneForQuest();
        else
            setupSceneForBattle();
    }

    void setupSceneForBattle()
    {
        // A visit that names no opponent keeps the one from before.
        if (visit_->opponent)
            currentOpponent_ = visit_->opponent;
        navBar->setHelpId(battleHelpId);
        navBar->previousScene = OpponentsParams::scenePath;
        picker_->setOpponent(currentOpponent_);
    }

    void setupSceneForQuest()
    {
        navBar->setHelpId(questHelpId);
        navBar->previousScene = visit_->previousScene.empty() ? HomeParams::scenePath : visit_->previousScene;
        picker_->setQuest(Operation::getQuestPower(), Operation::isBossQuest());
        if (Operation::isBossQuest())
            announceBoss();
    }

    void announceBoss()
    {
        // The bar's own title is emptied, because the banner withdraws to that very place.
        navBar->setTitle({});
        bossBanner_ =
            add<BossBattleAlert>(stage.centre(), {.vsImageSize = {116, 116}, .barSize = {230, 62}, .fontSize = 28});
        bossBanner_->showBlackOverlay({stage.centre().x, TopBar::centreY}, bossTitleScale);
        // The bars have met after 500 ms and the light has faded by 875 ms, so both are done
        // before the banner withdraws at 1250 ms.
        bossBanner_->animationEffect();
    }

    void didPressAttackButton()
    {
        // A second tap while the request is under way would send the deck twice.
        if (isSending_)
            return;
        Operation operation = picker_->operation();
        // A hero alone doesn't make a deck, and the message then differs from the one for an empty
        // choice.
        if (!picker_->hasFighters())
            return showSimpleDialog("Select Cards", operation.heroId ? "No card selected with hero message"
                                                                     : "Not enough cards selected message");
        operation.operationType = visit_->mode;
        if (!operation.isQuest())
            operation.defender = *currentOpponent_;
        // The lesson may compare the powers first and run this later. The guard then drops the
        // attack if the player has left the screen in between.
        lessons_->finishShowAttackButtonAction(shown.guard([this, operation] { send(operation); }));
    }

    void send(const Operation& operation)
    {
        setSending(true);
        // Guarded by `life` and not by `shown`: a screen that is hidden but still there must get
        // its buttons back.
        const auto onResult = life.guard([this](const Operation& result) { didOperationCallback(result); });
        // The callback owns the hold on the indicator, which lasts as long as the callback does.
        // The report to the store stands outside the guard, so it is made even if the screen is
        // gone.
        operation.newOperation(
            [onResult, busy = activityIndicator.hold(Language["Attacking"])](const Operation& result) {
                reportToStoreLeague(result);
                onResult(result);
            },
            life.guard([this](const Failure& failure) { failedOperationCallback(failure); }));
    }

    // The indicator isn't enough, for others may take it down.
    void setSending(bool isSending)
    {
        isSending_ = isSending;
        navBar->setEnableButtons(!isSending);
    }

    void didOperationCallback(const Operation& result)
    {
        // Comes before the check below, or a player who returns later would find the buttons still
        // locked.
        setSending(false);
        // A player who has been called away has the reward all the same, and is left where he is.
        if (!shown.isAlive())
            return;
        if (!questManager.sequelOf(result).hasReplay)
            return scenes.gotoScene(OutcomeParams{result});
        // A boss's name is drawn at random when the banner is made. Reading it from there gives
        // the replay the same name that the player has just seen.
        scenes.gotoScene(
            BattleAnimationParams{.operation = result,
                                  .opponentName = bossBanner_ ? bossBanner_->rightText->text() : result.opponentName,
                                  .isTutorial = lessons_->isOn() && (visit_->tutorial == DeckLesson::firstQuest ||
                                                                     visit_->tutorial == DeckLesson::secondQuest)});
    }

    // The server may have decided the fight all the same, and only a load can tell.
    void failedOperationCallback(const Failure& failure)
    {
        setSending(false);
        if (shown.isAlive())
            offerReload("Operation", failure.text);
    }

    // The last parameters that were given.
    std::optional<ChooseDeckParams> visit_;
    // Outlives a single visit, so that a return without an opponent still has one to fight.
    std::optional<Opponent> currentOpponent_;
    bool isSending_ = false;

    Ref<DeckPicker> picker_;
    Ref<DeckLessons> lessons_;
    Ref<ZNButtonWithBadge> comboButton_;
    Ref<BossBattleAlert> bossBanner_;
};

} // namespace

std::unique_ptr<Scene> makeChooseDeck()
{
    return std::make_unique<ChooseDeck>();
}
