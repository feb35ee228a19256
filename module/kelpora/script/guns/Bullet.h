// One bullet in flight. It flies straight and bounces off the edges of the screen. Some bullets
// follow a fish instead.
#pragma once

#include <array>
#include <vector>

#include "engine/node/Sprite.h"
#include "module/kelpora/script/data/TableCannonSkin.h"

struct BulletKind {
  float speed = 1000;
  bool followsTarget = false;  // while the target exists, it hits nothing else
  bool bounces = true;         // if false, it bursts at its goal
  bool countsForLimit = true;  // for the limit of bullets that a player may have in flight
};
inline constexpr BulletKind kPlainBullet, kFollowingBullet{.speed = 1100, .followsTarget = true},
    kGoalBullet{.bounces = false};

// A shot of a gun. Points and angles are those on the screen.
struct Shot {
  int64_t id = 0;  // the server's id of the bullet
  const BulletKind* kind = &kPlainBullet;
  float degrees = 90;    // not used if it has a target or a goal
  int64_t targetId = 0;  // the id of a fish; 0 for none
  Vec2 goal;             // for bullets that don't bounce
  size_t barrelIndex = 0;
  int passThroughsLeft = 0;  // fish that it passes through before it bursts
  double costFactor = 1;     // its cost as a multiple of the cannon's level
};

class Bullet : public Sprite {
 public:
  Bullet(const Shot& shot, int seatNumber, int cannonLevel, const CannonSkin& skin, bool isInFury);

  Shot shot;
  const int seatNumber, cannonLevel;
  const CannonSkin& skin;

  double secondsSinceLaunch = 0;  // negative while it waits for its turn
  double secondsToBurst = 0;      // counts down after it has hit a big fish
  int64_t lastHitFishId = 0;
  std::vector<int64_t> touchedFishIds;  // the fish that it is going through

  void flyFrom(Vec2 from, float degrees);  // also changes the direction of a flying bullet
  // Returns whether it has bounced off a wall.
  bool flyAndCheckBounce(double seconds, const Rect& walls);
  float heading() const { return heading_; }
  bool isAtGoal() const {
    return !shot.kind->bounces && (shot.goal - getPosition()).dot(Vec2::fromAngle(heading_)) <= 0;
  }
  std::array<Vec2, 3> hitCorners() const;  // of the part that hits fish

 private:
  Vec2 startPosition_;
  float startHeading_ = 0, heading_ = 0, flownDistance_ = 0;
};
