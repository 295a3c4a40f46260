#pragma once

#include "features/battle/Operation.h"
#include "features/cards/CardFace.h"

// All that the replay of a fight shows, worked out before it begins. The views only act it out.
struct ReplayScript {
    enum class Side { attacker, defender };

    struct Fighter {
        int id = 0;
        // With the power that it enters with.
        CardFace face{};
    };
    using Row = std::vector<Fighter>;

    // One thing that happens.
    struct Beat {
        enum class Kind {
            // The two piles open into rows.
            spread,
            // A side names its combos. Each of their cards steps forward and gains, and later all step back.
            comboCall,
            comboRise,
            comboGain,
            combosOver,
            // A hero steps forward, and the cards gain power and a shorter rest.
            heroRise,
            heroFlash,
            heroGain,
            clock,
            // An attacker lunges, the defender is hit, and the attacker comes back the weaker for it.
            lunge,
            hit,
            recoil,
            fall,
            end,
        };

        // In milliseconds from the start.
        int time = 0;
        Kind kind = Kind::end;
        // Whose card, and its place in the row from 0.
        Side side = Side::attacker;
        int place = 0;
        // What the card is left with, after a gain, a hit or a recoil.
        std::int64_t power = 0;
        // Of a lunge: the defender's place.
        int target = 0;
        // Of a combo, in percent.
        int benefit = 0;
    };

    // The views' moves must take as long as the script allows for them.
    static constexpr int riseTime = 300;
    static constexpr int lungeTime = 300;

    // The ids of the cards that stand for the tribes' help.
    static constexpr int attackBonusId = -1;
    static constexpr int defenceBonusId = -2;

    Row attackers{};
    Row defenders{};
    // In the order of time; the last is the end.
    std::vector<Beat> beats{};

    // The strongest stand first, and the tribe's help last. A quest's defenders are made up.
    static Row rowOf(const Operation& result, Side side);
    // Whatever the powers are, no card of the side that lost by `result.outcome` is left standing at the end.
    static ReplayScript write(const Operation& result, Row attackers, Row defenders, bool singleAttacker = false);
};
