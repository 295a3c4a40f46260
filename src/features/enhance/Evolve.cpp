/*
 * Merges two free cards of one kind into a stronger one. The row offers all free cards of the
 * shown card's kind, and the side panel holds the chosen pair with its new power and cost. Taps in
 * the row and on the slots change chosen_, and showChoice then sorts it and brings the row, the
 * slots, the figures and the button in line with it. The button's press checks the cards, the deck
 * and the price, sends the request and, on success, opens the animation.
 */
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/cards/CardSlots.h"
#include "features/cards/SelectableCard.h"
#include "features/enhance/AnimationScenes.h"
#include "features/enhance/ImprovementScreen.h"
#include "features/navigation/CardScenes.h"
#include "features/navigation/CurrencyCheck.h"
#include "features/tutorial/TutorialHosts.h"
#include "model/CardUtils.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "rules/CardPowers.h"
#include "scene/SceneManager.h"
#include "scene/TableView.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/Exhibits.h"
#include "ui/FigureRow.h"
#include "ui/SideColumn.h"

namespace {

constexpr int helpId = 24;
constexpr int pairSize = 2;
constexpr double panelWidth = 145;
constexpr double cardPitch = 185;
constexpr double margin = 6;

std::vector<int> freeCardsOfKind(int baseId)
{
    auto ids = CardUtils::freeCards(mainPlayer.cards);
    // The ids come from the player's own cards, so the lookup finds a card for each of them.
    std::erase_if(ids, [baseId](int id) { return mainPlayer.card(id)->baseId != baseId; });
    return ids;
}

// Merges two cards of a kind into one of the next level: all twins in a row, and beside them the chosen pair.
class Evolve final : public ImprovementScreen {
    void create(const SceneParams&) override
    {
        const Rect room = addNavigationBar({.title = Language["Evolve"], .helpId = helpId});
        addChatButton([this] { return !isTutorial(); });
        tutorialHosts.host(*this);

        const bool isReversed = Language.isLanguageRightToLeft();
        // The row fills the room beside the panel, and its centre moves by half the panel's width.
        // In a room 480 wide it is 335 wide, centred at -72.5, and ends at 95, where the panel
        // begins.
        row_ = content->add<TableView>({Language.mirrorX(-panelWidth / 2), 0},
                                       {.size = {room.width - panelWidth, room.height},
                                        .axis = Axis::Horizontal,
                                        .isReversed = isReversed,
                                        .rowLength = cardPitch,
                                        .startMargin = isReversed ? 3 : chatButtonRoom,
                                        .endMargin = 3,
                                        .onRowRender = [this](Group& place, int index) { addTwin(place, index); },
                                        .id = "twins"});
        fillPanel(content->add<SideColumn>({Language.mirrorX(room.right() - panelWidth / 2), 0},
                                           Size{panelWidth, room.height}));
    }

    void fillPanel(Group& panel)
    {
        constexpr double width = panelWidth - 2 * margin;
        panel.add<Text>({0, -106}, {.text = Language["Evolve card select title"],
                                    .size = 12,
                                    .color = Palette::darkBlueColor,
                                    .width = width,
                                    .maxHeight = 40});
        // A tap on a filled slot takes the card back out, by the same path as a second tap on it
        // in the row.
        slots_ = panel.add<CardSlots>({0, 32}, {.count = pairSize,
                                                .columns = pairSize,
                                                .isReversed = Language.isLanguageRightToLeft(),
                                                .onCardTap = [this](int id) { cardDeselected(id); }});
        const auto addFigure = [&panel](double y, const char* caption, const char* id) -> FigureRow& {
            return panel.add<FigureRow>(
                {0, y},
                {.size = {width, 28}, .caption = Language[caption] + ":", .fill = Palette::whiteColor, .id = id});
        };
        newPower_ = addFigure(-68, "New power", "newPower");
        cost_ = addFigure(-36, "Cost", "cost");
        evolveButton_ = panel.add<ZNButtonView>({0, 102}, {.imageName = "Buttons/GV-gui.png",
                                                           .size = {panelWidth - 2 * chatButtonRoom, 34},
                                                           .label = Language["Evolve"],
                                                           .fontSize = 14,
                                                           .onRelease = [this] { didPressEvolve(); },
                                                           .id = "evolveButton"});
        exhibits.add(*evolveButton_);
    }

    Visit readVisit(const SceneParams& params) const override
    {
        const auto visit = params.as<EvolveParams>();
        return {visit.evolveCard, visit.previousScene, visit.isTutorial};
    }

    void showCard(bool isNewVisit) override
    {
        // The chosen pair and the scroll position survive a return to the screen as long as the
        // same twins are free. Otherwise both start over, as chosen_ might name a card that is
        // gone or at work.
        if (isNewVisit || freeCardsOfKind(card().baseId) != twins_)
            setupCardScrollers();
        showChoice();
    }

