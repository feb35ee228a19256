// The four seats of the room as they are seen: gun, wings, purse and name; and the finger that aims
// and fires the own one.
#pragma once

#include <array>

#include "module/kelpora/script/room/Room.h"

class Gun;

class Guns : public Node {
 public:
  explicit Guns(Room& room);

  Gun* gun(int seat) const;  // null for an empty one
  // Turns it, and lets it kick, as a shot leaves. Degrees as on screen, counter-clockwise.
  void fired(int seat, float degrees, size_t barrel = 0);
  Vec2 muzzle(int seat, float degrees) const;
  Vec2 purse(int seat) const;  // where won things fly to

  bool autoFire = false;
};
