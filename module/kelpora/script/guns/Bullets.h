// All bullets in flight, whoever fired them. The server names each one in its echo of the shot; an
// own hit is reported to it.
#pragma once

#include <array>
#include <map>
#include <span>
#include <string>

#include "engine/overlap/Shape.h"
#include "module/kelpora/script/fish/Fish.h"
#include "module/kelpora/script/guns/Bullet.h"
#include "module/kelpora/script/room/Room.h"

class Animation;

class Bullets : public Node {
 public:
  explicit Bullets(Room& room);

  // Shots arrive now closer together, now farther apart than they were fired. Each waits for its
  // turn, so that they leave at an even beat.
  void shoot(const SeatRecord& seat, const std::vector<Shot>& shots);

  std::vector<Fish*> met(const std::vector<Vec2>& corners) const;  // by something of that shape

  int ownInFlight() const;  // counted, so that nothing blocks the gun for good
  bool mayFire() const;
  void clear();

 private:
  struct Target {  // a fish as bullets meet it, in points of the field
    Fish* fish;
    std::vector<Shape> outline;
    Rect box;
    bool isMetBy(std::span<const Vec2> corners, const Rect& around) const;
  };
  std::vector<Target> targets() const;

  void update(double seconds);
  void leave(Bullet& bullet);
  void follow(Bullet& bullet, double seconds) const;
  void meet(Bullet& bullet, const std::vector<Target>& targets);
  void strike(Bullet& bullet, Fish& fish);
  void report(const Bullet& bullet, const Fish& fish) const;  // an own hit
  void askScore() const;                                      // of a race without bullets
  void burst(Bullet& bullet);
  void showNet(const Bullet& bullet, Vec2 place, float scale = 1);

  Room& room_;
  bool isBack_;  // after a break, and the player's record is still to come
  std::vector<Ref<Bullet>> flying_;
  double time_ = 0;
  std::array<double, 4> nextTurn_{};  // by seat
  std::map<std::string, Ref<Animation>> nets_;
};
