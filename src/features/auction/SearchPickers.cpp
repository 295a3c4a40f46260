/*
 * Two overlays let the player narrow an auction search: one by fruit and level, the other by
 * series, level and order of price. Both build on LevelPicker, whose choose() is the one place
 * that changes kind_ and level_ and then redraws the two lists. create() has to call addLists()
 * before the first choose(), since that works on both lists. A tap on a level goes straight to
 * choose(), while a tap on a kind goes through didPressKind(), where each picker decides which
 * level follows. Accepting hides the overlay and hands the choice to onSelect.
 */
#include "core/CachedImageView.h"
#include "core/FileNames.h"
#include "core/Language.h"
#include "features/auction/AuctionScenes.h"
#include "features/cards/CardView.h"
#include "model/Card.h"
#include "model/Player.h"
#include "ui/FormOverlay.h"

namespace {

constexpr double boxWidth = 380;
constexpr double fruitListHeight = 186;
constexpr double seriesListHeight = 148;
// Four levels are shown whole, and the tips of the fifth say that there are more.
constexpr double seriesLevelHeight = 31;
constexpr double listGap = 10;
constexpr double rowHeight = 42;
constexpr double iconSide = 34;
constexpr double tickSide = 20;
// Levels above this share its star image.
constexpr int mostStars = 8;

// The base of both pickers: kinds of card in one list, and beside it the levels of the chosen kind.
class LevelPicker : public FormOverlay {
protected:
    // The default range is empty on purpose of the count in showLevels(): 0 - 1 + 1 gives no rows
    // for a kind whose levels were never filled in.
    struct Kind {
        std::string name{};
        // None if empty.
        std::string picture{};
        int minLevel = 1;
        int maxLevel = 0;
    };

    void addLists(Form& form, std::vector<Kind> kinds, double height, double kindHeight, double levelHeight)
    {
        // Stored before any row is drawn, because addKind() and choose() read it. Only the kinds
        // are shown here; the levels wait for the first choose().
        kinds_ = std::move(kinds);
        // A row 350 wide gives two lists of 170 with the gap of 10 between them, centred 90 to
        // either side of the middle. mirrorX() swaps the sides where the language needs it.
        const double width = (form.rowWidth() - listGap) / 2;
        Group& row = form.addRow(height);
        const auto addList = [&](int side, double rowHeight, const char* name, auto press) {
            return Ref(
                row.add<ListBox>({Language.mirrorX(side * (width + listGap) / 2), 0},
                                 {.size = {width, height}, .rowHeight = rowHeight, .onRowTap = press, .id = name}));
        };
        kindList_ = addList(-1, kindHeight, "kinds", [this](int index) { didPressKind(index); });
        // Row 0 stands for the kind's first level, not for level 1. Before the first choose()
        // kind_ is -1, but then this list has no rows to tap.
        levelList_ =
            addList(1, levelHeight, "levels", [this](int index) { choose(kind_, kinds_[kind_].minLevel + index); });
        kindList_->showRows(int(kinds_.size()),
                            [this](Group& row, const Rect& room, int index) { addKind(row, room, index); });
    }

    // A level that the kind lacks gives way to its first.
    void choose(int kind, std::optional<int> level)
    {
        // kind_ starts at -1, so the first call counts as a change and fills the list of levels.
        const bool isOther = std::exchange(kind_, kind) != kind;
        const auto& [name, picture, minLevel, maxLevel] = kinds_[kind];
        // With levels 1 to 5, 3 stays 3 and 7 becomes 1. An empty level stays empty and means that
        // the player has yet to choose.
        level_ = level && (level < minLevel || level > maxLevel) ? minLevel : level;
        kindList_->table->reloadData();
        // Another kind can have other levels, so its rows are set up anew. Within the same kind a
        // reload is enough to move the tick.
        if (isOther)
            showLevels();
        else
            levelList_->table->reloadData();
    }

    // Brings the choice into sight.
    void scrollToChoice()
    {
        kindList_->table->scrollToRow(kind_);
        // Turns the level back into a row: level 5 of a kind that starts at 3 is row 2.
        if (level_)
            levelList_->table->scrollToRow(*level_ - kinds_[kind_].minLevel);
    }

    // Must call choose() if the tap is to change anything; the base does nothing by itself.
    virtual void didPressKind(int index) = 0;

