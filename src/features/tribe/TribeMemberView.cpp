/*
 * Lists the members of the player's tribe and carries out what he may do about each of them.
 * Answers from the server and local changes of position both go through showMembers, which
 * replaces the vector that the rows are drawn from and updates the count. A row's button opens a
 * menu built from constant action records; the chosen one passes through ask, which may want a
 * confirmation, and then perform, which sends it. Changes of online status take a shorter path and
 * only swap the pictures of the lights.
 */
#include "features/tribe/TribeMemberView.h"

#include "core/CachedImageView.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "features/navigation/ProfileScenes.h"
#include "features/navigation/TribeScenes.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/MoreView.h"

// What a member can do about another one. All texts are text keys.
struct MemberAction {
    const char* button;
    const char* title;
    const char* busyText;
    const char* success;
    // A plain function pointer, which lets the actions below be compile-time constants.
    void (*send)(int memberId, Action onSuccess, FailureCallback onFailure);
    const char* picture = Theme::blueButtonImage;
    // What the other one is afterwards; without a position he is no member any more.
    std::optional<TribePosition> newPosition{};
    // Asked before anything is sent.
    const char* question = nullptr;
};

namespace {

constexpr double headerHeight = 44;
constexpr double rowHeight = 47;
constexpr double margin = 8;
constexpr char ringPicture[] = "Profile/white circle.png";
constexpr Size avatarSize{38, 38};
constexpr Size rowButtonSize{64, 28};

// The only action with a question, so the only one that waits for a confirmation.
// TribePosition::None makes changePosition drop the row.
constexpr MemberAction kick{.button = "kick button",
                            .title = "Kick",
                            .busyText = "Kicking",
                            .success = "Kick success",
                            .send = kickUser,
                            .picture = Theme::redButtonImage,
                            .newPosition = TribePosition::None,
                            .question = "kick player message"};
// A fixed result is enough instead of one step up, because actionsFor offers this only for
// somebody who is below the player and is not an elder.
constexpr MemberAction promote{.button = "promote button",
                               .title = "Promote",
                               .busyText = "Promoting",
                               .success = "Promote success",
                               .send = promoteUser,
                               .newPosition = TribePosition::Elder};
// Offered only for an elder, and so only to the chief, since an elder does not outrank another
// elder.
constexpr MemberAction demote{.button = "demote button",
                              .title = "Demote",
                              .busyText = "Demoting",
                              .success = "Demote success",
                              .send = demoteUser,
                              .newPosition = TribePosition::Member};
// Has neither question nor new position: it is sent at once, and success leaves the list as it is.
constexpr MemberAction poke{
    .button = "poke button", .title = "Poke", .busyText = "Poking", .success = "Poke success", .send = pokeUser};

// Returns pointers to the constants above. They last as long as the program, so menus and
// callbacks may keep them or refer to them while they wait for an answer.
std::vector<const MemberAction*> actionsFor(TribePosition other)
{
    const TribePosition own = mainPlayer.positionInTribe;
    const bool leads = own == TribePosition::Chief || own == TribePosition::Elder;
    // The comparison needs the positions to be declared in rising order. An elder facing another
    // elder, or the chief, may only poke; facing a plain member he may kick, promote and poke. The
    // chief gets demote in place of promote when he faces an elder.
    if (!leads || other >= own)
        return {&poke};
    return {&kick, other == TribePosition::Elder ? &demote : &promote, &poke};
}

bool appearsOnline()
{
    return settings[Setting::tribeStatus].integer(Player_Status_Online) == Player_Status_Online;
}

// The player's own light is the one that he has chosen, whatever the server lists.
const char* lightOf(const TribeMember& member)
{
    const bool isOnline = member.id == mainPlayer.id ? appearsOnline() : member.status == Player_Status_Online;
    return isOnline ? "Members/light-green.png" : "Members/light.png";
}

void leave()
{
    // Both this function and the success callback hold the indicator; without the callback's copy
    // it would be let go on return, before the answer is there.
    const auto busy = activityIndicator.hold(Language["Leaving Tribe"]);
    leaveTribe([busy] { showSimpleDialog("Tribe", "Tribe leave success"); }, showFailureOrOfferReload("Leave Tribe"));
}

void askToLeave()
{
    showSimpleDialog({.title = "Tribe",
                      .text = "tribe leave message",
                      .buttonText = "Continue",
                      .action = leave,
                      .buttonText2 = "Cancel"});
}

} // namespace

// The header comes before the request, because showMembers writes to the count and the switch that
// it creates.
TribeMemberView::TribeMemberView()
{
    addHeader({body.x, body.y, body.width, headerHeight});
    // Moving the middle down by half the header fills the room below it, for a body centred on the
    // origin. With a height of 300 the list is 256 high and runs from -106 to 150, just under the
    // header.
    list_ = add<TableView>({0, headerHeight / 2},
                           {.size = {body.width, body.height - headerHeight},
                            .rowLength = rowHeight,
                            .endMargin = cornerRoom,
                            .hasScrollBar = true,
                            .onRowRender = [this](Group& row, int index) { render(row, members_[index]); },
                            .id = "members"});

    // Changes the stored status too, so that a row drawn later gets the right light. An id that is
    // not in the list changes nothing.
    tribeEvents.changePlayerStatus.connect(life, [this](int id, int status) {
        for (TribeMember& member : members_)
            if (member.id == id)
                member.status = status;
        updateLights();
    });
    reload();
}

