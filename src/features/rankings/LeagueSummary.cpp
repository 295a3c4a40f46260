/*
 * Lays out a strip in three parts, with the league's emblem, its prizes, and a column with the
 * time left above the player's rank and seeds. The constructor reads mainPlayer and Rank once, so
 * they must be filled before it runs; afterwards just the time is refreshed, by a clock event.
 * While the parts are built, the areas of the prizes and the seeds are remembered, and highlight()
 * later draws its frames around them.
 */
#include "features/rankings/LeagueSummary.h"

#include "core/ClockEvents.h"
#include "core/Language.h"
#include "core/LeagueName.h"
#include "core/Leagues.h"
#include "core/Palette.h"
#include "core/ServerTime.h"
#include "core/Toolbox.h"
#include "features/rankings/Rank.h"
#include "model/Player.h"
#include "scene/Image.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "scene/Text.h"
#include "ui/Exhibits.h"

namespace {

constexpr double gap = 6;
constexpr double logoWidth = 84;
constexpr double standingWidth = 172;
constexpr double boxHeight = 36;
constexpr double prizeHeight = 18;
constexpr int blinkPeriod = 3000;

void addBox(Group& group, const Rect& box)
{
    group.add<Shape>(
        box.centre(),
        {.size = box.size(), .radius = 6, .fill = Palette::whiteColor, .stroke = Palette::blueColor, .strokeWidth = 2});
}

// The picture stands near the leading edge and the number is centred in what remains. In a box 83
// wide with a picture of 18, the picture covers 8 to 26 from the edge and the number may take 47,
// from 27 to 74.
void addFigure(Group& group, const Rect& box, const char* picture, Size size, std::int64_t value, const char* name)
{
    addBox(group, box);
    const Point start = Language.leadingEdge(box);
    group.add<Image>(start + Point{Language.mirrorX(gap + size.width / 2 + 2), 0}, {.name = picture, .size = size});
    group.add<Text>(box.centre() + Point{Language.mirrorX(size.width / 2), 0},
                    {.text = Language.adjustNumber(value),
                     .size = 13,
                     .color = Palette::darkBlueColor,
                     .maxWidth = box.width - size.width - 3 * gap,
                     .id = name});
}

} // namespace

LeagueSummary::LeagueSummary(double width) : BaseView("leagueSummary")
{
    const Rect all = Rect::around({}, {width, height - 4});
    add<Shape>({}, {.size = all.size(), .radius = 8, .fill = Palette::lightBlueColor});
    // As if the language began on the left; each part is mirrored as a whole.
    const auto part = [&](double from, double to) {
        // Turns distances from the leading edge into a rectangle around the view's centre. At a
        // width of 400 the emblem's part runs from 6 to 90, so its centre is 48 - 200 = -152, or
        // 152 if mirrored.
        return Rect::around({Language.mirrorX((from + to) / 2 - width / 2), 0}, {to - from, all.height});
    };
    // If no league is found the emblem's place stays empty, and the other parts don't move.
    if (const auto league = leagueInfoWithId(mainPlayer.leagueId.value_or(0)))
        addEmblem(*league, part(gap, gap + logoWidth));
    // The middle part gets what the two fixed ones leave, which is the width less 280. A strip has
    // to be wider than that.
    addPrizes(part(gap + logoWidth + gap, width - standingWidth - 2 * gap));
    addStanding(part(width - standingWidth - gap, width - gap));
    // The event is tied to this view's life. The first call follows at once, since the text would
    // otherwise stay empty until the next event; both need the text that addStanding() makes.
    minClickEvent.connect(life, [this] { showTime(); });
    showTime();
}

void LeagueSummary::addEmblem(const LeagueInfo& league, const Rect& room)
{
    add<Image>(room.centre(), {.name = concat("League/", league.League_Image),
                               .size = Size(league.League_logoWidth, league.League_logoHeight),
                               .id = "emblem"});
}

