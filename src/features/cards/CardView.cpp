/*
 * Draws a card from a layout that is chosen by its size, its use and the art the player sees. The
 * constructor settles the layout, the box and the card's data, and then adds frame, picture, texts
 * and rank from back to front. `place` and `unit` turn the layout's measures into those of the
 * box, so the drawing code works at whatever size. Parts that a layout or a card lacks are left
 * out, and the methods that later move, hide or ring a part do nothing if it is missing.
 */
#include "features/cards/CardView.h"

#include "base/Strings.h"
#include "core/CachedImageView.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "core/Toolbox.h"
#include "data/GameData.h"
#include "features/cards/CardLayout.h"
#include "features/cards/HeroView.h"
#include "model/Card.h"
#include "model/Player.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/Exhibits.h"

namespace {

constexpr char unknownPicture[] = "Cards/Unknown.jpg";
// What a big card of the usual height leaves free of the screen's.
constexpr double bigCardMargin = 70;
// Height by width.
constexpr double classicProportion = 1.343434;
constexpr double newProportion = 1.116071;
constexpr double mediumGap = 7;
constexpr int powerCountTime = 360;

constexpr int ringPeriod = 3000;
constexpr double ringMargin = 3;
constexpr int joltTime = 120;

constexpr Color shadowColor = Color::hex(0x2a1408).withAlpha(0.3);
constexpr Color slotColor = Color::hex(0x4a4258);
constexpr Color veilColor = Color::hex(0x55535c).withAlpha(0.6);

// The live battle has one layout, whatever the size. Cards of a collection keep the classic art
// even when the player sees the new one.
const CardLayout& layoutFor(const CardView::Options& options)
{
    if (options.createObjectForLiveBattle)
        return CardLayouts::liveBattle;
    const bool isNew = !options.isObjectForCollection && CardView::showNewSeriesOfCards(options.battleAnimationCard);
    switch (options.size) {
    case CardSize::big: return isNew ? CardLayouts::newBig : CardLayouts::big;
    case CardSize::small: return isNew ? CardLayouts::newSmall : CardLayouts::small;
    case CardSize::medium: break;
    }
    return isNew ? CardLayouts::newMedium : CardLayouts::medium;
}

} // namespace

// `layout` reads `options` before `options_` takes it over, and `chooseSize` needs them both. The
// fields therefore have to be declared in this order, since that is the order in which they are
// set.
CardView::CardView(Options options)
    : BaseView(options.id.empty() ? concat("card", options.cardId) : options.id), layout(layoutFor(options)),
      options_(std::move(options)), box_(chooseSize())
{
    // For a card of the player's, his present data replaces what was passed. Another's big card is
    // shown as the player may see it, unless it is revealed.
    if (const UserCard* owned = mainPlayer.card(cardId()))
        options_.card = *owned;
    else if (options_.size == CardSize::big && !options_.isRevealed)
        options_.card = card().asSeenByPlayer();
    // Added first, so that it lies beneath everything else.
    if (layout.isNewArt)
        add<Shape>(Point{1, 2.5} * unit(), {.size = box_, .radius = layout.corner * unit(), .fill = shadowColor});
    auto& frame =
        add<Image>({}, {.name = concat("CardView/", layout.family, "/", card().tier(), ".card.png"), .size = box_});
    addPicture();
    const Rect picture = place(layout.picture);
    shade = add<Shape>(picture.centre(),
                       {.size = picture.size(), .radius = layout.corner * unit() * 0.6, .fill = Color::clear()});
    // The classic frame goes over the picture and its shade. The new frame stays behind them, and
    // the plates for the texts are laid on top instead.
    if (!layout.isNewArt)
        frame.toFront();
    else if (!layout.rarity.box.isEmpty())
        add<Image>({}, {.name = "CardView/New Plates.png", .size = box_});
    // An empty slot ends here, so `name`, `power` and `cooldown` stay empty for it.
    if (card().isSlot)
        return;
    addTexts();
    addRank();
}

