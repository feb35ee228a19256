// The finger that presses a node, such as a control or a view of a game. While one finger presses
// it, others are ignored.
#pragma once

#include "engine/node/Node.h"

class Press {
 public:
  bool begin(const Touch& touch) {
    if (trackedTouchId_ != kNoTouchId) return false;
    trackedTouchId_ = touch.id;
    return isDown_ = true;
  }
  // Whether this is the finger that presses the node, even if it has moved outside meanwhile.
  bool isTrackedTouch(const Touch& touch) const { return trackedTouchId_ == touch.id; }
  // Call this if the finger leaves the node or returns, or if the node is disabled.
  void setDown(bool isDown) { isDown_ = isDown && trackedTouchId_ != kNoTouchId; }
  bool isDown() const { return isDown_; }  // so it looks pressed
  // Call this if the finger is released. Returns whether it was the one that pressed the node.
  bool end(const Touch& touch) {
    if (!isTrackedTouch(touch)) return false;
    *this = {};
    return true;
  }

 private:
  static constexpr int kNoTouchId = -1;

  int trackedTouchId_ = kNoTouchId;
  bool isDown_ = false;
};

// Whether a touch that ends here has tapped the node. It hasn't if the node was hidden meanwhile,
// or if the touch has scrolled the view that contains the node.
bool isTap(const Node& node, const Touch& touch);
