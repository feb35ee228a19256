// Handles touches on the sea: turns the player's gun and fires it at a regular rate. Auto-fire and
// active props also fire without a touch.
#pragma once

#include <functional>
#include <optional>

#include "module/kelpora/script/guns/Locks.h"
#include "module/kelpora/script/room/Room.h"

// Whether the player's gun follows locked fish: while the lock is active, and for some skins also
// the fury.
bool aimsAtFish(const SeatRecord& ownSeat);

class Trigger : public Node {
 public:
  explicit Trigger(Room& room);

  Signal<> shotAttempted;  // a shot is due, even if it can't be fired
  Signal<Vec2> touched;    // a finger came down
  Signal<Vec2> fingerLifted;

  // Set while the player aims a skill or a torpedo. It is called with the point of each new touch,
  // which then doesn't fire the gun.
  std::function<void(Vec2 point)> touchOverride;

  void stopUntilReconnect() { isConnected_ = false; }  // a reconnect creates a new Room

 private:
  void onEnter() override;
  TouchClaim handleTouch(const Touch& touch);
  void aim(const Touch& touch);
  void update(double seconds);
  bool wantsToShoot(const SeatRecord& ownSeat) const;
  std::vector<Fish*> aimAtFish(const SeatRecord& ownSeat);  // turns each barrel to its fish
  void shoot(SeatRecord& ownSeat);
  bool canShootOrWarn(const SeatRecord& ownSeat);

  Room& room_;
  Locks locks_;
  std::optional<int> currentTouchId_;
  bool isConnected_ = true;         // false after the connection was lost
  bool hasPendingTap_ = false;      // so that a short tap between two shots isn't lost
  std::optional<Vec2> aimedPoint_;  // the last touched point, but never below the gun
  double secondsSinceShot_ = 1;
  bool hasWarnedAboutBullets_ = false;
};
