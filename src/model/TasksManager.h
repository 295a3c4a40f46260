#pragma once

#include <vector>

struct Achievement;

// The chain of the beginner's tasks. `AchievementManager` earns them, in whatever order they are done.
namespace TasksManager {

enum class Status { Pending, Active, Closed };

// Only the first task is active until it is done; then those that a done one opens.
Status statusOf(int taskId);
// The active ones. Nothing in the game calls it.
std::vector<const Achievement*> getTasks();

} // namespace TasksManager
