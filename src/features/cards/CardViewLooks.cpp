// How a card view is drawn. What it does is in CardView.cpp.
#include "core/CachedImageView.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "core/Toolbox.h"
#include "data/GameData.h"
#include "features/cards/CardLayout.h"
#include "features/cards/CardView.h"
#include "features/cards/HeroView.h"
#include "model/Card.h"
#include "model/Player.h"
#include "scene/Shape.h"
#include "scene/Stage.h"

namespace {

constexpr char unknownPicture[] = "Cards/Unknown.jpg";
// What a big card of the usual height leaves free of the screen's.
constexpr double bigCardMargin = 70;
// Height by width.
constexpr double classicProportion = 1.343434;
// Both proportions divide a big card's height to get its width: at a height of 200 the classic art
// is 148 wide and the new art 179, rounded down.
constexpr double newProportion = 1.116071;
constexpr double mediumGap = 7;
constexpr int powerCountTime = 360;

constexpr Color shadowColor = Color::hex(0x2a1408).withAlpha(0.3);
constexpr Color slotColor = Color::hex(0x4a4258);
constexpr Color selectionColor = Color::hex(0x2fb8ff);
constexpr Color nightColor = Color::hex(0x1c2450).withAlpha(0.55);
constexpr Color veilColor = Color::hex(0x55535c).withAlpha(0.6);

// The live battle's layout is chosen before the art is looked at, so it applies to big cards alone
// and is the same in both arts. A size without a layout here ends up with the classic medium one.
const CardLayout& layoutFor(const CardView::Options& options)
{
    const bool isNew = !options.isObjectForCollection && CardView::showNewSeriesOfCards(options.battleAnimationCard);
    switch (options.size) {
    case CardSize::big:
        if (options.createObjectForLiveBattle)
            return CardLayouts::liveBattle;
        return isNew ? CardLayouts::newBig : CardLayouts::big;
    case CardSize::medium: return isNew ? CardLayouts::newMedium : CardLayouts::medium;
    case CardSize::small: return isNew ? CardLayouts::newSmall : CardLayouts::small;
    case CardSize::liveBattle: break;
    }
    return CardLayouts::medium;
}

} // namespace

// `newCards` is needed in every case. From the maximum level on, only a battle's replay still gets
// the new art, and only if `showNewCards` is set as well.
bool CardView::showNewSeriesOfCards(bool forBattleAnimation)
{
    return mainPlayer.newCards && (mainPlayer.level < Constants.MaximumLevelToShowNewSeriesOfCards ||
                                   (mainPlayer.showNewCards && forBattleAnimation));
}

// Default options stand for a medium card outside the collection, so the pitch follows whichever
// art the player sees now. Don't keep the result across a change of level.
double CardView::mediumPitch()
{
    return layoutFor({}).size.width + mediumGap;
}

// An id that no base card has counts as no hero.
bool CardView::cardIsHero(int baseId)
{
    const BaseCard* kind = Card.baseCardWithId(baseId);
    return kind && kind->isHero;
}

// The count becomes part of the file's name and is not clamped here. Three stars measure 42 by 16
// for a big card and 26 by 10 for the others.
Image::Options CardView::getStarImage(int count, CardSize size)
{
    return {.name = concat("CardView/Stars/", count, "Stars.png"),
            .size = size == CardSize::big ? Size{3 + 13 * count, 16} : Size{2 + 8 * count, 10}};
}

std::string CardView::cardImage() const
{
    if (card().isSlot)
        return {};
    // A secret card gets the same picture as one without art, so callers needn't ask `isSecret`
    // themselves.
    if (card().image.empty() || isSecret())
        return unknownPicture;
    return card().picture(layout_->isNewArt);
}

