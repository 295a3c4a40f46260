#pragma once

#include "scene/Text.h"

// The game's display lettering: the title font with a dark outline, which can be read on any picture.
class Label : public Text {
public:
    // As `Text`, whose font and outline it brings itself.
    explicit Label(Options options);
};
