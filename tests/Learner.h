/*
 * Plays the game through a Touchscreen as a scripted beginner, for tests that need real progress.
 * playUntil() checks a condition, lets act() make one move and passes 250 milliseconds of game
 * time, over and over. act() is a chain of cases, from waiting through dialogs, pointer and
 * overlays down to the plain screen, and the first that fits ends the move. press() and tapAt()
 * carry out what was chosen and write it to the diary that lastEntries() quotes.
 */
#pragma once

#include "base/Log.h"
#include "core/Language.h"
#include "data/GameData.h"
#include "features/cards/SelectableCard.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "tests/OwnedCards.h"
#include "tests/Touchscreen.h"
#include "ui/ActivityIndicatorView.h"

// A beginner who does as he is told: he listens to the mentors and presses what the finger points at. Left alone, he
// goes where the next lesson waits, and fights quests until there is one.
class Learner {
public:
    explicit Learner(Touchscreen& game) : game_(game) {}

    // Says whether the condition came true before he stood still, or had done so many things.
    bool playUntil(const std::function<bool()>& condition, int mostMoves = 3000)
    {
        // The default of 3000 moves makes 750 seconds of game time, apart from what the moves
        // themselves take. A move spent waiting counts like any other.
        for (int move = 0; move < mostMoves; ++move) {
            if (condition())
                return true;
            act();
            game_.advance(250);
        }
        // The last advance may have brought it about, so it is asked once more. With mostMoves at
        // 0 this is the one check.
        return condition();
    }

    // What he has done last, for the message of a test that fails.
    std::string lastEntries() const
    {
        constexpr size_t length = 3000;
        // A diary of 5000 characters is quoted from 2000 on, one of 800 from 0. Without min() the
        // unsigned difference would wrap for a short diary and substr() would throw.
        return diary_.substr(diary_.size() - std::min(diary_.size(), length));
    }

private:
    void act()
    {
        if (activityIndicator.isShowing() || game_.shows("levelUp"))
            return;
        if (scenes.overlayPath() == "Scenes.StoryScene")
            return press(game_.shows("skip") ? "skip" : "film");
        for (const std::string& button : {std::string("Done Button"), std::string("metTrainer"), Language["OK"]})
            if (game_.canReach(button))
                return press(button);
        // While a pointer shows, the mentor is passed over and the next case obeys the finger
        // instead.
        if (const auto& mentor = mentorDialogs.current; mentor && !game_.shows("pointer"))
            return tapAt({stage.centre().x, 90}, "mentor");
        if (const DisplayObject* finger = game_.find("pointer"))
            return follow(finger->localToContent());
        if (scenes.overlay())
            return useOverlay();
        useScreen();
    }

    void follow(Point finger)
    {
        // Somebody has scrolled away from what it points at.
        const double away = finger.x - std::clamp(finger.x, 0.0, stage.width());
        if (away == 0)
            return tapAt(finger, "finger");
        note("scrolls to the finger");
        const Point middle{stage.centre().x, finger.y};
        // On a stage 480 wide, a finger at 700 is 220 away, so the drag goes 150 to the left, the
        // most for one move, and the next move measures again. A finger at -40 gives a drag of 40
        // to the right.
        game_.drag(middle, middle - Point{std::clamp(away, -150.0, 150.0), 0});
    }

    void useOverlay()
    {
        if (scenes.overlayPath() == "Scenes.NewProfileOverlay" && game_.canReach("name")) {
            press("name");
            game_.type("Learner");
            return press("createAccountButton");
        }
        if (game_.canReach("newUser"))
            return press("newUser");
        for (const char* choice : {"avatar1", "choice1"})
            if (game_.canReach(choice)) {
                // Choosing and accepting make one move. On a move of its own the choice could
                // still be in reach the next time, and he would tap it again instead of accepting.
                game_.tap(choice);
                return press("accept");
            }
        leave();
    }

