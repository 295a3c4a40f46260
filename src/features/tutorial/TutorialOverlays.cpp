/*
 * Builds the boxes in which lessons speak to the player, and opens the mentor's dialog. Each
 * open() adds a box to the stage's top layer; the base class lays a full-screen backdrop with a
 * centred panel on it, and then the derived constructor shifts the panel and fills it by the
 * options. Pressing a button takes the box away before the button's action runs.
 */
#include "features/tutorial/TutorialOverlays.h"

#include "core/BackKey.h"
#include "core/Language.h"
#include "scene/Image.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "scene/Text.h"
#include "ui/ZNButtonView.h"

namespace {

constexpr double edgeMargin = 5;
constexpr double gap = 8;
constexpr double bannerHeight = 66;
constexpr Size bannerImage{50, 50};
constexpr double boxHeight = 232;
constexpr double lowBoxHeight = 165;
constexpr Size mentorSize{90, 180};
// Sets the width of the tall box, and also the places of its two buttons, which stand about a
// quarter of this on either side of the text's middle.
constexpr double textWidth = 190;
constexpr Size buttonSize{Theme::battleOutcomeButtonWidth, Theme::battleOutcomeButtonHeight};
constexpr int slideTime = 300;

// With a mentor the box is 190 + 90 + 5 * 8 = 320 wide and 232 high, without one 190 + 4 * 8 = 222
// wide and 165 high. The constructor asks twice, for the panel and for its distance from the edge,
// so the answer must depend on the options alone.
Size sizeOf(const VerticalOverlayView::Options& options)
{
    if (options.imageName.empty())
        return {textWidth + 4 * gap, lowBoxHeight};
    return {textWidth + mentorSize.width + 5 * gap, boxHeight};
}

Text::Options wording(const std::string& text, Size room, const char* id)
{
    return {.text = text,
            .size = 13,
            .color = Palette::darkBlueColor,
            .width = room.width,
            .align = Language.languageAlignment(),
            .maxHeight = room.height,
            .id = id};
}

} // namespace

ZNDialogView& openLessonMentor(std::vector<std::string> texts, ZNDialogView::Side side, Action next)
{
    return ZNDialogView::open({.mentorImage = "Tutorial/GV-Rizizuv.png",
                               .mentorWidth = 111,
                               .mentorHeight = 115,
                               .texts = std::move(texts),
                               .mentorAlignment = side,
                               .mode = ZNDialogView::Mode::semi,
                               .callBackFunction = std::move(next),
                               .id = "Tutorial Dialog "});
}

// The comma expression adds the backdrop first, so that it lies behind the panel and is child 0,
// on which the body relies. panel_ is bound to the result of the second add.
TutorialBox::TutorialBox(const Panel::Options& options, const Backdrop& backdrop)
    : panel_((add<Shape>(stage.centre(),
                         {.size = Stage::fullScreen, .fill = Color::black(backdrop.bgAlpha), .id = "tutorialBackdrop"}),
              add<Panel>(stage.centre(), options)))
{
    if (backdrop.touchEnabled)
        child(0).ignoresTouches = true;
    else
        child(0).blockTouches();
    backKey.claim(*this);
}

void TutorialBox::remove(Pace pace)
{
    if (pace == Pace::AtOnce)
        return removeSelf();
    const double height = panel_.bounds().height;
    // The panel's y is its centre, so it comes to rest with its top at the lower edge of the
    // stage: 232 high on a stage of 320, it goes to 436. The backdrop stays until the slide is
    // over, when the whole box is removed.
    stage.moveTo(panel_, {.time = slideTime, .y = stage.height() + height / 2, .onComplete = [this] { removeSelf(); }});
}

void TutorialBox::removeCurrentOverlay()
{
    // Backwards, because a removal shifts only the children above it, and those have been looked
    // at already.
    for (int index = stage.topLayer.childCount() - 1; index >= 0; --index)
        if (auto* box = dynamic_cast<TutorialBox*>(&stage.topLayer.child(index)))
            box->removeSelf();
}

