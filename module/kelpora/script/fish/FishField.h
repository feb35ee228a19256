// All fish of the room, those still to come included. Who is caught or flees leaves the field at
// once and finishes his show alone.
#pragma once

#include <functional>
#include <map>
#include <vector>

#include "module/kelpora/script/fish/Fish.h"
#include "module/kelpora/script/room/Room.h"

class FishField : public Node {
 public:
  explicit FishField(Room& room);

  Fish* find(int64_t id) const;  // null for one that is gone or still to come
  const std::map<int64_t, Ref<Fish>>& all() const { return fish_; }
  void add(Spawn spawn);

  // --- For those who aim ---
  // The most wanted first: by lock class, then by value. Of several guns each takes one of its own,
  // as far as there are enough.
  std::vector<Fish*> lockTargets(size_t count, bool skipLocked = false) const;
  // The most valuable one under a finger that will do.
  Fish* touched(Vec2 point, const std::function<bool(const Fish&)>& fits = {}) const;

  // --- The end of a fish ---
  // It is caught: off the field at once, or struck from those to come. Null when it was not there.
  // Whoever takes it shows its death; without another one it dies as its kind does.
  Ref<Fish> take(int64_t id);
  void die(Ref<Fish> fish, double delay = 0);

  void freeze(double left, double life,
              double since);  // all of them, for the rest of a prop's life
  void flee();                // before a tide

 private:
  Room& room_;
  std::map<int64_t, Ref<Fish>> fish_;
};
