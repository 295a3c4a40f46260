/*
 * Adds a level lock to the push button. The constructor builds the tag once, and
 * `changeVisualProperty` shows or hides it for the player's level. The inherited touch handling
 * ends in `release`, which asks for the level again and then explains the lock, reports a missing
 * hero or changes the screen. The look can therefore lag behind the level until it is next
 * refreshed, but the press does not.
 */
#include "ui/ZNButtonWithBadge.h"

#include "core/Analytics.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "ui/Wallet.h"
#include "ui/ZNDialogView.h"

namespace {

constexpr Size tagSize{50, 15};

} // namespace

ZNButtonWithBadge::ZNButtonWithBadge(const Options& options) : ZNButtonView(options.button), options_(options)
{
    levelTag_ = add<Group>();
    levelTag_->rotation = -30;
    levelTag_->add<Shape>({}, {.size = tagSize,
                               .radius = 3,
                               .fill = Color::bytes(97, 91, 73).withAlpha(0.9),
                               .stroke = Theme::ink,
                               .strokeWidth = 1.5});
    levelTag_->add<Text>({}, {.text = withLevel(options.badgeText),
                              .size = 9,
                              .font = Theme::textStyle(5).font,
                              .maxWidth = tagSize.width - 5,
                              .id = id + ".level"});
    changeVisualProperty();
}

void ZNButtonWithBadge::changeVisualProperty()
{
    // A locked button neither shrinks nor overshoots, though it still takes presses, so that the
    // mentor can answer them.
    scaleDecreaseAmount = isLocked() ? 0 : 0.1;
    levelTag_->isVisible = isLocked();
}

void ZNButtonWithBadge::release()
{
    // The lock comes first, so a player below the level hears of the level and not of the missing
    // hero.
    if (isLocked())
        explainLock();
    else if (options_.needsHero && !wallet.hasActiveHero())
        showSimpleDialog("Heroes", "There Is No Hero");
    else
        scenes.gotoScene(options_.sceneNameOnPressButton, Json{{"previousScene", scenes.currentPath()}});
}

bool ZNButtonWithBadge::isLocked() const
{
    // The unlock level itself is enough: with 5, level 4 is locked and level 5 is open.
    return wallet.level() < options_.unlockLevel;
}

void ZNButtonWithBadge::explainLock() const
{
    if (!options_.analyticsLog.empty())
        Analytics::logEvent(options_.analyticsLog);
    auto& dialog = ZNDialogView::open({.mentorImage = "Tutorial/GV-Olive.png",
                                       .mentorWidth = 111,
                                       .mentorHeight = 115,
                                       .texts = {withLevel(options_.dialogText)},
                                       .mode = ZNDialogView::Mode::semi,
                                       .delay = 100,
                                       .id = "Badge Button Dialog"});
    dialog.dimBackground(Theme::dimBackgroundOfButtonWithBadgeColor.withAlpha(0.8));
}

std::string ZNButtonWithBadge::withLevel(const std::string& key) const
{
    return Language.localizedString(key, {{"level", options_.unlockLevel}});
}
