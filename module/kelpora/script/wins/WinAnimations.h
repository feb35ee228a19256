// The animations in front of the room. Most are for rewards that aren't catches: a new player
// level, the gift for a higher cannon level, a bounty or a task. The items are given to the player
// once, however an animation ends.
//   room.part<WinAnimations>()->showLevelUp({room, seat, items}, level);
//   room.part<WinAnimations>()->endBounty(*board, winnerSeatNumber, items);
#pragma once

#include "module/kelpora/script/wins/Winnings.h"

class WinAnimations : public Node {
 public:
  explicit WinAnimations(Room& room);

  // Whether an animation covers the room. A strip of text or the stars leave it visible.
  bool coversRoom() const;

  // --- The middle of the room, which has space for one effect ---
  // A minor effect is only shown if no other animation is visible. The others replace an effect
  // that isn't more important.
  enum class Importance { Minor, BigWin, BossWin, Arrival };
  // Returns null if the effect isn't shown.
  Node* showInMiddle(Importance importance, std::string_view effectName, Vec2 offset = {});
  // Shows a win after `delay` seconds. If a more important effect or the trophy of another boss is
  // in the middle then, the win appears after it, but isn't shown if that takes more than some
  // seconds. `fill` sets the texts of the effect.
  void showWinInMiddle(Importance importance, std::string_view effectName, Vec2 offset,
                       double delay, std::function<void(Node& effect)> fill);
  const Node* middleEffect() const { return middleEffect_.get(); }  // null if nothing

  // --- Rewards of the local player ---
  void showLevelUp(Winnings winnings, int level);
  void closeLevelUp();  // the player gets its items immediately

  // The gift for a new level of the local player's cannon. While blocksUnlockBar(), the bar that
  // unlocks the next level ignores taps. This ends after 8 s, and then `barUnblocked` is called.
  // `listClosed` is called when the player has seen the items.
  void showCannonGift(Winnings winnings, std::function<void()> barUnblocked,
                      std::function<void(const Value& items)> listClosed = {});
  bool blocksUnlockBar() const;

  // --- Tasks ---
  // Ends the bounty and removes its board: immediately if nobody has won. Otherwise the board stays
  // until the box with the items comes out of it and flies to the winner.
  void endBounty(Node& board, int winnerSeatNumber = -1, const Value& items = {});
  // The same for a task of the local player, with the box or with the items alone.
  void showTaskReward(Winnings winnings, Vec2 from, bool isInBox);

 private:
  Room& room_;
  Weak<Node> middleEffect_;
  Importance middleImportance_ = Importance::Minor;
};
