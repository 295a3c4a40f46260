/*
 * Passes names on to the platform's speaker while their switch is on. A switch is read only at the
 * start, so turning it off doesn't silence what already plays.
 */
#include "ui/AudioManager.h"

#include "platform/Platform.h"

Speaker::Channel Audio::playEffect(const std::string& name) const
{
    return effectsEnabled ? platform.speaker->play(name) : Speaker::noChannel;
}

void Audio::playMusic(const std::string& name) const
{
    constexpr int fadeInTime = 2000;
    if (musicEnabled)
        platform.speaker->playMusic(name, true, fadeInTime);
}

void Audio::stopMusic() const
{
    platform.speaker->stopMusic();
}
