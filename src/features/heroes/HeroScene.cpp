/*
 * Shows the player's heroes in a carousel between the panels of items and attributes, with the
 * shelf of items below. `create` builds the lasting frame, while `show` makes the carousel and the
 * shelf anew and `hide` removes them. Leafing and dressing change `mainPlayer` at once, and
 * `saver_` is told so that it can send the result. Both putting on and taking off end in
 * `didChangeWearer`, which brings the shelf, the attributes and the figures up to date. A player
 * without items is first led through a lesson.
 */
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "features/cards/CardOverlay.h"
#include "features/cards/HeroView.h"
#include "features/heroes/HeroPanels.h"
#include "features/heroes/HeroSaver.h"
#include "features/heroes/ItemInfoOverlay.h"
#include "features/heroes/ItemShelf.h"
#include "features/navigation/CardScenes.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Card.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/EffectsManager.h"
#include "ui/Screen.h"

#include <ranges>

namespace {

constexpr int helpId = 39;
constexpr double margin = 8;
constexpr double titleHeight = 24;
constexpr Size heroSize{130, 130};
// From the top of the page to the middle of the hero and of the panels.
constexpr double heroDepth = 88;
// From the hero's middle to the ground.
constexpr double feetDepth = 54;

bool sawLesson()
{
    return settings[Setting::sawTutorialOfHeroScene].boolean();
}

std::vector<int> getItemsOfHeroByHeroId(int heroId)
{
    std::vector<int> ids;
    // An unknown hero gives an empty list, which leaves all slots empty.
    if (const Hero* hero = findRow(mainPlayer.heroSet, heroId))
        for (const WornItem& worn : hero->items)
            ids.push_back(worn.itemId);
    return ids;
}

void showHeroCard(int heroId)
{
    // The player may have several cards of one hero. The search runs from the end of the table and
    // takes the first match, and without one nothing opens.
    for (const auto& [id, card] : mainPlayer.cards | std::views::reverse)
        if (card.baseId == heroId)
            return showCardOverlay({.card = card});
}

// Where the player leafs through his heroes and dresses them. The one that is shown is the active one.
class HeroScene final : public Screen {
    void create(const SceneParams&) override
    {
        body_ =
            addNavigationBar({.title = Language["Heroes"], .helpId = helpId, .backButtonAction = [this] { goBack(); }});
        // The middle of the attributes panel, 58 from the edge of the page: the margin of 8 and
        // half the panel's width of 100. The items panel gets the same point with x negated, so
        // both change sides together when the language is mirrored.
        const Point end{Language.mirrorX(body_.right() - margin - heroPanelSize.width / 2), body_.top() + heroDepth};
        itemsView_ =
            content->add<HeroItemsView>({-end.x, end.y}, [this](int itemId) { removeItemFromHeroTable(itemId); });
        attributesView_ = content->add<HeroAttributesView>(end);
        addTitle("Heroes Items", *itemsView_);
        addTitle("Heroes Attributes", *attributesView_);

        tutorialHosts.host(*this);
        tutorialHosts.offer(*this, "pointAtItem",
                            [this](const TutorialStep&, Action done) { lightItem(std::move(done)); });
        // After the tutorial's step, which has a finger of its own.
        didShow.connect(life, [this] {
            if (isInLesson_ && !spotlight.isShowing())
                pointAtItem();
        });
    }

    void addTitle(const char* key, const DisplayObject& panel)
    {
        // Puts the title right on top of the panel: (115 + 24) / 2 is 69.5 above the panel's
        // middle. As that lies 88 below the top of the page, the title's own middle is at 18.5.
        content->add<Text>(panel.position() - Point{0, (heroPanelSize.height + titleHeight) / 2},
                           {.text = Language[key],
                            .size = 14,
                            .font = Font::Title,
                            .color = Palette::darkBlueColor,
                            .maxWidth = heroPanelSize.width});
    }

    void show(Phase phase, const SceneParams&) override
    {
        if (phase != Phase::Will)
            return;
        // Above the frame, which would cut off the lesson's finger.
        visit_ = add<Group>(content->position());
        // Has to exist before `beginLesson`, which picks the first icon from it.
        shelf_ = visit_->add<ItemShelf>({0, body_.bottom() - margin}, {.width = body_.width - 2 * margin,
                                                                       .onItemTap = [this](int id) { showItem(id); }});
        addHeroes();
        beginLesson();
    }

    void hide(Phase phase) override
    {
        if (phase != Phase::Will)
            return;
        saver_.reconsider();
        visit_.remove();
        // The figures went with the visit's group. References left here would be gone through with
        // those of the next visit.
        figures_.clear();
    }

