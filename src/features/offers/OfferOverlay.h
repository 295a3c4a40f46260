#pragma once

#include "model/Offers.h"
#include "scene/StepsAside.h"
#include "ui/ParentStandardBaseOverlayClass.h"

// What the overlays of bundle and ladder share. A tap beside them closes them, and they outlast the dialogs of a
// purchase.
class OfferOverlay : public ParentStandardBaseOverlayClass, public StepsAside {
public:
    void create(const SceneParams& params) override;

protected:
    struct Heading {
        std::string picture;
        double pictureSize;
        std::string title;
        double width;
        Seconds endTime;
    };

    // The picture stands on that place; the title and the countdown hang beneath it.
    Group& addHeading(Point place, const Heading& heading);
};

// Nothing if the product has none in this store.
std::optional<double> priceOf(const GoldPackInfo& product);
// For a button. The factor gives the price without the discount.
std::string priceLabel(const GoldPackInfo& product, double factor = 1);
