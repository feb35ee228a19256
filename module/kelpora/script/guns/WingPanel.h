// Beside the own gun: what the wings add to each shot, and at which of their levels they are worn.
// In the newcomers' zone also the free auto-fire that a newcomer may claim for a time.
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
  void showLevels(const SeatRecord& own);
  void openLevels(bool open);
  void showNewcomer();
  void setAutoFire(bool on);
  void tapAuto();

  Room& room_;
  std::pair<int, int> worn_;  // a wing and its level
  int& newcomer_;             // the room's, as they outlive the line to the server
  int64_t& claimableAt_;
};
