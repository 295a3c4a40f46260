/*
 * Shows a difference on a plate whose picture follows its sign. The constructor sends its first
 * value through setNumber() too, so picture and number agree from the start.
 */
#include "features/livebattle/LiveBattlePowerView.h"

#include "core/Language.h"

LiveBattlePowerView::LiveBattlePowerView(const Options& options)
    : BaseView(options.id), plate_(add<Image>({}, {.name = "LiveBattle/win5.png", .size = options.size})),
      number_(add<Label>({0, -0.03 * options.size.height}, {.size = 0.5 * options.size.height,
                                                            .maxWidth = options.size.width - 15,
                                                            .isLeftToRight = true,
                                                            .id = options.id + ".number"}))
{
    ignoresTouches = true;
    setNumber(options.value);
}

void LiveBattlePowerView::setNumber(std::int64_t difference)
{
    plate_->setPicture(difference < 0 ? "LiveBattle/lose5.png" : "LiveBattle/win5.png");
    // Zero counts as a lead and gets the plus, while a negative number has just the sign that
    // shortAmount() gives it.
    number_->setText((difference < 0 ? "" : "+") + Language.shortAmount(difference));
}
