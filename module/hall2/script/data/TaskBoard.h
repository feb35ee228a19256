// Lists of tasks as the fishing game's events have them: {taskId, isComplete, alreadyGetAward}
// each. What can be claimed comes first, then what is open, then what is done.
#pragma once

#include "engine/core/Value.h"

Value orderedTasks(const Value& tasks);
bool hasClaimable(const Value& tasks);
// The reward of a task was taken. Another task may take its place.
void finishTask(Value& tasks, const Value& taskId, const Value& next = {});
