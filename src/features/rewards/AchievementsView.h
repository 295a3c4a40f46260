#pragma once

#include "ui/SideList.h"
#include "ui/TabBar.h"

// The page of the achievements: the sets with their progress, and beside them the cards of the chosen one.
//
//     achievementsView = bar->addTab<AchievementsView>({Language["Achievements"], helpId});
class AchievementsView final : public TabContentView {
public:
    AchievementsView();

    // Reads the player anew and chooses the first set. For every visit of its screen.
    void repaint();

private:
    void showSet(int index);

    Ref<SideList> list_;
    Ref<TableView> strip_;
};
