/*
 * Shows the title, a progress bar and a tip while the player is loaded, and in their place a
 * reload button once nothing is under way any more. The scene builds its parts and starts the
 * launcher when it is created; at each showing it sets the tip, starts the animation and listens
 * to the loader's progress. Timers and connections made for a showing are tied to `shown`. It
 * loads nothing itself, but only reflects what the launcher and the loader report.
 */
#include "app/Launcher.h"
#include "app/PlayerLoader.h"
#include "core/Language.h"
#include "features/navigation/RewardScenes.h"
#include "model/Settings.h"
#include "platform/Platform.h"
#include "scene/ProgressView.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/EffectsManager.h"
#include "ui/ZNButtonView.h"

namespace {

// The tips are tipText1 to tipText34; tipText0 stands apart, for the first opening.
constexpr int tipCount = 34;
constexpr int revealDelay = 100;
constexpr Size logoSize{230, 64};
constexpr Size barSize{220, 16};

struct Layout {
    Point logo;
    double logoScale;
    Point bar;
    double tipWidth;
};

// On a stage 480 wide the usual layout puts the bar at x = 240 and gives a tip 360; the other puts
// them at 120 and 215, with the logo in the upper right at x = 330.
Layout chooseLayout()
{
    // Below it there is room for two lines of a tip on every screen.
    const double barY = stage.height() - 50;
    if (!launcher.newSplash)
        return {.logo = {stage.width() / 2, stage.height() / 6},
                .logoScale = 1.15,
                .bar = {stage.width() / 2, barY},
                .tipWidth = stage.width() * 3 / 4};
    return {.logo = {stage.width() - 150, 44},
            .logoScale = Language.lang == "fa" ? 1 : 1.2,
            .bar = {stage.width() / 4, barY},
            .tipWidth = barSize.width - 5};
}

// The team at sunrise, centred on its position.
class TitleView final : public Group {
public:
    TitleView()
    {
        add<Image>({}, {.name = "Splash/GV-SplashBackground.png"});
        add<Sunbeam>({0, 20}, {.radius = 520, .color = Color::white(0.4), .speed = 3});
        add<Image>({}, {.name = "Splash/Land.png"});

        struct Place {
            // In shares of the screen's width, from the middle.
            double x;
            // Below the middle of the picture, in stage units and not in shares. The images are
            // anchored at the bottom, so this is where they stand.
            double feet;
            double scale;
        };
        // From back to front.
        constexpr Place places[] = {{-0.35, 82, 0.66}, {0.35, 82, 0.66}, {-0.195, 90, 0.8}, {0.2, 90, 0.8}, {0, 97, 1}};
        // The number ties each picture to its place: Fighter1.png stands at the back on the left,
        // Fighter5.png in front in the middle.
        for (int number = 1; const Place& place : places) {
            auto& fighter = add<Image>({place.x * stage.width(), place.feet},
                                       {.name = concat("Splash/Fighter", number++, ".png"), .anchor = Anchor::bottom});
            fighter.setScale(place.scale);
            // The scale is kept beside the image, because the animation changes the image's own.
            fighters_.emplace_back(fighter, place.scale);
        }
    }

