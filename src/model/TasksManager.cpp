/*
 * Derives the state of a beginner's task from the main player's achievements and the catalogue. It
 * stores nothing, so each answer follows the achievements as they are.
 */
#include "model/TasksManager.h"

#include "data/GameData.h"
#include "model/Player.h"

TasksManager::Status TasksManager::statusOf(int taskId)
{
    const std::set<int>& done = mainPlayer.achievements;
    // Comes before the check for done tasks: until the first one is done, even a later task that
    // was earned early is pending.
    if (!done.contains(AchievementId::FirstTask))
        return taskId == AchievementId::FirstTask ? Status::Active : Status::Pending;
    if (done.contains(taskId))
        return Status::Closed;

    const auto opensIt = [taskId](int id) {
        const Achievement* task = findRow(gameData.baseAchievements(), id);
        return task && std::ranges::count(task->nextTasks, taskId) > 0;
    };
    return std::ranges::any_of(done, opensIt) ? Status::Active : Status::Pending;
}

std::vector<const Achievement*> TasksManager::getTasks()
{
    std::vector<const Achievement*> tasks;
    for (const auto& [id, task] : gameData.baseAchievements())
        if (task.isTask() && statusOf(id) == Status::Active)
            tasks.push_back(&task);
    return tasks;
}
