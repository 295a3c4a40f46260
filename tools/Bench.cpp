#include "app/MainLoop.h"
#include "base/Log.h"
#include "core/CommonScenes.h"
#include "features/cards/CardList.h"
#include "features/cards/CardView.h"
#include "features/cards/CardsScreen.h"
#include "features/navigation/CardScenes.h"
#include "model/Card.h"
#include "model/Player.h"
#include "platform/Window.h"
#include "scene/Image.h"
#include "scene/Pictures.h"
#include "scene/TableView.h"
#include "tests/ScriptedPlayer.h"
#include "tests/TestGame.h"
#include "tools/Figures.h"
#include "ui/Label.h"

#include <ctime>

// Prints figures taken in one run, one a line. Ratios compare medians of turns taken in alternation, so that a noisy
// machine slows both sides alike.

namespace {

double secondsOf(const Action& work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

double ratioOf(const Action& measured, const Action& yardstick)
{
    std::vector<double> measuredTimes, yardstickTimes;
    for (int turn = 0; turn < 200; ++turn) {
        measuredTimes.push_back(secondsOf(measured));
        yardstickTimes.push_back(secondsOf(yardstick));
    }
    return median(measuredTimes) / median(yardstickTimes);
}

void playFrame(TestGame& game, Window& window, DrawList& list)
{
    game.advance(Stage::frameTime);
    stage.paint(list);
    window.show(list);
    window.finishDrawing();
}

// 300 pictures and 40 texts; the first 30 pictures are moving.
void fillStage()
{
    const auto anywhere = [] { return Point{dice.real(20, stage.width() - 20), dice.real(20, stage.height() - 20)}; };
    stage.sceneLayer.add<Image>(stage.centre(), {.name = "GV-bg.png"});
    for (int index = 1; index < 300; ++index) {
        auto& image = stage.sceneLayer.add<Image>(
            anywhere(), {.name = concat("Cards/Apple lvl", index % 7 + 1, ".jpg"), .size = {0, 40}});
        if (index <= 30)
            stage.moveBy(image, {.time = 1000 + index, .x = 20, .iterations = 0, .goesBack = true, .tag = "bench"});
    }
    for (int index = 0; index < 40; ++index)
        stage.sceneLayer.add<Label>(anywhere(), {.text = concat("Gold طلا ", index * 137)});
}

void measureFrames(Window& window)
{
    TestGame game;
    fillStage();
    DrawList list;
    const auto bareCopies = [&] {
        window.showPlainly(list);
        window.finishDrawing();
    };
    print("frame-ratio", ratioOf([&] { playFrame(game, window, list); }, bareCopies));

    stage.cancel("bench");
    MainLoop loop(game.game(), window);
    loop.turn();
    window.finishDrawing();
    const std::clock_t start = std::clock();
    const double seconds = secondsOf([&] {
        for (const double end = stage.now() + 3000; stage.now() < end;)
            loop.turn();
    });
    print("still-core-percent", 100.0 * (std::clock() - start) / CLOCKS_PER_SEC / seconds);
}

// Of any kind but heroes, whose figures would weigh more in a short list than in a long one.
UserCards someCards(int count)
{
    std::vector<const BaseCard*> kinds;
    for (const auto& [id, kind] : Card.baseCards())
        if (!kind.isHero)
            kinds.push_back(&kind);
    UserCards cards;
    for (int id = 1; id <= count; ++id) {
        const BaseCard& kind = *kinds[dice.between(0, int(kinds.size()) - 1)];
        cards[id] = {.id = id, .baseId = kind.id, .power = kind.power + id};
    }
    return cards;
}

// The cards screen scrolling with 500 cards against 20. A turn is a whole second, so that it includes the making of the
// cards that come into sight. The long list shows new cards in every turn.
void measureCardList(Window& window)
{
    constexpr int turnCount = 40;
    constexpr int framesPerTurn = 60;
    constexpr double pointsPerFrame = 8;
    TestGame game(CardsParams::scenePath);
    DrawList list;
    const auto scrollThrough = [&](const UserCards& cards, double from) {
        mainPlayer.cards = cards;
        scenes.find<CardsScreen>()->refreshCards();
        auto& table = *game.get<CardList>("cardList").scroller;
        table.scrollTo(from);
        playFrame(game, window, list);
        return secondsOf([&] {
            for (int frame = 1; frame <= framesPerTurn; ++frame) {
                table.scrollTo(from + frame * pointsPerFrame);
                playFrame(game, window, list);
            }
        });
    };

    const UserCards many = someCards(500);
    const UserCards few = someCards(20);
    std::vector<double> manyTimes, fewTimes;
    for (int turn = 0; turn < turnCount; ++turn) {
        manyTimes.push_back(scrollThrough(many, turn * framesPerTurn * pointsPerFrame));
        fewTimes.push_back(scrollThrough(few, 0));
    }
    print("card-list-ratio", median(manyTimes) / median(fewTimes));
}

// What it takes to make a medium card and drop it again.
void measureCardViews(Window&)
{
    TestGame game({.player = TestGame::Who::Rich});
    std::vector<double> times[2];
    for (int turn = 0; turn < 20; ++turn) {
        for (const auto& [id, card] : mainPlayer.cards) {
            times[card.base().isHero].push_back(secondsOf([cardId = id] {
                stage.sceneLayer.add<CardView>({}, {.cardId = cardId}).removeSelf();
                stage.step();
            }));
        }
    }
    print("card-view-microseconds", 1e6 * median(times[false]));
    print("hero-card-view-microseconds", 1e6 * median(times[true]));
}

// After a visit to every screen.
void measureTextures(Window& window)
{
    TestGame game;
    DrawList list;
    for (const SceneRow& row : scenes.table()) {
        game.open(row.path, row.sampleParams());
        game.advance(1000);
        playFrame(game, window, list);
    }
    print("texture-megabytes", window.textureMegabytes());
}

double processorSecondsOf(const Action& work)
{
    const std::clock_t start = std::clock();
    work();
    return double(std::clock() - start) / CLOCKS_PER_SEC;
}

// What it costs to leave a screen standing: the processor time of all threads, against that of one picture over the
// whole window in every frame.
void measureStanding(Window& window)
{
    constexpr int frameCount = 100;
    // By then nothing flies in any more.
    constexpr double longestEntrance = 10'000;
    TestGame game({.player = TestGame::Who::Rich, .others = standin::Others::Active});
    const DrawList wholePicture{{.matrix = {},
                                 .box = {0, 0, stage.width(), stage.height()},
                                 .clip = {0, 0, stage.width(), stage.height()},
                                 .alpha = 1,
                                 .content = PictureDraw{&pictures.find("GV-bg.png")}}};
    DrawList list;
    const auto stand = [&] {
        for (int frame = 0; frame < frameCount; ++frame)
            playFrame(game, window, list);
    };
    const auto drawWholePictures = [&] {
        for (int frame = 0; frame < frameCount; ++frame) {
            window.showPlainly(wholePicture);
            window.finishDrawing();
        }
    };

    double worst = 0;
    std::string worstScene;
    for (const SceneRow& row : scenes.table()) {
        game.open(row.path, row.sampleParams());
        game.advance(longestEntrance);
        // What is drawn for the first time costs more.
        stand();
        drawWholePictures();
        const double ratio = processorSecondsOf(stand) / processorSecondsOf(drawWholePictures);
        if (row.path == HomeParams::scenePath)
            print("standing-ratio-home", ratio);
        if (ratio > worst) {
            worst = ratio;
            worstScene = row.path;
        }
    }
    print("standing-ratio-worst (" + worstScene + ")", worst);
}

// A load beside 3,000 players against one alone. All the others rank higher, and share his room.
void measureServer()
{
    TestWorld empty, crowded;
    for (int count = 1; count <= 3000; ++count) {
        standin::ScriptedPlayer other(crowded.server);
        other.load();
        other.changeAccount([count](standin::Call&, standin::Account& account) { account.xp += count; });
    }
    const auto loadIn = [](TestWorld& world) -> Action {
        standin::ScriptedPlayer player(world.server);
        const std::string key = player.load()["restore_key"].text();
        return [=]() mutable { player.load(key); };
    };
    print("crowded-load-ratio", ratioOf(loadIn(crowded), loadIn(empty)));
    print("world-making-seconds", secondsOf([&] { empty.server.populate(standin::Others::Still); }));
}

} // namespace

int main()
{
    Log::printsToConsole = false;
    measureServer();
    // A window each, because its textures belong to the pictures of one game.
    for (const auto measure : {measureFrames, measureCardList, measureCardViews, measureStanding, measureTextures}) {
        const auto window = Window::open({.size = {1136, 640}, .isOffscreen = true});
        if (!window)
            return 1;
        measure(*window);
    }
}