// Below the level limit `newCards` is enough. From that level on, the player must also have
// `showNewCards` set and the card be meant for the battle animation.
bool CardView::showNewSeriesOfCards(bool forBattleAnimation)
{
    return mainPlayer.newCards && (mainPlayer.level < Constants.MaximumLevelToShowNewSeriesOfCards ||
                                   (mainPlayer.showNewCards && forBattleAnimation));
}

double CardView::mediumPitch()
{
    return layoutFor({}).size.width + mediumGap;
}

Image::Options CardView::getStarImage(int count, CardSize size)
{
    // There is one picture for each count, so its width grows with it: three stars are 42 by 16 on
    // a big card and 26 by 10 on others.
    return {.name = concat("CardView/Stars/", count, "Stars.png"),
            .size = size == CardSize::big ? Size{3 + 13 * count, 16} : Size{2 + 8 * count, 10}};
}

std::string CardView::cardImage() const
{
    // A slot has no picture at all, while a card without an image gets the unknown one.
    if (card().isSlot)
        return {};
    if (card().image.empty())
        return unknownPicture;
    return card().picture(layout.isNewArt);
}

// Sizes other than big are fixed by the layout. A big card goes by its height: 246 gives a width
// of 183 in the classic art, and 200 gives 179 in the new. A width of its own is heeded in the
// classic art alone.
Size CardView::chooseSize() const
{
    if (options_.size != CardSize::big)
        return layout.size;
    const double height = options_.cardHeight > 0 ? options_.cardHeight : stage.height() - bigCardMargin;
    if (options_.cardWidth > 0 && !layout.isNewArt)
        return {options_.cardWidth, height};
    return {std::floor(height / (layout.isNewArt ? newProportion : classicProportion)), height};
}

// A layout measures from its top left corner, the view from its middle. With a layout 100 wide and
// a box of 200, an x of 10 becomes 10 * 2 - 100 = -80. A box without width or height keeps none,
// which is how callers tell that the layout lacks that part.
Rect CardView::place(const Rect& onLayout) const
{
    const double across = box_.width / layout.size.width;
    const double down = box_.height / layout.size.height;
    return {onLayout.x * across - box_.width / 2, onLayout.y * down - box_.height / 2, onLayout.width * across,
            onLayout.height * down};
}

// Taken from the width alone, so corners and fonts don't follow the height when a big card is
// given a width of its own.
double CardView::unit() const
{
    return box_.width / layout.size.width;
}

void CardView::addPicture()
{
    const Rect box = place(layout.picture);
    if (card().isSlot) {
        add<Shape>(box.centre(), {.size = box.size(), .fill = slotColor});
    } else if (card().isHero) {
        // In a collection the hero is shown without its rig and its background.
        const bool moves = !options_.isObjectForCollection;
        hero_ = add<HeroView>(box.centre(), {.id = card().baseId,
                                             .size = box.size(),
                                             .rigCharacter = moves,
                                             .isShowingBackground = moves && !layout.isNewArt,
                                             .shouldHideHeroItems = options_.hideHeroItems});
        // The hero listens from the start; `removeEnterFrameListener` ends that, and
        // `addEnterFrameListener` takes it up again.
        hero_->addListenerToHero();
    } else {
        add<CachedImageView>(box.centre(), {.name = cardImage(), .size = box.size()});
    }
}

