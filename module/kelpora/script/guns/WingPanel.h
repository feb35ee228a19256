// The panel next to the player's gun that shows the level of the wings and what they add to each
// shot. In the zone for new players it also has their free auto-fire, which they can claim for a
// limited time.
#pragma once

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

class WingPanel : public PartsNode {
 public:
  explicit WingPanel(Room& room);

  void setFreeAutoFire(const Value& status);  // {statusId, receiveTime}
  void handleClaim(const Value& reply);

 private:
  enum FreeAutoFire { Nothing = 3, Claimable = 1, Claimed = 2 };

  void show(const SeatRecord& ownSeat);
  void toggleLevels();
  void showLevels(const SeatRecord& ownSeat);
  void openLevels(bool open);
  void showFreeAutoFire();
  void setAutoFire(bool isOn);
  void tapAuto();

  Room& room_;
  std::pair<int, int> equippedWing_;  // a wing and its level
  int& autoFireState_;                // in RoomData, because they have to outlive a reconnect
  int64_t& claimableAt_;
};