bool CardView::isSecret() const
{
    // Only a big card can be secret, and neither a hero nor a card without a base id ever is.
    // Having seen the card or owning it is enough to reveal it.
    const int baseId = card().baseId;
    return options_.size == CardSize::big && keepsSecrets_ && baseId != 0 && !card().isHero &&
           !mainPlayer.isSeenCardWithId(baseId) && !mainPlayer.haveCardWithId(baseId);
}

// Sets the layout and the box that `place`, `unit` and `draw` work from, so it has to run before
// them. Medium and small cards keep the layout's own size, which makes their unit 1.
void CardView::chooseLook()
{
    layout_ = &layoutFor(options_);
    box_ = layout_->size;
    if (options_.size != CardSize::big)
        return;
    box_.height = options_.cardHeight > 0 ? options_.cardHeight : stage.height() - bigCardMargin;
    box_.width = std::floor(box_.height / (layout_->isNewArt ? newProportion : classicProportion));
    // A width of the caller's own stretches the classic art only; the new art keeps its
    // proportion.
    if (options_.cardWidth > 0 && !layout_->isNewArt)
        box_.width = options_.cardWidth;
}

// The layout counts from its top left corner, the view from its centre. With a layout 100 wide and
// a box 200 wide, an x of 10 becomes 20 - 100 = -80. A field of no size keeps no size, so callers
// can test for a missing field after the conversion.
Rect CardView::place(const Rect& onLayout) const
{
    const double across = box_.width / layout_->size.width;
    const double down = box_.height / layout_->size.height;
    return {onLayout.x * across - box_.width / 2, onLayout.y * down - box_.height / 2, onLayout.width * across,
            onLayout.height * down};
}

// Follows the width alone. Where `cardWidth` stretches a card, fonts, corners and strokes
// therefore grow with the width, while `place` scales each axis by itself.
double CardView::unit() const
{
    return box_.width / layout_->size.width;
}

void CardView::draw()
{
    // Everything on the face is built anew, so a redraw leaves nothing doubled. The order of the
    // calls below is the order in which the parts lie over each other.
    face_->removeChildren();
    if (layout_->isNewArt && options_.showShadow)
        face_->add<Shape>(Point{1, 2.5} * unit(),
                          {.size = box_, .radius = layout_->corner * unit(), .fill = shadowColor});
    background = face_->add<Image>(
        {}, {.name = concat("CardView/", layout_->family, "/", card().tier(), ".card.png"), .size = box_});
    addPicture();
    const Rect window = place(layout_->picture);
    shade_ = face_->add<Shape>(window.centre(), {.size = window.size(), .radius = layout_->corner * unit() * 0.6});
    updateShade();
    // The classic frame was added first but has to cover the edges of the picture and the shade,
    // so it is raised here, before any text exists that it could hide. The new art keeps its
    // background behind and lays the plates over the picture instead.
    if (!layout_->isNewArt)
        background->toFront();
    else if (!layout_->rarity.box.isEmpty())
        face_->add<Image>({}, {.name = "CardView/New Plates.png", .size = box_});
    // A slot ends here, with neither texts nor stars.
    if (card().isSlot)
        return;
    addTexts();
    addRank();
}

void CardView::addPicture()
{
    const Rect box = place(layout_->picture);
    if (card().isSlot) {
        imageRect = face_->add<Shape>(box.centre(), {.size = box.size(), .fill = slotColor});
    } else if (card().isHero) {
        // In the collection a hero stands still and without a background. In the new art the
        // card's own background already lies behind the figure, so only a moving hero in the
        // classic art brings one.
        const bool moves = !options_.isObjectForCollection;
        hero_ = face_->add<HeroView>(box.centre(), {.id = card().baseId,
                                                    .size = box.size(),
                                                    .rigCharacter = moves,
                                                    .isShowingBackground = moves && !layout_->isNewArt,
                                                    .shouldHideHeroItems = options_.hideHeroItems});
        hero_->addListenerToHero();
        imageRect = *hero_;
    } else {
        imageRect = face_->add<CachedImageView>(box.centre(), {.name = cardImage(), .size = box.size()});
    }
}