    void setupCardScrollers()
    {
        // The ids are replaced and the choice emptied before the row learns its new count, because
        // addTwin reads both.
        twins_ = freeCardsOfKind(card().baseId);
        chosen_.clear();
        row_->setRowCount(int(twins_.size()));
        row_->scrollTo(0);
    }

    void addTwin(Group& place, int index)
    {
        const int cardId = twins_[index];
        // The mark is taken from chosen_ whenever the place is drawn, so the row needs no record
        // of its own.
        place.add<SelectableCard>({}, {.card = bigCard(cardId),
                                       .selected = std::ranges::count(chosen_, cardId) > 0,
                                       .cardSelected = [this](int id) { cardSelected(id); },
                                       .cardDeselected = [this](int id) { cardDeselected(id); }});
    }

    // A third card takes the place of the weaker of the two.
    void cardSelected(int cardId)
    {
        // The last one is the weaker, because showChoice leaves the pair sorted. With 90 and 50
        // chosen, picking 70 drops the 50; picking 40 after that drops the 70 and leaves 90 and
        // 40.
        if (chosen_.size() == pairSize)
            chosen_.pop_back();
        chosen_.push_back(cardId);
        showChoice();
    }

    void cardDeselected(int cardId)
    {
        std::erase(chosen_, cardId);
        showChoice();
    }

    void showChoice()
    {
        // Sorting comes first: the slots, the power below and the next cardSelected all count on
        // the stronger card being in front.
        chosen_ = CardUtils::sortCardKeysWithPower(chosen_);
        // Needed for the cards that were not tapped themselves, such as one pushed out by a third
        // or taken out by its slot.
        row_->reloadData();
        slots_->show(chosen_, pairSize);

        const bool isPair = chosen_.size() == pairSize;
        // With fewer than two cards there is no second element to read, so the power is shown as
        // 0.
        const auto power =
            isPair ? mainPlayer.card(chosen_[0])->evolutionPowerWithCard(mainPlayer.card(chosen_[1])) : 0;
        newPower_->value->setText(Language.mediumAmount(power));
        cost_->value->setText(Language.mediumAmount(card().evolutionCostWithCard(chosen_)));
        setButtonEnabled(*evolveButton_, isPair);
    }

    void didPressEvolve()
    {
        allowLeaving();
        // Relies on chosen_ holding two ids, the state in which showChoice enables the button.
        // Either card may still have gone since it was chosen; then the screen starts over as for
        // a new visit.
        const UserCard* first = mainPlayer.card(chosen_[0]);
        const UserCard* second = mainPlayer.card(chosen_[1]);
        if (!first || !second)
            return showCard(true);
        // Two go, and one comes.
        if (std::ssize(CardUtils::freeCards(mainPlayer.cards)) - 1 < CardPowers::deckSize)
            return showSimpleDialog("Evolve", "You've selected too many cards. You need to keep at least four of your "
                                              "cards otherwise you won't be able to go to battles and quests!");
        // Comes after the check of the deck, so a merger that would leave too few cards is turned
        // down before money comes into it.
        if (!checkPlayerCurrency(first->evolutionCostWithCard(chosen_)))
            return;

        const auto busy = activityIndicator.hold(Language["Evolve"]);
        // Both cards are copied now, because they are used up by the time the result arrives and
        // the pointers may no longer hold. The busy hold travels along and lasts as long as this
        // handler does.
        const auto animate = [this, busy, card1 = *first, card2 = *second](const UserCard& result) {
            endLesson();
            scenes.gotoScene(EvolveAnimationParams{card1, card2, result});
        };
        first->evolveWithCard(*second, shown.guard(animate), tellOfFailure("Evolve"));
    }

    // The id behind each place in the row, also compared in showCard to see whether the offer has
    // changed.
    std::vector<int> twins_;
    // The stronger first.
    std::vector<int> chosen_;

    Ref<TableView> row_;
    Ref<CardSlots> slots_;
    Ref<FigureRow> newPower_;
    Ref<FigureRow> cost_;
    Ref<ZNButtonView> evolveButton_;
};

} // namespace

std::unique_ptr<Scene> makeEvolve()
{
    return std::make_unique<Evolve>();
}

// The first card that has a twin.
SceneParams sampleEvolve()
{
    // Counts free cards, so a pair with one card at work is passed by unless a further twin is
    // free.
    for (const auto& [id, card] : mainPlayer.cards)
        if (freeCardsOfKind(card.baseId).size() >= pairSize)
            return EvolveParams{.evolveCard = id};
    return EvolveParams{};
}
