/*
 * Holds three tabs, for the profile, the rewards and the achievements, and keeps them up to date.
 * The tabs are built once in create; before each appearance show refreshes all three and then
 * selects the tab that was asked for. Leaving the scene is the moment at which the profile's
 * private details are sent to the server.
 */
#include "core/Analytics.h"
#include "core/Language.h"
#include "features/navigation/AccountScenes.h"
#include "features/profile/ProfileView.h"
#include "features/profile/RewardsView.h"
#include "features/rewards/AchievementsView.h"
#include "features/tutorial/TutorialManager.h"
#include "model/Player.h"
#include "scene/Stage.h"
#include "ui/EffectsManager.h"
#include "ui/Screen.h"

namespace {

constexpr int profileHelpId = 34;
constexpr int rewardsHelpId = 2;
constexpr int achievementsHelpId = 3;

// The player's profile, the codes and pages that bring rewards, and the achievements.
class SocialScene final : public Screen {
    void create(const SceneParams&) override
    {
        addTabBar();
        profileView_ = bar->addTab<ProfileView>({Language["Profile"], profileHelpId});
        // The connection is bound to life, because the lambda uses this and must not be called
        // once the scene is gone.
        mainPlayer.tribeChanged.connect(life, [this] { profileView_->checkForUpdate(); });
        rewardsView_ = bar->addTab<RewardsView>({Language["Rewards"], rewardsHelpId});
        achievementsView_ = bar->addTab<AchievementsView>({Language["Achievements"], achievementsHelpId});
        addChatButton();
    }

    void show(Phase phase, const SceneParams& params) override
    {
        // The tutorial waits until the scene has appeared; the refresh below belongs to the phase
        // before that.
        if (phase == Phase::Did)
            return TutorialManager::checkForTutorial("SocialScene");
        Analytics::logEvent("Social Scene Shown");
        profileView_->checkForUpdate();
        rewardsView_->repaint();
        achievementsView_->repaint();
        const int tab = params.as<SocialParams>().selectedTab;
        // A number without a button in the bar falls back to the profile tab.
        bar->selectButtonWithId(bar->button(tab) ? tab : SocialParams::profileTab);
    }

    void hide(Phase phase) override
    {
        // Sent as the hiding starts, and just once for each departure, since the later phase is
        // ignored.
        if (phase == Phase::Will)
            profileView_->sendPrivateInfoToServer();
    }

    void startTutorialSequence(const std::string& state) override
    {
        if (state != ProfileCourse::ownPage)
            return;
        // The lesson takes place on the profile page, so its tab must be in front before the steps
        // begin, whichever tab was open.
        bar->selectButtonWithId(SocialParams::profileTab);
        profileView_->profileTutorialSteps();
        EffectsManager.sparkle(*this, 2000, Rect::around(stage.centre(), {400, 400}), 200);
    }

    Ref<ProfileView> profileView_;
    Ref<RewardsView> rewardsView_;
    Ref<AchievementsView> achievementsView_;
};

} // namespace

std::unique_ptr<Scene> makeSocialScene()
{
    return std::make_unique<SocialScene>();
}
