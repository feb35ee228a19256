// The tasks for new players, in their own zone. A strip at the upper edge shows the current one.
// The server counts the progress. It is counted here as well, so that the strip shows it
// immediately.
#pragma once

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

class NewTaskUILayer : public PartsNode {
 public:
  explicit NewTaskUILayer(Room& room);

  const Value& all() const { return tasks_; }  // first those whose reward can be claimed
  Signal<> changed;

  void set(const Value& tasks);
  void update(const Value& tasks);  // some of them
  void markClaimed(const Value& taskIds);
  void end();  // the player isn't new any more
  void usedProp(int prop);
  void unlocked(int level);
  bool wants(const FishKind& kind) const;

 private:
  static constexpr int kCatchFish = 4, kGoldFishOrProp = 5, kUnlock = 8;  // types
  static constexpr int kGoldFish = 1;  // a subtype; the others are props

  const Value& currentTask() const;  // the first that is not claimed, or null
  bool isAbout(int type, int subType) const;
  void handleCatch(const Room::Caught& caught);
  void setProgress(int64_t progress);
  void refresh();
  void showPicture(const Value& task);

  Value tasks_ = Value::list();
  int64_t shownProgress_ = -1;  // the progress that was displayed last
  int64_t picturedTask_ = 0;    // the task whose fish is shown
  bool isHidden_ = true;
};
