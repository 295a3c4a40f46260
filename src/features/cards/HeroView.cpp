/*
 * Shows a hero in layers: backdrop, body, items and hands, then a state mark. A skeleton file that
 * isn't at hand is fetched, and its arrival calls the method that wanted it once more. Items and
 * hands are laid when the view is started and the body is there, whichever comes last. Laying them
 * also writes the sides it settles on back into the player's hero.
 */
#include "features/cards/HeroView.h"

#include "base/Strings.h"
#include "core/CachedImageView.h"
#include "core/FileNames.h"
#include "core/Palette.h"
#include "core/ResourceManager.h"
#include "model/Card.h"
#include "model/Player.h"
#include "scene/Shape.h"

namespace {

// Sizes are given for a view of this width.
constexpr double fullWidth = 256;
constexpr double figureScale = 0.3;
constexpr double lockSide = 100;
constexpr double tickSide = 50;
constexpr double shadeCorner = 24;

constexpr char itemsFolder[] = "Items";
constexpr char emptyHand[] = "Empty Hand";
// The files show the left side.
constexpr int rightSide = 1;
constexpr int leftSide = -1;

// The path of a skeleton that is here. Otherwise it is fetched, and `onArrived` says when to ask again.
std::optional<std::string> findOrFetch(const std::string& folder, const std::string& file, const Action& onArrived)
{
    const std::string name = Path_HeroesOnResource + folder + "/" + file;
    const auto path = ResourceManager.findSkeleton(name);
    if (!path) {
        // If the callback comes without the file, `onArrived` isn't called, so asking again can't
        // turn into an endless round of fetches.
        ResourceManager.fetchSkeleton(name, [=] {
            if (ResourceManager.findSkeleton(name))
                onArrived();
        });
    }
    return path;
}

bool isPlaced(const WornItem& worn)
{
    return worn.position == rightSide || worn.position == leftSide;
}

// An item keeps its side unless its partner, the other item of its category, has the same.
void determinePositionOfItem(WornItem& worn, std::vector<WornItem>& items)
{
    // Items are told apart by address, since two of them may have the same id. The caller has to
    // make sure that `worn.itemId` has a row, because `at` relies on it.
    const auto partner = std::ranges::find_if(items, [&](const WornItem& other) {
        const ItemModel* item = findRow(mainPlayer.heroItems, other.itemId);
        return &other != &worn && item && item->category == mainPlayer.heroItems.at(worn.itemId).category;
    });
    if (partner == items.end()) {
        worn.position = isPlaced(worn) ? worn.position : rightSide;
        return;
    }
    // With both at 1, the partner stays and this item goes to -1. With this one at -1 and the
    // partner at 0, the partner gets 1 and this one keeps -1. With neither placed, the partner
    // gets 1 and this one -1.
    if (!isPlaced(*partner))
        partner->position = isPlaced(worn) ? -worn.position : rightSide;
    worn.position = -partner->position;
}

} // namespace

HeroView::HeroView(const Options& options) : BaseView("hero"), options_(options)
{
    const BaseCard* hero = Card.baseCardWithId(options.id);
    if (hero && options.isShowingBackground)
        add<Image>({}, {.name = concat("Heroes/Backdrop", int(hero->heroType), ".jpg"), .size = options.size});
    body_ = add<Group>();
    parts_ = add<Group>();
    stateMark_ = add<Group>();

    // With the file at hand this sets `heroCharacter_` at once, so the test for the picture has to
    // come after it.
    if (hero && options.rigCharacter)
        addBody(hero->fruitKey(), hero->rigJson);
    // The picture also stands in for a skeleton that hasn't come.
    if (hero && !heroCharacter_)
        body_->add<CachedImageView>({},
                                    {.name = "Cards/" + hero->picture(), .size = options.size, .id = "heroPicture"});
    setHeroState(options.heroState);
}

void HeroView::addListenerToHero()
{
    // The wish to start is kept even while there is no body; `addBody` reads it and calls this
    // method again when the skeleton has come.
    isStarted_ = true;
    if (!heroCharacter_)
        return;
    heroCharacter_->addEnterFrame();
    setAndRunAnimationOfHeroItems();
}

