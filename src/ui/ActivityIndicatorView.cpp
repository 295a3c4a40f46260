/*
 * Counts the holds on one shared indicator, builds its view for the first and removes it with the
 * last. The view is made anew for each showing, and its hold on the keys is bound to its life.
 */
#include "ui/ActivityIndicatorView.h"

#include "core/CommonScenes.h"
#include "core/Language.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/Sprite.h"
#include "scene/Stage.h"
#include "scene/Text.h"
#include "ui/Panel.h"

ActivityIndicatorView::Hold ActivityIndicatorView::hold(std::string text)
{
    if (!view_)
        build();
    // The latest hold sets the text for all, and it stays when that hold goes before the others.
    text_->setText(text.empty() ? Language["Loading"] + "..." : std::move(text));
    // The box would hide the running battle.
    box_->isVisible = scenes.currentPath() != LiveBattleParams::scenePath;
    view_->toFront();

    ++holdCount_;
    // The pointer owns nothing; its deleter does the counting. It is guarded by `holds_`, which
    // hideAll renews, so an old hold released late can't lower the count of newer ones.
    return Hold(this, holds_.guard([this] {
        if (--holdCount_ == 0)
            hideAll();
    }));
}

void ActivityIndicatorView::hideAll()
{
    holdCount_ = 0;
    holds_.renew();
    view_.remove();
}

void ActivityIndicatorView::build()
{
    view_ = stage.topLayer.add<Group>(stage.centre());
    view_->id = "activityIndicator";
    view_->add<Shape>({}, {.size = Stage::fullScreen, .fill = Color::clear()}).blockTouches();
    stage.input.holdKeys(view_->life);

    // Touches and keys are held off at once, but a quick answer comes before anything is seen, so the screen doesn't
    // flicker.
    Group& look = view_->add<Group>();
    // The look turns transparent at once, waits 150 ms and is fully there after 300.
    stage.moveFrom(look, {.time = 150, .delay = 150, .alpha = 0});
    look.add<Shape>({}, {.size = Stage::fullScreen, .fill = Color::black(0.3)});
    box_ = look.add<Panel>({}, {.size = {160, 100}});
    text_ = box_->add<Text>({0, 32}, {.font = Font::Title, .color = Palette::darkBlueColor, .maxWidth = 144});

    const SpriteSheet& sheet = pictures.sheet("Animations/GV-animations-loading");
    auto& figure = look.add<Sprite>(
        {0, -12},
        {.sheet = sheet, .sequences = {{.name = "normalCut", .frames = sheet.framesNamed("Loading_"), .time = 1200}}});
    figure.setScale(60 / figure.height());
    figure.play();
}
