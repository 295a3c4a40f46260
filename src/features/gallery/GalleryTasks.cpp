/*
 * Shows up to four tasks as buttons that send their description and rewards to two boxes, beside a
 * small map of four linked quest nodes. The boxes are made first because the handler shared by the
 * buttons refers to them.
 */
#include "data/GameData.h"
#include "features/gallery/Gallery.h"
#include "features/gallery/TaskViews.h"

#include <set>

using Gallery::say;

namespace {

// A row of tasks; the boxes beneath tell of the one that was pressed last.
class TasksPage final : public TabContentView {
public:
    TasksPage()
    {
        const double width = body.width / 2 - 20;
        auto& description = add<TasksDescriptionView>({body.left() + 12, body.top() + 52}, width, 100);
        auto& rewards = add<TasksRewardView>({body.left() + 12, body.top() + 162}, width, 88);
        const auto tell = [&description, &rewards](const Achievement& task) {
            description.setDescription(task.description);
            rewards.setRewards(task.rewards);
        };
        std::set<std::string> names;
        // Tasks of the same name count once. The set's size is read after the insertion, so it
        // runs from 1 to 4 and centres the buttons at 0.125 to 0.875 of the width.
        for (const auto& [id, task] : gameData.baseAchievements())
            if (task.isTask() && names.size() < 4 && names.insert(task.name).second)
                add<TaskView>({}, task, tell)
                    .setPosition({body.left() + (names.size() - 0.5) * body.width / 4, body.top() + 26});

        // Ends level with the reward box: 52 + 198 = 162 + 88.
        add<BoxWithTitleView>({12, body.top() + 52}, {.width = width, .height = 198, .name = "Quest Map"});
        QuestNodeView* last = nullptr;
        for (const Point place : {Point{40, 60}, {100, 10}, {150, 70}, {200, 20}}) {
            auto& node = add<QuestNodeView>(place);
            if (last)
                last->createLine(node);
            last = &node;
        }
    }
};

} // namespace

void Gallery::addTasksPage(TabBar& bar)
{
    bar.addTab<TasksPage>({say("Tasks", "کارها")});
}
