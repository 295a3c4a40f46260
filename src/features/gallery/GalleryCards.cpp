// The contact sheet of the cards. For a close look:
//
//     tools/shot GalleryCards sheet.png --size 2272x1280 --params '{"selectedTab": 2}'
#include "core/ServerTime.h"
#include "features/cards/CardCooldownView.h"
#include "features/cards/CardPackView.h"
#include "features/cards/HeroView.h"
#include "features/cards/SelectableCard.h"
#include "features/gallery/Gallery.h"
#include "features/gallery/GalleryScenes.h"
#include "model/Card.h"
#include "model/Player.h"
#include "ui/Screen.h"

using Gallery::say;

namespace {

// One for each of the frames that go by power.
constexpr std::int64_t tierPowers[] = {12,   85,    190,   420,   600,   990,   1500,  3200,
                                       9999, 14000, 25000, 33000, 47000, 52000, 66000, 4321000};

// The `number`th fruit of its series, at a level that it has.
CardFace fruit(FruitCategory series, int number, int level)
{
    // The countdown runs only for rows of the wanted series, because && stops before it for the
    // others. With number 2, two rows of the series are passed over and the third is taken. A
    // level outside the row's range is moved to its nearest end, so 99 means the highest one.
    for (const auto& [id, row] : Card.allFruits())
        if (row.category == series && number-- == 0)
            if (const BaseCard* card =
                    Card.baseCardFromFruitAndLevel(id, std::clamp(level, row.minLevel, row.maxLevel)))
                return *card;
    // Reached when the series has too few fruits, or when the chosen one has no card: by then the
    // countdown is below zero and matches no later row.
    return {};
}

// The tier, from 0 to 15, is also the fruit's place in the regular series. Levels climb slowly
// with it by whole division: tier 0 asks for 1, tier 8 for 4 and tier 15 for 7. The card's own
// power is then replaced by that of the table.
CardFace ofTier(int tier)
{
    CardFace face = fruit(FruitCategory::Regular, tier, 1 + tier * 7 / int(std::size(tierPowers)));
    face.power = tierPowers[tier];
    return face;
}

// Rows of cards, as large as the page allows. It is drawn when it is opened.
class Sheet final : public TabContentView {
public:
    explicit Sheet(void (*fill)(Sheet&)) : fill_(fill) {}

    void show() override
    {
        // Each opening starts from an empty group, so the page shows the player's cards as they
        // are now.
        rows_.remove();
        rows_ = add<Group>();
        newRow();
        // The cards are dressed up at the player's expense.
        const PlayerState player = mainPlayer;
        // The fill functions may change heroSet and the ServerSwitches part of mainPlayer freely,
        // since both are put back right after. A page that alters anything else there has to
        // restore it itself.
        fill_(*this);
        mainPlayer.heroSet = player.heroSet;
        // The cast limits the assignment to the base part, leaving the rest of mainPlayer alone.
        static_cast<ServerSwitches&>(mainPlayer) = player;

        // Shrinking comes first, because it changes the bounds by which the group is then centred.
        rows_->shrinkToFit(body.grown(-4).size());
        rows_->setPosition(body.centre() - rows_->bounds().centre());
    }

    // Starts below the lowest view so far, so the tallest card of a row decides where the next one
    // begins.
    void newRow() { next_ = {0, rows_->localBounds().bottom() + gap}; }

    template <class View = CardView>
    View& put(typename View::Options options)
    {
        // The size is known only once the view exists, so it is added first and moved afterwards.
        // Two views 80 wide get their centres at 40 and 127, with the gap of 7 between them.
        auto& view = rows_->add<View>({}, std::move(options));
        view.setPosition(next_ + Point{view.width() / 2, view.height() / 2});
        next_.x += view.width() + gap;
        return view;
    }

    CardView& putBig(const CardFace& card, double height)
    {
        return put({.size = CardSize::big,
                    .card = card,
                    .isRevealed = true,
                    .cardHeight = height,
                    .battleAnimationCard = true});
    }

private:
    static constexpr double gap = 7;

