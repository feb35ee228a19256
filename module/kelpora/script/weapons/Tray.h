// The tray of torpedoes, items that go off at once and super weapons. What is chosen waits for a
// touch on the sea, or for its cancel button.
//
// It also opens by itself, under the finger of somebody who shoots. Nothing dear may be used up by
// that: at first it takes no touch, then it asks for a second one, and with the first touch on the
// sea, or soon, it is gone again.
#pragma once

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

class Tray : public PartsNode {
 public:
  explicit Tray(Room& room);

  void slide(bool out);
  void offer(const Value& gifts);  // by itself, when they lie in it

 private:
  struct Slot {
    enum Use { Aimed, AtOnce, Super } use;
    int item;
    int fragments = 0;           // a torpedo is made of; 0: of none
    const char* kind = nullptr;  // as whoever has none reads it; null: by the item's own name
  };
  static const std::vector<Slot>& slots();

  void add(const Slot& slot, size_t number);
  void count();
  void showAim();
  void showHint();
  void setDeaf(bool deaf);
  bool isMeant(const Slot& slot);
  void use(const Slot& slot);
  bool mayUseSuper() const;

  Room& room_;
  std::vector<Node*> buttons_;
  bool isOut_ = false, isOffer_ = false;
  int tapped_ = 0;  // the item that a second tap uses
};
