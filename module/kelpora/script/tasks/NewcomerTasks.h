// A newcomer's tasks, in the room for newcomers: one at a time is on a strip at the upper edge. The
// server counts them; what the player does is counted here as well, so that the strip tells at
// once.
#pragma once

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

class NewTaskUILayer : public PartsNode {
 public:
  explicit NewTaskUILayer(Room& room);

  const Value& all() const { return tasks_; }  // what can be claimed first
  Signal<> changed;

  void set(const Value& tasks);
  void update(const Value& tasks);  // some of them
  void markClaimed(const Value& taskIds);
  void end();  // he is a newcomer no more
  void usedProp(int prop);
  void unlocked(int level);
  bool wants(const FishKind& kind) const;

 private:
  static constexpr int kCatchFish = 4, kGoldFishOrProp = 5, kUnlock = 8;  // types
  static constexpr int kGoldFish = 1;                                     // instead of a prop

  const Value& current() const;  // the first that is not claimed, or null
  bool isAbout(int type, int subType) const;
  void caught(const Room::Caught& caught);
  void count(int64_t progress);
  void refresh();
  void showPicture(const Value& task);

  Value tasks_ = Value::list();
  int64_t shown_ = -1;    // the progress that was told last
  int64_t pictured_ = 0;  // the task whose fish is shown
  bool isHidden_ = true;
};
