/*
 * Shows a scrolling column of cards and turns taps into marks and reports. Reloading filters and
 * sorts the given ids into sortedCardKeys_, and from then on a row is known by its index in that
 * vector, both when it is drawn and when it is tapped. What a row shows is looked up from the
 * player's cards and from selected_ at drawing time, so a tap changes the set first and then has
 * the list draw its rows again. The owner learns of taps through the handlers in the options.
 */
#include "features/enhance/CardsTabelView.h"

#include "core/CachedImageView.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "features/cards/CardView.h"
#include "model/Player.h"
#include "scene/Shape.h"
#include "ui/AudioManager.h"

namespace {

constexpr Size rowSize{CardsTabelView::rowWidth, 47};
// Places count from the row's centre. In a row 150 wide the picture is centred at x = 29 - 75 =
// -46 and ends at -29, so the text runs from -25 to 61 and is 86 wide. These are left-to-right
// places, mirrored where they are used.
constexpr Rect thumbnail = Rect::around({29 - rowSize.width / 2, -0.5}, {34, 34});
// The two lines beside it.
constexpr Rect textLine = Rect::spanning({thumbnail.right() + 4, -17}, {rowSize.width / 2 - 14, 1});
constexpr double starsY = 9;

void addThumbnail(Group& row, const CardFace& card)
{
    const Point place = Language.mirrored(thumbnail).centre();
    if (CardView::showNewSeriesOfCards()) {
        row.add<CachedImageView>(place, {.name = card.picture(true), .size = {0, thumbnail.height}});
        return;
    }
    // Its square corners end beneath the frame's round ones.
    row.add<CachedImageView>(place, {.name = card.picture(false), .size = thumbnail.grown(-1.5).size()});
    row.add<Shape>(place, {.size = thumbnail.grown(-1).size(),
                           .radius = 4,
                           .fill = Color::clear(),
                           .stroke = Theme::ink,
                           .strokeWidth = 2});
}

void addTexts(Group& row, const UserCard& card)
{
    const Rect line = Language.mirrored(textLine);
    const auto& power = row.add<Text>(Language.trailingEdge(line), {.text = Language.shortAmount(card.power),
                                                                    .size = 12,
                                                                    .font = Font::Title,
                                                                    .color = Palette::darkBlueColor,
                                                                    .isLeftToRight = true,
                                                                    .anchor = Language.trailingAnchor()});
    // The power is added first because the name gets the width it leaves: a power 30 wide leaves
    // 86 - 30 - 3 = 53.
    row.add<Text>(Language.leadingEdge(line), {.text = card.base().name,
                                               .size = 9,
                                               .color = Palette::darkBlueColor,
                                               .maxWidth = textLine.width - power.width() - 3,
                                               .anchor = Language.leadingAnchor()});
}

void addStars(Group& row, const CardFace& card)
{
    constexpr double side = 13;
    const int count = card.starCount();
    // Stars stand 14 apart until they would outgrow the 86 of the text line. Six still do, since
    // 73 / 5 = 14.6, but seven close up to 73 / 6 = 12.2 and overlap a little. The max keeps a
    // single star from dividing by zero.
    const double pitch = std::min(side + 1, (textLine.width - side) / std::max(count - 1, 1));
    const double start = Language.leadingEdge(Language.mirrored(textLine)).x;
    for (int index = 0; index < count; ++index)
        row.add<Image>({start + Language.mirrorX(side / 2 + index * pitch), starsY},
                       {.name = card.starPicture(), .size = {side, side}, .id = "star"});
}

void addMark(Group& row)
{
    const Point place = Language.mirrored(thumbnail).centre();
    row.add<Shape>(place, {.size = thumbnail.size(), .radius = 5, .fill = Theme::ink.withAlpha(0.55)});
    row.add<Image>(place, {.name = "General/GV-death-skull.png", .size = {25, 25}, .id = "selectedView"});
}

} // namespace

// The settings are read from options_, as the parameter has already been moved from.
CardsTabelView::CardsTabelView(Options options) : BaseView("cardsTable"), options_(std::move(options))
{
    // By taps, so that a finger that only scrolls marks nothing.
    list = add<TableView>({}, {.size = {rowSize.width, options_.height},
                               .rowLength = rowSize.height,
                               .startMargin = 5,
                               .endMargin = options_.endMargin,
                               .hasScrollBar = true,
                               .onRowRender = [this](Group& row, int index) { onRowRender(row, index); },
                               .onRowTap = [this](int index) { onRowTouch(index); },
                               .id = "list"});
}

std::vector<int> CardsTabelView::sortCardsWithPower(std::vector<int> cardIds)
{
    // Ids without a card go too, which is why the sort below may use the pointer unchecked.
    std::erase_if(cardIds, [](int id) {
        const UserCard* card = mainPlayer.card(id);
        return !card || card->cardUsedForBuilding || card->baseId == mainPlayer.activeHeroID;
    });
    // The id settles equal powers, so the same cards come out in the same order whatever order
    // they came in. Cards 7, 9 and 3 with powers 50, 20 and 50 become 9, 3, 7.
    std::ranges::sort(cardIds, {}, [](int id) { return std::pair(mainPlayer.card(id)->power, id); });
    return cardIds;
}

void CardsTabelView::reloadTabelWithNewContent(const std::vector<int>& cardIds)
{
    sortedCardKeys_ = sortCardsWithPower(cardIds);
    selected_.clear();
    list->setRowCount(int(sortedCardKeys_.size()));
    list->scrollTo(0);
}

Group* CardsTabelView::bringIntoSight(int cardId) const
{
    // An unlisted id gives an index equal to the number of rows, which the check below keeps from
    // being scrolled to.
    const int index = int(std::ranges::find(sortedCardKeys_, cardId) - sortedCardKeys_.begin());
    const Group* row = list->row(index);
    if (index < list->rowCount() && !(row && list->contentBounds().contains(row->localToContent())))
        list->scrollToRow(index);
    // Asked for again, since the row may not have existed before the scrolling.
    return list->row(index);
}

void CardsTabelView::onRowRender(Group& row, int index) const
{
    // The card may have gone since the last reload. Its row then stays empty, and the other
    // indices keep their meaning.
    const UserCard* card = mainPlayer.card(sortedCardKeys_[index]);
    if (!card)
        return;
    const bool isSelected = selected_.contains(card->id);
    row.add<Image>({}, {.name = isSelected ? "cell_background_selected.png" : "cell_background.png",
                        .size = {rowSize.width - 11, rowSize.height - 2}});
    addThumbnail(row, *card);
    addTexts(row, *card);
    if (!card->isPlayersHero())
        addStars(row, *card);
    if (isSelected)
        addMark(row);
}

void CardsTabelView::onRowTouch(int index)
{
    // Copied before any handler runs, for a handler may reload the column and so replace the keys.
    const int cardId = sortedCardKeys_[index];
    AudioManager.playEffect(Theme::buttonTouchSoundName);
    if (options_.selectable) {
        const bool wasSelected = selected_.erase(cardId) > 0;
        if (!wasSelected)
            selected_.insert(cardId);
        list->reloadData();
        callIfSet(wasSelected ? options_.didDeselectedRow : options_.didSelectedRow, cardId);
    }
    callIfSet(options_.didPressRowWithCardId, cardId);
}
