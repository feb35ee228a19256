// The tasks of the lobby or of the game that is played, whichever was asked for last, and the
// points that they bring in a day.
#pragma once

#include <map>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class TaskData : public Object {
 public:
  Signal<> changed;

  // What can be claimed comes first. Null until the server has told it; it is asked then.
  const Value& getTaskDatas(int gameId);
  void updataTaskData();  // there is news: asks again
  void setTaskInfo(const Value& reply);
  void updateFishTask(int taskId, int64_t progress);
  // Claims were granted. A task leaves or becomes the next one, {nextId, curProgress}.
  void setClaimed(const Value& taskIds, const Value& reply);
  bool checkDayTasksIsHaveAward() const;

  // --- The points of the day and the rewards they reach, {activityId, activity, state} ---
  bool isArriveActivity(int activityId) const;
  bool isGotActivity(int activityId) const;  // or there is no such level

  static void getJumpShowView(int jumpId);  // where the button of an open task leads

  void resetData();

 private:
  void ask();
  void sort(bool isNew = false);
  void leave(int taskId, int nextId, int64_t progress);
  void put(size_t at, int taskId, int64_t progress);
  size_t find(int taskId) const;  // or the size of the list

  Value tasks_;
  int gameId_ = 0, activity_ = 0;
  double askedAt_ = -1e9;  // by the steady clock
  std::map<int, Value> dailyActivity_;
};
