/*
 * Shows the remaining rest of a card and the price of ending it, and refreshes both on the clock
 * event. click() decides whether the view may stay: once the card is ready or gone, it removes the
 * view and reports through onReady_. buyCooloff() spins the button while the request runs, and
 * success and failure both lead to stopAnimatingCooldown(), which restores the layout and asks
 * click() again.
 */
#include "features/cards/CardCooldownView.h"

#include "core/ClockEvents.h"
#include "core/Language.h"
#include "core/Toolbox.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/Label.h"

namespace {

// All is laid out for the picture of a medium card, and scaled with the picture.
constexpr double usualSide = 87;
// The button covers -37 to -1, the time row 2 to 16 and the cost row 18 to 32, so the three don't
// overlap. A change of one size or place has to keep that.
constexpr Point buttonPlace{0, -19};
constexpr Size buttonSize{36, 36};
constexpr Size rowSize{66, 14};
constexpr double timeRow = 9;
constexpr double costRow = 25;

constexpr Color rowColor = Color::hex(0x10142c).withAlpha(0.75);

constexpr int centringTime = 100;
constexpr int turnTime = 1500;

} // namespace

CardCooldownView::CardCooldownView(const Options& options)
    : BaseView("cooldownGroup"), cardId_(options.cardId), onReady_(options.onReady)
{
    // A picture of 55 points gives a scale of about 0.63. The side has to be set, since its
    // default of 0 would shrink the view to nothing.
    setScale(options.side / usualSide);
    rows_ = add<Group>();
    cooldownTimeLabel_ = addRow("CardView/GV-Time.png", timeRow, "cooldownTimeLabel");
    cooldownCostLabel_ = addRow(mainPlayer.unifiedGoldIcon ? Theme::goldIconImage : "CardView/GV-Cost.png", costRow,
                                "cooldownCostLabel");
    cooldownViewButton = add<ZNButtonView>(buttonPlace, {.imageName = "General/refresh.png",
                                                         .size = buttonSize,
                                                         .onRelease = options.onRelease,
                                                         .id = "cooldownViewButton"});
    click();
    // Held by ticking_ and not by the view's own life, so that linger() can stop the clock alone.
    clickEvent.connect(ticking_, [this] { click(); });
}

void CardCooldownView::click()
{
    const UserCard* card = mainPlayer.card(cardId_);
    // A card the player no longer has ends the view just as a ready one does.
    if (!card || !card->isUnavailable()) {
        removeSelf();
        return callIfSet(onReady_);
    }
    cooldownTimeLabel_->setText(Toolbox::getTimeStringFromNumberOfSeconds(card->cooldownRemaining()));
    cooldownCostLabel_->setText(Language.amount(card->cooldownCost()));
}

void CardCooldownView::buyCooloff()
{
    const UserCard* card = mainPlayer.card(cardId_);
    if (!card)
        return click();
    animateCooldown();
    // In a list the view may have scrolled away by the time of the answer.
    const auto stop = life.guard([this] { stopAnimatingCooldown(); });
    // On failure the button is restored before the message is given. Only the restoring is guarded
    // by the view's life, so the failure is told even when the view has gone.
    card->cooldownCard(stop, [stop, tell = tellWhenFree(showFailureOrOfferReload("Cooldown"))](const Failure& failure) {
        stop();
        tell(failure);
    });
}

void CardCooldownView::animateCooldown()
{
    rows_->isVisible = false;
    cooldownViewButton->setEnabled(false);
    // Both movements below belong to spinning_, so renewing it ends those of an earlier call.
    spinning_.renew();
    stage.moveTo(*cooldownViewButton, {.time = centringTime, .y = 0, .owner = &spinning_});
    stage.moveBy(*cooldownViewButton, {.time = turnTime, .rotation = 360, .iterations = 0, .owner = &spinning_});
}

void CardCooldownView::stopAnimatingCooldown()
{
    // The movements must end first, or they would go on changing the position and rotation that
    // are reset below.
    spinning_.renew();
    rows_->isVisible = true;
    cooldownViewButton->setEnabled(true);
    cooldownViewButton->rotation = 0;
    cooldownViewButton->setPosition(buttonPlace);
    // After a purchase this removes the view. It also catches up when linger() has stopped the
    // clock.
    click();
}

Text& CardCooldownView::addRow(const std::string& icon, double y, const std::string& id)
{
    // The row is 14 high, so its ends are half circles of radius 7. The icon is centred at -26,
    // and the text at 6 may take 66 - 14 - 4 = 48 points.
    const double side = rowSize.height;
    rows_->add<Shape>({0, y}, {.size = rowSize, .radius = side / 2, .fill = rowColor});
    rows_->add<Image>({(side - rowSize.width) / 2, y}, {.name = icon, .size = {side + 1, side + 1}});
    return rows_->add<Label>({side / 2 - 1, y},
                             {.size = 11, .maxWidth = rowSize.width - side - 4, .isLeftToRight = true, .id = id});
}
