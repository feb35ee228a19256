// Handles touches on the sea: turns the player's gun and fires it at a regular rate. Auto-fire and
// active props also fire without a touch.
#pragma once

#include <functional>
#include <optional>

#include "module/kelpora/script/guns/Locks.h"
#include "module/kelpora/script/room/Room.h"

class Trigger : public Node {
 public:
  explicit Trigger(Room& room);

  Signal<> pulled;   // a shot is due, even if it can't be fired
  Signal<> touched;  // a finger came down
  Signal<Vec2> lifted;

  // Set while the player aims a skill or a torpedo. It is called with the point of each new touch,
  // which then doesn't fire the gun.
  std::function<void(Vec2 point)> touchHandler;

  void connectionLost() { isConnected_ = false; }  // no shots until a reconnect creates a new Room

 private:
  void onEnter() override;
  TouchClaim handleTouch(const Touch& touch);
  void aim(const Touch& touch);
  void update(double seconds);
  bool isPulled(const SeatRecord& ownSeat) const;
  std::vector<Fish*> aimAtFish(const SeatRecord& ownSeat);  // turns each barrel to its fish
  void shoot(SeatRecord& ownSeat);
  bool canShoot(const SeatRecord& ownSeat);

  Room& room_;
  Locks locks_;
  std::optional<int> touchId_;
  bool isConnected_ = true;         // false after the connection was lost
  bool wasTapped_ = false;          // so that a short tap between two shots isn't lost
  std::optional<Vec2> touchPoint_;  // the last touched point
  double secondsSinceShot_ = 1;
  bool hasWarned_ = false;
};
