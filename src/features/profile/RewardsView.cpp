/*
 * Lays out the page with the player's invite code, the sharing button and the links to the game's
 * pages, and carries out their presses. The constructor places everything once but leaves the help
 * text and the code empty; repaint fills them in and decides which code button is seen, so it has
 * to run before the page is shown and again when the player's level or invitation may have
 * changed. Sharing picks a popup that suits the device, or tells the player that there is none.
 */
#include "features/profile/RewardsView.h"

#include "base/Url.h"
#include "core/Analytics.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/Toolbox.h"
#include "data/BaseAchievements.h"
#include "features/profile/CodeScenes.h"
#include "features/profile/PageVisit.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "rules/Rewards.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"

namespace {

// The sizes depend on each other: two buttons of 138 fit the column of 290 with 14 between them,
// and the key's box leaves 136 of it for the label.
constexpr Size emblemSize{79, 96};
constexpr double columnWidth = 290;
constexpr Size keyBoxSize{154, 30};
constexpr Size buttonSize{138, 36};

// The setting knows of this device only, the achievement of every other.
bool isInvited()
{
    // Either sign is enough, so the invite button goes away as soon as one of them is set.
    return settings[Setting::isInvited].boolean() || mainPlayer.achievements.contains(AchievementId::Invitation);
}

// Nothing on a device that shares in no way.
std::optional<Phone::Popup> sharingPopup()
{
    using enum Phone::Popup;
    const Device& device = platform.device;
    // Android always gets a popup: mail stands in when the share popup can't be shown.
    if (device.isAndroid())
        return phone.canShowPopup(share) ? share : mail;
    if (!device.isIOS())
        return {};
    // The activity popup needs both the phone's consent and a system that passes the check against
    // version 8. An iOS device that fails either falls back to mail.
    return phone.canShowPopup(activity) && Toolbox::checkVersionIsCorrect("8", device.platformVersion) ? activity
                                                                                                       : mail;
}

void visitInstagram()
{
    Analytics::logEvent("Instagram button pressed");
    // The setting is passed along with the address so that visitPage knows which page's visit this
    // is.
    visitPage(Setting::perFormInstagram, Constants.APP_InstagramPage);
}

} // namespace

RewardsView::RewardsView()
{
    // The emblem is centred in what the column leaves.
    const double side = body.width - columnWidth - 0.08 * body.width;
    add<Image>({Language.mirrorX(body.left() + side / 2), -20}, {.name = "General/GV-emblem.png", .size = emblemSize});

    // From the left come the emblem's side, the column, and a margin of 8 percent. In a body 500
    // wide these are 170, 290 and 40, so the column's centre lies 315 from the left edge before
    // mirroring.
    const double x = Language.mirrorX(body.left() + side + columnWidth / 2);
    help_ = add<Text>({x, -76}, {.size = 13,
                                 .color = Palette::darkBlueColor,
                                 .width = columnWidth,
                                 .align = Language.languageAlignment(),
                                 .maxHeight = 84,
                                 .id = "inviteHelp"});
    // The key's row spans -23 to 7 and the buttons 21 to 103, so a change of either height has to
    // be checked against the 14 between them.
    addInviteKey(Rect::around({x, -8}, {columnWidth, keyBoxSize.height}));
    addButtons(Rect::around({x, 62}, {columnWidth, 82}));
}

void RewardsView::repaint()
{
    // Builds for other stores take codes for everybody. In an App Store build it hangs on the
    // player's canUseVitrin, and without it neither code button is seen.
    const bool takesCodes = Build::_storeType != StoreType::appstore || mainPlayer.canUseVitrin;
    const bool isNew = mainPlayer.level < Rewards::rewardCodeLevel;
    // The two buttons share a corner, and isNew keeps them from being visible together. Below the
    // reward code level a player sees the invite button until invited, then an empty corner; from
    // that level on, the reward code button takes the place.
    inviteButton_->isVisible = takesCodes && isNew && !isInvited();
    rewardCodeButton_->isVisible = takesCodes && !isNew;
    inviteKey_->setText(mainPlayer.inviteKey);
    help_->setText(
        Language.localizedString("Invite help", {{"inviter", Language.amount(Constants.Player_InviterReward)},
                                                 {"invitee", Language.amount(Constants.Player_InviteeReward)}}));
}

