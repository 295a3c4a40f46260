/*
 * Holds the paths of two scenes that take no values.
 */
#pragma once

struct StoryParams {
    static constexpr char scenePath[] = "Scenes.StoryScene";
};

struct TutorialStartParams {
    static constexpr char scenePath[] = "Scenes.TutorialStartScene";
};
