// What the players of a room have reached is shown, and then given: a new level, the gift of a
// higher cannon, a bounty. However a show ends, its goods are counted once.
//   room.part<Shows>()->levelUp({room, seat, goods}, level);
//   room.part<Shows>()->endBounty(*board, winner, goods);
#pragma once

#include "module/kelpora/script/animations/Winnings.h"

class WinAnimations : public Node {
 public:
  explicit WinAnimations(Room& room);

  void levelUp(Winnings won, int level);  // of the player
  void tide();                            // a new level is no time to hide fish that flee

  // Of the own cannon. The bar that unlocks the next level takes no taps meanwhile.
  void openGift(Winnings won, std::function<void()> then);
  bool isGiftOpen() const;

  // The bounty is over and its board goes: at once when nobody has won, else as the box with the
  // goods comes out of it, on its way to the winner.
  void endBounty(Node& board, int winner = -1, const Value& goods = {});
  // The same box, or without it the goods alone, for a task of the own player.
  void endTask(Winnings won, Vec2 from, bool inBox);

 private:
  Room& room_;
};
