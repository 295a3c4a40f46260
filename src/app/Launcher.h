#pragma once

#include "base/Global.h"
#include "base/Seconds.h"
#include "core/Failure.h"
#include "scene/Timers.h"

// Brings the game up: begins a load of the player, hears how it has ended, and leads on to the home screen or to what
// helps. The loading screen only shows how far it has got, so a restore may run beneath any other screen.
class Launcher {
public:
    // After longer than this without news from the server, too much may have happened to go on without a reload.
    static constexpr Seconds longestAbsence = 300;

    Launcher();

    // The loading screen has its other layout.
    bool newSplash = false;

    // For the loading screen, when it is made: reads the settings, starts the music and, after a moment, the load.
    void begin();
    // Goes to the loading screen and loads the player again.
    void reload();
    // The same, once the player is at home or looks at his league, and has nothing open: until then he may be fighting,
    // learning, paying or typing.
    void reloadWhenAtRest();
    // Only goes there, for whoever has something to do before the reload.
    void showScreen();

    // False when the launcher has done, or waits for the player.
    bool isAtWork() const;

private:
    using Step = void (Launcher::*)();

    void then(double delay, Step step);
    void advanceTo(double progress, Step step);
    void loadUnlessLoading();
    void watchHub();

    void didFinishLoading();
    void getParsePlayerData();
    void tellOfUnsavedKey();
    void reloadGame();
    void leaveAccount();
    void connect();
    void loadGameScenesAndStart();
    void startGame();
    void goHomeAfterOverlay();

    void failedToLoad(const Failure& failure);

    Life life_;
    // Of all that follows one load.
    Life steps_{life_};
    // Until the next load, whoever asks for it.
    Life waiting_{life_};
    Timer next_;
    // When there was last a line to the hub since the load, by the device's clock.
    std::optional<Seconds> lastConnected_;
};

inline Launcher& launcher = globalPlace<Launcher>.object;
