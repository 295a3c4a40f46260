#include "cards/CardOverlay.h"
#include "cards/CardUtils.h"
#include "cards/CardView.h"
#include "cards/CardsScreen.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "player/Player.h"
#include "scene/SceneManager.h"
#include "scene/TableView.h"
#include "ui/Screen.h"
#include "ui/ZNButtonWithBadge.h"

namespace {

constexpr int helpId = 19;
constexpr double listMargin = 3;
constexpr double firstButtonX = 70;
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
        room_ = addNavigationBar({.title = Language["Cards"], .helpId = helpId});
        addButtons();
    }

    void show(Phase phase, const SceneParams& params) override
    {
        if (phase != Phase::Will)
            return;
        comboButton_->changeVisualProperty();
        heroButton_->changeVisualProperty();
        refreshCards();

        // The lesson of the heroes' level needs the hero button.
        constexpr int heroLessonLevel = 4;
        buttons_->isVisible = !params.as<CardsParams>().isTutorial || mainPlayer.level == heroLessonLevel;
        if (buttons_->isVisible)
            navBar->makeItemsVisible();
        else
            navBar->hideItems();
    }

    void addButtons()
    {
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

    // The list is made anew because the cards' width changes with their art. It stays where it was scrolled to, unless
    // it has become too short for that.
    void refreshCards() override
    {
        const double offset = scroller_ ? std::clamp(scroller_->offset(), 0.0, scroller_->maxOffset()) : 0;
        scroller_.remove();
        rows_ =
            CardUtils::splitIntoRows(CardUtils::sortCardKeysWithHeroesFirst(CardUtils::freeCards(mainPlayer.cards)));
        scroller_ =
            content->add<TableView>({}, {.size = room_.size(),
                                         .axis = Axis::Horizontal,
                                         .rowLength = CardView::mediumPitch(),
                                         .rowCount = int(rows_.upper.size()),
                                         .startMargin = listMargin,
                                         .endMargin = listMargin,
                                         .onRowRender = [this](Group& column, int index) { fill(column, index); },
                                         .id = "cardList"});
        if (offset <= scroller_->maxOffset())
            scroller_->scrollTo(offset);
    }

    void fill(Group& column, int index) const
    {
        addCard(column, -room_.height / 4, rows_.upper[index]);
        if (index < std::ssize(rows_.lower))
            addCard(column, room_.height / 4, rows_.lower[index]);
    }

    void addCard(Group& column, double y, int cardId) const
    {
        column.add<CardView>({0, y}, {.cardId = cardId, .tap = CardTap::simple, .cardSelected = cardSelected})
            .shrinkToFit({CardView::mediumPitch(), room_.height / 2 - listMargin});
    }

    static void cardSelected(const CardView& view)
    {
        if (const UserCard* card = mainPlayer.card(view.cardId()))
            showCardOverlay({.card = *card});
    }

    Rect room_;
    CardUtils::Rows rows_;
    Ref<TableView> scroller_;
    Ref<Group> buttons_;
    Ref<ZNButtonWithBadge> comboButton_;
    Ref<ZNButtonWithBadge> heroButton_;
};

} // namespace

std::unique_ptr<Scene> makeCards()
{
    return std::make_unique<Cards>();
}
