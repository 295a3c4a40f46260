#pragma once

#include "model/Building.h"
#include "ui/FigureRow.h"
#include "ui/TabBar.h"

class TUItemView;

// The tribe's gold, which any member may add to, and its four buildings with what they give and what more would cost.
// The server decides who may upgrade them.
class TribeUpgradeView final : public TabContentView {
public:
    TribeUpgradeView();

    void show() override { repaint(); }

private:
    void addGold(const Rect& room);
    void repaint() const;
    void upgrade(const Building& building);

    Ref<FigureRow> tribeGold_;
    std::vector<Ref<TUItemView>> rows_;
};
