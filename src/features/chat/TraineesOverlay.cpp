/*
 * Shows the player's trainees in a box, one row each with name and level. The box and its empty
 * list are made first, and the rows follow when getTrainees() answers.
 */
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/navigation/TribeScenes.h"
#include "features/tribe/TribeCalls.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/FormOverlay.h"

namespace {

class TraineesOverlayClass final : public FormOverlay {
    void create(const SceneParams&) override
    {
        Form& form = addBox({.title = Language["School"], .closesBeside = true});
        trainees_ = form.addList({.size = {0, 170}, .emptyText = Language["No trainees"]});
        // The indicator's hold is part of the callback, so it lasts as long as the callback is
        // kept and needs no explicit release.
        const auto take = [this, busy = activityIndicator.hold()](const std::vector<TribeMember>& trainees) {
            showTrainees(trainees);
        };
        // Guarded by the overlay's life, because the answer may come after the overlay has been
        // closed and `take` uses `this`.
        getTrainees(life.guard(take), showFailure("School"));
    }

    void showTrainees(const std::vector<TribeMember>& trainees)
    {
        // The rows get their own copy of the list, since the parameter is only a reference and the
        // row builder may outlive this call.
        trainees_->showRows(int(trainees.size()), [trainees](Group& row, const Rect& room, int index) {
            const TribeMember& trainee = trainees[index];
            // The level comes first because the name gets what it leaves: in a row 200 wide, a
            // level 50 wide leaves 142 for the name.
            const auto& level = row.add<Text>(Language.trailingEdge(room),
                                              {.text = Language["Level"] + " " + Language.adjustNumber(trainee.level),
                                               .color = Palette::middleBlueColor,
                                               .anchor = Language.trailingAnchor()});
            row.add<Text>(Language.leadingEdge(room), {.text = trainee.name,
                                                       .color = Palette::darkBlueColor,
                                                       .maxWidth = room.width - level.width() - 8,
                                                       .anchor = Language.leadingAnchor()});
        });
    }

    Ref<ListBox> trainees_;
};

} // namespace

std::unique_ptr<Scene> makeTraineesOverlay()
{
    return std::make_unique<TraineesOverlayClass>();
}
