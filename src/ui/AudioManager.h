#pragma once

#include "base/Global.h"
#include "platform/Speaker.h"

// Sound effects and the background music, each behind its switch.
class Audio {
public:
    bool effectsEnabled = true;
    bool musicEnabled = true;

    Speaker::Channel playEffect(const std::string& name) const;
    // Loops, and fades in. It takes the place of the tune that is playing.
    void playMusic(const std::string& name) const;
    void stopMusic() const;
};

inline Audio& AudioManager = globalPlace<Audio>.object;
