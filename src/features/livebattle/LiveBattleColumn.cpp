/*
 * Lists the helpers of one side in a panel that starts out with just a league emblem. Each update
 * opens the header if a call or a helper calls for it, adds a row for any helper not yet listed,
 * and then passes the battle on to the rows. Rows are added but not taken away. Both sides share
 * this code, with `outwards` mirroring the header.
 */
#include "features/livebattle/LiveBattleColumn.h"

#include "base/Strings.h"
#include "core/Language.h"
#include "core/Leagues.h"
#include "features/livebattle/BoardLook.h"
#include "model/Player.h"
#include "scene/Stage.h"
#include "ui/Label.h"

namespace {

constexpr double margin = 4;
constexpr double headerHeight = 22;
// Taller than the header by 4, so the emblem stands out 2 above and 2 below it.
constexpr double emblemHeight = 26;
// The emblem flies into its corner, and the header grows out of it.
constexpr int flightTime = 700;
// Also sets when the title starts to fade in: halfway through the bar's growth, at 700 + 200 =
// 900.
constexpr int growthTime = 400;
constexpr int joiningTime = 500;

constexpr Color ownColor = Color::hex(0x4f9a24);
constexpr Color enemyColor = Color::hex(0xc5362e);

} // namespace

LiveBattleColumn::LiveBattleColumn(const Options& options)
    : BaseView(options.isOwn ? "friends" : "enemies"), options_(options)
{
    add<Shape>({}, BoardLook::panel(options.size));
    // The header's share of the height, with a margin on either side: 22 + 8 = 30. In a panel 200
    // high the list is 166 high with its centre at 13, so it runs from -70 to 96.
    const double top = headerHeight + 2 * margin;
    scroller_ =
        add<ScrollView>({0, (top - margin) / 2}, {.size = {options.size.width, options.size.height - top - margin}});
    // The player's own league in both columns. Without a known one, the first in the table serves.
    const LeagueInfo league = leagueInfoWithId(mainPlayer.leagueId.value_or(0)).value_or(League_Info[0]);
    league_ = add<Image>({}, {.name = concat("League/", league.League_Image),
                              .size = Size(league.League_logoWidth, league.League_logoHeight) * 0.8,
                              .id = id + ".league"});
}

void LiveBattleColumn::update(const LiveBattle& battle)
{
    // `isFirst_` is true for one call, which gives `Pace::AtOnce`. Later calls animate.
    const Pace pace{!std::exchange(isFirst_, false)};
    const auto helpers = battle.helpers(options_.isOwn);
    const bool isCalled = battle.hasCalledForHelp(options_.isOwn ? battle.ownerTeamId : battle.mainEnemyId);
    if (!isOpen_ && (isCalled || !helpers.empty()))
        open(pace);
    // Matched by id, so a helper who is reported at each update still gets a single row.
    for (const LiveBattle::Participant& helper : helpers)
        if (std::ranges::count(rows_, helper.id, [](const auto& row) { return row->participantId(); }) == 0)
            playerJoinedTheBattle(helper, pace);
    // After the adding, so that new rows are filled in the same call.
    for (const auto& row : rows_)
        row->update(battle);
}

void LiveBattleColumn::open(Pace pace)
{
    isOpen_ = true;
    const Size size{options_.size.width - 2 * margin, headerHeight};
    const double y = margin + (headerHeight - options_.size.height) / 2;
    // Anchored at its outer end, so that scaling its width makes it grow inwards from the emblem.
    auto& bar = add<Shape>({outwards(size.width / 2), y}, {.size = size,
                                                           .radius = 6,
                                                           .fill = options_.isOwn ? ownColor : enemyColor,
                                                           .anchor = options_.isOwn ? Anchor::left : Anchor::right});
    auto& title =
        add<Label>({outwards(-emblemHeight / 2), y}, {.text = Language[options_.isOwn ? "Friends" : "Enemies"],
                                                      .size = 12,
                                                      .maxWidth = size.width - emblemHeight - 2 * margin,
                                                      .id = id + ".title"});
    // Bar and title were added after the emblem and would otherwise cover it.
    league_->toFront();
    league_->setPosition({outwards((size.width - emblemHeight) / 2), y});
    league_->setScale(emblemHeight / league_->height());
    // All has its final place by now. The moves below merely start from elsewhere and lead back to
    // it.
    if (pace == Pace::AtOnce)
        return;
    stage.moveFrom(*league_, {.time = flightTime, .x = 0, .y = 0, .scale = 1, .easing = Easing::inOutQuad});
    stage.moveFrom(bar, {.time = growthTime, .delay = flightTime, .xScale = 0, .easing = Easing::outQuad});
    stage.moveFrom(title, {.time = growthTime, .delay = flightTime + growthTime / 2, .alpha = 0});
}

void LiveBattleColumn::playerJoinedTheBattle(const LiveBattle::Participant& participant, Pace pace)
{
    const double width = options_.size.width - 2 * margin;
    const double height = LiveBattleInfoView::heightFor(width);
    // Rows are stacked by their number so far, so the new one must not be in `rows_` yet. With
    // rows 40 high, the second has its centre at 20 + 44 = 64.
    auto& row = scroller_->content.add<LiveBattleInfoView>(
        {options_.size.width / 2, height / 2 + double(rows_.size()) * (height + margin)},
        {.participant = participant, .width = width});
    rows_.emplace_back(row);
    // A row that comes along with the opening waits until the emblem has left the middle.
    if (pace == Pace::Animated)
        stage.moveFrom(row, {.time = joiningTime, .delay = stage.isMoving(*league_) ? flightTime : 0, .alpha = 0});
}
