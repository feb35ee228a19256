// The tray with torpedoes, super weapons and items that explode immediately. After selecting a
// torpedo or a super weapon, the player touches the sea to use it, or presses the cancel button.
//
// The tray also opens by itself, possibly under the finger of a player who is shooting. So that
// he doesn't use up something valuable by accident, it ignores touches at first. Then items that
// explode immediately need two taps. The tray closes with the first touch on the sea, or after a
// few seconds.
#pragma once

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

class Tray : public PartsNode {
 public:
  explicit Tray(Room& room);

  void slide(bool out);
  void offer(const Value& gifts);  // opens the tray by itself if it shows one of these items

 private:
  struct Slot {
    enum Use { Aimed, Immediate, Super } use;
    int item;
    int fragments = 0;  // the item whose fragments make a torpedo; 0 if there are none
    // For the tip if the player has none. Null for the item's own name.
    const char* kindName = nullptr;
  };
  static const std::vector<Slot>& slots();

  void add(const Slot& slot, size_t number);
  void updateCounts();
  void showAim();
  void showHint();
  void setIgnoresTouches(bool ignores);
  bool isConfirmed(const Slot& slot);
  void use(const Slot& slot);
  bool canUseSuper() const;

  Room& room_;
  std::vector<Node*> buttons_;
  bool isOut_ = false, openedByItself_ = false;
  int tappedItem_ = 0;  // the item that a second tap uses
};
