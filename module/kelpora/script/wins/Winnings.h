// Won items that an animation reveals. The winner owns them as soon as the server reports them, but
// they are not displayed until the animation calls flyToWinner() or showNewCounts(), or deletes
// this object.
//
// Unlike HeldBackPrizes, they can belong to any seat, and they fly to it. If the animation ends
// before it has shown the local player's items, a list shows them.
#pragma once

#include <functional>
#include <vector>

#include "module/kelpora/script/room/Room.h"

class Winnings {
 public:
  // Also adds won coins to the seat's purse, unless the server has already sent the new total.
  Winnings(Room& room, SeatRecord& seat, const Value& items);
  Winnings(Winnings&&) = default;
  ~Winnings();

  // Displays the items: they fall from a row around this point and fly to the winner. Call it only
  // once.
  void flyToWinner(Vec2 rowMiddle = {640, 190});
  void showNewCounts();             // displays the new counts without an animation
  void showNewCountsFirst();        // the same, but the animation follows later
  const Value& takeItemsForList();  // the caller shows this list, not the destructor
  // If the caller displays the coins itself.
  HeldBackWin takeHeldBackCoins() { return std::move(heldBackCoins_); }

  const int seatNumber;
  Value items;

 private:
  Room& room_;
  bool isListSkipped_;  // true if the destructor doesn't need to show a list
  std::vector<HeldBackWin> heldBackItems_;
  HeldBackWin heldBackCoins_;
};

// Gives items to the local player. A list shows them, and when it is closed, they fly to their
// counters. Then `done` is called.
void giveAndShowItems(Room& room, const Value& items, std::function<void()> done = {});
