/*
 * Derives the height of a fish from its kind and adds to it for the freeze and the aiming mask.
 */
#include "module/kelpora/script/room/FishOrder.h"

#include "module/kelpora/script/data/TableFish.h"

namespace {

bool isTarget(FishKind::Target target, bool alone) {
  return target == FishKind::Target::yes || (target == FishKind::Target::alone && alone);
}

}  // namespace

bool FishOrder::isHookTarget(const FishKind& kind, bool alone) {
  return isTarget(kind.hook, alone);
}
bool FishOrder::isTorpedoTarget(const FishKind& kind, bool alone) {
  return isTarget(kind.torpedo, alone);
}

int FishOrder::zOf(const FishKind& kind, bool swims, bool alone) const {
  // Fish that can be hooked only when alone lose their special height in a formation and get the
  // default one.
  const bool inFormation = kind.hook == FishKind::Target::alone && !alone;
  int z = inFormation ? FishKind{}.z : kind.z;
  if (frozen && swims) z += 100;
  // The additions add up: a target that swims during a freeze gets 1100 more.
  if ((hookMask && isHookTarget(kind, alone)) || (torpedoMask && isTorpedoTarget(kind, alone)))
    z += kMaskOrder;
  return z;
}
