// What is drawn over what: bosses over gold fish over common ones. Under a freeze those that still
// swim or were summoned rise above the others; while a hook or a torpedo is aimed, the fish that it
// can take stand above the dark mask.
#pragma once

#include "module/kelpora/script/data/TableFish.h"

struct FishOrder {
  static constexpr int kMask = 1000;

  bool frozen = false, hookMask = false, torpedoMask = false;  // what is on show in the room

  static bool isTarget(FishKind::Target target, bool alone) {
    return target == FishKind::Target::yes || (target == FishKind::Target::alone && alone);
  }

  int zOf(const FishKind& kind, bool swims, bool alone = true) const {
    const bool inFormation = kind.hook == FishKind::Target::alone && !alone;
    int z = inFormation ? FishKind{}.z : kind.z;
    if (frozen && swims) z += 100;
    if ((hookMask && isTarget(kind.hook, alone)) || (torpedoMask && isTarget(kind.torpedo, alone)))
      z += kMask;
    return z;
  }
};