    void (*fill_)(Sheet&);
    Ref<Group> rows_;
    // The top left corner of the next view, in the coordinates of rows_ before shrinking.
    Point next_;
};

void fillSeries(Sheet& sheet)
{
    using enum FruitCategory;
    for (const CardFace& card :
         {fruit(Regular, 1, 3), fruit(Special, 3, 5), fruit(Monster, 1, 5), fruit(Crystal, 0, 8), fruit(Hero, 0, 12)})
        sheet.putBig(card, 250);
    sheet.newRow();
    for (const FruitCategory series : {Regular, Special, Monster, Crystal, Hero}) {
        sheet.put({.card = fruit(series, 2, 1)});
        sheet.put({.size = CardSize::small, .card = fruit(series, 3, 99)});
    }
    sheet.put({.size = CardSize::big, .card = CardFace::unknown(fruit(Regular, 4, 6).name, 6), .cardHeight = 133});
}

void fillFrames(Sheet& sheet)
{
    for (int tier = 0; tier < std::ssize(tierPowers); ++tier) {
        sheet.put({.card = ofTier(tier)});
        // Nine cards stand in the first row; the other seven and the two below make nine in the
        // second.
        if (tier == 8)
            sheet.newRow();
    }
    sheet.put({.card = fruit(FruitCategory::Crystal, 1, 4)});
    sheet.put({.card = fruit(FruitCategory::Hero, 3, 100)});
    sheet.newRow();
    for (int tier = 2; tier < std::ssize(tierPowers); ++tier)
        sheet.put({.size = CardSize::small, .card = ofTier(tier)});
}

// The card must be one of the player's, for the date is written to the player's own record. It is
// written before the cooldown view is asked for.
void putToRest(SelectableCard& view)
{
    mainPlayer.card(view.cardId())->setLastUsageDate(serverNow());
    view.showCooldownView();
}

// The player's own cards: plain, selected, greyed, resting, being cooled off, ringed.
void putStates(Sheet& sheet, CardView::Options card)
{
    using Change = void (*)(SelectableCard&);
    // Each entry is applied to a card of its own. Lambdas without captures turn into plain
    // function pointers, which is why putToRest can stand among them.
    const Change changes[] = {
        [](SelectableCard&) {},
        [](SelectableCard& view) { view.didSelect(); },
        [](SelectableCard& view) { view.disable(); },
        putToRest,
        [](SelectableCard& view) {
            putToRest(view);
            if (view.cooldownGroup)
                view.cooldownGroup->animateCooldown();
        },
        [](SelectableCard& view) { view.animateCardPowerLabel(true); },
    };
    // Walks through the owned cards in step with the changes. A player with four cards sees only
    // the first four states.
    auto owned = mainPlayer.cards.begin();
    for (const Change change : changes) {
        if (owned == mainPlayer.cards.end())
            return;
        card.cardId = owned++->first;
        change(sheet.put<SelectableCard>({.card = card}));
    }
}

void fillStates(Sheet& sheet)
{
    putStates(sheet, {});
    sheet.newRow();
    // Begins again at the first owned card, so the larger row shows the same cards as the one
    // above.
    putStates(sheet, {.size = CardSize::big, .cardHeight = 85});
    sheet.put<SelectableCard>({.card = {.size = CardSize::small, .card = ofTier(3)}, .selected = true});
    sheet.put({.size = CardSize::small, .card = ofTier(6)}).disable();
    sheet.newRow();
    for (const CardFace& card : {CardFace::slot(), ofTier(9), ofTier(15)})
        sheet.put({.size = CardSize::big,
                   .card = card,
                   .isRevealed = true,
                   .cardHeight = 110,
                   .createObjectForLiveBattle = true});
    std::vector<CardFace> pack{fruit(FruitCategory::Hero, 1, 8)};
    // Tops the pack up to four. With fewer than three owned cards it stays smaller.
    for (const auto& [id, card] : mainPlayer.cards)
        if (pack.size() < 4)
            pack.emplace_back(card);
    sheet.put<CardPackView>({.cards = pack, .cardHeight = 95});
    sheet.put<CardPackView>({.cards = {pack.rbegin(), pack.rend()}, .cardHeight = 95});
}

void fillHeroes(Sheet& sheet)
{
    const std::vector<WornItem> outfits[] = {{{4}, {9}, {1}, {2}}, {{5}, {3}}, {{8}, {7}, {6}}, {}};
    std::vector<CardFace> heroes;
    for (const auto& items : outfits) {
        // The size is read before the new hero is added, so the heroes are numbered 0 to 3 and ask
        // for the levels 5, 25, 45 and 65.
        heroes.push_back(fruit(FruitCategory::Hero, int(heroes.size()), 5 + 20 * int(heroes.size())));
        // The outfit is put on before the card is made. A hero missing from the set gets an entry
        // here, which show() takes away again.
        mainPlayer.heroSet[heroes.back().baseId].items = items;
        sheet.putBig(heroes.back(), 250);
    }
    sheet.put({.size = CardSize::big, .card = heroes[2], .cardHeight = 250, .isObjectForCollection = true});
    sheet.newRow();
    for (const CardFace& hero : heroes)
        sheet.put({.card = hero});
    sheet.put({.size = CardSize::small, .card = heroes[0]});
    // The state's number picks the hero, so these states must stay within the four heroes made
    // above.
    for (const HeroState state : {HeroState::none, HeroState::locked, HeroState::ticked})
        sheet
            .put<HeroView>(
                {.id = heroes[int(state)].baseId, .size = {133, 133}, .rigCharacter = true, .heroState = state})
            .addListenerToHero();
}

void fillNewArt(Sheet& sheet)
{
    mainPlayer.newCards = mainPlayer.showNewCards = true;
    for (const CardFace& card :
         {ofTier(1), ofTier(7), fruit(FruitCategory::Monster, 0, 2), fruit(FruitCategory::Hero, 0, 1)})
        sheet.putBig(card, 200);
    sheet.put({.size = CardSize::small, .card = ofTier(0), .battleAnimationCard = true});
    sheet.newRow();
    putStates(sheet, {.battleAnimationCard = true});
}

class GalleryCards final : public Screen {
    void create(const SceneParams&) override
    {
        addTabBar({.previousScene = GalleryParams::scenePath});
        bar->addTab<Sheet>({say("Series", "سری‌ها")}, fillSeries);
        bar->addTab<Sheet>({say("Frames", "قاب‌ها")}, fillFrames);
        bar->addTab<Sheet>({say("States", "حالت‌ها")}, fillStates);
        bar->addTab<Sheet>({say("Heroes", "قهرمان‌ها")}, fillHeroes);
        bar->addTab<Sheet>({say("New art", "طرح تازه")}, fillNewArt);
        // This page comes from another file and stands after the sheets.
        Gallery::addLiveBattlePage(*bar);
    }

    void show(Phase phase, const SceneParams& params) override
    {
        // A sheet draws itself when its tab is opened, so the tab is chosen only once the scene
        // has been shown.
        if (phase == Phase::Did)
            bar->selectButtonWithId(params.as<GalleryCardsParams>().selectedTab);
    }
};

} // namespace

std::unique_ptr<Scene> makeGalleryCards()
{
    return std::make_unique<GalleryCards>();
}
