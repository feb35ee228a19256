// Animations for rewards that aren't catches: a new player level, the gift for a higher cannon
// level, a bounty or a task. The items are given to the player once, however an animation ends.
//   room.part<WinAnimations>()->showLevelUp({room, seat, items}, level);
//   room.part<WinAnimations>()->endBounty(*board, winnerSeatNumber, items);
#pragma once

#include "module/kelpora/script/wins/Winnings.h"

class WinAnimations : public Node {
 public:
  explicit WinAnimations(Room& room);

  void showLevelUp(Winnings winnings, int level);  // of the local player
  void closeLevelUp();  // closes the level-up animation, which would hide the fleeing fish

  // The gift for a new level of the local player's cannon. While blocksUnlockBar(), the bar that
  // unlocks the next level ignores taps. This ends after 8 s, and then `barUnblocked` is called.
  // `listClosed` is called when the player has seen the items.
  void showCannonGift(Winnings winnings, std::function<void()> barUnblocked,
                      std::function<void(const Value& items)> listClosed = {});
  bool blocksUnlockBar() const;

  // Ends the bounty and removes its board: immediately if nobody has won. Otherwise the board stays
  // until the box with the items comes out of it and flies to the winner.
  void endBounty(Node& board, int winnerSeatNumber = -1, const Value& items = {});
  // The same for a task of the local player, with the box or with the items alone.
  void showTaskReward(Winnings winnings, Vec2 from, bool isInBox);

 private:
  Room& room_;
};