    void useScreen()
    {
        const std::string& screen = scenes.currentPath();
        const std::string wanted = nextScene();
        if (game_.canReach("gotoButton"))
            return press(wanted == "Scenes.Home" && game_.canReach("homeButton") ? "homeButton" : "gotoButton");
        if (screen == "Scenes.ChooseDeck")
            return fight();
        if (screen == "Scenes.SocialScene" && settings[Setting::isShowingTutorial].boolean())
            return;
        if (screen == "Scenes.Evolve") {
            // A card already selected is left alone, so a second visit doesn't tap it again. The
            // cast is to a reference and throws if the row's first child is no SelectableCard.
            for (const char* row : {"twins.row0", "twins.row1"})
                if (!dynamic_cast<SelectableCard&>(game_.get<Group>(row).child(0)).selected())
                    game_.tapAt(game_.get(row).localToContent());
            return press("evolveButton");
        }
        if (screen == "Scenes.WorldMap")
            return pressFirstOf({"station", "world"});
        if (screen == "Scenes.ShopAnimationScene")
            return pressWhatEndsIn(".choose");
        if (screen == "Scenes.Battle" && wanted == "Scenes.ChooseDeck")
            return press("Attack Button");
        // The combo list is two moves away from home: "cards" there, then this button.
        if (screen == "Scenes.Cards" && wanted == "Scenes.ComboListScene")
            return press("comboButton");
        if (screen != "Scenes.Home")
            return leave();
        if (wanted == "Scenes.DepartmentofLabor")
            return press("mine");
        if (wanted == "Scenes.Cards" || wanted == "Scenes.ComboListScene")
            return press("cards");
        // An empty wanted ends up here too: no step is due, so he goes for a quest.
        press("quest");
    }

    void fight()
    {
        // Takes up to four cards in the order given, passing over those that are unavailable or
        // out of reach.
        for (const int id : freeCardsByPower())
            if (const std::string name = concat("card", id);
                chosen_ < 4 && !mainPlayer.card(id)->isUnavailable() && game_.canReach(name)) {
                game_.tap(name);
                ++chosen_;
            }
        // Reading the count also clears it, so the next deck starts from 0.
        if (std::exchange(chosen_, 0) > 0)
            return press("attack");
        // One who began to speak before another had left.
        if (game_.shows("dialogText"))
            return tapAt({stage.centre().x, 90}, "mentor");
        // Nothing could be picked, so time is skipped and a later move tries again.
        note("all cards rest");
        game_.skip(10);
    }

    void leave()
    {
        // press() falls back on leave() and leave() calls press(), but with a name just found in
        // reach, so the two don't call each other in circles.
        for (const char* way : {"back", "close", "arena", "background", "dimBackground"})
            if (game_.canReach(way))
                return press(way);
        game_.pressBack();
        tapAt(stage.centre(), "back key and middle");
    }

    // Where the next step waits, if it is due.
    static std::string nextScene()
    {
        // A step without a level is due at once. One that asks for level 5 gives an empty path to
        // a player at level 3.
        for (const TutorialStep& step : gameData.tutorialData().steps)
            if (step.id == TutorialManager2.tutorialId && step.level.value_or(0) <= mainPlayer.level)
                return step.scene;
        return {};
    }

    void pressFirstOf(const std::vector<std::string>& beginnings)
    {
        // Numbers count down, so with station4 and station7 in reach station7 is pressed. Worlds
        // get their turn when no station can be reached.
        for (const std::string& beginning : beginnings)
            for (int number = 30; number > 0; --number)
                if (const std::string name = concat(beginning, number); game_.canReach(name))
                    return press(name);
        leave();
    }

    void pressWhatEndsIn(const std::string& ending)
    {
        std::string found;
        // The last match of the walk wins. It is pressed after the walk, so that no tap changes
        // the tree while it is being visited.
        stage.root.forEachDescendant([&](const DisplayObject& object) {
            if (object.id.ends_with(ending))
                found = object.id;
        });
        press(found);
    }

    void press(const std::string& name)
    {
        if (!game_.canReach(name))
            return leave();
        game_.tap(name);
        note(name);
    }

    void tapAt(Point place, const std::string& what)
    {
        game_.tapAt(place);
        note(what);
    }

    void note(const std::string& what)
    {
        // Callers note after they have tapped, so the scene named here may already be the one the
        // tap has led to.
        const std::string entry = concat(TutorialManager2.tutorialId, ' ', scenes.currentPath(), ": ", what);
        blueLog(entry);
        diary_ += entry + '\n';
    }

    Touchscreen& game_;
    int chosen_ = 0;
    std::string diary_;
};
