#include "features/tutorial/ZNTaskOverlay.h"

void TaskOverlay::perform(const TutorialStep&) {}

void TaskOverlay::hide(bool) {}
