/*
 * Sets out samples of the scene layer in one scene: pictures, a long table, a skeleton, a sprite
 * and particles, colour effects and shapes, texts in two writing directions, and controls. create
 * hands each group a position, and the group's method places its views around it. Later views are
 * drawn over earlier ones, so the background goes first. The music is left to show, and the switch
 * works on the progress bar through a captured reference.
 */
#include "core/Dialogs.h"
#include "core/Language.h"
#include "scene/Emitter.h"
#include "scene/ProgressView.h"
#include "scene/Scene.h"
#include "scene/Shape.h"
#include "scene/Skeleton.h"
#include "scene/Sprite.h"
#include "scene/Stage.h"
#include "scene/Switch.h"
#include "scene/TableView.h"
#include "scene/TextField.h"
#include "ui/AudioManager.h"
#include "ui/Label.h"
#include "ui/Panel.h"
#include "ui/ParticleDesigner.h"
#include "ui/ZNButtonView.h"

namespace {

// A bit of everything that the scene layer can do, for looking at. Only tools and tests open it.
class Sample final : public Scene {
    void create(const SceneParams&) override
    {
        add<Image>(stage.centre(), {.name = "GV-bg.png"});
        add<Label>({stage.width() / 2, 18}, {.text = Language["My Cards"], .size = 18});
        addCards({stage.width() / 2, 80});
        addHero({70, 190});
        addFilters({150, 150});
        addTexts({stage.width() - 120, 222});
        addControls({165, 225});
    }

    void show(Phase phase, const SceneParams&) override
    {
        // Other phases pass through here without starting the music.
        if (phase == Phase::Did)
            AudioManager.playMusic("GV-bg-music.mp3");
    }

    void addCards(Point position)
    {
        // Static, since the row renderer captures nothing and can still be called after this
        // method has returned.
        static constexpr const char* cards[] = {
            "Cards/Apple lvl1.jpg", "Cards/Cherry lvl7.jpg", "Cards/BlackberryE lvl5.jpg",
            "Cards/KiwiC lvl4.jpg", "Cards/Dragon lvl2.jpg", "Cards/Star lvl1.jpg",
            "Cards/Sibilu.jpg"};
        add<TableView>(position,
                       {.size = {stage.width() - 20, 86},
                        .axis = Axis::Horizontal,
                        .isReversed = Language.isLanguageRightToLeft(),
                        .rowLength = 80,
                        .rowCount = 100,
                        .onRowRender =
                            [](Group& row, int index) {
                                // Seven pictures serve 100 rows: row 99 gets 99 % 7 = 1, the
                                // second one. With at most 76 by 84 in a row of 80 by 86, a small
                                // gap remains around each.
                                row.add<Image>({}, {.name = cards[index % std::size(cards)]}).shrinkToFit({76, 84});
                            },
                        .id = "cards"});
    }

    void addHero(Point position)
    {
        // Added before the hero, so that it shines from behind.
        add<Sunbeam>(position, {.radius = 70, .color = Color::hex(0xffe680)});
        add<Skeleton>(position, {.data = SkeletonData::load("Heroes/Xakhmi/Xakhmi.json"),
                                 .pictureFor = [](const std::string& part) { return "Heroes/Xakhmi/" + part + ".png"; },
                                 .scale = 0.15,
                                 .id = "hero"})
            .setAnimation(0, "animation", true);
        auto& fire = add<Sprite>(position + Point{-35, 95}, {.sheet = pictures.sheet("Animations/GV-animation-fire")});
        fire.play();
        auto& snow = add<Emitter>({stage.width() / 2, -50}, EmitterParams::load("Effects/snowFront.json"));
        snow.start();
        snow.warmUp(5);
    }

    void addFilters(Point position)
    {
        // Each call adds another coin and returns it, so every effect below has a coin to itself.
        // Steps of 36 leave 4 between coins that are 32 wide.
        const auto coin = [&](int place) -> Image& {
            return add<Image>(position + Point{36 * place, 0}, {.name = Theme::goldIconImage, .size = {32, 32}});
        };
        coin(0).brightness = 0.3;
        coin(1).brightness = -0.4;
        coin(2).isMonotone = true;
        coin(3).wipe = 0.65;
        stage.moveBy(
            coin(4),
            {.time = 1200, .y = 30, .rotation = 90, .easing = Easing::inOutSine, .iterations = 0, .goesBack = true});

        auto& masked = add<Group>(position + Point{0, 38});
        masked.add<Image>({}, {.name = "Splash/GV-SplashBackground.png", .size = {0, 80}});
        // Set on the group and not on the picture, so it applies to whatever the group holds; the
        // picture, 80 high, shows through an area of 34 by 34.
        masked.setMask("Auction/GV-auction-mask.png", {}, {34, 34});
        add<RadialGradient>(position + Point{36, 38}, {.size = {34, 34}});
        add<Circle>(position + Point{72, 38},
                    {.radius = 14, .fill = Theme::potionBarColor, .stroke = Theme::ink, .strokeWidth = 2});
        add<Line>(position + Point{94, 50}, {.by = {28, -24}, .width = 2});
    }

    void addTexts(Point position)
    {
        auto& panel = add<Panel>(position, {.size = {220, 180}, .title = Language["Help"]});
        const Rect body = panel.body();
        // y counts down from the top of the panel's body. A paragraph is at most 46 high, so the
        // first one ends before the second starts at 48.
        const auto paragraph = [&](double y, std::string text) {
            panel.add<Text>({0, body.top() + y}, {.text = std::move(text),
                                                  .size = 11,
                                                  .color = Palette::darkBlueColor,
                                                  .width = body.width,
                                                  .align = Align::Start,
                                                  .maxHeight = 46,
                                                  .anchor = Anchor::top});
        };
        paragraph(0, Language["tipText1"]);
        // Persian with a Latin name and an emoji, then English with a Persian name: each mixes
        // both directions within one text.
        paragraph(48, "Kiwi77 به قبیله ما پیوست! 🍉");
        paragraph(66, "سارا joined our tribe (level 12).");
        // With its centre 18 above the bottom, a field 28 high keeps 4 clear beneath it.
        panel.add<TextField>({0, body.bottom() - 18},
                             {.size = {body.width, 28}, .placeholder = Language["Name"], .id = "field"});
    }

    void addControls(Point position)
    {
        // Made before the switch, whose handler refers to it. The 0.7 set below agrees with the
        // switch being on at first.
        auto& bar = add<ProgressView>(
            position + Point{50, 10},
            {.sheet = SpriteSheet::grid("Splash/progressBarImages.png", {64, 64}, 6), .size = {180, 16}});
        bar.setProgress(0.7);
        add<Switch>(
            position + Point{-10, 55},
            {.isOn = true, .onChange = [&bar](bool isOn) { bar.setProgress(isOn ? 0.7 : 0.1); }, .id = "switch"});
        const auto celebrate = [this] {
            AudioManager.playEffect("Audio/GV-win.wav");
            ParticleDesigner::newEmitter(*this, stage.centre(), "Effects/fireworks.json");
        };
        add<ZNButtonView>(position + Point{80, 55},
                          {.label = Language["OK"], .onRelease = celebrate, .id = "celebrate"})
            .setBadge({.text = Language.adjustNumber(3)});
    }
};

} // namespace

// Sample cannot be named outside its unnamed namespace, so it is handed out as a Scene, which the
// caller then owns.
std::unique_ptr<Scene> makeSample()
{
    return std::make_unique<Sample>();
}
