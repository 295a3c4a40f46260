/*
 * Puts the home screen together and keeps it in step with the player. `create` builds the layers
 * once; `show` refreshes them before the screen appears, and afterwards takes up what the visit
 * brings: a fight's outcome, received cards or the first pack. `goOnWithTheDay` then lets a lesson
 * go first and holds back offers and adverts until it is over. `hide` stops the walks and the
 * weather, and later cleans up after the lessons.
 */
#include "core/BackKey.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "core/Toolbox.h"
#include "features/adverts/AdButtonView.h"
#include "features/battle/BattleOutComeView2.h"
#include "features/battle/FightScenes.h"
#include "features/home/BoostBadges.h"
#include "features/home/HomeLayout.h"
#include "features/home/HomeLessons.h"
#include "features/home/HomeNotices.h"
#include "features/home/HomeOffers.h"
#include "features/home/LevelPanel.h"
#include "features/home/RankBadges.h"
#include "features/home/RightBar.h"
#include "features/home/Village.h"
#include "features/navigation/HomeScreen.h"
#include "features/rankings/MyketGameHub.h"
#include "features/tutorial/TutorialHosts.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "scene/Shape.h"
#include "ui/Screen.h"
#include "ui/Wallet.h"
#include "ui/WeatherEffectsManager.h"

namespace {

// Leads to the game's page in the store, while a newer version is there.
class UpdateNotice final : public Group {
public:
    UpdateNotice()
    {
        add<Shape>({}, {.size = {116, 36},
                        .radius = 10,
                        .fill = Theme::overlayContentBG.withAlpha(0.85),
                        .stroke = Theme::ink,
                        .strokeWidth = 1.5});
        add<ZNButtonView>({Language.mirrorX(-17), 0},
                          {.imageName = "BattleItems/next.png",
                           .size = {74, 27},
                           .label = Language["Update App"],
                           .onRelease = [] { phone.openURL(Constants.Path_AppLinkInStore); },
                           .id = "updateApp"});
        version_ = add<Text>({Language.mirrorX(38), 0},
                             {.size = 10, .color = Palette::darkGreenColor, .maxWidth = 32, .isLeftToRight = true});
    }

    void refresh()
    {
        const std::string installed = Toolbox::getAppVersion();
        const std::string& newest = mainPlayer.latestAppVersionForNotice;
        // Both versions and a link to the store are needed: if one of them is empty the notice
        // stays hidden, as it does when the installed version passes the check against the newest.
        isVisible = !installed.empty() && !newest.empty() && !Constants.Path_AppLinkInStore.empty() &&
                    !Toolbox::checkVersionIsCorrect(newest, installed);
        version_->setText(Language.adjustNumber(newest));
    }

private:
    Ref<Text> version_;
};

// The hub of the game. It only puts its views together and tells them when to follow the player.
class Home final : public Screen, public HomeScreen {
    void create(const SceneParams&) override
    {
        // Half the size of the full picture is taken from the centre of the stage, which centres
        // the village on a screen of any size.
        village_ = add<Village>(stage.centre() - Point{Stage::fullScreen.width, Stage::fullScreen.height} * 0.5);
        if (Constants.Is_Winter)
            WeatherEffectsManager.startSnowEffect(*this);
        offers_ = add<HomeOffers>();

        // Added after the village and the offers, so that it lies above them; the lessons are
        // added later still and lie above the hud.
        hud_ = add<Group>();
        rankBadges_ = hud_->add<RankBadges>();
        adButton_ = hud_->add<AdButtonView>(HomeLayout::adButton, [this] { village_->refresh(); });
        boostBadges_ = hud_->add<BoostBadges>();
        updateNotice_ = hud_->add<UpdateNotice>(HomeLayout::updateNotice);
        rightBar_ = hud_->add<RightBar>(HomeLayout::openButton);
        levelPanel_ = hud_->add<LevelPanel>(HomeLayout::levelButton);
        lessons_ = add<HomeLessons>(Point{}, *this, *village_, *hud_);
        didShow.connect(life, [this] {
            // Whoever still reads the result of a fight comes again when he has done so.
            if (BattleOutComeView2::isOpen())
                return;
            tutorialHosts.announce(path(), *this);
            goOnWithTheDay();
        });

        // The bubble's place is given in the village's own coordinates, but the coins are caught
        // by a panel in another group, so the point is converted first.
        village_->mineGold->onCollected = [this](std::int64_t collected) {
            levelPanel_->catchCoins(village_->localToContent(HomeLayout::goldBubble), collected);
        };
        Constants.setBonusTimeSeries();
        if (MyketGameHub.isActive())
            MyketGameHub.init(true);
    }

