#pragma once

#include <memory>
#include <string>

// Plays sound files, named relative to the art folder. This base class is silent.
class Speaker {
public:
    using Channel = int;
    static constexpr Channel noChannel = -1;

    virtual ~Speaker() = default;

    // Effects sound together, also several of the same file. Each file is loaded once.
    virtual Channel play(const std::string& /*name*/) { return noChannel; }
    virtual void stop(Channel) {}

    // One tune at a time, streamed.
    virtual void playMusic(const std::string& /*name*/, bool /*loops*/, int /*fadeInTime*/) {}
    virtual void stopMusic() {}

    // Holds all sound while the game is suspended.
    virtual void setPaused(bool) {}
};

// The machine's sound card, or a silent speaker if it has none.
std::unique_ptr<Speaker> makeSystemSpeaker(const std::string& artFolder);
