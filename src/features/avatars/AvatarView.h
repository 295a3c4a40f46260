#pragma once

#include "ui/BaseView.h"

struct Avatar;

// An avatar in its frame, centred on its position: with a lock if the player may not use it, and a tick while it is
// selected. For the bare picture, give an avatar's `image` to a `CachedImageView`.
class AvatarView : public BaseView {
public:
    // Hears of the taps that select a tile and deselect it.
    struct Delegate {
        std::function<void(AvatarView& tile)> avatarSelected{};
        std::function<void(AvatarView& tile)> avatarDeselected{};
    };

    struct Options {
        int avatarId = 1;
        Size size{50, 50};
        // Without one the tile takes no taps.
        std::optional<Delegate> delegate{};
    };

    // Its id is "avatar", followed by the avatar's.
    explicit AvatarView(const Options& options);

    const Avatar& avatar;

    // Neither tells the delegate.
    void didSelect();
    void deselected();
    bool selected() const { return selectedView_->isVisible; }

    // A tap moves the tick on and off.
    void setAction();
    void hideLockView();

    // ---- Nothing in the game calls these.

    // A tap only calls `avatarSelected`.
    void setSimpleAction();
    void setSelectable(bool selectable) { selectable_ = selectable; }
    // The lock takes the frame's place, and the taps go with the frame.
    void showLockView();

private:
    Delegate delegate_;
    bool selectable_;
    Ref<DisplayObject> background_;
    Ref<DisplayObject> lockView_;
    Ref<DisplayObject> selectedView_;
};