void LeagueSummary::addPrizes(const Rect& room)
{
    const auto write = [&](double y, const std::string& text, double size, Font font) -> Text& {
        return add<Text>(Point{Language.leadingEdge(room).x, y}, {.text = text,
                                                                  .size = size,
                                                                  .font = font,
                                                                  .color = Palette::darkBlueColor,
                                                                  .maxWidth = room.width,
                                                                  .anchor = Language.leadingAnchor()});
    };
    // Heights count from the middle of the strip and grow downwards: the title is at -30, the
    // prizes at -7, 11 and 29.
    write(-30, concat(Language["League"], " ", leagueName(mainPlayer.leagueId.value_or(0))), 16, Font::Title);

    const auto& ranges = Rank.winnerRanges;
    const std::string power = Language.shortAmount(mainPlayer.rewardAVGPower);
    const auto range = [](int first, int last) {
        return Language.localizedString("League Places", {{"first", first}, {"last", last}});
    };
    // Places with the number of cards they win. With the default ranges the first gets 3, places 2
    // to 10 get 2, and 11 to 50 get 1.
    const std::pair<std::string, int> prizes[] = {
        {"1", 3}, {range(ranges.secondMin, ranges.secondMax), 2}, {range(ranges.thirdMin, ranges.thirdMax), 1}};
    for (double y = -7; const auto& [places, cards] : prizes) {
        // One card has a wording of its own.
        const std::string prize = Language.localizedString(cards > 1 ? "League Rewards" : "League Reward",
                                                           {{"num", cards}, {"power", power}});
        const Text& line = write(y, concat(Language.adjustNumber(places), ") ", prize), 12, Font::Text);
        // Grows to enclose the three lines. The first one replaces the empty rectangle instead of
        // being joined to it, so that the frame fits the text alone.
        prizes_ = prizes_.isEmpty() ? line.bounds() : prizes_.joined(line.bounds());
        y += prizeHeight;
    }
}

void LeagueSummary::addStanding(const Rect& room)
{
    // Two rows of 36 with a gap of 6 have their centres at -21 and 21.
    const Rect upper = Rect::around({room.centre().x, -(boxHeight + gap) / 2}, {room.width, boxHeight});
    addBox(*this, upper);
    time_ = add<Text>(upper.centre(), {.size = 15,
                                       .font = Font::Title,
                                       .color = Palette::darkBlueColor,
                                       .maxWidth = upper.width - 2 * gap,
                                       .id = "leagueTime"});

    // Two boxes share the lower row: of 172, each gets (172 - 6) / 2 = 83, with centres 44.5 to
    // either side. A side of -1 is the leading one.
    const Size half{(room.width - gap) / 2, boxHeight};
    const auto lower = [&](double side) {
        return Rect::around({room.centre().x + Language.mirrorX(side * (half.width + gap) / 2), (boxHeight + gap) / 2},
                            half);
    };
    addFigure(*this, lower(-1), "BattleItems/rank.png", {18, 21}, mainPlayer.leagueRank, "leagueRank");
    // Kept for highlight(), which frames the whole box and not just the number.
    seeds_ = lower(1);
    addFigure(*this, seeds_, "LiveBattle/score.png", {14, 19}, mainPlayer.weeklyScore, "weeklyScore");
}

void LeagueSummary::showTime()
{
    // Worked out from the end time at each call, so a missed event does no lasting harm.
    time_->setText(Toolbox::getRemainingTime(secondsLeft(mainPlayer.leagueEndTime)));
}

Ref<Group> LeagueSummary::highlight()
{
    // Added after everything else, as one group, so that a single remove() by the caller takes
    // both frames away.
    auto& frames = add<Group>();
    for (const Rect& part : {prizes_, seeds_}) {
        const Rect box = part.grown(4);
        frames.add<Shape>(
            box.centre(),
            {.size = box.size(), .radius = 8, .fill = Color::clear(), .stroke = Palette::roseColor, .strokeWidth = 2});
    }
    exhibits.add(frames);
    stage.blink(frames, blinkPeriod);
    return frames;
}
