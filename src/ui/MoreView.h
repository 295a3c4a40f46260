#pragma once

#include "scene/ScrollView.h"
#include "ui/TabBar.h"

// A bubble of buttons that points at the row it is about. It lies on the page, above the list whose rows come and go,
// and stays within the panel. It closes with each of its buttons, with a tap elsewhere, as soon as its list scrolls,
// with the back key, and when the page goes.
//
//     if (!menu_)      // else this tap closes it
//         menu_ = MoreView::open(*this, {.target = place, .list = list_, .buttons = {{Language["Profile"], show}}});
class MoreView : public BaseView {
public:
    struct Button {
        std::string label{};
        Action onRelease{};
        std::string imageName = Theme::blueButtonImage;
    };

    struct Options {
        // What the arrow touches, in content coordinates: a button, or a place in the row.
        Rect target{};
        Ref<ScrollView> list{};
        std::vector<Button> buttons{};
    };

    static Ref<MoreView> open(TabContentView& page, const Options& options);

    // Its position is the tip of the arrow.
    MoreView(const TabContentView& page, const Options& options);

    // Harmless twice.
    void close();

private:
    void addBubble(const Rect& box);
    void addButtons(const Rect& box, const std::vector<Button>& buttons);
    void listen(const TabContentView& page, const Ref<ScrollView>& list);

    // Without the arrow.
    Ref<DisplayObject> bubble_;
};
