// Lists of tasks, for the lobby's activities and for the fishing game. Each task is {taskId,
// isComplete, alreadyGetAward}. Claimable tasks come first, then incomplete ones, then claimed
// ones.
#pragma once

#include "engine/core/Value.h"

Value orderedTasks(const Value& tasks);
bool hasClaimableTask(const Value& tasks);
// The reward of a task was claimed. `nextTask` can replace the task.
void markTaskClaimed(Value& tasks, const Value& taskId, const Value& nextTask = {});
