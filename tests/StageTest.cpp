/*
 * Moves a stage through time by hand and checks what its transitions, timers, groups, texts,
 * sprites, skeletons and emitters leave behind. Handlers write words into one string, so a single
 * comparison shows which of them ran, how often and in what order. The numbers expected are sums
 * over the times passed to the game's advance or the stage's step. The easing and text layout
 * tests need no stage and call their functions directly.
 */
#include "platform/DrawList.h"
#include "scene/Emitter.h"
#include "scene/Shape.h"
#include "scene/Skeleton.h"
#include "scene/Sprite.h"
#include "scene/Text.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

namespace {

// The box is anchored at its middle, so within the group it covers -20 to 20 across and -10 to 10
// down. Later sums start from this.
class OnStage : public testing::Test {
protected:
    Action note(std::string word)
    {
        return [this, word] { heard += word + ' '; };
    }

    static DrawList painted()
    {
        DrawList list;
        stage.paint(list);
        return list;
    }

    TestGame game;
    Group& group = stage.sceneLayer.add<Group>({100, 100});
    Shape& box = group.add<Shape>({}, {.size = {40, 20}});
    std::string heard;
};

} // namespace

TEST_F(OnStage, CancellingByTagRunsTheCancelHandlersAtOnceAndNeverTheCompletions)
{
    stage.moveTo(box, {.time = 1000, .x = 100, .tag = "a", .onComplete = note("done"), .onCancel = note("box")});
    stage.moveTo(group, {.time = 1000, .alpha = 0, .tag = "a", .onComplete = note("done"), .onCancel = note("group")});
    stage.moveTo(box, {.time = 1000, .y = 50, .tag = "b", .onComplete = note("other")});
    game.advance(500);
    stage.cancel("a");
    EXPECT_EQ(heard, "box group ");
    game.advance(1000);
    EXPECT_EQ(heard, "box group other ");
    // Cancelled at 500 of 1000, x stays at half of its way, while y goes on under its own tag to
    // exactly 50.
    EXPECT_NEAR(box.x, 50, 1e-6);
    EXPECT_EQ(box.y, 50);
}

TEST_F(OnStage, RemovalEndsAllThatRunsBelowItAndACancelHandlerFindsAWholeObject)
{
    const Ref<Shape> ref = box;
    stage.every(box.life, 10, note("timer"));
    stage.enterFrame.connect(box.life, note("frame"));
    // The handler runs while the group is being removed and still reads 40 from the box through
    // the reference. It adds no space, unlike note().
    stage.moveTo(box, {.x = 9, .onComplete = note("done"), .onCancel = [&] { heard += concat(ref->width()); }});
    group.removeSelf();
    group.removeSelf();
    EXPECT_FALSE(ref);
    // A timer or frame handler that outlived the box would be heard in this time.
    game.advance(1000);
    EXPECT_EQ(heard, "40");
    EXPECT_THROW(ref->x = 1, std::logic_error);
    EXPECT_EQ(stage.transitionCount(), 0);
}

TEST_F(OnStage, WhatIsMovedIntoARemovedGroupIsCancelledBeforeItIsFreed)
{
    Group& leaving = stage.sceneLayer.add<Group>();
    stage.moveTo(box, {.time = 1000, .x = 100, .onCancel = [this] { heard += toText(box.width()); }});
    // The group has already left the stage when the box is inserted, so the box goes down with it.
    // Its cancel handler reads the width and needs the box alive.
    stage.enterFrame.connect(leaving.life, [&] {
        leaving.removeSelf();
        leaving.insert(box);
    });
    game.advance(100);
    EXPECT_EQ(heard, "40");
}

TEST_F(OnStage, ATransitionTakesItsStartAfterTheDelayAndEndsExactly)
{
    stage.moveBy(box, {.time = 100, .delay = 200, .x = 0.2, .easing = Easing::outElastic});
    game.advance(100);
    // Still within the delay of 200, so the transition has to start from this 0.5 and not from
    // where the box was when it was asked for.
    box.x = 0.5;
    game.advance(200);
    // Compared without tolerance: the last value has to be start plus distance itself, not what
    // the elastic curve computes near its end.
    EXPECT_EQ(box.x, 0.5 + 0.2);
}

