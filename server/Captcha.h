#pragma once

#include "server/Routes.h"

namespace standin {

// How busy a player has been, and the question that he has been asked. Its id is the player's.
struct RobotCheck {
    static constexpr Sql table = "robot_checks";
    // More than so many calls within a minute, and the player has to prove to be a person.
    static constexpr int mostCalls = 30;
    // After so many wrong answers, the next has to wait until a minute has passed since the last.
    static constexpr int mostGuesses = 5;

    int id = 0;
    int calls = 0;
    Seconds countingSince = 0;
    // The digits in the last picture that went out; empty before that, and once it has been answered.
    std::string answer{};
    int guesses = 0;
    Seconds lastGuessAt = 0;

    bool isDue() const { return calls > mostCalls; }

    void fields(auto& f)
    {
        f("id", id);
        f("calls", calls);
        f("counting_since", countingSince);
        f("answer", answer);
        f("guesses", guesses);
        f("last_guess_at", lastGuessAt);
    }
};

// For battles, quests and gold collections, which are the calls that clients hold back for a captcha:
//
//     routes.post(API_Quest, behindCaptcha(withAccount(quest)));
Routes::Handler behindCaptcha(Routes::Handler handler);

} // namespace standin
