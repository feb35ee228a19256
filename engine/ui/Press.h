// The finger that presses a node, such as a control or a view of a game. While one finger presses
// it, others are ignored.
#pragma once

#include "engine/scene/Node.h"

class Press {
 public:
  bool begin(const Touch& touch) {
    if (finger_ != kNoFinger) return false;
    finger_ = touch.id;
    return isDown_ = true;
  }
  bool follows(const Touch& touch) const { return finger_ == touch.id; }
  // Call this if the finger leaves the node or returns, or if the node is disabled.
  void setDown(bool isDown) { isDown_ = isDown && finger_ != kNoFinger; }
  bool isDown() const { return isDown_; }  // so it looks pressed
  // Call this if the finger is released. Returns whether it was the one that pressed the node.
  bool end(const Touch& touch) {
    if (!follows(touch)) return false;
    *this = {};
    return true;
  }

 private:
  static constexpr int kNoFinger = -1;

  int finger_ = kNoFinger;
  bool isDown_ = false;
};

// Whether a touch that ends here has tapped the node. It hasn't if the node was hidden meanwhile,
// or if the touch has scrolled the view that contains the node.
bool isTap(const Node& node, const Touch& touch);
