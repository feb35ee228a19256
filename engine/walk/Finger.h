// The finger of a walk. Off screen it passes touches directly to the Director. In a window it moves
// the display's real pointer, with xdotool, so that touches arrive like those of a player.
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
  void cancel();  // cancels the touch for the nodes that follow it

  std::vector<Node*> holders() const;  // front to back

 private:
  void movePointer(Vec2 point, const char* button);

  std::unique_ptr<FILE, int (*)(FILE*)> pointer_{nullptr, pclose};
  Vec2 position_;
};
