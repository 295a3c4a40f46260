/*
 * Draws the seal of a combo's benefit, with the gain written over it as a percentage.
 */
#include "features/cards/ComboSeal.h"

#include "core/Toolbox.h"
#include "scene/Image.h"
#include "scene/Pictures.h"
#include "ui/Label.h"

ComboSeal::ComboSeal(int benefit, double side) : BaseView("seal")
{
    const std::string name = concat("Combos/seal", benefit, ".png");
    // A benefit without a picture leaves the view empty, with no label either.
    if (!pictures.exists(name))
        return;
    add<Image>({}, {.name = name, .size = {side, side}, .id = "sealPicture"});
    add<Label>({}, {.text = Toolbox::percentage(benefit),
                    .size = 0.32 * side,
                    .maxWidth = 0.8 * side,
                    .isLeftToRight = true,
                    .id = "sealGain"});
}
