// A finger on something that can be tapped, for all that is: controls here, views of games. While
// one finger holds it, others are nothing to it.
#pragma once

#include "engine/scene/Node.h"

class Press {
 public:
  bool begin(const Touch& touch) {
    if (finger_ != kNoFinger) return false;
    finger_ = touch.id;
    return down_ = true;
  }
  bool follows(const Touch& touch) const { return finger_ == touch.id; }
  // The finger has left, for a while or for good, or the node does not act any more.
  void setDown(bool down) { down_ = down && finger_ != kNoFinger; }
  bool isDown() const { return down_; }  // so it looks pressed
  // The finger lets go. Answers whether it was the one.
  bool end(const Touch& touch) {
    if (!follows(touch)) return false;
    *this = {};
    return true;
  }

 private:
  static constexpr int kNoFinger = -1;

  int finger_ = kNoFinger;
  bool down_ = false;
};

// Whether a finger that is lifted here has tapped the node. The node may have been hidden under it,
// and in a scrolling view it may have moved the content instead.
bool isTap(const Node& node, const Touch& touch);
