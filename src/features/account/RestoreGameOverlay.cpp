#include "core/Language.h"
#include "features/navigation/AccountScenes.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/FormOverlay.h"

namespace {

// Leaves the field room for a whole key.
constexpr double boxWidth = 390;

// Takes a restore key, and has the game loaded as that key's player. The launcher tells how that has ended.
class RestoreGameOverlayClass final : public FormOverlay {
    void create(const SceneParams& params) override
    {
        wayBack_ = params.as<RestoreGameParams>();
        Form& form = addBox({.title = Language["Restore Game"], .width = boxWidth});
        nameField_ =
            form.addField({.caption = Language["Enter Restore Code"] + ":", .text = keyToMend(), .id = "restoreKey"});
        form.addDivider();
        form.addText(Language["Restore help"]);
        form.addButton({.label = Language["Restore"], .onRelease = [this] { restore(); }, .id = "restore"});
    }

    void restore()
    {
        if (nameField_->text().empty())
            return complain("Restore", "Enter Restore Code");
        busy_ = activityIndicator.hold(Language["Restoring"]);
        gameLoad.typedKey = nameField_->text();
        gameLoad.restorePlayer(gameLoad.typedKey, {});
    }

    // One that has worked is the player's own by now.
    static std::string keyToMend()
    {
        const std::string typed = std::exchange(gameLoad.typedKey, {});
        return typed == mainPlayer.restoreKey ? "" : typed;
    }

    void close() override
    {
        if (!wayBack_.previousScene.empty())
            scenes.gotoScene(wayBack_.previousScene);
        else if (!wayBack_.previousOverlay.empty())
            scenes.showOverlay(wayBack_.previousOverlay);
        else
            scenes.showOverlay(NewInstallParams{});
    }

    RestoreGameParams wayBack_;
    Ref<TextField> nameField_;
    ActivityIndicatorView::Hold busy_;
};

} // namespace

std::unique_ptr<Scene> makeRestoreGameOverlay()
{
    return std::make_unique<RestoreGameOverlayClass>();
}
