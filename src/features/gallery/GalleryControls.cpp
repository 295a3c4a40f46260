/*
 * Builds four tabs that put the kit's controls on show: buttons, number labels, progress displays
 * with timers, and a side list. Each page makes its controls in its constructor, and three of them
 * place these on the grid of GridPage, whose last row holds the action buttons. Handlers often
 * keep references to controls of the same page, so those controls must stay as long as the buttons
 * that move them. The number page keeps one amount that its labels and first purse share.
 */
#include "core/Language.h"
#include "core/ServerTime.h"
#include "core/Toolbox.h"
#include "features/gallery/Gallery.h"
#include "features/gallery/GalleryScenes.h"
#include "scene/SceneManager.h"
#include "ui/CircleTimer.h"
#include "ui/MoreView.h"
#include "ui/SideList.h"
#include "ui/Wallet.h"
#include "ui/WeatherEffectsManager.h"
#include "ui/ZNButtonWithBadge.h"
#include "ui/ZNCarouselView.h"
#include "ui/ZNCircularProgressBarView.h"
#include "ui/ZNCurrencyHUDView.h"
#include "ui/ZNHeroAbilityButtonView.h"
#include "ui/ZNMultilineButtonView.h"
#include "ui/ZNProgressBarView.h"
#include "ui/ZNTimerIndicator.h"

using Gallery::say;

namespace {

constexpr Color darkBlue = Palette::darkBlueColor;
constexpr char potion[] = "BattleItems/potion.png";

// Four columns and four rows, in the direction of the language.
class GridPage : public TabContentView {
protected:
    // Whole numbers give the centre of a cell and fractions a place between cells. In a room 400
    // wide that starts at 0, column 0 lies at 50, column 3 at 350 and column 0.5 at 100. Only the
    // horizontal place is mirrored for the language, and numbers slightly outside 0 to 3 are
    // allowed.
    Point cell(double column, double row) const
    {
        const Rect room = body.grown(-8);
        return {Language.mirrorX(room.left() + (column + 0.5) * room.width / 4),
                room.top() + (row + 0.5) * room.height / 4};
    }

    // In the last row. Its id is its English label.
    void addAction(int column, const char* english, const char* persian, Action action)
    {
        add<ZNButtonView>(cell(column, 3), {.label = say(english, persian), .onRelease = action, .id = english});
    }
};

// Nothing here is kept in members: a control that has to change later is reached through the
// reference that its own handler captures.
class ButtonsPage final : public GridPage {
public:
    ButtonsPage()
    {
        addPlainButtons();
        addPriceButtons();
        addLevelButtons();
        addCountdowns();
        addCarousel();
    }

private:
    void addPlainButtons()
    {
        add<ZNButtonView>(cell(0, 0), {.label = Language["OK"]});
        add<ZNButtonView>(cell(1, 0), {.label = Language["Cancel"]}).setGreyed(true);
        add<ZNButtonView>(cell(2, 0), {.label = Language["Shop"]})
            .setBadge({.text = Language.adjustNumber(3), .animate = true, .loop = true});
        add<ZNButtonView>(cell(3, 0), {.label = say("A label that is far too long",
                                                    "نوشته‌ای که خیلی خیلی دراز است")})
            .startPulsating();
    }

