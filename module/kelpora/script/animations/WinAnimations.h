// Animations for rewards that aren't catches: a new player level, the gift for a higher cannon
// level, a bounty or a task. The items are given to the player once, however an animation ends.
//   room.part<WinAnimations>()->levelUp({room, seat, items}, level);
//   room.part<WinAnimations>()->endBounty(*board, winnerSeat, items);
#pragma once

#include "module/kelpora/script/animations/Winnings.h"

class WinAnimations : public Node {
 public:
  explicit WinAnimations(Room& room);

  void levelUp(Winnings winnings, int level);  // of the local player
  void closeLevelUp();  // closes the level-up animation, which would hide the fleeing fish

  // The gift for a new level of the local player's cannon. While isGiftOpen(), the bar that unlocks
  // the next level ignores taps.
  void openGift(Winnings winnings, std::function<void()> done);
  bool isGiftOpen() const;

  // Ends the bounty and removes its board: immediately if nobody has won. Otherwise the board stays
  // until the box with the items comes out of it and flies to the winner.
  void endBounty(Node& board, int winnerSeat = -1, const Value& items = {});
  // The same for a task of the local player, with the box or with the items alone.
  void endTask(Winnings winnings, Vec2 from, bool isInBox);

 private:
  Room& room_;
};
