// Converts positions between the server's field and the screen. The field has 1280 x 720 points.
// The seats 0 and 1 are at its lower edge, 2 and 3 at its upper edge. The players in seats 2 and 3
// see the field upside down, so each player sees his own gun at the bottom. On low screens the top
// and the bottom of the field are cut off, and the guns are at the edges of the visible area.
//
// Screen positions are those in the field's node, which is at (0, offsetY()). Seats have the
// server's numbers. Angles are counter-clockwise, in degrees; 0 points to the right.
#pragma once

#include "engine/core/Geometry.h"

class FieldView {
 public:
  static constexpr Size kField{1280, 720};
  static constexpr Vec2 kMiddle{640, 360};

  FieldView() = default;
  explicit FieldView(int ownSeat, float height = kField.height)
      : isUpsideDown_(ownSeat > 1), height_(height) {}

  bool isUpsideDown() const { return isUpsideDown_; }
  float height() const { return height_; }
  float offsetY() const { return -margin(); }
  Rect visibleArea() const { return {0, margin(), kField.width, height_}; }  // in the field's node

  // Converts positions and angles of the server to the screen, and also back.
  Vec2 toScreen(Vec2 point) const {
    return isUpsideDown_ ? Vec2{point.x, kField.height - point.y} : point;
  }
  float toScreenAngle(float degrees) const { return isUpsideDown_ ? -degrees : degrees; }

  // The place of a seat on the screen: 0 and 1 are at the bottom, 2 and 3 at the top. 0 and 3 are
  // on the left.
  int screenSeat(int seat) const { return isUpsideDown_ ? 3 - seat : seat; }
  bool isBelow(int seat) const { return screenSeat(seat) < 2; }
  bool isLeft(int seat) const { return screenSeat(seat) == 0 || screenSeat(seat) == 3; }

  // --- Guns. The foot is at the edge of the screen; the gun turns around its centre ---
  Vec2 foot(int seat) const;
  Vec2 center(int seat) const { return foot(seat) + toMiddle(seat) * 50; }
  Vec2 muzzle(int seat, float degrees) const {
    return center(seat) + Vec2::fromAngle(degrees) * 70;
  }
  float gunAngle(int seat, Vec2 target) const;  // the angle at which the gun points to `target`

  // The nearest point that has at least this distance from the edges of the visible area.
  Vec2 keepInside(Vec2 point, float marginX, float marginY = 50) const;

  // The direction from a seat to the middle of the field: up for the lower guns, down for the upper
  // ones. Plates, banners and prizes are placed in front of a gun.
  Vec2 toMiddle(int seat) const { return {0, isBelow(seat) ? 1.f : -1.f}; }
  Vec2 inFrontOf(int seat, float distance) const { return foot(seat) + toMiddle(seat) * distance; }

 private:
  float margin() const { return (kField.height - height_) / 2; }

  bool isUpsideDown_ = false;
  float height_ = kField.height;
};
