#include "ui/Screen.h"

#include "scene/SceneManager.h"

Screen* Screen::current()
{
    return dynamic_cast<Screen*>(scenes.current());
}