void HeroView::removeHero(bool reset)
{
    isStarted_ = false;
    awaitingParts_.renew();
    if (!reset)
        parts_->removeChildren();
    // With `reset` the items are still in place, so the walk pauses them along with the body and
    // puts each into its setup pose. Without it they are gone by now, and the body is what is left
    // to pause.
    forEachDescendant([reset](DisplayObject& object) {
        if (auto* figure = dynamic_cast<HeroAnimation*>(&object)) {
            figure->removeEnterFrame();
            if (reset)
                figure->setToSetupPose();
        }
    });
}

// All parts are made afresh. That can't be seen, because figures move by the clock.
void HeroView::setAndRunAnimationOfHeroItems()
{
    if (!isStarted_ || !heroCharacter_)
        return;
    // Renewed before anything is laid, so that downloads awaited by an earlier pass don't call
    // this method again on top of those that this pass asks for.
    awaitingParts_.renew();
    parts_->removeChildren();

    // A weapon takes the hand on its side even while its file is still awaited. One weapon at 1
    // leaves {-1}, so just the left hand is drawn empty.
    std::set<int> freeHands{leftSide, rightSide};
    if (Hero* hero = options_.shouldHideHeroItems ? nullptr : findRow(mainPlayer.heroSet, options_.id)) {
        for (WornItem& worn : hero->items) {
            const ItemModel* item = findRow(mainPlayer.heroItems, worn.itemId);
            if (!item)
                continue;
            // This may also place a partner further on in the list. An item that is already laid
            // has a side, and a placed partner is never moved, so the figures made so far stay
            // right.
            determinePositionOfItem(worn, hero->items);
            HeroAnimation* figure = addPart(item->image, worn.position, item->image);
            if (item->category == HeroItemCategory::Weapons)
                freeHands.erase(worn.position);
            else if (figure)
                figure->toBack();
        }
    }
    for (const int side : freeHands)
        addPart(emptyHand, side, side == rightSide ? "rightHand" : "leftHand");
}

void HeroView::setHeroState(HeroState state)
{
    stateMark_->removeChildren();
    if (state == HeroState::none)
        return;
    const bool isLocked = state == HeroState::locked;
    // A view 64 wide has a zoom of 0.25: the lock is then 25 wide, the tick 12.5 and the corner 6.
    const double zoom = options_.size.width / fullWidth;
    const double side = (isLocked ? lockSide : tickSide) * zoom;
    const Color shade = isLocked ? Color::bytes(224, 24, 44).withAlpha(0.5) : Palette::sunshineColor;
    stateMark_->add<Shape>({}, {.size = options_.size, .radius = shadeCorner * zoom, .fill = shade});
    stateMark_->add<Image>(
        {}, {.name = isLocked ? "Quest/lock.png" : "General/GV-tick.png", .size = {side, side}, .id = "heroState"});
}

void HeroView::addBody(const std::string& folder, const std::string& file)
{
    // Guarded by the view's own life and not by `awaitingParts_`, because `removeHero` renews that
    // one and the body should still come to a stopped hero.
    const auto path = findOrFetch(folder, file, life.guard([=, this] { addBody(folder, file); }));
    if (!path)
        return;
    body_->removeChildren();
    heroCharacter_ = addFigure(*body_, {.folder = folder, .file = *path, .id = "heroBody"});
    if (isStarted_)
        addListenerToHero();
}

HeroAnimation* HeroView::addPart(const std::string& name, int side, const std::string& id)
{
    // One late file lays all parts anew, because sides, free hands and the order of drawing depend
    // on the whole list of items.
    const auto redo = awaitingParts_.guard([this] { setAndRunAnimationOfHeroItems(); });
    const auto path = findOrFetch(itemsFolder, name + ".json", redo);
    if (!path)
        return nullptr;
    auto& figure =
        addFigure(*parts_, {.folder = itemsFolder, .file = *path, .hasToFlipX = side == rightSide, .id = id});
    figure.addEnterFrame();
    return &figure;
}

HeroAnimation& HeroView::addFigure(Group& group, HeroAnimation::Options options) const
{
    // Only the width counts: a view 75 wide gives 0.3 * 75 / 256, about 0.088.
    options.scale = figureScale * options_.size.width / fullWidth;
    return group.add<HeroAnimation>({}, options);
}
