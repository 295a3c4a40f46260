/*
 * Shows the mood table as a picker and sends the accepted mood to the server. `create` turns each
 * mood into an entry and leaves the box and its list to the base class, whose button calls
 * `accept` with the picked id.
 */
#include "base/Log.h"
#include "features/profile/PickerOverlay.h"
#include "features/profile/ProfileManager.h"

namespace {

constexpr double rowHeight = 33;
// The half row shows that there are more.
constexpr double listHeight = 5.5 * rowHeight;

class MoodSelectOverlayClass final : public PickerOverlay {
    void create(const SceneParams& params) override
    {
        params_ = params.as<MoodSelectParams>();
        std::vector<Entry> moods;
        for (const auto& [moodId, mood] : ProfileManager::getMoodList())
            moods.push_back({moodId, mood.text});
        // Closing the picker and a failed request both end in `params_.onFailed`, the first
        // through `onClosed`, the second through `send`.
        addPicker({.title = "SelectMood",
                   .missingChoice = "You need to select a mood.",
                   .buttonText = params_.buttonText,
                   .onClosed = params_.onFailed},
                  [&](Form& form) { addEntries(form, moods, rowHeight, listHeight); });
    }

    void accept(int moodId) override
    {
        warningLog("Mood Selected id :", moodId);
        send(ProfileManager::setMood, moodId, params_);
    }

    MoodSelectParams params_;
};

} // namespace

std::unique_ptr<Scene> makeMoodSelectOverlay()
{
    return std::make_unique<MoodSelectOverlayClass>();
}
