#pragma once

#include "data/Table.h"

// A player's picture. Avatars are numbered by hundreds: 1 to 99 are set 1, 100 to 199 set 2.
struct Avatar {
    static constexpr int perSet = 100;

    int id = 0;
    std::string name = "name not set";
    std::string image{};
    int avatarSet = 1;
};

struct AvatarSet {
    int id = 0;
    std::string name = "name not set";
    std::string smallImage{};
};

namespace MedalId {

inline constexpr int FruitEater = 10001;
inline constexpr int RizazoSlayer = 10002;
inline constexpr int WarMaster = 10003;
inline constexpr int Commander = 10004;
inline constexpr int Collectionair = 10005;
inline constexpr int Legend = 10006;

} // namespace MedalId

// A distinction that the server awards, perhaps many times.
struct Medal {
    static constexpr auto tableName = "Medals";

    int id = 0;
    std::string name = "name not set";
    std::string description{};
    // Without the ending, because it has two: ".png" and "-small.png".
    std::string image{};
    bool isAvailable = false;
    int count = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("name", name);
        f("description", description);
        f("image", image);
    }
};

struct Mood {
    static constexpr auto tableName = "Moods";

    int id = 0;
    std::string text = "text not set";
    std::string image = "Achievements/Toutorila Achievement.png";

    void fields(auto& f)
    {
        f("id", id);
        f("text", text);
    }
};

struct GenderLabel {
    static constexpr auto tableName = "GenderData";

    int id = 0;
    std::string gender{};

    void fields(auto& f)
    {
        f("id", id);
        f("gender", gender);
    }
};

// The id is the position as the server sends it: 0 no tribe, 1 member, 2 elder, 3 chief.
struct TribePositionLabel {
    static constexpr auto tableName = "TribePositionData";

    int id = 0;
    std::string position{};

    void fields(auto& f)
    {
        f("id", id);
        f("position", position);
    }
};
