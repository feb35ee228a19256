// The panel next to the player's gun that shows the level of the wings and what they add to each
// shot. In the zone for new players it also has their free auto-fire, which they can claim for a
// limited time.
#pragma once

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

class WingPanel : public PartsNode {
 public:
  explicit WingPanel(Room& room);

  void setNewcomer(const Value& status);  // {statusId, receiveTime}
  void claimed(const Value& reply);

 private:
  enum Newcomer { Nothing = 3, Claimable = 1, Claimed = 2 };

  void show(const SeatRecord& own);
  void toggleLevels();
  void showLevels(const SeatRecord& own);
  void openLevels(bool open);
  void showNewcomer();
  void setAutoFire(bool on);
  void tapAuto();

  Room& room_;
  std::pair<int, int> worn_;  // a wing and its level
  int& newcomer_;             // in RoomData, because they have to outlive a reconnect
  int64_t& claimableAt_;
};
