// What is drawn over what: bosses over gold fish over common ones. Under a freeze those that still
// swim or were summoned rise above the others; while a hook or a torpedo is aimed, the fish that it
// can take stand above the dark mask.
#pragma once

struct FishKind;

struct FishOrder {
  static constexpr int kMask = 1000;

  bool frozen = false, hookMask = false, torpedoMask = false;  // what is on show in the room

  // Alone: not in a formation.
  static bool isHookTarget(const FishKind& kind, bool alone);
  static bool isTorpedoTarget(const FishKind& kind, bool alone);

  int zOf(const FishKind& kind, bool swims, bool alone = true) const;
};
