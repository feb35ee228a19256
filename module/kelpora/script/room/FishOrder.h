// The drawing order of the fish: bosses over gold fish over common fish. During a freeze, fish that
// still move are over the frozen ones. While the player aims a hook or a torpedo, the fish that it
// can hit are over the dark mask.
#pragma once

struct FishKind;

struct FishOrder {
  static constexpr int kMaskOrder = 1000;

  bool frozen = false, hookMask = false, torpedoMask = false;  // the current state of the room

  // `alone` means that the fish isn't part of a formation.
  static bool isHookTarget(const FishKind& kind, bool alone);
  static bool isTorpedoTarget(const FishKind& kind, bool alone);

  int zOf(const FishKind& kind, bool swims, bool alone = true) const;
};
