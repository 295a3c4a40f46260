#pragma once

#include "base/Global.h"
#include "ui/NavigationBar.h"
#include "ui/TabBar.h"

// The base of the feature screens. One call in `create` gives a screen its whole frame:
//
//     const Rect body = addNavigationBar({.title = Language["Cards"], .helpId = 19});
//     content->add<TableView>({}, {.size = body.size(), ...});
//
//     addTabBar({.showsPlayerGold = true});
//     bar->addTab<MineView>({Language["Mine"], 20});
//
// At every visit the last tab then opens unless `show` has selected one, and the back key does what the back button
// does, for as long as that can be seen and pressed. The bar shows the player's money, whoever changes it.
class Screen : public Scene {
public:
    struct Backdrop {
        std::string picture = "GV-bg.png";
        // The white board beneath the bar. Without it the content isn't clipped.
        bool hasPanel = true;
    };

    Screen();

    // Null while the current scene is of another kind.
    static Screen* current();
    // That screen, if the player can go back there, and else home: the loading screen, replays and boards have no bar.
    static std::string wayBackTo(const std::string& path);

    static constexpr double chatButtonRoom = 24;

    // At most one of the two.
    Ref<NavigationBar> navBar;
    Ref<TabBar> bar;
    // While there is one.
    Ref<ZNButtonView> chatButton;

    // Has the display of the player's money follow it. It does so by itself, but not beneath an overlay, which may
    // still have a prize to reveal. This is for a price that is paid there.
    virtual void updateGold();
    // The tutorial has reached the state of this name.
    virtual void startTutorialSequence(const std::string&) {}

protected:
    // Each takes the place of an earlier frame with all its content, and says what room there is in `content`.
    Rect addNavigationBar(const NavigationBar::Options& options);
    Rect addNavigationBar(const NavigationBar::Options& options, const Backdrop& backdrop);
    Rect addTabBar(const TabBar::Options& options = {});
    // This visit goes on where the last one stopped: the player has only been reading, in the help or in the chat, and
    // expects to find all as he left it.
    bool isReturn() const { return isReturn_; }
    // In the lower left corner, for a player who has a chat room. `isWanted` is asked after each `show`. A list that
    // reaches into that corner begins or ends `chatButtonRoom` away from it.
    void addChatButton(std::function<bool()> isWanted = {});

    // Its origin is the middle of the panel. What is added to the screen itself lies above the bar.
    Ref<Group> content;

private:
    void addBackdrop(const Backdrop& backdrop);
    TopBar* topBar() const;
    void beginVisit(const SceneParams& params);
    void pressBackButton() const;

    Ref<Group> frame_;
    bool hasBeenShown_ = false;
    bool isReturn_ = false;
};

// What screens ask of features that they don't know, and what they are told.
struct ScreenEvents {
    // A visit begins of a screen that has a chat button. The chat makes it.
    Signal<Screen&> chatButtonWanted;
    // The game is about to load afresh, and its pop-up menus close.
    Signal<> removeMoreView;
};

inline ScreenEvents& screenEvents = globalPlace<ScreenEvents>.object;
