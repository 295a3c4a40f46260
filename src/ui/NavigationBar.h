#pragma once

#include "core/CommonScenes.h"
#include "ui/TopBar.h"

// The strip across the top of a screen without tabs: back button, title, help and money. A `Screen` makes it.
class NavigationBar : public TopBar {
public:
    struct Options {
        std::string title{};
        int helpId = 0;
        std::string previousScene = HomeParams::scenePath;
        Action backButtonAction{};
        // Going back drops `currentScene`, so that its next visit builds it afresh.
        bool purgeOnFinish = false;
        Action callbackFunction{};
    };

    explicit NavigationBar(const Options& options);

    // Runs after the next press of the back button, once.
    Action callbackFunction;

    void goBack() override;
    void setTitle(std::string text) { title_.setText(std::move(text)); }
    // The bar's own items; what a screen has added to it stays.
    void hideItems() { setItemsVisible(false); }
    void makeItemsVisible() { setItemsVisible(true); }
    // Of the hidden items, only the money comes back.
    void showMoney() { moneyGroup.isVisible = true; }

private:
    void layOut() override;
    void setItemsVisible(bool areVisible);

    bool purgeOnFinish_;
    Text& title_;
};
