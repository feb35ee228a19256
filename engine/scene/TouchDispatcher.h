// The fingers on the screen, and who holds each. A touch is offered front to back until somebody
// claims it; those who did follow it to its end.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "engine/scene/Node.h"

class TouchDispatcher {
 public:
  void down(Node& root, int finger, Vec2 point);
  void move(int finger, Vec2 point);
  void up(int finger, Vec2 point);
  void cancel(int finger);
  void cancel();  // all of them
  // See Director::takeTouch.
  std::optional<Touch> take(int finger, Node& holder);

  std::vector<Node*> holders(int finger) const;  // front to back
  static Node* front(Node& root, Vec2 point);    // whom a finger there would reach first

 private:
  struct Held {
    Touch touch;
    std::vector<Weak<Node>> holders;

    void moveTo(Vec2 point);
    void tell(void (Node::*event)(const Touch&)) const;
  };

  std::map<int, Held> fingers_;
};
