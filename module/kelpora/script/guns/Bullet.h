// One bullet in flight. It flies straight and bounces off the edges of the screen. Some bullets
// follow a fish instead.
#pragma once

#include <array>
#include <vector>

#include "engine/draw/Sprite.h"
#include "module/kelpora/script/data/TableCannonSkin.h"

struct BulletKind {
  float speed = 1000;
  bool follows = false;   // its target; while that exists, it hits nothing else
  bool bounces = true;    // if false, it bursts at its goal
  bool isCounted = true;  // for the limit of bullets that a player may have in flight
};
inline constexpr BulletKind kPlainBullet, kFollowingBullet{.speed = 1100, .follows = true},
    kPointBullet{.bounces = false};

// A shot of a gun. Points and angles are those on the screen.
struct Shot {
  int64_t id = 0;  // the server's id of the bullet
  const BulletKind* kind = &kPlainBullet;
  float degrees = 90;    // not used if it has a target or a goal
  int64_t targetId = 0;  // the id of a fish; 0 for none
  Vec2 goal;             // for bullets that don't bounce
  size_t barrel = 0;
  int passesLeft = 0;       // fish that it passes through before it bursts
  double costMultiple = 1;  // of the cannon's level
};

class Bullet : public Sprite {
 public:
  Bullet(const Shot& shot, int seat, int level, const CannonSkin& skin, bool inFury);

  Shot shot;
  const int seat, level;
  const CannonSkin& skin;

  double age = 0;             // s; negative while it waits for its turn
  double secondsToBurst = 0;  // counts down after it has hit a big fish
  int64_t lastHitFishId = 0;
  std::vector<int64_t> touchedFishIds;  // the fish that it is going through

  void start(Vec2 from, float degrees);
  bool fly(double seconds, const Rect& walls);  // returns whether it has bounced off a wall
  float heading() const { return heading_; }
  bool isAtGoal() const {
    return !shot.kind->bounces && (shot.goal - getPosition()).dot(Vec2::fromAngle(heading_)) <= 0;
  }
  std::array<Vec2, 3> corners() const;  // of the part that hits fish

 private:
  Vec2 from_;
  float startHeading_ = 0, heading_ = 0, flownDistance_ = 0;
};
