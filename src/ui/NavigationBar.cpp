/*
 * Adds a title, a help button beside the money and a parting callback to the top bar. A press of
 * the back button runs through `goBack`, where the base class acts first, then the scene is
 * dropped if asked for, and the callback comes last.
 */
#include "ui/NavigationBar.h"

#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/Label.h"

namespace {

// On either side of the title: as much as the help button and the widest sum need.
constexpr double itemsRoom = 160;

} // namespace

NavigationBar::NavigationBar(const Options& options)
    : TopBar("navBar", options.previousScene, Money::player), callbackFunction(options.callbackFunction),
      purgeOnFinish_(options.purgeOnFinish),
      title_(controls.add<Label>(
          {stage.centre().x, centreY},
          {.text = options.title, .size = 22, .maxWidth = stage.width() - 2 * itemsRoom, .id = "screenTitle"}))
{
    backButtonAction = options.backButtonAction;
    setHelpId(options.helpId);
    layOut();
}

void NavigationBar::goBack()
{
    // An action of the screen's own rules out the purge.
    const bool purges = purgeOnFinish_ && !backButtonAction;
    TopBar::goBack();
    if (purges)
        scenes.removeScene(currentScene);
    // Emptied before it is called, so it can't run twice.
    callIfSet(std::exchange(callbackFunction, {}));
}

void NavigationBar::layOut()
{
    helpButton->setPosition({moneyLeft() - 4 - helpButton->image->width() / 2, centreY});
}

void NavigationBar::setItemsVisible(bool areVisible)
{
    controls.isVisible = moneyGroup.isVisible = helpGroup.isVisible = areVisible;
}
