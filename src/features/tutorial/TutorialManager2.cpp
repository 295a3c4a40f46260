#include "features/tutorial/TutorialManager2.h"

#include "base/Log.h"
#include "data/GameData.h"
#include "ui/ZNDialogView.h"

void TutorialEngine::processInformativeTutorial(const TutorialStep& step, Action callback) const
{
    const TutorialStep::Balloon& balloon = step.balloon;
    const auto& mentors = gameData.tutorialData().images;
    const auto mentor = mentors.find(balloon.image);
    if (mentor == mentors.end()) {
        errorLog("There is no mentor", balloon.image);
        return callIfSet(callback);
    }
    ZNDialogView::open({.mentorImage = mentor->second.image,
                        .mentorWidth = mentor->second.imageWidth,
                        .mentorHeight = mentor->second.imageHeight,
                        .texts = gameData.tutorialTexts().localisedStringsForStep(step),
                        .mentorAlignment = balloon.dir == "left" ? ZNDialogView::Side::left : ZNDialogView::Side::right,
                        .mode = balloon.size == "semi" ? ZNDialogView::Mode::semi : ZNDialogView::Mode::full,
                        .callBackFunction = std::move(callback),
                        .delay = balloon.mentorDelay,
                        .hasButton = balloon.dialogHasButton,
                        .buttonLabel = balloon.labelOfDialogButton,
                        .isBackInteractive = balloon.isDialogBackInteractive,
                        .isComplete = balloon.isComplete,
                        .id = concat("Tutorial Dialog ", step.id)});
}
