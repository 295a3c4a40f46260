#pragma once

#include <functional>
#include <optional>
#include <string>

class Group;
class Life;
class TabBar;
class TabContentView;

// Lessons of earlier versions. Nothing in the game begins them any more, so nobody needs to know them. But the settings
// of a device may hold one, and then it goes on: its screens call these functions, which do nothing otherwise.
namespace RetiredLessons {

// In this state any of them ends when the player comes home.
inline constexpr char goBackHome[] = "goBackHome";

// Reveals buildings, and has `point` show the one, by its name, where the lesson goes on.
void visitHome(const std::string& state, Group& village, const Life& visit,
               const std::function<void(const char*)>& point);

// "start" tells what the game is about and where the cards are.
void visitCards();

// "enhance" is taught by its screen, in this state.
inline constexpr char showcaseEnhance[] = "showcaseEnhance";

// "quest": the map opens as for a beginner.
bool isOnQuests();

// "mine" leads from the mine's tab to the bank's.
void visitMine(const std::string& state, TabBar& bar);
void visitBank(TabContentView& page);

// "shop" points at the first or the second card pack, and ends with any.
std::optional<size_t> packToBuy();
void didBuyPack();

// These two end as soon as the player has been told something.
inline constexpr char boosts[] = "boosts";
void visitBoosts(TabContentView& page);
void visitAuction();

// For every change of account: counts as finished what the player has outgrown, and only that. It saves nothing.
void recalculateTutorials();

// ---- Nothing in the game calls these.

// Begin "start". The second forgets first that the player has had it.
void startNewPlayerTutorial();
void restartStartingTutorial();

} // namespace RetiredLessons
