/*
 * Shows the fruits in a list and the cards of the chosen one in a gallery beside it. On arrival
 * the collection is fetched into mainPlayer, from which showFruits() fills the list and chooses
 * the first row. Each choice calls showGallery(), which turns the fruit into slots and builds
 * their cards anew. The list reports only a row index, so fruits_ has to keep the order of the
 * rows.
 */
#include "core/Dialogs.h"
#include "core/FileNames.h"
#include "core/Language.h"
#include "features/cards/CardView.h"
#include "features/collection/CardCollection.h"
#include "features/navigation/CardScenes.h"
#include "model/Card.h"
#include "model/Player.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/Screen.h"
#include "ui/SideList.h"

namespace {

constexpr int helpId = 23;
// A fruit with more levels is shown by one card.
constexpr int mostSlots = 7;
constexpr double cardGap = 5;

// A fruit with a maximum level of 7 still gets a card for each level; from 8 on it gets a single
// one.
bool hasOneSlot(const Fruit& fruit)
{
    return fruit.maxLevel > mostSlots;
}

// In the order of the collection.
std::vector<const BaseCard*> seenCardsOf(const Fruit& fruit)
{
    std::vector<const BaseCard*> seen;
    // Ids without a base card are passed over, so the result may be shorter than the player's
    // collection.
    for (const int id : mainPlayer.collection)
        if (const BaseCard* card = Card.baseCardWithId(id); card && card->fruitId == fruit.id)
            seen.push_back(card);
    return seen;
}

// Cuts the name at the first place where the card's level number stands and trims the rest: "Apple
// 3" of rarity 3 becomes "Apple". A name without the number stays whole, as substr then gets npos.
CardFace withoutLevel(const BaseCard& card)
{
    CardFace face = card;
    face.rarity = 0;
    face.name = trimmed(card.name.substr(0, card.name.find(Language.adjustNumber(card.rarity))));
    return face;
}

// A card for each level: the real one if the player has seen it, or else a question mark.
std::vector<CardFace> slotsOf(const Fruit& fruit)
{
    const auto seen = seenCardsOf(fruit);
    // The last seen card stands for the whole fruit, in the order of the collection, which need
    // not be the highest level.
    if (hasOneSlot(fruit))
        return {seen.empty() ? CardFace::unknown(fruit.name, 0) : withoutLevel(*seen.back())};

    std::vector<CardFace> slots;
    // Begins at 1 even if the minimum is lower. Levels 2 to 4 give three slots, so a slot's index
    // is not its level.
    for (int level = std::max(1, fruit.minLevel); level <= fruit.maxLevel; ++level) {
        const auto card = std::ranges::find(seen, level, &BaseCard::rarity);
        slots.push_back(card != seen.end() ? CardFace(**card)
                                           : CardFace::unknown(fruit.name + " " + Language.adjustNumber(level), level));
    }
    return slots;
}

// All fruits, and beside them the cards of the chosen one, as far as the player has seen them.
class Collection final : public Screen {
    void create(const SceneParams&) override
    {
        const Rect body = addNavigationBar(
            {.title = Language["Collection"], .helpId = helpId, .previousScene = CardsParams::scenePath});
        addChatButton();
        const auto onChoose = [this](int index) { showGallery(fruits_[index]); };
        list_ = content->add<SideList>({}, {.body = body, .onChoose = onChoose, .id = "fruits"});
    }

    void show(Phase phase, const SceneParams&) override
    {
        // Coming back keeps the list and the chosen row. If the first fetch brought nothing,
        // fruits_ is still empty and it is tried again.
        if (phase != Phase::Did || (isReturn() && !fruits_.empty()))
            return;
        // Only the display is guarded by `shown`. The fetched ids are stored in mainPlayer even if
        // the player has left the screen meanwhile.
        const auto take = [then = shown.guard([this] { showFruits(); }),
                           busy = activityIndicator.hold(Language["Fetching Collection"])](std::vector<int> baseIds) {
            mainPlayer.collection = std::move(baseIds);
            then();
        };
        getCardCollection(take, shown.guard(showFailure("Collection")));
    }

    void showFruits()
    {
        fruits_.clear();
        // Needs the new collection in mainPlayer, for the icons below depend on it: a fruit
        // without a seen card gets the missing image.
        for (const auto& [id, fruit] : Card.allFruits())
            fruits_.push_back(fruit);
        // Sorted before the rows are built, so that both have one order. Fruits of the same name
        // keep the order they had.
        std::ranges::stable_sort(fruits_, {}, &Fruit::name);

        std::vector<SideList::Row> rows;
        for (const Fruit& fruit : fruits_)
            rows.push_back({.name = fruit.name,
                            .icon = seenCardsOf(fruit).empty() ? Path_MissingImage : "Cards/" + fruit.smallImage});
        list_->showRows(std::move(rows));
        list_->table->scrollTo(0);
        list_->choose(0);
    }

    void showGallery(const Fruit& fruit)
    {
        // The former gallery goes first, or its cards would stay beneath the new ones.
        gallery_.remove();
        gallery_ = content->add<Group>(list_->rest().centre());
        const auto slots = slotsOf(fruit);
        // A single card stands in the middle of the free area and needs no scroller.
        if (hasOneSlot(fruit)) {
            addCard(*gallery_, slots.front(), 0);
            return;
        }

        auto& scroller = gallery_->add<ScrollView>({}, {.size = list_->rest().size(),
                                                        .axis = Axis::Horizontal,
                                                        .isReversed = Language.isLanguageRightToLeft(),
                                                        .endMargin = 20,
                                                        .id = "gallery"});
        for (int index = 0; index < std::ssize(slots); ++index) {
            CardView& card = addCard(scroller.content, slots[index], index);
            // Each card follows a gap of 5: with cards 100 wide the centres are at 55, 160 and
            // 265. mirrorX turns this round for languages written from right to left, in step with
            // the reversed scroller.
            const double start = cardGap + index * (card.width() + cardGap);
            card.setPosition({Language.mirrorX(start + card.width() / 2), scroller.height() / 2});
        }
    }

    static CardView& addCard(Group& group, const CardFace& face, int index)
    {
        return group.add<CardView>({}, {.size = CardSize::big,
                                        .card = face,
                                        .fontSize = 13,
                                        .isObjectForCollection = true,
                                        .shortPower = false,
                                        .id = concat("slot", index + 1)});
    }

    // In the order of the rows.
    std::vector<Fruit> fruits_;
    Ref<SideList> list_;
    Ref<Group> gallery_;
};

} // namespace

std::unique_ptr<Scene> makeCollection()
{
    return std::make_unique<Collection>();
}
