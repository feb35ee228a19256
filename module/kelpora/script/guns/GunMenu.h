// Two buttons next to the player's gun: auto-fire, and a window with other skins. A tap on the gun
// opens and closes them. A touch on the sea closes them, too.
#pragma once

#include "module/kelpora/script/room/Room.h"

class GunMenu : public Node {
 public:
  explicit GunMenu(Room& room);

  void toggle();
  void close() { setVisible(false); }
  Signal<> opened;

 private:
  void updateAutoFireButtons();

  Room& room_;
  bool wasShown_ = false;
};