void TribeMemberView::reload()
{
    // Only a successful answer replaces the rows; after a failure the old ones stay.
    getTribeMembers(life.guard([this, busy = activityIndicator.hold(Language["Fetch Tribe Members"])](
                                   const std::vector<TribeMember>& members) { showMembers(members); }),
                    showFailure("Tribe Members"));
}

// The chief may have given it another name on the next page.
void TribeMemberView::show()
{
    // The heading has no text until this runs. Without a tribe it keeps the one it has.
    if (mainPlayer.tribe)
        name_->setText(concat("✥ ", mainPlayer.tribe->name, " ✥"));
}

// The tribe's name and size, the chief's button, and the player's own light.
void TribeMemberView::addHeader(const Rect& room)
{
    // Read once, when the view is made. TribeManager makes new tabs when it finds another position
    // on a visit, so the button need not follow later changes.
    const bool isChief = mainPlayer.positionInTribe == TribePosition::Chief;
    const Point start = Language.leadingEdge(room.grown(-margin));
    const auto write = [&](double y, double size, Font font, const char* name) -> Text& {
        return add<Text>(start + Point{0, y}, {.size = size,
                                               .font = font,
                                               .color = Palette::darkBlueColor,
                                               .maxWidth = isChief ? 190.0 : 300.0,
                                               .anchor = Language.leadingAnchor(),
                                               .id = name});
    };
    name_ = write(-8, 16, Font::Title, "heading");
    count_ = write(11, 11, Font::Text, "memberCount");
    if (isChief)
        add<ZNButtonView>({Language.mirrorX(40), room.centre().y},
                          {.imageName = "Members/GV-memberlist-more.png",
                           .size = {100, 30},
                           .label = Language["Tribe Chief Message"],
                           .onRelease = [] { scenes.showOverlay(TribeChiefMessageParams{}); }});
    addVisibilitySwitch(room);
}

void TribeMemberView::addVisibilitySwitch(const Rect& room)
{
    const Point end = Language.trailingEdge(room.grown(-margin));
    auto& light = add<Switch>(
        end, {.isOn = appearsOnline(), .onChange = [this](bool isOn) { changeVisibility(isOn); }, .id = "visibility"});
    // The width is known only once the switch exists, so it is first put on the edge and then
    // moved inwards by half of it. With a width of 50 its middle ends up 25 from the edge, and the
    // label stops at 56, leaving a gap of 6.
    light.x -= Language.mirrorX(light.width() / 2);
    visibility_ = light;
    add<Text>(end - Point{Language.mirrorX(light.width() + 6), 0}, {.text = Language["Appear online"],
                                                                    .size = 11,
                                                                    .color = Palette::darkBlueColor,
                                                                    .maxWidth = 80,
                                                                    .anchor = Language.trailingAnchor()});
}

// The switch has already moved when this is called, so success needs only new lights and failure
// has to move it back. The player's own light is read from the settings, which means that
// changePlayerStatus must have stored the new status before it reports success.
void TribeMemberView::changeVisibility(bool isVisibleToMates)
{
    const auto busy = activityIndicator.hold(Language["Changing status"]);
    const auto undo = life.guard([this, isVisibleToMates] { visibility_->setOn(!isVisibleToMates); });
    changePlayerStatus(isVisibleToMates ? Player_Status_Online : Player_Status_Invisible,
                       life.guard([this, busy] { updateLights(); }), [undo](const Failure&) {
                           // Only the undoing is bound to the view; the dialog does not need it.
                           undo();
                           showSimpleDialog(
                               "Status",
                               "Failed to go incognito, there's probably a problem with your internet connection");
                       });
}

void TribeMemberView::showMembers(std::vector<TribeMember> members)
{
    // Replaced before the row count is set, because rows are rendered from members_ by index.
    members_ = std::move(members);
    visibility_->setOn(appearsOnline());
    count_->setText(Language.localizedString("Members", {{"num", members_.size()}}));
    list_->setRowCount(int(members_.size()));
}

