/*
 * Builds the screen about the player's league, with tabs for its current ranking, the stairs of
 * leagues and past weeks. create() adds the tabs and offers the tutorial two actions: one waits
 * inside LeagueRankingView until the ranking has loaded, the other shines on the button of the
 * second tab. The bonuses and thresholds drawn here come from mainPlayer and Rank, which a ranking
 * request fills before its callback runs. show() picks the tab that the scene's parameters name.
 */
#include "core/Language.h"
#include "core/Leagues.h"
#include "data/TutorialData.h"
#include "features/navigation/RankingScenes.h"
#include "features/rankings/LeagueHistory.h"
#include "features/rankings/LeagueSummary.h"
#include "features/rankings/RankingView.h"
#include "features/tutorial/TutorialHosts.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Player.h"
#include "scene/Shape.h"
#include "ui/Exhibits.h"
#include "ui/Label.h"
#include "ui/Screen.h"
#include "ui/ZNNumberLabelView.h"

namespace {

constexpr int rankingHelpId = 29;
constexpr int leaguesHelpId = 30;
constexpr int historyHelpId = 31;
// These two have to match the order in which create() adds the tabs: the ranking first, the
// leagues second.
constexpr int rankingTab = 1;
constexpr int leaguesTab = 2;

// The ranking of the player's own league. Ticks and skulls say who would go up or down if the week ended now.
class LeagueRankingView final : public RankingView {
public:
    LeagueRankingView() : RankingView(RankingMode::League) {}

    void show() override
    {
        // Reset before the base class shows the ranking, so that a load that ends within that call
        // still counts.
        hasLoaded_ = false;
        RankingView::show();
    }

    // Once the ranking has come. If it never does, there is nothing to explain; offline, the lesson begins again.
    void explain(const TutorialStep& step, const Action& done)
    {
        // Kept until didEndLoading() runs it. The step and the callback are copied, since the
        // ranking may come long after this call has returned.
        explain_ = [this, step, done] {
            if (isOffline)
                return TutorialManager2.resetTutorialState();
            // Without a summary there is nothing to frame, so the lesson goes on at once.
            summary_ ? highlightRewardsAndSeed(step, done) : done();
        };
        // The ranking is already there and no further load would set the lesson off.
        if (hasLoaded_)
            didEndLoading();
    }

private:
    void addIntroduction() override
    {
        table->addOther(LeagueSummary::height,
                        [this](Group& row) { summary_ = row.add<LeagueSummary>({}, table->rowWidth()); });
    }

    std::string markOf(const RankedRow& row, bool isNear) const override
    {
        // A tick is drawn just among the neighbours, a skull in either list. With a rising place
        // of 3 and a falling one of 40, neighbour 3 gets a tick, 4 to 39 get nothing and 40 gets a
        // skull.
        if (isNear && row.place <= Rank.leagueRising)
            return "League/GV-tick.png";
        return row.place >= Rank.leagueFalling ? "League/GV-death-skull.png" : "";
    }

    void didEndLoading() override
    {
        hasLoaded_ = true;
        // Emptied before it runs, so that a later load doesn't repeat the lesson.
        if (const Action explain = std::exchange(explain_, {}))
            explain();
    }

    void highlightRewardsAndSeed(const TutorialStep& step, const Action& done) const
    {
        // The frames are drawn right here, before the tutorial speaks, and go away when it calls
        // back.
        const auto finish = [frames = summary_->highlight(), done] {
            frames.remove();
            done();
        };
        TutorialManager2.processInformativeTutorial(step, finish);
    }

    Ref<LeagueSummary> summary_;
    bool hasLoaded_ = false;
    Action explain_;
};

// The picture of all leagues, and what a victory pays in the player's own and in the next one.
class MyLeague final : public TabContentView {
    void show() override
    {
        // Draws at once with what is known. If the bonus is still 0, the reply writes it to
        // mainPlayer and the picture is drawn again; draw() itself asks for nothing, so a reply
        // without a bonus starts no loop.
        draw();
        // Only a league's ranking tells what it pays, and a load may have brought another league.
        if (mainPlayer.currentLeagueBonus == 0)
            Rank.fetchLeagueRanking(shown.guard([this](const Ranking&) { draw(); }), {});
    }

