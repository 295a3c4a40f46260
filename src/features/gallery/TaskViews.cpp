/*
 * Builds a titled box, two boxes based on it that tell of a task, a task's button and the nodes of
 * a quest map. BoxWithTitleView settles its size first, and body() derives from it the room in
 * which the other two place their contents. Their constructors keep the text view in a Ref, and
 * the setters later change its text alone.
 */
#include "features/gallery/TaskViews.h"

#include "core/Language.h"
#include "core/Palette.h"
#include "core/Toolbox.h"
#include "scene/Shape.h"
#include "scene/Stage.h"

namespace {

constexpr Color lightGreen = Color::bytes(200, 255, 200);
constexpr double titleHeight = 25;
constexpr double radius = 3;

// All of it up to 13 characters.
std::string shortTitle(const std::string& title)
{
    // Measured with stringUTFLength and not size(), as a Persian letter takes more than one byte
    // in UTF-8.
    constexpr int longest = 13;
    constexpr int kept = 11;
    return Toolbox::stringUTFLength(title) > longest ? Toolbox::shortened(title, kept) : title;
}

double titleSize(const std::string& title)
{
    // Up to 8 characters give 13, 10 give 11, and 12 or more give 9.
    return std::clamp(21 - Toolbox::stringUTFLength(title), 9, 13);
}

} // namespace

BoxWithTitleView::BoxWithTitleView(Options options)
    : BaseView(std::move(options.id)), size_{options.width > 0 ? options.width : stage.width() / 2, options.height}
{
    const auto addBox = [&](const Rect& box, Color fill) {
        add<Shape>(
            box.centre(),
            {.size = box.size(), .radius = radius, .fill = fill, .stroke = Palette::greenColor, .strokeWidth = 2});
    };
    // The order matters: the coloured body covers the white box except for the strip of 25 at the
    // top, where the title goes.
    addBox({0, 0, size_.width, size_.height}, Color::white());
    addBox(body(), options.color);

    const std::string title = options.name.empty() ? "" : Language[options.name];
    add<Text>({size_.width / 2, titleHeight / 2}, {.text = shortTitle(title),
                                                   .size = options.fontSize > 0 ? options.fontSize : titleSize(title),
                                                   .font = options.font,
                                                   .color = Palette::blackColor,
                                                   .maxWidth = size_.width - 5,
                                                   .id = "title"});
}

Rect BoxWithTitleView::body() const
{
    return {0, titleHeight, size_.width, size_.height - titleHeight};
}

TasksDescriptionView::TasksDescriptionView(double width, double height)
    : BoxWithTitleView({.width = width, .height = height, .name = "Description", .color = lightGreen})
{
    const Rect room = body().grown(-6);
    description_ = add<Text>(room.centre(), {.text = Language["Description"],
                                             .size = 11,
                                             .color = Palette::blackColor,
                                             .width = room.width,
                                             .align = Align::Start,
                                             .maxHeight = room.height,
                                             .id = "description"});
}

TasksRewardView::TasksRewardView(double width, double height)
    : BoxWithTitleView({.width = width, .height = height, .name = "Rewards", .color = lightGreen})
{
    const Point middle = body().centre();
    // At 20 wide and 15 left of the middle, the picture ends 5 before the label, which starts at
    // the middle.
    add<Image>(middle - Point{15, 0}, {.name = "BattleItems/GV-Outcome-gold.png", .size = {20, 20}});
    goldLabelText_ = add<Text>(middle, {.color = Palette::blackColor,
                                        .maxWidth = width / 2 - 5,
                                        .isLeftToRight = true,
                                        .anchor = Anchor::left,
                                        .id = "goldGain"});
    setRewards({});
}

void TasksRewardView::setRewards(const Achievement::Rewards& rewards)
{
    goldLabelText_->setText(concat(rewards.gold > 0 ? "+" : "", Language.shortAmount(rewards.gold)));
}

TaskView::TaskView(const Achievement& task, std::function<void(const Achievement& task)> onSelect)
    : ZNButtonView(
          {.imageName = "BattleItems/next.png", .size = {104, 33}, .label = task.name, .onRelease = [task, onSelect] {
               // Called without a check, so onSelect has to be set. The task is captured by value
               // because the button can outlive the reference it was built from.
               onSelect(task);
           }})
{}

QuestNodeView::QuestNodeView()
{
    add<Image>({}, {.name = "Quest/Node.png", .size = {32, 32}});
}

void QuestNodeView::createLine(const QuestNodeView& other)
{
    // The line starts at this node's own origin, so the difference of the positions leads to the
    // other node: from (40, 60) to (100, 10) it is (60, -50). It is taken once, so both nodes must
    // already be in place. toBack() puts the line beneath this node's picture.
    add<Line>({}, {.by = other.position() - position(), .width = 3, .color = Theme::ink}).toBack();
}
