/*
 * Draws one combo as a fan of cards above its cost and two texts. The constructor lays out the
 * fixed parts, and setValue() fills them and rebuilds the cards, so one view can serve for many
 * combos in turn. An undiscovered combo gets blank cards, its hint, and a cost that is set but
 * hidden. highlightPotion() shows that cost for the tutorial, whatever the combo, until the next
 * setValue().
 */
#include "features/collection/ComboCardsView.h"

#include "core/Constants.h"
#include "core/Language.h"
#include "features/cards/CardView.h"
#include "features/cards/ComboSeal.h"
#include "model/Card.h"
#include "rules/Amounts.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/EffectsManager.h"
#include "ui/Exhibits.h"

namespace {

// Before the scale of the fan: at 1.2 a card appears 90 wide and 121.5 high.
constexpr Size cardSize{75, 101.25};
constexpr double fanScale = 1.2;
constexpr double margin = 10;
constexpr double textHeight = 78;

struct FanPlace {
    Point centre;
    double rotation;
};

// The inner pair comes first, so that two cards take just these places and four add the outer
// pair. An even count may therefore be 4 at most, and an odd one 3.
constexpr FanPlace evenFan[] = {{{-20, 0}, -5}, {{20, 0}, 5}, {{-57.5, 8}, -15}, {{57.5, 8}, 15}};
constexpr FanPlace oddFan[] = {{{-52.5, 8}, -15}, {{0, 0}, 0}, {{52.5, 8}, 15}};

std::string ruleText(ComboRule rule)
{
    // Indexed by the value of the rule, so the keys have to stay in the order of ComboRule.
    constexpr const char* keys[] = {"No Matter", "Same", "Different", "Max", "Sequential"};
    return Language[keys[int(rule)]];
}

std::string detailsOf(const CardCombo& combo)
{
    return Language.localizedString(
        "Description For Details",
        {{"level", ruleText(combo.level)}, {"fruit", ruleText(combo.fruit)}, {"power", ruleText(combo.power)}});
}

// Without its stars.
CardFace faceOf(const CardCombo::Sample& sample)
{
    const BaseCard* kind = Card.baseCardWithId(sample.base_card_id);
    // An id without a base card gives a default face, which still gets the power of the sample.
    CardFace face = kind ? CardFace(*kind) : CardFace();
    face.power = sample.power;
    face.rarity = 0;
    return face;
}

// It is stamped onto the card's lower left corner.
void addSeal(CardView& card, int benefit)
{
    constexpr char tag[] = "comboListView";
    const Point corner{-cardSize.width / 2, -cardSize.height / 2};
    // Starts at double size and fully transparent, then moves to 15 right of and 70 below the
    // card's upper left corner while it shrinks to 0.8. `settle` follows and brings it to full
    // size and opacity.
    auto& seal = card.add<ComboSeal>(corner + Point{40, 40}, benefit, 30);
    seal.setScale(2);
    seal.rotation = -45;
    seal.alpha = 0;
    const auto settle = [&seal, tag] {
        stage.moveTo(seal, {.time = 150, .scale = 1, .alpha = 1, .easing = Easing::inQuad, .tag = tag});
    };
    stage.moveTo(seal, {.time = 300,
                        .x = corner.x + 15,
                        .y = corner.y + 70,
                        .scale = 0.8,
                        .alpha = 0.7,
                        .easing = Easing::inBounce,
                        .tag = tag,
                        .onComplete = settle});
}

} // namespace

