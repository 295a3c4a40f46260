/*
 * Shows the sets of achievements in a side list and the cards of the chosen set in a horizontal
 * strip. `repaint` builds the list from the game data and the player's progress, and a choice in
 * it reaches `showSet`, which replaces the strip. The two methods share only the row index, which
 * stands for a position in `baseAchievementsSet()`.
 */
#include "features/rewards/AchievementsView.h"

#include "core/Language.h"
#include "data/GameData.h"
#include "model/AchievementManager.h"
#include "model/Player.h"

namespace {

constexpr Size cardSize{128, 185};
// With cards 128 wide this leaves 7 between neighbours.
constexpr double cardPitch = 135;

// On the way to the next achievement of the set.
int percentOf(const AchievementsSet& set, const Achievements::Next& next)
{
    if (next.isSetComplete)
        return 100;
    // 64 bits leave room for the multiplication by 100. The clamp keeps the result between 0 and
    // 100, and the division drops the fraction: 2 of 3 gives 66, and 5 of 3 gives 100. The limit
    // has to be above 0.
    const std::int64_t limit = next.achievement.limit;
    const std::int64_t done = AchievementManager.getAchievementsProgress(set.staticsName);
    return int(std::clamp<std::int64_t>(done, 0, limit) * 100 / limit);
}

SideList::Row rowOf(const AchievementsSet& set)
{
    // The progress is looked up by `staticsName`, so a set without one gets an empty note instead
    // of a percentage.
    const Achievements::Next next = AchievementManager.getNextAchievementForSetId(set.id);
    return {.name = set.name,
            .icon = next.achievement.image,
            .note = set.staticsName.empty()
                        ? ""
                        : Language.localizedString("Achievement Progress", {{"percent", percentOf(set, next)}})};
}

// A card, which keeps its picture to itself until it is earned.
class AchievementItemView final : public BaseView {
public:
    explicit AchievementItemView(const Achievement& achievement)
        : BaseView(concat("achievement", achievement.id)), achievement_(achievement)
    {
        constexpr Color color = Palette::darkBlueColor;
        add<Image>({}, {.name = "Shop/GV-shop-card.png", .size = cardSize});
        name_ = add<Text>({0, -cardSize.height / 2 - 12},
                          {.size = 14, .font = Font::Title, .color = color, .maxWidth = 128});
        description_ = add<Text>({0, 49}, {.color = color, .width = 100, .maxHeight = 66});
        // Must follow the creation of both texts, because the setters write into them.
        update();
    }

    void update()
    {
        setName(achievement_.name);
        setDescription(achievement_.description);
        if (mainPlayer.achievements.contains(achievement_.id))
            return setImage(achievement_.image, {achievement_.imageWidth, achievement_.imageHeight});
        // Not earned yet: a dark, colourless emblem takes the picture's place, while name and
        // description stay readable.
        setImage("General/GV-emblem.png", {78, 94});
        image_->isMonotone = true;
        image_->brightness = 0.25;
    }

    void setName(const std::string& name) { name_->setText(name); }
    void setDescription(const std::string& description) { description_->setText(description); }
    void setImage(const std::string& path, Size size = {120, 156})
    {
        // A new image instead of a changed one, so the tint of the emblem never carries over to an
        // earned picture.
        image_.remove();
        image_ = add<Image>({0, -30}, {.name = path, .size = size, .id = id + ".picture"});
    }

private:
    const Achievement achievement_;
    Ref<Text> name_;
    Ref<Text> description_;
    Ref<Image> image_;
};

} // namespace

AchievementsView::AchievementsView()
{
    list_ = add<SideList>({}, {.body = body, .onChoose = [this](int index) { showSet(index); }, .id = "sets"});
}

void AchievementsView::repaint()
{
    std::vector<SideList::Row> rows;
    // The rows must keep the order of this container, as `showSet` finds the set again by counting
    // from its beginning.
    for (const auto& [setId, set] : gameData.baseAchievementsSet())
        rows.push_back(rowOf(set));
    list_->showRows(std::move(rows));
    list_->table->scrollTo(0);
    list_->choose(0);
}

void AchievementsView::showSet(int index)
{
    const AchievementsSet& set = std::next(gameData.baseAchievementsSet().begin(), index)->second;
    const Rect room = list_->rest();
    // The strip calls this after `showSet` has returned, so the ids are copied into it. There must
    // be at least `set.max()` of them, since that is the number of cards.
    const auto render = [ids = set.achievementsID](Group& place, int card) {
        place.add<AchievementItemView>({0, 10}, gameData.baseAchievements().at(ids[card]));
    };
    // Without this the strip of the set chosen before would remain beneath the new one.
    strip_.remove();
    strip_ = add<TableView>(room.centre(), {.size = room.size(),
                                            .axis = Axis::Horizontal,
                                            .isReversed = Language.isLanguageRightToLeft(),
                                            // A single card stands in the middle.
                                            .rowLength = set.max() > 1 ? cardPitch : room.width,
                                            .rowCount = set.max(),
                                            .onRowRender = render,
                                            .id = "achievementCards"});
    strip_->isLocked = set.max() == 1;
}
