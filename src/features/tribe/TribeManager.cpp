#include "core/Language.h"
#include "features/tribe/TribeMemberView.h"
#include "features/tribe/TribeUpgradeView.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "ui/Screen.h"

namespace {

constexpr int membersHelpId = 5;
constexpr int upgradeHelpId = 6;
constexpr int editHelpId = 7;

void goHome()
{
    scenes.gotoScene(HomeParams{});
}

// The player's tribe, with a tab for all that his position allows.
class TribeManager final : public Screen {
    void create(const SceneParams&) override { addChatButton(); }

    // His position, or the tribe, may have changed since the last visit.
    void show(Phase phase, const SceneParams&) override
    {
        if (phase != Phase::Will)
            return;
        // He may have been away in the chat or the help when he was removed.
        if (!mainPlayer.isInTribe())
            return goHome();
        mainPlayer.tribeChanged.connect(shown, goHome);

        const bool isChief = mainPlayer.positionInTribe == TribePosition::Chief;
        addTabBar();
        bar->addTab<TribeMemberView>({Language["Tribe Members"], membersHelpId});
        bar->addTab<TribeUpgradeView>({Language["Tribe Upgrade"], upgradeHelpId});
        if (isChief)
            bar->addTab({Language["Edit Tribe"], editHelpId});
        if (isChief || mainPlayer.positionInTribe == TribePosition::Elder)
            bar->addTab({Language["Invite Player"], membersHelpId});
    }
};

} // namespace

std::unique_ptr<Scene> makeTribeManager()
{
    return std::make_unique<TribeManager>();
}
