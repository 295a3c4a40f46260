/*
 * Shows the league rankings of past weeks, one week at a time, with arrows to newer and older
 * weeks. Every turn goes through turnTo, which empties the table, draws what is already known and
 * asks the server for a week that isn't in weeks_. The answer also brings the number of rounds,
 * which decides whether the bar or the notice of an empty history is seen and how far back the
 * arrows lead. The weeks are kept until the next show, which starts over from week 1.
 */
#include "features/rankings/LeagueHistory.h"

#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/Leagues.h"
#include "core/Palette.h"
#include "scene/Shape.h"
#include "ui/ActivityIndicatorView.h"

namespace {

constexpr double barHeight = 36;
constexpr double arrowDistance = 96;
constexpr double leagueHeight = 62;
constexpr double divisionHeight = 22;

// The league's emblem between two lines.
void renderLeague(Group& row, const LeagueInfo& league, double width)
{
    // The emblem is drawn at 70 percent of the league's stated size, and the lines beside it are
    // placed by that reduced width.
    const Size emblem = Size(league.League_logoWidth, league.League_logoHeight) * 0.7;
    const double lineWidth = width / 3;
    for (const int side : {-1, 1}) {
        auto& line = row.add<Image>({side * (emblem.width / 2 + 8 + lineWidth / 2), 0},
                                    {.name = concat("League/Side Line", league.row, ".png"), .size = {lineWidth, 0}});
        // The same picture serves both sides; a scale of -1 flips the left one.
        line.xScale = side;
    }
    row.add<Image>({}, {.name = concat("League/", league.League_Image), .size = emblem});
}

void renderDivision(Group& row, const std::string& numeral, double width)
{
    row.add<Shape>({}, {.size = {width, divisionHeight - 3}, .radius = 6, .fill = Palette::blueColor});
    row.add<Text>({}, {.text = numeral, .size = 12, .font = Font::Title, .color = Palette::darkBlueColor});
}

} // namespace

LeagueHistory::LeagueHistory()
{
    const Rect strip{body.x, body.y, body.width, barHeight};
    // The group sits at the strip's centre, so the label and the arrows are placed relative to the
    // middle of the bar.
    weekBar_ = add<Group>(strip.centre());
    weekBar_->add<Shape>({}, {.size = strip.grown(-3).size(), .radius = 6, .fill = Palette::lightBlueColor});
    // The label may be 2 * 96 - 40 = 152 wide, or 76 to each side. The arrows, 30 wide at a
    // distance of 96, begin at 81, which leaves 5 between them.
    weekLable_ = weekBar_->add<Text>({}, {.size = 16,
                                          .font = Font::Title,
                                          .color = Palette::darkBlueColor,
                                          .maxWidth = 2 * arrowDistance - 40,
                                          .id = "week"});
    // Weeks are counted backwards from 1, the latest, so a step of -1 leads to a newer week and 1
    // to an older one.
    newer_ = addArrow(-1);
    older_ = addArrow(1);
    emptyListLabel_ = add<Text>(body.centre(), {.text = Language["No League history avilable yet"],
                                                .size = 14,
                                                .color = Palette::darkBlueColor,
                                                .width = body.width - 100,
                                                .id = "noHistory"});
    const Rect rest{body.x, strip.bottom(), body.width, body.height - barHeight};
    table_ = add<RankingTable>({}, *this, rest, RankingTable::Columns{.showsPlainValue = true});
}

Ref<ZNButtonView> LeagueHistory::addArrow(int step)
{
    const double x = Language.mirrorX(step * arrowDistance);
    // The picture follows the side on which the arrow ends up and not its step, so that it still
    // points outwards when the layout is mirrored. The id follows the step.
    return weekBar_->add<ZNButtonView>(
        {x, 0}, {.imageName = x < 0 ? "League/Week-backbutton.png" : "League/Week-forwardbutton.png",
                 .size = {30, 30},
                 .onRelease = [this, step] { turnTo(weekNumber_ + step); },
                 .id = step < 0 ? "newerWeek" : "olderWeek"});
}

void LeagueHistory::show()
{
    // Forgetting the weeks makes each visit ask the server again. With no rounds known, the bar
    // and the notice both stay hidden until the answer tells which of them applies.
    weeks_.clear();
    maxRound_ = 0;
    weekBar_->isVisible = emptyListLabel_->isVisible = false;
    turnTo(1);
}

void LeagueHistory::turnTo(int week)
{
    weekNumber_ = week;
    table_->clear();
    // A known week appears at once. For an unknown one this just sets the label and the arrows,
    // and the rows follow with the answer.
    showWeek();
    if (weeks_.contains(week))
        return;
    const auto take = [this, week, busy = activityIndicator.hold(Language["Retrieving Ranks"])](
                          const std::map<int, LeagueWeek>& weeks, int maxRound) {
        maxRound_ = maxRound;
        // A week that the answer lacks isn't stored, so turning to it again asks the server once
        // more.
        if (const auto found = weeks.find(week); found != weeks.end())
            weeks_.insert(*found);
        weekBar_->isVisible = maxRound > 0;
        emptyListLabel_->isVisible = maxRound <= 0;
        // showWeek adds rows but never clears the table; emptying it is left to turnTo.
        showWeek();
    };
    Rank.fetchLeagueHistory({week}, shown.guard(take), shown.guard(showFailure("Fetch Rankings")));
}

void LeagueHistory::showWeek()
{
    weekLable_->setText(Language.localizedString(weekNumber_ > 1 ? "weeks ago" : "week ago", {{"num", weekNumber_}}));
    // With three rounds, week 1 has only the older arrow enabled, week 2 both, and week 3 only the
    // newer. Before the first answer maxRound_ is 0, which disables the older one as well.
    for (const auto& [arrow, isUseful] : {std::pair{newer_, weekNumber_ > 1}, {older_, weekNumber_ < maxRound_}}) {
        arrow->setEnabled(isUseful);
        arrow->alpha = isUseful ? 1 : 0.5;
    }
    if (const auto week = weeks_.find(weekNumber_); week != weeks_.end())
        for (const auto& [leagueId, players] : week->second)
            addLeague(leagueId, players);
}

void LeagueHistory::addLeague(int leagueId, const std::vector<RankedRow>& players)
{
    // Players of a league that isn't known here are left out along with their heading.
    const auto league = leagueInfoWithId(leagueId);
    if (!league)
        return;
    const double width = table_->rowWidth();
    // The emblem belongs to the league as a whole, so it is added just with the division that has
    // its lowest id. For ids 4 to 6, division 4 brings the emblem, while 5 and 6 add their strips
    // beneath it. The renderers capture copies, because they may run after this call has returned.
    if (leagueId == league->Server_League_Id_Min)
        table_->addOther(leagueHeight, [=](Group& row) { renderLeague(row, *league, width); });
    // A league with a single division gets no strip, and its numeral isn't asked for, so value()
    // is reached only where there are several divisions.
    if (league->Server_League_Id_Max > league->Server_League_Id_Min)
        table_->addOther(divisionHeight, [=, numeral = getLeagueNumber(leagueId).value()](Group& row) {
            renderDivision(row, numeral, width);
        });
    for (const RankedRow& player : players)
        table_->addRow(player, RankingTable::Look::Small);
}
