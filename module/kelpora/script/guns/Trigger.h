// The finger on the sea. It turns the own gun and fires it at an even beat; so do auto-fire and a
// running prop without it.
#pragma once

#include <functional>
#include <optional>

#include "module/kelpora/script/guns/Locks.h"
#include "module/kelpora/script/room/Room.h"

class Trigger : public Node {
 public:
  explicit Trigger(Room& room);

  Signal<> pulled;   // a shot is due, whether or not it can be fired
  Signal<> touched;  // a finger came down
  Signal<Vec2> lifted;

  // A skill or a warhead in hand: it hears where the finger comes down, and the gun rests but for
  // auto-fire.
  std::function<void(Vec2 point)> touchHandler;

  void loseLine() { hasLine_ = false; }  // no shot goes out before the next room has begun

 private:
  void onEnter() override;
  TouchClaim began(const Touch& touch);
  void aim(const Touch& touch);
  void update(double seconds);
  bool isPulled(const SeatRecord& own) const;
  std::vector<Fish*> follow(const SeatRecord& own);  // with each barrel its own
  void shoot(SeatRecord& own);
  bool mayShoot(const SeatRecord& own);

  Room& room_;
  Locks locks_;
  std::optional<int> finger_;
  bool hasLine_ = true;        // another line brings another room
  bool wasTapped_ = false;     // a short tap between two shots is no lost one
  std::optional<Vec2> point_;  // where it was last
  double sinceShot_ = 1;
  bool saidNoBullets_ = false;
};
