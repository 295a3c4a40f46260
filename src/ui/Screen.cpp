/*
 * Ties a screen to its top bar, its ground and the visits paid to it. Adding a bar builds the
 * ground, the bar and `content` under one `frame_` and returns the area for the content. Each
 * visit starts in `beginVisit`, which sets the back key's action and keeps the money up to date;
 * `topBar` hides which kind of bar there is.
 */
#include "ui/Screen.h"

#include "core/BackKey.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/Panel.h"

Screen::Screen()
{
    willShow.connect(life, [this](const SceneParams& params) { beginVisit(params); });
    didShow.connect(life, [this] {
        if (bar)
            bar->resume();
    });
    willHide.connect(life, [this] {
        if (bar)
            bar->suspend();
    });
}

Screen* Screen::current()
{
    return dynamic_cast<Screen*>(scenes.current());
}

std::string Screen::wayBackTo(const std::string& path)
{
    const Scene* scene = scenes.getScene(path);
    const auto* screen = dynamic_cast<const Screen*>(scene);
    // Home stands in for an empty path and for a scene that exists without a top bar. A path whose
    // scene doesn't exist yet is returned as it is.
    return path.empty() || (scene && !(screen && screen->topBar())) ? HomeParams::scenePath : path;
}

void Screen::updateGold()
{
    if (TopBar* top = topBar())
        top->updateGold(Pace::Animated);
}

Rect Screen::addNavigationBar(const NavigationBar::Options& options)
{
    return addNavigationBar(options, {});
}

Rect Screen::addNavigationBar(const NavigationBar::Options& options, const Backdrop& backdrop)
{
    addBackdrop(backdrop);
    content = frame_->add<Group>(TopBar::contentCentre());
    if (backdrop.hasPanel)
        content->clip = TopBar::contentArea();
    navBar = frame_->add<NavigationBar>({}, options);
    // `goBack` drops the scene by this path.
    navBar->currentScene = path();
    return TopBar::contentArea();
}

Rect Screen::addTabBar(const TabBar::Options& options)
{
    addBackdrop({});
    bar = frame_->add<TabBar>({}, options);
    content = bar->content;
    return TopBar::contentArea();
}

void Screen::addChatButton(std::function<bool()> isWanted)
{
    didShow.connect(life, [this, isWanted = std::move(isWanted)] {
        // The button of the last visit goes first, so there are never two.
        chatButton.remove();
        if (!isWanted || isWanted())
            screenEvents.chatButtonWanted.emit(*this);
    });
}

void Screen::addBackdrop(const Backdrop& backdrop)
{
    // Whatever an earlier call built hangs on the frame and goes with it.
    frame_.remove();
    frame_ = add<Group>();
    frame_->toBack();
    frame_->add<Image>(stage.centre(), {.name = backdrop.picture, .size = Stage::fullScreen});
    // Grown by the border, so that the room inside it is just the content area.
    if (backdrop.hasPanel)
        frame_->add<Panel>(TopBar::contentCentre(), {.size = TopBar::contentArea().grown(Panel::borderWidth).size()});
}

TopBar* Screen::topBar() const
{
    return navBar ? static_cast<TopBar*>(navBar.get()) : bar.get();
}

void Screen::beginVisit(const SceneParams& params)
{
    const std::string& reading = scenes.previousPath();
    // The exchange comes first, so the visit is noted whatever the other conditions say.
    isReturn_ = std::exchange(hasBeenShown_, true) && params.isAbsent() &&
                (reading == HelpParams::scenePath || reading == MessagesParams::scenePath);
    BackKey::_backAction = [this] { pressBackButton(); };
    if (TopBar* top = topBar())
        top->updateGold(Pace::AtOnce);
    stage.enterFrame.connect(shown, [this] {
        // Under an overlay the sum stands still, and catches up once that has gone.
        if (!scenes.overlay())
            updateGold();
    });
}

void Screen::pressBackButton() const
{
    // The key does no more than a press of the button could.
    if (TopBar* top = topBar(); top && top->backButton->isShowing() && top->backButton->isEnabled())
        top->goBack();
}