    void show(Phase phase, const SceneParams& params) override
    {
        // Before the first frame of a fade, so that nothing is seen to change.
        if (phase == Phase::Will) {
            BackKey::_backAction = "exit";
            updateUI();
            // Bound to `shown` and not to `life`: this runs on each visit, and connections that
            // last as long as the screen would pile up.
            mainPlayer.tribeChanged.connect(shown, [this] { updateUI(); });
            WeatherEffectsManager.resumeEffects();
            return;
        }

        const auto* outcome = params.find<OutcomeParams>();
        if (outcome)
            BattleOutComeView2::open(outcome->operation);
        // With an outcome the parameters are `OutcomeParams`, so the visit falls back to a default
        // `HomeParams`.
        const auto visit = outcome ? HomeParams{} : params.as<HomeParams>();
        if (!visit.receivedCards.empty()) {
            village_->lesson = Village::Lesson::other;
            village_->animateReceivingCards(visit.receivedCards);
            hud_->isVisible = false;
        }
        // Comes after the cards, so the first pack wins over `other` when a visit brings both.
        if (Village::lessonNamed(visit.tutorial) == Village::Lesson::firstPack)
            village_->lesson = Village::Lesson::firstPack;
        // Only the first pack holds the walks back; with `other` they start as usual.
        if (village_->lesson != Village::Lesson::firstPack)
            village_->walks.start();
    }

    void startTutorialSequence(const std::string& state) override { lessons_->startTutorialSequence(state); }

    // Nothing tempts the player away from a lesson, but all of it comes when that is over.
    void goOnWithTheDay()
    {
        // The setting says that a lesson is on while `TutorialManager2` has none active, so
        // `TutorialManager` is asked to look for it.
        if (settings[Setting::isShowingTutorial].boolean() && !TutorialManager2.activeTutorialId)
            TutorialManager::checkForTutorial("Home");
        adButton_->updateButtonUI();
        offers_->isVisible = !wallet.isShowingTutorial();
        // The wait ends in a new call of this method, so a lesson that follows straight on the
        // last one is waited for too. It is bound to `shown`, like the other work of a single
        // visit.
        if (offers_->isVisible)
            tempt();
        else
            stage.await(
                shown, [] { return !wallet.isShowingTutorial(); }, [this] { goOnWithTheDay(); });
    }

    void tempt()
    {
        village_->inviteToShop(shown);
        adButton_->askForAdverts();
        HomeNotices::checkForRandomNotificationDisplay();
    }

    void hide(Phase phase) override
    {
        // Walks and effects stop as soon as the leaving begins; the lessons are cleaned up only in
        // the later phase.
        if (phase == Phase::Will) {
            village_->walks.cancelAllSequences();
            return WeatherEffectsManager.pauseEffects();
        }
        lessons_->cleanUpAfterTutorial();
    }

    void updateUI() override
    {
        // Both buildings are brought up to date before the views below are refreshed.
        mainPlayer.updatePlayerGoldBuilding();
        mainPlayer.updatePlayerBankBuilding();
        // First, because the end of a power boost changes what the mine yields.
        boostBadges_->refresh();
        village_->refresh();
        offers_->refresh();
        rankBadges_->refresh();
        adButton_->updateButtonUI();
        updateNotice_->refresh();
        levelPanel_->refresh();
    }

    // Follows a change of gold alone: only the level panel is touched, and its figure runs to the
    // new amount instead of everything being refreshed.
    void updateGold() override { levelPanel_->updateGold(Pace::Animated); }
    void animateRankUp() override { rankBadges_->showRankUp(*this); }

    Ref<Village> village_;
    Ref<HomeOffers> offers_;
    // What the tutorial may hide.
    Ref<Group> hud_;
    Ref<RankBadges> rankBadges_;
    Ref<AdButtonView> adButton_;
    Ref<BoostBadges> boostBadges_;
    Ref<UpdateNotice> updateNotice_;
    Ref<RightBar> rightBar_;
    Ref<LevelPanel> levelPanel_;
    Ref<HomeLessons> lessons_;
};

} // namespace

std::unique_ptr<Scene> makeHome()
{
    return std::make_unique<Home>();
}
