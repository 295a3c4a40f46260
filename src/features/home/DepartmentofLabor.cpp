
/*
 * Sets up one screen with three tabs, for the mine, the bank and the lab, and opens the tab that
 * the visit asks for. `create` adds the tabs, and `show` can select one of them only after that.
 * The scene to go back to, and the card to hand back there, are passed on to the bar.
 */
#include "core/Language.h"
#include "features/home/BankView.h"
#include "features/home/MineView.h"
#include "features/home/PotionView.h"
#include "features/navigation/HomeScenes.h"
#include "features/tutorial/RetiredLessons.h"
#include "features/tutorial/TutorialHosts.h"
#include "features/tutorial/TutorialManager.h"
#include "ui/Screen.h"

namespace {

// The player's own buildings: the mine, the bank and the potion lab.
class DepartmentofLabor final : public Screen {
    void create(const SceneParams&) override
    {
        tutorialHosts.host(*this);
        didShow.connect(life, [] { TutorialManager::checkForTutorial("DepartmentofLabor"); });
        addTabBar({.showsPlayerGold = true});
        addChatButton();
        bar->addTab<MineView>({.label = Language["Mine"], .helpId = 20});
        bar->addTab<BankView>({.label = Language["Bank"], .helpId = 28});
        bar->addTab<PotionView>({.label = Language["Lab Building"], .helpId = 37});
    }

    void show(Phase phase, const SceneParams& params) override
    {
        // Nothing is done on a return, so the tab and the way back stay as the player left them.
        if (phase != Phase::Did || isReturn())
            return;
        const auto visit = params.as<LaborParams>();
        bar->previousScene = visit.previousScene;
        // 0 stands for no card.
        if (visit.evolveCard != 0)
            bar->backParams = Json{{"evolveCard", visit.evolveCard}};
        bar->selectButtonWithId(visit.selectedTab);
    }

    void startTutorialSequence(const std::string& state) override { RetiredLessons::visitMine(state, *bar); }
};

} // namespace

std::unique_ptr<Scene> makeDepartmentofLabor()
{
    return std::make_unique<DepartmentofLabor>();
}
