// All fish of the room, those still to come included. Who is caught or flees leaves the field at
// once and finishes his show alone.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "module/kelpora/script/fish/Fish.h"
#include "module/kelpora/script/room/FishOrder.h"
#include "module/kelpora/script/room/Room.h"

class FishField : public Node {
 public:
  explicit FishField(Room& room);

  bool knows(const Spawn& told) const;  // it is here already, or still to come
  Fish* find(int64_t id) const;         // null for one that is gone or still to come
  Fish* call(int64_t id);               // the same, but one still to come comes at once
  const std::map<int64_t, Ref<Fish>>& all() const { return fish_; }
  void add(Spawn spawn);

  // --- For those who aim ---
  // The most wanted first: by lock class, then by value. Of several guns each takes one of its own,
  // as far as there are enough.
  std::vector<Fish*> lockTargets(size_t count, bool skipLocked = false) const;
  // The most valuable one under a finger that will do.
  Fish* touched(Vec2 point, const std::function<bool(const Fish&)>& fits = {}) const;
  // While the player aims with a hook or a torpedo all but its targets lie in the dark.
  void showTargets(bool ofHook, bool ofTorpedo);
  static bool isHookTarget(const Fish& fish);
  static bool isTorpedoTarget(const Fish& fish);

  // --- The end of a fish ---
  // It is caught: off the field at once, or struck from those to come. Null when it was not there.
  // Whoever takes it shows its death.
  Ref<Fish> take(int64_t id);

  // --- Everybody ---
  void freeze(double since, double until);
  void flee();                 // before a tide
  void clear();                // without a show
  void shift(double seconds);  // the room's clock is a new one, so many ahead

  // Fish that somebody who counts catches wants to see caught wear a ring:
  //   const bool race = FishField::wants([](Room& room, const FishKind& kind) { … });
  using Wants = std::function<bool(Room& room, const FishKind& kind)>;
  static bool wants(Wants wants);

 private:
  void swim();
  Fish& hatch(const Spawn& spawn);
  void mark();
  int depthOf(const Fish& fish) const;
  void order();
  void showIce();
  void endIce();

  Room& room_;
  std::map<int64_t, Ref<Fish>> fish_;
  std::vector<Spawn> coming_;
  FishOrder order_;
  double thaws_ = 0;  // when the last freeze ends
  Node* ice_ = nullptr;
  Node* dark_ = nullptr;
  std::shared_ptr<void> battle_;  // the music, while a boss is here or on his way
};
