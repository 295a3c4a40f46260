/*
 * Keeps track of which card a visit is about and how far its lesson has got. show takes over the
 * visit, turns away if the card is gone, sets up the bar and then hands over to the screen's
 * showCard. While shown, it listens for a dropped lesson and for leaving, where hasTried_ decides
 * between passing the lesson over and starting it again.
 */
#include "features/enhance/ImprovementScreen.h"

#include "core/Checks.h"
#include "features/navigation/CardScenes.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "scene/SceneManager.h"

void ImprovementScreen::show(Phase phase, const SceneParams& params)
{
    if (phase != Phase::Will)
        return;
    if (!params.isAbsent())
        visit_ = readVisit(params);
    if (!checkValidityAssert(mainPlayer.card(visit_.cardId), "A card object needs to be provided in the params field.",
                             path()))
        return scenes.gotoScene(CardsParams{});

    navBar->previousScene = visit_.previousScene.empty() ? CardsParams::scenePath : visit_.previousScene;
    hasTried_ = false;
    if (isTutorial())
        navBar->hideItems();
    else
        navBar->makeItemsVisible();
    showCard(!params.isAbsent());

    tutorialHosts.lessonDropped.connect(shown, [this] {
        visit_.isTutorial = false;
        allowLeaving();
    });
    // Whoever is called away before he could try anything has the lesson before him still.
    willHide.connect(shown, [this] {
        if (isTutorial())
            hasTried_ ? TutorialManager2.passOverSequence() : TutorialManager2.resetTutorialState();
    });
}

const UserCard& ImprovementScreen::card()
{
    // The copy is renewed at each call while the player owns the card, and keeps its last state
    // afterwards. The reference is to that one copy, so a later call can change what an earlier
    // caller still holds.
    if (const UserCard* owned = mainPlayer.card(visit_.cardId))
        card_ = *owned;
    return card_;
}

void ImprovementScreen::allowLeaving()
{
    hasTried_ = true;
    navBar->makeItemsVisible();
}

FailureCallback ImprovementScreen::tellOfFailure(const std::string& title)
{
    // A request that never left takes the try back, so that leaving resets the lesson instead of
    // passing it over.
    const auto note = shown.guard([this](const Failure& failure) { hasTried_ = !failure.hasNeverLeft; });
    return [note, tell = showFailureOrOfferReload(title)](const Failure& failure) {
        note(failure);
        tell(failure);
    };
}

void ImprovementScreen::endLesson()
{
    // Cleared in the same step, so that a second call does nothing and leaving no longer touches
    // the lesson.
    if (std::exchange(visit_.isTutorial, false))
        TutorialManager2.keepWhatIsDone();
}

CardView::Options ImprovementScreen::bigCard(int cardId)
{
    constexpr double newArtHeight = 200;
    return {.size = CardSize::big,
            .cardId = cardId,
            .cardHeight = CardView::showNewSeriesOfCards() ? newArtHeight : cardSize.height,
            .cardWidth = cardSize.width,
            .shortPower = false};
}

void ImprovementScreen::setButtonEnabled(ZNButtonView& button, bool isEnabled)
{
    button.setEnabled(isEnabled);
    button.alpha = isEnabled ? 1 : 0.3;
}
