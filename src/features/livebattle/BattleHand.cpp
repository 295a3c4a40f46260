/*
 * Lays the player's free cards out as a scrolling row and keeps track of the one he considers. The
 * order of ids_ is fixed on construction, and the row index, the scroll offsets and the search for
 * the strongest card all rest on it. The scroller asks for cells as it needs them, so the lasting
 * state is in selected_ and out_, and addCard applies it to each new view. With each update the
 * battle says which cards are out, and just the views whose state has changed are touched.
 */
#include "features/livebattle/BattleHand.h"

#include "core/Language.h"
#include "features/cards/SelectableCard.h"
#include "model/CardUtils.h"
#include "model/Player.h"
#include "scene/TableView.h"

namespace {

constexpr double margin = 2;
constexpr double mediumCardHeight = 133;
constexpr int scrollTime = 800;

} // namespace

// A hand 85 high gives cards of 85 - 2 * 2 = 81 and a pitch of 81 / 133 of the medium one. Members
// are initialised in the order of their declaration, so cardHeight_ must stay declared before
// pitch_.
BattleHand::BattleHand(const Options& options)
    : BaseView("hand"), onSelect_(options.onSelect), isPractice_(options.isPractice),
      cardHeight_(options.size.height - 2 * margin), pitch_(CardView::mediumPitch() * cardHeight_ / mediumCardHeight),
      ids_(CardUtils::sortCardKeysWithHeroesFirst(CardUtils::freeCards(mainPlayer.cards)))
{
    scroller_ = add<TableView>({}, {.size = options.size,
                                    .axis = Axis::Horizontal,
                                    .isReversed = Language.isLanguageRightToLeft(),
                                    .rowLength = pitch_,
                                    .rowCount = int(ids_.size()),
                                    .onRowRender = [this](Group& cell, int index) { addCard(cell, index); },
                                    .id = "hand.scroller"});
}

SelectableCard* BattleHand::view(int cardId) const
{
    const auto* found = findRow(views_, cardId);
    return found ? found->get() : nullptr;
}

bool BattleHand::isOut(int cardId) const
{
    return out_.contains(cardId);
}

void BattleHand::addCard(Group& cell, int index)
{
    const int id = ids_[index];
    auto& card = cell.add<SelectableCard>(
        {},
        {.card = {.size = CardSize::big, .cardId = id, .cardHeight = cardHeight_, .createObjectForLiveBattle = true},
         .selected = id == selected_,
         .hasCooldownView = !isOut(id) && !isPractice_,
         .cardSelected = [this](int cardId) { select(cardId); },
         .cardDeselected = [this](int) { select(0); }});
    views_[id] = card;
    if (isOut(id))
        putAway(card);
}

void BattleHand::putAway(SelectableCard& card)
{
    card.hideCooldownView();
    card.disable();
    card.removeEnterFrameListener(true);
}

void BattleHand::takeBack(SelectableCard& card)
{
    card.enable();
    card.setSelectable(true);
    card.showCooldownView();
    card.addEnterFrameListener();
}

void BattleHand::select(int cardId)
{
    if (SelectableCard* last = view(selected_); last && selected_ != cardId)
        last->deselected();
    selected_ = cardId;
    // Called once selected_ is set, so that the listener can read the new choice through
    // selected().
    callIfSet(onSelect_);
}

void BattleHand::deselect()
{
    if (selected_ != 0)
        select(0);
}

void BattleHand::update(const LiveBattle& battle)
{
    std::set<int> out;
    for (const int id : ids_) {
        const UserCard* card = mainPlayer.card(id);
        const bool isPlayed = std::ranges::any_of(
            battle.cards(), [id](const LiveBattle::PlayedCard& played) { return played.card.id == id; });
        // A card that the player no longer has counts as out too, and so do all his heroes once
        // one of them fights.
        if (isPlayed || !card || (card->isPlayersHero() && battle.hasHero(battle.playerId)))
            out.insert(id);
    }
    if (out == out_)
        return;
    // The new set must be in place before the loop, since isOut reads out_. A card in the former
    // set but not in the new one, as after a refused play, is taken back.
    const std::set<int> former = std::exchange(out_, std::move(out));
    for (const int id : ids_)
        if (SelectableCard* card = view(id); card && former.contains(id) != isOut(id))
            isOut(id) ? putAway(*card) : takeBack(*card);
    if (isOut(selected_))
        deselect();
}

std::optional<Point> BattleHand::placeOf(int cardId) const
{
    const SelectableCard* card = view(cardId);
    return card ? std::optional(card->localToContent()) : std::nullopt;
}

int BattleHand::strongest(bool isHero) const
{
    // The first match is the strongest only because of the order in which the constructor sorted
    // ids_.
    const auto found = std::ranges::find_if(ids_, [this, isHero](int id) {
        const UserCard* card = mainPlayer.card(id);
        return card && card->isPlayersHero() == isHero && !isOut(id);
    });
    return found == ids_.end() ? 0 : *found;
}

void BattleHand::holdInMiddle(int cardId)
{
    scroller_->isLocked = true;
    bringTo(cardId, contentBounds().centre().x);
}

void BattleHand::bringTo(int cardId, double contentX)
{
    const auto place = std::ranges::find(ids_, cardId);
    if (place == ids_.end())
        return;
    // With a pitch of 50, the tenth card has its centre at 9.5 * 50 = 475; to show it 200 from the
    // leading edge, the row scrolls to 275. The third, at 125, would need -75 and is held at 0.
    const double centre = (double(place - ids_.begin()) + 0.5) * pitch_;
    const double wanted = std::abs(contentX - Language.leadingEdge(scroller_->contentBounds()).x);
    scroller_->scrollTo(std::clamp(centre - wanted, 0.0, scroller_->maxOffset()), scrollTime);
}