// Lays the view out from the bottom up: texts, cost, and the fan in what is left. For a size of
// 300 by 300 the text area begins at y 72, the cost stands at 58, and the fan at -56, which is 10
// above the middle between the top edge and the cost.
ComboCardsView::ComboCardsView(Size size)
    : BaseView("comboDetail"), textArea_{margin - size.width / 2, size.height / 2 - textHeight, size.width - 2 * margin,
                                         textHeight - 4}
{
    constexpr double costHeight = 28;
    constexpr double detailsHeight = 20;
    const double costY = textArea_.top() - costHeight / 2;
    cards_ = add<Group>({0, (costY - size.height / 2) / 2 - margin});
    cards_->setScale(fanScale);
    potionCostLabel_ = add<ZNGoldLabelView>({0, costY}, {.fontSize = 16,
                                                         .labelColor = Palette::darkBlueColor,
                                                         .image = "BattleItems/potion.png",
                                                         .imageSize = {14, 23},
                                                         .mode = Align::Start,
                                                         .id = "potionCost"});
    // There is no combo yet; setValue() decides whether the cost is seen.
    potionCostLabel_->isVisible = false;
    detailsDataLabel_ = add<Text>(
        {0, textArea_.top() + detailsHeight / 2},
        {.font = Font::Title, .color = Palette::greenColor, .maxWidth = textArea_.width, .id = "comboDetails"});
    comboExplanationLabel_ =
        add<Text>({0, textArea_.top() + detailsHeight}, {.color = Palette::darkBlueColor,
                                                         .width = textArea_.width,
                                                         .maxHeight = textArea_.height - detailsHeight,
                                                         .anchor = Anchor::top,
                                                         .id = "comboExplanation"});
}

void ComboCardsView::setValue(const CardCombo& combo, bool isDiscovered)
{
    comboExplanationLabel_->setText(isDiscovered ? combo.description : combo.unlockDescription);
    detailsDataLabel_->setText(isDiscovered ? detailsOf(combo) : "");
    // Set for an undiscovered combo too, since highlightPotion() may reveal the label without
    // setting a value.
    potionCostLabel_->setValue(timesRoundedUp(combo.cost, Constants.Combo_Cost_Modifier), Pace::AtOnce);
    potionCostLabel_->isVisible = isDiscovered;
    addCards(combo, isDiscovered);
}

// Meant to be called after setValue(), which gives the label its amount. The caller gets the ring
// and has to remove it; the label stays visible until setValue() runs again.
Ref<DisplayObject> ComboCardsView::highlightPotion()
{
    EffectsManager.sparkle(*this, 1400, textArea_, 100);
    potionCostLabel_->isVisible = true;
    exhibits.add(*potionCostLabel_);
    const Image& potion = *potionCostLabel_->icon;
    // The ring is a child of this view and not of the label, so the potion's position is converted
    // by way of content coordinates. A potion 14 wide gets a radius of 17.
    auto& ring = add<Circle>(contentToLocal(potion.localToContent()), {.radius = potion.width() / 2 + 10,
                                                                       .fill = Color::clear(),
                                                                       .stroke = Palette::regularRedColor,
                                                                       .strokeWidth = 2,
                                                                       .id = "potionRing"});
    exhibits.add(ring);
    ring.isVisible = false;
    // The timer hangs on the ring's own life, so a ring that is removed within the 1500 isn't
    // touched afterwards.
    stage.after(ring.life, 1500, [this, &ring] {
        ring.isVisible = true;
        stage.blink(ring, 3000);
    });
    return ring;
}

void ComboCardsView::addCards(const CardCombo& combo, bool isDiscovered)
{
    // The cards of the former combo go first, with their seals, which are children of the cards.
    cards_->removeChildren();
    for (int index = 0; index < combo.count; ++index) {
        const FanPlace place = combo.count % 2 == 0 ? evenFan[index] : oddFan[index];
        auto& card =
            cards_->add<CardView>(place.centre, {.size = CardSize::big,
                                                 .card = isDiscovered ? faceOf(combo.sample[index]) : CardFace(),
                                                 .isRevealed = true,
                                                 .cardHeight = cardSize.height,
                                                 .cardWidth = cardSize.width,
                                                 .id = concat("sample", index + 1)});
        card.rotation = place.rotation;
        // The fan lies from left to right.
        if (combo.count == 4 && index == 2)
            card.toBack();
        // With two, three or four cards the last one takes the rightmost place, so the seal is
        // stamped there. Blank cards get none, as it would give the bonus away.
        if (isDiscovered && index == combo.count - 1)
            addSeal(card, combo.benefit);
    }
}
