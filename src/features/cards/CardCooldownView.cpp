#include "features/cards/CardCooldownView.h"

#include "core/Language.h"
#include "core/Toolbox.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/Label.h"

namespace {

// All is laid out for the picture of a medium card, and scaled with the picture.
constexpr double usualSide = 87;
constexpr Point buttonPlace{0, -19};
constexpr Size buttonSize{36, 36};
constexpr Size rowSize{66, 14};
constexpr double timeRow = 9;
constexpr double costRow = 25;

constexpr Color rowColor = Color::hex(0x10142c).withAlpha(0.75);

constexpr int centringTime = 100;
constexpr int turnTime = 1500;

} // namespace

CardCooldownView::CardCooldownView(const Options& options) : BaseView("cooldownGroup")
{
    setScale(options.side / usualSide);
    rows_ = add<Group>();
    cooldownTimeLabel_ = addRow("CardView/GV-Time.png", timeRow, "cooldownTimeLabel");
    cooldownCostLabel_ = addRow(options.goldIcon, costRow, "cooldownCostLabel");
    cooldownViewButton = add<ZNButtonView>(buttonPlace, {.imageName = "General/refresh.png",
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
    rows_->isVisible = !isBusy;
    cooldownViewButton->setEnabled(!isBusy);
    if (isBusy)
        return;
    spinning_.renew();
    cooldownViewButton->rotation = 0;
    cooldownViewButton->setPosition(buttonPlace);
}

void CardCooldownView::spin()
{
    setBusy(true);
    spinning_.renew();
    stage.moveTo(*cooldownViewButton, {.time = centringTime, .y = 0, .owner = &spinning_});
    stage.moveBy(*cooldownViewButton, {.time = turnTime, .rotation = 360, .iterations = 0, .owner = &spinning_});
}

Text& CardCooldownView::addRow(const std::string& icon, double y, const std::string& id)
{
    const double side = rowSize.height;
    rows_->add<Shape>({0, y}, {.size = rowSize, .radius = side / 2, .fill = rowColor});
    rows_->add<Image>({(side - rowSize.width) / 2, y}, {.name = icon, .size = {side + 1, side + 1}});
    return rows_->add<Label>({side / 2 - 1, y},
                             {.size = 11, .maxWidth = rowSize.width - side - 4, .isLeftToRight = true, .id = id});
}