    const std::vector<Kind>& kinds() const { return kinds_; }
    int kind() const { return kind_; }
    std::optional<int> level() const { return level_; }

private:
    void showLevels()
    {
        const Kind& kind = kinds_[kind_];
        // Levels 3 to 7 make 7 - 3 + 1 = 5 rows. The first level is copied into the callback,
        // whereas level_ is read at each drawing, which is why a reload moves the tick.
        levelList_->showRows(
            kind.maxLevel - kind.minLevel + 1, [this, first = kind.minLevel](Group& row, const Rect& room, int index) {
                const int level = first + index;
                row.id = concat("level", level);
                auto& stars = row.add<Image>(Language.leadingEdge(room),
                                             CardView::getStarImage(std::min(level, mostStars), CardSize::big));
                stars.anchor = Language.leadingAnchor();
                // An empty level_ equals no number, so no row has a tick until a level is chosen.
                addTick(row, room, level == level_);
            });
    }

    void addKind(Group& row, const Rect& room, int index) const
    {
        const Kind& kind = kinds_[index];
        row.id = concat("kind", index);
        // Where the name begins: 38 in after a picture, 0 without one. In a room of 170 the name
        // then gets 170 - 38 - 20 - 2 = 110, which keeps it clear of the tick.
        double start = 0;
        if (!kind.picture.empty()) {
            row.add<CachedImageView>(
                Language.leadingEdge(room),
                {.name = kind.picture, .size = {iconSide, iconSide}, .anchor = Language.leadingAnchor()});
            start = iconSide + 4;
        }
        row.add<Text>(Language.leadingEdge(room) + Point{Language.mirrorX(start), 0},
                      {.text = kind.name,
                       .size = 12,
                       .color = Palette::darkBlueColor,
                       .maxWidth = room.width - start - tickSide - 2,
                       .anchor = Language.leadingAnchor()});
        addTick(row, room, index == kind_);
    }

    static void addTick(Group& row, const Rect& room, bool isChosen)
    {
        if (isChosen)
            row.add<Image>(Language.trailingEdge(room), {.name = "General/GV-tick.png",
                                                         .size = {tickSide, tickSide},
                                                         .anchor = Language.trailingAnchor(),
                                                         .id = "tick"});
    }

    std::vector<Kind> kinds_;
    // The row of the chosen kind, or -1 before the first choose(). It must not index kinds_ until
    // then.
    int kind_ = -1;
    std::optional<int> level_;
    Ref<ListBox> kindList_;
    Ref<ListBox> levelList_;
};

// ---- By fruit and level.

class CardSelectOverlayClass final : public LevelPicker {
    void create(const SceneParams& params) override
    {
        // Kept as a member because accept() needs the callback after create() has returned.
        params_ = params.as<CardSelectParams>();
        for (const auto& [id, fruit] : Card.allFruits())
            if (fruit.category != FruitCategory::Crystal && fruit.category != FruitCategory::Hero)
                fruits_.push_back(fruit);
        // Sorted before the rows are made, as a row's index is also the index into fruits_.
        std::ranges::stable_sort(fruits_, {}, &Fruit::name);

        Form& form = addBox({.title = Language["Select Card"], .width = boxWidth, .closesBeside = true});
        addLists(form, fruitRows(), fruitListHeight, rowHeight, rowHeight);
        form.addButton({.label = params_.buttonText.empty() ? Language["Accept"] : params_.buttonText,
                        .onRelease = [this] { accept(); },
                        .id = "accept"});
        choosePreselected();
    }

    std::vector<Kind> fruitRows() const
    {
        // Collects the fruits of which the player has a card at any level. Ids without a base card
        // are skipped, and fruits outside the set get the placeholder picture.
        std::set<int> seen;
        for (const int id : mainPlayer.collection)
            if (const BaseCard* card = Card.baseCardWithId(id))
                seen.insert(card->fruitId);
        std::vector<Kind> rows;
        for (const Fruit& fruit : fruits_)
            rows.push_back({.name = fruit.name,
                            .picture = seen.contains(fruit.id) ? "Cards/" + fruit.smallImage : Path_MissingImage,
                            .minLevel = fruit.minLevel,
                            .maxLevel = fruit.maxLevel});
        return rows;
    }

