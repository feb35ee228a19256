// The tray of torpedoes, items that go off at once and super weapons. What is chosen waits for a
// touch on the sea, or for its cancel button.
#pragma once

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

class Tray : public Node, Parts {
 public:
  explicit Tray(Room& room);

  void slide(bool out);

 private:
  struct Slot {
    enum Use { Aimed, AtOnce, Super } use;
    int item;
    int fragments;  // a torpedo is made of; 0: of none
    const char* lacks;
  };
  static const std::vector<Slot>& slots();

  void add(const Slot& slot, size_t number);
  void count();
  void showAim();
  void showHint();
  void use(const Slot& slot);
  bool mayUseSuper() const;

  Room& room_;
  std::vector<Node*> buttons_;
  bool isOut_ = false;
};
