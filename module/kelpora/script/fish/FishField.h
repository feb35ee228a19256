// All fish of the room: those that swim, and those that the server has announced but that haven't
// started yet. A fish that is caught or flees is removed from the field immediately. Its node
// stays until its animation has ended.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "module/kelpora/script/fish/Fish.h"
#include "module/kelpora/script/fish/FishOrder.h"
#include "module/kelpora/script/room/Room.h"

class FishField : public Node {
 public:
  explicit FishField(Room& room);

  bool isKnown(const NewFish& newFish) const;  // whether this fish swims or is announced already
  Fish* find(int64_t id) const;                // null if it doesn't swim now
  Fish* findOrStart(int64_t id);               // the same, but an announced fish starts immediately
  const std::map<int64_t, Ref<Fish>>& allFish() const { return fish_; }
  void add(NewFish newFish);
  Signal<const NewFish&> bannerDue;  // a new fish may be announced to the players now

  // --- Aiming ---
  // The best fish to lock on, one for each of "barrelCount" barrels: sorted by lock class, then by
  // value. If there are too few fish, the last one is repeated.
  std::vector<Fish*> bestLockTargets(size_t barrelCount, bool skipLocked = false) const;
  // The most valuable fish at a point that was touched. "isAllowed" can exclude fish.
  Fish* fishAt(Vec2 point, const std::function<bool(const Fish&)>& isAllowed = {}) const;
  // Darkens all fish that aren't targets of the hook or the torpedo.
  // showHookAndTorpedoTargets(false, false) ends this.
  void showHookAndTorpedoTargets(bool isHookAimed, bool isTorpedoAimed);
  static bool isHookTarget(const Fish& fish);
  static bool isTorpedoTarget(const Fish& fish);

  // --- The end of a fish ---
  // Removes a caught fish from the field. The caller has to show its death. Returns null if the
  // fish doesn't swim now. If it was announced, it won't come.
  Ref<Fish> remove(int64_t id);

  // --- All fish ---
  void freeze(double frozenAt, double thawsAt);
  void makeFishFlee();              // when a tide comes
  void clear();                     // removes them without an animation
  void shiftTimes(double seconds);  // adds this to all times, after the room's clock was changed

  // Marks the fish that the player should catch with a ring, for example for a task:
  //   const bool isHighlightAdded = FishField::addHighlightRule([](Room& room, const FishKind&
  //   kind) { … });
  using HighlightRule = std::function<bool(Room& room, const FishKind& kind)>;
  static bool addHighlightRule(HighlightRule shouldHighlight);

 private:
  void moveFish();
  Fish& startFish(const NewFish& newFish);
  void updateMarks();
  int zOrderOf(const Fish& fish) const;
  void updateZOrders();
  void showIce();
  void endIce();

  Room& room_;
  std::map<int64_t, Ref<Fish>> fish_;
  std::vector<NewFish> announcedFish_;
  FishOrder drawingOrder_;
  double thawsAt_ = 0;  // when the last freeze ends, by the room's clock
  Node* ice_ = nullptr;
  Node* darkOverlay_ = nullptr;
  std::shared_ptr<void> bossMusic_;  // plays the boss music while a boss swims or is announced
};
