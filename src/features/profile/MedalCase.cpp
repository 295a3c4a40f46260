/*
 * Draws the cabinet and fills it with the avatar and the medals. The background is added once, in
 * the constructor, while the avatar and the medals each sit in a group of their own. Each can
 * therefore be replaced without touching the other, in any order and as often as needed.
 */
#include "features/profile/MedalCase.h"

#include "core/CachedImageView.h"
#include "core/Language.h"
#include "features/profile/PickerScenes.h"
#include "scene/SceneManager.h"
#include "ui/ZNButtonView.h"

namespace {

constexpr Size avatarSize{50, 50};
constexpr Size medalSize{18, 35};
constexpr Size placeholderSize{20, 38};
constexpr Size badgeSize{14, 14};

// The first two stand on the lowest shelf.
Point placeOf(int medalId)
{
    constexpr double shelves[] = {0.349, 0.149, -0.051};
    const int slot = medalId - MedalId::FruitEater;
    // Even slots stand left, odd ones right, two to a shelf. Slot 3 gives x = 0.2 * 86 = 17.2 and
    // y = 0.149 * 247 - 17.5, about 19.3. Half the medal's height is taken off so that its foot is
    // on the shelf. Three shelves allow only slots 0 to 5.
    return {(slot % 2 == 0 ? -0.2 : 0.2) * MedalCase::caseSize.width,
            shelves[slot / 2] * MedalCase::caseSize.height - medalSize.height / 2};
}

} // namespace

MedalCase::MedalCase(Action onAvatarTap) : BaseView("medalCase"), onAvatarTap_(std::move(onAvatarTap))
{
    add<Image>({}, {.name = "Profile/closet.png", .size = caseSize});
}

void MedalCase::showAvatar(const Avatar* avatar)
{
    // Comes before the check for null, so that null also clears an earlier avatar.
    avatar_.remove();
    if (!avatar)
        return;
    auto& button = add<ZNButtonView>({0, -0.37 * caseSize.height},
                                     {.imageName = "", .size = avatarSize, .onRelease = onAvatarTap_, .id = "avatar"});
    button.add<CachedImageView>({}, {.name = avatar->image, .size = avatarSize, .id = "avatarPicture"});
    button.setEnabled(bool(onAvatarTap_));
    avatar_ = button;
}

void MedalCase::showMedals(const std::vector<Medal>& medals)
{
    medals_.remove();
    medals_ = add<Group>();
    // Relies on the medal ids being consecutive from FruitEater to Legend. Medals with other ids
    // are not drawn, and of two with the same id the first one counts.
    for (int medalId = MedalId::FruitEater; medalId <= MedalId::Legend; ++medalId) {
        if (const auto held = std::ranges::find(medals, medalId, &Medal::id); held != medals.end())
            addMedal(placeOf(medalId), *held);
        else
            medals_->add<Image>(placeOf(medalId), {.name = "Profile/Dandelion5.png", .size = placeholderSize});
    }
}

void MedalCase::addMedal(Point place, const Medal& medal)
{
    // Another player's profile is an overlay itself, and comes back afterwards.
    const auto showDetails = [medal] { scenes.interruptOverlay(MedalParams::scenePath, MedalParams{.medal = medal}); };
    // The tap action has its own copy of the medal, because the list passed to showMedals() may be
    // gone by then.
    auto& button = medals_->add<ZNButtonView>(place, {.imageName = medal.image + "-small.png",
                                                      .size = medalSize,
                                                      .onRelease = showDetails,
                                                      .id = concat("medal", medal.id)});
    // Larger than the picture, which is only 18 wide and hard to hit.
    button.touchArea = Rect::around({}, medalSize).grown(6);

    // The badge is centred 17.5 + 3 = 20.5 below the medal's middle, just under its foot.
    const Point below = place + Point{0, medalSize.height / 2 + 3};
    medals_->add<Image>(below, {.name = "Profile/MedalCountBG.png", .size = badgeSize});
    // With a count of zero or less the badge stays but has no number.
    medals_->add<Text>(below, {.text = medal.count > 0 ? Language.adjustNumber(medal.count) : "",
                               .size = 9,
                               .outline = Theme::ink,
                               .maxWidth = 30,
                               .id = concat("count", medal.id)});
}
