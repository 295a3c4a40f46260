/*
 * Shows either the overview of the worlds or the stations of the current one, as
 * `questManager.mapState` says: 0 is the overview. A tap on the current world sets the state and
 * runs `zoomIntoBranch` and then `land`, which lay the two views over each other for a short
 * cross-fade. The way back sets the state to 0 and enters the scene again. `branch_` stays empty
 * during the flight, and the tutorial goes by it to choose between world and station.
 */
#include "core/Language.h"
#include "features/battle/BranchMap.h"
#include "features/battle/QuestManager.h"
#include "features/battle/QuestMapLayout.h"
#include "features/tutorial/TutorialHosts.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/Panel.h"
#include "ui/Screen.h"

namespace {

constexpr int helpId = 17;
constexpr double worldNodeScale = 1.3;
constexpr Color restingColor = Color::bytes(140, 96, 60);
constexpr int worldBounce = 400;

// The way into a world: down onto its island, and then back until all its stations are in sight.
constexpr int diveTime = 810;
constexpr double diveScale = 7;
constexpr int landingTime = 700;
constexpr double landingScale = 2.5;
constexpr int crossFadeTime = 250;

// Zooms about a point of the object, which stays where it is.
Motion zoom(Point about, double scale, int time, Easing easing)
{
    // Meant for an object that lies at 0, 0. With the point {100, 40} and scale 7 it moves to
    // {-600, -240}, and -600 + 7 * 100 is 100 again.
    return {.time = time, .x = about.x * (1 - scale), .y = about.y * (1 - scale), .scale = scale, .easing = easing};
}

// The quest map: the three worlds from above, or the stations of the current one. Each visit builds it anew.
class WorldMap final : public Screen {
    void create(const SceneParams&) override
    {
        tutorialHosts.host(*this);
        tutorialHosts.offer(*this, "pointAtFirstNode",
                            [this](const TutorialStep&, const Action& done) { pointAtFirstNode(done); });
        // The tutorial may have hidden the bar, and a dropped lesson doesn't reach the step that
        // brings it back.
        tutorialHosts.lessonDropped.connect(life, [this] { navBar->isVisible = true; });
        const Rect body = addNavigationBar({.title = Language["Quest Map"], .helpId = helpId});
        // Lies over the content, so it must let taps through to the nodes.
        add<Shape>(content->position(), Panel::rim(body.grown(Panel::borderWidth).size())).ignoresTouches = true;
    }

    void show(Phase phase, const SceneParams& params) override
    {
        // Builds once, in the first phase, so the map is there as the scene comes in.
        if (phase != Phase::Will)
            return;
        const auto map = params.as<WorldMapParams>();
        // Without parameters, as on the way back from a world, the bar stays as it was.
        if (!params.isAbsent())
            navBar->isVisible = !map.isTutorial;

        position_ = QuestManager::position();
        if (questManager.mapState == 0)
            createWorldsMap();
        else
            showBranch(map);
    }

    void showBranch(const WorldMapParams& map)
    {
        branch_ = createSubWorldMap();
        if (map.isNextSubWorld)
            branch_->openNextStation();
        else if (map.isBackSubWorld)
            branch_->decreaseProgress();
        else
            branch_->showAtOnce();
    }

    void hide(Phase phase) override
    {
        // Not before the scene is gone, or the map would vanish while it is still in sight.
        if (phase == Phase::Did)
            content->removeChildren();
    }

    void createWorldsMap()
    {
        overview_ = content->add<Group>();
        overview_->add<Image>({}, {.name = QuestMapLayout::overviewPicture(), .size = QuestMapLayout::area().size()});
        worldsView_ = overview_->add<Group>();
        // A world's number comes from the length of this list, so entries of an earlier visit
        // would shift them all.
        worlds_.clear();
        for (const Point place : QuestMapLayout::getWorldMapNodesPositions()) {
            const int world = int(worlds_.size()) + 1;
            auto& node = worldsView_->add<QuestNode>(place, {.scale = worldNodeScale, .id = concat("world", world)});
            node.addPlate(Language[concat("World Name", world)],
                          world == position_.world ? QuestNode::openColor : restingColor);
            // The current world keeps its lock for `unlock` to burst, except the first, which
            // shows none.
            if (world < position_.world || world == 1)
                node.hideLock();
            worlds_.emplace_back(node);
        }
        currentWorld().open([this] { zoomIntoBranch(); });
        // Reading the flag clears it, so the news is played only once.
        finishWorldsFrom(1, std::exchange(questManager.isNewWorldAnimationOn, false) ? Pace::Animated : Pace::AtOnce);
    }

