// The finger of a walk. Off screen the Director hears of it at once. In a window it is the
// display's own pointer, moved by xdotool, so that a touch takes the same way as a player's.
#pragma once

#include <cstdio>
#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/Node.h"

class Finger {
 public:
  // At points of the screen.
  void down(Vec2 point);
  void move(Vec2 point);
  void up(Vec2 point);
  void cancel();  // whoever holds the touch forgets it

  std::vector<Node*> holders() const;  // front to back

 private:
  void point(Vec2 point, const char* button);

  std::unique_ptr<FILE, int (*)(FILE*)> pointer_{nullptr, pclose};
  Vec2 at_;
};