void CardView::addTexts()
{
    // A layout with a box for the rarity has plates under its texts, which call for dark ink
    // instead of the card's own colour.
    const bool hasCreamPlates = !layout.rarity.box.isEmpty();
    const Color color = hasCreamPlates ? Theme::ink : card().getFontColor();
    // A font size from the options is used as it is, without scaling, for the power and the
    // cooldown. The name doesn't heed it.
    const auto sizeOf = [this](const CardLayout::Field& field) {
        return options_.fontSize > 0 ? options_.fontSize : field.fontSize * unit();
    };

    if (const Rect box = place(layout.name.box); !box.isEmpty())
        name = add<Text>(box.centre(), {.text = card().name,
                                        .size = layout.name.fontSize * unit(),
                                        .font = Font::Title,
                                        .color = color,
                                        .maxWidth = box.width});

    const Rect powerBox = place(layout.power.box);
    power = add<ZNNumberLabelView>(powerBox.centre(), {.value = card().power.value_or(0),
                                                       .fontSize = sizeOf(layout.power),
                                                       .labelColor = color,
                                                       .isShort = options_.shortPower,
                                                       .maxWidth = powerBox.width,
                                                       .scaleIncreaseAmount = 0,
                                                       .numberUpdateAnimationLength = powerCountTime});
    // An unknown power is made as 0 and then covered with a question mark, so the label exists and
    // can be ringed like any other.
    if (!card().power)
        power->setText(Language.adjustNumber("?"));

    if (const Rect box = place(layout.cooldown.box); !box.isEmpty() && card().cooldown) {
        // Plate and time share a group, so that hiding it hides both.
        cooldown = add<Group>();
        if (layout.isNewArt)
            cooldown->add<Image>({}, {.name = "CardView/New Time Plate.png", .size = box_});
        cooldown->add<Text>(box.centre(), {.text = Toolbox::getTimeStringFromNumberOfSeconds(*card().cooldown),
                                           .size = sizeOf(layout.cooldown),
                                           .font = Font::Title,
                                           .color = color,
                                           .maxWidth = box.width,
                                           .isLeftToRight = true});
    }
}

// The number and the row beneath it are separate: a layout may have a box for one, for both or for
// neither. A rarity of 0 shows nothing, not even a hero's attributes.
void CardView::addRank()
{
    if (card().rarity == 0)
        return;
    if (const Rect box = place(layout.rarity.box); !box.isEmpty())
        add<Label>(box.centre(), {.text = Language.adjustNumber(card().rarity),
                                  .size = layout.rarity.fontSize * unit(),
                                  .maxWidth = box.width,
                                  .id = "rarityLabel"});

    const Rect row = place(layout.stars);
    if (row.isEmpty())
        return;
    if (card().isHero)
        return addHeroAttributes();
    const int count = card().starCount();
    const double side = row.height * 0.9;
    // Stars overlap a little, and more where the row is too short. In a row of 100 by 20 a star is
    // 18 wide: five stand 16.56 apart, but eight only 11.375, and their strip, 8 * 11.375 + 9,
    // then fills the row exactly.
    const double pitch = std::min(side * 0.92, (row.width - side / 2) / count);
    // Blue stars would be lost on a blue picture.
    add<Shape>(row.centre(), {.size = {count * pitch + side / 2, side}, .radius = side / 2, .fill = Theme::ink});
    for (int index = 0; index < count; ++index)
        add<Image>(row.centre() + Point{(index - (count - 1) / 2.0) * pitch, 0},
                   {.name = card().starPicture(), .size = {side, side}, .id = "star"});
}

// On the player's own card they include what its items add.
void CardView::addHeroAttributes()
{
    const BaseCard* kind = Card.baseCardWithId(card().baseId);
    if (!kind)
        return;
    // Items count if the view has a card id, doesn't hide them and the player has this hero.
    // Otherwise the attributes are worked out with an empty list of items.
    const Hero* own = cardId() != 0 && !options_.hideHeroItems ? findRow(mainPlayer.heroSet, kind->id) : nullptr;
    const auto attributes =
        Heroes::attributes(Constants, *kind, own ? own->items : std::vector<WornItem>{}, gameData.baseHeroItems());
    const std::pair<const char*, double> values[] = {
        {"power", attributes.powerValue}, {"wisdom", attributes.wisdomValue}, {"blessing", attributes.blessingValue}};

    const Rect row = place(layout.stars);
    // The row is split evenly between the three attributes. In one 90 wide, the cells are 30 each
    // and their middles lie 15, 45 and 75 from the left.
    const Size cell{row.width / std::size(values), row.height * 0.9};
    Point centre{row.left() + cell.width / 2, row.centre().y};
    for (const auto& [attribute, value] : values) {
        const double gap = unit();
        add<Shape>(centre,
                   {.size = {cell.width - gap, cell.height - gap}, .radius = cell.height / 2, .fill = Theme::ink});
        // The icon fills the left end of the cell as a square, and the number is centred in about
        // what remains.
        add<Image>(centre - Point{(cell.width - cell.height) / 2, 0},
                   {.name = concat("Heroes/", attribute, "Icon-Small.png"), .size = {cell.height, cell.height}});
        add<Text>(centre + Point{cell.height / 2 - gap, 0}, {.text = Language.adjustNumber(std::lround(value)),
                                                             .size = cell.height * 0.8,
                                                             .font = Font::Title,
                                                             .maxWidth = cell.width - cell.height - 2 * gap,
                                                             .id = concat(attribute, "Attribute")});
        centre.x += cell.width;
    }
}

