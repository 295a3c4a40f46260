#pragma once

#include "base/BuildSettings.h"
#include "platform/Device.h"
#include "platform/Window.h"

#include <span>

// What the command line chooses for one run of the game.
struct RunOptions {
    // Nothing if a word isn't understood, or is only for a build with the stand-in and this is none.
    static std::optional<RunOptions> read(std::span<const std::string> words, const BuildSettings& build);
    // The lines of a usage text that tell of them.
    static std::string describe(const BuildSettings& build);

    // For a game that has been made and is about to start.
    void applyToGame() const;

    Window::Options window{};
    std::string language{};
    std::string documents{};
    // The restore key of the sample player who is to play.
    std::string sampleKey{};
    std::string storeType{};
    std::string scenePath{};
};

bool hasStandIn(const BuildSettings& build);

// Why the game must not start on that folder, in words for the terminal, or nothing. A file that can't be read would be
// taken for missing and written over, and it may hold the only key to a player, or what he has paid for.
std::string complaintAbout(const std::string& documents);

// Makes the build one for that store, on the kind of device that the store sells to. Empty changes nothing.
void chooseStore(const std::string& storeType, BuildSettings& build, Device& device);
