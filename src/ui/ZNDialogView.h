#pragma once

#include "base/Global.h"
#include "scene/Image.h"
#include "scene/Text.h"
#include "ui/BaseView.h"

#include <array>

class ZNButtonView;

// A mentor who slides in from one side and speaks, page by page, through a balloon. It stands above all screens until
// the player has turned the last page or its maker closes it.
//
//     ZNDialogView::open({.mentorImage = "Tutorial/GV-Olive.png", .mentorWidth = 111, .mentorHeight = 115,
//                         .texts = {Language["tipText1"]}, .callBackFunction = life.guard([this] { goOn(); })});
class ZNDialogView : public BaseView {
public:
    enum class Side { left, right };
    // Mentor and balloon together take five sixths of the screen's width, or two thirds.
    enum class Mode { full, semi };

    struct Options {
        std::string mentorImage{};
        double mentorWidth = 0;
        double mentorHeight = 0;
        // The pages, at least one.
        std::vector<std::string> texts{};
        Side mentorAlignment = Side::right;
        Mode mode = Mode::full;
        Align textAlignment = Align::Centre;
        // When the mentor has left. The dialog outlives screens, so guard it.
        Action callBackFunction{};
        int delay = 1;
        // A button turns the pages, in place of a touch anywhere. Its label is a text key.
        bool hasButton = false;
        std::string buttonLabel = "Done";
        // Touches reach the screen beneath. Without a button, only code can then close it.
        bool isBackInteractive = false;
        // The callback also runs whenever a page starts to appear.
        bool isComplete = false;
        std::string id = "mentorDialog";
    };

    static ZNDialogView& open(Options options);
    // At once and without its callback.
    static void removeCurrentDialog();

    explicit ZNDialogView(Options options);

    // Darkens all that lies behind the dialog, the chat button too, for as long as it is there.
    void dimBackground(Color color);
    // Turns the page to this text.
    void setValue(std::string text);
    // The mentor leaves, and then the callback runs. Harmless twice.
    void hideWithAnimation();
    // How much of the area lies behind the mentor and his balloon, or is about to.
    double areaWithin(const Rect& area) const;
    // Runs the operation that a tutorial step names. Any other name does nothing.
    void perform(std::string_view operation);

private:
    void createButton();
    void addBlocker();
    void hideDialogWithTouch();
    void layOutBalloon();

    void giveWay();
    void enter();
    void showWithAnimation();
    void showDialog();
    void hideDialog();
    void shrinkBalloon();
    void turnPage();
    void floatMentor(bool isDown);
    void keepClear();

    // 1 for a mentor on the right, -1 on the left.
    double side() const { return options_.mentorAlignment == Side::left ? -1 : 1; }
    // Where the balloon and the mentor stand when they have risen so far.
    std::array<Rect, 2> placesAt(double rise) const;
    Point restPosition() const;
    Point outsidePosition(double distance) const;
    double balloonWidth() const;

    Options options_;
    size_t page_ = 0;
    bool touchIsActive_ = false;
    bool isClosing_ = false;
    // The mentor with his balloon.
    Ref<Group> speaker_;
    // How far they stand above their usual place.
    double rise_ = 0;
    Ref<Image> mentor_;
    Ref<DisplayObject> blocker_;
    // Its origin is the tip of the balloon's tail.
    Ref<Group> dialogGroup_;
    Ref<Image> dialogBox_;
    Ref<Text> dialogText_;
    Ref<ZNButtonView> gotItButton_;
    // Until the mentor enters.
    Life waiting_{life};
    // The timers that lead to the next page.
    Life nextPage_{life};
};

// What all mentor dialogs share.
struct MentorDialogs {
    // As a mentor starts to slide in, and as a balloon starts to go.
    Signal<> dialogShown;
    Signal<> hideDialogWithAnimation;
    // The one that last began a page, until any of them closes.
    Ref<ZNDialogView> current;

    // For as long as that life lasts, no mentor enters. They also wait for the busy indicator and for an alert.
    void holdBack(const Life& owner) { heldBackBy_ = owner.watch(); }
    bool areHeldBack() const;

private:
    Life::Watch heldBackBy_;
};

inline MentorDialogs& mentorDialogs = globalPlace<MentorDialogs>.object;