void CardView::updateShade()
{
    // Cooldown and selection share one shape. When both hold, the cooldown's colour wins, and the
    // selection shows by its mark alone.
    shade_->isVisible = isShowingCooldown() || hasSelectionMark();
    shade_->fill = isShowingCooldown() ? nightColor : selectionColor.withAlpha(0.2);
}

void CardView::addTexts()
{
    // A layout with a box for the rarity is one with plates, which need dark ink. Elsewhere the
    // card chooses its own colour.
    const bool hasCreamPlates = !layout_->rarity.box.isEmpty();
    const Color color = hasCreamPlates ? Theme::ink : card().getFontColor();
    // A font size from the options is taken as it is, in the view's points. One from the layout
    // still has to be scaled by the unit.
    const auto sizeOf = [this](const CardLayout::Field& field) {
        return options_.fontSize > 0 ? options_.fontSize : field.fontSize * unit();
    };

    if (const Rect box = place(layout_->name.box); !box.isEmpty())
        name = face_->add<Text>(box.centre(), {.text = card().name,
                                               .size = layout_->name.fontSize * unit(),
                                               .font = Font::Title,
                                               .color = color,
                                               .maxWidth = box.width});

    const Rect powerBox = place(layout_->power.box);
    power = face_->add<ZNNumberLabelView>(powerBox.centre(), {.value = card().power.value_or(0),
                                                              .fontSize = sizeOf(layout_->power),
                                                              .labelColor = color,
                                                              .isShort = options_.shortPower,
                                                              .maxWidth = powerBox.width,
                                                              .scaleIncreaseAmount = 0,
                                                              .numberUpdateAnimationLength = powerCountTime});
    // A power that isn't known differs from a power of 0. The label was built with 0 only as a
    // stand-by, and the question mark replaces it.
    if (!card().power)
        power->setText(Language.adjustNumber("?"));

    // Needs both a place in the layout and a known cooldown; otherwise `cooldown` gets no new
    // group. The plate is a picture of the whole card's size, hence its position at the centre
    // rather than at the box.
    if (const Rect box = place(layout_->cooldown.box); !box.isEmpty() && card().cooldown) {
        cooldown = face_->add<Group>();
        if (layout_->isNewArt)
            cooldown->add<Image>({}, {.name = "CardView/New Time Plate.png", .size = box_});
        cooldown->add<Text>(box.centre(), {.text = Toolbox::getTimeStringFromNumberOfSeconds(*card().cooldown),
                                           .size = sizeOf(layout_->cooldown),
                                           .font = Font::Title,
                                           .color = color,
                                           .maxWidth = box.width,
                                           .isLeftToRight = true});
        // The group is new after each draw, so the wish to hide the time is kept in the view and
        // applied again here.
        cooldown->isVisible = showsCooldownTime_;
    }
}

void CardView::addRank()
{
    // A rarity of 0 means no rank at all. Otherwise the number and the row of stars each appear if
    // the layout has room for them, so a card may show both.
    if (card().rarity == 0 || options_.noStars)
        return;
    if (const Rect box = place(layout_->rarity.box); !box.isEmpty())
        face_->add<Label>(box.centre(), {.text = Language.adjustNumber(card().rarity),
                                         .size = layout_->rarity.fontSize * unit(),
                                         .maxWidth = box.width,
                                         .id = "rarityLabel"});

    const Rect row = place(layout_->stars);
    if (row.isEmpty())
        return;
    if (card().isHero)
        return addHeroAttributes();
    const int count = card().starCount();
    const double side = row.height * 0.9;
    // Stars move closer together when the row is too short. In a row of 60 by 20, five stars have
    // a side of 18 and a pitch of min(16.56, 51 / 5) = 10.2, so the dark bar is 5 * 10.2 + 9 = 60
    // wide and just fits.
    const double pitch = std::min(side * 0.92, (row.width - side / 2) / count);
    // Blue stars would be lost on a blue picture.
    face_->add<Shape>(row.centre(), {.size = {count * pitch + side / 2, side}, .radius = side / 2, .fill = Theme::ink});
    // Offsets are counted from the middle: five stars stand at -2 to 2 pitches, four at -1.5 to
    // 1.5.
    for (int index = 0; index < count; ++index)
        face_->add<Image>(row.centre() + Point{(index - (count - 1) / 2.0) * pitch, 0},
                          {.name = card().starPicture(), .size = {side, side}, .id = "star"});
}

