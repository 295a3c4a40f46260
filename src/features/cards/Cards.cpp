/*
 * Shows the player's free cards in a list, with buttons in the navigation bar that lead to the
 * collection, the combos and the heroes. The scene is built once in `create`, and each visit then
 * renews the buttons and the list before it appears. Other features can renew the list too,
 * through `CardsScreen`. A tap on a card opens its overlay. Tutorial steps are offered by name and
 * end either by calling `done` or by passing over the rest of their sequence when the player lacks
 * what they point at.
 */
#include "core/Constants.h"
#include "core/Language.h"
#include "features/cards/CardLessons.h"
#include "features/cards/CardList.h"
#include "features/cards/CardOverlay.h"
#include "features/cards/CardsScreen.h"
#include "features/navigation/CardScenes.h"
#include "features/tutorial/RetiredLessons.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "ui/Screen.h"
#include "ui/ZNButtonWithBadge.h"

namespace {

constexpr int helpId = 19;
constexpr double firstButtonX = 70;
constexpr double buttonPitch = 44;

// The player's free cards in two rows: the strongest lead the upper one, the weakest the lower.
class Cards final : public Screen, public CardsScreen {
    void create(const SceneParams&) override
    {
        tutorialHosts.host(*this);
        didShow.connect(life, RetiredLessons::visitCards);
        const Rect room = addNavigationBar({.title = Language["Cards"], .helpId = helpId});
        list_ = content->add<CardList>({}, {.size = room.size(), .optionsFor = listCard, .leftRoom = chatButtonRoom});
        addButtons();
        offerTutorialActions();
        // The chat button asks for the group's visibility, so it comes and goes with the other
        // buttons and `showButtons` needn't mention it.
        addChatButton([this] { return buttons_->isVisible; });
    }

    void show(Phase phase, const SceneParams& params) override
    {
        // All the work belongs to the phase before the screen appears; the other phases change
        // nothing.
        if (phase != Phase::Will)
            return;
        comboButton_->changeVisualProperty();
        heroButton_->changeVisualProperty();
        refreshCards();
        // Whoever leaves a tribe gets his workers back.
        mainPlayer.tribeChanged.connect(shown, [this] { refreshCards(); });

        // The lesson of the heroes' level needs the hero button.
        constexpr int heroLessonLevel = 4;
        // A visit for a lesson hides the buttons, except at level 4. Without a lesson they are
        // shown at every level.
        showButtons(!params.as<CardsParams>().isTutorial || mainPlayer.level == heroLessonLevel);
    }

    void showButtons(bool areVisible)
    {
        buttons_->isVisible = areVisible;
        if (areVisible)
            navBar->makeItemsVisible();
        else
            navBar->hideItems();
    }

    void addButtons()
    {
        // The buttons' places count from the group's, so they stand at 70, 114 and 158 in the bar.
        buttons_ = navBar->add<Group>({firstButtonX, TopBar::centreY});
        buttons_->add<ZNButtonView>({}, {.imageName = "CardScene/GV-collection-botton.png",
                                         .onRelease = [] { scenes.gotoScene(CollectionParams{}); },
                                         .id = "collectionButton"});
        comboButton_ = buttons_->add<ZNButtonWithBadge>(
            {buttonPitch, 0}, {.button = {.imageName = "CardScene/GV-combo-botton.png", .id = "comboButton"},
                               .unlockLevel = Constants.UnlockLevel_Combos,
                               .sceneNameOnPressButton = ComboListParams::scenePath});
        heroButton_ = buttons_->add<ZNButtonWithBadge>(
            {2 * buttonPitch, 0}, {.button = {.imageName = "CardScene/Hero button.png", .id = "heroButton"},
                                   .unlockLevel = Constants.UnlockLevel_HeroItems,
                                   .sceneNameOnPressButton = HeroParams::scenePath,
                                   .dialogText = "Mentor dialog about level of hero scene",
                                   .needsHero = true});
    }