    void goBack()
    {
        // The callback owns the hold on the indicator, which therefore lasts as long as the
        // request keeps the callback.
        const auto leave = [busy = activityIndicator.hold(Language["Saving Heroes"])] {
            scenes.gotoScene(CardsParams{});
        };
        // A hero may have evolved in another window, and then no further try would be better.
        const auto tell = [](const Failure& failure) {
            // In both cases the player stays on the page. Without an answer he can simply press
            // the back button again.
            failure.isUnanswered ? showSimpleDialog("Heroes", failure.text) : offerReload("Heroes", failure.text);
        };
        saver_.save(shown.guard(leave), shown.guard(tell));
    }

    // ---- Heroes.

    void addHeroes()
    {
        // The panels outlive a visit and may still show the last hero. For a player without heroes
        // the function ends early, and nothing else would clear them.
        itemsView_->updateView({});
        attributesView_->updateAttributes({}, {}, Pace::AtOnce);
        ZNCarouselView::Options carousel{.arrowSize = {35, 35}, .paddingAmount = 16, .id = "heroes"};
        for (const int heroId : mainPlayer.heroSet | std::views::keys) {
            // Places count from 1, since the size is read before the entry is added: the third
            // hero gets place 3.
            const int place = int(carousel.contents.size()) + 1;
            carousel.contents.push_back({.id = place,
                                         .addView = [this, heroId](Group& view) { addFigure(view, heroId); },
                                         .touchCallback = [heroId] { showHeroCard(heroId); },
                                         .actionCallback = [this, heroId] { didShowHeroCallback(heroId); }});
            if (heroId == mainPlayer.activeHeroID)
                carousel.activeID = place;
        }
        if (carousel.contents.empty())
            return;
        // The carousel's middle is 80 below the top of the page, 8 higher than that of the panels,
        // and the ground's is another 54 further down, at 134.
        const Point place{0, body_.top() + heroDepth - margin};
        visit_->add<Image>(place + Point{0, feetDepth}, {.name = "Heroes/Ground.png"});
        visit_->add<ZNCarouselView>(place, carousel);
    }

    void addFigure(Group& view, int heroId)
    {
        constexpr double tickSide = 15;
        // Leaves 5 between the tick and the figure's edges: the middle of the tick is 12.5 inside,
        // at 52.5 of the 65 from the figure's middle to its edge.
        constexpr double inset = 5 + tickSide / 2;
        auto& figure = view.add<HeroView>({}, {.id = heroId, .size = heroSize, .rigCharacter = true});
        figure.id = concat("hero", heroId);
        figures_[heroId] = figure;
        // Each has the tick, since only the active one can be seen.
        figure.add<Image>({heroSize.width / 2 - inset, heroSize.height / 2 - inset},
                          {.name = "Rewards/GV-SignedOpenCheckBox.png", .size = {tickSide, tickSide}});
    }

    void didShowHeroCallback(int heroId)
    {
        // The callback may also come for the hero who is active already, and that is no change
        // worth a request.
        if (std::exchange(mainPlayer.activeHeroID, heroId) != heroId)
            saver_.noteChange();
        for (const auto& [id, figure] : figures_)
            id == heroId ? figure->addListenerToHero() : figure->removeHero();
        // Reads `activeHeroID`, so it must follow the exchange above.
        updateHeroAttributesView(Pace::AtOnce);
        itemsView_->updateView(getItemsOfHeroByHeroId(heroId));
    }

    // Null if the player has none.
    static Hero* activeHero() { return findRow(mainPlayer.heroSet, mainPlayer.activeHeroID); }

    void updateHeroAttributesView(Pace pace)
    {
        // Null for an id without a base card. The panel then gets empty attributes.
        const BaseCard* hero = Card.baseCardWithId(mainPlayer.activeHeroID);
        attributesView_->updateAttributes(hero ? AttributeRow::of(*hero) : HeroAttributes{},
                                          UserCard::getGainedAttributesByItems(mainPlayer.activeHeroID), pace);
    }

    // ---- Items.

    void showItem(int itemId)
    {
        // Lets `removeItemFromHeroTable` tell whether the open overlay is about the item that is
        // being taken off.
        shownItem_ = itemId;
        // The page's finger has done its work, for `isLesson` makes the overlay point with one of
        // its own.
        if (!sawLesson())
            EffectsManager.removePoint();
        scenes.showOverlay(
            ItemInfoParams{.itemId = itemId,
                           .useItemCallback = shown.guard([this, itemId] { addItemToHeroTable(itemId); }),
                           .didBuyItemCallback = shown.guard([this, itemId] { didBuyItem(itemId); }),
                           .isLesson = !sawLesson()});
    }

