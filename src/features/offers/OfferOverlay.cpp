/*
 * Gives the offer overlays their dimmed background and heading, and turns a product's price into
 * the text of a button. Prices are kept by store, so a product may have none for the current one,
 * and the label then falls back to a plain word.
 */
#include "features/offers/OfferOverlay.h"

#include "core/CachedImageView.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "features/payments/PriceList.h"
#include "ui/Label.h"
#include "ui/ZNTimerIndicator.h"

void OfferOverlay::create(const SceneParams& params)
{
    ParentStandardBaseOverlayClass::create(params);
    mask->alpha = 0.8;
    mask->onTap = closer();
}

Group& OfferOverlay::addHeading(Point place, const Heading& heading)
{
    const Size size{heading.pictureSize, heading.pictureSize};
    auto& column = contentGroup->add<Group>(place);
    // Anchored at its lower edge, so a larger picture grows upwards and away from the title.
    column.add<CachedImageView>({}, {.name = heading.picture, .size = size, .anchor = Anchor::bottom}).blockTouches();
    column.add<Label>({0, 18}, {.text = heading.title, .size = 17, .maxWidth = heading.width});
    column.add<ZNTimerIndicator>(
        {0, 46}, {.endTime = heading.endTime, .stopsAtZero = true, .size = {104, 22}, .id = "offer.countdown"});
    return column;
}

std::optional<double> priceOf(const GoldPackInfo& product)
{
    const auto found = product.price.find(Constants.StoreID);
    return found == product.price.end() ? std::nullopt : std::optional(found->second);
}

std::string priceLabel(const GoldPackInfo& product, double factor)
{
    const std::optional<double> price = priceOf(product);
    if (!price)
        return Language["Purchase"];
    // A price of 1.99 with a factor of 1.25 gives 2.4875, which is shown as 2.49.
    const double toTheCent = std::round(*price * factor * 100) / 100;
    return Language.localizedString("Bundle Purchase Label", {{"price", moneyText(toTheCent)}});
}
