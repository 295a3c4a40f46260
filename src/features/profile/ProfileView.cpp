/*
 * Lays out a profile: the medal case with the avatar in the middle, a table of facts on either
 * side and, on the player's own page, the private pane beyond the edge. `checkForUpdate` gets the
 * profile, at once for the player and by callback for others, and `repaint` hands it to the parts.
 * The pickers come back through `opensPicker`, which refreshes the page and tells the lesson.
 * `show` and `hide` resume and pause that lesson, and `hide` also sends the private details.
 */
#include "features/profile/ProfileView.h"

#include "core/Language.h"
#include "features/profile/MedalCase.h"
#include "features/profile/PrivatePane.h"
#include "features/profile/PublicFacts.h"
#include "features/tutorial/TutorialManager.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"

namespace {

constexpr double gap = 6;
constexpr double tableHeight = 190;
// The tables stand on the ground that the case stands on.
constexpr double tableY = 17;
constexpr Size buttonSize{40, 40};
// The strip that the page keeps free for the button: 40 for the button and 6 for the gap, so 46.
constexpr double buttonRoom = buttonSize.width + gap;
constexpr double paneHeight = 220;
constexpr int slideTime = 800;
constexpr int turnTime = 400;

double tableWidth()
{
    return stage.width() / 3 - 10;
}

} // namespace

// Gives the action that opens one of the pickers. After a choice the page is refreshed before the
// lesson goes on, so the next step points at a page that is up to date. Outside a lesson, or in
// another step, `finish` and `retry` do nothing. The callbacks are guarded because the picker may
// outlive the page.
template <class Params>
Action ProfileView::opensPicker(ProfileLesson::Step step)
{
    return [this, step] {
        Params params;
        params.onSelect = life.guard([this, step] {
            checkForUpdate();
            lesson_.finish(step);
        });
        params.onFailed = life.guard([this, step] { lesson_.retry(step); });
        scenes.showOverlay(params);
    };
}

ProfileView::ProfileView(std::optional<int> playerID, bool isOverlay) : playerID_(playerID), isOverlay_(isOverlay)
{
    // On the player's own page everything moves 23 to the left, half of the 46 that the button
    // needs at the right. An overlay has no button and stays centred.
    const Rect room = Rect::around({isOverlay ? 0 : -buttonRoom / 2, 0}, pageSize());
    middleBoxView_ =
        page_.add<MedalCase>({Language.mirrorX(room.left() + MedalCase::caseSize.width / 2), 0},
                             isOverlay ? Action() : opensPicker<SelectAvatarParams>(ProfileLesson::Step::avatar));
    const Size tableSize{tableWidth(), tableHeight};
    // The tables are placed from the outer edge inwards. `mirrorX` is applied to finished
    // positions only, so the sums here can ignore the direction of the language.
    const double last = room.right() - tableSize.width / 2;
    rightTable_ = page_.add<FactTable>({Language.mirrorX(last), tableY}, {.size = tableSize, .id = "right-info"});
    leftTable_ = page_.add<FactTable>({Language.mirrorX(last - tableSize.width - gap), tableY},
                                      {.size = tableSize, .id = "left-info"});
    if (!isOverlay)
        addPrivatePane();
    // Fills the page with an empty profile, since another player's details come only with the
    // reply. Without an id the call below paints the page at once.
    if (playerID_)
        repaint({});
    checkForUpdate();
}

Size ProfileView::pageSize()
{
    return {MedalCase::caseSize.width + 2 * (gap + tableWidth()), MedalCase::caseSize.height};
}

void ProfileView::checkForUpdate()
{
    // The reply may come after the page has gone, hence the guard.
    const auto didArrive = life.guard([this](const ProfileInfo& profile) { repaint(profile); });
    if (const auto own = ProfileManager::getPlayerInfo(playerID_, didArrive))
        repaint(*own);
}

void ProfileView::sendPrivateInfoToServer()
{
    if (privatePane_)
        privatePane_->sendPrivateInfoToServer();
}

// A lesson that another tab has interrupted goes on.
void ProfileView::show()
{
    if (!isOverlay_ && TutorialManager::isRunning(ProfileCourse::name))
        profileTutorialSteps();
}

// An invite code in the next tab loads the player again, which would take back what has not been sent.
void ProfileView::hide()
{
    lesson_.pause();
    sendPrivateInfoToServer();
}

void ProfileView::profileTutorialSteps()
{
    // The lesson begins with things on the main page, so an open pane is closed first. This has to
    // happen before `run`: once the lesson runs, a press before its `pane` step is ignored.
    if (isPaneOpen_)
        didPressPrivatePageButton();
    lesson_.run();
}

// The button is where the page ends, and where it begins once the page has slid aside.
void ProfileView::addPrivatePane()
{
    privatePageButton_ = page_.add<ZNButtonView>({Language.mirrorX(body.right() - buttonRoom / 2 - gap / 2), 0},
                                                 {.imageName = "Home/GV-openButton.png",
                                                  .size = buttonSize,
                                                  .onRelease = [this] { didPressPrivatePageButton(); },
                                                  .id = "privatePageButton"});
    // With a body 800 wide the pane is 736 wide and centred at 774. The button is at 374, so
    // opening moves the page by 748. The pane then reaches from -342 to 394, beside the button at
    // -374 and 6 short of the edge.
    const double width = body.width - buttonRoom - 3 * gap;
    privatePane_ =
        page_.add<PrivatePane>({Language.mirrorX(body.right() + gap + width / 2), -2 * gap}, Size{width, paneHeight});
}

void ProfileView::repaint(const ProfileInfo& profile)
{
    middleBoxView_->showAvatar(profile.avatar);
    middleBoxView_->showMedals(profile.medals);
    leftTable_->showRows(PublicFacts::leftRows(profile));
    // In an overlay the mood gets no action, so another player's mood can't be changed from here.
    rightTable_->showRows(PublicFacts::rightRows(
        profile, isOverlay_ ? Action() : opensPicker<MoodSelectParams>(ProfileLesson::Step::mood)));
    if (privatePane_)
        privatePane_->repaint();
}

// A press on the way turns the page back.
void ProfileView::didPressPrivatePageButton()
{
    // Until the lesson reaches the `pane` step, the avatar and the mood it points at must stay in
    // view.
    if (lesson_.isBefore(ProfileLesson::Step::pane))
        return;
    isPaneOpen_ = !isPaneOpen_;
    // Reads the state on arrival, not at the press. Closing the pane sends the details, and
    // opening it completes the lesson's `pane` step.
    const auto arrive = [this] {
        if (isPaneOpen_)
            lesson_.finish(ProfileLesson::Step::pane);
        else
            sendPrivateInfoToServer();
        stage.moveTo(*privatePageButton_, {.time = turnTime, .rotation = isPaneOpen_ ? 180 : 0});
    };
    // Stops a slide that is still under way, so that two of them don't pull the page in opposite
    // directions.
    stage.cancel(page_);
    // Twice the button's distance from the centre brings it to the same place on the other side.
    // The sign comes from its position, so in a mirrored layout the page slides the other way.
    stage.moveTo(page_, {.time = slideTime,
                         .x = isPaneOpen_ ? -2 * privatePageButton_->x : 0,
                         .easing = Easing::outQuart,
                         .onComplete = arrive});
}
