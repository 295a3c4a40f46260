/*
 * Plays the opening scene of the tutorial. On creation it offers tutorialHosts a handler for each
 * of its named steps; those that take a `done` action either call it at once or hand it to
 * whatever will finish the step. Apart from these steps, each showing makes a button for players
 * who already have a village: a mentor's dialog brings it up and the hiding of the dialog
 * withdraws it. Pressing it resets the tutorial and opens another overlay.
 */
#include "core/Language.h"
#include "features/navigation/AccountScenes.h"
#include "features/navigation/TutorialScenes.h"
#include "features/shop/HeroOffer.h"
#include "features/story/CornerButton.h"
#include "features/story/ZNLookUpView.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/ZNButtonView.h"

namespace {

// offerRestore picks between these two delays by whether the button has begun to appear before.
constexpr int firstOfferDelay = 1000;
constexpr int laterOfferDelay = 100;
constexpr int fadeTime = 200;

// The empty stage on which the tutorial begins: mentors tell of the theft, and the player gets a hero and a trainer.
class TutorialStartScene final : public Scene {
    void create(const SceneParams&) override
    {
        if (mainPlayer.betterTutorialBackground)
            add<Image>(stage.centre(), {.name = "Tutorial/GV-TutorialTestBackground.png", .size = Stage::fullScreen})
                .alpha = 0.3;

        tutorialHosts.host(*this);
        tutorialHosts.offer(*this, "performHeroShopAnimation", [](const TutorialStep&, const Action& done) {
            const ServerSwitches& player = mainPlayer;
            // One of the three switches is enough. With none of them on, the step ends at once, so
            // that the tutorial doesn't wait for a purchase.
            if (player.heroTutorialAtFirst || player.heroTutorialAtFirstAndSelected ||
                player.heroTutorialAtFirstAndSelectedWithAnimation)
                HeroOffer::performHeroPurchaseStep([done] {
                    // The purchase may end in another scene, so the way back comes before `done`
                    // lets the tutorial go on. The callback holds `done` but not this scene.
                    if (scenes.currentPath() != TutorialStartParams::scenePath)
                        scenes.gotoScene(TutorialStartParams{});
                    done();
                });
            else
                done();
        });
        tutorialHosts.offer(*this, "performInformativeActionForCoaching",
                            [](const TutorialStep& step, const Action& done) {
                                if (mainPlayer.coachTest)
                                    TutorialManager2.processInformativeTutorial(step, done);
                                else
                                    done();
                            });
        tutorialHosts.offer(*this, "performLookUpAction",
                            [this](const TutorialStep&, const Action& done) { introduceTrainer(done); });
        tutorialHosts.offer(*this, "removeLookUpView", [this] { lookUpView_.remove(); });
        // The view doesn't close itself, so a dropped lesson has to take it away just as the step
        // above does.
        tutorialHosts.lessonDropped.connect(life, [this] { lookUpView_.remove(); });
    }

    void show(Phase phase, const SceneParams&) override
    {
        if (phase != Phase::Did)
            return;
        restoreButton_ = add<ZNButtonView>(
            cornerButton.centre(),
            {.imageName = "BattleItems/next.png",
             .size = cornerButton.size(),
             .label = Language[mainPlayer.restoreButtonName ? "Already Have A Village2" : "Already Have A Village"],
             .onRelease = [this] { restore(); },
             .id = "restoreVillage"});
        // Must follow the creation above, since it works on the button itself. The button starts
        // disabled and transparent.
        hideRestoreButton();
        mentorDialogs.dialogShown.connect(shown, [this] { offerRestore(); });
        mentorDialogs.hideDialogWithAnimation.connect(shown, [this] { withdrawOffer(); });
    }

    void hide(Phase phase) override
    {
        if (phase != Phase::Did)
            return;
        // Ends the pending offer before the button goes, because the delayed callback uses the
        // button.
        offer_.end();
        restoreButton_.remove();
    }

    void introduceTrainer(const Action& done)
    {
        // A repeated step replaces the earlier view instead of laying a second one over it.
        lookUpView_.remove();
        if (!mainPlayer.coachTest || mainPlayer.trainerName.empty())
            return done();
        // `done` passes to the view, whose OK button runs it.
        lookUpView_ = add<ZNLookUpView>(stage.centre(), {.trainerName = mainPlayer.trainerName,
                                                         .trainerTribeName = mainPlayer.trainerTribe,
                                                         .tutorialCallback = done});
    }

    // A mentor takes all touches, so the button lies above him for as long as he speaks.
    void offerRestore()
    {
        stage.topLayer.insert(*restoreButton_);
        offer_.renew();
        // The first dialog finds alpha 0 and waits 1000. withdrawOffer leaves alpha as it is, so
        // once the button has faded in, the next dialog waits 100. If a dialog closes before the
        // first delay is over, alpha is still 0 and the next waits 1000 again.
        stage.after(offer_, restoreButton_->alpha > 0 ? laterOfferDelay : firstOfferDelay, [this] {
            restoreButton_->setEnabled(true);
            stage.moveTo(*restoreButton_, {.time = fadeTime, .alpha = 1});
        });
    }

    void withdrawOffer()
    {
        offer_.end();
        restoreButton_->setEnabled(false);
        // Takes the button back from the top layer into the scene.
        insert(*restoreButton_);
    }

    void hideRestoreButton()
    {
        withdrawOffer();
        restoreButton_->alpha = 0;
    }

    // Should the player come back without a village, the opening begins again: the overlay sees to that.
    void restore()
    {
        TutorialManager2.resetTutorialState();
        hideRestoreButton();
        settings.saveSetting(Setting::showingRestoreButton, false);
        scenes.showOverlay(ExistingPlayerParams{});
    }

    Ref<ZNButtonView> restoreButton_;
    Ref<ZNLookUpView> lookUpView_;
    Life offer_{life};
};

} // namespace

std::unique_ptr<Scene> makeTutorialStartScene()
{
    return std::make_unique<TutorialStartScene>();
}