TEST_F(OnStage, AChainOfTransitionsLosesNoTimeBetweenFrames)
{
    int links = 0;
    // If a link began at the frame that noticed the end of the last one, the rest of that frame
    // would be lost and fewer than 1000 / 25 = 40 would fit.
    const Action next = [&] { stage.moveBy(box, {.time = 25, .x = 1, .onComplete = [&] { ++links, next(); }}); };
    next();
    game.advance(1000);
    EXPECT_EQ(links, 40);
}

TEST_F(OnStage, PausedTransitionsAndTimersKeepWhatWasLeft)
{
    Transition transition = stage.moveTo(box, {.time = 1000, .x = 100});
    Timer timer = stage.after(box.life, 1000, note("rang"));
    game.advance(400);
    transition.pause();
    timer.pause();
    game.advance(5000);
    transition.resume();
    timer.resume();
    // 400 before the pause and 550 after it make 950 of 1000: x is at 95 and the timer has 50
    // left.
    game.advance(550);
    EXPECT_NEAR(box.x, 95, 1e-6);
    EXPECT_EQ(heard, "");
    game.advance(50);
    EXPECT_EQ(heard, "rang ");
}

TEST_F(OnStage, TimersThatCameDueInASlowFrameRunInOrder)
{
    stage.every(box.life, 30, note("30"), 3);
    stage.after(box.life, 45, [&] { stage.after(box.life, 0, note("46")); });
    stage.after(box.life, 70, [] { throw std::runtime_error("broken"); });
    // One step covers all the due times. The timer set at 45 with no delay still comes before the
    // 30 due at 60, and the exception at 70 is collected without holding up the last one at 90.
    stage.step(200);
    EXPECT_EQ(heard, "30 46 30 30 ");
    EXPECT_EQ(game.takeErrors(), std::vector<std::string>{"broken"});
}

TEST(Easing, EveryCurveJoinsItsEndsWithoutAJump)
{
    // A curve added behind inOutBounce isn't covered until this bound is moved. Times start below
    // 0 to take in the join there; 0.04 within 0.0005 allows a steep curve, but no jump.
    for (int index = 0; index <= int(Easing::inOutBounce); ++index)
        for (double time = -0.001; time < 1; time += 0.0005)
            ASSERT_NEAR(ease(Easing(index), time), ease(Easing(index), time + 0.0005), 0.04) << index << " at " << time;
    EXPECT_DOUBLE_EQ(ease(Easing::outQuad, 0.5), 0.75);
    EXPECT_GT(ease(Easing::outBack, 0.7), 1);
}

TEST_F(OnStage, AGroupIsAsLargeAsTheBoxAroundItsChildren)
{
    group.add<Shape>({50, 0}, {.size = {10, 60}, .anchor = Anchor::left});
    group.add<Group>({900, 900});
    // The second shape reaches from 50 to 60 across and -30 to 30 down, which with the box makes
    // -20 to 60 by -30 to 30. The empty group at 900 must add nothing.
    EXPECT_EQ(group.localBounds(), Rect(-20, -30, 80, 60));
    group.rotation = 90;
    group.xScale = 2;
    // The scale stretches -20 to 60 into -40 to 120, the quarter turn points that downwards, and
    // the group stands at 100: 100 + 120 = 220.
    EXPECT_NEAR(group.contentBounds().bottom(), 220, 1e-9);
}

