#pragma once

#include <string>

// The lessons on single features ("liveBattle", "profile", ...). The settings say which are finished. Each of these
// ends the one that is running, and saves.
namespace TutorialManager {

bool isFinished(const std::string& name);
void finishedTutorial(const std::string& name);

// At each visit of a screen that takes part in such a lesson: tells it the lesson's state, if one is running. The name
// lacks its "Scenes.".
void checkForTutorial(const std::string& shortSceneName);

// Switches live battles on if the player has reached their level or has had their lesson, and else off.
void unlockLiveBattles();

// For when another account has come to this device: forget what the last one has learnt, then pass over what this one
// has outgrown.
void resetAllTutorials();
void recalculateTutorials();

} // namespace TutorialManager
