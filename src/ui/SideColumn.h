#pragma once

#include "scene/Group.h"

// The pale column on which the language ends: what a page's cards come to. The cards scroll away beneath it.
class SideColumn : public Group {
public:
    explicit SideColumn(Size size);
};
