/*
 * Builds the rank badges of the home screen and plays the effect for a rise in rank. refresh()
 * replaces the badges with new ones from mainPlayer: the league if it is unlocked and its info is
 * found, else the global rank, and the tribe's rank for a member. It keeps the player's own badge
 * in ownBadge_, from whose position showRankUp() starts its glow and arrow. Before the first
 * refresh there is no such badge, and showRankUp() does nothing.
 */
#include "features/home/RankBadges.h"

#include "core/Constants.h"
#include "core/Language.h"
#include "features/home/HomeLayout.h"
#include "features/navigation/RankingScenes.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "ui/AudioManager.h"

namespace {

constexpr Point figurePlace{0, 17};
constexpr double plateHeight = 14;

Action openRankings(int tab)
{
    return [tab] { scenes.gotoScene(RankingsParams{.selectedTab = tab}); };
}

} // namespace

RankBadge::RankBadge(const Options& options)
    : ZNButtonView({.imageName = options.picture, .size = {0, 46}, .onRelease = options.onRelease, .id = options.id})
{
    // Added before the figure, so that it lies beneath it. A radius of half the height rounds the
    // ends fully.
    plate_ = add<Shape>(figurePlace, {.radius = plateHeight / 2, .fill = Theme::ink});
    figure_ = add<Text>(figurePlace, {.size = 12, .font = Font::Title, .maxWidth = 40});
    setFigure(options.figure);
}

void RankBadge::setFigure(const std::string& figure)
{
    figure_->setText(Language.adjustNumber(figure));
    // Measured after the text is set, since the plate follows its width: 10 gives the minimum of
    // 22, and 30 gives 38.
    plate_->setSize({std::max(22.0, figure_->width() + 8), plateHeight});
}

void RankBadges::refresh()
{
    removeChildren();
    const auto addBadge = [this](Point slot, const std::string& picture, int rank, Action onRelease, const char* name) {
        return Ref(add<RankBadge>(slot, {picture, toText(rank), std::move(onRelease), name}));
    };

    // Empty in two cases, a level too low or a league id without info, and both fall back to the
    // global rank.
    const auto league = mainPlayer.level >= Constants.UnlockLevel_League
                            ? leagueInfoWithId(mainPlayer.leagueId.value_or(0))
                            : std::nullopt;
    const auto openLeague = [] { scenes.gotoScene(LeagueParams{}); };
    ownBadge_ = league ? addBadge(HomeLayout::upperRank, concat("Home/League-", league->row, ".png"),
                                  mainPlayer.leagueRank, openLeague, "league")
                       : addBadge(HomeLayout::lowerRank, "Home/GV-home-rank.png", mainPlayer.rank,
                                  openRankings(RankingsParams::globalTab), "rank");
    // The tribe takes whichever slot the player's own badge has left free.
    if (mainPlayer.isInTribe())
        addBadge(league ? HomeLayout::lowerRank : HomeLayout::upperRank, "Home/GV-home-tribe-rank.png",
                 mainPlayer.tribe->rank, openRankings(RankingsParams::tribesTab), "tribeRank");
}

void RankBadges::showRankUp(Group& screen) const
{
    if (!ownBadge_)
        return;
    AudioManager.playEffect("Audio/GV-rank-up.wav");
    // The badge's position is relative to this group, so the effect meets the badge only if the
    // group itself is not shifted within the screen.
    auto& effect = screen.add<Group>(ownBadge_->position());
    effect.ignoresTouches = true;

    auto& glow = effect.add<Image>({}, {.name = "General/GV-rankup-glow.png", .size = {80, 80}});
    glow.setScale(0.1);
    glow.alpha = 0;
    stage.moveTo(glow, {.time = 300, .scale = 1, .alpha = 0.8});
    // Waits out the 300 ms of the first move, so that the glow swells before it shrinks.
    stage.moveTo(glow, {.time = 500, .delay = 300, .scale = 0.1, .alpha = 0});

    auto& arrow = effect.add<Image>({}, {.name = "General/GV-rankup-arrow.png", .id = "rankUp"});
    arrow.alpha = 0;
    stage.moveTo(arrow, {.time = 200, .alpha = 1});
    stage.moveTo(arrow, {.time = 300, .delay = 400, .alpha = 0});
    // Ends last, at 900 ms, after the glow at 800 and the arrow's fade at 700, so removing the
    // whole effect here cuts nothing short.
    stage.moveTo(arrow, {.time = 700, .delay = 200, .y = -80, .onComplete = [&effect] { effect.removeSelf(); }});
}
