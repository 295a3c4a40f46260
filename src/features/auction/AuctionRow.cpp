/*
 * Draws one lot of an auction list: the card's picture, its name and power, the people involved,
 * the price, and the time left with a button. The constructor builds it all from the options and
 * decides there whether the lot is open; the parts share that answer. Places are measured from the
 * edge at which reading begins and go through `at`, so one set of numbers serves both directions
 * of writing. Nothing here updates a row later, so a changed lot or a new minute needs a new row.
 */
#include "features/auction/AuctionRow.h"

#include "core/CachedImageView.h"
#include "core/FileNames.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "core/Toolbox.h"
#include "model/Card.h"
#include "model/Player.h"
#include "ui/ZNButtonView.h"
#include "ui/ZNNumberLabelView.h"

namespace {

constexpr double gap = 6;
constexpr double pictureSide = 50;
constexpr double buttonHeight = 22;
constexpr int longestName = 20;
constexpr Color wonTint{0.8, 1, 0.8};
constexpr Color closedTint = Color::grey(0.85);

// Hours and minutes, with the seconds cut off: 3725 seconds are 62 minutes and give 01:02. In its
// last minute a lot shows 00:00 though it is still open.
std::string timeLeft(const AuctionItem& item)
{
    const Seconds minutes = item.remainingTime() / 60;
    return Language.adjustNumber(concat(Toolbox::twoDigits(minutes / 60), ":", Toolbox::twoDigits(minutes % 60)));
}

} // namespace

// `isOpen_` is read once, because the answer depends on the clock: a lot that runs out during the
// building would otherwise get the places of an open row and the texts of a closed one. Rows wider
// than 330 have room for a broader column of price and button.
AuctionRow::AuctionRow(const Options& options)
    : BaseView(concat("lot", options.item.id)), options_(options), isOpen_(options.item.isOpen()),
      columnWidth_(options.width > 330 ? 92 : 78)
{
    // On a closed lot the last bidder is the winner, so this picks the tint of a lot that the
    // player has won.
    const bool isLeading = options.item.lastBidderId == mainPlayer.id;
    add<Image>({}, {.name = "Auction/Auction-cell568.png",
                    .size = {options.width, height - 3},
                    .tint = isOpen_     ? Color::white()
                            : isLeading ? wonTint
                                        : closedTint});
    // Relies on a card of a known kind. AuctionItem::fromRecord refuses the others; a lot made in
    // another way must keep to that too.
    const BaseCard& card = *Card.baseCardWithId(options.item.baseId);
    addPicture(card);
    addNames(card);
    addPrice();
    addTimeAndButton();
}

// From the edge at which reading begins.
Point AuctionRow::at(double x, double y) const
{
    // The row's own origin is its middle. In a row 340 wide, the picture's centre at 31 becomes
    // -139 before the mirroring.
    return {Language.mirrorX(x - options_.width / 2), y};
}

void AuctionRow::addPicture(const BaseCard& card)
{
    // A card that the player has neither seen nor owned keeps its looks secret, though its name is
    // written out.
    const bool isKnown = mainPlayer.isSeenCardWithId(card.id) || mainPlayer.haveCardWithId(card.id);
    const Size size{pictureSide, pictureSide};
    auto& masked = add<Group>(at(gap + pictureSide / 2));
    masked.add<CachedImageView>({}, {.name = isKnown ? "Cards/" + card.picture() : Path_MissingImage, .size = size});
    masked.setMask("Auction/GV-auction-mask.png", {}, size);
    picture = masked;
}

void AuctionRow::addNames(const BaseCard& card)
{
    const AuctionItem& item = options_.item;
    const double start = pictureSide + 2 * gap;
    // Texts end one gap before the column of the price. In a row 340 wide they run from 62 to 340
    // - 92 - 12 = 236, so a card's name gets at most 174.
    const double end = options_.width - columnWidth_ - 2 * gap;
    const auto write = [&](double x, double y, const std::string& text, double size, const char* part) -> Text& {
        return add<Text>(at(x, y), {.text = text,
                                    .size = size,
                                    .color = Palette::darkBlueColor,
                                    .maxWidth = end - x,
                                    .anchor = Language.leadingAnchor(),
                                    .id = id + part});
    };
    write(start, -20, card.name, 12, ".name");
    write(start, -6, Language.shortAmount(item.cardPower), 10, ".power");

    // The name is a text of its own, for it may be in the other language.
    double y = 8;
    const auto writePlayer = [&](const char* role, const std::string& name, const char* part) {
        Text& caption = write(start, y, Language[role] + ":", 8.5, "");
        caption.color = Palette::darkGreyColor;
        // Starts 3 after the caption, whose width depends on the language and is known only once
        // it has been made.
        write(start + caption.width() + 3, y, Toolbox::shortened(name, longestName), 8.5, part).color =
            Palette::darkGreyColor;
        // Moves down only after a line that was written, so on the player's own sale the top
        // bidder takes the owner's place at 8 instead of standing at 20.
        y += 12;
    };
    if (!options_.isOwnSale)
        writePlayer("Owner", item.ownerName, ".owner");
    if (!item.lastBidderName.empty())
        writePlayer("Top bidder", item.lastBidderName, ".bidder");
}

void AuctionRow::addPrice()
{
    // A closed row has no button, so price and time move towards the middle: from -20 and -4 to -9
    // and 9.
    const Point place = at(options_.width - gap - columnWidth_ / 2, isOpen_ ? -20 : -9);
    const Color color = isOpen_ ? Palette::darkBlueColor : Palette::darkGreyColor;
    if (mainPlayer.unifiedGoldIcon)
        add<ZNGoldLabelView>(place, {.value = options_.item.bidPrice,
                                     .fontSize = 13,
                                     .labelColor = color,
                                     .isShort = false,
                                     .maxWidth = columnWidth_ - 22,
                                     .id = id + ".price"});
    else
        add<Text>(place, {.text = Language.mediumAmount(options_.item.bidPrice) + "G",
                          .size = 13,
                          .font = Font::Title,
                          .color = color,
                          .maxWidth = columnWidth_,
                          .id = id + ".price"});
}

void AuctionRow::addTimeAndButton()
{
    const AuctionItem& item = options_.item;
    const double x = options_.width - gap - columnWidth_ / 2;
    add<Text>(at(x, isOpen_ ? -4 : 9), {.text = isOpen_ ? timeLeft(item) : Language["Auction Closed"],
                                        .size = 11,
                                        .color = Palette::darkBlueColor,
                                        .maxWidth = columnWidth_,
                                        .id = id + ".time"});
    if (!isOpen_)
        return;
    // The mark keeps the plus before the number in Persian.
    const std::string step =
        concat(" \u200e+", Language.shortAmount(item.bidStep()), mainPlayer.unifiedGoldIcon ? "" : "G");
    // The label tells a bidder what his bid adds to the price, not the sum that he offers. The
    // press itself is left to the `onPress` of the options.
    auto& button =
        add<ZNButtonView>(at(x, 16), {.imageName = "Auction/Auction568B2.png",
                                      .size = {columnWidth_, buttonHeight},
                                      .label = options_.isOwnSale ? Language["Sell Now"] : Language["Bid"] + step,
                                      .fontSize = 10,
                                      .onRelease = options_.onPress,
                                      .id = id + ".button"});
    // The leader has nobody to outbid, so his button stays in sight but is dimmed and can't be
    // pressed. An owner's button isn't touched by this.
    if (!options_.isOwnSale && item.lastBidderId == mainPlayer.id) {
        button.setEnabled(false);
        button.alpha = 0.5;
    }
}
