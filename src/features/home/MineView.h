#pragma once

#include "features/home/BuildingPage.h"

// The mine: what its workers dig, what it holds, and when that may be collected.
class MineView : public BuildingPage {
public:
    MineView();

private:
    std::optional<std::string> lockNotice() const override;
    void refresh(Pace pace) override;
    void click();

    FigureRow& goldRate_;
    FigureRow& storage_;
    // The share that has been extracted, or the countdown while the server allows no collection.
    FigureRow& extraction_;
};
