// A row of cards, one for each gold fish that pays into the lottery of the gold fish king. Cards
// arrive in batches and line up at the right end. There the oldest card is turned over, pulled down
// when its draw begins, and thrown away.
// The game doesn't open it yet, only the test panel for developers (FishTestLayer).
#pragma once

#include <deque>
#include <vector>

#include "engine/node/Node.h"

class LotteryBox : public Node {
 public:
  LotteryBox();

  void pushCard(std::vector<int> kindIds);  // of fish, one card each
  void pullDownTopCard();                   // its draw begins
  void recycleTopCard();                    // its draw has ended
  size_t count() const { return cards_.size(); }

 private:
  struct Card {
    Ref<Node> node;
    bool isTurned = false, isPulledDown = false, isThrown = false;
  };
  void dealBatch();
  void alignCards();
  void turnTopCard();

  std::deque<std::vector<int>> pendingBatches_;
  std::deque<Card> cards_;  // the oldest first
  bool isDealing_ = false;
  int nextZOrder_ = 9999;  // older ones lie on top
};
