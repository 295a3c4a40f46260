#pragma once

#include <string>

// Another player's profile, which can only be read.
struct ProfileParams {
    static constexpr char scenePath[] = "Scenes.ProfileOverlay";

    int id = 0;
    // The heading, which is there before the profile has come.
    std::string name{};

    void fields(auto& f)
    {
        f("id", id);
        f("name", name);
    }
};
