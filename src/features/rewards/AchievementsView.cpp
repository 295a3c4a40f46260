#include "features/rewards/AchievementsView.h"

#include "core/Language.h"
#include "data/GameData.h"
#include "model/AchievementManager.h"
#include "model/Player.h"
#include "scene/Shape.h"

namespace {

constexpr Size rowSize{164, 42};
constexpr double separatorWidth = 3;
constexpr Color separatorColor = Color::bytes(67, 129, 44);

constexpr Size cardSize{128, 185};
constexpr double cardPitch = 135;

// The sets are listed by their ids.
const AchievementsSet& setAt(int index)
{
    return std::next(gameData.baseAchievementsSet().begin(), index)->second;
}

// On the way to the next achievement of the set.
int percentOf(const AchievementsSet& set, const Achievements::Next& next)
{
    if (next.isSetComplete)
        return 100;
    const std::int64_t limit = next.achievement.limit;
    const std::int64_t done = AchievementManager.getAchievementsProgress(set.staticsName);
    return int(std::clamp<std::int64_t>(done, 0, limit) * 100 / limit);
}

// A card, which keeps its picture to itself until it is earned.
class AchievementItemView final : public BaseView {
public:
    explicit AchievementItemView(const Achievement& achievement) : BaseView(concat("achievement", achievement.id))
    {
        constexpr Color color = Theme::colorsSet::darkBlueColor;
        add<Image>({}, {.name = "Shop/GV-shop-card.png", .size = cardSize});
        add<Text>({0, -cardSize.height / 2 - 12},
                  {.text = achievement.name, .size = 14, .font = Font::Title, .color = color, .maxWidth = 128});

        const bool isEarned = mainPlayer.achievements.contains(achievement.id);
        add<Image>({0, -34}, {.name = isEarned ? achievement.image : "General/GV-emblem.png",
                              .size = isEarned ? Size{achievement.imageWidth, achievement.imageHeight} : Size{78, 94},
                              .id = id + ".picture"});
        add<Text>({0, 49}, {.text = achievement.description, .color = color, .width = 100, .maxHeight = 66});
    }
};

} // namespace

AchievementsView::AchievementsView()
{
    const double y = body.centre().y;
    list_ = add<TableView>({Language.mirrorX(body.left() + rowSize.width / 2), y},
                           {.size = {rowSize.width, body.height},
                            .rowLength = rowSize.height,
                            .hasScrollBar = true,
                            .onRowRender = [this](Group& row, int index) { renderSet(row, index); },
                            .onRowTap = [this](int index) { select(index); },
                            .id = "achievementSets"});
    add<Shape>({Language.mirrorX(body.left() + rowSize.width + separatorWidth), y},
               {.size = {separatorWidth, body.height}, .radius = separatorWidth / 2, .fill = separatorColor});
    repaint();
}

void AchievementsView::repaint()
{
    list_->setRowCount(int(gameData.baseAchievementsSet().size()));
    list_->scrollTo(0);
    select(0);
}

void AchievementsView::renderSet(Group& row, int index)
{
    const AchievementsSet& set = setAt(index);
    const Achievements::Next next = AchievementManager.getNextAchievementForSetId(set.id);
    const auto at = [](double x, double y) { return Point{Language.mirrorX(x - rowSize.width / 2), y}; };
    const auto write = [&](double y, std::string text, double size, const char* part) {
        row.add<Text>(at(56, y), {.text = std::move(text),
                                  .size = size,
                                  .color = Theme::colorsSet::darkBlueColor,
                                  .maxWidth = 100,
                                  .anchor = Language.leadingAnchor(),
                                  .id = row.id + part});
    };

    row.id = concat("set", set.id);
    row.add<Image>(
        {}, {.name = index == selected_ ? "cell_background_selected.png" : "cell_background.png", .size = rowSize});
    row.add<Image>(at(28, 0), {.name = next.achievement.image, .size = {36, 36}, .id = row.id + ".picture"});
    const bool hasCounter = !set.staticsName.empty();
    write(hasCounter ? -6 : 0, set.name, 13, ".name");
    if (hasCounter)
        write(10, Language.adjustNumber(percentOf(set, next)) + " %", 9, ".percent");
}

void AchievementsView::select(int index)
{
    selected_ = index;
    list_->reloadData();

    const AchievementsSet& set = setAt(index);
    const Size size{body.width - rowSize.width - 2 * separatorWidth, body.height};
    const auto render = [ids = set.achievementsID](Group& place, int card) {
        place.add<AchievementItemView>({0, 10}, gameData.baseAchievements().at(ids[card]));
    };
    strip_.remove();
    strip_ = add<TableView>({Language.mirrorX(body.right() - size.width / 2), body.centre().y},
                            {.size = size,
                             .axis = Axis::Horizontal,
                             .isReversed = Language.isLanguageRightToLeft(),
                             // A single card stands in the middle.
                             .rowLength = set.max() > 1 ? cardPitch : size.width,
                             .rowCount = set.max(),
                             .onRowRender = render,
                             .id = "achievementCards"});
    strip_->isLocked = set.max() == 1;
}
