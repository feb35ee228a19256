/*
 * Moves one bullet by working out its place from a start point, a start heading and the whole
 * distance flown, instead of adding small moves. Each flyFrom begins a new path with distance 0,
 * so it has to come before the first flyAndCheckBounce and again at every turn.
 */
#include "module/kelpora/script/guns/Bullet.h"

#include "engine/core/PathPoint.h"

Bullet::Bullet(const Shot& shot, int seatNumber, int cannonLevel, const CannonSkin& skin,
               bool isInFury)
    : Sprite((isInFury && !skin.violentBulletImage.empty() ? skin.violentBulletImage
                                                           : skin.bulletImage) +
             ".png"),
      shot(shot),
      seatNumber(seatNumber),
      cannonLevel(cannonLevel),
      skin(skin) {
  setAnchorPoint({0.7f, 0.5f});
  setScale(skin.bulletScale);
  // Stays hidden while the shot waits; Bullets::launch shows it at the muzzle.
  setVisible(false);
}

void Bullet::flyFrom(Vec2 from, float degrees) {
  startPosition_ = from;
  startHeading_ = heading_ = degrees;
  flownDistance_ = 0;
  setPosition(from);
  setRotation(-degrees);
}

bool Bullet::flyAndCheckBounce(double seconds, const Rect& walls) {
  const Vec2 previousDirection = Vec2::fromAngle(heading_);
  flownDistance_ += shot.kind->speed * float(seconds);
  const PathPoint pathPoint =
      shot.kind->bounces
          ? pointAfterBounces(walls, startPosition_, startHeading_, flownDistance_)
          : PathPoint{startPosition_ + Vec2::fromAngle(startHeading_) * flownDistance_,
                      startHeading_};
  heading_ = pathPoint.heading;
  setPosition(pathPoint.position);
  setRotation(-heading_);
  // Comparing directions instead of degrees makes 0 and 360 equal. The limit of 0.01 is about 0.6
  // degrees.
  return previousDirection.distance(Vec2::fromAngle(heading_)) > 0.01f;
}

std::array<Vec2, 3> Bullet::hitCorners() const {
  const Vec2 forward = Vec2::fromAngle(heading_), sideways{-forward.y, forward.x};
  const auto cornerAt = [&](float x, float y) {
    return getPosition() + forward * x + sideways * y;
  };
  // A bullet at (100, 100) with heading 0 has its corners at (124, 92), (69, 98) and (123, 111).
  return {cornerAt(24, -8), cornerAt(-31, -2), cornerAt(23, 11)};
}
