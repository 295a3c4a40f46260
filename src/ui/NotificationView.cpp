/*
 * Shows short banners at the bottom of the screen and queues those that must wait. `post` creates
 * a banner hidden on the top layer and queues it; `showNotifications` takes the front one and
 * slides it up; a touch, its button or its timer calls `remove`, and `vanish` takes it off the
 * stage and calls for the next. The queue moves on only if the banner in sight gets as far as
 * `vanish`.
 */
#include "ui/NotificationView.h"

#include "core/BackKey.h"
#include "core/CachedImageView.h"
#include "core/Language.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/Exhibits.h"
#include "ui/Wallet.h"
#include "ui/ZNButtonView.h"

namespace {

constexpr double bannerHeight = 40;
constexpr double sideMargin = 5;
constexpr double bottomMargin = 10;
constexpr double padding = 6;
constexpr Size imageSize{30, 30};
constexpr Size buttonSize{100, 30};
constexpr int slideTime = 300;
constexpr Seconds repetitionTime = 10;

int displayTimeOf(NotificationView::Duration duration)
{
    using enum NotificationView::Duration;
    // In milliseconds. `usual` is the case left over at the end, with 4000.
    return duration == brief ? 2000 : duration == medium ? 3000 : duration == extended ? 6000 : 4000;
}

// Just below the screen, outline and all.
double hiddenY()
{
    // Half of the outline's 5 lies outside the shape, so 2.5 of the 3 are needed to hide it.
    return stage.height() + bannerHeight / 2 + 3;
}

} // namespace

NotificationView::NotificationView(const Options& options)
    : BaseView("banner"), playerId(options.playerId), displayTime_(displayTimeOf(options.duration))
{
    // On a stage 490 wide a banner takes 480, and one about a player a quarter of that, 120.
    const Size size{(stage.width() - 2 * sideMargin) / (playerId ? 4 : 1), bannerHeight};
    isVisible = false;
    add<Shape>({}, {.size = size, .radius = 10, .fill = Color::clear(), .stroke = Theme::ink, .strokeWidth = 5});
    add<Shape>({}, {.size = size,
                    .radius = 10,
                    .fill = Theme::ink.withAlpha(0.94),
                    .stroke = Palette::creamColor,
                    .strokeWidth = 2});
    onTouch = [this](const Touch&) {
        // The rest of this touch is not meant for what lies beneath either.
        stage.input.setFocus(*this);
        remove(Pace::Animated);
        return true;
    };
    // The banner lies on the stage's top layer, not in a scene, so a change of scene doesn't take
    // it along.
    if (options.leavesWithScreen)
        scenes.willChange.connect(life, [this](const std::string&) { remove(Pace::Animated); });

    // Picture, text and button follow each other in the direction of reading.
    double start = -size.width / 2 + padding;
    // `start` and `end` bound the room left for the text, reckoned from left to right; `mirrorX`
    // turns each position for the other direction. In a banner 480 wide they begin at -234 and
    // 234. A picture and a button leave -204 to 134, so the text is centred on -35 and 332 wide.
    double end = size.width / 2 - padding;
    if (!options.image.empty()) {
        add<CachedImageView>({Language.mirrorX(start + imageSize.width / 2), 0},
                             {.name = options.image, .size = imageSize});
        start += imageSize.width;
    }
    if (!options.buttonLabel.empty() && options.action) {
        const auto act = [this, action = options.action] {
            remove(Pace::AtOnce);
            action();
        };
        auto& button = add<ZNButtonView>(
            {Language.mirrorX(end - buttonSize.width / 2), 0},
            {.size = buttonSize, .label = options.buttonLabel, .onRelease = act, .id = "bannerButton"});
        // Whoever can't leave by the back key isn't to leave by this button.
        stage.enterFrame.connect(life, [&button] {
            // Asked anew in each frame, since the screen can change while the banner is up.
            const Scene* screen = scenes.current();
            button.isVisible = !backKey.isSwitchedOff() && (!screen || !screen->holdsPlayer());
        });
        // The room stays taken even while the button is hidden, so the text never has to move.
        end -= buttonSize.width;
    }
    add<Text>({Language.mirrorX((start + end) / 2), 0}, {.text = options.text,
                                                         .size = playerId ? 10.0 : 12.0,
                                                         .width = end - start - padding,
                                                         .align = Language.languageAlignment(),
                                                         .maxHeight = bannerHeight - 4,
                                                         .id = "bannerText"});
}

void NotificationView::remove(Pace pace)
{
    if (std::exchange(isRemove_, true))
        return;
    ignoresTouches = true;
    // The slide upwards may still be running. It has no `onCancel`, so stopping it doesn't lead to
    // `vanish`.
    slide_.cancel();
    // A banner that still waits is invisible and has nothing to slide.
    if (pace == Pace::AtOnce || !isVisible)
        return vanish();
    // Nothing may leave it stuck halfway, for all the others wait behind it.
    slide_ = stage.moveTo(*this, {.time = slideTime,
                                  .y = hiddenY(),
                                  .easing = Easing::inQuad,
                                  .onComplete = [this] { vanish(); },
                                  .onCancel = [this] { vanish(); },
                                  .onPause = [this] { slide_.resume(); }});
}

void NotificationView::slideUp()
{
    setPosition({playerId ? sideMargin + stage.width() / 8 : stage.centre().x, hiddenY()});
    // From here on `remove` slides it out instead of dropping it at once.
    isVisible = true;
    exhibits.add(*this);
    toFront();
    if (!playerId && wallet.bgMusicEnabled())
        AudioManager.playEffect("Audio/GV-notification.wav");
    slide_ = stage.moveTo(
        *this, {.time = slideTime, .y = stage.height() - bottomMargin - bannerHeight / 2, .easing = Easing::outBack});
    // The stay is counted from the end of the slide: 300 + 4000 for `usual`. If the banner is
    // already on its way out, `remove` returns at once.
    stage.after(life, slideTime + displayTime_, [this] { remove(Pace::Animated); });
}

void NotificationView::vanish()
{
    // `showNotifications` gives up while `showing_` holds a banner, so this one has to go first.
    removeSelf();
    notifications.showNotifications();
}

Ref<NotificationView> Notifications::post(const NotificationView::Options& options)
{
    if (options.playerId) {
        if (isRepetition(*options.playerId))
            return {};
        lastPlayerId_ = options.playerId;
        // Taken when the banner is posted, not when it comes into sight.
        lastPlayerTime_ = platform.wallClock();
    }
    current_ = stage.topLayer.add<NotificationView>({}, options);
    waiting_.push_back(current_);
    showNotifications();
    return current_;
}

void Notifications::showNotifications()
{
    // Banners removed while they waited have left empty Refs behind.
    std::erase_if(waiting_, [](const auto& banner) { return !banner; });
    if (showing_ || waiting_.empty() || wallet.isShowingTutorial())
        return;
    showing_ = waiting_.front();
    waiting_.pop_front();
    showing_->slideUp();
}

void Notifications::removeCurrentNotification(Pace pace) const
{
    if (current_)
        current_->remove(pace);
}

bool Notifications::isRepetition(std::int64_t playerId) const
{
    // A banner in sight has left the queue, so only the time holds back another about the same
    // player. Just the last player is remembered: after posts about 1 and then 2, a new one about
    // 1 is refused only while the first still waits.
    return std::ranges::any_of(waiting_, [&](const auto& banner) { return banner && banner->playerId == playerId; }) ||
           (lastPlayerId_ == playerId && platform.wallClock() - lastPlayerTime_ < repetitionTime);
}