void RewardsView::visitFacebook()
{
    Analytics::logEvent("FB page pressed");
    visitPage(Setting::perFormFB, Constants.APP_FacebookPage);
}

void RewardsView::didPressFBButton()
{
    Analytics::logEvent("FB Invite key");
    // Only the host is taken from the page's address, so this opens the site's front page and not
    // the game's page.
    phone.openURL("https://" + Url::parse(Constants.APP_FacebookPage).host);
}

void RewardsView::addInviteKey(const Rect& room)
{
    // The label may be 290 - 154 - 6 = 130 wide, which keeps it clear of the box at the other end
    // of the row.
    add<Text>(Language.leadingEdge(room), {.text = Language["Your invite code is:"],
                                           .size = 13,
                                           .font = Font::Title,
                                           .color = Palette::darkBlueColor,
                                           .maxWidth = room.width - keyBoxSize.width - 6,
                                           .anchor = Language.leadingAnchor()});
    // The key's text is placed by the box's bounds, so the box has to be added first.
    const auto& box =
        add<Shape>(Language.trailingEdge(room),
                   {.size = keyBoxSize, .radius = 6, .fill = Palette::blueColor, .anchor = Language.trailingAnchor()});
    inviteKey_ = add<Text>(box.bounds().centre(), {.size = 15,
                                                   .font = Font::Title,
                                                   .color = Palette::darkBlueColor,
                                                   .maxWidth = keyBoxSize.width - 12,
                                                   .isLeftToRight = true,
                                                   .id = "inviteKey"});
}

// One in each corner of the room.
void RewardsView::addButtons(const Rect& room)
{
    // The distance from the room's centre to a button's centre: (290 - 138) / 2 = 76 across and
    // (82 - 36) / 2 = 23 down. Mirroring the first swaps the columns, so across = -1 stays the
    // leading side in either reading direction.
    const Point corner{Language.mirrorX(room.width - buttonSize.width) / 2, (room.height - buttonSize.height) / 2};
    // It returns the button so that those needed later can be kept: two for repaint to show or
    // hide, and one as the anchor for sharing.
    const auto addButton = [&](int across, int down, const char* label, Action onRelease) -> ZNButtonView& {
        return add<ZNButtonView>(room.centre() + Point{across * corner.x, down * corner.y},
                                 {.imageName = "BattleItems/next.png",
                                  .size = buttonSize,
                                  .label = Language[label],
                                  .fontSize = 14,
                                  .onRelease = std::move(onRelease),
                                  .id = label});
    };
    shareButton_ = addButton(-1, -1, "Share Code", [this] { shareCode(); });
    // This and the next button get the same corner on purpose; repaint must set the visibility of
    // both.
    inviteButton_ = addButton(1, -1, "Invite Button Label", [] { scenes.showOverlay(InviteInputParams{}); });
    rewardCodeButton_ = addButton(1, -1, "Reward Code Title", [] { scenes.showOverlay(RewardCodeParams{}); });
    addButton(-1, 1, "Grovanta site", [] { phone.openURL(Constants.App_Website); });
    addButton(1, 1, "Instagram Page", visitInstagram);
}

void RewardsView::shareCode() const
{
    Analytics::logEvent("Share invite key");
    // Asked anew at every press, since the answer depends on what the phone can show at that
    // moment.
    const auto popup = sharingPopup();
    if (!popup)
        return showSimpleDialog("Invite Code", "You can't use this feature");
    // The popup is anchored to the share button's bounds.
    phone.showPopup({.kind = *popup,
                     .subject = Language["Invite subject"],
                     .message = Language.localizedString(
                         "Invite message body", {{"code", mainPlayer.inviteKey}, {"url", Constants.Social_SharingURL}}),
                     .anchor = shareButton_->contentBounds()});
}