void CardView::setCooldownTimeVisibility(bool isVisible)
{
    // There is no cooldown on a slot, on a layout without a box for it, or on a card whose
    // cooldown isn't known.
    if (cooldown)
        cooldown->isVisible = isVisible;
}

// Lays a veil over the whole card. A card that is disabled already doesn't get a second one, which
// would darken it further.
void CardView::disable()
{
    if (!isDisabled())
        disableBG_ =
            add<Shape>({}, {.size = box_, .radius = layout.corner * unit(), .fill = veilColor, .id = "disableBG"});
}

// ---- Moving.

void CardView::animateCardPowerLabel(bool isOn)
{
    animateCircleAroundLabel(power.get(), powerRing_, isOn);
}

void CardView::animateCooldownLabel(bool isOn)
{
    animateCircleAroundLabel(cooldown.get(), cooldownRing_, isOn);
}

// The caller passes the field that holds the ring, so power and cooldown can be ringed
// independently.
void CardView::animateCircleAroundLabel(const DisplayObject* label, Ref<DisplayObject>& ring, bool isOn)
{
    // The old ring goes in any case. Switching on twice therefore leaves one ring, and switching
    // off needs nothing more.
    ring.remove();
    if (!isOn || !label)
        return;
    // The circle goes by the longer side: a label of 40 by 12 gets a radius of 20 + 3 = 23.
    const Rect box = label->bounds();
    ring = add<Circle>(box.centre(), {.radius = std::max(box.width, box.height) / 2 + ringMargin,
                                      .fill = Color::clear(),
                                      .stroke = Palette::regularRedColor,
                                      .strokeWidth = 2,
                                      .id = "ring"});
    exhibits.add(*ring);
    stage.blink(*ring, ringPeriod);
}

// Each step moves it on from where it is, so shakes that overlap still end where the card belongs.
void CardView::shakeCard(int from, int to)
{
    // Counts `from` up to one short of `to`: `shakeCard(0, 4)` makes three jolts, and a range of
    // one or less makes none.
    if (from + 1 >= to)
        return;
    // Drawn once for each jolt, so the card goes out and back along one line and takes a new
    // direction the next time.
    const Point reach{dice.between(-5, 5), dice.between(-7, 2)};
    const auto step = [this, reach, done = 0.0](double share) mutable {
        // Rises from 0 to 1 at half time and falls back to 0: a share of 0.25 gives 0.5, and so
        // does 0.75. The card is moved by the difference from the last step, which `done`
        // remembers, so a whole jolt adds up to nothing.
        const double out = 1 - std::abs(2 * share - 1);
        setPosition(position() + reach * (out - std::exchange(done, out)));
    };
    stage.moveTo(*this, {.time = joltTime, .onStep = step, .onComplete = [=, this] { shakeCard(from + 1, to); }});
}

// Cards without a hero have nothing that listens, so this and its counterpart can be called on
// whichever card.
void CardView::addEnterFrameListener()
{
    if (hero_)
        hero_->addListenerToHero();
}

void CardView::removeEnterFrameListener(bool reset)
{
    if (hero_)
        hero_->removeHero(reset);
}
