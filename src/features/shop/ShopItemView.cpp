/*
 * Builds the shop card of one row from the row's data and its price entry. cardOf works out what
 * the base card shows, and the constructor then adds the amounts, the sale and the small marks.
 * Whether a sale runs is asked once, at construction, and kept in isOnSale_; the sale's countdown
 * clears that flag and has the amounts drawn again. A tap on the button goes to buy, which checks
 * money and room before the ShopItem starts the purchase.
 */
#include "features/shop/ShopItemView.h"

#include "core/Constants.h"
#include "core/Language.h"
#include "core/Toolbox.h"
#include "features/navigation/CurrencyCheck.h"
#include "model/Player.h"
#include "rules/Amounts.h"
#include "rules/Packs.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/EffectsManager.h"

namespace {

constexpr Color struckColor = Color::bytes(140, 128, 112);
constexpr Color bonusColor = Color::bytes(214, 40, 40);
constexpr Color boostColor = Color::hex(0xffe14d);
// The step from one line of amounts to the next, by which addAmounts also centres them.
constexpr double lineHeight = 17;
constexpr int pulsePeriod = 1010;

bool isProduct(const BaseShopItem& row)
{
    return row.itemType == ShopItemType::StoreProduct;
}

// Such a product shows its amounts in place of a description: cardOf leaves the description empty
// on this test, and the constructor calls addAmounts on the same one.
bool showsAmount(const BaseShopItem& row)
{
    return isProduct(row) && row.showData;
}

// Only the buttons that have an icon know of nectar.
bool costsNectar(const BaseShopItem& row)
{
    // Without the icons even these two are counted in gold, so canBeBought compares them with the
    // player's gold.
    return mainPlayer.unifiedGoldIcon && (row.itemType == ShopItemType::Boost || row.id == ShopItemId::HeroPack);
}

// The hero pack's price depends on how many heroes the player has, so it is worked out at each
// call and never stored. Other prices are rounded to the nearest whole: 99.6 gives 100.
std::int64_t priceOf(const BaseShopItem& row)
{
    if (row.id == ShopItemId::HeroPack)
        return Packs::heroPrice(Constants, row, int(mainPlayer.heroSet.size()));
    return wholeAmount(std::round(row.priceNumber));
}

// Of a pack or a boost, on a button without an icon.
std::string priceLabel(const BaseShopItem& row)
{
    if (row.itemType == ShopItemType::Boost)
        return Language.mediumAmount(priceOf(row)) + "G";
    return row.id == ShopItemId::HeroPack ? Language.amount(priceOf(row)) : Language.adjustNumber(row.price);
}

// The player's level doesn't multiply nectar. The 1 also keeps the struck-out line and the
// multiplier badge off its card.
double multiplierOf(const BaseShopItem& row)
{
    return row.isNectar ? 1 : Constants.getShopMultiplier(mainPlayer.level);
}

std::string ratioText(const BaseShopItem& row)
{
    // The ratio is a fraction, and the percentage keeps two decimals: 0.12344 becomes 1234.4, is
    // rounded to 1234 and gives 12.34.
    return "+" + Toolbox::percentage(std::round(row.currencyToPriceRatio * 10'000) / 100);
}

bool isSaleRibbonAvailable(int percent)
{
    // The percentages that have a picture. A sale of 35 gets no ribbon, but still its countdown
    // and bonus line.
    constexpr int drawn[] = {5, 10, 15, 20, 25, 30, 50, 75, 90, 100};
    return std::ranges::count(drawn, percent) > 0;
}

ShopCard::Options cardOf(const BaseShopItem& row, const PriceEntry& entry)
{
    ShopCard::Options card{.title = row.name,
                           .image = row.itemType == ShopItemType::Boost ? row.image + ".png" : row.image,
                           .imageSize = {row.imageWidth, row.imageHeight},
                           .description = showsAmount(row) ? "" : row.description,
                           .priceIcon = costsNectar(row) ? Theme::nectarIconImage : Theme::goldIconImage,
                           .id = concat("item", row.id)};
    // A product shows the price text of its entry. The others fill either price, a number to go
    // with the icon, or label, a finished text.
    if (isProduct(row))
        card.label = row.isAvatarPack && mainPlayer.avatarnumFreeSlots > 0 ? Language["Free"] : entry.localPrice;
    else if (mainPlayer.unifiedGoldIcon)
        card.price = priceOf(row);
    else
        card.label = priceLabel(row);
    return card;
}

// The badge with what the player's level multiplies the gold by.
class ShopMultiplierView final : public Group {
public:
    ShopMultiplierView(double multiplier, bool animated)
    {
        add<Image>({}, {.name = "Shop/Shop Multiple Background.png"});
        add<Label>(
            {}, {.text = "x" + Language.adjustNumber(multiplier), .size = 11, .maxWidth = 31, .isLeftToRight = true});
        if (animated)
            stage.moveTo(*this, {.time = pulsePeriod, .scale = 0.9, .iterations = 0, .goesBack = true});
    }
};

} // namespace

// The base is built before the members, so cardOf gets the parameters and not shopItem or entry_.
// The entry is copied, which lets a caller pass a temporary. isOnSale_ is set before the body
// runs, because addAmounts reads it.
ShopItemView::ShopItemView(const ShopItem& item, const PriceEntry& entry)
    : ShopCard(cardOf(item.row(), entry)), shopItem(item), entry_(entry),
      isOnSale_(entry.sale && checkForSale(*entry.sale))
{
    buyButton->onRelease = [this] { buy(); };
    if (item.row().itemType == ShopItemType::Boost)
        addBoostLabel();
    if (showsAmount(item.row()))
        addAmounts();
    if (isOnSale_)
        addSale();
    addMarks();
}

void ShopItemView::updatePrice() const
{
    // The kind of button that the card was given decides how the new price is written. A product
    // is left alone, since its price comes from its entry.
    if (auto* button = dynamic_cast<ZNMultilineButtonView*>(buyButton.get()))
        button->setSubText(priceOf(shopItem.row()), Pace::Animated);
    else if (!isProduct(shopItem.row()))
        buyButton->setLabel(priceLabel(shopItem.row()));
}

bool ShopItemView::canBeBought() const
{
    // This only answers, while buy goes through checks that may speak to the player.
    const BaseShopItem& row = shopItem.row();
    return priceOf(row) <= (costsNectar(row) ? mainPlayer.nectar : mainPlayer.gold) &&
           Packs::hasRoom(row.id, mainPlayer.numberOfCards());
}

void ShopItemView::pointAtBuyButton()
{
    EffectsManager.pointAt(*this, buyButton->position() + Point{30, 0});
}

void ShopItemView::addBoostLabel()
{
    add<Label>(image->position() + Point{24, -20}, {.text = Toolbox::percentage(shopItem.row().multiplier),
                                                    .size = 17,
                                                    .color = boostColor,
                                                    .maxWidth = 44,
                                                    .isLeftToRight = true,
                                                    .id = id + ".percent"})
        .rotation = 10;
}

void ShopItemView::addAmounts()
{
    // It runs again when a sale ends, so the old lines go first.
    amounts_.remove();
    amounts_ = add<Group>(textRoom().centre());
    double y = 0;
    const auto addLine = [&](const char* name, std::string text, double size, Color color, bool isNumber) -> Text& {
        // The line takes the present y, and y moves on, so at the end it is one step past the last
        // line.
        return amounts_->add<Text>({0, std::exchange(y, y + lineHeight)}, {.text = std::move(text),
                                                                           .size = size,
                                                                           .font = Font::Title,
                                                                           .color = color,
                                                                           .maxWidth = textRoom().width,
                                                                           .isLeftToRight = isNumber,
                                                                           .id = id + name});
    };
    const BaseShopItem& row = shopItem.row();
    const auto withUnit = [&row](std::int64_t amount) {
        return Language.shortAmount(amount) + " " + Language[row.isNectar ? "Nectar" : "Gold coins"];
    };
    // With 1000 coins, a multiplier of 1.5 and a sale of 20 percent, the amount is 1500 and the
    // bonus 300. The card then shows 1000 struck out, followed by 1500 and +300, or by 1800 alone
    // if the total is shown.
    const std::int64_t amount = wholeAmount(double(row.baseCurrencyAmount) * multiplierOf(row));
    const bool showsTotal = isOnSale_ && mainPlayer.betterGoldPackRatio;

    if (multiplierOf(row) > 1) {
        // The stroke starts at a fixed height of 1, so this must stay the first line, at y 0. It
        // reaches 3 beyond the text on both sides.
        const Rect struck = addLine(".base", withUnit(row.baseCurrencyAmount), 11, struckColor, false).bounds();
        amounts_->add<Line>({struck.left() - 3, 1}, {.by = {struck.width + 6, -3}, .width = 1.3, .color = bonusColor});
    }
    // The total replaces this line only where the struck-out one still tells what the pack holds
    // without the bonus.
    if (multiplierOf(row) <= 1 || !showsTotal)
        addLine(".amount", withUnit(amount), 15, Palette::darkBlueColor, false);
    if (isOnSale_) {
        const std::int64_t bonus =
            wholeAmount(double(row.baseCurrencyAmount) * multiplierOf(row) * entry_.sale->percent / 100);
        addLine(".bonus", showsTotal ? Language.mediumAmount(amount + bonus) : "+" + Language.mediumAmount(bonus), 13,
                bonusColor, true);
    }
    if (mainPlayer.betterGoldPackRatio && row.currencyToPriceRatio > 0)
        addLine(".ratio", ratioText(row), 11, bonusColor, true);
    // Centres the lines about the group's origin. Three of them leave y at 51, so the group rises
    // by 17 and the second line is in the middle.
    amounts_->y -= (y - lineHeight) / 2;
}

void ShopItemView::addMarks()
{
    const BaseShopItem& row = shopItem.row();
    const Rect face = box->bounds();
    if (showsAmount(row) && multiplierOf(row) > 1)
        add<ShopMultiplierView>({50, -40}, multiplierOf(row), mainPlayer.betterGoldPackMultiplier).id =
            id + ".multiplier";
    if (entry_.popularityStatus == int(shopPacks_PopularityStatus::MOST_POPULAR))
        add<Image>(
            {face.right() - 16, face.top() + 16},
            {.name = "Shop/GV-MostPopularRibbon-" + Language.lang + ".png", .size = {48, 47}, .id = id + ".popular"});
    if (entry_.givesAvatar)
        add<Image>({face.right() - 12, -12}, {.name = "Shop/Avatar Icon.png", .id = id + ".avatar"});
    // This switch puts the ratio on the button, betterGoldPackRatio puts it among the amounts, and
    // one doesn't exclude the other. A ratio of 0 shows nowhere.
    if (isProduct(row) && mainPlayer.betterGoldPackRatioOnPrice && row.currencyToPriceRatio > 0)
        buyButton->setBadge({.text = ratioText(row),
                             .animate = true,
                             .loop = true,
                             .offset = {4, -6},
                             .imageName = "Shop/GV-BuyButtonBadge.png",
                             .size = {35, 35},
                             .font = Font::Title,
                             .fontSize = 10,
                             .scaleAmount = -0.1});
    if (row.id == ShopItemId::CrystalPack)
        add<ZNButtonView>({face.right() - 10, face.top() + 10}, {.imageName = "General/InfoButton.png",
                                                                 .size = {26, 26},
                                                                 .onRelease = showCrystalWarning,
                                                                 .id = id + ".info"});
}

void ShopItemView::addSale()
{
    // Needs entry_.sale, which isOnSale_ vouches for when the constructor calls this.
    const Sale& sale = *entry_.sale;
    if (isSaleRibbonAvailable(sale.percent))
        saleRibbon_ = add<Image>(
            {box->bounds().left() - 1, box->bounds().top() - 1},
            {.name = concat("Shop/ribbon ", sale.percent, "%.png"), .anchor = Anchor::topLeft, .id = id + ".sale"});
    addCountdown(sale.endTime).onEnded = [this] {
        // The flag must fall before addAmounts, which would otherwise draw the bonus again. A card
        // with a description has no amounts_, and so gets none here.
        isOnSale_ = false;
        saleRibbon_.remove();
        if (amounts_)
            addAmounts();
    };
}

void ShopItemView::buy() const
{
    const BaseShopItem& row = shopItem.row();
    // Without the icons a hero's price isn't taken for one in gold.
    const std::int64_t price = row.id == ShopItemId::HeroPack && !costsNectar(row) ? 0 : priceOf(row);
    // A product isn't paid for with gold or nectar, so it skips this check.
    if (!isProduct(row) && !checkPlayerCurrency(price, costsNectar(row)))
        return;
    // Only a card pack is asked about room; for the rest the test ends early and its dialog can't
    // appear.
    if (row.itemType != ShopItemType::CardPack || shopItem.checkRoomForCards())
        shopItem.action();
}
