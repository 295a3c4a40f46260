/*
 * Leads a speaking mentor through his whole visit: waiting, sliding in, turning pages, leaving.
 * The constructor builds everything unseen, `enter` waits until nothing holds him back, and
 * `showWithAnimation` brings him in and lets `showDialog` pop up the balloon. Button, touch and
 * back key all end in `turnPage`, which either swaps the text through `setValue` or closes through
 * `hideWithAnimation`. The steps to the next page are timers on `nextPage_`, so renewing or ending
 * that life drops whatever was still to come. `touchIsActive_` is true only while a page stands
 * ready to be turned. Meanwhile `keepClear` checks in each frame whether he covers an exhibit.
 */
#include "ui/ZNDialogView.h"

#include "core/BackKey.h"
#include "core/Checks.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "platform/Platform.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/Exhibits.h"
#include "ui/TopBar.h"
#include "ui/ZNButtonView.h"

namespace {

constexpr Point mentorMargin{40, 20};
// The tail reaches this far out of the balloon's side.
constexpr double tailWidth = 9;
constexpr double padding = 14;
// Any lower, and the corners of its picture would meet.
constexpr double leastBalloonHeight = 64;
constexpr Size buttonSize{90, 28};
constexpr double buttonGap = 6;
constexpr double smallScale = 0.2;

constexpr int dimTime = 200;
constexpr int slideInTime = 300;
constexpr int firstPageDelay = 100;
constexpr int popTime = 200;
constexpr int pageTurnTime = 1000;
constexpr int slideOutDelay = 400;
constexpr int slideOutTime = 800;
constexpr int floatTime = 1800;
constexpr int riseTime = 300;

// Only the missing texts are made good, with one empty page, because the constructor reads
// `texts.front()`. For the other options the check's result is ignored.
ZNDialogView::Options checked(ZNDialogView::Options options)
{
    const auto require = [](bool isGiven, const std::string& what) {
        return checkAssert(isGiven, what + " needs to be provided in the ZNDialogView params", "ZNDialogView");
    };
    require(!options.mentorImage.empty(), "Mentor image");
    require(options.mentorWidth > 0, "Mentor image Width");
    require(options.mentorHeight > 0, "Mentor image Height");
    if (!require(!options.texts.empty(), "Dialog text table"))
        options.texts.emplace_back();
    return options;
}

} // namespace

bool MentorDialogs::areHeldBack() const
{
    return heldBackBy_.isAlive() || activityIndicator.isShowing() || scenes.overlayPath() == AlertParams::scenePath;
}

ZNDialogView& ZNDialogView::open(Options options)
{
    return stage.topLayer.add<ZNDialogView>({}, std::move(options));
}

void ZNDialogView::removeCurrentDialog()
{
    mentorDialogs.current.remove();
}

ZNDialogView::ZNDialogView(Options options) : BaseView(options.id), options_(checked(std::move(options)))
{
    const Point rest = restPosition();
    speaker_ = add<Group>();
    mentor_ = speaker_->add<Image>(
        rest, {.name = options_.mentorImage, .size = {options_.mentorWidth, options_.mentorHeight}, .id = "mentor"});
    mentor_->alpha = 0;

    // The tail's tip touches the mentor's inner edge, 10 below his centre. Balloon, text and
    // button are placed relative to it, so they scale and turn around the tip.
    dialogGroup_ = speaker_->add<Group>(rest - Point{side() * options_.mentorWidth / 2, -10});
    dialogGroup_->alpha = 0;
    dialogGroup_->rotation = 20 * side();
    const bool isLeft = options_.mentorAlignment == Side::left;
    dialogBox_ = dialogGroup_->add<Image>(
        {}, {.name = isLeft ? "Tutorial/9 Slices balloon - left@2x.png" : "Tutorial/9 Slices balloon - right@2x.png",
             .anchor = isLeft ? Anchor::bottomLeft : Anchor::bottomRight,
             .tint = Theme::dialogBoxColor,
             .id = "balloon"});
    // The balloon grows upwards from the tail. Text of the greatest height, y - 68, with 34 for
    // the button and 28 of padding makes it y - 6 high, which leaves 6 to the top of the screen.
    // The button's room is kept free even without one, since `perform` can add it later.
    dialogText_ =
        dialogGroup_->add<Text>({}, {.text = options_.texts.front(),
                                     .size = 13,
                                     .color = Theme::dialogTextColor,
                                     .width = balloonWidth() - tailWidth - 2 * padding,
                                     .align = options_.textAlignment,
                                     .maxHeight = dialogGroup_->y - 2 * padding - buttonSize.height - 2 * buttonGap,
                                     .id = "dialogText"});
    layOutBalloon();

    if (!options_.isBackInteractive)
        addBlocker();
    // With a button the blocker merely swallows touches. Without one it also turns the pages, and
    // where there is no blocker either, no touch does.
    if (options_.hasButton)
        createButton();
    else if (blocker_)
        hideDialogWithTouch();
    // The key does what a finger could.
    backKey.claim(*this, [this] {
        if (gotItButton_ || blocker_)
            turnPage();
    });
    // Settles the visibility now, before the first frame signal arrives.
    giveWay();
    stage.enterFrame.connect(waiting_, [this] { giveWay(); });
    stage.enterFrame.connect(life, [this] { keepClear(); });
    stage.after(nextPage_, options_.delay, [this] { enter(); });
}

