/*
 * Shows short-lived boards over a dimmed screen. Both functions start from addBoard, which sets up
 * the dimming, the wood and the fade-in, and then put their labels on top. The motions are all
 * scheduled in advance with their own delays, so a change to one time has to fit the others.
 * fadeAway comes last and takes `next`, which is how the caller goes on.
 */
#include "features/battle/PowerBoards.h"

#include "core/BackKey.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "scene/Image.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/Label.h"

namespace {

constexpr int fadeTime = 300;
constexpr int readingTime = 2000;

Group& addBoard(Group& group, Size size)
{
    auto& board = group.add<Group>(stage.centre());
    board.id = "board";
    // Added first, so it lies under the wood and the labels while it keeps touches from what is
    // behind the board.
    board.add<Shape>({}, {.size = Stage::fullScreen, .fill = Color::black(0.4)}).blockTouches();
    board.add<Image>({}, {.name = "General/Lumber.png", .size = size});
    backKey.claim(board);
    stage.moveFrom(board, {.time = fadeTime, .alpha = 0});
    return board;
}

} // namespace

void PowerBoards::showQuestRange(Group& group, const QuestPower& power, Action next)
{
    const Size size{360, 64};
    Group& board = addBoard(group, size);
    board.add<Label>({}, {.text = Language.localizedString(
                              "Quest Power Range Text", {{"minpower", power.minPower}, {"maxpower", power.maxPower}}),
                          .size = 16,
                          .maxWidth = size.width - 30,
                          .id = "questRange"});
    stage.moveFrom(board, {.time = fadeTime, .scale = 0.2, .easing = Easing::outBack});
    stage.fadeAway(board, {.time = fadeTime, .delay = readingTime, .onComplete = std::move(next)});
}

// Each number slides in from its own side.
void PowerBoards::comparePowers(Group& group, std::int64_t ours, std::int64_t theirs, Action next)
{
    constexpr double columnX = 92;
    const Size size{380, 92};
    Group& board = addBoard(group, size);
    const auto addPower = [&](const char* key, std::int64_t power, double x, const char* id) -> Text& {
        board.add<Label>({Language.mirrorX(x), -20}, {.text = Language[key], .size = 13, .maxWidth = 150});
        auto& label = board.add<Label>({Language.mirrorX(x), 14},
                                       {.text = Language.shortAmount(power), .size = 28, .maxWidth = 130, .id = id});
        // A number that belongs at 92 starts from 184, twice as far out.
        stage.moveFrom(label, {.time = 450, .x = Language.mirrorX(2 * x), .easing = Easing::outBounce});
        return label;
    };
    Text& power = addPower("Your Power", ours, -columnX, "ourPower");
    addPower("opponent Power", theirs, columnX, "theirPower");

    // The sign opens towards the greater number, on whichever side that stands.
    const double order = Language.mirrorX(double(ours - theirs));
    // With 500 against 300 the order is 200 and the sign ">". Mirrored, our number stands on the
    // right and the order is -200, so "<" still opens towards the 500.
    const char* signText = order > 0 ? ">" : order < 0 ? "<" : "=";
    auto& sign = board.add<Label>({0, 14}, {.text = signText, .size = 28, .isLeftToRight = true, .id = "sign"});
    sign.alpha = 0;
    stage.moveTo(sign, {.time = fadeTime, .delay = 500, .alpha = 1});
    stage.moveTo(power, {.time = 600, .delay = 500, .scale = 1.25, .goesBack = true});
    // Equal powers keep the colour. The 800 falls into the swelling that begins at 500.
    if (ours > theirs)
        stage.after(power.life, 800, [&power] { power.color = Palette::limeColor; });
    // The sign starts to appear 500 after the numbers set off, so the board stays that much
    // longer.
    stage.fadeAway(board, {.time = fadeTime, .delay = readingTime + 500, .onComplete = std::move(next)});
}
