/*
 * Builds and closes a card with a heading, a picture, a description and, if one is given, a sum of
 * gold. `create` keeps its parameters in `warning_`, because `close` needs them later, and makes
 * the row `content_`, which `addContent` and `addGoldLine` then fill. Places in the row are
 * counted from its middle, and the picture and the description swap sides with the direction of
 * the language.
 */
#include "ui/WarningOverlay.h"

#include "core/Language.h"
#include "scene/SceneManager.h"
#include "ui/FormOverlay.h"

namespace {

constexpr double contentHeight = 170;
constexpr double pictureRoom = 140;
constexpr double goldLineHeight = 32;

// An information card: a picture with a description beside it, and perhaps a sum of gold.
class WarningOverlayClass final : public FormOverlay {
    void create(const SceneParams& params) override
    {
        warning_ = params.as<WarningParams>();
        Form& form = addBox({.title = warning_.title.empty() ? Language["warning"] : warning_.title,
                             .width = 350,
                             .closesBeside = true});
        content_ = form.addRow(contentHeight);
        addContent(warning_, Rect::around({}, {form.rowWidth(), contentHeight}));
        form.addButton({.label = Language["OK"], .onRelease = [this] { close(); }, .id = "ok"});
    }

    void close() override
    {
        hideWithAnimation();
        // The screen runs its `Did` phase again, with empty parameters. `didShow` follows only if
        // `shown` is still alive after that, so a showing that has ended meanwhile is not
        // announced.
        if (Scene* scene = scenes.getScene("Scenes." + warning_.preScene)) {
            scene->show(Phase::Did, {});
            if (scene->shown.isAlive())
                scene->didShow.emit();
        }
    }

    void addContent(const WarningParams& warning, const Rect& box)
    {
        content_->add<Shape>(box.centre(), {.size = box.size(),
                                            .radius = 8,
                                            .fill = Theme::overlayContentBG,
                                            .stroke = Theme::overlayStrokeContentBG,
                                            .strokeWidth = 2});
        const Rect room = box.grown(-6);
        content_
            ->add<Image>({Language.mirrorX(room.left() + pictureRoom / 2), 0},
                         {.name = warning.image, .size = {warning.imageWidth, warning.imageHeight}, .id = "picture"})
            .shrinkToFit({pictureRoom, room.height});

        // The 8 is a gap of 6 beside the picture's room and a margin of 2 at the far edge. Read
        // from left to right, the text spans `room.left() + 146` to `room.right() - 2`.
        const double width = room.width - pictureRoom - 8;
        // Only the presence of a sum counts, so a sum of 0 still gets its line. The description
        // then gives up 32 of its height and its middle rises by 16, which keeps its upper limit
        // in place.
        const double goldHeight = warning.goldAmount ? goldLineHeight : 0;
        const auto& description = content_->add<Text>({Language.mirrorX(room.right() - 2 - width / 2), -goldHeight / 2},
                                                      {.text = warning.description,
                                                       .size = 13,
                                                       .color = Palette::darkBlueColor,
                                                       .width = width,
                                                       .maxHeight = room.height - goldHeight,
                                                       .id = "description"});
        // The line hangs from the actual lower edge of the text, so it moves up under a short
        // description.
        if (warning.goldAmount)
            addGoldLine({description.x, description.bounds().bottom() + goldHeight / 2}, *warning.goldAmount, width);
    }

    void addGoldLine(Point centre, std::int64_t amount, double width)
    {
        // Icon and sum are centred as a pair. With a sum 60 wide, the text spans -15 to 45 around
        // `centre` and the icon starts at -45.
        constexpr double iconRoom = 30;
        const auto& sum = content_->add<Text>(centre + Point{iconRoom / 2, 0}, {.text = "+ " + Language.amount(amount),
                                                                                .size = 15,
                                                                                .font = Font::Title,
                                                                                .color = Palette::darkBlueColor,
                                                                                .maxWidth = width - iconRoom,
                                                                                .isLeftToRight = true,
                                                                                .id = "goldAmount"});
        content_->add<Image>({sum.bounds().left() - iconRoom, centre.y},
                             {.name = Theme::goldIconImage, .size = {24, 24}, .anchor = Anchor::left});
    }

    WarningParams warning_;
    Ref<Group> content_;
};

} // namespace

std::unique_ptr<Scene> makeWarningOverlay()
{
    return std::make_unique<WarningOverlayClass>();
}
