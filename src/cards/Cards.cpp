/*
 * Shows the player's free cards as a scrolling list, with buttons in the navigation bar that lead
 * to the collection, the combos and the heroes. `create` builds the parts, and `show` brings them
 * up to date each time the screen is about to appear, so `create` must have run first. A tap on a
 * card travels from the list to `cardSelected`, which opens the overlay for it. The player's state
 * is read from `mainPlayer` each time and not kept here.
 */
#include "cards/CardList.h"
#include "cards/CardOverlay.h"
#include "cards/CardsScreen.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "player/Player.h"
#include "scene/SceneManager.h"
#include "ui/Screen.h"
#include "ui/ZNButtonWithBadge.h"

namespace {

constexpr int helpId = 19;
constexpr double firstButtonX = 70;
// The three buttons stand at x 70, 114 and 158 in the bar.
constexpr double buttonPitch = 44;

struct CardsParams {
    // The list alone, with no way out.
    bool isTutorial = false;

    void fields(Fields& f) { f("isTutorial", isTutorial); }
};

// The player's free cards in two rows: the strongest lead the upper one, the weakest the lower.
class Cards final : public Screen, public CardsScreen {
    void create(const SceneParams&) override
    {
        const Rect room = addNavigationBar({.title = Language["Cards"], .helpId = helpId});
        // The list gets the room that the navigation bar leaves, so the bar must be added first.
        list_ = content->add<CardList>({}, {.size = room.size(), .optionsFor = listCard});
        addButtons();
    }

    void show(Phase phase, const SceneParams& params) override
    {
        // The other phases change nothing, so the cards are sorted and laid out once per
        // appearance.
        if (phase != Phase::Will)
            return;
        comboButton_->changeVisualProperty();
        heroButton_->changeVisualProperty();
        refreshCards();

        // The lesson of the heroes' level needs the hero button.
        constexpr int heroLessonLevel = 4;
        // Outside the tutorial the buttons always show. Within it they show at level 4 and at no
        // other level.
        buttons_->isVisible = !params.as<CardsParams>().isTutorial || mainPlayer.level == heroLessonLevel;
        if (buttons_->isVisible)
            navBar->makeItemsVisible();
        else
            navBar->hideItems();
    }

    void addButtons()
    {
        // One group holds all three buttons, so that a single flag hides them together.
        buttons_ = navBar->add<Group>({firstButtonX, TopBar::centreY});
        buttons_->add<ZNButtonView>({}, {.imageName = "CardScene/GV-collection-botton.png",
                                         .onRelease = [] { scenes.gotoScene("Scenes.Collection"); },
                                         .id = "collectionButton"});
        comboButton_ = buttons_->add<ZNButtonWithBadge>(
            {buttonPitch, 0}, {.button = {.imageName = "CardScene/GV-combo-botton.png", .id = "comboButton"},
                               .unlockLevel = Constants.UnlockLevel_Combos,
                               .sceneNameOnPressButton = "Scenes.ComboListScene"});
        heroButton_ = buttons_->add<ZNButtonWithBadge>(
            {2 * buttonPitch, 0}, {.button = {.imageName = "CardScene/Hero button.png", .id = "heroButton"},
                                   .unlockLevel = Constants.UnlockLevel_HeroItems,
                                   .sceneNameOnPressButton = "Scenes.HeroScene",
                                   .dialogText = "Mentor dialog about level of hero scene",
                                   .needsHero = true});
    }

    // The list stays where it was scrolled to, unless it has become too short for that.
    void refreshCards() override
    {
        // A reference to the list's own pointer, not a copy: should `list_->show` put another
        // table there, the lines below it use the new one. Before the first filling it may be
        // empty, and the offset is then 0.
        const Ref<TableView>& scroller = list_->scroller;
        // Read before the list is filled again. The clamp brings an offset beyond either end back
        // into range.
        const double offset = scroller ? std::clamp(scroller->offset(), 0.0, scroller->maxOffset()) : 0;
        list_->show(
            CardUtils::splitIntoRows(CardUtils::sortCardKeysWithHeroesFirst(CardUtils::freeCards(mainPlayer.cards))));
        // An offset of 300 is restored if the new list can scroll to 320. If it ends at 250, the
        // list stays where `list_->show` left it.
        if (offset <= scroller->maxOffset())
            scroller->scrollTo(offset);
    }

    static CardView::Options listCard(int cardId)
    {
        // Both callbacks are static, so the options hold no pointer to this screen.
        return {.cardId = cardId, .tap = CardTap::simple, .cardSelected = cardSelected};
    }

    static void cardSelected(const CardView& view)
    {
        // The card is looked up by its id at the moment of the tap, since the player may no longer
        // own what the list still shows. In that case the tap does nothing.
        if (const UserCard* card = mainPlayer.card(view.cardId()))
            showCardOverlay({.card = *card});
    }

    Ref<CardList> list_;
    Ref<Group> buttons_;
    Ref<ZNButtonWithBadge> comboButton_;
    Ref<ZNButtonWithBadge> heroButton_;
};

} // namespace

// The class is local to this file, so other code gets the screen through this function, as a plain
// `Scene`.
std::unique_ptr<Scene> makeCards()
{
    return std::make_unique<Cards>();
}
