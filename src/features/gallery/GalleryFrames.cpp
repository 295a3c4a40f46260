/*
 * Fills a gallery tab with a grid of buttons that open dialogs, post banners, play effects, change
 * the scene or call the phone's Google functions. The page's constructor adds them group by group
 * through addShow, which derives a button's cell from the number of children already there, so the
 * order of the calls is the layout. Each action runs later, when its button is released, and
 * therefore copies the locals it needs or reaches the rest through the page.
 */
#include "base/Log.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/gallery/Gallery.h"
#include "features/gallery/GalleryScenes.h"
#include "platform/Phone.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/EffectsManager.h"
#include "ui/NotificationView.h"
#include "ui/ShopParams.h"
#include "ui/WarningOverlay.h"
#include "ui/ZNDialogView.h"

using Gallery::say;

namespace {

constexpr char goldPack[] = "Shop/4. Gold Pack.png";

// Built anew at each call, so the texts are looked up when the dialog opens, and the caller gets
// options of its own to change, as "Left mentor" does.
ZNDialogView::Options olive()
{
    return {.mentorImage = "Tutorial/GV-Olive.png",
            .mentorWidth = 110,
            .mentorHeight = 128,
            .texts = {say("Welcome, friend!", "خوش اومدی رفیق!"), Language["Crystal CardPack Warning"]}};
}

// Everything that comes and goes, each behind a button. A button's id is its English label.
class ShowsPage final : public TabContentView {
public:
    ShowsPage()
    {
        // The calls below add 23 buttons for 24 cells. A button put in between moves all those
        // after it on by one cell.
        addOverlays();
        addMentors();
        addBanners();
        addEffects();
        addShow("List", "فهرست", [] { scenes.gotoScene(GalleryListParams{}); });
        addShow("Tabs", "زبانه‌ها", [] { scenes.gotoScene(GalleryTabsParams{}); });
        addGoogle();
    }

private:
    static constexpr int columns = 4;
    static constexpr int rows = 6;

    void addOverlays()
    {
        addShow("Alert", "پیام", [] { showSimpleDialog("Error", "Error occurred"); });
        addShow("Question", "پرسش", [] {
            showSimpleDialog({.title = "Crystal Pack", .text = "Crystal Pack desc", .buttonText2 = "Cancel"});
        });
        addShow("Lesson", "آموزش", [] {
            showSimpleDialog({.title = "Shop", .buttonText2 = "Cancel", .isTutorial = true, .imageName = goldPack});
        });
        addShow("Form", "فرم", [] { scenes.showOverlay(GalleryFormParams{}); });
        addShow("Warning", "هشدار", [] {
            scenes.showOverlay(WarningParams{.title = Language["Training Reward"],
                                             .description = Language["Training Reward Desc"],
                                             .image = goldPack,
                                             .imageWidth = 130,
                                             .imageHeight = 130,
                                             .goldAmount = 300000});
        });
    }

    void addMentors()
    {
        addShow("Mentor", "راهنما", [] { ZNDialogView::open(olive()); });
        addShow("Left mentor", "راهنمای چپ", [] {
            auto options = olive();
            options.mentorAlignment = ZNDialogView::Side::left;
            options.mode = ZNDialogView::Mode::semi;
            options.hasButton = true;
            ZNDialogView::open(options);
        });
        // The callback does nothing. What counts is the hold in its capture: it is taken at the
        // press and lives until the timer lets go of the callback.
        addShow("Busy", "انتظار", [this] { stage.after(life, 1500, [busy = activityIndicator.hold()] {}); });
    }

    void addBanners()
    {
        addShow("Banner", "خبر", [] {
            notifications.post({.text = Language.localizedString("New Messages", {{"count", 3}})});
        });
        addShow("Offer", "پیشنهاد", [] {
            notifications.post({.text = Language["Crystal CardPack Warning"],
                                .image = goldPack,
                                .buttonLabel = Language["Shop"],
                                .action = [] { scenes.gotoScene(ShopParams{}); }});
        });
        addShow("Online", "آنلاین", [] {
            notifications.post(
                {.text = say("Kiwi77 is online", "سارا آنلاین شد"), .image = "Cards/Apple lvl1.jpg", .playerId = 77});
        });
        addShow("Pointer", "انگشت", [this] { EffectsManager.pointAt(*this, placeOf(0)); });
    }

    void addEffects()
    {
        // Both are worked out once and copied into the actions by [=], since these locals are gone
        // when a button is pressed. "Light sparkle" reads body at the press instead.
        const Point place = body.centre();
        const Rect area = Rect::around(place, {120, 30});
        addShow("Reveal", "رونمایی", [=, this] { EffectsManager.reveal(*this, place); });
        addShow("Sparkle", "درخشش", [=, this] { EffectsManager.sparkle(*this, 1000, area, 20); });
        addShow("Light sparkle", "درخشش روشن",
                [this] { EffectsManager.sparkle(*this, 1000, body, 60, Effects::Spark::light); });
        addShow("Fireworks", "آتش‌بازی", [] { EffectsManager.showFireworkEffect(stage.centre()); });
        addShow("Reward", "جایزه", [=, this] { EffectsManager.rewardEffect(place, *this); });
        addShow("Smoke", "دود", [=, this] { EffectsManager.smokeEffect(place, *this); });
    }

    // The account's functions of Apple devices. The phone keeps one handler for a sign-in, so the first button takes
    // the place of the game's own.
    void addGoogle()
    {
        // The account itself never goes into the log.
        const auto logStatus = [](const std::string& information) {
            // Text that does not parse becomes an empty Json, so the lookup goes ahead either way.
            log3("Google's status:", Json::parse(information).value_or(Json())["status"].text());
        };
        addShow("Google Init", "آماده‌سازی گوگل", [=] {
            log3("Google Init");
            zarnNative.initGoogle(logStatus);
        });
        // Passes no handler, so the answer goes to the one the phone holds.
        addShow("Google Login", "ورود به گوگل", [] {
            log3("Google Login");
            zarnNative.signInGoogle();
        });
        addShow("Google Signout", "خروج از گوگل", [=] {
            log3("Google Signout");
            zarnNative.signOutGoogle(logStatus);
        });
    }

    Point placeOf(int index) const
    {
        const Rect room = body.grown(-6);
        // index / columns has to stay a whole division, as it gives the row; the 0.5 leads to the
        // middle of the cell. Index 5 is column 1 of row 1, at 1.5 / 4 = 0.375 of the width before
        // mirroring and 1.5 / 6 = 0.25 of the height. Index 24 would fall below the room, at 6.5 /
        // 6.
        return {Language.mirrorX(room.left() + (index % columns + 0.5) * room.width / columns),
                room.top() + (index / columns + 0.5) * room.height / rows};
    }

    void addShow(const char* english, const char* persian, Action action)
    {
        // The children are counted before this button joins them.
        add<ZNButtonView>(placeOf(childCount()),
                          {.size = {104, 34}, .label = say(english, persian), .onRelease = action, .id = english});
    }
};

} // namespace

void Gallery::addFramePages(TabBar& bar)
{
    bar.addTab<ShowsPage>({say("Dialogs and effects", "پیام‌ها و جلوه‌ها"), 9});
}
