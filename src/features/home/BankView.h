#pragma once

#include "features/home/BuildingPage.h"

// The bank, which keeps gold apart from the purse: the account, and the ways in and out of it.
class BankView : public BuildingPage {
public:
    BankView();

    void show() override;

private:
    std::optional<std::string> lockNotice() const override;
    void refresh(Pace pace) override;
    void deposit();
    void withdraw();

    FigureRow& balance_;
    FigureRow& capacity_;
    ZNProgressBarView& fillBar_;
    Ref<ZNButtonView> depositButton_;
    Ref<ZNButtonView> withdrawalButton_;
};
