/*
 * Fills a page with one ranking. The constructor picks an entry of a constant table by the mode,
 * and that entry fixes which `RankModel` method is asked, which columns appear and whether the
 * level bar stands on top. `show` empties the list and sends the request. The answer goes to
 * `showRanking`, which splits the rows into blocks, while a failure is told and noted in
 * `isOffline`. Both ways end in `didEndLoading`, where a derived page can go on.
 */
#include "features/rankings/RankingView.h"

#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "features/tutorial/TutorialHosts.h"
#include "model/Player.h"
#include "scene/Shape.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/ZNProgressBarView.h"

// Where a ranking comes from, and how it is shown.
struct RankingSource {
    // A pointer to a const member, so that `show` can call whichever method the table names. A new
    // source has to match this signature.
    void (RankModel::*fetch)(RankModel::OnRanking, FailureCallback) const;
    RankingTable::Columns columns;
    // Above it stands how far the player is from his next level.
    bool showsLevel = false;
};

namespace {

// Splits the top rows, fills the first heading and decides the large look, so the three stay in
// step.
constexpr int largePlaces = 3;
constexpr double levelHeight = 36;

using Of = RankingTable::Of;

// In the order of `RankingMode`.
constexpr RankingSource sources[] = {
    {&RankModel::fetchGlobalRankings, {Of::Players, "XP", true}, true},
    {&RankModel::fetchTribeRankings, {Of::Tribes, "XP"}},
    {&RankModel::risingRankings, {Of::Players, "Progress", true}},
    {&RankModel::fetchLocalRankings, {Of::Players, "XP", true}},
    {&RankModel::fetchLeagueRanking, {.of = Of::Players, .value = "Weekly Score", .showsPlainValue = true}},
    {&RankModel::fetchTribeRankingsBasedOnSeeds, {Of::Tribes, "Seed"}},
};

// The widths leave a gap of 4 between caption and progress. In a row of 300 the progress is 300 -
// 90 - 24 = 186 wide and spans 104 to 290, while the caption spans 10 to 100.
void renderLevel(Group& row, double width)
{
    const Rect bar = Rect::around({}, {width, levelHeight - 4});
    constexpr double captionWidth = 90;
    const double progressWidth = width - captionWidth - 24;
    row.add<Shape>({}, {.size = bar.size(), .radius = 8, .fill = Palette::lightBlueColor});
    row.add<Text>(Language.leadingEdge(bar) + Point{Language.mirrorX(10), 0},
                  {.text = concat(Language["Level"], ": ", Language.adjustNumber(mainPlayer.level)),
                   .size = 14,
                   .font = Font::Title,
                   .color = Palette::brightBlueColor,
                   .maxWidth = captionWidth,
                   .anchor = Language.leadingAnchor(),
                   .id = "level"});
    row.add<AdjustableProgressBar>(
        Language.trailingEdge(bar) - Point{Language.mirrorX(10 + progressWidth / 2), 0},
        {.size = {progressWidth, 20},
         .initialValue = double(mainPlayer.levelProgress()),
         .label = Language.localizedString("Experience to level", {{"xp", Language.amount(mainPlayer.xpTillLevelUp())},
                                                                   {"level", mainPlayer.level + 1}}),
         .id = "levelProgress"});
}

} // namespace

RankingView::RankingView(RankingMode mode) : source_(sources[int(mode)])
{
    table = add<RankingTable>({}, *this, body, source_.columns);
}

void RankingView::show()
{
    // A page can be shown again, so the rows and the offline mark of the last visit have to go
    // before the new request.
    table->clear();
    isOffline = false;
    if (source_.showsLevel)
        table->addOther(levelHeight, [this](Group& row) { renderLevel(row, table->rowWidth()); });
    // What `hold` returns is kept in the capture and lives as long as the callback does.
    const auto take = [this, busy = activityIndicator.hold(Language["Retrieving Ranks"])](const Ranking& ranking) {
        showRanking(ranking);
    };
    // `isOffline` is set before `didEndLoading`, because a derived page may read it there.
    const auto fail = [this, tell = showFailure("Rankings")](const Failure& failure) {
        tell(failure);
        isOffline = failure.hasNeverLeft;
        didEndLoading();
    };
    (Rank.*source_.fetch)(shown.guard(take), shown.guard(fail));
    tutorialHosts.announce("Views.RankingView", *this);
}

void RankingView::showRanking(const Ranking& ranking)
{
    addIntroduction();
    std::vector<RankedRow> first;
    std::vector<RankedRow> rest;
    const bool isOfTribes = source_.columns.of == Of::Tribes;
    // Tribes all go to `rest`, so their first block is empty and `addBlock` drops it with its
    // heading.
    for (const RankedRow& row : ranking.top)
        (row.place <= largePlaces && !isOfTribes ? first : rest).push_back(row);

    const auto heading = [&](std::size_t count) {
        return Language.localizedString(isOfTribes ? "Top tribes" : "Top players", {{"num", count}});
    };
    addBlock(heading(largePlaces), first, false);
    addBlock(heading(ranking.top.size()), rest, false);
    addBlock(Language[isOfTribes ? "Near your tribe" : "Near your position"], ranking.near, true);
    didEndLoading();
}

// Nobody needs a heading with nothing beneath it.
void RankingView::addBlock(const std::string& heading, const std::vector<RankedRow>& rows, bool isNear)
{
    if (rows.empty())
        return;
    table->addHeading(heading);
    for (const RankedRow& row : rows) {
        // A player in place 2 is large among the top but small in the block around the own
        // position.
        const bool isLarge = !isNear && row.place >= 1 && row.place <= largePlaces && source_.columns.of == Of::Players;
        table->addRow(row, isLarge ? RankingTable::Look::Large : RankingTable::Look::Small, markOf(row, isNear));
    }
}
