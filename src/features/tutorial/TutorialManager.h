#pragma once

#include <string>

// The lessons on single features ("liveBattle", "profile", ...). The settings say which are finished, which one is
// running, and what state it has reached. Screens move it on: they write the next state, and get it by
// `startTutorialSequence`. All that changes here is saved.
namespace TutorialManager {

bool isFinished(const std::string& name);
bool isRunning(const std::string& name);

// For a screen to call when it has been shown: "Home" for Scenes.Home. A running lesson goes on there, and the back key
// does nothing. If none is running, the home screen begins the next one: first that on live battles, which the player
// needs a level for, and then that on the profile.
void checkForTutorial(const std::string& shortSceneName);
void startTutorial(const std::string& name);
void startTutorialWithInitialState(const std::string& name, const std::string& state);
// What the game is about, and where the cards are. The second forgets first that the player has had it.
void startNewPlayerTutorial();
void restartStartingTutorial();
// Ends it if it is the one that is running.
void finishedTutorial(const std::string& name);

// Switches live battles on or off. They come with the end of their lesson, or with their level if the tutorial's script
// has no such lesson to come, and in any case with the level after that.
void unlockLiveBattles();

// For when another account has come to this device: forget what the last one has learnt, then pass over what this one
// has outgrown.
void resetAllTutorials();
void recalculateTutorials();

} // namespace TutorialManager
