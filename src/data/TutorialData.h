#pragma once

#include "data/Table.h"

// One thing that the tutorial does, and when.
struct TutorialStep {
    // Which players pass over the step, by the experiment that the server has put them in.
    struct SkipFlags {
        bool heroTutorialAfterLevelFour = false;
        bool mustBeIgnoredOnHeroTutorialOnSecondQuest = false;
        bool heroTutorialAfterSecondQuest = false;
        bool levelUpTest = false;
        bool coachTest = false;
        bool skip = false;
        bool skipLeagueTutorialTest = false;
        bool skipLeagueTutorial = false;

        void fields(Fields& f);
    };

    // What a mentor says, and how.
    struct Balloon {
        // One key of the tutorial's texts for each page. A task step has the key of its task here.
        std::vector<std::string> text{};
        // The mentor's name in the script's `images`.
        std::string image{};
        // "semi" or "full".
        std::string size = "full";
        // The mentor's side: "left", "right", or "start" for where reading begins.
        std::string dir = "right";
        int mentorDelay = 1;
        bool dialogHasButton = false;
        std::string labelOfDialogButton = "Done";
        bool isDialogBackInteractive = false;
        // The step is over as soon as the balloon shows; a later "dialog" step closes it.
        bool isComplete = false;

        void fields(Fields& f);
    };

    int id = 0;
    // "overlay", "scene", "sound", "informative", "action", "task" or "dialog". Any other is over at once.
    std::string type{};
    // The lowest player level at which it runs, and what takes its place for players who get their hero late.
    std::optional<int> level{};
    std::optional<int> testLevel{};
    // The screen on which it runs; empty for any.
    std::string scene{};
    // An interrupted sequence begins again at this step.
    std::optional<int> sequenceStart{};
    // On the first step of a sequence that teaches this quest: it doesn't begin again once the quest has been won.
    std::optional<int> quest{};
    // Runs even if the player has outgrown its level.
    bool essential = false;
    int delay = 0;
    SkipFlags flags{};

    // The overlay, scene or sound, with the scene's parameters or the sound's milliseconds.
    std::string name{};
    Json params{};
    int length = 0;
    // What the screen, the task banner or the balloon is to do. It may come from the server: look it up in a fixed
    // list.
    std::string key{};
    Balloon balloon{};

    // What single actions read.
    int count = 2;
    int packId = 0;
    bool enable = true;
    std::string sequenceName{};
    std::optional<bool> outcome{};
    std::string innerType{};
    std::string innerKey{};
    std::string testText{};
    std::vector<std::string> heroTutorialTestText{};
    bool isTutorial = false;
    int hideAfterDelay = 0;
    // A screen on which a task that has gone shows again, at each visit. It is over with the next task step, and at the
    // level of the next lesson.
    std::string returnsAt{};

    void fields(Fields& f);
};

struct TutorialScript {
    struct Mentor {
        std::string image{};
        double imageWidth = 0;
        double imageHeight = 0;

        void fields(Fields& f);
    };

    std::map<std::string, Mentor> images{};
    std::vector<TutorialStep> steps{};

    // Nothing unless the file has steps, each with an id of its own, and names no file outside the assets.
    static std::optional<TutorialScript> read(const Json& file);
};

struct TutorialTexts {
    // The mentors' lines, and the task banner's.
    TableTexts text{};
    TableTexts tasks{};

    // Nothing unless the file has lines.
    static std::optional<TutorialTexts> read(const Json& file);

    // The pages of the step's balloon, or the one text of its task.
    std::vector<std::string> localisedStringsForStep(const TutorialStep& step) const;
};
