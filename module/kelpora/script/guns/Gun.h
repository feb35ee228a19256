// A player's gun on the screen: base, wings, barrels and a label with its level. At the upper edge
// it is upside down. Angles are those on the screen, see FieldView.
#pragma once

#include <vector>

#include "engine/node/Node.h"
#include "module/kelpora/script/room/SeatRecord.h"

class Skeleton;

class Gun : public Node {
 public:
  explicit Gun(bool isAtBottom);

  void show(const SeatRecord& player, int cannonLevel);  // updates it from the player's record
  void showTitle(const SeatRecord& player);  // shows it for a moment when the player sits down
  // Shows a special weapon in place of barrels and wings. A super weapon also replaces the base.
  // Without a weapon they are visible again.
  void showWeapon(const SeatRecord::Weapon& weapon);
  void turnTo(float degrees, size_t barrelIndex = 0);
  void showRecoil(size_t barrelIndex = 0);  // the recoil of a shot

  void animateTap();
  void showUnlockedLevel(int level);

  float degrees(size_t barrelIndex = 0) const;
  size_t barrelCount() const { return barrels_.size(); }

 private:
  struct Appearance {
    int skinId = 0, wingId = 0, propId = 0;
    size_t barrelCount = 0;
    bool operator==(const Appearance&) const = default;
  };
  void setAppearance(const Appearance& appearance);
  void showMagicCircle(int propId);
  void fadeAimedButton();

  const bool isAtBottom_;
  Appearance appearance_;
  SeatRecord::Weapon weapon_;
  Ref<Node> layout_;
  std::vector<Ref<Skeleton>> barrels_;
};
