/*
 * Shows two rows of cards as one sideways table, whose columns hold the upper and the lower card
 * of the same index. `show` makes the table, which calls `addColumn` when it renders a column. The
 * views made there are noted in `views_` by card id, for `view` and `scrollTo` to find.
 */
#include "features/cards/CardList.h"

#include "core/Language.h"

namespace {

// A medium card with the room around it.
constexpr double rowHeight = 138;
constexpr double rightRoom = 3;

} // namespace

// Two cards need 276 of height. A list 200 high gives 196 / 276, about 0.71; from 280 on the scale
// stays 1.
CardList::CardList(Options options)
    : BaseView(options.id), options_(std::move(options)),
      cardScale_(std::min(1.0, (options_.size.height - 4) / (2 * rowHeight)))
{}

void CardList::show(CardUtils::Rows rows)
{
    // Set before the table is made, which takes its column count from them and calls back into
    // `addColumn`.
    rows_ = std::move(rows);
    views_.clear();
    const bool isReversed = Language.isLanguageRightToLeft();
    // Made anew, for the width of a card changes with the player's level.
    scroller.remove();
    scroller = add<TableView>({}, {.size = options_.size,
                                   .axis = Axis::Horizontal,
                                   .isReversed = isReversed,
                                   .rowLength = CardView::mediumPitch() * cardScale_,
                                   .rowCount = int(std::max(rows_.upper.size(), rows_.lower.size())),
                                   .startMargin = isReversed ? rightRoom : options_.leftRoom,
                                   .endMargin = isReversed ? options_.leftRoom : rightRoom,
                                   .onRowRender = [this](Group& column, int index) { addColumn(column, index); }});
}

SelectableCard* CardList::view(int cardId) const
{
    const auto found = views_.find(cardId);
    return found == views_.end() ? nullptr : found->second.get();
}

// A card cut off at either side counts as out of sight. One that is in neither row moves nothing.
void CardList::scrollTo(int cardId)
{
    const Rect window = contentBounds();
    if (const SelectableCard* shown = view(cardId)) {
        const Rect card = shown->contentBounds();
        if (card.left() >= window.left() && card.right() <= window.right())
            return;
    }
    for (const auto* row : {&rows_.upper, &rows_.lower})
        if (const auto found = std::ranges::find(*row, cardId); found != row->end())
            scroller->scrollToRow(int(found - row->begin()));
}

void CardList::addColumn(Group& column, int index)
{
    auto& cards = column.add<Group>();
    cards.setScale(cardScale_);
    const auto addCard = [&](const std::vector<int>& row, double y) {
        // The rows may differ in length, so the last columns can hold a single card.
        if (index >= std::ssize(row))
            return;
        auto& view = cards.add<SelectableCard>({0, y}, options_.optionsFor(row[index]));
        views_[row[index]] = view;
        cardShown.emit(view);
    };
    addCard(rows_.upper, -rowHeight / 2);
    addCard(rows_.lower, rowHeight / 2);
}