    void didBuyItem(int itemId)
    {
        // The lesson has left only the first icon touchable. With the purchase the others are
        // released.
        shelf_->makeItemsTouchEnable(true);
        shelf_->icon(itemId)->setStatusOfItem(ItemState::justBought);
        updateGold();
    }

    void addItemToHeroTable(int itemId)
    {
        if (!activeHero())
            return showSimpleDialog("Heroes", "There Is No Hero");
        // The order matters. If the panel has to displace an item, it calls
        // `removeItemFromHeroTable` from in here, and the old item is off the hero's list before
        // the new one is added.
        itemsView_->setItem(itemId, Pace::Animated);
        activeHero()->items.push_back({.itemId = itemId});
        didChangeWearer(itemId, mainPlayer.activeHeroID, Pace::Animated);
        shelf_->itemTypeCarousel->updateArrows();
        // A lesson that has led here is over with it, and won't come back.
        if (TutorialManager2.activeTutorialId)
            saver_.save({}, {});
    }

    void removeItemFromHeroTable(int itemId)
    {
        if (Hero* hero = activeHero())
            std::erase_if(hero->items, [itemId](const WornItem& worn) { return worn.itemId == itemId; });
        // Hero 0 stands for nobody.
        didChangeWearer(itemId, 0, Pace::AtOnce);
        // Its overlay would go on saying who wears it.
        if (itemId == shownItem_ && scenes.overlayPath() == ItemInfoParams::scenePath)
            showItem(itemId);
    }

    // The common end of putting on and taking off. The hero's own list must have been changed
    // before, because `noteChange` copies the heroes as they are at that moment, and a later
    // change would be missing if the copy had to be restored.
    void didChangeWearer(int itemId, int heroId, Pace pace)
    {
        if (ItemModel* item = findRow(mainPlayer.heroItems, itemId))
            item->equip(heroId);
        saver_.noteChange();
        // The status depends on the item's wearer, which has therefore been set above.
        shelf_->icon(itemId)->determineStatusOfItem();
        updateHeroAttributesView(pace);
        for (const auto& [id, figure] : figures_)
            figure->setAndRunAnimationOfHeroItems();
    }

    // ---- The lesson on the first item.

    void beginLesson()
    {
        isInLesson_ = false;
        if (sawLesson())
            return;
        // Whoever owns an item needs no lesson. Saving that spares this question on later visits.
        if (std::ranges::any_of(mainPlayer.heroItems | std::views::values, &ItemModel::isOwned))
            return settings.saveSetting(Setting::sawTutorialOfHeroScene, true);
        if (ItemView* first = shelf_->firstIcon()) {
            // First all icons are closed and then one is opened. The other way round, the first
            // would be closed as well.
            shelf_->makeItemsTouchEnable(false);
            first->enableTouch();
            shelf_->itemTypeCarousel->setDisable();
            isInLesson_ = true;
        }
    }

    // Needs an icon on the shelf. `isInLesson_` vouches for that, as `beginLesson` sets it only
    // after finding one.
    void pointAtItem() const { EffectsManager.pointAtObjectInView(*shelf_->firstIcon(), *visit_); }

    // The tutorial's step, for a player who can buy the item, or has done so but doesn't use it yet.
    void lightItem(Action done) const
    {
        ItemView* first = shelf_->firstIcon();
        const ItemModel* item = first ? findRow(mainPlayer.heroItems, first->itemId()) : nullptr;
        // `owned` means that nobody wears the item, since a worn one has a state of its own. When
        // there is nothing to buy or put on, the whole sequence is passed over, not just this
        // step.
        if (!item || !(canBuyItem(item->id) || stateOf(*item) == ItemState::owned))
            return TutorialManager2.passOverSequence();
        spotlight.shineOn(*first, std::move(done));
    }

    Rect body_;
    bool isInLesson_ = false;
    // Belongs to the scene and not to the visit, so that unsent changes outlast `hide`.
    HeroSaver saver_;
    Ref<HeroItemsView> itemsView_;
    Ref<HeroAttributesView> attributesView_;

    // All that each visit makes anew.
    Ref<Group> visit_;
    Ref<ItemShelf> shelf_;
    // By base card.
    std::map<int, Ref<HeroView>> figures_;
    // The one whose overlay was last opened.
    int shownItem_ = 0;
};

} // namespace

std::unique_ptr<Scene> makeHeroScene()
{
    return std::make_unique<HeroScene>();
}
