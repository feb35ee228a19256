// The panel next to the player's gun that shows the level of the wings and what they add to each
// shot. In the zone for new players it also has their free auto-fire. They can claim it after a
// countdown, and it then works for a limited time.
#pragma once

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

class WingPanel : public PartsNode {
 public:
  explicit WingPanel(Room& room);

  void handleFreeAutoFireStatus(const Value& status);  // {statusId, receiveTime}
  void handleClaimReply(const Value& reply);

 private:
  enum FreeAutoFireState {
    Unavailable = 3,
    Unclaimed = 1,  // can be claimed after a countdown
    Claimed = 2
  };

  void show(const SeatRecord& ownSeat);
  void toggleLevelList();
  void fillLevelList(const SeatRecord& ownSeat);
  void setLevelListOpen(bool isOpen);
  void showFreeAutoFire();
  void switchAutoFire(bool isOn);
  void handleAutoFireTap();

  Room& room_;
  std::pair<int, int> equippedWing_;  // a wing and its level
  int& freeAutoFireState_;            // this and the next are in RoomData, to outlive a reconnect
  int64_t& claimableAt_;              // server time in s
};