    void draw()
    {
        // draw() may run twice in one visit, and the second picture has to replace the first.
        removeChildren();
        const Rect room = body.grown(-4);
        // The largest size that fits without distortion. With a picture twice as wide as high, a
        // room of 300 by 100 gives a width of 200, and so a height of 100.
        const double width = std::min(room.width, room.height * League_Info_Image_Width / League_Info_Image_Height);
        const Rect picture =
            Rect::around(body.centre(), {width, width * League_Info_Image_Height / League_Info_Image_Width});
        add<Image>(picture.centre(), {.name = "League/League_Info_BG.png", .size = picture.size()});
        // The stairs rise from where reading begins, and leave room for two lines above the lowest.
        add<Image>(picture.centre(), {.name = "League/League_Info_FG.png", .size = picture.size()}).xScale =
            Language.mirrorX(1);
        // An invisible shape stands for the stairs among the exhibits. Its centre lies a tenth of
        // the height below the middle, so it covers the lower four fifths: at a height of 200,
        // from -60 to 100.
        exhibits.add(add<Shape>(picture.centre() + Point{0, 0.1 * picture.height},
                                {.size = {picture.width, 0.8 * picture.height}, .fill = Color::clear()}));
        if (!mainPlayer.betterLeagueTutorial)
            return;
        // Beside the mentor who speaks of the stairs.
        const Point corner = Language.leadingEdge(picture) + Point{Language.mirrorX(64), 32 - picture.height / 2};
        // The first line lies 32 below the picture's top, the second 24 further down.
        addBonus(corner, "Current League Bonus", mainPlayer.currentLeagueBonus, "currentGoldBonus");
        if (mainPlayer.nextLeagueBonus > 0)
            addBonus(corner + Point{0, 24}, "Next League Bonus", mainPlayer.nextLeagueBonus, "nextGoldBonus");
    }

    void addBonus(Point start, const char* caption, std::int64_t gold, const char* name)
    {
        const auto& text = add<Label>(
            start, {.text = Language[caption] + ": ", .size = 13, .maxWidth = 130, .anchor = Language.leadingAnchor()});
        // The amount follows the caption as it was really laid out: after one 100 wide it starts
        // 108 from the caption's start, to the left where the language is mirrored.
        add<ZNGoldLabelView>(start + Point{Language.mirrorX(text.width() + 8), 0},
                             {.value = gold,
                              .fontSize = 13,
                              .labelColor = Palette::whiteColor,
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
        auto& ranking = bar->addTab<LeagueRankingView>({Language["My League"], rankingHelpId});
        bar->addTab<MyLeague>({Language["League"], leaguesHelpId});
        bar->addTab<LeagueHistory>({Language["League History"], historyHelpId});
        tutorialHosts.host(*this);
        tutorialHosts.offer(*this, "callHighlight", [this, &ranking](const TutorialStep& step, const Action& done) {
            // The tab is chosen before explain() is called. Showing it forgets an earlier load, so
            // the lesson waits for the fresh ranking instead of running on the old one.
            if (bar->selectedTab() != rankingTab)
                bar->selectButtonWithId(rankingTab);
            ranking.explain(step, done);
        });
        tutorialHosts.offer(*this, "pointAtLeagues", [this](const TutorialStep&, Action done) {
            // The lesson goes straight on if the flag is off, when the bonuses aren't drawn
            // either, or if the tab is already open.
            if (!mainPlayer.betterLeagueTutorial || bar->selectedTab() == leaguesTab)
                return done();
            spotlight.shineOn(*bar->button(leaguesTab), std::move(done));
        });
    }

    void show(Phase phase, const SceneParams& params) override
    {
        // Other phases leave the selection alone.
        if (phase == Phase::Will)
            bar->selectButtonWithId(params.as<LeagueParams>().selectedTab);
    }
};

} // namespace

std::unique_ptr<Scene> makeLeagueScene()
{
    return std::make_unique<LeagueScene>();
}