void ZNDialogView::dimBackground(Color color)
{
    auto& dim = add<Shape>(stage.centre(), {.size = Stage::fullScreen, .fill = color, .id = "dimBackground"});
    dim.toBack();
    stage.moveFrom(dim, {.time = dimTime, .alpha = 0});
}

// `page_` stays as it is, so after a text set from outside the next turn still leads to the page
// that was due.
void ZNDialogView::setValue(std::string text)
{
    if (isClosing_)
        return;
    touchIsActive_ = false;
    nextPage_.renew();
    // The old balloon needs 100 + 200 + 200 = 500 ms to vanish, so text and size change while it
    // can't be seen.
    stage.after(nextPage_, pageTurnTime, [this, text = std::move(text)] {
        dialogText_->setText(text);
        layOutBalloon();
        showDialog();
    });
    hideDialog();
}

void ZNDialogView::hideWithAnimation()
{
    if (std::exchange(isClosing_, true))
        return;
    touchIsActive_ = false;
    // Stops a page that is still due, and also the waiting in `enter`, so that nothing appears
    // after the closing has begun.
    nextPage_.end();
    mentorDialogs.current = {};

    stage.cancel(*mentor_);
    const Point outside = outsidePosition(options_.mentorWidth);
    const auto finish = [this] {
        removeSelf();
        callIfSet(options_.callBackFunction);
    };
    stage.moveTo(*mentor_, {.time = slideOutTime,
                            .delay = slideOutDelay,
                            .x = outside.x,
                            .y = outside.y,
                            .easing = Easing::inBack,
                            .onComplete = finish});
    // A full balloon goes with the signal. One caught halfway, say at 0.5, just shrinks from
    // there, and one not to be seen only has its pending transitions cancelled.
    if (dialogGroup_->alpha == 1)
        hideDialog();
    else if (dialogGroup_->alpha > 0)
        shrinkBalloon();
    else
        stage.cancel(*dialogGroup_);
}

void ZNDialogView::perform(std::string_view operation)
{
    // The names may come from the server, so they only ever choose from this list.
    const std::pair<std::string_view, Action> operations[] = {
        {"createButton", [this] { createButton(); }},
        {"floatMentor", [this] { floatMentor(true); }},
        {"hideDialog", [this] { hideDialog(); }},
        {"hideDialogWithTouch", [this] { hideDialogWithTouch(); }},
        {"hideWithAnimation", [this] { hideWithAnimation(); }},
        {"removeCurrentDialog", removeCurrentDialog},
        {"setValue", [this] { setValue(dialogText_->text()); }},
        {"showDialog", [this] { showDialog(); }},
        {"showWithAnimation", [this] { showWithAnimation(); }},
    };
    for (const auto& [name, run] : operations)
        if (name == operation && !isClosing_)
            run();
}

void ZNDialogView::createButton()
{
    // A repeated call replaces the button instead of adding a second one.
    gotItButton_.remove();
    gotItButton_ = dialogGroup_->add<ZNButtonView>({}, {.imageName = "BattleItems/next.png",
                                                        .size = buttonSize,
                                                        .label = Language.textOrKey(options_.buttonLabel),
                                                        .onRelease = [this] { turnPage(); },
                                                        .id = "gotItButton"});
    layOutBalloon();
}

