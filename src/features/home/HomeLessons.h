#pragma once

#include "features/home/TicketLesson.h"
#include "features/home/Village.h"

class HomeScreen;
struct TutorialStep;

// What the tutorial does on the home screen. What covers the screen for it lies in this group, above all the rest.
class HomeLessons : public Group {
public:
    HomeLessons(HomeScreen& home, Village& village, Group& hud);

    void startTutorialSequence(const std::string& state);
    // A visit ends. What a step still waits for stays.
    void cleanUpAfterTutorial();

private:
    void offerPointings();
    void offerHighlights();
    void offerBattleBuildingTrick();

    // By the name that the tests know it by, too. Ranks are made anew at each redraw.
    DisplayObject* find(std::string_view name) const;
    void pointAt(const char* name, Village::Lesson lesson, Action done);
    void highlight(const char* name, const TutorialStep& step, Action done);
    void showEvolveImage(Action done);
    // Until the end of the visit at the latest.
    void disableAllButtons();
    void enableAllButtons() { touchDisabler_.remove(); }
    void teachTickets();
    void dropAll();

    HomeScreen& home_;
    Village& village_;
    Group& hud_;
    Life visit_{life};
    Ref<DisplayObject> touchDisabler_;
    // A step waits for the press of what the light is on.
    bool isPointing_ = false;
    TicketLesson ticketLesson_;
};
