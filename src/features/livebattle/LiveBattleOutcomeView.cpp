/*
 * Lays out one side's page from the top down: a banner, then a row for each participant, in a list
 * that scrolls. The player's page opens with the verdict, the opponent's with a name. The page
 * gives up the strip that chatArea() returns, which the screen asks for as well, so both must go
 * on using that function.
 */
#include "features/livebattle/LiveBattleOutcomeView.h"

#include "core/Language.h"
#include "core/Palette.h"
#include "features/livebattle/LiveBattleFinishInfoView.h"
#include "scene/ScrollView.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/Label.h"

namespace {

constexpr double chatShare = 0.41;
constexpr double bannerHeight = 68;
constexpr double margin = 6;

// Enemies without a tribe go by the name of the first in their list, and an empty list falls back
// on a general word.
std::string tribeOf(const LiveBattleOutcomeParams& outcome)
{
    if (!outcome.enemiesTribe.empty())
        return outcome.enemiesTribe;
    return outcome.enemies.empty() ? Language["tribe"] : outcome.enemies.front().name;
}

} // namespace

LiveBattleOutcomeView::LiveBattleOutcomeView(const LiveBattleOutcomeParams& outcome, Side side)
{
    // A body of 480 gives the chat 197 and the list 283, of which 271 remain between the margins.
    const Rect chat = chatArea(body);
    const Size room{body.width - chat.width, body.height};
    width_ = room.width - 2 * margin;
    auto& list = add<ScrollView>({Language.mirrorX(body.left() + room.width / 2), body.centre().y},
                                 {.size = room, .endMargin = margin, .id = "participants"});
    list_ = list.content.add<Group>({room.width / 2, 0});

    const bool isOwn = side == Side::owner;
    isOwn ? addVerdict(outcome.hasWon) : addTribe(tribeOf(outcome));
    // The banner ends at 74, so with another margin the first row begins at 80.
    double top = bannerHeight + 2 * margin;
    for (const auto& participant : isOwn ? outcome.friends : outcome.enemies) {
        // The last argument tells whether this side has won. After a defeat both values are false
        // on the opponent's page, so they are equal and its rows are the winners'.
        auto& row = list_->add<LiveBattleFinishInfoView>({0, top + LiveBattleFinishInfoView::height / 2}, width_,
                                                         participant, outcome.hasWon == isOwn);
        stage.moveFrom(
            row,
            {.time = 350, .delay = 120 * list_->indexOf(row), .y = row.y + 40, .alpha = 0, .easing = Easing::outBack});
        top += LiveBattleFinishInfoView::height + margin;
    }
    // After the last row, top is the length of all that was added, including a margin at the end.
    list.setScrollLength(top);
}

Rect LiveBattleOutcomeView::chatArea(const Rect& body)
{
    const double width = std::round(body.width * chatShare);
    return Language.mirrored({body.right() - width, body.top(), width, body.height});
}

void LiveBattleOutcomeView::addVerdict(bool hasWon)
{
    auto& banner = list_->add<Group>({0, margin + bannerHeight / 2});
    banner.add<Image>(
        {}, {.name = hasWon ? "BattleItems/GV-Outcome-popup-youwin.png" : "BattleItems/GV-Outcome-popup-youlost.png",
             .id = "outcomeImage"});
    banner.add<Label>({0, 10}, {.text = Language[hasWon ? "Victory" : "Defeat"], .size = 21, .maxWidth = 140});
    stage.moveFrom(banner, {.time = 500, .scale = 2.5, .alpha = 0, .easing = Easing::outBounce});
}

void LiveBattleOutcomeView::addTribe(const std::string& name)
{
    // The emblem covers the plate's end: at a width of 271 in a left-to-right language it runs
    // from -135.5 to -91.5 and the plate from -124.5. The name is centred at 22 with at most 183,
    // so it begins no further left than -69.5.
    constexpr Size emblem{44, 53};
    constexpr double plateHeight = 35;
    auto& banner = list_->add<Group>({0, margin + bannerHeight / 2});
    banner.add<Image>({}, {.name = "BattleItems/GV-VS-enemy.png", .size = {width_ - emblem.width / 2, plateHeight}});
    banner.add<Image>({Language.mirrorX((emblem.width - width_) / 2), 0},
                      {.name = "LiveBattle/GV-emblem.png", .size = emblem});
    banner.add<Label>({Language.mirrorX(emblem.width / 2), 0},
                      {.text = name, .size = 17, .maxWidth = width_ - 2 * emblem.width, .id = "tribeName"});
}
