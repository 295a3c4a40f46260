/*
 * Brings the shop button's badge and countdown into line with mainPlayer.saleInfo whenever
 * update() is called.
 */
#include "features/shop/ShopButton.h"

#include "core/Toolbox.h"
#include "features/shop/ShopItem.h"
#include "model/Player.h"

ShopButton::ShopButton(Action onRelease)
    : ZNTimeIndicatorButton(
          {.button = {.imageName = "Home/GV-home-shop.png", .onRelease = std::move(onRelease), .id = "shop"},
           .countdownImageName = "Home/GV-home-sale-timer.png",
           .countdownPosition = Point{0, 23}})
{}

void ShopButton::update()
{
    // The first sale running now is the one shown, even if others run beside it.
    const auto sale = std::ranges::find_if(mainPlayer.saleInfo, checkForSale);
    if (sale == mainPlayer.saleInfo.end()) {
        // Badge and timer go together, or one would still tell of a sale that is over.
        removeBadge();
        timerGroup->removeListener();
        return;
    }
    setBadge({.text = Toolbox::percentage(sale->percent),
              .animate = true,
              .loop = true,
              .offset = {-66, 14},
              .size = {27, 27},
              .font = Font::Title,
              .fontSize = 11});
    timerGroup->addTimer(sale->endTime);
}
