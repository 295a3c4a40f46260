#pragma once

#include "core/CommonScenes.h"
#include "ui/TopBar.h"

class TabBarButton;

// The page of one tab. Its origin is the middle of the panel, and it builds itself within `body`.
class TabContentView : public BaseView {
public:
    TabContentView() { shown.end(); }

    const Rect body = TopBar::contentArea();
    // What a list leaves free at its end, so that its last row can be drawn clear of the buttons in the corners.
    static constexpr double cornerRoom = 28;
    // From just before each `show` until the next one, or until `hide` is over.
    Life shown{life};

    // At every press of its tab, also when that is selected already, and when its screen comes back.
    virtual void show() {}
    // When another tab has been chosen, and when its screen goes.
    virtual void hide() {}
};

// The top of a tabbed screen, and the pages beneath it. A `Screen` makes it. Tabs are counted from 1.
class TabBar : public TopBar {
public:
    struct Options {
        std::string previousScene = HomeParams::scenePath;
        bool showsPlayerGold = false;
        // No screen of the game has it.
        bool showsTribeGold = false;
        // Pages may reach out of the panel.
        bool noMask = false;
    };

    struct Tab {
        std::string label{};
        // The topic of the help button while this tab is selected.
        int helpId = 0;
    };

    explicit TabBar(const Options& options);

    // Holds the pages.
    Group& content;

    // Makes a page of that class from the arguments, and its tab.
    template <class Page = TabContentView, class... Arguments>
    Page& addTab(const Tab& tab, Arguments&&... arguments)
    {
        Page& page = content.adopt(std::make_unique<Page>(std::forward<Arguments>(arguments)...));
        bind(tab, page);
        return page;
    }

    int selectedTab() const { return selectedTab_; }
    // Null if there is no such tab.
    TabBarButton* button(int number) const;
    // As a touch would. A number without a tab, such as the 0 of an absent parameter, does nothing.
    void selectButtonWithId(int number);
    // With the tutorial's finger, unless that tab is selected.
    void pointAtTab(int number);

    // The back button and the tabs.
    void setEnableButtons(bool isEnabled) override;
    void setBarButtonsVisibility(bool areTabsVisible, bool isGoldVisible);

    // For the screen, as it comes and goes: shows the selected page unless it is showing, and hides it.
    void resume();
    void suspend();

private:
    void bind(const Tab& tab, TabContentView& page);
    void layOut() override;
    void didPressButton(int number);
    void open(int number);

    std::vector<Ref<TabBarButton>> buttons_;
    int selectedTab_ = 1;
    bool areTabsEnabled_ = true;
    // The page that has had its `show` and not yet its `hide`.
    Ref<TabContentView> openPage_;
};

// One tab. Its position is the middle of the part that stands above the panel.
class TabBarButton : public BaseView {
public:
    TabBarButton(TabBar::Tab tab, TabContentView& page);

    TabContentView& buttonView;

    bool isSelected() const { return buttonView.isVisible; }
    void setLabel(std::string text);

private:
    friend class TabBar;

    void setSelected(bool isSelected);
    void draw();

    TabBar::Tab tab_;
    double width_ = 0;
    Group& look_ = add<Group>();
};
