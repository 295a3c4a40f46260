/*
 * Lays all items on top of each other and shows one by making the rest transparent and deaf to
 * touches. An arrow's press goes through `stepTo`, which cross-fades two items, records the new
 * id, refreshes the arrows and then calls the item's action. `setCurrentView` switches without a
 * fade and leaves the id, the arrows and the callbacks alone.
 */
#include "ui/ZNCarouselView.h"

#include "core/Language.h"
#include "scene/Stage.h"

namespace {

constexpr int fadeTime = 360;
constexpr double dimmedAlpha = 0.5;

} // namespace

ZNCarouselView::ViewMaker ZNCarouselView::text(std::string value, double fontSize, Color color)
{
    return [=](Group& view) {
        view.add<Text>({}, {.text = value, .size = fontSize, .font = Font::Title, .color = color});
    };
}

ZNCarouselView::ViewMaker ZNCarouselView::image(std::string name, Size size)
{
    return [=](Group& view) { view.add<Image>({}, {.name = name, .size = size}); };
}

ZNCarouselView::ZNCarouselView(const Options& options) : BaseView(options.id), currentViewID_(options.activeID)
{
    double widest = 0;
    // Looks for ids 1, 2, 3 and so on, whatever their order in the list, and stops at the first
    // gap: 1, 2 and 4 give two items. This is why id n can stand at index n - 1.
    for (int itemId = 1;; ++itemId) {
        const auto item = std::ranges::find(options.contents, itemId, &Item::id);
        if (item == options.contents.end())
            break;
        addItem(*item);
        widest = std::max(widest, mainViews_.back()->width());
    }
    // With a widest item of 120, arrows of 60 and a padding of 15, the arrows are centred at 105.
    // Their inner edges lie at 75, which is 15 beyond the item's edge at 60.
    const double reach = (widest + options.arrowSize.width) / 2 + options.paddingAmount;
    leftArrow = addArrow("left", -reach, options.arrowSize);
    rightArrow = addArrow("right", reach, options.arrowSize);

    setCurrentView(currentViewID_);
    updateArrows();
    if (has(currentViewID_))
        callIfSet(contents_[currentViewID_ - 1].actionCallback);
}

void ZNCarouselView::setCurrentView(int itemId)
{
    for (int each = 1; const auto& view : mainViews_) {
        // A fade still under way would overwrite the alpha set below.
        stage.cancel(*view);
        view->ignoresTouches = each++ != itemId;
        view->alpha = view->ignoresTouches ? 0 : 1;
    }
}

void ZNCarouselView::updateArrows()
{
    for (const auto& arrow : {leftArrow, rightArrow}) {
        arrow->setEnabled(has(currentViewID_ + stepTowards(arrow->x)));
        arrow->alpha = arrow->isEnabled() ? 1 : dimmedAlpha;
    }
}

void ZNCarouselView::setDisable()
{
    leftArrow->setEnabled(false);
    rightArrow->setEnabled(false);
}

void ZNCarouselView::addItem(const Item& item)
{
    contents_.push_back(item);
    auto& view = add<Group>();
    mainViews_.emplace_back(view);
    callIfSet(item.addView, view);
    view.onTouch = [touchCallback = item.touchCallback](const Touch& touch) {
        if (touch.phase == TouchPhase::Ended)
            callIfSet(touchCallback);
        // The touch is noticed but not consumed.
        return false;
    };
}

int ZNCarouselView::stepTowards(double x)
{
    // The right arrow gives 1, or -1 where the language mirrors the layout.
    return Language.mirrorX(x) < 0 ? -1 : 1;
}

ZNButtonView& ZNCarouselView::addArrow(const std::string& side, double x, Size size)
{
    return add<ZNButtonView>({x, 0}, {.imageName = "Heroes/" + side + "Arrow.png",
                                      .size = size,
                                      .onRelease = [this, x] { stepTo(currentViewID_ + stepTowards(x)); },
                                      .id = id + "." + side});
}

void ZNCarouselView::stepTo(int itemId)
{
    if (!has(itemId))
        return;
    if (has(currentViewID_))
        fade(currentViewID_, 0);
    fade(itemId, 1);
    // Must precede `updateArrows`, which works out the neighbours from it.
    currentViewID_ = itemId;
    updateArrows();
    callIfSet(contents_[itemId - 1].actionCallback);
}

void ZNCarouselView::fade(int itemId, double alpha)
{
    Group& view = *mainViews_[itemId - 1];
    // An item that fades out stops taking touches at once, not at the end of the fade.
    view.ignoresTouches = alpha == 0;
    stage.cancel(view);
    stage.moveTo(view, {.time = fadeTime, .alpha = alpha, .easing = Easing::outExpo});
}
