/*
 * Turns a bundle into captioned tiles: one for each kind of reward that it holds, and one for each
 * card that isn't a hero. addAll goes through the bundle in a fixed order, makes a tile with its
 * caption and then has it draw its picture above that. All tiles are left at the group's origin,
 * so the caller has to place them by means of the returned list.
 */
#include "features/offers/BundleItemView.h"

#include "core/CachedImageView.h"
#include "core/Language.h"
#include "core/Toolbox.h"
#include "features/cards/CardView.h"
#include "features/shop/ShopItem.h"
#include "model/Card.h"
#include "ui/Label.h"

namespace {

// In the tile's own coordinates, with y growing downwards. It reaches from -62 to 26, which keeps
// the caption at 46 free.
constexpr Rect pictureRoom = Rect::around({0, -18}, {84, 88});

} // namespace

std::vector<Ref<BundleItemView>> BundleItemView::addAll(Group& group, const Bundle& bundle)
{
    std::vector<Ref<BundleItemView>> tiles;
    const auto addTile = [&](const std::string& caption) -> BundleItemView& {
        return *tiles.emplace_back(group.add<BundleItemView>({}, caption));
    };
    if (bundle.goldAmount > 0)
        addTile(Language.shortAmount(bundle.goldAmount)).showIcon("BattleItems/GV-Outcome-gold.png");
    if (bundle.nectarAmount > 0)
        addTile(Language.shortAmount(bundle.nectarAmount)).showIcon(Theme::nectarIconImage);
    if (bundle.potionGift)
        addTile(Language["Filling Out Potion Label"]).showIcon("BattleItems/potion.png");
    if (bundle.boostPackType > 0)
        addTile(Language["Boost Pack"]).showBoost(bundle.boostPackType);

    const CardsInfo cards = bundle.cardsInfo.value_or(CardsInfo{});
    // Heroes, and cards whose base id isn't known, get no tile.
    for (const auto& [id, card] : cards.cards)
        if (const BaseCard* base = Card.baseCardWithId(card.baseId); base && !base->isHero)
            addTile(CardFace(card).name).showCard(card);
    if (cards.type == CardsInfo::Type::Pack)
        addTile(Language[concat("bundle_text_card_pack_", bundle.id)])
            .showIcon(concat("Shop/bundle_", bundle.id, "_image_card_pack.png"));
    return tiles;
}

BundleItemView::BundleItemView(const std::string& caption)
{
    id = "reward";
    add<Image>({}, {.name = "Shop/GV-shop-card.png", .size = fullSize});
    add<Text>({0, 46}, {.text = caption,
                        .size = 22,
                        .font = Font::Title,
                        .color = Palette::darkBlueColor,
                        .maxWidth = 0.76 * fullSize.width});
    blockTouches();
}

void BundleItemView::showIcon(const std::string& picture)
{
    Toolbox::fitImage(add<CachedImageView>(pictureRoom.centre(), {.name = picture}), {70, 70}, true);
}

void BundleItemView::showBoost(int boostId)
{
    const BaseShopItem& boost = shopRow(boostId);
    // A row of another type leaves the tile with its caption alone.
    if (boost.itemType != ShopItemType::Boost)
        return;
    showIcon(boost.image + ".png");
    add<Label>({0, 22}, {.text = Toolbox::percentage(std::round(boost.multiplier)), .size = 22, .isLeftToRight = true});
}

void BundleItemView::showCard(const UserCard& card)
{
    auto& view = add<CardView>(pictureRoom.centre(), {.size = CardSize::small, .card = card});
    // A card may take the whole 84 by 88, while icons are held to 70 by 70.
    Toolbox::fitImage(view, pictureRoom.size(), true);
}