    // One after the other; then the current one opens.
    void finishWorldsFrom(int world, Pace pace)
    {
        if (world == position_.world)
            return currentWorld().unlock(pace);

        const auto next = [=, this] { finishWorldsFrom(world + 1, pace); };
        // With the third world current and news to show, world 1 is finished at once, world 2
        // swells and gets its star, and then world 3 unlocks.
        const bool isNews = pace == Pace::Animated && world + 1 == position_.world;
        // The flag stands first so that it is read and cleared whatever `isNews` says. It gives
        // the bounce to the one world at hand, not to those after it.
        if (std::exchange(questManager.isFirstSeenWorldMap, false) || isNews)
            return worlds_[world - 1]->finishProgress(worldBounce, next);
        worlds_[world - 1]->finishProgress();
        next();
    }

    void zoomIntoBranch()
    {
        // A second tap during the dive would start it again.
        overview_->ignoresTouches = true;
        questManager.mapState = position_.world;
        stage.moveTo(*overview_, zoom(currentWorld().position(), diveScale, diveTime, Easing::inCubic));
        stage.moveTo(*worldsView_, {.time = diveTime / 2, .delay = diveTime / 4, .alpha = 0});
        // At 560 of 810 ms, so that the fade-in of the branch ends together with the dive. It
        // hangs on the overview's life, so no landing follows once that is gone.
        stage.after(overview_->life, diveTime - crossFadeTime, [this] { land(); });
    }

    void land()
    {
        BranchMap& branch = createSubWorldMap();
        branch.ignoresTouches = true;
        // Used with `moveFrom`, so it runs backwards: the branch starts 2.5 times as large about
        // its current station and settles to its true size in 950 ms.
        Motion landing =
            zoom(branch.current().position(), landingScale, crossFadeTime + landingTime, Easing::inOutCubic);
        landing.onComplete = [this, &branch] {
            branch_ = branch;
            branch.ignoresTouches = false;
            branch.finishedNodesAnimation();
        };
        stage.moveFrom(branch, landing);
        // The overview may go only now, when the branch covers it fully.
        stage.moveFrom(branch, {.time = crossFadeTime, .alpha = 0, .onComplete = [this] { overview_.remove(); }});
        stage.moveFrom(branch.nodesView(), {.time = 500, .delay = crossFadeTime, .alpha = 0});
    }

    BranchMap& createSubWorldMap()
    {
        const auto chooseDeck = [] {
            scenes.gotoScene(
                ChooseDeckParams{.mode = OperationType::quest, .previousScene = WorldMapParams::scenePath});
        };
        const auto showOverview = [] {
            questManager.mapState = 0;
            scenes.gotoScene(WorldMapParams::scenePath);
        };
        return content->add<BranchMap>({}, {.position = position_, .onQuest = chooseDeck, .onBack = showOverview});
    }

    // Of the current world, and then of its current station.
    void pointAtFirstNode(const Action& done)
    {
        const auto pointAtStation = [this, done] {
            // Asked for anew each time, because the branch may not exist yet: it gives null until
            // the player has landed.
            const auto station = [this] { return branch_ ? &branch_->current().face() : nullptr; };
            spotlight.shineOn(*this, station, [this, done] {
                navBar->isVisible = true;
                done();
            });
            spotlight.pointFromAbove();
        };
        if (branch_)
            return pointAtStation();
        // Goes on to the station once this step is done.
        spotlight.shineOn(currentWorld().face(), pointAtStation);
        spotlight.pointFromAbove();
    }

    // Worlds count from 1 and the list from 0. `at` throws if there is no such world in the list.
    QuestNode& currentWorld() const { return *worlds_.at(position_.world - 1); }

    Quests::MapPosition position_;
    Ref<Group> overview_;
    Ref<Group> worldsView_;
    std::vector<Ref<QuestNode>> worlds_;
    // Once the player has landed there.
    Ref<BranchMap> branch_;
};

} // namespace

std::unique_ptr<Scene> makeWorldMap()
{
    return std::make_unique<WorldMap>();
}
