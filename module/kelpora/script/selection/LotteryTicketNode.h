// Shows the prize pool of the coupon room: nine digits, which roll when the pool changes.
#pragma once

#include <string>

#include "engine/node/Node.h"

class LotteryTicketNode : public Node {
 public:
  LotteryTicketNode();

  void rotate_frame(int64_t poolAmount);

 private:
  void roll(size_t cellIndex, int digit, bool isRising);

  Node& panel_;
  std::string digits_;
};