    // The list stays where it was scrolled to, unless it has become too short for that.
    void refreshCards() override
    {
        // This refers to the list's own field, so after `show` it reads whatever scroller the list
        // has then. Before the first listing there may be none, which gives an offset of 0.
        const Ref<TableView>& scroller = list_->scroller;
        // Must be read before the list is filled anew. The clamp drops a pull beyond either end.
        const double offset = scroller ? std::clamp(scroller->offset(), 0.0, scroller->maxOffset()) : 0;
        list_->show(
            CardUtils::splitIntoRows(CardUtils::sortCardKeysWithHeroesFirst(CardUtils::freeCards(mainPlayer.cards))));
        // With an offset of 500 and a new maximum of 300, the list is left where `show` put it.
        if (offset <= scroller->maxOffset())
            scroller->scrollTo(offset);
    }

    // ---- The tutorial.

    void offerTutorialActions()
    {
        // The card is chosen when the step runs, not when it is offered, because the player's
        // cards may have changed by then.
        const auto offerPointing = [this](const char* key, std::optional<int> (*chooseCard)()) {
            tutorialHosts.offer(*this, key, [this, chooseCard](const TutorialStep&, Action done) {
                const auto cardId = chooseCard();
                if (!cardId)
                    return TutorialManager2.passOverSequence();
                // Keeps the card's id rather than its view, and scrolls to the card before asking
                // for the view, which could otherwise be out of sight.
                const auto find = [this, cardId] {
                    list_->scrollTo(*cardId);
                    return list_->view(*cardId);
                };
                spotlight.shineOn(*this, find, std::move(done));
            });
        };
        offerPointing("pointAtCard", CardLessons::cardToEnhance);
        offerPointing("pointAtEvolveCard", CardLessons::cardToEvolve);
        tutorialHosts.offer(*this, "showCardOverlayOfApple",
                            [this](const TutorialStep&, const Action& done) { showCardOverlayOfApple(done); });
        tutorialHosts.offer(*this, "pointAtHeroButton",
                            [this](const TutorialStep&, Action done) { pointAtHeroButton(std::move(done)); });
        tutorialHosts.offer(*this, "pointAtComboButton",
                            [this](const TutorialStep&, Action done) { pointAtComboButton(std::move(done)); });
        // The step is finished before the scene changes, so the tutorial has moved on by the time
        // home opens.
        tutorialHosts.offer(*this, "goToHomeOnComplete", [](const TutorialStep&, const Action& done) {
            done();
            scenes.gotoScene(HomeParams{});
        });
        // Whoever came for the lesson may leave now.
        tutorialHosts.lessonDropped.connect(life, [this] { showButtons(true); });
    }

    // The step before may have had the player open it.
    void showCardOverlayOfApple(const Action& done)
    {
        const auto cardId = CardLessons::cardToEvolve();
        if (!cardId)
            return TutorialManager2.passOverSequence();
        // An overlay that is already open is left alone. The step counts as done either way.
        if (scenes.overlayPath() != CardOverlayParams::scenePath)
            showCardOverlay({.card = *mainPlayer.card(*cardId)});
        done();
    }

    void pointAtHeroButton(Action done)
    {
        // The visit may have hidden the buttons, and the spotlight needs one that can be seen.
        showButtons(true);
        // Reaching the level isn't enough: without an active hero the lesson is passed over too.
        if (mainPlayer.level < Constants.UnlockLevel_HeroItems || mainPlayer.activeHeroID == 0)
            return TutorialManager2.passOverSequence();
        spotlight.shineOn(*heroButton_, std::move(done));
    }

    void pointAtComboButton(Action done)
    {
        showButtons(true);
        if (mainPlayer.level < Constants.UnlockLevel_Combos)
            return TutorialManager2.passOverSequence();
        spotlight.shineOn(*comboButton_, std::move(done));
    }

    static SelectableCard::Options listCard(int cardId)
    {
        return {.card = {.cardId = cardId}, .hasSimpleAction = true, .cardSelected = cardSelected};
    }

    static void cardSelected(int cardId)
    {
        // The card is looked up at the moment of the tap. If the player no longer has it, nothing
        // opens.
        if (const UserCard* card = mainPlayer.card(cardId))
            showCardOverlay({.card = *card});
    }

    Ref<CardList> list_;
    Ref<Group> buttons_;
    Ref<ZNButtonWithBadge> comboButton_;
    Ref<ZNButtonWithBadge> heroButton_;
};

} // namespace

std::unique_ptr<Scene> makeCards()
{
    return std::make_unique<Cards>();
}
