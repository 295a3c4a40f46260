#pragma once

#include "base/Fields.h"
#include "base/Signal.h"
#include "core/Failure.h"

// What the alert shows. Each text may be a text key or the text itself.
struct AlertParams {
    static constexpr char scenePath[] = "Scenes.AlertOverlay";

    std::string title{};
    std::string text{};
    std::string buttonText = "OK";
    Action action{};
    // With a label there is a second button.
    std::string buttonText2{};
    Action action2{};
    // The back key presses an alert's only button, which is the only way on. Of two it presses neither, for either may
    // spend something: it just closes the alert. With this, it closes any alert and then runs this alone.
    Action onBack{};
    // Points at the first button, and disables the second and the back key.
    bool isTutorial = false;
    // Shown in place of the text.
    std::string imageName{};
    double bgWidth = 260;
    double bgHeight = 180;

    void fields(auto& f)
    {
        f("title", title);
        f("text", text);
        f("buttonText", buttonText);
        f("buttonText2", buttonText2);
        f("isTutorial", isTutorial);
        f("imageName", imageName);
        f("bgWidth", bgWidth);
        f("bgHeight", bgHeight);
    }
};

// The alert outlives whatever opened it, so an action that uses a view must be guarded by that view's life.
void showSimpleDialog(AlertParams alert);
void showSimpleDialog(std::string title, std::string text);

// For an alert that something waits for. `next` runs once the alert has gone, be it by its button, by the back key or
// after another overlay that took its place, unless the owner has ended by then.
void showDialogThen(const Life& owner, AlertParams alert, Action next);
// The same for whatever overlay is open.
void afterOverlay(const Life& owner, Action next);

// A failure callback that shows the failure under this title.
FailureCallback showFailure(std::string title);
