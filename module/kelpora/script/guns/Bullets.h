// All bullets in flight, whoever fired them. The server names each one in its echo of the shot; an
// own hit is reported to it.
#pragma once

#include "module/kelpora/script/fish/Fish.h"
#include "module/kelpora/script/room/Room.h"

class Bullets : public Node {
 public:
  explicit Bullets(Room& room);

  int ownInFlight() const;  // counted, so that nothing blocks the gun for good
  bool mayFire() const { return ownInFlight() < 25; }
  void burst(int64_t bulletId, Fish* on = nullptr);
  void clear();
};
