#include "model/GameClock.h"

#include "base/Log.h"
#include "core/ClockEvents.h"
#include "model/UserCard.h"
#include "scene/Stage.h"

namespace {

// In the frame clock's milliseconds.
constexpr double second = 1000;

// Says whether the period has passed since `last`, and then begins the next.
bool isDue(double& last, double period)
{
    // Sixty frames add up to a hair less than a second.
    constexpr double rounding = 1e-3;
    if (stage.now() - last < period - rounding)
        return false;
    last = stage.now();
    return true;
}

} // namespace

void GameClock::startCooldownTimer()
{
    running_.renew();
    stage.enterFrame.connect(running_, [this] { onFrame(); });
    // The frame clock stands still while the game is put away; the cooldowns don't.
    stage.systemEvent.connect(running_, [this](const SystemEvent& event) {
        if (event.type == SystemEvent::Type::applicationResume)
            lastSecond_ = stage.now() - second;
    });
    log1("Added timer listener");
}

void GameClock::onFrame()
{
    if (isDue(lastSecond_, second)) {
        if (UserCard::updateCooldownForAllCards())
            cooldownEvent.emit();
        clickEvent.emit();
    }
    if (isDue(lastMinute_, minute * second))
        minClickEvent.emit();
}
