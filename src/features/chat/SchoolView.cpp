/*
 * Shows the school page in one of two groups: chat, progress and buttons for trainers, an
 * introduction for everybody else. The constructor builds both once, and refresh() then decides
 * from mainPlayer which is visible, what the texts say and where the status button stands. It runs
 * when the page is shown, on each pushed message and after each change of status that the server
 * has made. The tutorial comes in through pointAtTrainerStatus(), which relies on what refresh()
 * and the button have left in the button's fields.
 */
#include "features/chat/SchoolView.h"

#include "core/Constants.h"
#include "core/Language.h"
#include "features/chat/MessagePipe.h"
#include "features/navigation/TribeScenes.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Player.h"
#include "rules/Rewards.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/Spotlight.h"
#include "ui/WarningOverlay.h"
#include "ui/ZNProgressBarView.h"

namespace {

// Used for the layout in addTrainerItems() and again in refresh(), which puts the status button
// into the same row. Change them for both.
constexpr Size buttonSize{80, 30};
constexpr double rowHeight = 40;
constexpr double margin = 6;

// Worked out anew from the number of trained players at each call, so it needs no update when that
// number changes.
int levelOfTrainer()
{
    return Rewards::getLevelOfTrainerProgression(Constants, mainPlayer.numberOfTrainedPlayers);
}

// The capacity belongs to the current level, so it may change together with the level when another
// player has been trained.
std::int64_t capacityOfTrainer()
{
    return Rewards::getCapacityOfTrainerProgression(Constants, levelOfTrainer());
}

} // namespace

SchoolView::SchoolView()
{
    addTrainerItems();
    // The picture ends 6 above the centre and the text begins at the centre: with a centre at 200,
    // the picture's foot is at 194 and the text's top at 200.
    const double pictureBottom = body.centre().y - 6;
    introduction_.add<Image>({0, pictureBottom},
                             {.name = "Tutorial/GV-Scientist.png", .size = {0, 135}, .anchor = Anchor::bottom});
    schoolDescription_ = introduction_.add<Text>({0, pictureBottom + 6}, {.size = 14,
                                                                          .font = Font::Title,
                                                                          .color = Palette::darkBlueColor,
                                                                          .width = body.width * 0.75,
                                                                          .maxHeight = 76,
                                                                          .anchor = Anchor::top,
                                                                          .id = "schoolDescription"});
    // A child of the page and not of either group, since it has to stay when refresh() swaps them.
    trainerStatusButton_ = add<TrainerStatusButtonView>({}, [this] { refresh(); });
}

void SchoolView::show()
{
    room_->follow(shown);
    // Such as a trainee who has finished. The player knows of him by now.
    MessagePipe.pushed.connect(shown, [this](const Json&) { refresh(); });
    refresh();
}

// Ends in one of three ways: `done` if the player is a trainer by then, a reset of the tutorial if
// the wish found no connection, and otherwise, as after a "No", the sequence is passed over.
void SchoolView::pointAtTrainerStatus(bool isTutorial, Action done)
{
    // Below the unlock level refresh() hides the button, so there would be nothing to point at.
    if (!trainerStatusButton_->isVisible)
        return TutorialManager2.passOverSequence();
    // Has to be set before the press, because the button reads it when it opens its dialog. It
    // clears the flag itself once an answer is chosen.
    trainerStatusButton_->isTutorial = isTutorial;
    // Both are needed: the dialog is an overlay, and the request that follows it holds the
    // activity indicator. Looking at the overlay alone could end the step before the server has
    // answered.
    const auto hasAnswered = [] { return !scenes.overlay() && !activityIndicator.isShowing(); };
    const auto finish = [this, done = std::move(done)] {
        if (mainPlayer.trainer)
            return done();
        trainerStatusButton_->isOffline ? TutorialManager2.resetTutorialState() : TutorialManager2.passOverSequence();
    };
    spotlight.shineOn(*trainerStatusButton_, [=, this] { stage.await(shown, hasAnswered, finish); });
}

void SchoolView::addTrainerItems()
{
    const double rowY = body.top() + rowHeight / 2;
    // Leaves a margin of 6 at the edge: in a body 480 wide the centre is 194 from the middle, and
    // half the button adds 40, which makes 234 of 240.
    const double buttonX = (body.width - buttonSize.width) / 2 - margin;
    chatItems_.add<ZNButtonView>({Language.mirrorX(-buttonX), rowY},
                                 {.size = buttonSize,
                                  .label = Language["New Trainee"],
                                  .onRelease = [] { scenes.showOverlay(TraineesParams{}); },
                                  .id = "newTrainee"});

    const Size barSize{body.width * 0.5, 26};
    traineeProgressBar_ = chatItems_.add<ZNProgressBarView>(
        {0, rowY}, {.size = barSize, .maxValue = 1, .initialBarColor = Theme::potionBarColor, .id = "traineeProgress"});
    // Lies within the end of the bar: for a bar 240 wide its centre is at 106 and its edge at 116,
    // 4 short of the bar's end.
    chatItems_.add<ZNButtonView>({Language.mirrorX(barSize.width / 2 - 14), rowY},
                                 {.imageName = "General/InfoButton.png",
                                  .size = {20, 20},
                                  .onRelease = [this] { showReward(); },
                                  .id = "trainingReward"});

    const Rect rest{body.left(), body.top() + rowHeight, body.width, body.height - rowHeight};
    room_ = chatItems_.add<ChatRoom>(rest.centre(), rest.size(), ChatRoom::Kind::school);
}

void SchoolView::refresh()
{
    const bool isTrainer = mainPlayer.trainer;
    const bool mayTrain = mainPlayer.level >= Constants.UnlockLevel_School;
    chatItems_.isVisible = isTrainer;
    introduction_.isVisible = !isTrainer;
    // The text has to be set before the button is placed, since the button of a non-trainer hangs
    // 10 below the text's bottom, which moves with the text's length.
    schoolDescription_->setText(Language["School Description"] +
                                Language[mayTrain ? "Alert About Status button" : "School Level Description"]);

    trainerStatusButton_->isVisible = mayTrain;
    trainerStatusButton_->setStatus(isTrainer);
    // A trainer finds it in the top row, at the end opposite to "New Trainee"; mirrorX is given
    // the same distance there with the other sign.
    trainerStatusButton_->setPosition(
        isTrainer ? Point{Language.mirrorX((body.width - buttonSize.width) / 2 - margin), body.top() + rowHeight / 2}
                  : Point{0, schoolDescription_->bounds().bottom() + 10 + buttonSize.height / 2});

    // Divides as doubles to keep the fraction: 3 trained players of a capacity of 12 fill a
    // quarter of the bar, whose maximum is 1.
    traineeProgressBar_->setValue(double(mainPlayer.numberOfTrainedPlayers) / double(capacityOfTrainer()));
    traineeProgressBar_->label->setText(
        Language.localizedString("Trained Progression Label", {{"trained", mainPlayer.numberOfTrainedPlayers},
                                                               {"capacity", capacityOfTrainer()},
                                                               {"level", levelOfTrainer()}}));
}

void SchoolView::showReward() const
{
    scenes.showOverlay(WarningParams{.title = Language["Training Reward"],
                                     .description = Language["Training Reward Desc"],
                                     .image = "Shop/4. Gold Pack.png",
                                     .imageWidth = 130,
                                     .imageHeight = 130,
                                     .goldAmount = Rewards::trainerReward(Constants, levelOfTrainer())});
}
