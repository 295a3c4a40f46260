#include "platform/Window.h"
#include "scene/Pictures.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

namespace {

// How many pixels differ by more than rounding.
int differences(const Bitmap& one, const Bitmap& other)
{
    int count = 0;
    for (size_t index = 0; index < one.pixels.size(); ++index) {
        const auto isFar = [&](int shift) {
            const auto channel = [shift](std::uint32_t pixel) { return int(pixel >> shift & 255); };
            return std::abs(channel(one.pixels[index]) - channel(other.pixels[index])) > 2;
        };
        count += isFar(0) || isFar(8) || isFar(16);
    }
    return count;
}

struct Renderer : testing::Test {
    void SetUp() override { ASSERT_TRUE(window); }

#ifdef __SANITIZE_ADDRESS__
    // The graphics driver leaves a little behind when it is unloaded.
    const __lsan::ScopedDisabler disabler{};
#endif
    const std::unique_ptr<Window> window = Window::open({.size = {960, 640}, .isOffscreen = true});
};

} // namespace

// What was drawn bit by bit, as things moved, must be what the same frame gives when all of it is drawn.
TEST_F(Renderer, ShowsAPatchedFrameAsOneDrawnWhole)
{
    TestGame game({.player = TestGame::Who::Rich});
    window->setContentSize(stage.contentSize());
    // Between them they have sprites, hero puppets, masks, sunbeams, gradients, particles and overlays.
    for (const char* path : {"Scenes.Home", "Scenes.DailyRewardsOverlay", "Scenes.ReceivedScene", "Scenes.LiveBattle",
                             "Scenes.EvolveAnimationScene", "Scenes.AlertOverlay", "Scenes.GalleryBattle"}) {
        game.open(path, scenes.row(path)->sampleParams());
        DrawList list;
        for (int moment = 0; moment < 5; ++moment) {
            game.advance(moment < 3 ? 300 : 20);
            stage.paint(list);
            const Bitmap patched = window->capture(list);
            // The second time there is nothing to patch.
            EXPECT_EQ(differences(patched, window->capture(list)), 0) << path << ", moment " << moment;
        }
    }
}

// The first frame is drawn straight into the window, but what is masked by way of a layer.
TEST_F(Renderer, ShowsWhatIsMaskedInAFrameDrawnWhole)
{
    const TestGame game;
    window->setContentSize({960, 640});
    const auto item = [](DrawItem::Content content) {
        const Rect box{100, 50, 200, 200};
        return DrawItem{.matrix = {}, .box = box, .clip = box, .alpha = 1, .content = std::move(content)};
    };
    const Picture& circle = pictures.find("LiveBattle/white circle.png");
    const Bitmap shown = window->capture({item(ShapeDraw{.fill = Color::black()}), item(MaskBegin{}),
                                          item(ShapeDraw{.fill = Color::white()}), item(MaskEnd{&circle})});
    EXPECT_EQ(shown.at(200, 150), 0xFFFFFFFF);
}