    void addPriceButtons()
    {
        auto& scout = add<ZNMultilineButtonView>(
            cell(0, 1), {.button = {.label = Language["Scout"], .id = "scout"}, .subText = 150});
        // The handler belongs to the button it refers to, so the reference lasts as long as it is
        // needed. The remainder keeps the price below 100,003 however often it is pressed: 150
        // becomes 1,050, then 7,350, 51,450 and 60,141.
        scout.onRelease = [&scout] { scout.setSubText(7 * scout.subLabel->value() % 100'003, Pace::Animated); };
        add<ZNMultilineButtonView>(cell(1, 1), {.button = {.label = Language["Scout"]}, .subText = 1'250'000})
            .setGreyed(true);
        add<ZNMultilineButtonView>(
            cell(2, 1),
            {.button = {.imageName = "BattleItems/next.png"}, .subText = 120, .subImage = Theme::nectarIconImage});
        add<ZNMultilineButtonView>(
            cell(3, 1),
            {.button = {.size = {84, 34}, .label = say("Add", "افزودن")}, .subText = 50, .subImage = potion});
    }

    void addLevelButtons()
    {
        // The level is reckoned from the player's own, so the button is locked for everyone: at
        // level 6 it asks for 20.
        add<ZNButtonWithBadge>(
            cell(0, 2), {.button = {.imageName = "CardScene/GV-combo-botton.png", .size = {36, 36}, .id = "locked"},
                         .unlockLevel = wallet.level() + 14});
        add<ZNButtonWithBadge>(cell(1, 2), {.button = {.imageName = "CardScene/Hero button.png", .size = {36, 36}},
                                            .sceneNameOnPressButton = GalleryListParams::scenePath,
                                            .needsHero = true});
    }

    void addCountdowns()
    {
        const ZNButtonView::Options shop{.imageName = "Home/GV-home-shop.png", .size = {0, 44}};
        // The end is reckoned from the moment the page is built, so this countdown and the next
        // one run out soon after that.
        add<ZNTimeIndicatorButton>(
            cell(2, 2),
            {.button = shop, .endTime = serverNow() + 5, .countdownImageName = "Home/GV-home-sale-timer.png"})
            .setBadge({.text = Toolbox::percentage(30)});
        add<ZNTimeIndicatorButton>(cell(3, 2), {.button = {.imageName = "Ladder/ladder-icon.png", .size = {40, 40}},
                                                .endTime = serverNow() + 10,
                                                .removable = true});
        // Three lengths of time: a few hours, more than a week (200 hours are 8 days and 8 hours),
        // and an end that has already passed.
        add<ZNTimerIndicator>(cell(0, 3), {.endTime = serverNow() + 3 * hour + 754});
        add<ZNTimerIndicator>(cell(1, 3), {.endTime = serverNow() + 200 * hour});
        add<ZNTimerIndicator>(cell(2, 3), {.endTime = serverNow() - 1});
    }

    void addCarousel()
    {
        std::vector<ZNCarouselView::Item> pictures;
        // The ids count up from 1 in the order of the pictures.
        for (int id = 1; const char* name : {Theme::goldIconImage, Theme::nectarIconImage, potion})
            pictures.push_back({.id = id++, .addView = ZNCarouselView::image(name, {0, 30})});
        add<ZNCarouselView>(cell(3, 3),
                            {.contents = pictures, .arrowSize = {25, 25}, .paddingAmount = 6, .id = "carousel"});
    }
};

class NumbersPage final : public GridPage {
public:
    NumbersPage()
    {
        // value_ has its starting amount before the constructor's body runs, so the labels and the
        // purse begin with the same number.
        addLabels();
        hud_ = add<ZNCurrencyHUDView>(cell(0.5, 2), {.goldValue = value_, .nectarValue = 45, .id = "purse"});
        // Kept in no member, so the buttons below leave it as it is.
        add<ZNCurrencyHUDView>(cell(2.5, 2), {.goldValue = 8'888'000, .id = "goldAlone"});

        addAction(0, "Gain", "سود", [this] { change(1250); });
        addAction(1, "Lose", "زیان", [this] { change(-430); });
        addAction(2, "Jackpot", "گنج", [this] { change(2'500'000); });
        addAction(3, "Snow", "برف", [this] {
            // Earlier effects are cleared first, so that pressing again starts afresh. The snow
            // belongs to the current scene and not to this page.
            WeatherEffectsManager.removeEffects();
            WeatherEffectsManager.startSnowEffect(*scenes.current());
        });
    }

private:
    void addLabels()
    {
        const Color white = Palette::whiteColor;
        const Color gained = Theme::gainedAttributeColor;
        // Gold labels stand in the same list as plain number labels, so one loop can set them all.
        labels_ = {
            add<ZNNumberLabelView>(cell(0, 0), {.fontSize = 16, .labelColor = darkBlue, .labelAnimationColor = gained}),
            add<ZNNumberLabelView>(cell(1, 0), {.fontSize = 16, .labelColor = white, .showSign = true}),
            add<ZNNumberLabelView>(cell(2, 0), {.font = Font::Text, .scaleIncreaseAmount = 0}),
            add<ZNGoldLabelView>(cell(0, 1), {.fontSize = 14, .labelColor = darkBlue}),
            add<ZNGoldLabelView>(cell(1, 1), {.fontSize = 14, .labelColor = white, .mode = Align::Start}),
            add<ZNGoldLabelView>(cell(2, 1), {.labelColor = darkBlue, .image = potion, .mode = Align::End}),
        };
        // The first amount appears without counting up; only change() lets the labels run.
        for (const auto& label : labels_)
            label->setValue(value_, Pace::AtOnce);
        // This label and the next stay out of labels_, so they keep their text when the amount
        // changes.
        add<ZNNumberLabelView>(cell(3, 0), {.fontSize = 16, .labelColor = darkBlue}).setText("-");
        add<ZNGoldLabelView>(cell(3, 1), {.value = 48,
                                          .fontSize = 14,
                                          .labelColor = darkBlue,
                                          .image = "Heroes/powerIcon-Small.png",
                                          .additionalText = "+12"});
    }

    // There is no lower limit: pressing "Lose" twice at the start leads from 640 to 210 and then
    // to -220, which shows the labels with a negative number.
    void change(std::int64_t difference)
    {
        value_ += difference;
        for (const auto& label : labels_)
            label->setValue(value_);
        // The purse is no number label, so it has to be told separately. Its nectar stays the
        // same.
        hud_->setCurrency(ZNCurrencyHUDView::Currency::gold, value_);
    }

    // The one amount behind labels_ and hud_. Change it through change(), or they will no longer
    // agree.
    std::int64_t value_ = 640;
    std::vector<Ref<ZNNumberLabelView>> labels_;
    Ref<ZNCurrencyHUDView> hud_;
};

class ProgressPage final : public GridPage {
public:
    ProgressPage()
    {
        addBars();
        addRings();
        addAbilities();
        addTimers();
    }

private:
    void addBars()
    {
        auto& xp = add<ZNProgressBarView>(
            cell(0.5, -0.15),
            {.initialValue = 60, .label = Language.localizedString("more to level up", {{"xp", 340}})});
        // Shown at once, so the page opens with the increase already in place beside the 60.
        xp.increaseBar(15, Pace::AtOnce);
        add<AdjustableProgressBar>(cell(0.5, 0.35), {.initialValue = 45});
        // The text is written by hand and not worked out from the values, so all three numbers
        // must be changed together.
        add<ZNProgressBarView>(cell(0.5, 1), {.size = {200, 28},
                                              .initialValue = 32,
                                              .maxValue = 50,
                                              .label = Language.adjustNumber("32/50"),
                                              .initialBarColor = Theme::potionBarColor});
        // The first pair is spelled out with two doubles to settle the type for the others, which
        // are bare braces.
        for (const auto& [row, value] : {std::pair{0.0, 0.0}, {0.5, 3}, {1, 100}})
            add<ZNProgressBarView>(cell(2.2, row), {.size = {120, 12}, .initialValue = value});
        add<ZNProgressBarView>(cell(3.1, 0.5),
                               {.size = {20, 90}, .initialValue = 70, .isVertical = true, .label = Language["Gold"]});

        addAction(0, "Level up", "سطح بعد", [&xp] {
            // The old increase is taken away before the bar moves. The new one is added by the
            // callback of setValue(), so it follows the move instead of joining it.
            xp.increaseBar(0, Pace::AtOnce);
            xp.setValue(80, Pace::Animated, 900, [&xp] { xp.increaseBar(50); });
        });
    }

    void addRings()
    {
        auto& ring = add<ZNCircularProgressBarView>(cell(-0.2, 2), {.value = 65});
        // This value and the -10 of the next ring lie beyond the two ends of a percentage, next to
        // the ordinary 65.
        add<ZNCircularProgressBarView>(cell(0.2, 2),
                                       {.size = 28, .value = 110, .fillImage = "General/RedProgressFill.png"});
        add<ZNCircularProgressBarView>(cell(0.5, 2), {.size = 28, .value = -10});
        addAction(1, "Recharge", "شارژ", [&ring] {
            // Emptied at once first. Otherwise a second press would find the ring already at 110,
            // with nothing left to fill.
            ring.setValue(0, Pace::AtOnce);
            ring.setValue(110);
        });
    }

    // Whatever is asked for is granted at once.
    void addAbilities()
    {
        // Makes one callback for each index. The callback reads abilities_ when the button is
        // touched and not when it is made, because the member is set only after add() has
        // returned.
        const auto grant = [this](int index) { return [this, index] { abilities_->touchSuccessCallback(index); }; };
        abilities_ = add<ZNHeroAbilityButtonView>(
            cell(2.6, 1.45), {.items = {{.fillImage = "General/RedProgressFill.png",
                                         .label = Language["Power Attribute"],
                                         .touchCallback = grant(0)},
                                        {.label = Language["Wisdom Attribute"], .touchCallback = grant(1)},
                                        {.fillImage = "General/GreenProgressFill.png",
                                         .label = Language["Blessing Attribute"],
                                         .touchCallback = grant(2)}},
                              .id = "abilities"});
    }

    void addTimers()
    {
        auto& coin = add<CircleTimer>(cell(1.2, 2));
        coin.startCoinTimer();
        auto& pausedCoin = add<CircleTimer>(cell(1.6, 2), {.counter = 250});
        pausedCoin.startCoinTimer();
        // A timer has to be started before it can be paused, so this one stands still beside the
        // running coin.
        pausedCoin.pauseCoinTimer();
        addAction(2, "Round", "دور تازه", [&coin] {
            // The counter is set before the start, so every press begins a round from 3.
            coin.counter = 3;
            coin.startCoinTimer();
        });

        auto& pie = add<CircleTimer>(cell(2.4, 2));
        // Both pies are put in place without animation, so that "Sweep" has somewhere to start
        // from: this one goes from 0.3 to 0.7, while the other is moved by resetPieTimer().
        pie.startPieTimer(0.3, Pace::AtOnce);
        auto& lostPie = add<CircleTimer>(cell(3, 2));
        lostPie.startPieTimer(0.9, Pace::AtOnce);
        addAction(3, "Sweep", "چرخش", [&pie, &lostPie] {
            pie.startPieTimer(0.7);
            lostPie.resetPieTimer(0.9);
        });
    }

    // Empty while the items of the view are being built; the grant callbacks rely on it later.
    Ref<ZNHeroAbilityButtonView> abilities_;
};

// The picture of the chosen row stands beside the list, above a button that opens a pop-up menu.
class SideListPage final : public TabContentView {
public:
    SideListPage()
    {
        const std::vector<SideList::Row> rows{{.name = Language["Gold"], .icon = Theme::goldIconImage},
                                              {.name = Language["Nectar"], .icon = Theme::nectarIconImage},
                                              {.name = say("A faded row", "ردیف کم‌رنگ"),
                                               .icon = potion,
                                               .iconSize = {22, 36},
                                               .isFaded = true}};
        auto& picture = add<Group>();
        // Rows are captured by copy because the list keeps this function after the constructor has
        // ended. The picture is a child of the page and can be held by reference.
        const auto show = [&picture, rows](int index) {
            picture.removeChildren();
            // Doubles the size given in the row: the potion's 22 by 36 becomes 44 by 72.
            picture.add<Image>({}, {.name = rows[index].icon, .size = rows[index].iconSize * 2});
        };
        auto& list = add<SideList>({}, {.body = body, .onChoose = show, .id = "sideList"});
        // The room beside the list is known only once the list exists, while the list's handler
        // needs the picture. So the picture is made first and placed afterwards.
        picture.setPosition(list.rest().centre());
        list.showRows(rows);
        // Comes after showRows(), since there is no row to choose before that.
        list.choose(0);

        auto& more = add<ZNButtonView>(list.rest().centre() + Point{0, 80}, {.label = Language["More"], .id = "more"});
        // Set after the button is made, because the menu is placed by the button's bounds, which
        // are read at each press.
        more.onRelease = [this, &more] {
            MoreView::open(
                *this, {.target = more.contentBounds(), .buttons = {{Language["Profile"]}, {Language["poke button"]}}});
        };
    }
};

} // namespace

// The tabs stand in the order of these calls.
void Gallery::addControlPages(TabBar& bar)
{
    bar.addTab<ButtonsPage>({say("Buttons", "دکمه‌ها")});
    bar.addTab<NumbersPage>({say("Numbers", "عددها")});
    bar.addTab<ProgressPage>({say("Progress", "نوارها")});
    bar.addTab<SideListPage>({say("Side list", "فهرست کناری")});
}
