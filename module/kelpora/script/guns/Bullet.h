// One bullet on its way. It flies straight and is thrown back by the edges of the screen; one that
// is meant for a fish follows it.
#pragma once

#include <array>
#include <vector>

#include "engine/draw/Sprite.h"
#include "module/kelpora/script/data/TableCannonSkin.h"

struct BulletKind {
  float speed = 1000;
  bool follows = false;   // its target, and hits nothing else while that is there
  bool bounces = true;    // else it bursts where it was aimed at
  bool isCounted = true;  // among those that one player may have in flight
};
inline constexpr BulletKind kPlainBullet, kFollowingBullet{.speed = 1100, .follows = true},
    kPointBullet{.bounces = false};

// What a gun is to let off. Points and angles are those on screen.
struct Shot {
  int64_t id = 0;  // the server's, of the bullet
  const BulletKind* kind = &kPlainBullet;
  float degrees = 90;  // unless it has a target or a goal
  int64_t target = 0;  // a fish
  Vec2 goal;           // of one that does not bounce
  size_t barrel = 0;
  int passes = 0;   // fish that it goes through before it bursts
  double cost = 1;  // times the cannon's level
};

class Bullet : public Sprite {
 public:
  Bullet(const Shot& shot, int seat, int level, const CannonSkin& skin, bool inFury);

  Shot shot;
  const int seat, level;
  const CannonSkin& skin;

  double age = 0;               // s; below 0 it waits for its turn
  double burstsIn = 0;          // s, once it has hit a big fish
  int64_t struck = 0;           // the fish that it hit last
  std::vector<int64_t> inside;  // the fish that it is going through

  void start(Vec2 from, float degrees);
  bool fly(double seconds, const Rect& walls);  // true when a wall has thrown it back
  float heading() const { return heading_; }
  bool isAtGoal() const {
    return !shot.kind->bounces && (shot.goal - getPosition()).dot(Vec2::fromAngle(heading_)) <= 0;
  }
  std::array<Vec2, 3> corners() const;  // what hits

 private:
  Vec2 from_;
  float start_ = 0, heading_ = 0, flown_ = 0;
};