void ZNDialogView::addBlocker()
{
    blocker_ = add<Shape>(stage.centre(), {.size = Stage::fullScreen, .fill = Color::clear()});
    blocker_->blockTouches();
    blocker_->toBack();
}

void ZNDialogView::hideDialogWithTouch()
{
    if (!blocker_)
        addBlocker();
    blocker_->onTouch = [this](const Touch& touch) {
        if (touch.phase == TouchPhase::Ended)
            turnPage();
        return true;
    };
}

void ZNDialogView::layOutBalloon()
{
    // Text 20 high with a button gives 20 + 34 + 28 = 82. Its centre is then at -(82 + 34) / 2 =
    // -58, so it reaches from -68 to -48 and the button from -42 to -14, with 14 left above and
    // below. Without a button the same text needs just 48, and the least height of 64 applies.
    const double allowance = gotItButton_ ? buttonSize.height + buttonGap : 0;
    const double height = std::max(leastBalloonHeight, dialogText_->height() + allowance + 2 * padding);
    dialogBox_->setSize({balloonWidth(), height});
    dialogText_->setPosition({-side() * (balloonWidth() + tailWidth) / 2, -(height + allowance) / 2});
    if (gotItButton_)
        gotItButton_->setPosition({dialogText_->x, dialogText_->bounds().bottom() + buttonGap + buttonSize.height / 2});
}

// Nothing of it may bar what he waits for. Otherwise it bars the way to another screen, where he'd speak out of place.
void ZNDialogView::giveWay()
{
    isVisible = !mentorDialogs.areHeldBack();
}

void ZNDialogView::enter()
{
    giveWay();
    if (!isVisible) {
        stage.after(nextPage_, Stage::frameTime, [this] { enter(); });
        return;
    }
    // From here on he stays visible, even if an alert or the busy indicator comes up later.
    waiting_.end();
    showWithAnimation();
}

void ZNDialogView::showWithAnimation()
{
    stage.cancel(*mentor_);
    // Half his width beyond the edge puts him just out of sight. On a stage 480 wide, a mentor of
    // 111 on the right slides from x = 535.5 to 384.5.
    mentor_->setPosition(outsidePosition(options_.mentorWidth / 2));
    mentor_->alpha = 1;
    const Point rest = restPosition();
    stage.moveTo(*mentor_,
                 {.time = slideInTime, .x = rest.x, .y = rest.y, .easing = Easing::outBack, .onComplete = [this] {
                      floatMentor(false);
                  }});
    stage.after(nextPage_, firstPageDelay, [this] { showDialog(); });
    mentorDialogs.dialogShown.emit();
}

void ZNDialogView::showDialog()
{
    stage.cancel(*dialogGroup_);
    dialogGroup_->setScale(smallScale);
    stage.moveTo(
        *dialogGroup_,
        {.time = popTime, .scale = 1, .rotation = 0, .alpha = 1, .easing = Easing::outBack, .onComplete = [this] {
             // Turns are accepted only once the balloon has fully opened, so a hasty second tap
             // can't skip a page.
             touchIsActive_ = true;
         }});
    if (options_.isComplete)
        callIfSet(options_.callBackFunction);
    mentorDialogs.current = *this;
}

void ZNDialogView::hideDialog()
{
    shrinkBalloon();
    mentorDialogs.hideDialogWithAnimation.emit();
}

void ZNDialogView::shrinkBalloon()
{
    stage.cancel(*dialogGroup_);
    const auto vanish = [this] {
        stage.moveTo(*dialogGroup_, {.time = popTime, .alpha = 0, .easing = Easing::outBounce});
    };
    stage.moveTo(*dialogGroup_, {.time = popTime,
                                 .delay = 100,
                                 .scale = smallScale,
                                 .rotation = 30 * side(),
                                 .alpha = std::min(0.6, dialogGroup_->alpha),
                                 .easing = Easing::inBack,
                                 .onComplete = vanish});
}

