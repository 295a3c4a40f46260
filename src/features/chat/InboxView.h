#pragma once

#include "ui/TabBar.h"

// What the server has to tell the player.
class InboxView final : public TabContentView {
public:
    InboxView();
};
