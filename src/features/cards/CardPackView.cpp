/*
 * Fans the cards of a pack out along a diagonal and pushes each one behind those before it, so
 * that the first ends up on top.
 */
#include "features/cards/CardPackView.h"

#include "features/cards/CardView.h"

CardPackView::CardPackView(const Options& options) : BaseView(options.id)
{
    constexpr Point step{5, -5};
    // Centres the fan: three cards start at -1 step, and so lie at (-5, 5), (0, 0) and (5, -5).
    // The signed size matters, as 1 - 3 would wrap around in an unsigned one.
    Point place = step * ((1 - std::ssize(options.cards)) / 2.0);
    for (const CardFace& card : options.cards) {
        add<CardView>(
            place,
            {.size = CardSize::big, .card = card, .cardHeight = options.cardHeight, .createObjectForLiveBattle = true})
            .toBack();
        place = place + step;
    }
}