void ZNDialogView::turnPage()
{
    if (!touchIsActive_)
        return;
    // With three texts, the first two turns show the second and third, and the third turn closes
    // the dialog.
    if (page_ + 1 < options_.texts.size())
        setValue(options_.texts[++page_]);
    else
        hideWithAnimation();
}

void ZNDialogView::floatMentor(bool isDown)
{
    stage.cancel(*mentor_);
    // Measured from the resting place and not from where he is, so the random shares never add up
    // to a drift. Each end of the movement starts the opposite one, until his transitions are
    // cancelled.
    const Point target = restPosition() + Point{3 + dice.between(0, 10), (isDown ? 10 : -10) + dice.between(0, 5)};
    stage.moveTo(
        *mentor_,
        {.time = floatTime, .x = target.x, .y = target.y, .easing = Easing::inOutSine, .onComplete = [this, isDown] {
             floatMentor(!isDown);
         }});
}

// Rises from what a lesson is showing, or sinks a little, and no further than they must. The task's strip stays where
// it is if that can be.
void ZNDialogView::keepClear()
{
    constexpr double step = 4;
    constexpr double lowest = -mentorMargin.y - 12;
    constexpr double headroom = TopBar::barHeight + 18;
    const auto hidden = [this](double rise) {
        const auto [balloon, mentor] = placesAt(rise);
        return exhibits.areaWithin(balloon) + exhibits.areaWithin(mentor);
    };
    // While nothing is covered he stays where he is, so he doesn't return to his usual place when
    // the exhibit goes.
    if (hidden(rise_) == 0)
        return;

    const auto [balloon, mentor] = placesAt(0);
    const double top = balloon.top();
    const double highest = std::min(top, mentor.top());
    // Compared in this order: covered area, then a balloon too close to the top bar, then distance
    // from the usual place. If rises of 40 and -20 both cover nothing and keep clear of the bar,
    // -20 wins.
    const auto cost = [&](double rise) { return std::tuple(hidden(rise), top - rise < headroom, std::abs(rise)); };
    double best = rise_;
    auto least = cost(best);
    for (double rise = lowest; rise <= highest; rise += step)
        if (const auto next = cost(rise); next < least) {
            best = rise;
            least = next;
        }
    // Without this, a spot where something stays covered would restart the move in every frame.
    if (best == rise_)
        return;
    // Holds the target at once, so `areaWithin` and the next frames reckon with where he is going.
    // Before the balloon shows, he moves there without a transition.
    rise_ = best;
    stage.cancel(*speaker_);
    stage.moveTo(*speaker_, {.time = dialogGroup_->alpha > 0 ? riseTime : 0, .y = -rise_});
}

// Reckoned from resting places and full sizes, leaving out sliding, floating and the balloon's
// scale, so that the search in `keepClear` isn't disturbed by running animations.
std::array<Rect, 2> ZNDialogView::placesAt(double rise) const
{
    const Point origin = position() - Point{0, rise};
    const Point tail = origin + dialogGroup_->position();
    const Size box = dialogBox_->size();
    // His picture has empty corners.
    return {Rect{side() > 0 ? tail.x - box.width : tail.x, tail.y - box.height, box.width, box.height},
            Rect::around(origin + restPosition(), mentor_->size()).grown(-8)};
}

double ZNDialogView::areaWithin(const Rect& area) const
{
    const auto [balloon, mentor] = placesAt(rise_);
    // The balloon ends at the mentor's inner edge, so the sum counts nothing twice.
    return area.overlap(balloon).area() + area.overlap(mentor).area();
}

Point ZNDialogView::restPosition() const
{
    return {stage.centre().x + side() * (stage.centre().x - mentorMargin.x - options_.mentorWidth / 2),
            stage.height() - mentorMargin.y - options_.mentorHeight / 2};
}

Point ZNDialogView::outsidePosition(double distance) const
{
    return {stage.centre().x + side() * (stage.centre().x + distance), 0.9 * stage.height()};
}

// On a stage 480 wide with a mentor of 111, this is 400 - 111 = 289 in full mode and 320 - 111 =
// 209 in semi.
double ZNDialogView::balloonWidth() const
{
    return stage.width() * (options_.mode == Mode::full ? 5.0 / 6 : 2.0 / 3) - options_.mentorWidth;
}
