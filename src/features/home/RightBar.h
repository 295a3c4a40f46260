#pragma once

#include "ui/ZNButtonView.h"

// The button in the top right corner, and the bar with help, profile and settings that slides out of it.
class RightBar : public Group {
public:
    RightBar();

private:
    void didPressOpenButton();

    Ref<ZNButtonView> openButton_;
    Ref<Group> bar_;
};
