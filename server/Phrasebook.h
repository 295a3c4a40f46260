#pragma once

#include "base/Fields.h"

// The words of the computer players, from assets/texts/small-talk.json. "$$name" stands for whom they talk to.
namespace standin {

struct Lines {
    std::vector<std::string> en{};
    std::vector<std::string> fa{};

    const std::vector<std::string>& in(bool isPersian) const { return isPersian ? fa : en; }

    void fields(auto& f)
    {
        f("en", en);
        f("fa", fa);
    }
};

struct Answers {
    // The words that bring them on. One that ends with a star stands for all that begin with it.
    std::vector<std::string> heard{};
    // They are about the game, so a trainer who has said such a thing has taught something.
    bool areLesson = false;
    Lines said{};

    void fields(auto& f)
    {
        f("heard", heard);
        f("lesson", areLesson);
        f("said", said);
    }
};

struct Phrasebook {
    Lines welcome{};
    // For somebody whose language is not known yet.
    std::vector<std::string> welcomeInBothLanguages{};
    // What they begin with, in each kind of room.
    Lines newcomers{};
    Lines tribe{};
    Lines school{};
    // After a live battle.
    Lines battleWon{};
    Lines battleLost{};
    // When a trainer has told them something.
    Lines taught{};
    // The first that fits counts, and the last fits anything.
    std::vector<Answers> answers{};

    const Answers& answersTo(const std::string& text) const;

    void fields(Fields& f);
};

const Phrasebook& phrasebook();

} // namespace standin
