/*
 * Shows the two genders with a picture each and gives the caller the game data's row for the one
 * accepted.
 */
#include "core/Language.h"
#include "data/GameData.h"
#include "features/profile/PickerOverlay.h"

namespace {

// These ids must match those in gameData.genderData(), because accept() looks up the row by the id
// of the chosen entry.
constexpr int male = 1;
constexpr int female = 2;
constexpr double rowHeight = 46;

// Only hands the choice back: the profile page sends it with the other private details.
class GenderSelectOverlayClass final : public PickerOverlay {
    void create(const SceneParams& params) override
    {
        params_ = params.as<GenderSelectParams>();
        const std::vector<Entry> genders{{male, Language["Male"], "Cards/fruits/Coconut.png"},
                                         {female, Language["Female"], "Cards/fruits/Pear.png"}};
        // The list gets the height of two rows, 2 * 46 = 92, one for each entry.
        addPicker({.title = "Select Gender",
                   .missingChoice = "You need to select a gender.",
                   .buttonText = params_.buttonText},
                  [&](Form& form) { addEntries(form, genders, rowHeight, 2 * rowHeight); });
    }

    void accept(int genderId) override
    {
        hideWithAnimation();
        // An id without a row closes the overlay and leaves the listener uncalled.
        if (const GenderLabel* gender = findRow(gameData.genderData(), genderId))
            callIfSet(params_.onSelect, *gender);
    }

    GenderSelectParams params_;
};

} // namespace

std::unique_ptr<Scene> makeGenderSelectOverlay()
{
    return std::make_unique<GenderSelectOverlayClass>();
}