// On the player's own card they include what its items add.
void CardView::addHeroAttributes()
{
    const BaseCard* kind = Card.baseCardWithId(card().baseId);
    if (!kind)
        return;
    // Items count only for a card of the player's own whose items aren't hidden. In all other
    // cases the attributes are worked out with an empty list of items.
    const Hero* own = cardId() != 0 && !options_.hideHeroItems ? findRow(mainPlayer.heroSet, kind->id) : nullptr;
    const auto attributes =
        Heroes::attributes(Constants, *kind, own ? own->items : std::vector<WornItem>{}, gameData.baseHeroItems());
    const std::pair<const char*, double> values[] = {
        {"power", attributes.powerValue}, {"wisdom", attributes.wisdomValue}, {"blessing", attributes.blessingValue}};

    const Rect row = place(layout_->stars);
    const Size cell{row.width / std::size(values), row.height * 0.9};
    Point centre{row.left() + cell.width / 2, row.centre().y};
    for (const auto& [attribute, value] : values) {
        const double gap = unit();
        face_->add<Shape>(
            centre, {.size = {cell.width - gap, cell.height - gap}, .radius = cell.height / 2, .fill = Theme::ink});
        // The icon fills the left end of its cell: in a cell of 30 by 10 its centre lies 10 left
        // of the middle, 5 from the edge. The number gets what remains.
        face_->add<Image>(centre - Point{(cell.width - cell.height) / 2, 0},
                          {.name = concat("Heroes/", attribute, "Icon-Small.png"), .size = {cell.height, cell.height}});
        face_->add<Text>(centre + Point{cell.height / 2 - gap, 0}, {.text = Language.adjustNumber(std::lround(value)),
                                                                    .size = cell.height * 0.8,
                                                                    .font = Font::Title,
                                                                    .maxWidth = cell.width - cell.height - 2 * gap,
                                                                    .id = concat(attribute, "Attribute")});
        centre.x += cell.width;
    }
}

// Small cards carry the mark only if they were made selective; the other sizes show it whenever
// they are selected.
bool CardView::hasSelectionMark() const
{
    return selected() && (options_.size != CardSize::small || options_.isSelective);
}

// The tick keeps to a corner, so that the chosen can still be told apart.
void CardView::addSelectionMark()
{
    const double thickness = 4 * unit();
    const double side = box_.width * 0.29;
    const Rect picture = place(layout_->picture);
    selectedView_->add<Shape>({}, {.size = localBounds().grown(-thickness / 4).size(),
                                   .radius = layout_->corner * unit(),
                                   .fill = Color::clear(),
                                   .stroke = selectionColor,
                                   .strokeWidth = thickness});
    // On a card 100 wide the tick has a side of 29. Its centre lies 11.6 inside the picture's
    // right edge, so it juts out by 2.9, and it starts 2.9 below the top.
    selectedView_->add<Image>({picture.right() - side * 0.4, picture.top() + side * 0.6},
                              {.name = "CardView/Selected.png", .size = {side, side}, .id = "selectedView"});
}

// The veil is a child of the view, not of the face, so a redraw doesn't take it away. `isDisabled`
// and `enable` go by this reference.
void CardView::addVeil()
{
    disableBG_ =
        add<Shape>({}, {.size = box_, .radius = layout_->corner * unit(), .fill = veilColor, .id = "disableBG"});
}
