/*
 * Builds a card from its Options and leaves out the title, picture or button for which nothing is
 * given. Parts are placed from face_, the card's rectangle around its own origin, and most
 * measures are multiplied by scale_, so the numbers are those of a full-size card. textRoom()
 * divides the face: the picture ends where it begins, and the button lies below it.
 */
#include "features/shop/ShopCard.h"

#include "core/CachedImageView.h"
#include "core/Palette.h"
#include "core/Toolbox.h"

namespace {

// All of a card of full size.
constexpr double rim = 14;
constexpr Size buttonSize{104, 33};
// The share of the card's height that the picture has.
constexpr double pictureShare = 0.58;

} // namespace

ShopCard::ShopCard(const Options& options)
    : BaseView(options.id), face_(Rect::around({}, options.size)), scale_(options.size.width / fullSize.width)
{
    box = add<Image>({}, {.name = options.isSpecial ? "Shop/GV-shop-card-yellow.png" : "Shop/GV-shop-card.png",
                          .size = options.size});
    if (!options.title.empty())
        add<Text>({0, face_.top() - 15 * scale_}, {.text = options.title,
                                                   .size = 14 * scale_,
                                                   .font = Font::Title,
                                                   .color = Palette::darkBlueColor,
                                                   .maxWidth = face_.width});
    if (!options.image.empty())
        addImage(options);
    // On a card 96 wide the scale is 0.75 and the text would shrink to 8.25, so it is kept at 10.
    description = add<Text>(textRoom().centre(), {.text = options.description,
                                                  .size = std::max(11 * scale_, 10.0),
                                                  .color = Palette::darkBlueColor,
                                                  .width = textRoom().width,
                                                  .maxHeight = textRoom().height,
                                                  .id = id + ".description"});
    // The price's presence counts and not its value, so a price of 0 still gets a button. With
    // neither price nor label buyButton stays empty, and setEnabled() must not be called.
    if (options.price || !options.label.empty())
        addButton(options);
}

ZNTimerIndicator& ShopCard::addCountdown(Seconds endTime)
{
    return add<ZNTimerIndicator>({0, textRoom().top() - 8},
                                 {.endTime = endTime, .endText = {}, .size = {72, 16}, .id = id + ".countdown"});
}

// On a full-size card it runs from -92.5 + 0.58 * 185 = 14.8 down to 92.5 - 19.5 = 73, and is 128
// - 28 = 100 wide.
Rect ShopCard::textRoom() const
{
    return Rect::spanning({face_.left() + rim * scale_, face_.top() + pictureShare * face_.height},
                          {face_.right() - rim * scale_, face_.bottom() - (buttonSize.height / 2 + 3) * scale_});
}

void ShopCard::addImage(const Options& options)
{
    const Rect room =
        Rect::spanning({textRoom().left(), face_.top() + rim * scale_}, {textRoom().right(), textRoom().top()});
    image = add<CachedImageView>(room.centre(), {.name = options.image, .size = options.imageSize});
    Toolbox::fitImage(*image, room.size());
}

void ShopCard::addButton(const Options& options)
{
    // The button's middle is 2 above the card's lower edge, so nearly half of it hangs over. Its
    // top is 18.5 above that edge, just clear of the text room.
    const Point place{0, face_.bottom() - 2 * scale_};
    const ZNButtonView::Options button{.imageName = "BattleItems/next.png",
                                       .size = buttonSize * scale_,
                                       .label = options.label,
                                       .fontSize = 13 * scale_,
                                       .onRelease = options.onRelease,
                                       .id = id + ".buy"};
    if (options.price)
        buyButton = add<ZNMultilineButtonView>(
            place, {.button = button, .subText = *options.price, .subImage = options.priceIcon});
    else
        buyButton = add<ZNButtonView>(place, button);
}
