#include "core/BackKey.h"
#include "core/Language.h"
#include "features/story/CornerButton.h"
#include "platform/Platform.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/Animation.h"
#include "ui/AudioManager.h"
#include "ui/ZNButtonView.h"

namespace {

constexpr int fadeTime = 1000;
// So much larger is each picture when the next comes.
constexpr double approach = 1.05;
constexpr int musicFadeInTime = 100;

// A film of still pictures, beneath the flicker and scratches of an old reel. Its position is the middle of the screen.
class ZNIntroductionStory : public BaseView {
public:
    struct Options {
        std::vector<std::string> imageAddress{};
        // Milliseconds before each picture, counted from the one before. One more entry is how long the last one stays.
        std::vector<int> delayBeforShowImage{};
        Animation::Options noise{};
        Action completionCallback{};
    };

    explicit ZNIntroductionStory(const Options& options) : BaseView("film")
    {
        frame_ = add<Group>();
        add<Animation>({}, options.noise);

        int start = 0;
        for (size_t index = 0; index < options.imageAddress.size(); ++index) {
            start += options.delayBeforShowImage[index];
            const int duration = options.delayBeforShowImage[index + 1];
            stage.after(life, start, [this, duration, name = options.imageAddress[index]] {
                showPicture({.name = name, .size = Stage::fullScreen, .id = "picture"}, duration);
            });
        }
        stage.after(life, start + options.delayBeforShowImage.back(), options.completionCallback);
    }

private:
    // It fades in over the last one, and slowly comes nearer.
    void showPicture(const Image::Options& options, int duration)
    {
        Ref<Image> last = picture_;
        picture_ = frame_->add<Image>({}, options);
        stage.moveFrom(*picture_, {.time = fadeTime, .alpha = 0, .onComplete = [last] { last.remove(); }});
        stage.moveTo(*picture_, {.time = duration + fadeTime, .scale = approach});
    }

    Ref<Group> frame_;
    Ref<Image> picture_;
};

// What every player sees first: how the village's gold was stolen.
class StoryScene final : public Scene {
    void create(const SceneParams&) override
    {
        auto& darkness = add<Shape>(stage.centre(), {.size = Stage::fullScreen, .fill = Color::black(), .id = "dark"});
        darkness.onTouch = [this](const Touch& touch) {
            if (touch.phase == TouchPhase::Ended)
                offerSkip();
            return true;
        };
        backKey.claim(*this);

        // The music has a passage for each picture.
        add<ZNIntroductionStory>(
            stage.centre(),
            {.imageAddress = {"IntroStory/slide_1.jpg", "IntroStory/slide_2.jpg", "IntroStory/slide_3.jpg",
                              "IntroStory/slide_4.jpg", "IntroStory/slide_5.jpg", "IntroStory/slide_6.jpg"},
             .delayBeforShowImage = {1, 26000, 19000, 10000, 6000, 12000, 23000},
             .noise = {.jsonPath = "Json/intro.json",
                       .picturesPath = "IntroStory/Noises/",
                       .baseAnimate = "@film",
                       .addAnimates = {"@noise_1", "@noise_2", "@noise_3", "@noise_4"},
                       .delayBeforeChangeAnimation = {1000},
                       .makeRandomAnimate = true},
             .completionCallback = [] { scenes.hideOverlay(); }})
            .ignoresTouches = true;
    }

    // The film is nothing without its music, so that doesn't ask whether the player wants any.
    void show(Phase phase, const SceneParams&) override
    {
        if (phase == Phase::Will)
            platform.speaker->playMusic("GV-intro.mp3", false, musicFadeInTime);
    }

    void hide(Phase phase) override
    {
        if (phase != Phase::Will)
            return;
        AudioManager.stopMusic();
        AudioManager.playMusic("GV-bg-music.mp3");
    }

    void offerSkip()
    {
        if (skipButton_)
            return;
        skipButton_ = add<ZNButtonView>(cornerButton.centre(), {.size = cornerButton.size(),
                                                                .label = Language["Skip Movie"],
                                                                .onRelease = [] { scenes.hideOverlay(); },
                                                                .id = "skip"});
    }

    Ref<ZNButtonView> skipButton_;
};

} // namespace

std::unique_ptr<Scene> makeStoryScene()
{
    return std::make_unique<StoryScene>();
}
