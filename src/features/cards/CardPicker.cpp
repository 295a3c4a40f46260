/*
 * Lets the player choose cards from a list and shows the choice in slots beside it. `offer` starts
 * a choice and resets the state; after that, taps in the list go to `pick` or `drop`, and taps on
 * the slots to `drop`. Both change `chosen_` and `hero_` first and then call `didChange`, which
 * sorts the choice, redraws the slots and tells the owner. The marks in the list are kept in step
 * through `unmark` and, for cards that come into sight later, through `listCard`.
 */
#include "features/cards/CardPicker.h"

#include "core/Language.h"
#include "model/Player.h"
#include "ui/SideColumn.h"

namespace {

constexpr double columnWidth = 172;
constexpr double margin = 6;
constexpr double titleHeight = 17;
constexpr double figureHeight = 21;
constexpr double gap = 3;
constexpr Size buttonSize{120, 32};
constexpr double heroSlotGap = 8;

// False as well for a card that the player doesn't have.
bool isHero(int cardId)
{
    const UserCard* card = mainPlayer.card(cardId);
    return card && card->isPlayersHero();
}

} // namespace

CardPicker::CardPicker(Options options)
    : BaseView("cardPicker"), onChange_(std::move(options.onChange)),
      room_(Rect::around({}, {columnWidth, options.size.height}).grown(-margin))
{
    // List and column share the width. At 480, the list is 308 wide around -86 and the column 172
    // wide around 154, so they meet at 68; mirrored, they change sides.
    const Size size = options.size;
    list = add<CardList>({Language.mirrorX(-columnWidth / 2), 0},
                         {.size = {size.width - columnWidth, size.height},
                          .optionsFor = [this](int cardId) { return listCard(cardId); },
                          .leftRoom = options.leftRoom});

    column = add<SideColumn>({Language.mirrorX(size.width - columnWidth) / 2, 0}, Size{columnWidth, size.height});
    title =
        column->add<Text>({0, room_.top() + (titleHeight - gap) / 2},
                          {.size = 11, .color = Palette::darkBlueColor, .maxWidth = room_.width, .id = "pickerTitle"});

    const auto dropCard = [this](int cardId) { drop(cardId); };
    allSlots_ = column->add<Group>();
    slots = allSlots_->add<CardSlots>(
        {}, {.columns = 2, .isReversed = Language.isLanguageRightToLeft(), .onCardTap = dropCard});
    // From middle to middle: half the ordinary slots, half the hero's slot and the gap between
    // them.
    const double heroSlotX = (slots->width() + CardSlots::slotSize.width) / 2 + heroSlotGap;
    heroSlot = allSlots_->add<CardSlots>({Language.mirrorX(heroSlotX), 0}, {.count = 1,
                                                                            .columns = 1,
                                                                            .onCardTap = dropCard,
                                                                            .freeSlotIcon = "CardScene/Hero button.png",
                                                                            .name = "heroSlot"});

    button = column->add<ZNButtonView>({0, room_.bottom() - buttonSize.height / 2}, {.size = buttonSize,
                                                                                     .label = options.buttonLabel,
                                                                                     .fontSize = 14,
                                                                                     .onRelease = options.onAccept,
                                                                                     .id = options.buttonId});
}

// The row gets its place in `layOutColumn`, so add the figures before calling `offer`.
FigureRow& CardPicker::addFigure(const std::string& caption, const std::string& valueId)
{
    auto& row = column->add<FigureRow>(
        {}, {.size = {room_.width, figureHeight}, .caption = caption, .fill = Palette::whiteColor, .id = valueId});
    figures_.emplace_back(row);
    return row;
}

void CardPicker::offer(Offer offer)
{
    // All of the choice is set before the list is shown, because the list's views ask `listCard`
    // which of them are selected.
    limit_ = offer.limit;
    heroes_ = offer.heroes;
    chosen_ = std::move(offer.chosen);
    hero_ = offer.presetHero;
    kept_.clear();
    if (hero_ != 0)
        keep(hero_);
    title->setText(std::move(offer.title));
    list->show(std::move(offer.rows));
    layOutColumn();
    didChange();
}

// Asked for when a card comes into sight, so its mark is right even if the choice changed while it
// was out of sight.
SelectableCard::Options CardPicker::listCard(int cardId)
{
    return {.card = {.cardId = cardId},
            .selected = cardId == hero_ || std::ranges::count(chosen_, cardId) > 0,
            .hasCooldownView = true,
            .cardSelected = [this](int id) { pick(id); },
            .cardDeselected = [this](int id) { drop(id); }};
}

// The figures stand beneath the title, for a mentor who explains them stands at the foot. The slots fill the rest.
void CardPicker::layOutColumn()
{
    // The first stacking, from 0, is done for its result, which tells how much room the figures
    // need. The second gives them their final places.
    const double slotsTop = room_.top() + titleHeight - FigureRow::stack(figures_, 0, gap);
    FigureRow::stack(figures_, slotsTop - gap, gap);
    heroSlot->isVisible = heroes_ == Heroes::inOwnSlot;
    const Rect room =
        Rect::spanning({room_.left(), slotsTop}, {room_.right(), room_.bottom() - buttonSize.height - 2 * gap});
    // Back to full size first, or the scale of an earlier offer would distort the fit. The group's
    // middle needn't be its origin, as the hero's slot stands to one side, so the offset is scaled
    // and taken off.
    allSlots_->setScale(1);
    allSlots_->shrinkToFit(room.size());
    allSlots_->setPosition(room.centre() - allSlots_->localBounds().centre() * allSlots_->xScale);
}

void CardPicker::pick(int cardId)
{
    if (heroes_ != Heroes::amongTheCards && isHero(cardId)) {
        // A hero that must stay can't be replaced: the new one loses its mark, and nobody is told
        // of a change.
        if (kept_.contains(hero_))
            return unmark(cardId);
        // Puts the new hero in and takes the mark off the old one. An old value of 0 finds no view
        // and does nothing.
        unmark(std::exchange(hero_, cardId));
    } else if (limit_ > 0) {
        // `didChange` has left the weakest card at the back, so that one goes first. With four of
        // four chosen, one is popped and the new card makes four again. The check for a limit
        // above 0 keeps `back` from being called on an empty list.
        for (; std::ssize(chosen_) >= limit_; chosen_.pop_back())
            unmark(chosen_.back());
        chosen_.push_back(cardId);
    } else {
        unmark(cardId);
    }
    didChange();
    picked.emit(cardId);
}

void CardPicker::drop(int cardId)
{
    // A card to be kept is marked again in the list, and the choice stays as it was.
    if (kept_.contains(cardId)) {
        if (SelectableCard* view = list->view(cardId))
            view->didSelect();
        return;
    }
    if (cardId == hero_)
        hero_ = 0;
    // Erasing an id that isn't there does nothing, so heroes and ordinary cards can share this
    // path.
    std::erase(chosen_, cardId);
    unmark(cardId);
    didChange();
    dropped.emit(cardId);
}

void CardPicker::unmark(int cardId) const
{
    if (SelectableCard* view = list->view(cardId))
        view->deselected();
}

void CardPicker::didChange()
{
    // `pick` relies on this order when it pushes out the last card. The owner is called at the
    // end, when `chosen`, `hero` and the slots agree.
    chosen_ = CardUtils::sortCardKeysWithHeroesFirst(chosen_);
    slots->show(chosen_, limit_);
    heroSlot->show(hero_ != 0 ? std::vector{hero_} : std::vector<int>{}, 1);
    callIfSet(onChange_);
}
