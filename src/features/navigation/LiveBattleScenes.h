#pragma once

#include "model/UserCard.h"

struct LiveBattleOutcomeParams {
    static constexpr char scenePath[] = "Scenes.LiveBattleOutcome";

    // What an ability of his hero was worth to somebody: power, seconds of rest, gold.
    struct HeroBenefits {
        std::int64_t power = 0;
        Seconds wisdom = 0;
        std::int64_t blessing = 0;

        void fields(auto& f)
        {
            f("power_benefit", power);
            f("cooldown_benefit", wisdom);
            f("gold_benefit", blessing);
        }
    };

    struct Participant {
        int id = 0;
        std::string name{};
        // Seeds, which only the two opponents win and lose.
        std::int64_t score = 0;
        std::int64_t power = 0;
        std::int64_t goldGain = 0;
        std::int64_t xpGain = 0;
        HeroBenefits heroBenefits{};
        std::vector<UserCard> cards{};

        void fields(auto& f)
        {
            f("id", id);
            f("name", name);
            f("power", power);
            f("added_gold", goldGain);
            f("added_xp", xpGain);
            f("hero_benefits_info", heroBenefits);
        }
    };

    int battleId = 0;
    bool hasWon = false;
    // The player comes first, then whoever leads the side.
    std::vector<Participant> friends{};
    std::vector<Participant> enemies{};
    std::string enemiesTribe{};
    // For the home screen, once the player has left.
    bool showRankupAnimation = false;
    bool showGoldAnimation = false;
};
