// The drawing order of the fish: bosses over gold fish over common fish. During a freeze, fish that
// still move are over the frozen ones. While the player aims a hook or a torpedo, the fish that it
// can hit are over the dark overlay.
#pragma once

struct FishKind;

struct FishOrder {
  static constexpr int kDarkOverlayZOrder = 1000;

  // The current state of the room.
  bool isRoomFrozen = false, isHookAimed = false, isTorpedoAimed = false;

  static bool isHookTarget(const FishKind& kind, bool isOutsideFormation);
  static bool isTorpedoTarget(const FishKind& kind, bool isOutsideFormation);

  int zOrder(const FishKind& kind, bool isMoving, bool isOutsideFormation = true) const;
};
