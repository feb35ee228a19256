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

  void setOpen(bool isOpen);
  void openForGifts(const Value& items);  // opens the tray by itself for most torpedoes and cudgels

 private:
  struct Slot {
    enum Kind { Torpedo, Immediate, SuperWeapon } kind;
    int itemId;
    int fragmentId = 0;  // the fragments that make a torpedo; 0 if there are none
    // For the tip if the player has none. Null for the item's own name.
    const char* kindName = nullptr;
  };
  static const std::vector<Slot>& slots();

  void addSlot(const Slot& slot, size_t slotNumber);
  void updateCounts();
  void updateCancelButton();
  void updateHint();
  void setIgnoresTouches(bool ignores);
  // After the tray has opened by itself, this asks for a second tap.
  bool isConfirmed(const Slot& slot);
  void use(const Slot& slot);
  bool canUseSuperWeapon() const;  // if not, tells the player why

  Room& room_;
  std::vector<Node*> buttons_;
  bool isOpen_ = false, openedByItself_ = false;
  int tappedItemId_ = 0;  // the item that a second tap uses
};
