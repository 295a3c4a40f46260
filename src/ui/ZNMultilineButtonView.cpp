/*
 * Adds a price line to a plain button, sizing and placing it by the height of the button's face
 * and by whether there is a label.
 */
#include "ui/ZNMultilineButtonView.h"

namespace {

// Two lines need more than the height of a plain button.
ZNButtonView::Options withRoomForThePrice(ZNButtonView::Options options)
{
    // An explicit size is kept. The constructor calls this twice, for the base and for its own
    // layout, and gets the same size both times.
    if (options.size.isEmpty())
        options.size = {104, options.label.empty() ? 33 : 42};
    return options;
}

} // namespace

ZNMultilineButtonView::ZNMultilineButtonView(const Options& options) : ZNButtonView(withRoomForThePrice(options.button))
{
    const Size face = withRoomForThePrice(options.button).size;
    // Both lines together stand where the label alone would.
    const double lineDistance = label ? std::min(0.36 * face.height, 16.0) : 0;
    if (label)
        label->y -= lineDistance / 2;

    const double iconSide = label ? lineDistance : std::min(0.58 * face.height, 22.0);
    constexpr double gap = 3;
    subLabel = add<ZNGoldLabelView>({0, lineDistance / 2 - 1.5},
                                    {.value = options.subText,
                                     .fontSize = options.button.fontSize + (label ? -1 : 1),
                                     .labelColor = options.button.labelColor,
                                     .maxWidth = face.width - 2 * options.button.textMargin - iconSide - gap,
                                     .image = options.subImage,
                                     .imageSize = {iconSide, iconSide},
                                     .gap = gap,
                                     .id = id + ".price"});
}

void ZNMultilineButtonView::setGreyed(bool isGreyed)
{
    // The base knows nothing of the price, so its icon and opacity must follow here.
    ZNButtonView::setGreyed(isGreyed);
    subLabel->icon->isMonotone = isGreyed;
    subLabel->alpha = isGreyed ? greyedAlpha : 1;
}
