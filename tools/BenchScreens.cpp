#include "app/Scenes.h"
#include "base/Log.h"
#include "features/chat/ChatLines.h"
#include "features/rankings/RankingTable.h"
#include "model/Player.h"
#include "platform/Memory.h"
#include "platform/Window.h"
#include "tests/RealServer.h"
#include "tests/TestGame.h"
#include "tools/Figures.h"
#include "ui/TabBar.h"

// Figures of all screens, one a line: what they keep in memory, how long they take to open, and how their lists scroll.
// It is a program of its own, with the real server beside it, so that only the game's memory and time count.

namespace {

// The game at home, in a window of its own.
class Visit {
public:
    explicit Visit(const RealServer& server)
        : game_({.scene = HomeParams::scenePath, .realServer = server.settings()}),
          window_(Window::open({.size = {1136, 640}, .isOffscreen = true}))
    {}

    // In seconds. The answers of the server come between frames.
    double frame(const Action& before = {})
    {
        std::this_thread::sleep_for(std::chrono::milliseconds(3));
        const auto start = std::chrono::steady_clock::now();
        callIfSet(before);
        game_.game().step();
        game_.game().paint(list_);
        window_->show(list_);
        window_->finishDrawing();
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    }

    // With everything drawn, for the window has shown nothing before.
    double fullFrame()
    {
        std::vector<double> times;
        for (int turn = 0; turn < 60; ++turn) {
            window_->show({});
            window_->finishDrawing();
            times.push_back(frame());
        }
        return median(times);
    }

    // Opens every screen and gives the longest frame of each.
    std::map<std::string, double> tour()
    {
        std::map<std::string, double> longest;
        for (const SceneRow& row : scenes.table()) {
            double& time = longest[row.path] = frame([&row] { openScene(row, row.sampleParams()); });
            for (int count = 0; count < 20; ++count)
                time = std::max(time, frame());
        }
        return longest;
    }

private:
    TestGame game_;
    std::unique_ptr<Window> window_;
    DrawList list_;
};

void measureMemory(const RealServer& server)
{
    Visit visit(server);
    visit.tour();
    const double first = residentKilobytes();
    visit.tour();
    print("tour-megabytes", residentKilobytes() / 1024);
    print("second-tour-megabytes", (residentKilobytes() - first) / 1024);
}

// Each screen counts with the best of a few first times, for whatever else the machine does only adds to them.
void measureOpening(const RealServer& server)
{
    std::map<std::string, double> frames;
    for (int turn = 0; turn < 3; ++turn) {
        Visit visit(server);
        const double fullFrame = visit.fullFrame();
        for (const auto& [path, time] : visit.tour()) {
            const auto [best, isNew] = frames.try_emplace(path, time / fullFrame);
            best->second = std::min(best->second, time / fullFrame);
        }
    }
    const auto worst = std::ranges::max_element(frames, {}, [](const auto& entry) { return entry.second; });
    print("longest-opening-frames (" + worst->first + ")", worst->second);
}

// A second of scrolling through a long list against one through a short one, as with the cards.
void measureList(const char* name, Visit& visit, TableView& list, int longLength, const std::function<void(int)>& fill)
{
    constexpr int shortLength = 12;
    constexpr double pointsPerFrame = 8;
    const auto scrollThrough = [&](int length, double from) {
        fill(length);
        double time = 0;
        for (int count = 0; count < 60; ++count)
            time += visit.frame([&] { list.scrollTo(from + count * pointsPerFrame); });
        return time;
    };
    std::vector<double> longTimes, shortTimes;
    for (int turn = 0; turn < 9; ++turn) {
        longTimes.push_back(scrollThrough(longLength, turn % 3 * 60 * pointsPerFrame));
        shortTimes.push_back(scrollThrough(shortLength, 0));
    }
    print(name, median(longTimes) / median(shortTimes));
}

void measureLists(const RealServer& server)
{
    Visit visit(server);
    auto& page = stage.overlayLayer.add<TabContentView>(stage.centre());
    auto& ranking = page.add<RankingTable>(Point{}, page, page.body, RankingTable::Columns{.hasLevel = true});
    TableView* ranks = nullptr;
    ranking.forEachDescendant([&](DisplayObject& object) {
        if (auto* table = dynamic_cast<TableView*>(&object))
            ranks = table;
    });
    measureList("ranking-list-ratio", visit, *ranks, 100, [&](int length) {
        ranking.clear();
        for (int place = 1; place <= length; ++place)
            ranking.addRow({.id = place, .name = concat("Kiwi", place), .place = place, .value = 1000 - place},
                           RankingTable::Look::Small);
    });
    ranking.removeSelf();

    auto& chat = page.add<ChatLines>({}, {.size = page.body.size()});
    measureList("chat-list-ratio", visit, chat, ChatLog::capacity, [&](int length) {
        ChatLog log;
        for (int number = 1; number <= length; ++number)
            log.add({.text = concat("Who has a seed for me? ", number), .sender = "Kiwi", .id = number});
        chat.show(log);
    });
}

} // namespace

int main()
{
    Log::printsToConsole = false;
    const RealServer server;
    for (const auto measure : {measureMemory, measureOpening, measureLists})
        measure(server);
}
