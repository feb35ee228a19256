#include "module/kelpora/script/guns/Bullet.h"

#include "engine/core/PathPoint.h"

Bullet::Bullet(const Shot& shot, int seat, int level, const CannonSkin& skin, bool inFury)
    : Sprite((inFury && !skin.violentBulletImage.empty() ? skin.violentBulletImage
                                                         : skin.bulletImage) +
             ".png"),
      shot(shot),
      seat(seat),
      level(level),
      skin(skin) {
  setAnchorPoint({0.7f, 0.5f});
  setScale(skin.bulletScale);
  setVisible(false);
}

void Bullet::start(Vec2 from, float degrees) {
  from_ = from;
  start_ = heading_ = degrees;
  flown_ = 0;
  setPosition(from);
  setRotation(-degrees);
}

bool Bullet::fly(double seconds, const Rect& walls) {
  const Vec2 before = Vec2::fromAngle(heading_);
  flown_ += shot.kind->speed * float(seconds);
  const PathPoint now = shot.kind->bounces
                            ? travelBounce(walls, from_, start_, flown_)
                            : PathPoint{from_ + Vec2::fromAngle(start_) * flown_, start_};
  heading_ = now.heading;
  setPosition(now.position);
  setRotation(-heading_);
  return before.distance(Vec2::fromAngle(heading_)) > 0.01f;
}

std::array<Vec2, 3> Bullet::corners() const {
  const Vec2 ahead = Vec2::fromAngle(heading_), aside{-ahead.y, ahead.x};
  const auto at = [&](float x, float y) { return getPosition() + ahead * x + aside * y; };
  return {at(24, -8), at(-31, -2), at(23, 11)};
}
