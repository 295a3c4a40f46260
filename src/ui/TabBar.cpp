/*
 * Runs the row of tabs and opens and closes their pages. `addTab` puts a page into `content` and
 * `bind` gives it a button; from then on a touch, `selectButtonWithId` and `resume` all lead to
 * `open`. Two things are kept apart: `selectedTab_` is the tab that is wanted, and `openPage_` the
 * page that has been shown and not yet hidden. A tab can therefore be selected while the screen is
 * hidden, and its page opens at the next `resume`.
 */
#include "ui/TabBar.h"

#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/EffectsManager.h"

namespace {

constexpr double firstTabLeft = 48;
constexpr double fullTabWidth = 119;
// A tab that isn't selected ends on the panel's outline; the selected one runs through its border, and on by half a
// pixel, or a hairline of the border would show where that ends within a pixel.
constexpr double tabTop = 1;
constexpr double offTabBottom = TopBar::barHeight;
constexpr double onTabBottom = TopBar::barHeight + 5.25;
constexpr Color selectedLabelColor = Color::bytes(0, 82, 110);
constexpr double helpButtonMargin = 19;

void close(TabContentView& page)
{
    // In this order, so that what hangs on `shown` is still there while the page hides.
    page.hide();
    page.shown.end();
}

} // namespace

TabBar::TabBar(const Options& options)
    : TopBar("tabBar", options.previousScene,
             options.showsTribeGold    ? Money::tribe
             : options.showsPlayerGold ? Money::player
                                       : Money::none),
      content(add<Group>(contentCentre()))
{
    content.toBack();
    if (!options.noMask)
        content.clip = contentArea();
    helpButton->setPosition({stage.width() - helpButtonMargin, stage.height() - helpButtonMargin});
}

TabBarButton* TabBar::button(int number) const
{
    // Tabs count from 1 and the vector from 0: number 3 is `buttons_[2]`, and 0 gives null.
    return number >= 1 && number <= std::ssize(buttons_) ? buttons_[number - 1].get() : nullptr;
}

void TabBar::selectButtonWithId(int number)
{
    if (!button(number))
        return;
    // Kept even if the press has no effect because the bar is hidden or disabled, for `resume`
    // reads it.
    selectedTab_ = number;
    didPressButton(number);
}

void TabBar::pointAtTab(int number)
{
    if (const TabBarButton* tab = button(number); tab && !tab->isSelected())
        EffectsManager.pointAt(*this, tab->position() + Point{0, 6});
}

void TabBar::setEnableButtons(bool isEnabled)
{
    TopBar::setEnableButtons(isEnabled);
    areTabsEnabled_ = isEnabled;
}

void TabBar::setBarButtonsVisibility(bool areTabsVisible, bool isGoldVisible)
{
    controls.isVisible = areTabsVisible;
    moneyGroup.isVisible = isGoldVisible;
}

void TabBar::resume()
{
    if (!openPage_ && button(selectedTab_))
        open(selectedTab_);
}

// The page stays in sight, for the screen may be fading out.
void TabBar::suspend()
{
    // Emptied before the page hides, so a second `suspend` finds nothing to close.
    if (const Ref<TabContentView> page = std::exchange(openPage_, {}))
        close(*page);
}

void TabBar::bind(const Tab& tab, TabContentView& page)
{
    // Taken before the button joins the vector, so the first tab is 1.
    const int number = int(buttons_.size()) + 1;
    auto& added = controls.add<TabBarButton>({}, tab, page);
    added.id = "tab" + std::to_string(number);
    added.onTap = [this, number] {
        if (areTabsEnabled_)
            AudioManager.playEffect(Theme::buttonTouchSoundName);
        didPressButton(number);
    };
    buttons_.emplace_back(added);
    layOut();
}

// The tabs share the room between the back button and the money.
void TabBar::layOut()
{
    if (buttons_.empty())
        return;
    // With the money beginning at 400, three tabs get (400 - 4 - 48) / 3 = 116 each. Two would get
    // 174 and are held to 119.
    const double width = std::min(fullTabWidth, std::floor((moneyLeft() - 4 - firstTabLeft) / buttons_.size()));
    double left = firstTabLeft;
    for (const auto& tab : buttons_) {
        tab->setPosition({left + width / 2, centreY});
        // A new tab has the width 0, so its first layout also draws it. Later ones redraw it if
        // the width has changed.
        if (std::exchange(tab->width_, width) != width)
            tab->draw();
        left += width;
    }
}

void TabBar::didPressButton(int number)
{
    // A hidden screen opens its page when it comes back.
    if (areTabsEnabled_ && isShowing())
        open(number);
}

void TabBar::open(int number)
{
    // The number must belong to a tab, which the callers see to; there is no check here.
    TabBarButton& chosen = *button(number);
    selectedTab_ = number;
    setHelpId(chosen.tab_.helpId);
    for (const auto& tab : buttons_)
        tab->setSelected(tab.get() == &chosen);

    TabContentView& page = chosen.buttonView;
    // Set before `show`, which may itself select another tab.
    const Ref<TabContentView> previous = std::exchange(openPage_, page);
    page.shown.renew();
    page.show();
    // Compared with `openPage_` and not with `page`. If the `show` of tab 2 selects tab 1 again,
    // the inner call has closed page 2 and page 1 is open, so it must not be closed here. A press
    // on the open tab shows its page again without hiding it.
    if (previous && previous.get() != openPage_.get())
        close(*previous);
}

TabBarButton::TabBarButton(TabBar::Tab tab, TabContentView& page) : buttonView(page), tab_(std::move(tab))
{
    // A page's visibility is also the mark of its tab being selected, so a new one has to start
    // hidden.
    page.isVisible = false;
}

void TabBarButton::setLabel(std::string text)
{
    tab_.label = std::move(text);
    draw();
}

void TabBarButton::setSelected(bool isSelected)
{
    // The picture depends on the selection, so it is redrawn when that changes and left alone
    // otherwise.
    if (std::exchange(buttonView.isVisible, isSelected) != isSelected)
        draw();
}

void TabBarButton::draw()
{
    const bool isOn = isSelected();
    look_.removeChildren();
    // The button's own origin lies at `centreY` of the bar, so the bar's `tabTop` has to be
    // brought into its coordinates.
    look_.add<Image>({0, tabTop - TopBar::centreY}, {.name = isOn ? "Tabbar/GV-tab-on.png" : "Tabbar/GV-tab-off.png",
                                                     .size = {width_, (isOn ? onTabBottom : offTabBottom) - tabTop},
                                                     .anchor = Anchor::top});
    // A label breaks into two lines only where it must, and never within a word.
    const double room = width_ - 12;
    const bool hasWords = tab_.label.find(' ') != std::string::npos;
    look_.add<Text>({0, isOn ? 2 : 4}, {.text = tab_.label,
                                        .size = 13,
                                        .font = Font::Title,
                                        .color = isOn ? selectedLabelColor : Color::white(),
                                        .outline = isOn ? Color::clear() : Theme::ink,
                                        .width = hasWords ? room : 0,
                                        .maxWidth = room,
                                        .maxHeight = 32});
}
