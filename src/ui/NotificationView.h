#pragma once

#include "base/Global.h"
#include "platform/Platform.h"
#include "scene/Transitions.h"
#include "ui/BaseView.h"
#include "ui/Pace.h"

#include <deque>

// A banner: a short notice that slides up from the bottom edge, above all screens, and leaves by itself or at a touch.
//
//     notifications.post({.text = Language["Golden time"], .buttonLabel = Language["Shop"], .action = openShop});
class NotificationView : public BaseView {
public:
    // How long it stays: 4, 2, 6 and 3 seconds.
    enum class Duration { usual, brief = 1, extended = 2, medium = 3 };

    struct Options {
        std::string text{};
        std::string image{};
        // With both there is a button, except on a screen that `holdsPlayer`. The banner outlives screens, so guard an
        // action that uses one.
        std::string buttonLabel{};
        Action action{};
        Duration duration = Duration::usual;
        // Makes it the small, silent kind that tells of one player, such as a tribe member coming online.
        std::optional<std::int64_t> playerId{};
        // For a mere invitation, which isn't worth lying over whatever the player has set out to do.
        bool leavesWithScreen = false;
    };

    // It waits unseen until `notifications` shows it.
    explicit NotificationView(const Options& options);

    const std::optional<std::int64_t> playerId;

    // It takes no more touches, and the next one follows. Harmless twice.
    void remove(Pace pace);

private:
    friend class Notifications;

    void slideUp();
    void vanish();

    int displayTime_;
    bool isRemove_ = false;
    Transition slide_;
};

// Shows the banners one at a time, in the order in which they came.
class Notifications {
public:
    // Gives an empty Ref for a banner about a player of whom one is waiting, or was posted a moment ago.
    Ref<NotificationView> post(const NotificationView::Options& options);
    // Banners wait while a tutorial runs. This brings them out afterwards.
    void showNotifications();
    // The one that was posted last. Nothing in the game calls it.
    void removeCurrentNotification(Pace pace) const;

private:
    bool isRepetition(std::int64_t playerId) const;

    std::deque<Ref<NotificationView>> waiting_;
    Ref<NotificationView> showing_;
    Ref<NotificationView> current_;
    std::optional<std::int64_t> lastPlayerId_;
    Seconds lastPlayerTime_ = 0;
};

inline Notifications& notifications = globalPlace<Notifications>.object;