TEST_F(OnStage, ATextHasItsNewSizeAtOnceAndShrinksToItsRoom)
{
    auto& text = group.add<Text>({}, {.text = "Kiwi", .maxWidth = 100});
    const double before = text.width();
    text.setText("Kiwi Kiwi");
    EXPECT_GT(text.width(), 2 * before);
    EXPECT_EQ(text.height(), 16);

    for (const int words : {6, 60}) {
        // Both lengths are too wide at size 12, so the font has to shrink, far more for 60 words,
        // without breaking the line.
        text.setText(replaceAll(std::string(words, 'x'), "x", "کیوی "));
        EXPECT_LE(text.width(), 100);
        EXPECT_LT(text.fontSize(), 12);
        EXPECT_EQ(text.layout().lineCount(), 1);
    }
}

TEST_F(OnStage, NoTextLeavesItsRoomOrStallsTheFrame)
{
    const auto times = [](int count, const char* piece) { return replaceAll(std::string(count, 'x'), "x", piece); };
    const std::string texts[] = {
        times(100'000, "W"),     times(30'000, "کیوی "),     times(20'000, "aب🍎1"),
        times(50'000, "\n"),     times(40, "Kiwi\n"),        times(40, "a\r\nb\u2028c\u2029d\r"),
        times(50'000, "\u200b"), "a" + times(300, "\u0301"), times(9, (times(30, "Kiwi ") + "\n").c_str()),
    };
    const Text::Options rooms[] = {
        {.maxWidth = 100}, {.width = 100, .maxHeight = 40}, {.maxWidth = 100, .maxHeight = 40}};
    for (const auto& room : rooms) {
        auto& text = group.add<Text>({}, room);
        for (const std::string& words : texts) {
            SCOPED_TRACE(concat("room ", &room - rooms, ", text ", &words - texts));
            const std::clock_t start = std::clock();
            text.setText(words);
            const Bitmap drawn = text.layout().render({}, 1);
            // In processor time, and generous: without a limit it takes seconds.
            EXPECT_LT(std::clock() - start, CLOCKS_PER_SEC / 2);
            EXPECT_LE(text.width(), 100);
            // One line of 16 is allowed for even where maxHeight is less.
            EXPECT_LE(text.height(), std::max(room.maxHeight, 16.0));
            EXPECT_LE(drawn.height, text.height() + 20);
        }
    }
}

TEST(TextLayout, DirectionFollowsMostWordsAndThenTheLanguage)
{
    const struct {
        const char* text;
        bool isPersianGame, isRightToLeft;
    } cases[] = {
        {"Kiwi77 به قبیله پیوست", false, true},
        {"سارا joined our tribe", true, false},
        {"xX_Dragon_Xx برد", true, true},
        {"۱۲ / ۳۰", true, true},
        {"12 / 30", false, false},
        {"\xff broken", true, false},
        {"\u200E1. سارا: 119", true, false},
        {"\u200F1. Kiwi: 119", false, true},
    };
    // One word against one is a tie and goes to the language, as do digits alone; a direction mark
    // in front outweighs the words.
    for (const auto& [text, isPersianGame, isRightToLeft] : cases) {
        const auto layout =
            TextLayout::make(text, {.width = 300, .align = Align::Start, .isRightToLeft = isPersianGame});
        EXPECT_EQ(layout->isRightToLeft(), isRightToLeft) << text;
        EXPECT_EQ(layout->inkBox({}).right() > 290, isRightToLeft) << text;
    }
}

TEST(TextLayout, TheCaretStandsWhereTheLineGoesOn)
{
    const struct {
        const char* text;
        bool isPersianGame, isAtLeft;
    } cases[] = {
        {"سلام", true, true},        {"سلام", false, true}, {"سلام ", true, true},       {"علی۱۲", true, true},
        {"سلام به Tom", true, true}, {"سلام😀", true, true}, {"سلام\n", true, false},     {"به\n\nسلام", true, true},
        {"Kiwi", true, false},       {"۱۲۳", true, false},  {"سلام\nKiwi", true, false},
    };
    for (const auto& [text, isPersianGame, isAtLeft] : cases) {
        const auto layout = TextLayout::make(text, {.align = Align::Start, .isRightToLeft = isPersianGame});
        // Places are counted in bytes of UTF-8: a word of four Persian letters has the places 0 to
        // 8, some of them inside a letter.
        const int length = int(std::string_view(text).size());
        const Rect end = layout->caretAt(length);
        EXPECT_NEAR(end.bottom(), layout->size().height, 0.01) << text;
        EXPECT_NEAR(end.x, isAtLeft ? 0 : layout->size().width, 0.01) << text;

        // A finger finds every place of the caret again, also where the direction turns.
        for (int place = 0; place <= length; ++place) {
            const Rect caret = layout->caretAt(place);
            // Only x is compared, since several places can share one caret.
            EXPECT_NEAR(layout->caretAt(layout->indexAt(caret.centre())).x, caret.x, 0.01) << text << place;
        }
    }
}

TEST_F(OnStage, AStillStageGivesTheSameListAndWhatIsOutOfSightIsNotInIt)
{
    group.add<Text>({}, {.text = "still"});
    group.add<Shape>({2000, 0}, {.size = {10, 10}});
    const DrawList first = painted();
    game.advance(100);
    EXPECT_TRUE(painted() == first);
    // The box and the text; the shape at 2000 is left out.
    EXPECT_EQ(first.size(), 2u);
    group.alpha = 0.5;
    EXPECT_FALSE(painted() == first);
}

TEST_F(OnStage, AMissingPictureIsNotedAndStoodInFor)
{
    EXPECT_FALSE(group.add<Image>({}, {.name = "../nowhere.png"}).size().isEmpty());
    EXPECT_EQ(pictures.missingNames().size(), 1u);
}

TEST_F(OnStage, ASpritePlaysItsSequenceAndStopsOnTheLastFrame)
{
    auto& sprite = group.add<Sprite>({}, {.sheet = pictures.sheet("Animations/GV-animation-fire"),
                                          .sequences = {{.frames = {3, 1, 2}, .time = 300, .loopCount = 2}}});
    sprite.onEnded = note("ended");
    sprite.play();
    game.advance(450);
    sprite.pause();
    game.advance(1000);
    // Each frame lasts 300 / 3 = 100, so 450 is 50 into the second entry of the second round.
    // frame() gives the place in the sequence, 2, not the sheet's frame, 1.
    EXPECT_EQ(sprite.frame(), 2);
    sprite.play();
    game.advance(1000);
    EXPECT_EQ(sprite.frame(), 3);
    EXPECT_EQ(heard, "ended ");
}

TEST_F(OnStage, ASkeletonBlendsItsKeysAndAHigherTrackWins)
{
    const auto data = Json::parse(R"({
        "bones": [{"name": "root"}, {"name": "hand", "parent": "root", "x": 10}],
        "animations": {
            "turn": {"duration": 2, "bones": {"root": {"rotate": [[0, 0], [2, 180]]}}},
            "still": {"duration": 1, "bones": {"root": {"rotate": [[0, 0], [], [1]]}}}}})");
    auto& figure = group.add<Skeleton>({}, {.data = data->as<SkeletonData>(), .scale = 2});
    figure.setAnimation(0, "turn", true);
    game.advance(3000);
    // At 3 seconds the looped turn of 2 is halfway, at 90 degrees, and the hand's 10, scaled by 2,
    // points along y.
    EXPECT_NEAR(figure.bonePosition("hand").y, 20, 1e-6);
    figure.setAnimation(1, "still", false);
    // The higher track puts the root back to 0 without a frame passing, in spite of its incomplete
    // keys.
    EXPECT_NEAR(figure.bonePosition("hand").x, 20, 1e-6);
}

TEST_F(OnStage, AnEmitterKeepsToItsLimitAndSaysWhenItIsSpent)
{
    auto& emitter = group.add<Emitter>({}, EmitterParams::load("Effects/fireworks.json"));
    emitter.emitterParams.max = 5;
    emitter.onFinished = note("spent");
    emitter.start();
    game.advance(100);
    EXPECT_EQ(emitter.particleCount(), 5);
    game.advance(10000);
    EXPECT_EQ(heard, "spent ");
}
