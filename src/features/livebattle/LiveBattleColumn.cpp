#include "features/livebattle/LiveBattleColumn.h"

#include "base/Strings.h"
#include "core/Language.h"
#include "core/Leagues.h"
#include "model/Player.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/Theme.h"

namespace {

constexpr double headerHeight = 24;
constexpr double margin = 3;
constexpr int openingTime = 600;
constexpr int joiningTime = 500;

} // namespace

LiveBattleColumn::LiveBattleColumn(const Options& options)
    : BaseView(options.isOwn ? "friends" : "enemies"), options_(options)
{
    add<Shape>({}, {.size = options.size, .radius = 6, .fill = Color(0.914, 0.871, 0.816, 0.4)});
    const LeagueInfo league = leagueInfoWithId(mainPlayer.leagueId.value_or(0)).value_or(League_Info[0]);
    league_ = add<Image>({}, {.name = concat("League/", league.League_Image),
                              .size = Size(league.League_logoWidth, league.League_logoHeight) * 0.8,
                              .id = id + ".league"});
    strips_ = add<ScrollView>({0, headerHeight / 2},
                              {.size = {options.size.width, options.size.height - headerHeight}, .id = id + ".list"});
}

void LiveBattleColumn::update(const LiveBattle& battle)
{
    const bool isFirst = std::exchange(isFirst_, false);
    const auto helpers = battle.helpers(options_.isOwn);
    const bool isCalled = battle.hasCalledForHelp(options_.isOwn ? battle.ownerTeamId : battle.mainEnemyId);
    const bool isOpening = !isOpen_ && (isCalled || !helpers.empty());
    if (isOpening)
        open(isFirst ? Pace::AtOnce : Pace::Animated);

    for (const LiveBattle::Participant& helper : helpers) {
        if (std::ranges::count(rows_, helper.id, [](const auto& row) { return row->participantId(); }) > 0)
            continue;
        const double width = options_.size.width - 2 * margin;
        const double height = LiveBattleInfoView::heightFor(width);
        const Point place{options_.size.width / 2, margin + height / 2 + rows_.size() * (height + margin)};
        auto& row = strips_->content.add<LiveBattleInfoView>(place, {.participant = helper, .width = width});
        rows_.emplace_back(row);
        if (!isFirst)
            stage.moveFrom(row, {.time = joiningTime, .delay = isOpening ? openingTime : 0, .alpha = 0});
    }
    for (const auto& row : rows_)
        row->update(battle);
}

void LiveBattleColumn::open(Pace pace)
{
    isOpen_ = true;
    header_ = add<Group>({0, (headerHeight - options_.size.height) / 2});
    header_->add<Shape>({}, {.size = {options_.size.width - 2 * margin, headerHeight - 2 * margin}, .radius = 4});
    header_->add<Text>({}, {.text = Language[options_.isOwn ? "Friends" : "Enemies"],
                            .size = 11,
                            .font = Font::Title,
                            .color = Theme::colorsSet::darkBlueColor,
                            .maxWidth = options_.size.width - 4 * margin,
                            .id = id + ".title"});
    if (pace == Pace::AtOnce)
        return league_.remove();
    stage.fadeAway(*league_, {.time = openingTime});
    stage.moveFrom(*header_, {.time = openingTime, .alpha = 0});
}
