#pragma once

#include <string>

// The courses of the lessons on single features: each has a name, and states in their order. The settings of the
// players' devices know them by these words.

// Begins on the home screen once the player has the level for it. From the greeting until the tickets, that screen
// points at the way to the opponents.
namespace LiveBattleCourse {

inline constexpr char name[] = "liveBattle";
inline constexpr char greeting[] = "greeting";
// Three practice battles: the opponents' screen leads to them, and on the board `LiveBattleLesson` teaches. The last is
// for players who have a hero.
inline constexpr char weakEnemy[] = "liveBattleState1";
inline constexpr char strongEnemy[] = "liveBattleState2";
inline constexpr char hero[] = "liveBattleHero";
bool isPracticeBattle(const std::string& state);
// The opponents' screen tells who can be attacked.
inline constexpr char opponents[] = "liveBattleState3";
// At home again, with `TicketLesson`.
inline constexpr char tickets[] = "liveBattleState4";

} // namespace LiveBattleCourse

// Follows on the home screen, which points at the player's level. That opens his own page, with `ProfileLesson`.
namespace ProfileCourse {

inline constexpr char name[] = "profile";
inline constexpr char ownPage[] = "showProfile";

} // namespace ProfileCourse

// Keeps in the settings which lessons are finished, which one is running, and what state it has reached. Screens get
// the state by `startTutorialSequence`, and move the lesson on.
namespace TutorialManager {

// The key of the setting that says so.
std::string finishedKey(const std::string& name);
bool isFinished(const std::string& name);
bool isRunning(const std::string& name);
// Of the lesson that is running.
std::string state();
void moveOnTo(const std::string& state);

// For a screen to call when it has been shown: "Home" for Scenes.Home. A running lesson goes on there, and at home
// the back key does nothing meanwhile. If none is running, the home screen begins the next one.
void checkForTutorial(const std::string& shortSceneName);
void startTutorialWithInitialState(const std::string& name, const std::string& state);
// Ends it if it is the one that is running.
void finishedTutorial(const std::string& name);

// Switches live battles on or off. They come with the end of their lesson, or with their level if the tutorial's script
// has no such lesson to come, and in any case with the level after that.
void unlockLiveBattles();

// For each start: the server remembers by achievements which lessons the player has had, on whatever device.
void settleTutorials();
// For when another account has come to this device: forgets what the last one has learnt, but for its profile.
void resetAllTutorials();

// ---- Nothing in the game calls this.

void startTutorial(const std::string& name);

} // namespace TutorialManager