    void choosePreselected()
    {
        // Without fruits nothing is chosen, so level() stays empty and accept() complains.
        if (fruits_.empty())
            return;
        // The first fruit is chosen up front as the fallback: each return below leaves it
        // standing, be it for no preselection, an unknown card or a fruit that isn't listed.
        choose(0, fruits_.front().minLevel);
        if (params_.preSelectedCardId == 0)
            return;
        const BaseCard* card = Card.baseCardWithId(params_.preSelectedCardId);
        const auto found = card ? std::ranges::find(fruits_, card->fruitId, &Fruit::id) : fruits_.end();
        if (found == fruits_.end())
            return;
        // The card's rarity serves as its level here.
        choose(int(found - fruits_.begin()), card->rarity);
        scrollToChoice();
    }

    // The levels of another fruit are for the player to choose from.
    void didPressKind(int index) override
    {
        // Another fruit clears the level, so accept() asks for one. A tap on the fruit already
        // chosen is ignored and keeps the level.
        if (index != kind())
            choose(index, {});
    }

    void accept()
    {
        // The level is tested first, because kind() may still be -1 when there is none. A missing
        // level and a missing card end in the same complaint, and the overlay stays open.
        const BaseCard* card = level() ? Card.baseCardFromFruitAndLevel(fruits_[kind()].id, *level()) : nullptr;
        if (!card)
            return complain("Card Selection", "You need to select a fruit and the level of that fruit.");
        hideWithAnimation();
        callIfSet(params_.onSelect, card->id);
    }

    CardSelectParams params_;
    // In the order of the rows.
    std::vector<Fruit> fruits_;
};

// ---- By series, level and price.

class AuctionSearchByPriceOverlayClass final : public LevelPicker {
    void create(const SceneParams& params) override
    {
        const auto [onSelect, search] = params.as<AuctionSearchByPriceParams>();
        Form& form = addBox({.title = Language["Select Card"], .width = boxWidth, .closesBeside = true});
        // The three series share the height less 4, (148 - 4) / 3 = 48 each, and so fit without
        // scrolling.
        addLists(form, seriesRows(), seriesListHeight, (seriesListHeight - 4) / 3, seriesLevelHeight);
        RadioButtons& order = form.addChoice({.labels = {Language["Highest Price"], Language["Lowest Price"]},
                                              .selected = search.isHighestFirst ? 0 : 1});
        // onSelect is copied, since it is local to create(). The radio buttons belong to the form
        // and are read only at the press, so the order chosen last counts.
        const auto accept = [this, onSelect, &order] {
            hideWithAnimation();
            callIfSet(onSelect, AuctionSearch{.by = AuctionSearch::By::Price,
                                              .category = FruitCategory(kind()),
                                              .level = level().value(),
                                              .isHighestFirst = order.selected() == 0});
        };
        form.addButton({.label = Language["Select Card"], .onRelease = accept, .id = "accept"});
        // The category doubles as the row index, so it has to be one of the three series listed.
        choose(int(search.category), search.level);
        scrollToChoice();
    }

    // In the order of `FruitCategory`.
    static std::vector<Kind> seriesRows()
    {
        std::vector<Kind> rows{{.name = Language["Common Cards"]},
                               {.name = Language["Christmas Cards"]},
                               {.name = Language["Monster Cards"]}};
        // All fruits of a series have the same levels.
        for (const auto& [id, fruit] : Card.allFruits()) {
            // As an unsigned number, one comparison keeps out every category beyond the three
            // rows. A series without fruits keeps its empty range and shows no levels.
            if (const auto series = size_t(fruit.category); series < rows.size()) {
                rows[series].minLevel = fruit.minLevel;
                rows[series].maxLevel = fruit.maxLevel;
            }
        }
        return rows;
    }

    // Unlike in the fruit picker, a level is chosen at once, and a tap on the series already
    // chosen goes back to its first level.
    void didPressKind(int index) override { choose(index, kinds()[index].minLevel); }
};

} // namespace

std::unique_ptr<Scene> makeCardSelectOverlay()
{
    return std::make_unique<CardSelectOverlayClass>();
}

std::unique_ptr<Scene> makeAuctionSearchByPriceOverlay()
{
    return std::make_unique<AuctionSearchByPriceOverlayClass>();
}