    // Each breathes at his own pace.
    void animate(const Life& owner)
    {
        // The times are 1230, 1360, 1490, 1620 and 1750, so the fighters drift out of step. Each
        // grows a little taller and narrower, with his feet in place.
        for (int time = 1100; const auto& [fighter, scale] : fighters_) {
            // The last showing may have ended in the middle of a breath, and the next one must not
            // start from there.
            fighter->setScale(scale);
            stage.moveTo(*fighter, {.time = time += 130,
                                    .xScale = scale * 0.985,
                                    .yScale = scale * 1.035,
                                    .easing = Easing::inOutSine,
                                    .iterations = 0,
                                    .goesBack = true,
                                    .owner = &owner});
        }
    }

private:
    std::vector<std::pair<Ref<Image>, double>> fighters_;
};

// The first screen, and the one that every reload passes: the title, how far the launcher has got, and a tip.
class LoadingScene final : public Scene {
    void create(const SceneParams&) override
    {
        title_ = add<TitleView>(stage.centre());
        logo_ =
            add<Image>(layout_.logo, {.name = Language.lang == "fa" ? "Splash/Grovanta-F.png" : "Splash/Grovanta-E.png",
                                      .size = logoSize});
        // Bar and tip share a group, so that offerReload can hide both at once.
        status_ = add<Group>(layout_.bar);
        bar_ = status_->add<ProgressView>({}, {.sheet = SpriteSheet::grid("Splash/progressBarImages.png", {64, 64}, 6),
                                               .size = barSize,
                                               .id = "loadingBar"});
        tip_ = status_->add<Text>({0, 27}, {.text = Language["tipText0"],
                                            .size = Theme::tipFontSize,
                                            .font = Theme::tipFont,
                                            .outline = Theme::ink,
                                            .width = layout_.tipWidth,
                                            .maxHeight = 36,
                                            .id = "tip"});
        reloadButton_ = add<ZNButtonView>(layout_.bar + Point{0, 16}, {.size = {130, 36},
                                                                       .label = Language["Reload"],
                                                                       .fontSize = 15,
                                                                       .onRelease = [] { launcher.reload(); },
                                                                       .id = "reload"});
        // Both stay unseen until the first reveal fades them in; the tip is hidden at each showing
        // instead.
        logo_->alpha = bar_->alpha = 0;
        // Called once for each scene and not at each showing. It reads the settings, which the
        // first showing already asks for.
        launcher.begin();
    }

    // Runs before and after the scene comes into view: the first phase prepares what will be seen,
    // the other starts what needs the scene to be there.
    void show(Phase phase, const SceneParams&) override
    {
        if (phase == Phase::Will) {
            // At the first opening the tip keeps the text from create.
            if (!settings.isFirstOppening)
                tip_->setText(Language[concat("tipText", dice.between(1, tipCount))]);
            tip_->alpha = 0;
            title_->animate(shown);
            offerReload(false);
            return;
        }
        stage.after(shown, revealDelay, [this] { reveal(); });
        playerLoader.loadingProgress.connect(shown, [this](double value) { showProgress(value); });
        // Asked at every frame, because the answer depends on the launcher, the overlays and the
        // activity indicator together.
        stage.enterFrame.connect(shown, [this] { offerReload(isStranded()); });
    }

    // Only the first time are logo and bar brought in with an animation. Later they are still
    // visible, and just the tip, hidden before the showing, has to come back.
    void reveal()
    {
        if (!std::exchange(isFirstReveal_, false)) {
            tip_->alpha = 1;
            return;
        }
        // Runs when the logo has reached its full size, so that the sparks fill its final bounds.
        const auto glitter = [this] { EffectsManager.sparkle(*this, 900, logo_->bounds(), 7, Effects::Spark::light); };
        logo_->setScale(0.2);
        stage.moveTo(
            *logo_,
            {.time = 600, .scale = layout_.logoScale, .alpha = 1, .easing = Easing::outCirc, .onComplete = glitter});
        stage.moveTo(*bar_, {.time = 400, .alpha = 1, .easing = Easing::inSine});
        stage.moveTo(*tip_, {.time = 400, .delay = 300, .alpha = 1, .easing = Easing::outCirc});
    }

    // With the bar at 0.8, a value of 0.1 sets it to 0 first and then to 0.1.
    void showProgress(double value)
    {
        // A new load fills the bar afresh, in place of running it backwards.
        if (value < bar_->progress())
            bar_->setProgress(0, false);
        bar_->setProgress(value);
    }

    // Nothing is under way and nothing is open: a dialog or an account overlay has been closed without an answer.
    static bool isStranded() { return !launcher.isAtWork() && !scenes.overlay() && !activityIndicator.isShowing(); }

    void offerReload(bool isOffered)
    {
        reloadButton_->isVisible = isOffered;
        // The daily reward's rizazos walk where the tip stands.
        status_->isVisible = !isOffered && scenes.overlayPath() != DailyRewardsParams::scenePath;
    }

    // Chosen as the scene is made, since create already places things by it. A later change of
    // `newSplash` does not reach this scene.
    const Layout layout_ = chooseLayout();
    bool isFirstReveal_ = true;
    Ref<TitleView> title_;
    Ref<Image> logo_;
    Ref<Group> status_;
    Ref<ProgressView> bar_;
    Ref<Text> tip_;
    Ref<ZNButtonView> reloadButton_;
};

} // namespace

std::unique_ptr<Scene> makeLoading()
{
    return std::make_unique<LoadingScene>();
}
