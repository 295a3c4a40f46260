/*
 * Covers a cooling card with a dark sheet, a refresh button and two rows for the time left and the
 * price. The constructor builds everything once, and `show` then only changes the two texts.
 * `spin` turns the button while a request is under way, and `setBusy(false)` brings back the
 * resting state. The moves belong to the life `spinning_`, and renewing it is how they are ended.
 */
#include "cards/CardCooldownView.h"

#include "core/Language.h"
#include "core/Toolbox.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/Label.h"

namespace {

// All is laid out for the picture of a medium card, and scaled with the picture's height.
constexpr double usualSide = 87;
constexpr Point buttonPlace{0, -18};
constexpr Size buttonSize{38, 38};
constexpr Size rowSize{66, 14};
constexpr double timeRow = 11;
constexpr double costRow = 27;

constexpr Color nightColor = Color::hex(0x1c2450).withAlpha(0.58);
constexpr Color rowColor = Color::hex(0x10142c).withAlpha(0.6);

constexpr int centringTime = 100;
constexpr int turnTime = 1500;

} // namespace

CardCooldownView::CardCooldownView(const Options& options) : BaseView("cooldownGroup")
{
    add<Shape>({}, {.size = options.size, .radius = options.corner, .fill = nightColor});
    auto& controls = add<Group>();
    // The sheet takes the card's real size, but the controls are scaled: a height of 174 doubles
    // them.
    controls.setScale(options.size.height / usualSide);

    // `addRow` puts its parts into this group, so it must exist before the first row.
    rows_ = controls.add<Group>();
    cooldownTimeLabel_ = addRow("CardView/GV-Time.png", timeRow, "cooldownTimeLabel");
    cooldownCostLabel_ = addRow(options.goldIcon, costRow, "cooldownCostLabel");
    cooldownViewButton = controls.add<ZNButtonView>(buttonPlace, {.imageName = "General/refresh.png",
                                                                  .size = buttonSize,
                                                                  .onRelease = options.onRelease,
                                                                  .id = "cooldownViewButton"});
}

void CardCooldownView::show(Seconds remaining, std::int64_t cost)
{
    cooldownTimeLabel_->setText(Toolbox::getTimeStringFromNumberOfSeconds(remaining));
    cooldownCostLabel_->setText(Language.adjustNumber(cost));
}

void CardCooldownView::setBusy(bool isBusy)
{
    // A spinning button sits at y 0 and reaches from -19 to 19, over the time row, which begins at
    // 4.
    rows_->isVisible = !isBusy;
    cooldownViewButton->setEnabled(!isBusy);
    if (isBusy)
        return;
    // Ends the moves before the button is put back, or they could go on shifting it from its
    // place.
    spinning_.renew();
    cooldownViewButton->rotation = 0;
    cooldownViewButton->setPosition(buttonPlace);
}

void CardCooldownView::spin()
{
    setBusy(true);
    // `setBusy(true)` returns before it renews the life, so this is needed to keep a second call
    // from adding its moves to those of the first.
    spinning_.renew();
    stage.moveTo(*cooldownViewButton, {.time = centringTime, .y = 0, .owner = &spinning_});
    stage.moveBy(*cooldownViewButton, {.time = turnTime, .rotation = 360, .iterations = 0, .owner = &spinning_});
}

Text& CardCooldownView::addRow(const std::string& icon, double y, const std::string& id)
{
    // The row reaches from -33 to 33. The icon's centre is at (14 - 66) / 2 = -26, and the label's
    // at 6 with a width of up to 48, so it starts at -18, right of the icon.
    const double side = rowSize.height;
    rows_->add<Shape>({0, y}, {.size = rowSize, .radius = side / 2, .fill = rowColor});
    rows_->add<Image>({(side - rowSize.width) / 2, y}, {.name = icon, .size = {side + 1, side + 1}});
    return rows_->add<Label>({side / 2 - 1, y},
                             {.size = 11, .maxWidth = rowSize.width - side - 4, .isLeftToRight = true, .id = id});
}
