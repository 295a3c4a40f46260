#pragma once

#include "server/Routes.h"

namespace standin {

// How busy a player has been, and the question that he has been asked. Its id is the player's.
struct RobotCheck {
    static constexpr Sql table = "robot_checks";
    // More than so many calls within a minute, and the player has to prove to be a person.
    static constexpr int mostCalls = 30;

    int id = 0;
    int calls = 0;
    Seconds countingSince = 0;
    // The digits in the last picture that went out; empty before that.
    std::string answer{};

    bool isDue() const { return calls > mostCalls; }

    void fields(Fields& f)
    {
        f("id", id);
        f("calls", calls);
        f("counting_since", countingSince);
        f("answer", answer);
    }
};

// For battles, quests and gold collections, which are the calls that clients hold back for a captcha:
//
//     routes.post(API_Quest, behindCaptcha(withAccount(quest)));
Routes::Handler behindCaptcha(Routes::Handler handler);

} // namespace standin
