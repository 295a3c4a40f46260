#include "app/MainLoop.h"

#include "app/Game.h"
#include "platform/Window.h"
#include "scene/Stage.h"

using namespace std::chrono_literals;

namespace {

constexpr std::chrono::nanoseconds frameLength{std::int64_t(Stage::frameTime * 1e6)};
// After a longer stall the game goes on from where it was, in place of racing through what it missed.
constexpr auto longestCatchUp = 1s;
constexpr auto sleepWhileSuspended = 100ms;
// No stall takes so long.
constexpr Seconds shortestSleep = 30;

} // namespace

void MainLoop::turn()
{
    const auto rest = std::chrono::ceil<std::chrono::milliseconds>(nextFrame_ - Clock::now());
    const std::vector<InputEvent> events = window_.takeEvents(int(rest.count()));
    const Seconds time = steadyTime();
    if (const Seconds sleep = time - std::exchange(lastTurn_, time); sleep >= shortestSleep)
        game_.wake(sleep);
    for (const InputEvent& event : events)
        game_.handle(event);

    const auto now = Clock::now();
    if (game_.isAsleep())
        nextFrame_ = now + sleepWhileSuspended;
    for (nextFrame_ = std::max(nextFrame_, now - longestCatchUp); nextFrame_ <= now; nextFrame_ += frameLength)
        game_.step();
    shield([this] { game_.paint(list_); });
    window_.show(list_);
}
