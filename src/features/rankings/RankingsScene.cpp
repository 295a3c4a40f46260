/*
 * Shows the rankings as tabs of one bar, each a `RankingView` with its own mode. Which tabs there
 * are depends on the player's membership in a tribe and on the server, so the bar is built at the
 * first show and again whenever the membership has changed.
 */
#include "core/Constants.h"
#include "core/Language.h"
#include "features/navigation/RankingScenes.h"
#include "features/rankings/RankingView.h"
#include "model/Player.h"
#include "ui/Screen.h"

namespace {

constexpr int playersHelpId = 10;
constexpr int tribesHelpId = 13;

// "mycountry" and "local" never have regions, "global" has them only if the constant allows it,
// and other server types do.
bool hasRegions()
{
    const std::string& server = Build::_serverType;
    return server != "mycountry" && server != "local" && (server != "global" || Constants.Can_Open_Local_Ranking);
}

// The rankings of players and, for a member of a tribe, those of tribes.
class RankingsScene final : public Screen {
    void create(const SceneParams&) override { addChatButton(); }

    void show(Phase phase, const SceneParams& params) override
    {
        if (phase != Phase::Will)
            return;
        // Tabs made for the same membership are kept from one visit to the next.
        if (!bar || isForMember_ != mainPlayer.isInTribe())
            addTabs();
        // The change happens while the scene is visible, so the new bar has to be resumed by hand.
        mainPlayer.tribeChanged.connect(shown, [this] {
            addTabs();
            bar->resume();
        });
        // Comes last, since the tab must exist before it can be selected.
        bar->selectButtonWithId(params.as<RankingsParams>().selectedTab);
    }

    void addTabs()
    {
        isForMember_ = mainPlayer.isInTribe();
        const auto addTab = [this](const char* title, int helpId, RankingMode mode) {
            bar->addTab<RankingView>({Language[title], helpId}, mode);
        };
        addTabBar();
        addTab("Global", playersHelpId, RankingMode::Players);
        if (isForMember_)
            addTab(hasRegions() ? "Tribes" : "Tribes Based On XP", tribesHelpId, RankingMode::Tribes);
        if (hasRegions())
            addTab("Local", playersHelpId, RankingMode::Local);
        else if (isForMember_)
            addTab("Tribes Based On Seed", tribesHelpId, RankingMode::TribesBySeeds);
    }

    // For whom the tabs were made.
    bool isForMember_ = false;
};

} // namespace

std::unique_ptr<Scene> makeRankingsScene()
{
    return std::make_unique<RankingsScene>();
}
