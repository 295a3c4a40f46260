#pragma once

#include "ui/TabBar.h"

// The kit's picture book. Only tools and tests open it: `tools/shot Gallery page.png --params '{"selectedTab": 2}'`.
namespace Gallery {

// Its captions are no texts of the game, so they stand here in both languages.
std::string say(const char* english, const char* persian);

// Each file of pages has one such function, which `Gallery.cpp` calls.
void addFramePages(TabBar& bar);
void addControlPages(TabBar& bar);
void addLiveBattlePage(TabBar& bar);
void addTasksPage(TabBar& bar);

} // namespace Gallery
