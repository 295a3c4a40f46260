/*
 * Slides a bar with three buttons in and out beside an open button. The constructor builds a
 * clipped window, the bar inside it and, on top, the open button, whose presses go to
 * didPressOpenButton(). Between slides bar_->isVisible tells whether the bar is open.
 */
#include "features/home/RightBar.h"

#include "core/CommonScenes.h"
#include "features/navigation/AccountScenes.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"

namespace {

constexpr Size barSize{148, 42};
constexpr double slideDistance = 138;
constexpr double buttonPitch = 37;
constexpr int slideTime = 300;

} // namespace

RightBar::RightBar()
{
    auto& window = add<Group>();
    // The window ends at x 0. The bar, anchored at its left edge, is wholly outside it at x 0 and
    // shows 138 of its 148 at -138.
    window.clip = Rect{-barSize.width, -barSize.height, barSize.width, 2 * barSize.height};
    bar_ = window.add<Group>();
    bar_->isVisible = false;
    bar_->add<Image>({}, {.name = "Home/GV-home-rightbar.png", .size = barSize, .anchor = Anchor::left}).blockTouches();

    // The lambda is mutable because it keeps its own running place: the buttons land at 22, 59 and
    // 96.
    auto addButton = [this, place = Point{22, 0}](const char* picture, const char* name, Action onRelease) mutable {
        bar_->add<ZNButtonView>(
            place, {.imageName = picture, .size = {33, 33}, .onRelease = std::move(onRelease), .id = name});
        place.x += buttonPitch;
    };
    addButton("Home/GV-home-help.png", "help",
              [] { scenes.gotoScene(HelpParams{.previousScene = HomeParams::scenePath}); });
    addButton("Home/GV-home-social.png", "social", [] { scenes.gotoScene(SocialParams{}); });
    addButton("Home/GV-home-settings.png", "settings", [] { scenes.showOverlay(SettingsParams{}); });

    openButton_ = add<ZNButtonView>({}, {.imageName = "Home/GV-openButton.png",
                                         .size = {44, 44},
                                         .onRelease = [this] { didPressOpenButton(); },
                                         .id = "openButton"});
}

void RightBar::didPressOpenButton()
{
    // The button stays enabled meanwhile, or a tap would fall through to the bar beneath it.
    if (stage.isMoving(*bar_))
        return;
    // Reads the old state and makes the bar visible in one step, as it must be seen sliding in
    // both directions. When closing, arrive hides it only at the end.
    const bool opens = !std::exchange(bar_->isVisible, true);
    const auto arrive = [this, opens] { bar_->isVisible = opens; };
    // Half a turn further with each press, so opening and closing add up to a full turn.
    stage.moveBy(*openButton_, {.time = slideTime, .rotation = 180});
    stage.moveTo(*bar_, {.time = slideTime, .x = opens ? -slideDistance : 0, .onComplete = arrive});
}
