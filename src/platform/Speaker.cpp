/*
 * Plays effects and one tune at a time through SDL_mixer. Effects are loaded at their first use
 * and kept by name until the end, while a tune is loaded anew each time. If the sound card can't
 * be opened, the factory hands out the silent base class, so callers needn't ask.
 */
#include "platform/Speaker.h"

#include "base/Log.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <map>

namespace {

class SystemSpeaker final : public Speaker {
public:
    explicit SystemSpeaker(std::string folder) : folder_(std::move(folder)) { Mix_AllocateChannels(24); }

    ~SystemSpeaker() override
    {
        Mix_HaltChannel(everyChannel);
        // Sounds are freed while the mixer is still open. The members' own destructors would run
        // only after it is closed.
        music_.reset();
        effects_.clear();
        Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }

    Channel play(const std::string& name) override
    {
        auto [entry, isNew] = effects_.try_emplace(name, nullptr, Mix_FreeChunk);
        auto& effect = entry->second;
        // A file that fails to load leaves a null entry, so it is tried and logged only once.
        if (isNew) {
            effect.reset(Mix_LoadWAV((folder_ + name).c_str()));
            if (!effect)
                log("Missing sound", name);
        }
        return effect ? Mix_PlayChannel(everyChannel, effect.get(), 0) : noChannel;
    }

    void stop(Channel channel) override
    {
        // To the mixer -1 means every channel, and noChannel is the same number.
        if (channel != noChannel)
            Mix_HaltChannel(channel);
    }

    void playMusic(const std::string& name, bool loops, int fadeInTime) override
    {
        music_.reset(Mix_LoadMUS((folder_ + name).c_str()));
        if (music_)
            Mix_FadeInMusic(music_.get(), loops ? -1 : 1, fadeInTime);
        else
            log("Missing tune", name);
    }

    // Freeing the tune also stops it.
    void stopMusic() override { music_.reset(); }

    void setPaused(bool isPaused) override
    {
        if (isPaused) {
            Mix_Pause(everyChannel);
            Mix_PauseMusic();
        } else {
            Mix_Resume(everyChannel);
            Mix_ResumeMusic();
        }
    }

private:
    static constexpr int everyChannel = -1;

    std::string folder_;
    std::map<std::string, std::unique_ptr<Mix_Chunk, void (*)(Mix_Chunk*)>> effects_;
    std::unique_ptr<Mix_Music, void (*)(Mix_Music*)> music_{nullptr, Mix_FreeMusic};
};

} // namespace

std::unique_ptr<Speaker> makeSystemSpeaker(const std::string& artFolder)
{
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        if (Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 1024) == 0)
            return std::make_unique<SystemSpeaker>(artFolder);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    log("Playing without sound:", SDL_GetError());
    return std::make_unique<Speaker>();
}
