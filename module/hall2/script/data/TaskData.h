// The tasks of the lobby or of the current game, whichever was requested last, and the points that
// the player gets for tasks each day.
#pragma once

#include <map>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class TaskData : public Object {
 public:
  Signal<> changed;

  // Complete tasks come first. If they haven't arrived yet, requests them and returns null.
  const Value& getTaskDatas(int gameId);
  void updataTaskData();  // they have changed: requests them again
  void setTaskInfo(const Value& reply);
  void updateFishTask(int taskId, int64_t progress);
  // Rewards were claimed. If the reply has a nextId, that task replaces the claimed one.
  void setClaimed(const Value& taskIds, const Value& reply);
  bool checkDayTasksIsHaveAward() const;

  // --- The points of the day and the rewards for them, {activityId, activity, state} ---
  bool isArriveActivity(int activityId) const;  // there are enough points for this reward
  bool isGotActivity(int activityId) const;     // also true if there is no such reward

  void resetData();

 private:
  void requestTasks();
  void sortAndAnnounceTasks(bool isNewList = false);
  void replaceClaimed(int taskId, int nextTaskId, int64_t progress);
  void setTask(size_t index, int taskId, int64_t progress);
  size_t indexOf(int taskId) const;  // the size of the list if it isn't found

  Value tasks_;
  int gameId_ = 0, activityPoints_ = 0;
  double requestedAt_ = -1e9;  // seconds of the steady clock
  std::map<int, Value> activityRewards_;
};
