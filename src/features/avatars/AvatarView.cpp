/*
 * Builds an avatar's tile from layers: frame, picture, lock and tick. The tick's visibility is
 * itself the selected state, with no separate flag, so whatever shows or hides it also changes
 * what selected() returns. Taps land on the frame, whose handler is set only if a delegate was
 * given.
 */
#include "features/avatars/AvatarView.h"

#include "base/Strings.h"
#include "core/CachedImageView.h"
#include "data/GameData.h"
#include "features/avatars/AvatarSets.h"

namespace {

constexpr double pictureShare = 0.9;
constexpr Size tickSize{35, 35};

} // namespace

AvatarView::AvatarView(const Options& options)
    : avatar(gameData.getAvatarByID(options.avatarId)), delegate_(options.delegate.value_or(Delegate{})),
      selectable_(options.delegate.has_value())
{
    id = concat("avatar", avatar.id);
    const auto [width, height] = options.size;
    background_ = add<Image>({}, {.name = "Profile/Frame.png", .size = options.size});
    add<CachedImageView>({}, {.name = avatar.image, .size = options.size * pictureShare});
    lockView_ =
        add<Image>({}, {.name = "General/GV-lock.png", .size = Size{width, width} * pictureShare, .id = "lock"});
    // Checked once, at construction. If the avatar is unlocked later, the owner of the tile has to
    // call hideLockView().
    lockView_->isVisible = !checkAvatar(avatar);
    // In the corner, where it leaves the face free.
    selectedView_ =
        add<Image>({width / 2 + 4, height / 2 + 4},
                   {.name = "General/GV-tick.png", .size = tickSize, .anchor = Anchor::bottomRight, .id = "tick"});
    deselected();
    if (options.delegate)
        setAction();
}

void AvatarView::didSelect()
{
    selectedView_->isVisible = true;
}

void AvatarView::deselected()
{
    selectedView_->isVisible = false;
}

void AvatarView::setAction()
{
    background_->onTap = [this] {
        if (!selectable_)
            return;
        // The tick flips before the delegate is called, so selected() on the next line is already
        // the new state, and the delegate sees the tile as it now looks.
        selectedView_->isVisible = !selected();
        callIfSet(selected() ? delegate_.avatarSelected : delegate_.avatarDeselected, *this);
    };
}

void AvatarView::setSimpleAction()
{
    background_->onTap = [this] {
        if (selectable_)
            callIfSet(delegate_.avatarSelected, *this);
    };
}

void AvatarView::showLockView()
{
    lockView_->isVisible = true;
    background_->isVisible = false;
}

void AvatarView::hideLockView()
{
    lockView_->isVisible = false;
    background_->isVisible = true;
}
