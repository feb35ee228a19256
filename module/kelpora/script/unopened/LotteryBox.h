// A strip of cards, one for each gold fish that pays into the lottery of their king. Cards come in
// batches and line up towards the right end, where the oldest one is turned, pulled down for its
// draw and thrown away.
#pragma once

#include <deque>
#include <vector>

#include "engine/scene/Node.h"

class LotteryBox : public Node {
 public:
  LotteryBox();

  void pushCard(std::vector<int> kinds);  // of fish, one card each
  void pullDownTopCard();                 // its draw begins
  void recycleTopCard();                  // and has ended
  size_t count() const { return cards_.size(); }

 private:
  struct Card {
    Ref<Node> node;
    bool turned = false, pulled = false, thrown = false;
  };
  void deal();
  void align();
  void turnTop();

  std::deque<std::vector<int>> waiting_;
  std::deque<Card> cards_;  // the oldest first
  bool isDealing_ = false;
  int nextZ_ = 9999;  // older ones lie on top
};
