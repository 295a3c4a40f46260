#include "core/Language.h"
#include "core/Leagues.h"
#include "core/Palette.h"
#include "data/TutorialData.h"
#include "features/navigation/RankingScenes.h"
#include "features/rankings/LeagueHistory.h"
#include "features/rankings/LeagueSummary.h"
#include "features/rankings/RankingView.h"
#include "features/tutorial/TutorialHosts.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Player.h"
#include "scene/Shape.h"
#include "ui/Screen.h"
#include "ui/ZNNumberLabelView.h"

namespace {

constexpr int rankingHelpId = 29;
constexpr int leaguesHelpId = 30;
constexpr int historyHelpId = 31;
constexpr int leaguesTab = 2;

// The ranking of the player's own league. Ticks and skulls say who would go up or down if the week ended now.
class LeagueRankingView final : public RankingView {
public:
    LeagueRankingView() : RankingView(RankingMode::League)
    {
        tutorialHosts.offer(*this, "callHighlight", [this](const TutorialStep& step, Action done) {
            explain_ = [this, step, done] { highlightRewardsAndSeed(step, done); };
        });
    }

private:
    void addIntroduction() override
    {
        table->addOther(LeagueSummary::height,
                        [this](Group& row) { summary_ = row.add<LeagueSummary>({}, table->rowWidth()); });
    }

    std::string markOf(const RankedRow& row, bool isNear) const override
    {
        if (isNear && row.place <= Rank.leagueRising)
            return "League/GV-tick.png";
        return row.place >= Rank.leagueFalling ? "League/GV-death-skull.png" : "";
    }

    // The tutorial's step waits for the ranking.
    void didShowRanking() override
    {
        if (const Action explain = std::exchange(explain_, {}))
            explain();
    }

    void highlightRewardsAndSeed(const TutorialStep& step, const Action& done) const
    {
        const auto finish = [frames = summary_->highlight(), done] {
            frames.remove();
            done();
        };
        TutorialManager2.processInformativeTutorial(step, finish);
    }

    Ref<LeagueSummary> summary_;
    Action explain_;
};

// The picture of all leagues, and what a victory pays in the player's own and in the next one.
class MyLeague final : public TabContentView {
    void show() override
    {
        removeChildren();
        const Rect room = body.grown(-4);
        const double width = std::min(room.width, room.height * League_Info_Image_Width / League_Info_Image_Height);
        const Size size{width, width * League_Info_Image_Height / League_Info_Image_Width};
        add<Shape>(body.centre(), {.size = size, .radius = 5, .fill = Palette::leagueInfoBackgroundColor});
        add<Image>(body.centre(), {.name = "League/League_Info_BG.png", .size = size}).alpha = 0.4;
        add<Image>(body.centre(), {.name = "League/League_Info_FG.png", .size = size});
        if (!mainPlayer.betterLeagueTutorial)
            return;
        addBonus(0, "Current League Bonus", mainPlayer.currentLeagueBonus, "currentGoldBonus");
        if (mainPlayer.nextLeagueBonus > 0)
            addBonus(1, "Next League Bonus", mainPlayer.nextLeagueBonus, "nextGoldBonus");
    }

    void addBonus(int line, const char* caption, std::int64_t gold, const char* name)
    {
        const Point start = Language.leadingEdge(body.grown(-12));
        const double y = body.top() + 20 + line * 24;
        const auto& text = add<Text>(Point{start.x, y}, {.text = Language[caption] + ": ",
                                                         .size = 12,
                                                         .color = Theme::colorsSet::blackColor,
                                                         .maxWidth = 160,
                                                         .anchor = Language.leadingAnchor()});
        add<ZNGoldLabelView>({start.x + Language.mirrorX(text.width() + 8), y},
                             {.value = gold,
                              .fontSize = 13,
                              .image = "BattleItems/GV-Outcome-gold.png",
                              .anchor = Language.leadingAnchor(),
                              .id = name});
    }
};

class LeagueScene final : public Screen {
    void create(const SceneParams&) override
    {
        addChatButton();
        addTabBar();
        bar->addTab<LeagueRankingView>({Language["My League"], rankingHelpId});
        bar->addTab<MyLeague>({Language["League"], leaguesHelpId});
        bar->addTab<LeagueHistory>({Language["League History"], historyHelpId});
        tutorialHosts.host(*this);
        tutorialHosts.offer(*this, "pointAtLeagues", [this](const TutorialStep&, Action done) {
            if (!mainPlayer.betterLeagueTutorial)
                return;
            bar->button(leaguesTab)->tutorialCallback = std::move(done);
            bar->pointAtTab(leaguesTab);
        });
    }

    void show(Phase phase, const SceneParams& params) override
    {
        if (phase == Phase::Will)
            bar->selectButtonWithId(params.as<LeagueParams>().selectedTab);
    }
};

} // namespace

std::unique_ptr<Scene> makeLeagueScene()
{
    return std::make_unique<LeagueScene>();
}
