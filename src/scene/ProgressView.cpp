/*
 * Builds a track and a fill from three pieces each, and stretches the fill to show progress. The
 * new value is stored at once, while the visible share follows in steps.
 */
#include "scene/ProgressView.h"

#include "scene/Image.h"
#include "scene/Stage.h"

ProgressView::ProgressView(const Options& options) : size_(options.size), time_(options.time)
{
    id = options.id;
    stretch(addBar(options.sheet, 1), 1);
    fill_ = addBar(options.sheet, 4);
    stretch(fill_, 0);
}

void ProgressView::setProgress(double progress, bool isAnimated, Action onComplete)
{
    progress_ = std::clamp(progress, 0.0, 1.0);
    // Stops the animation under way, so the new one starts from the share it had reached.
    stage.cancel(*fill_.group);
    const auto show = [this, from = shown_](double share) {
        stretch(fill_, shown_ = std::lerp(from, progress_, share));
    };
    if (isAnimated) {
        stage.moveTo(*fill_.group,
                     {.time = time_, .easing = Easing::outQuad, .onStep = show, .onComplete = onComplete});
    } else {
        show(1);
        callIfSet(onComplete);
    }
}

ProgressView::Bar ProgressView::addBar(const SpriteSheet& sheet, int firstFrame)
{
    // For right to left the group starts at the right edge and is mirrored: a width of 220 puts it
    // at 110 instead of -110.
    const double direction = stage.isRightToLeft ? -1 : 1;
    Group& group = add<Group>({-direction * size_.width / 2, 0});
    group.xScale = direction;
    const auto piece = [&](const SpriteSheet& frames, int number, double x) -> Image& {
        Image& image = group.add<Image>({x, 0}, frames, number);
        image.anchor = Anchor::left;
        image.setSize({size_.height, size_.height});
        return image;
    };
    // Only the centre of the middle frame is stretched, or its neighbours on the sheet would smear into it.
    const Rect middle = sheet.frame(firstFrame + 1);
    const SpriteSheet slice{sheet.picture, {{.box = Rect::around(middle.centre(), {middle.width / 2, middle.height})}}};
    piece(sheet, firstFrame, 0);
    return {group, piece(slice, 1, size_.height), piece(sheet, firstFrame + 2, 0)};
}

void ProgressView::stretch(const Bar& bar, double share) const
{
    // Hidden at 0, since the two end pieces would still show.
    bar.group->isVisible = share > 0;
    // At 220 by 16 and a share of 0.5 the middle is (220 - 32) * 0.5 = 94 wide, and the end starts
    // at 16 + 94 = 110.
    bar.middle->setWidth((size_.width - 2 * size_.height) * share);
    bar.end->x = bar.middle->x + bar.middle->width();
}