void TutorialBox::addButton(Point place, const std::string& label, Action action)
{
    const auto press = [this, action = std::move(action)] {
        // The box goes first, so that an action which opens the next box doesn't find this one
        // still showing.
        remove(Pace::AtOnce);
        callIfSet(action);
    };
    panel_.add<ZNButtonView>(place, {.size = buttonSize, .label = label, .onRelease = press});
}

HorizontalOverlayView& HorizontalOverlayView::open(const Options& options)
{
    return stage.topLayer.add<HorizontalOverlayView>({}, options);
}

HorizontalOverlayView::HorizontalOverlayView(const Options& options)
    : TutorialBox({.size = {stage.width() - 40, bannerHeight}, .id = "tutorialBanner"}, options.backdrop)
{
    const double reach = edgeMargin + bannerHeight / 2;
    // The middle needs no branch, for the base class has centred the panel. At the top its centre
    // comes to 5 + 33 = 38, which leaves the margin of 5 above it.
    if (options.position == Position::top)
        panel_.y = reach;
    else if (options.position == Position::bottom)
        panel_.y = stage.height() - reach;

    // Picture, text and button follow each other in the direction of reading.
    double start = panel_.body().left() + gap;
    double end = panel_.body().right() - gap;
    if (!options.imageName.empty()) {
        panel_.add<Image>({Language.mirrorX(start + bannerImage.width / 2), 0},
                          {.name = options.imageName, .size = bannerImage});
        start += bannerImage.width + gap;
    }
    if (!options.buttonText.empty() && options.buttonAction) {
        addButton({Language.mirrorX(end - buttonSize.width / 2), 0}, options.buttonText, options.buttonAction);
        end -= buttonSize.width + gap;
    }
    // The text gets what picture and button have left. In a body from -200 to 200 with a picture
    // and no button, start is -134 and end 192, so the text is 326 wide around 29.
    panel_.add<Text>({Language.mirrorX((start + end) / 2), 0},
                     wording(options.message, {end - start, panel_.body().height}, "tutorialMessage"));
}

VerticalOverlayView& VerticalOverlayView::open(const Options& options)
{
    return stage.topLayer.add<VerticalOverlayView>({}, options);
}

VerticalOverlayView::VerticalOverlayView(const Options& options)
    : TutorialBox({.size = sizeOf(options), .title = options.title, .id = "tutorialBox"}, options.backdrop)
{
    const double reach = edgeMargin + sizeOf(options).width / 2;
    // These are sides of the screen, whatever the reading direction. With a mentor the panel's
    // centre lies 5 + 160 = 165 from the edge.
    if (options.position == Position::left)
        panel_.x = reach;
    else if (options.position == Position::right)
        panel_.x = stage.width() - reach;

    const Rect body = panel_.body();
    double middle = 0;
    if (!options.imageName.empty()) {
        // The mentor stands on the left in every language, and text and buttons share the room to
        // his right. In a body from -160 to 160 he is centred at -115 and ends at -70, so their
        // middle is 45. Without him it stays 0.
        const double mentorX = body.left() + mentorSize.width / 2;
        panel_.add<Image>({mentorX, body.centre().y}, {.name = options.imageName, .size = mentorSize});
        middle = (mentorX + mentorSize.width / 2 + body.right()) / 2;
    }
    const bool hasSecond = !options.button1Text.empty() && !options.button2Text.empty();
    const double buttonY = body.bottom() - buttonSize.height / 2;
    // A single button stands in the middle, two stand 190 / 4 + 2 = 49.5 to either side. Only this
    // offset is mirrored, so the first button comes first in reading while the pair stays beside
    // the mentor.
    if (!options.button1Text.empty())
        addButton({middle + (hasSecond ? Language.mirrorX(-textWidth / 4 - 2) : 0), buttonY}, options.button1Text,
                  options.button1Action);
    if (hasSecond)
        addButton({middle + Language.mirrorX(textWidth / 4 + 2), buttonY}, options.button2Text, options.button2Action);
    // The height of a button is kept free even if there is none.
    const double textHeight = body.height - buttonSize.height - 2 * gap;
    panel_.add<Text>({middle, body.top() + gap + textHeight / 2},
                     wording(options.text, {textWidth, textHeight}, "tutorialMessage"));
}
