#include "features/navigation/ProfileScenes.h"
#include "features/profile/ProfileView.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/FormOverlay.h"

namespace {

constexpr double profileViewScale = 0.9;
constexpr int fadeTime = 700;

// Another player's page under his name. It fades in and out, where other overlays pop.
class ProfileOverlay final : public FormOverlay {
    void create(const SceneParams& params) override
    {
        const auto player = params.as<ProfileParams>();
        const Size size = ProfileView::pageSize() * profileViewScale;
        Form& form = addBox({.title = player.name, .width = size.width + 40, .closesBeside = true});
        form.addRow(size.height).add<ProfileView>({}, player.id, true).setScale(profileViewScale);

        stage.moveFrom(*contentGroup, {.time = fadeTime, .alpha = 0});
        stage.moveFrom(*mask, {.time = fadeTime, .alpha = 0});
    }

    // After a medal's details or an alert it is simply there again.
    void show(Phase, const SceneParams&) override {}

    void close() override { scenes.hideOverlay({fadeTime}); }
};

} // namespace

std::unique_ptr<Scene> makeProfileOverlay()
{
    return std::make_unique<ProfileOverlay>();
}

SceneParams sampleProfile()
{
    return ProfileParams{mainPlayer.id, mainPlayer.name};
}
