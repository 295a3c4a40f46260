#include "ui/WarningOverlay.h"

#include "core/Language.h"
#include "scene/SceneManager.h"
#include "ui/Panel.h"
#include "ui/ParentStandardBaseOverlayClass.h"
#include "ui/ZNButtonView.h"

namespace {

constexpr Size cardSize{340, 260};
constexpr double pictureRoom = 140;
constexpr double goldLineHeight = 32;

// An information card: a picture with a description beside it, and perhaps a sum of gold.
class WarningOverlayClass final : public ParentStandardBaseOverlayClass {
    void create(const SceneParams& params) override
    {
        ParentStandardBaseOverlayClass::create(params);
        const auto warning = params.as<WarningParams>();
        const auto close = [this, preScene = warning.preScene] {
            hideWithAnimation();
            if (Scene* scene = scenes.getScene("Scenes." + preScene))
                scene->show(Phase::Did, {});
        };
        mask->onTap = close;

        const auto& panel =
            contentGroup->add<Panel>({}, {.size = cardSize,
                                          .title = warning.title.empty() ? Language["warning"] : warning.title,
                                          .fill = Theme::overlayBackGroundColor,
                                          .border = Theme::overlayStrokeColor});
        contentGroup->add<ZNButtonView>(
            {8 - cardSize.width / 2, 8 - cardSize.height / 2},
            {.imageName = "BattleItems/close.png", .size = {30, 30}, .onRelease = close, .id = "close"});
        Rect box = panel.body();
        contentGroup->add<ZNButtonView>({0, box.bottom() - 16},
                                        {.size = {110, 30}, .label = Language["OK"], .onRelease = close, .id = "ok"});
        box.height -= 38;
        addContent(warning, box);
    }

    void addContent(const WarningParams& warning, const Rect& box)
    {
        contentGroup->add<Shape>(box.centre(), {.size = box.size(),
                                                .radius = 8,
                                                .fill = Theme::overlayContentBG,
                                                .stroke = Theme::overlayStrokeContentBG,
                                                .strokeWidth = 2});
        const Rect room = box.grown(-6);
        contentGroup
            ->add<Image>({room.left() + pictureRoom / 2, room.centre().y},
                         {.name = warning.image, .size = {warning.imageWidth, warning.imageHeight}, .id = "picture"})
            .shrinkToFit({pictureRoom, room.height});

        const double width = room.width - pictureRoom - 8;
        const double goldHeight = warning.goldAmount ? goldLineHeight : 0;
        const auto& description = contentGroup->add<Text>(
            {room.right() - 2 - width / 2, room.centre().y - goldHeight / 2}, {.text = warning.description,
                                                                               .size = 13,
                                                                               .color = Theme::colorsSet::darkBlueColor,
                                                                               .width = width,
                                                                               .maxHeight = room.height - goldHeight,
                                                                               .id = "description"});
        if (warning.goldAmount)
            addGoldLine({description.x, description.bounds().bottom() + goldHeight / 2}, *warning.goldAmount, width);
    }

    void addGoldLine(Point centre, std::int64_t amount, double width)
    {
        constexpr double iconRoom = 30;
        const auto& sum =
            contentGroup->add<Text>(centre + Point{iconRoom / 2, 0}, {.text = "+ " + Language.amount(amount),
                                                                      .size = 15,
                                                                      .font = Font::Title,
                                                                      .color = Theme::colorsSet::darkBlueColor,
                                                                      .maxWidth = width - iconRoom,
                                                                      .isLeftToRight = true,
                                                                      .id = "goldAmount"});
        contentGroup->add<Image>({sum.bounds().left() - iconRoom, centre.y},
                                 {.name = Theme::goldIconImage, .size = {24, 24}, .anchor = Anchor::left});
    }
};

} // namespace

std::unique_ptr<Scene> makeWarningOverlay()
{
    return std::make_unique<WarningOverlayClass>();
}