void TribeMemberView::render(Group& row, const TribeMember& member)
{
    const bool isOwn = member.id == mainPlayer.id;
    const Rect box = Rect::around({}, {body.width - 2 * margin, rowHeight - 3});
    const auto at = [&](double x, double y = 0) { return Language.leadingEdge(box) + Point{Language.mirrorX(x), y}; };
    const auto write = [&](Point place, const std::string& text, double size, double room, Point anchor) -> Text& {
        return row.add<Text>(
            place, {.text = text, .size = size, .color = Palette::darkBlueColor, .maxWidth = room, .anchor = anchor});
    };
    row.add<Image>({}, {.name = "Members/GV-memberlist-bg.png", .size = box.size()});
    write(at(20), Language.adjustNumber(concat(member.rank, ".")), 12, 30, Anchor::centre);

    row.add<Image>(at(58), {.name = ringPicture, .size = avatarSize});
    auto& avatar = row.add<Group>(at(58));
    // The mask is the ring picture itself at 0.93 of its size, about 35 of 38, so a rim of the
    // ring behind stays visible around the face.
    avatar.setMask(ringPicture, {}, avatarSize * 0.93);
    avatar.add<CachedImageView>({}, {.name = member.avatar().image, .size = avatarSize});
    // Drawing a row again overwrites the entry, so updateLights reaches the newest picture.
    lights_[member.id] =
        row.add<Image>(at(72, 12), {.name = lightOf(member), .size = {12, 12}, .id = row.id + ".light"});

    // A plain member has no title line, and his name then sits in the middle of the row instead of
    // 8 above it.
    const std::string title = member.positionInTribe == TribePosition::Member ? "" : member.getPositionInTribe();
    write(at(86, title.empty() ? 0 : -8), member.name, 13, 150, Language.leadingAnchor());
    if (!title.empty())
        write(at(86, 10), title, 11, 150, Language.leadingAnchor()).color = Palette::greenColor;

    // Counted from the far end. In a box of 400 the button's middle is at 360, it covers 328 to
    // 392, and the amount ends at 314.
    const double buttonX = box.width - rowButtonSize.width / 2 - margin;
    write(at(buttonX - rowButtonSize.width / 2 - 14), Language.amount(member.xp), 12, 90, Language.trailingAnchor());
    auto& button = row.add<ZNButtonView>(at(buttonX),
                                         {.imageName = isOwn ? Theme::redButtonImage : "Members/GV-memberlist-more.png",
                                          .size = rowButtonSize,
                                          .label = Language[isOwn ? "leave button" : "More"]});
    // Set after the button is made, since the menu needs the button's bounds at the time of the
    // press. The member is copied because members_ may have been replaced by then. The explicit
    // Action gives both branches one type.
    button.onRelease =
        isOwn ? Action(askToLeave) : [this, &button, member] { openMenu(member, button.contentBounds()); };
}

// Leaves the rows alone, for a finger may be on one of their buttons.
void TribeMemberView::updateLights()
{
    // Looking up a member whose row has not been drawn adds an empty entry, which the condition
    // skips.
    for (const TribeMember& member : members_)
        if (const Ref<Image>& light = lights_[member.id])
            light->setPicture(lightOf(member));
}

void TribeMemberView::openMenu(const TribeMember& member, const Rect& button)
{
    std::vector<MoreView::Button> buttons;
    // For a chief looking at an elder this gives kick, demote and poke, and the profile follows
    // for everybody. The handlers keep the id and not the member.
    for (const MemberAction* action : actionsFor(member.positionInTribe))
        buttons.push_back(
            {Language[action->button], [this, action, id = member.id] { ask(*action, id); }, action->picture});
    buttons.push_back({Language["Profile"], [id = member.id, name = member.name] {
                           scenes.showOverlay(ProfileParams{id, name});
                       }});
    MoreView::open(*this, {.target = button, .list = *list_, .buttons = buttons});
}

void TribeMemberView::ask(const MemberAction& action, int memberId)
{
    if (!action.question)
        return perform(action, memberId);
    // The view may go while the question is open, so the answer is bound to its life.
    showSimpleDialog({.title = action.title,
                      .text = action.question,
                      .buttonText = "Continue",
                      .action = life.guard([this, &action, memberId] { perform(action, memberId); }),
                      .buttonText2 = "Cancel"});
}

void TribeMemberView::perform(const MemberAction& action, int memberId)
{
    const auto busy = activityIndicator.hold(Language[action.busyText]);
    // The list is corrected on the spot instead of being fetched again. An action without a new
    // position skips this.
    const auto update = life.guard([this, &action, memberId] {
        if (action.newPosition)
            changePosition(memberId, *action.newPosition);
    });
    // Not bound to the view as a whole: the success message appears even if the view is gone,
    // while update takes care of itself.
    const auto finish = [&action, update, busy] {
        update();
        showSimpleDialog(action.title, action.success);
    };
    const auto lookAgain = life.guard([this] { reload(); });
    action.send(memberId, finish, [&action, lookAgain](const Failure& failure) {
        showFailure(action.title)(failure);
        // The other one may have left, or have another position by now.
        if (!failure.hasNeverLeft)
            lookAgain();
    });
}

void TribeMemberView::changePosition(int memberId, TribePosition position)
{
    // Works on a copy and hands it to showMembers, so that rows and count change together. Kicking
    // one of 12 leaves 11 rows and a count of 11; a promotion keeps 12 and only changes the
    // position.
    std::vector<TribeMember> members = members_;
    if (position == TribePosition::None)
        std::erase_if(members, [=](const TribeMember& member) { return member.id == memberId; });
    for (TribeMember& member : members)
        if (member.id == memberId)
            member.positionInTribe = position;
    showMembers(std::move(members));
}
