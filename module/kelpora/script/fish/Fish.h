// One fish on its way. Where it is follows from the room's clock alone: its path at the time since
// it set off, mirrored once for who sits above. A freeze moves that time, the server's word for its
// place moves the path. What it looks like and how it behaves is its kind's,
// kelporaconfig/fish.json.
#pragma once

#include "engine/scene/Node.h"
#include "module/kelpora/script/data/FishPathConfig.h"
#include "module/kelpora/script/data/TableFish.h"

class Room;

// As the server announces it. Times are seconds of the room's clock.
struct Spawn {
  int64_t id = 0;
  const FishKind* kind = nullptr;
  int type = 0;  // a FishType
  const FishPath* path = nullptr;
  Vec2 offset;                // of its path, in the server's points
  double starts = 0;          // when it sets off; earlier than now for one on its way
  bool waitsForThaw = false;  // sent during a freeze
  bool summoned = false;
  int secondary = 0;  // what it pays, by its grow id; 0: coins
  int64_t score = 0, monkeyCoin = 0;
  // Of a formation: its members, one after the other.
  std::vector<std::pair<int64_t, const FishKind*>> members;
  int formation = 0;
};

class Fish : public Node {
 public:
  Fish(Room& room, const Spawn& spawn);

  const int64_t id;
  const FishKind& kind;
  const int type;
  const int secondary;

  // --- Where it is, in points of the field ---
  Vec2 aim() const;                    // where locks and hooks take hold
  bool isInView() const;               // has come in, so bullets can meet it
  bool isTouchedAt(Vec2 point) const;  // by a finger

  bool isLocked = false;  // by the gun of whoever plays here

  void flinch();  // a bullet has hit it
};
