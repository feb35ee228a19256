// Converts positions between the server's field and the screen. The field has 1280 x 720 points.
// The seats 0 and 1 are at its lower edge, 2 and 3 at its upper edge. The players in seats 2 and 3
// see the field upside down, so each player sees his own gun at the bottom. On low screens the top
// and the bottom of the field are cut off, and the guns are at the edges of the visible area.
//
// Screen positions are those in the field's node, which is at (0, fieldNodeY()). Seats have the
// server's numbers. Angles are counter-clockwise, in degrees; 0 points to the right.
#pragma once

#include "engine/core/Geometry.h"

class FieldView {
 public:
  static constexpr Size kFieldSize{1280, 720};
  static constexpr Vec2 kMiddle{640, 360};

  FieldView() = default;
  explicit FieldView(int ownSeatNumber, float visibleHeight = kFieldSize.height)
      : isUpsideDown_(ownSeatNumber > 1), visibleHeight_(visibleHeight) {}

  bool isUpsideDown() const { return isUpsideDown_; }
  float visibleHeight() const { return visibleHeight_; }
  float fieldNodeY() const { return -hiddenEdgeHeight(); }
  // In the field's node.
  Rect visibleArea() const { return {0, hiddenEdgeHeight(), kFieldSize.width, visibleHeight_}; }

  // Turns a point or an angle upside down if the player sees the field so. This converts from the
  // server to the screen, and in the same way back.
  Vec2 flipForOwnSeat(Vec2 point) const {
    return isUpsideDown_ ? Vec2{point.x, kFieldSize.height - point.y} : point;
  }
  float flipAngleForOwnSeat(float degrees) const { return isUpsideDown_ ? -degrees : degrees; }

  // The place of a seat on the screen: 0 and 1 are at the bottom, 2 and 3 at the top. 0 and 3 are
  // on the left.
  int screenSeat(int seatNumber) const { return isUpsideDown_ ? 3 - seatNumber : seatNumber; }
  bool isAtBottom(int seatNumber) const { return screenSeat(seatNumber) < 2; }
  bool isLeft(int seatNumber) const {
    return screenSeat(seatNumber) == 0 || screenSeat(seatNumber) == 3;
  }

  // --- Guns. The foot is at the edge of the screen; the gun turns around its centre ---
  Vec2 gunFoot(int seatNumber) const;
  Vec2 gunCenter(int seatNumber) const {
    return gunFoot(seatNumber) + directionToMiddle(seatNumber) * 50;
  }
  Vec2 muzzle(int seatNumber, float degrees) const {
    return gunCenter(seatNumber) + Vec2::fromAngle(degrees) * 70;
  }
  // The angle at which the gun points to `target`.
  float gunAngle(int seatNumber, Vec2 target) const;

  // The nearest point that has at least this distance from the edges of the visible area.
  Vec2 keepInside(Vec2 point, float marginX, float marginY = 50) const;

  // The direction from a seat to the middle of the field: up for the lower guns, down for the upper
  // ones. Plates, banners and prizes are placed in front of a gun.
  Vec2 directionToMiddle(int seatNumber) const { return {0, isAtBottom(seatNumber) ? 1.f : -1.f}; }
  Vec2 inFrontOf(int seatNumber, float distance) const {
    return gunFoot(seatNumber) + directionToMiddle(seatNumber) * distance;
  }

 private:
  float hiddenEdgeHeight() const { return (kFieldSize.height - visibleHeight_) / 2; }

  bool isUpsideDown_ = false;
  float visibleHeight_ = kFieldSize.height;
};
