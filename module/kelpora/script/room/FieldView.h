// How the player sees the room. The server's field is 1280 x 720 points with the seats 0 and 1 at
// its lower edge and 2 and 3 at its upper; whoever sits above sees it turned over, so that the own
// gun always stands below. Low screens show less of the field above and below, and the guns stand
// at the edges of what is shown.
//
// Points on screen are those of the field's node, which stands at (0, shift()). Seats go by the
// server's numbers, angles count against the clock from the right.
#pragma once

#include "engine/core/Geometry.h"

class FieldView {
 public:
  static constexpr Size kField{1280, 720};
  static constexpr Vec2 kMiddle{640, 360};

  FieldView() = default;
  explicit FieldView(int ownSeat, float height = kField.height)
      : turned_(ownSeat > 1), height_(height) {}

  bool turned() const { return turned_; }
  float height() const { return height_; }
  float shift() const { return -margin(); }
  Rect visibleArea() const { return {0, margin(), kField.width, height_}; }  // of the field

  // From the server's points and angles to those on screen, and just so back.
  Vec2 toScreen(Vec2 point) const {
    return turned_ ? Vec2{point.x, kField.height - point.y} : point;
  }
  float toScreenAngle(float degrees) const { return turned_ ? -degrees : degrees; }

  // Where a seat is shown: 0 and 1 below from the left, 2 and 3 above from the right.
  int spot(int seat) const { return turned_ ? 3 - seat : seat; }
  bool isBelow(int seat) const { return spot(seat) < 2; }
  bool isLeft(int seat) const { return spot(seat) == 0 || spot(seat) == 3; }

  // --- Guns: their foot stands at the edge, they turn about their centre ---
  Vec2 foot(int seat) const;
  Vec2 center(int seat) const { return foot(seat) + toMiddle(seat) * 50; }
  Vec2 muzzle(int seat, float degrees) const {
    return center(seat) + Vec2::fromAngle(degrees) * 70;
  }
  float aim(int seat, Vec2 at) const;  // the angle at which the gun points there

  // The nearest point that so much can be seen around.
  Vec2 keepInside(Vec2 point, float side, float height = 50) const;

  // That far up from a gun below, down from one above: where plates, banners and prizes stand.
  Vec2 toMiddle(int seat) const { return {0, isBelow(seat) ? 1.f : -1.f}; }
  Vec2 inFrontOf(int seat, float distance) const { return foot(seat) + toMiddle(seat) * distance; }

 private:
  float margin() const { return (kField.height - height_) / 2; }

  bool turned_ = false;
  float height_ = kField.height;
};
