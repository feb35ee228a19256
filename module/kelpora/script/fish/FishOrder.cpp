/*
 * Computes drawing orders and target rules from a fish kind and the three flags of the room,
 * without access to the fish themselves. FishField sets the flags and has to ask again after each
 * change.
 */
#include "module/kelpora/script/fish/FishOrder.h"

#include "module/kelpora/script/data/TableFish.h"

namespace {

bool isTarget(FishKind::Targetable targetRule, bool isOutsideFormation) {
  return targetRule == FishKind::Targetable::yes ||
         (targetRule == FishKind::Targetable::alone && isOutsideFormation);
}

}  // namespace

bool FishOrder::isHookTarget(const FishKind& kind, bool isOutsideFormation) {
  return isTarget(kind.targetableByHook, isOutsideFormation);
}
bool FishOrder::isTorpedoTarget(const FishKind& kind, bool isOutsideFormation) {
  return isTarget(kind.targetableByTorpedo, isOutsideFormation);
}

int FishOrder::zOrder(const FishKind& kind, bool isMoving, bool isOutsideFormation) const {
  // A fish that the hook can hit only outside a formation is drawn like a common one inside it.
  const bool isDrawnLikeCommonFish =
      kind.targetableByHook == FishKind::Targetable::alone && !isOutsideFormation;
  // A default FishKind supplies the order of a common fish.
  int z = isDrawnLikeCommonFish ? FishKind{}.zOrder : kind.zOrder;
  // The bonuses add up: order 1, moving in a freeze and aimed at, gives 1 + 100 + 1000 = 1101.
  if (isRoomFrozen && isMoving) z += 100;
  if ((isHookAimed && isHookTarget(kind, isOutsideFormation)) ||
      (isTorpedoAimed && isTorpedoTarget(kind, isOutsideFormation)))
    z += kDarkOverlayZOrder;
  return z;
}
