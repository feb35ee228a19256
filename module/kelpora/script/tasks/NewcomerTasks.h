// The tasks for new players, in their own zone. A strip at the upper edge shows the current one.
// The server counts the progress. It is counted here as well, so that the strip shows it
// immediately.
#pragma once

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

class NewTaskUILayer : public PartsNode {
 public:
  explicit NewTaskUILayer(Room& room);

  const Value& tasks() const { return tasks_; }  // first those whose reward can be claimed
  Signal<> changed;

  void setTasks(const Value& tasks);
  void updateTasks(const Value& changedTasks);  // some of them
  void markClaimed(const Value& taskIds);
  void endTasks();  // the player isn't new any more
  void countUsedProp(int propType);
  void handleCannonUnlock(int cannonLevel);
  bool isFishNeeded(const FishKind& kind) const;

 private:
  static constexpr int kCatchFishTaskType = 4, kGoldFishOrPropTaskType = 5, kUnlockTaskType = 8;
  static constexpr int kGoldFishSubtype = 1;  // the others are props

  const Value& currentTask() const;  // the first that is not claimed, or null
  bool isCurrentTask(int type, int subType) const;
  void handleCatch(const Room::CaughtFish& caught);
  void setProgress(int64_t progress);
  void refresh();
  void showPicture(const Value& task);

  Value tasks_ = Value::list();
  int64_t shownProgress_ = -1;  // the progress that was displayed last
  int64_t picturedTaskId_ = 0;  // the task whose fish is shown
  bool isStripHidden_ = true;
};
