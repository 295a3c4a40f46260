/*
 * Builds a bubble of buttons beside a target and ties its life to the page, the list and the
 * player's touches. `open` puts the view at the tip of the arrow; the constructor then works out
 * the box relative to that tip, fills it and registers the listeners. Each way of closing ends in
 * `close`, which acts once and lets the view fade away.
 */
#include "ui/MoreView.h"

#include "core/BackKey.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/Panel.h"
#include "ui/Screen.h"

namespace {

constexpr Size buttonSize{96, 28};
constexpr double rowHeight = 32;
constexpr double margin = 8;
constexpr double arrowLength = 9;
// The arrow never slips off the straight part of the bubble's side.
constexpr double cornerRoom = 20;
constexpr int popTime = 120;

// 1 for a bubble to the right of its target, -1 for one to the left, where there is more room.
double sideOf(const TabContentView& page, const Rect& target)
{
    // The target comes in content coordinates and the page's body in local ones, so it is
    // converted before they are compared.
    return page.contentToLocal(target.centre()).x > page.body.centre().x ? -1 : 1;
}

Point tipOf(const TabContentView& page, const Rect& target)
{
    return page.contentToLocal(target.centre() + Point{sideOf(page, target) * target.width / 2, 0});
}

} // namespace

Ref<MoreView> MoreView::open(TabContentView& page, const Options& options)
{
    return page.add<MoreView>(tipOf(page, options.target), page, options);
}

MoreView::MoreView(const TabContentView& page, const Options& options) : BaseView("moreView")
{
    const Point tip = tipOf(page, options.target);
    const Size size{buttonSize.width + 2 * margin, options.buttons.size() * rowHeight + 2 * margin};
    const Rect room = page.body.grown(-3);
    const double highest = room.top() + size.height / 2;
    const double lowest = room.bottom() - size.height / 2;
    // The centre is kept within the room on the page, then `tip.y` is taken off, as children are
    // placed relative to the tip: with a lowest centre of 200 and a tip at 230 the box sits at
    // -30. `max` comes last, so a bubble taller than the room lines up with the room's top.
    const Rect box = Rect::around({sideOf(page, options.target) * (arrowLength + size.width / 2),
                                   std::max(highest, std::min(tip.y, lowest)) - tip.y},
                                  size);
    addBubble(box);
    addButtons(box, options.buttons);
    listen(page, options.list);
    stage.moveFrom(*this, {.time = popTime, .scale = 0.4, .alpha = 0, .easing = Easing::outQuad});
}

void MoreView::close()
{
    // `ignoresTouches` doubles as the mark that it is closing.
    if (std::exchange(ignoresTouches, true))
        return;
    // The opening animation may still be running and would work on the same alpha as the fade.
    stage.cancel(*this);
    stage.fadeAway(*this, {.time = popTime});
}

void MoreView::addBubble(const Rect& box)
{
    // The panel covers its inner half.
    const double side = (arrowLength + Panel::borderWidth) * std::numbers::sqrt2;
    const double inwards = box.centre().x > 0 ? 1 : -1;
    const double edge = inwards > 0 ? box.left() : box.right();
    const double y = std::clamp(0.0, box.top() + cornerRoom, box.bottom() - cornerRoom);
    // A square on its corner, half hidden. Half its diagonal is 9 + 5 = 14 and its centre lies 5
    // inside the edge, so the corner stands out by 9 and meets the tip at 0.
    add<Shape>({edge + inwards * Panel::borderWidth, y},
               {.size = {side, side}, .fill = Theme::overlayStrokeColor, .stroke = Theme::ink, .strokeWidth = 2})
        .rotation = 45;
    bubble_ = add<Panel>(box.centre(), {.size = box.size()});
}

void MoreView::addButtons(const Rect& box, const std::vector<Button>& buttons)
{
    for (double y = box.top() + margin + rowHeight / 2; const Button& button : buttons) {
        const auto release = [this, action = button.onRelease] {
            close();
            callIfSet(action);
        };
        add<ZNButtonView>(
            {box.centre().x, std::exchange(y, y + rowHeight)},
            {.imageName = button.imageName, .size = buttonSize, .label = button.label, .onRelease = release});
    }
}

void MoreView::listen(const TabContentView& page, const Ref<ScrollView>& list)
{
    backKey.claim(*this, [this] { close(); });
    screenEvents.removeMoreView.connect(life, [this] { close(); });
    // The offset and the visit are taken at opening and compared in each frame.
    stage.enterFrame.connect(life, [this, list, offset = list ? list->offset() : 0, visit = page.shown.watch()] {
        if (!visit.isAlive() || (list && list->offset() != offset))
            close();
    });
    // The touch that has opened it is still to end.
    stage.after(life, 0, [this] {
        stage.input.touchEnded.connect(life, [this](const Touch& touch) {
            // What counts is where the touch began: a finger that goes down on the bubble and
            // slides off leaves it open.
            if (!bubble_->contentBounds().contains(touch.start))
                close();
        });
    });
}
