// Passes the touches to the nodes. A new touch is offered to nodes from front to back until one
// claims it. Those that accepted it are its holders: they get its movements and its end.
//
// A quick second or third tap at the same place reaches only the node that the first one has
// pressed. So it doesn't press what is behind a window that has just closed, nor what has just
// appeared.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "engine/node/Node.h"

class TouchDispatcher {
 public:
  void down(Node& root, int finger, Vec2 point);
  // Call it in each frame. A touch that counted as the second tap of a double tap, but lasts longer
  // or moves away, is offered to the nodes after all, from where it began.
  void offerIgnoredTouches(Node& root);
  void move(int finger, Vec2 point);
  void up(int finger, Vec2 point);
  void cancel(int finger);
  void cancel();  // all of them
  void handleNewScene();
  // See Director::takeOverTouch.
  std::optional<Touch> takeOverTouch(int finger, Node& newHolder);

  std::vector<Node*> holders(int finger) const;  // front to back
  // The first node that a touch there would reach.
  static Node* frontNodeAt(Node& root, Vec2 point);

 private:
  struct ActiveTouch {
    Touch touch;
    std::vector<Weak<Node>> holders;
    double ignoredUntil = 0;  // steady clock; 0 unless it may be the second tap of a double tap
    Weak<Node> frontNode;     // the first node that it has reached, even if that isn't a holder

    void moveTo(Vec2 point);
    void callHolders(void (Node::*handler)(const Touch&)) const;
  };

  bool isMeantForLastNode(Vec2 point, const Node& frontNode) const;

  std::map<int, ActiveTouch> activeTouches_;
  ActiveTouch lastTouch_;
  double lastTouchEndedAt_ = 0;  // steady clock
};
