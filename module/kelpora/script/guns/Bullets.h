// The bullets of all players in flight. The server confirms each shot and gives the bullet an id.
// Hits of the player's own bullets are reported to the server.
#pragma once

#include <array>
#include <map>
#include <span>
#include <string>

#include "engine/core/Shape.h"
#include "module/kelpora/script/fish/Fish.h"
#include "module/kelpora/script/guns/Bullet.h"
#include "module/kelpora/script/room/Room.h"

class Animation;

class Bullets : public Node {
 public:
  explicit Bullets(Room& room);

  // Fires confirmed shots. Their messages arrive at irregular intervals. So each shot waits for its
  // turn, and they leave at a regular rate.
  void fireConfirmedShots(const SeatRecord& seat, const std::vector<Shot>& shots);

  // The fish that a shape with these corners touches.
  std::vector<Fish*> findTouchedFish(const std::vector<Vec2>& corners) const;

  int ownBulletsInFlight() const;  // counted each time, so that the gun can't be blocked forever
  bool isBelowBulletLimit() const;
  void clear();

 private:
  struct HittableFish {  // with its outline, in points of the field
    Fish* fish;
    std::vector<Shape> outline;
    Rect bounds;
    bool isTouchedBy(std::span<const Vec2> corners, const Rect& cornerBounds) const;
  };
  std::vector<HittableFish> findHittableFish() const;

  void update(double seconds);
  void launch(Bullet& bullet);
  void fly(Bullet& bullet, double seconds, const std::vector<HittableFish>& hittableFish);
  void steer(Bullet& bullet, double seconds) const;
  void checkHits(Bullet& bullet, const std::vector<HittableFish>& hittableFish);
  void handleHit(Bullet& bullet, Fish& fish);
  void reportHit(const Bullet& bullet, const Fish& fish) const;  // for the player's own bullets
  void requestScoreIfOutOfBullets() const;  // in a race, when the player has no bullets left
  void burst(Bullet& bullet);
  void showNet(const Bullet& bullet, Vec2 position, float scale = 1);

  Room& room_;
  bool mayHaveLostBullets_;  // after a reconnect or a break, until the player's record arrives
  std::vector<Ref<Bullet>> bullets_;
  double now_ = 0;                      // s since this part was created
  std::array<double, 4> nextShotAt_{};  // by seat, compared with now_
  std::map<std::string, Ref<Animation>> netAnimations_;
};
