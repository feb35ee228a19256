// Two buttons beside the own gun: auto-fire, and the way to other skins. A tap on the gun opens and
// closes them, and they close with the next finger on the sea.
#pragma once

#include "module/kelpora/script/room/Room.h"

class GunMenu : public Node {
 public:
  explicit GunMenu(Room& room);

  void toggle();
  void close() { setVisible(false); }
  Signal<> opened;

 private:
  void showAutoFire();

  Room& room_;
  bool shown_ = false;
};
